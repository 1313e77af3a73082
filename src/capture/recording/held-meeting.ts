import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { isMeetingGone, isRefusedForGood } from '../../core/api/errors.ts';
import { subscribeToStopRequests } from '../../core/desktop-bridge.ts';
import { atLogout } from '../../core/logout.ts';
import { queryClient } from '../../core/query-client.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { interruptOthers, isOthersTalking } from '../../meetings/interruptions.ts';
import type { MeetingIds } from '../../meetings/meeting.ts';
import { meetingKeys } from '../../meetings/meeting-details.ts';
import { finishMeeting } from '../../meetings/meetings.ts';
import { finishNotes, formatNotesRefusal } from '../../notes/typed-notes.ts';
import type { AlertSeverity, ShowAlert } from '../../ui/alerts.tsx';
import { isCancellation } from '../../ui/debounce.ts';
import { Logger } from '../../ui/logger.ts';
import { closeNotice, showNotice } from '../../ui/notices.ts';
import {
  findFed,
  type HeldState,
  type HeldStatus,
  isFed,
  sourceLevel,
  type UploadedFile,
  useHeldMeetings,
} from './held-state.ts';
import type { CallSource } from './meeting-sources.ts';
import { holdRecorder } from './microphone/recorder-lock.ts';
import { type RecordingUpload, resumeUploads, uploadOf } from './microphone/recording-upload.ts';
import { isSessionOver, ONLY_HERE } from './microphone/upload-errors.ts';
import { sendRest, whileSignedIn } from './send-rest.ts';

/** Pause between two tries to end a meeting. */
const PAUSE_MS = 5000;

export const SOURCE_NAMES: Record<CallSource, string> = {
  local: 'microphone',
  bots: 'meeting bot',
  phone: 'phone call',
  conference: 'conference call',
};

/** Gets the accounts of colleagues whom the member has agreed to interrupt. */
type End = (interrupts?: string[]) => Promise<unknown>;

/** Closes the notice that a meeting has ended, once something is recorded again. */
let closeEndNotice = () => {};

/** One try to connect a source. Its reports change nothing once it was given up. */
export interface Attempt {
  isGivenUp: () => boolean;
  /** Also tells whether the source runs outside this window. */
  onConnected: (isElsewhere?: boolean) => void;
  /** Reports that the source has ended by itself. */
  onEnded: () => void;
}

/**
 * A meeting that is held in this window: what feeds it, and how it ends. It belongs to no screen; they show its state.
 * There is one way for each end:
 * - `disconnect`: the member ends the source, and the meeting goes on,
 * - `release`: the source has ended by itself, or goes on without this window,
 * - `leave`: the member leaves the meeting's page,
 * - `end`: the member ends the meeting,
 * - `followEnd`: somebody else has ended it.
 */
export class HeldMeeting implements MeetingIds {
  readonly teamId: string;
  readonly meetingId: string;
  readonly upload: RecordingUpload;
  readonly #atFirst: HeldState;
  readonly #session = new AbortController();
  /** Aborted at logout. The meeting is not held any more then, and the next member hears nothing of it. */
  readonly session = this.#session.signal;
  #showAlert: ShowAlert = () => {};
  /** Ends the source, also one that is still on its way; undefined while nothing feeds the meeting. */
  #endSource?: End;
  /** Settles once the source before is gone. */
  #lastEnd?: Promise<void>;
  #closeNotice?: () => void;
  #nextTry?: ReturnType<typeof setTimeout>;

  constructor({ teamId, meetingId }: MeetingIds) {
    this.teamId = teamId;
    this.meetingId = meetingId;
    this.upload = uploadOf(teamId, meetingId);
    this.#atFirst = { teamId, meetingId, status: 'inactive', isElsewhere: false };
  }

  get state(): HeldState {
    const held = this.session.aborted ? undefined : useHeldMeetings.getState()[this.meetingId];
    return held ?? this.#atFirst;
  }

  /** Sets the way in which the member is told what becomes of the meeting, on any screen. */
  tellBy(showAlert: ShowAlert): void {
    this.#showAlert = showAlert;
    this.upload.tellBy(showAlert);
  }

  /** Tells the member, as long as they are there. */
  readonly showAlert: ShowAlert = (...alert) => {
    if (!this.session.aborted) this.#showAlert(...alert);
  };

  /** Whether a source can be connected now. */
  get isFree(): boolean {
    return !isFed(this.state) && this.state.status !== 'ending';
  }

  /** Whether it is recorded by the microphone of this computer. */
  get isRecorded(): boolean {
    return this.state.status === 'connected' && this.state.source === 'local';
  }

  #change(change: Partial<HeldState>): void {
    if (!this.session.aborted) useHeldMeetings.setState({ [this.meetingId]: { ...this.state, ...change } });
  }

  showFile(file: UploadedFile | undefined): void {
    this.#change({ file });
  }

  #become(status: HeldStatus, source?: CallSource, isElsewhere = false): void {
    this.#change({ status, source, isElsewhere });
    if (status === 'unended') {
      const rest = this.upload.isOnlyHere ? ` ${ONLY_HERE}` : '';
      this.#closeNotice ??= this.#offerEnd(
        `Your meeting has not ended yet. Noterra keeps trying.${rest}`,
        'warning',
      );
    } else if (status !== 'ending') {
      this.#closeNotice?.();
      this.#closeNotice = undefined;
    }
  }

  #offerEnd(message: string, severity: AlertSeverity): () => void {
    const onClick = () => void this.end().catch(Logger.error);
    return showNotice({ message, severity, action: { label: 'End Recording', onClick } });
  }

  /**
   * Connects a source in place of the one before. `begin` returns the function that ends it. Rejects when `begin` does,
   * unless the attempt was given up meanwhile.
   */
  async connect(source: CallSource, begin: (attempt: Attempt) => Promise<End>): Promise<void> {
    this.session.throwIfAborted();
    closeEndNotice();
    store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
    const isGivenUp = (): boolean => this.#endSource !== end;
    const start = async (): Promise<End> => {
      // A late end would take the next call or bot with it. The microphone doesn't wait for a slow network.
      await Promise.all([makeRoom(this), source !== 'local' && this.#lastEnd]);
      if (isGivenUp()) return async () => {};
      return begin({
        isGivenUp,
        onConnected: (isElsewhere) => {
          if (!isGivenUp()) this.#become('connected', source, isElsewhere);
        },
        onEnded: () => {
          if (!isGivenUp()) this.release();
        },
      });
    };
    const begun = start();
    // What has never begun needs no end.
    const end: End = async (interrupts) => (await begun.catch(() => undefined))?.(interrupts);
    this.#endSource = end;
    this.#become('connecting', source);
    try {
      await begun;
    } catch (error) {
      if (isGivenUp()) return;
      this.release();
      throw error;
    }
  }

  /** Forgets the source, and returns the function that ends it. */
  #letGo(next: HeldStatus): End | undefined {
    const end = this.#endSource;
    this.#endSource = undefined;
    this.#become(next, next === 'cut-off' ? this.state.source : undefined);
    sourceLevel.report(0);
    return end;
  }

  /** Settles when the source is ended, or can't be. Rejects when that would interrupt others, too; it goes on then. */
  async #stopSource(next: HeldStatus, interrupts: string[] = []): Promise<void> {
    const { source } = this.state;
    const isOpening = source === 'local' && !this.isRecorded;
    const end = this.#letGo(next);
    let refusal: Error | undefined;
    const ended = end?.(interrupts).then(
      () => {},
      (error) => {
        Logger.error('A source could not be ended:', error);
        if (isOthersTalking(error)) refusal = error;
        // A member who may not end it has no way back.
        else if (isRefusedForGood(error)) return;
        if (source && source !== 'local') this.#takeBack(source, end, refusal !== undefined);
      },
    );
    // A microphone that is still being opened is released when it comes. Everything else must be gone first.
    if (ended && !isOpening) this.#lastEnd = ended;
    await this.#lastEnd;
    if (refusal) throw refusal;
  }

  /** Shows a source again that goes on, since its end has failed. The one that waits for this end is given up. */
  #takeBack(source: CallSource, end: End, isAsked: boolean): void {
    if (!isAsked) {
      if (this.state.status === 'ending') return;
      const message = `The ${SOURCE_NAMES[source]} could not be disconnected, so it goes on. Please try again.`;
      this.showAlert(message, 'error');
    }
    const fed = findFed(useHeldMeetings.getState());
    if (fed && (fed.source === 'local' || fed.meetingId !== this.meetingId)) return;
    this.#endSource = end;
    this.#become('connected', source, true);
  }

  /** Ends the source, also for another one that is to take its place. */
  async makeWay(interrupts?: string[]): Promise<void> {
    if (this.#endSource) await this.#stopSource('inactive', interrupts);
  }

  async disconnect(): Promise<void> {
    const { source, isElsewhere } = this.state;
    // What runs outside this window may be a colleague's.
    if (!isElsewhere || !source || source === 'local') return this.makeWay();
    await interruptOthers(this, source, (interrupts) => this.makeWay(interrupts)).catch((error) => {
      if (!isCancellation(error)) this.showAlert(formatErrorMessage(error), 'error');
    });
  }

  release(): void {
    if (this.#endSource) this.#letGo('inactive');
  }

  /** Ends only a recording of this computer; other sources go on. Returns whether there was a recording. */
  leave(): boolean {
    const { isRecorded } = this;
    if (isRecorded) void this.#stopSource('cut-off');
    else if (this.state.source === 'local') void this.disconnect();
    return isRecorded;
  }

  /**
   * Rejects when the meeting can't be ended now, once the member was told. It is tried again then, since the open page
   * alone would keep it alive for ever. `told` holds the accounts of colleagues of whom the member knows that they may talk.
   */
  async end(told?: string[]): Promise<void> {
    try {
      await interruptOthers(this, 'end', (interrupts) => this.#end(interrupts), told);
    } catch (error) {
      if (isOthersTalking(error)) this.showAlert(formatErrorMessage(error), 'error');
      throw error;
    }
  }

  async #end(interrupts: string[]): Promise<void> {
    store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
    this.#change({ interrupts });
    try {
      await this.#stopSource('ending', interrupts);
      await sendRest(this);
      await whileSignedIn(this, () => finishMeeting(this.state)).catch((error) => {
        if (!isOthersTalking(error)) this.showAlert(formatErrorMessage(error), 'error');
        throw error;
      });
      this.#hasEnded();
    } catch (error) {
      this.#endLater(error);
      throw error;
    }
  }

  /**
   * Brings what was recorded and typed here to the ended meeting. Returns whether all has arrived; otherwise the member
   * was told, and `end` tries it again. Whoever was being recorded is told the reason of the end.
   */
  async followEnd(reason: string): Promise<boolean> {
    const { source, isElsewhere } = this.state;
    // A phone call goes on: people are still talking. Bots and conference calls have ended with the meeting.
    const goesOn = source === 'phone' && isFed(this.state) && !isElsewhere;
    if (goesOn) this.#tellEnd(`${reason}. Your phone call goes on until you hang up.`);
    else if (isFed(this.state)) this.#tellEnd(`${reason}, so it is recorded no longer.`);
    try {
      if (source === 'local') await this.#stopSource('ending');
      else if (!goesOn) this.#letGo('ending');
      await this.#lastEnd;
      await this.upload.keepSending();
      await sendRest(this);
      return true;
    } catch (error) {
      Logger.error('The meeting has ended, but something of it is still here:', error);
      return false;
    } finally {
      if (this.state.status === 'ending') this.#become('inactive');
    }
  }

  /** Ends what this window records of a meeting, or uploads to it, that is closed to its member now, for the given reason. */
  async shut(reason: string): Promise<void> {
    const { file } = this.state;
    if (this.isRecorded) {
      this.#tellEnd(`${reason} Your recording has ended. What was recorded until then stays in the meeting.`);
    } else if (file && file.progress < 1) {
      file.cancel();
      this.#tellEnd(`${reason} Your file was not uploaded.`);
    }
    // What others have connected is theirs.
    if (this.state.isElsewhere) this.release();
    else await this.disconnect();
  }

  /** Tells people who may still be talking, and not look at the screen just now. */
  #tellEnd(message: string): void {
    if (!this.session.aborted) closeEndNotice = showNotice({ message, severity: 'warning' });
  }

  /** Has the page of the meeting, and the lists, say that it has ended. */
  #hasEnded(): void {
    if (!this.#endSource) this.#become('inactive');
    for (const queryKey of meetingKeys(this)) void queryClient.invalidateQueries({ queryKey });
  }

  /** Tries to end the meeting again, unless somebody goes on with it or the service has refused it for good. */
  #endLater(error?: unknown): void {
    if (this.#endSource || this.session.aborted) return;
    const isRefused = isRefusedForGood(error) && !isSessionOver(error);
    this.#become(isRefused ? 'inactive' : 'unended');
    if (isRefused) return;
    clearTimeout(this.#nextTry);
    this.#nextTry = setTimeout(() => this.#tryAgain(), PAUSE_MS);
  }

  /** Nobody is told of a try that fails, and nothing moves on the page, unless it was the last one. */
  async #tryAgain(): Promise<void> {
    const isWanted = () => this.state.status === 'unended';
    try {
      if (isWanted()) await this.upload.finish();
      if (isWanted()) await finishNotes(this.meetingId);
      // Rejects while another tab records: there, somebody goes on with the meeting.
      if (isWanted()) (await holdRecorder(this.meetingId))();
      if (isWanted()) await finishMeeting(this.state);
      if (isWanted()) this.#hasEnded();
    } catch (error) {
      Logger.info('The meeting can’t be ended yet:', error);
      if (!isWanted()) return;
      this.#endLater(error);
      if (isWanted() || isMeetingGone(error)) return;
      const reason = formatNotesRefusal(error) ?? formatErrorMessage(error);
      this.#closeNotice = this.#offerEnd(`Your meeting could not be ended. ${reason}`, 'error');
    }
  }

  resume(): void {
    if (this.state.status === 'unended') this.#endLater();
  }

  /** The member logs out: what this window does for the meeting is over. A bot goes on by itself. */
  forget(): void {
    if (!this.leave()) this.release();
    this.state.file?.cancel();
    clearTimeout(this.#nextTry);
    this.#session.abort();
    this.upload.tellBy(() => {});
  }
}

const meetings = new Map<string, HeldMeeting>();

/** The held meeting, the same for all screens. */
export function heldMeeting(ids: MeetingIds, showAlert: ShowAlert): HeldMeeting {
  const meeting = meetings.get(ids.meetingId) ?? new HeldMeeting(ids);
  meetings.set(ids.meetingId, meeting);
  meeting.tellBy(showAlert);
  return meeting;
}

/** Goes on with what earlier pages have left here: sound that wasn't sent, and meetings that couldn't be ended. */
export function resumeMeetings(showAlert: ShowAlert): Promise<void> {
  for (const state of Object.values(useHeldMeetings.getState())) heldMeeting(state, showAlert).resume();
  return resumeUploads(showAlert);
}

function findFedMeeting(): HeldMeeting | undefined {
  const fed = findFed(useHeldMeetings.getState());
  return fed && meetings.get(fed.meetingId);
}

/** Ends what this window feeds, for another source. A bot or call of another meeting goes on by itself. */
async function makeRoom(next: HeldMeeting): Promise<void> {
  const fed = findFedMeeting();
  if (fed === next || fed?.state.source === 'local') await fed.makeWay();
  else fed?.release();
}

// The next member of this window has nothing to go on with.
atLogout(() => {
  for (const meeting of meetings.values()) meeting.forget();
  meetings.clear();
  useHeldMeetings.setState({}, true);
  closeNotice();
});
subscribeToStopRequests(() => {
  const fed = findFedMeeting();
  if (fed?.state.status === 'connected') void fed.disconnect();
});
