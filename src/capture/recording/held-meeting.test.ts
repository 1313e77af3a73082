// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { isWorkOngoing } from '../../core/ongoing-work.ts';
import { useNeededPageOf } from './follow-source.ts';
import { heldMeeting } from './held-meeting.ts';

vi.stubGlobal('navigator', { locks: { request: (_: string, work: () => unknown) => work() } });
vi.spyOn(console, 'warn').mockReturnValue();

it('holds the page for a bot no longer than the meeting lasts, or its page is open', async () => {
  const held = heldMeeting({ teamId: 'team', meetingId: 'meeting' }, vi.fn());
  const sendBot = () =>
    held.connect('bots', async ({ onConnected }) => {
      onConnected();
      return async () => {};
    });
  const page = renderHook(() => useNeededPageOf(held));
  await act(sendBot);
  expect(isWorkOngoing()).toBe(true);
  expect(await act(() => held.followEnd())).toBe(true);
  expect(held.state.status).toBe('inactive');
  expect(isWorkOngoing()).toBe(false);

  await act(sendBot);
  expect(isWorkOngoing()).toBe(true);
  expect(held.leave()).toBe(false);
  page.unmount();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  expect(isWorkOngoing()).toBe(false);
});
