// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { isWorkOngoing } from '../core/ongoing-work.ts';
import { disconnectActiveSource } from '../meetings/meetings.ts';
import { addCall, changeCall, hangUp, talkOn, useCalls } from './calls.ts';

vi.mock('../meetings/meetings.ts', () => ({ disconnectActiveSource: vi.fn(), refreshMeetingLists: vi.fn() }));

beforeEach(() => void useCalls.setState([], true));

function makeCall(direction: 'INCOMING' | 'OUTGOING', more = {}) {
  const line = { hangUp: vi.fn(), mute: vi.fn(), sendDigits: vi.fn(), record: vi.fn() };
  const callStatus = direction === 'INCOMING' ? 'ringing' : 'connecting';
  const parties = { direction, callStatus, from: '+1', to: '+2', recording: true } as const;
  return { ...addCall({ ...parties, ...more }, line), line };
}

const shown = () => useCalls.getState().map(({ id }) => id);

it('gives the microphone to one of two calls, and the other one back when that ends', async () => {
  const first = makeCall('OUTGOING');
  const second = makeCall('INCOMING');
  expect(first.line.mute).not.toHaveBeenCalled();
  changeCall(second.id, { callStatus: 'in-progress' });
  expect(first.line.mute.mock.calls).toEqual([[true]]);
  changeCall(first.id, { muted: true });
  talkOn(first.id);
  expect(shown()).toEqual([second.id, first.id]);
  expect(second.line.mute.mock.calls).toEqual([[true]]);
  await first.end();
  expect(shown()).toEqual([second.id]);
  expect(second.line.mute.mock.calls).toEqual([[true], [false]]);
  expect(isWorkOngoing()).toBe(true);
  await second.end();
  expect(isWorkOngoing()).toBe(false);
});

it('is over only once its meeting is free for the next source', async () => {
  const release = Promise.withResolvers<void>();
  vi.mocked(disconnectActiveSource).mockReturnValueOnce(release.promise);
  const { line, end } = makeCall('OUTGOING', { teamId: 'team', meetingId: 'meeting' });
  line.hangUp.mockImplementation(() => void end());
  const onOver = vi.fn();
  const over = hangUp(useCalls.getState()[0]!).then(onOver);
  expect(shown()).toEqual([]);
  await Promise.resolve();
  expect(onOver).not.toHaveBeenCalled();
  release.resolve();
  await over;
});
