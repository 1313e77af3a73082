// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { AlertProvider, useAlertContext } from './alerts.tsx';
import { showNotice } from './notices.ts';

afterEach(cleanup);

const TEXT = 'No sound is coming from your microphone.';

function Page() {
  const { showAlert } = useAlertContext();
  return (
    <button type="button" onClick={() => showAlert(TEXT, 'warning')}>
      Show alert
    </button>
  );
}

/** Lets the alert's time pass, and then that in which it folds away. */
async function waitLong() {
  for (let part = 0; part < 2; part++) await act(() => vi.advanceTimersByTimeAsync(60_000));
}

it('leaves an alert until somebody can see it', async () => {
  vi.useFakeTimers();
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  render(<Page />, { wrapper: AlertProvider });
  fireEvent.click(screen.getByText('Show alert'));
  await waitLong();
  expect(screen.queryByText(TEXT)).not.toBeNull();

  visibility.mockReturnValue('visible');
  fireEvent(document, new Event('visibilitychange'));
  await waitLong();
  expect(screen.queryByText(TEXT)).toBeNull();
});

it('shows a notice until it is closed, beside the alerts that come meanwhile', async () => {
  vi.useFakeTimers();
  render(<Page />, { wrapper: AlertProvider });
  const goBack = vi.fn();
  const notice = {
    message: 'The recording has ended.',
    severity: 'info',
    action: { label: 'Go Back', onClick: goBack },
  } as const;
  act(() => void showNotice(notice));
  await waitLong();
  fireEvent.click(screen.getByText('Show alert'));
  await waitLong();
  fireEvent.click(screen.getByText('Go Back'));
  expect(goBack).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByLabelText('close'));
  expect(screen.queryByText(notice.message)).toBeNull();
});
