// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import type { AxiosInstance } from 'axios';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { instance } from '../../core/api/client.ts';
import { ServiceError } from '../../core/api/errors.ts';
import { isWorkOngoing } from '../../core/ongoing-work.ts';
import { useNotice } from '../../ui/notices.ts';
import { useNeededPageOf } from './follow-source.ts';
import { type Attempt, type HeldMeeting, heldMeeting } from './held-meeting.ts';
import type { CallSource } from './meeting-sources.ts';

vi.stubGlobal('navigator', { locks: { request: (_: string, work: () => unknown) => work() } });
vi.spyOn(console, 'warn').mockReturnValue();
vi.spyOn(console, 'info').mockReturnValue();

// Another file's member may still be signed in.
beforeEach(() => localStorage.clear());
afterEach(() => void vi.useRealTimers());

const hold = (meetingId: string) => heldMeeting({ teamId: 'team', meetingId }, vi.fn());

/** Connects a source, and returns the function that is to end it. */
async function connect(held: HeldMeeting, source: CallSource) {
  const end = vi.fn(async () => {});
  await held.connect(source, async ({ onConnected }) => {
    onConnected();
    return end;
  });
  return end;
}

it('holds the page for a bot no longer than the meeting lasts, or its page is open', async () => {
  const held = hold('with-bot');
  const page = renderHook(() => useNeededPageOf(held));
  await act(() => connect(held, 'bots'));
  expect(isWorkOngoing()).toBe(true);
  expect(await act(() => held.followEnd())).toBe(true);
  expect(held.state.status).toBe('inactive');
  expect(isWorkOngoing()).toBe(false);

  await act(() => connect(held, 'bots'));
  expect(isWorkOngoing()).toBe(true);
  expect(held.leave()).toBe(false);
  page.unmount();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  expect(isWorkOngoing()).toBe(false);
});

it.each<[CallSource, meetingId: string, isEnded: boolean]>([
  ['local', 'same', true],
  ['phone', 'same', true],
  ['local', 'other', true],
  ['phone', 'other', false],
  ['bots', 'other', false],
])('makes room for the next source: %s, then one of the %s meeting', async (source, meetingId, isEnded) => {
  const end = await connect(hold('same'), source);
  await connect(hold(meetingId), 'conference');
  expect(end).toHaveBeenCalledTimes(isEnded ? 1 : 0);
  expect(hold(meetingId).state).toMatchObject({ status: 'connected', source: 'conference' });
  await hold(meetingId).disconnect();
});

it('ends a source that comes after it was given up, whose reports change nothing', async () => {
  const held = hold('given-up');
  const arrival = Promise.withResolvers<() => Promise<void>>();
  let attempt: Attempt | undefined;
  const connected = held.connect('phone', (begun) => {
    attempt = begun;
    return arrival.promise;
  });
  await vi.waitFor(() => expect(attempt).toBeDefined());
  const disconnected = held.disconnect();
  attempt!.onConnected();
  expect(held.state.status).toBe('inactive');
  const end = vi.fn(async () => {});
  arrival.resolve(end);
  await Promise.all([connected, disconnected]);
  expect(end).toHaveBeenCalledOnce();
  await connect(held, 'bots');
  attempt!.onEnded();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  held.release();
});

it('tries to end a meeting again until the service knows, and says so, unless somebody goes on with it', async () => {
  vi.useFakeTimers();
  const finish = vi.spyOn(instance as AxiosInstance, 'post');
  finish.mockRejectedValue(new ServiceError('offline'));
  const held = hold('unended');
  const isTold = () => useNotice.getState().notice !== undefined;
  const end = async () => {
    const failure = held.end().catch((error) => error);
    await vi.advanceTimersByTimeAsync(3000);
    expect(await failure).toBeInstanceOf(ServiceError);
    expect([held.state.status, isTold()]).toEqual(['unended', true]);
  };
  await end();
  await connect(held, 'bots');
  expect(isTold()).toBe(false);
  finish.mockClear();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(finish).not.toHaveBeenCalled();

  await end();
  finish.mockResolvedValue({});
  await vi.advanceTimersByTimeAsync(10_000);
  expect([held.state.status, isTold()]).toEqual(['inactive', false]);
  expect(finish).toHaveBeenCalledTimes(2);
});
