import { createVolumeReporter } from '../../audio/level-meter.ts';
import { createRecorder } from '../../audio/recorder.ts';
import {
  type AudioCapture,
  formatMicrophoneProblem,
  getAudioStream,
  isMicrophoneAway,
  NoSystemAudio,
} from '../../audio/streams.ts';
import { desktopBridge } from '../../core/desktop-bridge.ts';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { queryClient } from '../../core/query-client.ts';
import { meetingStatusKey } from '../../meetings/meetings.ts';
import { Logger } from '../../ui/logger.ts';
import { showNotice } from '../../ui/notices.ts';
import type { Attempt, HeldMeeting } from './held-meeting.ts';
import { sourceLevel } from './held-state.ts';
import { holdRecorder, RecordedElsewhere } from './microphone/recorder-lock.ts';
import { PIECE_MS } from './microphone/recording-upload.ts';

/*
 * The wish to record a meeting by the microphone, of which a window has one at a time. It is
 * - off, until somebody presses "Record",
 * - on, until another press: `HeldMeeting` lists who may end it. Whichever microphone there is gets recorded,
 * - paused, while there is none or the browser records nothing. That ends by itself, and people see it as long as it lasts.
 * Only this file opens a meeting's microphone.
 */

const NO_SYSTEM_AUDIO =
  "Your computer's sound can't be recorded. Please allow Noterra to record the screen and system audio in your computer's settings, and try again.";
const DISCONNECTED = 'Your microphone was disconnected.';
const NOTHING_RECORDED = 'Your browser records nothing. If this lasts, please use another one.';

const formatProblem = (error: unknown): string | undefined =>
  error instanceof NoSystemAudio ? NO_SYSTEM_AUDIO : formatMicrophoneProblem(error);

/** Number of recorded pieces after which the page asks whether the meeting still goes on. */
const PIECES_PER_LOOK = 5;

/** Longest time between two looks for a microphone. */
const LOOK_MS = 2000;

/** Time after which people are told that nothing is heard from their microphone. */
const SILENT_MS = 10_000;

/** Whether the browser opens the microphone without a question. */
async function isAllowed(): Promise<boolean> {
  const permission = await navigator.permissions.query({ name: 'microphone' }).catch(() => undefined);
  return permission?.state === 'granted';
}

/** Waits until there may be another microphone. Nobody who has refused the browser's question gets it every two seconds. */
async function waitForDevices(over: AbortSignal, isRefused: boolean): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  const look = async () => {
    if (!isRefused || (await isAllowed())) resolve();
  };
  const timer = setInterval(look, LOOK_MS);
  const listening = new AbortController();
  const once = { signal: listening.signal };
  navigator.mediaDevices.addEventListener('devicechange', () => resolve(), once);
  over.addEventListener('abort', () => resolve(), once);
  if (!over.aborted) await promise;
  clearInterval(timer);
  listening.abort();
}

/** Records into a meeting with one microphone after the other until the end. Rejects if the first one may not be recorded. */
async function keepRecording(
  held: HeldMeeting,
  attempt: Attempt,
  { over, isResumed }: { over: AbortSignal; isResumed: boolean },
): Promise<void> {
  const { upload } = held;
  const whenOver = new Promise<void>((resolve) => over.addEventListener('abort', () => resolve()));
  let pause: string | undefined;
  /** Start of the present run, on the clock of the level. */
  let start = performance.now();
  let pieces = 0;
  let lastPieces: Promise<unknown> = Promise.resolve();
  let firstName: string | undefined;
  let closeNotice = () => {};

  const report = () => {
    const { heard, reported } = sourceLevel.times;
    // Without a level, silence can't be told from speech.
    const isSilent = pause === undefined && reported - Math.max(heard, start) > SILENT_MS;
    attempt.onReport({ wantedAt: Date.now(), pause, isSilent });
  };
  const pauseFor = (reason: string) => {
    pause = reason;
    report();
  };

  /** Tells of another microphone than the first, until that is back. */
  const tellMicrophone = (name: string) => {
    closeNotice();
    firstName ??= name;
    if (name === firstName) return;
    const message = `${DISCONNECTED} The recording goes on with another one: ${name}.`;
    closeNotice = showNotice({ message, severity: 'info' });
  };

  /** Opens the microphone. One that comes only after the end is let go. */
  const open = async (): Promise<AudioCapture | undefined> => {
    const opening = getAudioStream();
    const capture = await Promise.race([opening, whenOver]);
    if (!over.aborted && capture) return capture;
    opening.then(({ release }) => release()).catch(Logger.info);
    return undefined;
  };

  /** Records a microphone until it's gone, or the browser records nothing any more. Returns whether it has recorded anything. */
  const record = async ({ recording, metering, tracks, release }: AudioCapture): Promise<boolean> => {
    const { promise: interruption, resolve: interrupt } = Promise.withResolvers<string>();
    const before = pieces;
    let isOver = false;
    const keep = upload.addRun();
    const takePiece = (piece: Blob) => {
      pieces++;
      if (pause !== undefined && !isOver) {
        pause = undefined;
        report();
      }
      // Nobody is to talk on after a colleague has ended the meeting. Pieces come on time in a hidden window, too.
      if (pieces % PIECES_PER_LOOK === 0) {
        void queryClient.invalidateQueries({ queryKey: meetingStatusKey(held) }, { cancelRefetch: false });
      }
      return keep(piece);
    };
    const recorder = createRecorder(recording, PIECE_MS, takePiece, release, () =>
      interrupt(NOTHING_RECORDED),
    );
    const meter = createVolumeReporter(metering, sourceLevel.report);
    try {
      recorder.start();
    } catch (error) {
      release();
      throw error;
    }
    start = performance.now();
    // The recording goes on without a level.
    meter.start().catch(() => {});
    tellMicrophone(metering.getAudioTracks()[0]?.label ?? '');
    for (const track of tracks) track.addEventListener('ended', () => interrupt(DISCONNECTED));
    const reason = await Promise.race([interruption, whenOver]);
    isOver = true;
    meter.stop();
    lastPieces = Promise.all([lastPieces, recorder.finish().finally(meter.finish)]);
    if (reason) pauseFor(reason);
    return pieces > before;
  };

  // The window stays open and awake, and the desktop's tray offers to stop.
  const endWork = beginWorkHere();
  const timer = setInterval(report, 1000);
  let isBegun = false;
  const begin = () => {
    if (isBegun) return;
    isBegun = true;
    attempt.onConnected();
    desktopBridge?.onRecordingStatus('in-progress');
    // The service learns of it only once sound is recorded, so that nobody waits for it.
    upload.open().catch(Logger.error);
  };
  try {
    while (!over.aborted) {
      let hasRecorded = false;
      let isRefused = false;
      try {
        const capture = await open();
        if (!capture) break;
        begin();
        hasRecorded = await record(capture);
      } catch (error) {
        Logger.warn('The microphone can’t be recorded:', error);
        if (!isBegun && !isResumed && !isMicrophoneAway(error)) throw error;
        begin();
        isRefused = !isMicrophoneAway(error);
        pauseFor(formatProblem(error) ?? NOTHING_RECORDED);
      }
      if (!hasRecorded) await waitForDevices(over, isRefused);
    }
    await lastPieces;
  } finally {
    clearInterval(timer);
    closeNotice();
    desktopBridge?.onRecordingStatus('idle');
    endWork();
    void upload.keepSending();
  }
}

/**
 * Records the microphone into a meeting, in place of what feeds it. Why that isn't possible is told to the member. `isResumed` says
 * that a page goes on with what it recorded before it was loaded anew.
 */
export async function recordMeeting(held: HeldMeeting, isResumed = false): Promise<void> {
  try {
    await held.connect('local', async (attempt) => {
      const letGo = await holdRecorder(held.meetingId);
      const over = new AbortController();
      const recorded = keepRecording(held, attempt, { over: over.signal, isResumed })
        .catch((error) => {
          if (attempt.isGivenUp()) return;
          attempt.onEnded();
          const problem = formatProblem(error);
          held.showAlert(
            problem ?? 'An unexpected error has occured. We could not start recording.',
            'error',
          );
        })
        .finally(letGo);
      return () => {
        over.abort();
        return recorded;
      };
    });
  } catch (error) {
    if (!(error instanceof RecordedElsewhere)) throw error;
    // A copied tab looks as if it was loaded anew.
    if (!isResumed) held.showAlert('This meeting is already being recorded in another tab.', 'error');
  }
}
