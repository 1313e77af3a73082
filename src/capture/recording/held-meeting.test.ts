// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import type { AxiosInstance } from 'axios';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { instance } from '../../core/api/client.ts';
import { ServiceError } from '../../core/api/errors.ts';
import { performLogout } from '../../core/logout.ts';
import { isWorkOngoing } from '../../core/ongoing-work.ts';
import { useNotice } from '../../ui/notices.ts';
import { useNeededPageOf } from './follow-source.ts';
import { type Attempt, type HeldMeeting, heldMeeting } from './held-meeting.ts';
import { useHeldMeetings } from './held-state.ts';
import type { CallSource } from './meeting-sources.ts';
import { endWithFile } from './upload-recording.ts';

/** Names of locks that another tab holds. */
const heldElsewhere = new Set<string>();
type Work = (lock: object | null) => unknown;
/**
 * The work is the last argument, whether or not options stand before it. It gets null for a lock
 * in `heldElsewhere`, as the Web Locks API answers an `ifAvailable` request for a lock that is
 * taken.
 */
const request = (name: string, ...rest: unknown[]) =>
  (rest.at(-1) as Work)(heldElsewhere.has(name) ? null : {});
vi.stubGlobal('navigator', { locks: { request }, userAgent: '' });
vi.spyOn(console, 'warn').mockReturnValue();
vi.spyOn(console, 'error').mockReturnValue();
vi.spyOn(console, 'info').mockReturnValue();

// Another file's member may still be signed in.
beforeEach(() => localStorage.clear());
afterEach(() => void vi.useRealTimers());

/**
 * The same id gives the same `HeldMeeting` until a logout clears the map. State therefore outlives
 * a test, which is why tests use ids of their own and leave nothing connected that would disturb
 * the next one.
 */
const hold = (meetingId: string) => heldMeeting({ teamId: 'team', meetingId }, vi.fn());

/** Connects a source, and returns the function that is to end it. */
async function connect(held: HeldMeeting, source: CallSource) {
  const end = vi.fn(async () => {});
  // `begin` runs after `connect` has set the source's end, so `onConnected` already counts here.
  // Without an argument it reports a source that runs in this window, even for a bot.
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
  // `followEnd` lets go of the bot without calling its end, since a bot leaves with the meeting.
  // The status passes through "ending" and becomes "inactive" once nothing is left to send.
  expect(await act(() => held.followEnd('Bob has ended the meeting'))).toBe(true);
  expect(held.state.status).toBe('inactive');
  expect(isWorkOngoing()).toBe(false);

  await act(() => connect(held, 'bots'));
  expect(isWorkOngoing()).toBe(true);
  // Leaving the page doesn't touch the bot. The state stays connected while the window no longer
  // counts as busy.
  page.unmount();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  expect(isWorkOngoing()).toBe(false);
});

// Within one meeting the source before is ended, whatever it is. Across meetings that holds for
// the microphone alone; a phone call or bot of another meeting is released, so its end is not
// called.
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
  // Leaves no fed meeting behind, since `makeRoom` in the next row would find it and end or
  // release it.
  await hold(meetingId).disconnect('a press');
});

it('records on after a second reload that comes before the microphone', async () => {
  // The id has no hyphen, unlike those of other tests, because `isPageOf` reads it from the path
  // with `\w+`.
  const meetingId = 'reloaded'.padEnd(24, '0');
  const held = hold(meetingId);
  history.replaceState({}, '', `/app/teams/team/meetings/${meetingId}`);
  const arrival = Promise.withResolvers<() => Promise<void>>();
  // Before its first pause, `connect` sets "connecting" with `wantedAt`, and the store's
  // subscriber writes both to the session storage. The source never reports that it is connected,
  // so this is all a reload finds.
  const connected = held.connect('local', () => arrival.promise);
  // Importing the module anew makes it read the session storage again, as a reload does. The
  // earlier store lives on beside it, so the disconnect below doesn't change `afterReload`.
  vi.resetModules();
  const { useHeldMeetings: afterReload } = await import('./held-state.ts');
  arrival.resolve(async () => {});
  await connected;
  await held.disconnect('a press');
  // `wantedAt` is less than 60 seconds old and the path is that of the meeting, so the state is
  // kept as "connecting". Without `wantedAt` it would have been dropped.
  expect(afterReload.getState()).toMatchObject({ [meetingId]: { status: 'connecting', source: 'local' } });
});

it('ends a source that comes after it was given up, whose reports change nothing', async () => {
  const held = hold('given-up');
  const arrival = Promise.withResolvers<() => Promise<void>>();
  let attempt: Attempt | undefined;
  const connected = held.connect('phone', (begun) => {
    attempt = begun;
    return arrival.promise;
  });
  // `begin` is called after room was made, which takes at least one turn of the event loop's
  // microtasks.
  await vi.waitFor(() => expect(attempt).toBeDefined());
  // `disconnect` forgets the source before it first waits, so the report in the next line already
  // comes from an attempt that was given up. Its promise stays open until the source has arrived
  // and was ended.
  const disconnected = held.disconnect('a press');
  attempt!.onConnected();
  expect(held.state.status).toBe('inactive');
  const end = vi.fn(async () => {});
  arrival.resolve(end);
  await Promise.all([connected, disconnected]);
  expect(end).toHaveBeenCalledOnce();
  await connect(held, 'bots');
  // The first attempt compares its own end with that of the bot, finds another one, and so doesn't
  // release the bot.
  attempt!.onEnded();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  held.release();
});

/** Has the service say how a meeting stands. */
const answerStatus = (data: string) =>
  vi.spyOn(instance as AxiosInstance, 'get').mockResolvedValue({ data: { data } });

it('tries to end a meeting again until the service knows, and says so, unless somebody goes on with it', async () => {
  vi.useFakeTimers();
  answerStatus('created');
  const finish = vi.spyOn(instance as AxiosInstance, 'post');
  finish.mockRejectedValue(new ServiceError('offline'));
  const held = hold('unended');
  const isTold = () => useNotice.getState().notice !== undefined;
  const end = async () => {
    // The rejection is caught at once, as it comes while the timers are being advanced and would
    // otherwise count as unhandled.
    const failure = held.end().catch((error) => error);
    // Less than the pause of 5 seconds, so that the next try can't run before the status is
    // checked.
    await vi.advanceTimersByTimeAsync(3000);
    expect(await failure).toBeInstanceOf(ServiceError);
    expect([held.state.status, isTold()]).toEqual(['unended', true]);
  };
  await end();
  await connect(held, 'bots');
  expect(isTold()).toBe(false);
  finish.mockClear();
  // The timer of the first failure still fires after 5 seconds. `#tryAgain` then finds a status
  // other than "unended", skips its steps and sets no new timer.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(finish).not.toHaveBeenCalled();

  await end();
  finish.mockResolvedValue({});
  await vi.advanceTimersByTimeAsync(10_000);
  expect([held.state.status, isTold()]).toEqual(['inactive', false]);
  // One call is the end by the member, which fails, and one the try 5 seconds later, which
  // succeeds.
  expect(finish).toHaveBeenCalledTimes(2);
});

it('ends no meeting that another tab records, and tries again what the service refuses until that has ended it by itself', async () => {
  vi.useFakeTimers();
  answerStatus('created');
  const finish = vi.spyOn(instance as AxiosInstance, 'post').mockRejectedValue(new ServiceError('offline'));
  const held = hold('copied');
  const failure = held.end().catch((error) => error);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await failure).toBeInstanceOf(ServiceError);
  finish.mockClear();
  // `#tryAgain` takes the recorder's lock before it finishes the meeting. While the lock is held
  // elsewhere that step rejects, so the request is never reached and another try is planned.
  heldElsewhere.add('record copied');
  await vi.advanceTimersByTimeAsync(30_000);
  expect(finish).not.toHaveBeenCalled();
  expect(held.state.status).toBe('unended');

  heldElsewhere.clear();
  finish.mockRejectedValue(new ServiceError('forbidden', 403));
  await vi.advanceTimersByTimeAsync(30_000);
  // After a refusal the pause is 30 seconds instead of 5. A first try within these 30 seconds
  // therefore leaves no room for a second.
  expect(finish).toHaveBeenCalledOnce();
  expect(held.state.status).toBe('unended');
  expect(useNotice.getState().notice?.message).toMatch(/^Your meeting has not ended yet\. Your role/);
  // Once the service reports the end, the steps are skipped, so the refused request isn't sent
  // again, and the notice is closed.
  answerStatus('completed');
  await vi.advanceTimersByTimeAsync(30_000);
  expect([held.state.status, useNotice.getState().notice]).toEqual(['inactive', undefined]);
});

it.each(['fails', 'succeeds'])(
  'leaves nothing to the next member when an end %s after the logout',
  async (how) => {
    vi.useFakeTimers();
    const answer = Promise.withResolvers<object>();
    const finish = vi.spyOn(instance as AxiosInstance, 'post').mockReturnValue(answer.promise);
    finish.mockClear();
    const tell = vi.fn();
    const ids = { teamId: 'team', meetingId: `ended-late-${how}` };
    const held = heldMeeting(ids, tell);
    // Turns both outcomes into words, so that a rejection is handled and can be told from a
    // success.
    const ended = held.end().then(
      () => 'ended',
      () => 'given up',
    );
    await vi.advanceTimersByTimeAsync(3000);
    expect(finish).toHaveBeenCalledOnce();

    await performLogout();
    if (how === 'fails') answer.reject(new ServiceError('unauthorized', 401));
    else answer.resolve({});
    await vi.advanceTimersByTimeAsync(20_000);
    // Also a successful answer counts for nothing after the logout, since the session of the
    // meeting was aborted before it came.
    expect(await ended).toBe('given up');
    expect(finish).toHaveBeenCalledOnce();
    expect(tell).not.toHaveBeenCalled();
    expect([useHeldMeetings.getState(), useNotice.getState()]).toEqual([{}, {}]);
    expect(sessionStorage.getItem('held-meetings')).toBeNull();
    // The logout empties the map. The old object stays aborted for good, so the next member needs
    // a new one for the same ids.
    expect(heldMeeting(ids, tell)).not.toBe(held);
  },
);

it('tries no longer to end a meeting, and gives up its file, once its member has logged out', async () => {
  vi.useFakeTimers();
  const finish = vi.spyOn(instance as AxiosInstance, 'post').mockRejectedValue(new ServiceError('offline'));
  const failure = hold('unended-at-logout')
    .end()
    .catch((error) => error);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await failure).toBeInstanceOf(ServiceError);
  const address = Promise.withResolvers<object>();
  vi.spyOn(instance as AxiosInstance, 'get').mockReturnValue(address.promise);
  const stored = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { status: 404 }));
  const uploaded = endWithFile(hold('uploaded-at-logout'), new File(['sound'], 'talk.mp3'), []);
  await vi.advanceTimersByTimeAsync(1000);
  finish.mockClear();

  await performLogout();
  // The address arrives after the logout, at the point where the file would be sent next.
  address.resolve({ data: { data: 'http://storage/talk' } });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await uploaded).toBe(false);
  expect(stored.mock.calls.filter(([, request]) => request?.method === 'PUT')).toEqual([]);
  expect(finish).not.toHaveBeenCalled();
  expect([useHeldMeetings.getState(), useNotice.getState()]).toEqual([{}, {}]);
});

it('shows a bot again that could not be disconnected, and ends it at the next try', async () => {
  const tell = vi.fn();
  const held = heldMeeting({ teamId: 'team', meetingId: 'stubborn' }, tell);
  const end = await connect(held, 'bots');
  end.mockRejectedValueOnce(new ServiceError('no_connection'));
  await held.disconnect('a press');
  // `#takeBack` restores the end and marks the bot as running elsewhere, so the next `disconnect`
  // goes through `interruptOthers` first.
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots', isElsewhere: true });
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('meeting bot could not'), 'error');

  // The next one would be thrown out by a late end, so it isn't begun.
  end.mockRejectedValueOnce(new ServiceError('no_connection'));
  const begin = vi.fn();
  // Making room fails, and `#takeBack` puts the bot's end in place of that of the conference call.
  // The new attempt thereby counts as given up, and `connect` settles without calling `begin`.
  await held.connect('conference', begin);
  expect(begin).not.toHaveBeenCalled();
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });

  await held.disconnect('a press');
  // The first press, the attempt to make room, and the last press, which succeeds.
  expect(end).toHaveBeenCalledTimes(3);
  expect(held.state.status).toBe('inactive');
});

it('begins the next source once the last one is gone, also one that was given up', async () => {
  const held = hold('in-turn');
  const steps: string[] = [];
  const arrival = Promise.withResolvers<void>();
  const departure = Promise.withResolvers<void>();
  void held.connect('bots', async () => {
    steps.push('first begun');
    await arrival.promise;
    return async () => {
      await departure.promise;
      steps.push('first ended');
    };
  });
  await vi.waitFor(() => expect(steps).toHaveLength(1));
  void held.disconnect('a press');
  // The meeting is already inactive, so `makeRoom` finds nothing to end. What holds this source
  // back is `#lastEnd`, which waits for the first bot to arrive and then to leave.
  const next = held.connect('bots', async ({ onConnected }) => {
    steps.push('second begun');
    onConnected();
    return async () => {};
  });
  expect(held.state.status).toBe('connecting');
  arrival.resolve();
  // Real time passes here, so that a second source begun too early would show up in `steps`.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(steps).toEqual(['first begun']);
  departure.resolve();
  await next;
  expect(steps).toEqual(['first begun', 'first ended', 'second begun']);
  expect(held.state).toMatchObject({ status: 'connected', source: 'bots' });
  await held.disconnect('a press');
});
