import type { QueryKey } from '@tanstack/react-query';
import { awaitDevices } from '../../audio/await-devices.ts';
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
import { meetingDetailsQuery } from '../../meetings/meeting-details.ts';
import { meetingStatusKey } from '../../meetings/meetings.ts';
import { Logger } from '../../ui/logger.ts';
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

/** Numbers of recorded pieces after which the page asks whether the meeting still goes on, and whether words were heard. */
const PIECES_PER_LOOK = 5;
const PIECES_PER_READ = 60;

const refresh = (queryKey: QueryKey) =>
  void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });

/** Time after which people are told that nothing is heard from their microphone. */
const SILENT_MS = 10_000;

/** Whether the browser opens the microphone without a question. */
async function isAllowed(): Promise<boolean> {
  const permission = await navigator.permissions.query({ name: 'microphone' }).catch(() => undefined);
  return permission?.state === 'granted';
}

/** Records into a meeting with one microphone after the other, from the press that begins it to the one that ends it. */
class MicrophoneRecording {
  readonly #held: HeldMeeting;
  readonly #attempt: Attempt;
  readonly #over = Promise.withResolvers<void>();
  #isOver = false;
  /** Whether the recording has begun, so that a microphone that can't be recorded is but a pause. */
  #isBegun = false;
  #pause?: string;
  /** Start of the present microphone's recording, on the clock of the level. */
  #start = 0;
  #pieces = 0;
  /** Settles with the last piece of all microphones so far. */
  #lastPiece: Promise<unknown> = Promise.resolve();
  /** Names of the first microphone and the present one. */
  #first?: string;
  #present?: string;

  constructor(held: HeldMeeting, attempt: Attempt) {
    this.#held = held;
    this.#attempt = attempt;
  }

  end(): void {
    this.#isOver = true;
    this.#over.resolve();
  }

  /**
   * Records until the end, and settles once the last piece is kept. Rejects if the very first microphone can't be recorded, other
   * than for want of one. `isResumed` says that there was one before.
   */
  async run(isResumed: boolean): Promise<void> {
    // The window stays open and awake, and the desktop's tray offers to stop.
    const endWork = beginWorkHere();
    const timer = setInterval(this.#report, 1000);
    try {
      while (!this.#isOver) {
        try {
          const capture = await this.#open();
          if (!capture) break;
          this.#begin();
          if (await this.#record(capture)) continue;
          await this.#wait(false);
        } catch (error) {
          Logger.warn('The microphone can’t be recorded:', error);
          if (!this.#isBegun && !isResumed && !isMicrophoneAway(error)) throw error;
          this.#begin();
          this.#pauseFor(formatProblem(error) ?? NOTHING_RECORDED);
          await this.#wait((error as Error).name === 'NotAllowedError');
        }
      }
      await this.#lastPiece;
    } finally {
      clearInterval(timer);
      desktopBridge?.onRecordingStatus('idle');
      endWork();
      void this.#held.upload.keepSending();
    }
  }

  #begin(): void {
    if (this.#isBegun) return;
    this.#isBegun = true;
    this.#attempt.onConnected();
    desktopBridge?.onRecordingStatus('in-progress');
  }

  #report = (): void => {
    const { heard, reported } = sourceLevel.times;
    // Without a level, silence can't be told from speech.
    const isSilent = !this.#pause && reported - Math.max(heard, this.#start) > SILENT_MS;
    const substitute = this.#pause || this.#present === this.#first ? undefined : this.#present;
    this.#attempt.onReport({ wantedAt: Date.now(), pause: this.#pause, isSilent, substitute });
  };

  #pauseFor(reason: string | undefined): void {
    this.#pause = reason;
    this.#report();
  }

  /** Waits until there may be another microphone. Nobody who has refused the browser's question gets it every two seconds. */
  async #wait(isRefused: boolean): Promise<void> {
    do await Promise.race([awaitDevices(), this.#over.promise]);
    while (isRefused && !this.#isOver && !(await isAllowed()));
  }

  /** Opens the microphone. One that comes only after the end is let go. */
  async #open(): Promise<AudioCapture | undefined> {
    const opening = getAudioStream();
    const capture = await Promise.race([opening, this.#over.promise]);
    if (!this.#isOver && capture) return capture;
    opening.then(({ release }) => release()).catch(Logger.info);
    return undefined;
  }

  /** Records a microphone until it's gone, or the browser records nothing any more. Returns whether it has recorded anything. */
  async #record({ recording, metering, tracks, release }: AudioCapture): Promise<boolean> {
    const { promise: interruption, resolve: interrupt } = Promise.withResolvers<string>();
    const before = this.#pieces;
    const keep = this.#held.upload.addRun();
    let isOver = false;
    const takePiece = (piece: Blob) => {
      this.#countPiece();
      // The last one comes after the interruption.
      if (this.#pause && !isOver) this.#pauseFor(undefined);
      return keep(piece);
    };
    const fail = () => interrupt(NOTHING_RECORDED);
    const recorder = createRecorder(recording, PIECE_MS, takePiece, release, fail);
    const meter = createVolumeReporter(metering, sourceLevel.report);
    try {
      recorder.start();
    } catch (error) {
      release();
      throw error;
    }
    this.#start = performance.now();
    // The service learns of it only now, so that nobody waits for it.
    void this.#held.upload.open();
    // The recording goes on without a level.
    meter.start().catch(() => {});
    this.#present = metering.getAudioTracks()[0]?.label;
    this.#first ??= this.#present;
    for (const track of tracks) track.addEventListener('ended', () => interrupt(DISCONNECTED));
    const reason = await Promise.race([interruption, this.#over.promise]);
    isOver = true;
    meter.stop();
    this.#lastPiece = Promise.all([this.#lastPiece, recorder.finish().finally(meter.finish)]);
    if (reason) this.#pauseFor(reason);
    return this.#pieces > before;
  }

  #countPiece(): void {
    this.#pieces++;
    // Nobody is to talk on after a colleague has ended the meeting. Pieces come on time in a hidden window, too.
    if (this.#pieces % PIECES_PER_LOOK === 0) refresh(meetingStatusKey(this.#held));
    if (this.#pieces % PIECES_PER_READ === 0) {
      refresh(meetingDetailsQuery(this.#held.teamId, this.#held.meetingId).queryKey);
    }
  }
}

/** Settle once a meeting's last recording in this window is kept. On a busy disk, another press may come before that. */
const recordings = new WeakMap<HeldMeeting, Promise<unknown>>();

/**
 * Records the microphone into a meeting, in place of what feeds it. Why that isn't possible is told to the member. `isResumed` says
 * that a page goes on with what it recorded before it was loaded anew.
 */
export async function recordMeeting(held: HeldMeeting, isResumed = false): Promise<void> {
  const start = async (attempt: Attempt) => {
    await recordings.get(held);
    const letGo = await holdRecorder(held.meetingId);
    const recording = new MicrophoneRecording(held, attempt);
    const recorded = recording.run(isResumed).finally(letGo);
    const kept = recorded.catch((error) => {
      if (attempt.isGivenUp()) return;
      attempt.onEnded();
      const unknown = 'An unexpected error has occured. We could not start recording.';
      held.showAlert(formatProblem(error) ?? unknown, 'error');
    });
    recordings.set(held, kept);
    return async () => {
      recording.end();
      await recorded;
    };
  };
  try {
    await held.connect('local', start);
  } catch (error) {
    if (!(error instanceof RecordedElsewhere)) throw error;
    // A copied tab looks as if it was loaded anew.
    if (!isResumed) held.showAlert('This meeting is already being recorded in another tab.', 'error');
  }
}
