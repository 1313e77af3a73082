// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AudioCapture } from '../../audio/streams.ts';
import { type HeldMeeting, heldMeeting } from './held-meeting.ts';
import { recordMeeting } from './record-meeting.ts';

/** The browser's recorder, which hands over a piece each second. */
class Recorder extends EventTarget {
  static isTypeSupported = () => true;
  /**
   * Started recorders, the present one last. One whose `start` throws never gets in, so the length
   * counts the microphones that were really recorded.
   */
  static all: Recorder[] = [];
  state = 'inactive';
  /**
   * Makes a recorder that still calls itself 'recording' but hands out nothing, so that only the
   * lack of pieces gives it away.
   */
  isDead = false;
  start = () => {
    this.state = 'recording';
    Recorder.all.push(this);
    // The interval outlives `stop`; `give` checks the state, so a stopped recorder stays silent.
    setInterval(() => this.give(), 1000);
  };
  give = () => {
    const piece = Object.assign(new Event('dataavailable'), { data: new Blob(['sound']) });
    if (this.state === 'recording' && !this.isDead) this.dispatchEvent(piece);
  };
  /**
   * Called by a test rather than by the recording, this is a recorder that ends by itself.
   */
  stop = () => {
    this.state = 'inactive';
    this.dispatchEvent(new Event('stop'));
  };
}

/** What the browser answers when the microphone is opened: a name for a device, or why there is none. */
let answer: string | DOMException;
/**
 * Tracks in the order of their opening. An 'ended' event on the last one takes the present
 * microphone away.
 */
const opened: EventTarget[] = [];
/**
 * Set back at each opening, so true at the end means that the latest microphone was let go.
 */
let isReleased = false;

// All but `getAudioStream` stays real, so the tests see the real texts for microphone problems.
vi.mock('../../audio/streams.ts', async (load) => ({
  ...(await load<object>()),
  getAudioStream: vi.fn(async (): Promise<AudioCapture> => {
    // Read at each call, so a test can change what the next opening meets while a recording runs.
    if (typeof answer !== 'string') throw answer;
    const track = Object.assign(new EventTarget(), { label: answer, stop: () => {} });
    opened.push(track);
    isReleased = false;
    const stream = { getTracks: () => [track], getAudioTracks: () => [track] } as unknown as MediaStream;
    const release = () => {
      isReleased = true;
    };
    return { metering: stream, recording: stream, tracks: [track as unknown as MediaStreamTrack], release };
  }),
}));
// `start` has to return a promise, since the recording chains `catch` to it.
vi.mock('../../audio/level-meter.ts', () => ({
  createVolumeReporter: () => ({ start: async () => {}, stop: () => {}, finish: () => {} }),
}));

const { getAudioStream } = await import('../../audio/streams.ts');
/** Those of the browser, of which one holds the only lock at a time. */
let isLocked = false;
const locks = {
  request: async (...asked: unknown[]) => {
    // The callback comes last, with or without options before it.
    const hold = asked.at(-1) as (lock: object | null) => unknown;
    // A taken lock is answered with null at once instead of being waited for.
    if (isLocked) return hold(null);
    isLocked = true;
    // The lock stays taken until the callback's promise settles, which is when the recorder is let
    // go.
    await hold({});
    isLocked = false;
  },
};
let permission: PermissionState;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'info').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
  answer = 'Headset';
  permission = 'granted';
  Recorder.all = [];
  opened.length = 0;
  vi.mocked(getAudioStream).mockClear();
  vi.stubGlobal('MediaRecorder', Recorder);
  const permissions = { query: async () => ({ state: permission }) };
  vi.stubGlobal('navigator', { locks, permissions, mediaDevices: new EventTarget() });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Gives each recording a meeting of its own, so that no state carries over from an earlier one.
 */
let count = 0;
const tell = vi.fn();

/** Presses "Record", and lets some seconds pass. */
async function record(): Promise<HeldMeeting> {
  const held = heldMeeting({ teamId: 'team', meetingId: `recorded-${count++}` }, tell);
  // Nothing is sent: the upload is replaced before recording begins, and each piece counts as kept
  // at once.
  held.upload.open = async () => {};
  held.upload.keepSending = async () => {};
  held.upload.addRun = () => async () => {};
  await recordMeeting(held);
  // Enough for three pieces. A microphone that has recorded something is followed by another
  // opening at once, without a wait.
  await vi.advanceTimersByTimeAsync(3000);
  return held;
}

const failing = new DOMException('', 'NotFoundError');

it.each<[string, () => void, seconds: number, reason: string]>([
  [
    'the microphone goes',
    () => opened.at(-1)!.dispatchEvent(new Event('ended')),
    0,
    'No microphone was found',
  ],
  ['the recorder fails', () => Recorder.all.at(-1)!.dispatchEvent(new Event('error')), 0, 'No microphone'],
  ['the recorder ends by itself', () => Recorder.all.at(-1)!.stop(), 0, 'No microphone was found'],
  [
    'the recorder hands out nothing',
    () => {
      Recorder.all.at(-1)!.isDead = true;
    },
    11,
    'No microphone was found',
  ],
])('pauses when %s, and goes on once there is a microphone', async (_, happen, seconds, reason) => {
  const held = await record();
  expect(held.state).toMatchObject({ status: 'connected', source: 'local', pause: undefined });
  // Has to come before the interruption, since the next opening follows at once and would
  // otherwise find the headset again.
  answer = failing;
  happen();
  // With 0 seconds, 10 ms suffice for an event; the silent recorder gets 11,010 ms, as only time
  // reveals it.
  await vi.advanceTimersByTimeAsync(seconds * 1000 + 10);
  expect(held.state).toMatchObject({ status: 'connected', pause: expect.stringContaining(reason) });
  // Even an hour without a microphone is a pause, not an end.
  await vi.advanceTimersByTimeAsync(3600_000);
  expect(held.state).toMatchObject({ status: 'connected', pause: expect.stringContaining(reason) });
  answer = 'Laptop';
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  // The pause ends with the first piece, not with the opening, and that piece takes a second.
  await vi.advanceTimersByTimeAsync(1100);
  expect(held.state).toMatchObject({ status: 'connected', pause: undefined, substitute: 'Laptop' });
  // Openings that failed in between started no recorder.
  expect(Recorder.all).toHaveLength(2);
  await held.disconnect('a press');
  expect([held.state.status, isReleased]).toEqual(['inactive', true]);
});

it('goes on after a recorder that can’t start, also where the browser remembers no permission', async () => {
  // Only a refusal waits for the permission. A recorder that fails to start is tried again
  // although the browser still says 'prompt'.
  permission = 'prompt';
  const held = await record();
  class Broken extends Recorder {
    override start = () => {
      throw new DOMException('', 'UnknownError');
    };
  }
  // Only the next microphone meets this one, since the present recorder exists already.
  vi.stubGlobal('MediaRecorder', Broken);
  opened.at(-1)!.dispatchEvent(new Event('ended'));
  await vi.advanceTimersByTimeAsync(10);
  expect(held.state.pause).toContain('Your browser records nothing.');
  vi.stubGlobal('MediaRecorder', Recorder);
  await vi.advanceTimersByTimeAsync(4000);
  expect(held.state).toMatchObject({ status: 'connected', pause: undefined });
  await held.disconnect('a press');
});

it('records again after a press that comes before the last piece is kept', async () => {
  const held = await record();
  const { promise: isKept, resolve: keep } = Promise.withResolvers<void>();
  // Applies from the next microphone on: its pieces stay unkept until `keep` is called.
  held.upload.addRun = () => () => isKept;
  opened.at(-1)!.dispatchEvent(new Event('ended'));
  await vi.advanceTimersByTimeAsync(2000);
  // Not awaited, because it settles only after the last piece is kept, which this test holds back.
  void held.disconnect('a press');
  // The new recording first waits for the earlier one of this meeting, so it can't begin before
  // `keep`.
  const recording = recordMeeting(held);
  await vi.advanceTimersByTimeAsync(3000);
  keep();
  await recording;
  await vi.advanceTimersByTimeAsync(1000);
  expect(held.state).toMatchObject({ status: 'connected', source: 'local' });
  await held.disconnect('a press');
});

it('records nothing for somebody who refuses the microphone, and doesn’t ask them again and again', async () => {
  answer = new DOMException('', 'NotAllowedError');
  permission = 'prompt';
  const refused = await record();
  expect(refused.state.status).toBe('inactive');
  // Nothing here clears `tell` between tests, so an alert from an earlier one would fail this as
  // well.
  expect(tell).toHaveBeenCalledExactlyOnceWith('Microphone permissions have not been allowed', 'error');

  answer = 'Headset';
  const held = await record();
  answer = new DOMException('', 'NotAllowedError');
  opened.at(-1)!.dispatchEvent(new Event('ended'));
  // The event only settles a promise, and the reopening follows later. The single call counted
  // below is therefore that reopening, not the first one.
  vi.mocked(getAudioStream).mockClear();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(getAudioStream).toHaveBeenCalledOnce();
  expect(held.state.pause).toBe('Microphone permissions have not been allowed');
  // Both are needed: the permission ends the wait, and the answer lets the opening succeed.
  [answer, permission] = ['Headset', 'granted'];
  await vi.advanceTimersByTimeAsync(4000);
  expect(held.state).toMatchObject({ status: 'connected', pause: undefined });
  await held.disconnect('a press');
});
