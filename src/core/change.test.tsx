// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AlertProvider } from '../ui/alerts.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { ServiceError } from './api/errors.ts';
import { useChange } from './change.ts';

interface Role {
  name: string;
}

let stored: string[];
let answers: PromiseWithResolvers<void>[];
/** Holds the answer of the next read back. */
let slowness: PromiseWithResolvers<void> | undefined;

async function readRoles() {
  const read = stored;
  const answer = slowness;
  slowness = undefined;
  await answer?.promise;
  return read;
}

async function rename({ name }: Role) {
  const answer = Promise.withResolvers<void>();
  answers.push(answer);
  await answer.promise;
  stored = [name];
}

function RenameDialog({ onClose }: { onClose: () => void }) {
  const change = useChange(rename, {
    success: 'Role renamed',
    failure: 'Error renaming role',
    refresh: () => [['roles']],
    showsError: true,
  });
  const methods = useForm({ defaultValues: { name: 'Recruiter' } });
  return (
    <DialogFrame
      title="Rename Role"
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Save"
      onSubmit={(role) => change.mutate(role, { onSuccess: onClose })}
      error={change.errorText}
    >
      <RHFTextField name="name" label="Name" />
    </DialogFrame>
  );
}

function Screen() {
  const [isOpen, setIsOpen] = useState(true);
  const { data = [] } = useQuery({ queryKey: ['roles', 'all'], queryFn: readRoles });
  return (
    <>
      <ul aria-label="Roles">{data}</ul>
      {isOpen && <RenameDialog onClose={() => setIsOpen(false)} />}
    </>
  );
}

const open = () =>
  render(
    <QueryClientProvider client={new QueryClient()}>
      <AlertProvider>
        <Screen />
      </AlertProvider>
    </QueryClientProvider>,
  );

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  stored = ['Recruiter'];
  answers = [];
  open();
});
afterEach(() => {
  vi.useRealTimers();
  cleanup();
});

const dialog = () => screen.queryByRole('dialog');
const button = (name: RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });
const field = () => screen.getByRole<HTMLInputElement>('textbox');

async function send(name: string) {
  fireEvent.change(field(), { target: { value: name } });
  const form = field().form!;
  fireEvent.submit(form);
  fireEvent.submit(form);
  await waitFor(() => expect(button(/Save/).getAttribute('aria-disabled')).toBe('true'));
}

test('a dialog sends once, waits for the answer, and closes over what was read again', async () => {
  await send('Sourcer');
  expect(answers).toHaveLength(1);
  fireEvent.click(button(/Cancel/));
  fireEvent.click(button(/close/));
  fireEvent.keyDown(field(), { key: 'Escape' });
  expect(dialog()).not.toBeNull();

  await act(async () => answers[0]?.resolve());
  await waitFor(() => expect(dialog()).toBeNull());
  expect(screen.getByRole('alert').textContent).toBe('Role renamed');
  expect(screen.getByRole('list').textContent).toBe('Sourcer');
});

test('a first read that is still under way may have missed the change, so it counts for nothing', async () => {
  cleanup();
  const slow = Promise.withResolvers<void>();
  slowness = slow;
  open();
  await send('Sourcer');
  await act(async () => answers[0]?.resolve());
  await waitFor(() => expect(screen.getByRole('list').textContent).toBe('Sourcer'));
  await act(async () => slow.resolve());
  expect(screen.getByRole('list').textContent).toBe('Sourcer');
});

test('a failure keeps the dialog and what was typed, for another try, and names the reason', async () => {
  await send('Sourcer');
  await act(async () => answers[0]?.reject(new ServiceError('too_many_requests', 429)));
  await waitFor(() => expect(button(/Save/).getAttribute('aria-disabled')).toBeNull());
  expect(screen.getByRole('alert').textContent).toBe('Too many requests. Please try again later.');
  fireEvent.keyDown(field(), { key: 'Escape' });
  fireEvent.click(button(/Keep Editing/));
  await waitFor(() => expect(field().value).toBe('Sourcer'));

  await send('Sourcer');
  expect(answers).toHaveLength(2);
  expect(screen.queryByRole('alert')).toBeNull();
  await act(async () => answers[1]?.reject(new ServiceError('internal_server_error', 500)));
  expect((await screen.findByRole('alert')).textContent).toBe('Error renaming role');
});

test('an answer that does not come lets go of the dialog, and is told when it comes', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  await send('Sourcer');
  await act(() => vi.advanceTimersByTimeAsync(6000));
  fireEvent.click(button(/Cancel/));
  await waitFor(() => expect(dialog()).toBeNull());
  await act(async () => answers[0]?.reject(new ServiceError('forbidden', 403)));
  expect((await screen.findByRole('alert')).textContent).toContain("You don't have permission");
});
