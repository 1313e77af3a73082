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

it('keeps what was typed when the record is read again, and when the rest has been saved', async () => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  rerender(<Editor title="a" color="blue" />);
  rerender(<Editor title="of a colleague" color="blue" />);
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('title');

  const settle = form.beginSave();
  await type('Color', 'green');
  rerender(<Editor title="b" color="blue" />);
  await act(async () => settle());
  expect(shown()).toEqual(['b', 'green']);
  expect(state()).toBe('color');

  await act(async () => form.discard());
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('saved');
});

it.each(['before', 'after'])("shows a colleague's change that is read %s a save is over", async (when) => {
  const { rerender } = render(<Editor title="a" color="red" />);
  await type('Title', 'b');
  const settle = form.beginSave();
  const readAgain = () => rerender(<Editor title="b" color="blue" />);
  if (when === 'before') readAgain();
  await act(async () => settle());
  expect(shown()[0]).toBe('b');
  if (when === 'after') readAgain();
  expect(shown()).toEqual(['b', 'blue']);
  expect(state()).toBe('saved');
});
