// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { afterEach, expect, it, vi } from 'vitest';
import { DialogFrame } from './dialog-frame.tsx';
import { RHFTextField } from './form/rhf-text-field.tsx';
import { isTextHeld } from './typed-text/held-text.ts';
import { keepUnsavedText } from './typed-text/kept-text.ts';

afterEach(cleanup);

function Screen({ onDelete }: { onDelete: () => void }) {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" onClick={onDelete}>
        Delete
      </button>
      {isOpen && (
        <DialogFrame title="Rename" onClose={() => setIsOpen(false)} submitLabel="Save">
          Name
        </DialogFrame>
      )}
    </>
  );
}

it('keeps the second press of a double click from what stands under a closed dialog', () => {
  const onDelete = vi.fn();
  render(<Screen onDelete={onDelete} />);
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }), { detail: 1 });
  expect(screen.queryByRole('dialog')).toBeNull();
  const below = screen.getByRole('button', { name: 'Delete' });
  fireEvent.click(below, { detail: 2 });
  expect(onDelete).not.toHaveBeenCalled();
  fireEvent.click(below, { detail: 1 });
  expect(onDelete).toHaveBeenCalledOnce();
});

it('stays open when the press that has opened it was a double one', () => {
  const onClose = vi.fn();
  render(
    <DialogFrame title="Rename" onClose={onClose}>
      Name
    </DialogFrame>,
  );
  const beside = document.querySelector('.MuiDialog-container')!;
  const press = (detail: number) => {
    fireEvent.mouseDown(beside, { detail });
    fireEvent.click(beside, { detail });
  };
  press(2);
  expect(onClose).not.toHaveBeenCalled();
  press(1);
  expect(onClose).toHaveBeenCalledOnce();
});

function Form({ onSubmit }: { onSubmit: () => void }) {
  const methods = useForm({ defaultValues: { name: '' } });
  return (
    <DialogFrame
      title="Rename"
      methods={methods}
      keptAs="name"
      submitLabel="Save"
      onClose={() => {}}
      onSubmit={onSubmit}
    >
      <RHFTextField name="name" label="Name" />
    </DialogFrame>
  );
}

it('lets the browser ask before the page is closed with typed words, also after they could not be saved', async () => {
  const asks = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const onSubmit = vi.fn();
  render(<Form onSubmit={onSubmit} />);
  expect(asks()).toBe(false);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Ada' } });
  await expect.poll(asks).toBe(true);
  await act(async () => {
    fireEvent.click(screen.getByRole('button', { name: 'Save' }));
    await expect.poll(() => onSubmit.mock.calls.length).toBe(1);
  });
  expect(asks()).toBe(true);
});

it('brings typed words back after a call has replaced the screen', async () => {
  const { unmount } = render(<Form onSubmit={() => {}} />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Ada' } });
  await expect.poll(isTextHeld).toBe(true);
  keepUnsavedText();
  unmount();
  expect(isTextHeld()).toBe(false);
  render(<Form onSubmit={() => {}} />);
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Ada');
  await expect.poll(isTextHeld).toBe(true);
});
