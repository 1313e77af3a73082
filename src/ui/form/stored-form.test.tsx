// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useFormState } from 'react-hook-form';
import { afterEach, expect, it } from 'vitest';
import { FormProvider } from './form-provider.tsx';
import { RHFTextField } from './rhf-text-field.tsx';
import { useStoredForm } from './stored-form.ts';

afterEach(cleanup);

let form: ReturnType<typeof useStoredForm<{ header: { title: string; color: string } }>>;

function Editor({ title, color }: { title: string; color: string }) {
  form = useStoredForm({ values: { header: { title, color } } });
  const { isDirty, dirtyFields } = useFormState({ control: form.methods.control });
  return (
    <FormProvider methods={form.methods} onSubmit={() => {}}>
      <RHFTextField name="header.title" label="Title" />
      <RHFTextField name="header.color" label="Color" />
      <output>{isDirty ? Object.keys(dirtyFields.header ?? {}).join() : 'saved'}</output>
    </FormProvider>
  );
}

const type = (label: string, value: string) =>
  act(async () => void fireEvent.change(screen.getByLabelText(label), { target: { value } }));
const shown = () => [...screen.getAllByRole('textbox')].map((input) => (input as HTMLInputElement).value);
const state = () => screen.getByRole('status').textContent;

/** Sends the form as it stands. The result ends the save, with a failure if one is given. */
async function save(sent = form.methods.getValues()) {
  const settle = await act(async () => form.beginSave(structuredClone(sent)));
  return (failure: Error | null = null) => act(async () => settle(undefined, failure));
}

it('keeps what was typed when the record is read again, and when the rest has been saved', async () => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  rerender(<Editor title="a" color="blue" />);
  rerender(<Editor title="of a colleague" color="blue" />);
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('title');

  const settle = await save();
  await type('Color', 'green');
  rerender(<Editor title="b" color="blue" />);
  await settle();
  expect(shown()).toEqual(['b', 'green']);
  expect(state()).toBe('color');

  await act(async () => form.discard());
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('saved');
});

it.each(['before', 'after'])("shows a colleague's change that is read %s a save is over", async (when) => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  const settle = await save();
  const readAgain = () => rerender(<Editor title="b" color="blue" />);
  if (when === 'before') readAgain();
  await settle();
  expect(shown()[0]).toBe('b');
  if (when === 'after') readAgain();
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('saved');
});

it('keeps a value that is set back while it is saved, and shows what was stored in place of an empty one', async () => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  await type('Color', '');
  const settle = await save({ header: { title: 'b', color: 'red' } });
  await type('Title', 'a');
  rerender(<Editor title="b" color="red" />);
  await settle();
  expect(shown()).toEqual(['a', 'red']);
  expect(state()).toBe('title');
});

it("keeps all that was typed when the save fails, and takes a colleague's change", async () => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  const settle = await save();
  rerender(<Editor title="a" color="blue" />);
  await settle(new Error('away'));
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('title');
});
