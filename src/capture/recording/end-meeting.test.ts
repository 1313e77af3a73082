// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { isWorkOngoing } from '../../core/ongoing-work.ts';
import { connect, useActiveCallSource } from './active-source.ts';
import { followEnd } from './end-meeting.ts';
import { endWithPage } from './first-source.ts';

vi.stubGlobal('navigator', { locks: { request: (_: string, work: () => unknown) => work() } });
vi.spyOn(console, 'warn').mockReturnValue();

it('holds the page for a bot no longer than the meeting lasts, or its page is open', async () => {
  const sendBot = () =>
    connect('bots', 'team', 'meeting', async ({ setStatus }) => {
      setStatus('connected');
      return async () => {};
    });
  await sendBot();
  expect(isWorkOngoing()).toBe(true);
  expect(await followEnd({ teamId: 'team', meetingId: 'meeting', showAlert: vi.fn() })).toBe(true);
  expect(useActiveCallSource.getState().source).toBeUndefined();
  expect(isWorkOngoing()).toBe(false);

  await sendBot();
  expect(endWithPage('meeting')).toBe(false);
  expect(useActiveCallSource.getState().source).toBe('bots');
  expect(isWorkOngoing()).toBe(false);
});
