import { formatErrorMessage } from '../../core/api/error-texts.ts';
import {
  isMeetingGone,
  isOfOwnerAlone,
  isOutsideTeam,
  isRefused,
  isRefusedForGood,
} from '../../core/api/errors.ts';
import { subscribeToStopRequests } from '../../core/desktop-bridge.ts';
import { atLogout } from '../../core/logout.ts';
import { queryClient } from '../../core/query-client.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { interruptOthers, isOthersTalking } from '../../meetings/interruptions.ts';
import type { MeetingIds } from '../../meetings/meeting.ts';
import { meetingKeys } from '../../meetings/meeting-details.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { finishMeeting, getMeetingStatus } from '../../meetings/meetings.ts';
import { finishNotes, formatNotesRefusal } from '../../notes/typed-notes.ts';
import type { OptionalAlertAction, ShowAlert } from '../../ui/alerts.tsx';
import { isCancellation } from '../../ui/debounce.ts';
import { Logger } from '../../ui/logger.ts';
import { closeNotice, showNotice } from '../../ui/notices.ts';
import {
  findFed,
  type HeldState,
  type HeldStatus,
  isFed,
  type MicrophoneReport,
  sourceLevel,
  type UploadedFile,
  useHeldMeetings,
} from './held-state.ts';
import type { CallSource } from './meeting-sources.ts';
import { holdRecorder } from './microphone/recorder-lock.ts';
import { type RecordingUpload, uploadOf } from './microphone/recording-upload.ts';
import { ONLY_HERE } from './microphone/upload-errors.ts';
import { sendRest, whileSignedIn } from './send-rest.ts';

/** Pauses between two tries to end a meeting, without an answer and after a refusal. */
const PAUSE_MS = 5000;
const LONG_PAUSE_MS = 30_000;

/**
 * Who may end what feeds a meeting from this window, and how the meeting stands then. Whatever else happens to a recording is a
 * pause [`tests/imports.test.ts`].
 */
const STATUS_AFTER = {
  /** The member, on a button or in the desktop's tray. */
  'a press': 'inactive',
  'another source': 'inactive',
  'another address': 'cut-off',
  'a logout': 'cut-off',
  /** The question whether anybody is still there, which nobody has answered. */
  'long silence': 'inactive',
  /** By the member, or by a colleague whose name the service tells. */
  'the end of the meeting': 'ending',
  /** The meeting is private now. */
  'its owner': 'inactive',
} satisfies Record<string, HeldStatus>;

type Ender = keyof typeof STATUS_AFTER;

export const SOURCE_NAMES: Record<CallSource, string> = {
  local: 'microphone',
  bots: 'meeting bot',
  phone: 'phone call',
  conference: 'conference call',
};

/** Gets the accounts of colleagues whom the member has agreed to interrupt. */
type End = (interrupts?: string[]) => Promise<unknown>;

let closeEndNotice = () => {};

/** Closes the notice that a recording has ended, once something is recorded again or the page of a meeting is open. */
export const forgetEnd = () => closeEndNotice();

/** One try to connect a source. Its reports change nothing once it was given up. */
export interface Attempt {
  isGivenUp: () => boolean;
  /** Also tells whether the source runs outside this window. */
  onConnected: (isElsewhere?: boolean) => void;
  /** Reports that the source has ended by itself. */
  onEnded: () => void;
  /** Reports how the microphone does. */
  onReport: (report: MicrophoneReport) => void;
}

/**
 * A meeting that is held in this window: what feeds it, and how it ends. It belongs to no screen; they show its state.
 * There is one way for each end:
 * - `disconnect`: somebody of the list above ends the source, and the meeting goes on,
 * - `release`: the source has ended by itself, or goes on without this window,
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
  /** Why the meeting hasn't ended yet, as the member was told, and how to take that back. */
  #told?: { message: string; close: () => void };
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
    // Also a microphone that is still on its way is recorded by the page that is loaded next.
    const wantedAt = source === 'local' && status !== 'cut-off' ? Date.now() : undefined;
    const report = { wantedAt, pause: undefined, isSilent: undefined, substitute: undefined };
    this.#change({ status, source, isElsewhere, ...report });
    if (status === 'ending' || status === 'unended') return;
    this.#told?.close();
    this.#told = undefined;
  }

  /** Tells that the meeting hasn't ended yet, and why if the service has refused it. */
  #tellUnended(error: unknown): void {
    const reason = isRefused(error) && ` ${formatNotesRefusal(error) ?? formatErrorMessage(error)}`;
    const rest = this.upload.isOnlyHere && ` ${ONLY_HERE}`;
    const message = `Your meeting has not ended yet.${reason || ''} Noterra keeps trying.${rest || ''}`;
    // Whoever has closed it isn't told the same again.
    if (message === this.#told?.message) return;
    const onClick = () => void this.end().catch(Logger.error);
    const close = showNotice({
      message,
      severity: 'warning',
      action: { label: 'End Recording', onClick },
    });
    this.#told = { message, close };
  }

  /**
   * Connects a source in place of the one before. `begin` returns the function that ends it. Rejects when `begin` does,
   * unless the attempt was given up meanwhile.
   */
  async connect(source: CallSource, begin: (attempt: Attempt) => Promise<End>): Promise<void> {
    this.session.throwIfAborted();
    forgetEnd();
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
        onReport: (report) => {
          if (!isGivenUp()) this.#change(report);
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

  /**
   * Ends the source, if there is one. Settles when that is gone, or can't be ended. Rejects when that would interrupt others, too;
   * it goes on then.
   */
  async #stopSource(by: Ender, interrupts: string[] = []): Promise<void> {
    const { source, status } = this.state;
    const next = STATUS_AFTER[by];
    const isOpening = status === 'connecting' && !this.isInterrupted;
    if (isFed(this.state)) Logger.info(`The source "${source}" is ended by ${by}.`);
    else if (next !== 'ending') return;
    // What was never recorded isn't cut off.
    const end = this.#letGo(next === 'cut-off' && isOpening ? 'inactive' : next);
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
    this.#lastEnd = ended ?? this.#lastEnd;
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

  /** Ends the source for another one that is to take its place. */
  makeWay = () => this.#stopSource('another source');

  async disconnect(by: Ender): Promise<void> {
    const { source, isElsewhere } = this.state;
    // What runs outside this window may be a colleague's.
    if (!isElsewhere || !source || source === 'local') return this.#stopSource(by);
    await interruptOthers(this, source, (interrupts) => this.#stopSource(by, interrupts)).catch((error) => {
      if (!isCancellation(error)) this.showAlert(formatErrorMessage(error), 'error');
    });
  }

  release(): void {
    if (isFed(this.state)) this.#letGo('inactive');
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
      await this.#stopSource('the end of the meeting', interrupts);
      await sendRest(this);
      await whileSignedIn(this, () => finishMeeting(this.state)).catch((error) => {
        if (!isOthersTalking(error)) this.showAlert(formatErrorMessage(error), 'error');
        throw error;
      });
      this.#hasEnded();
    } catch (error) {
      if (!isOthersTalking(error)) this.#endLater(error);
      // The member is asked whether to interrupt them. A colleague's bot or call is shown again meanwhile.
      else if (this.state.status === 'ending') this.#become('inactive');
      throw error;
    }
  }

  /**
   * Brings what was recorded and typed here to the ended meeting. Returns whether all has arrived; otherwise the member
   * was told, and `end` tries it again. Whoever was being recorded is told the reason of the end.
   */
  async followEnd(reason: string): Promise<boolean> {
    const { source, isElsewhere } = this.state;
    const isFedHere = isFed(this.state) && !isElsewhere;
    // A phone call goes on: people are still talking. Bots and conference calls have ended with the meeting, as its page tells.
    const goesOn = source === 'phone' && isFedHere;
    if (goesOn) this.tellEnd(`${reason}. Your phone call goes on until you hang up.`);
    else if (source === 'local' && isFedHere) this.tellEnd(`${reason}, so it is recorded no longer.`);
    try {
      if (source === 'local') await this.#stopSource('the end of the meeting');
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

  /** Ends what this window records of a meeting, or uploads to it, that its owner has made private, for the given reason. */
  async shut(reason: string): Promise<void> {
    const { file, isElsewhere } = this.state;
    if (file && file.progress < 1) {
      file.cancel();
      this.tellEnd(`${reason} Your file was not uploaded.`);
    }
    // What others have connected is theirs.
    if (isElsewhere) return this.release();
    const rest = 'Your recording has ended. What was recorded until then stays in the meeting.';
    await this.endAndTell('its owner', `${reason} ${rest}`);
  }

  /** Ends a recording, and tells why to a member who may still be talking. */
  async endAndTell(by: Ender, reason: string, action?: OptionalAlertAction): Promise<void> {
    if (this.isRecorded) this.tellEnd(reason, action);
    await this.disconnect(by);
  }

  /** Tells people who may still be talking, and not look at the screen just now. */
  tellEnd(message: string, action?: OptionalAlertAction): void {
    if (!this.session.aborted) closeEndNotice = showNotice({ message, severity: 'warning', action });
  }

  /** Has the page of the meeting, and the lists, say that it has ended. */
  #hasEnded(): void {
    if (!this.#endSource) this.#become('inactive');
    for (const queryKey of meetingKeys(this)) void queryClient.invalidateQueries({ queryKey });
  }

  /** Tries to end the meeting again, unless somebody goes on with it or its end is none of the member's business any more. */
  #endLater(error?: unknown): void {
    if (this.#endSource || this.session.aborted) return;
    if (isMeetingGone(error) || isOutsideTeam(error) || isOfOwnerAlone(error)) {
      this.#become('inactive');
      return;
    }
    this.#become('unended');
    this.#tellUnended(error);
    clearTimeout(this.#nextTry);
    this.#nextTry = setTimeout(() => this.#tryAgain(), isRefused(error) ? LONG_PAUSE_MS : PAUSE_MS);
  }

  /** Nobody is told of a try that fails, and nothing moves on the page. */
  async #tryAgain(): Promise<void> {
    const isWanted = () => this.state.status === 'unended';
    try {
      const steps = [
        () => this.upload.finish(),
        () => finishNotes(this.meetingId),
        // Rejects while another tab records: there, somebody goes on with the meeting.
        async () => (await holdRecorder(this.meetingId))(),
        () => finishMeeting(this.state),
      ];
      // The service ends it by itself once nobody holds it any more. What is left here joins it then.
      const isOver = !isLive({ status: await getMeetingStatus(this) });
      for (const step of isOver ? [] : steps) if (isWanted()) await step();
      if (isWanted()) this.#hasEnded();
    } catch (error) {
      Logger.info('The meeting can’t be ended yet:', error);
      if (isWanted()) this.#endLater(error);
    }
  }

  /** Whether it was recorded until its page was loaded anew, and is to be recorded again. */
  get isInterrupted(): boolean {
    return isFed(this.state) && !this.#endSource;
  }

  resume(): void {
    if (this.state.status === 'unended') this.#endLater();
  }

  /** The member logs out: what this window does for the meeting is over. A bot goes on by itself. */
  forget(): void {
    if (this.state.source === 'local') void this.disconnect('a logout');
    else this.release();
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

function findFedMeeting(): HeldMeeting | undefined {
  const fed = findFed(useHeldMeetings.getState());
  return fed && meetings.get(fed.meetingId);
}

/** Ends what this window feeds, for another source. A bot or call of another meeting goes on by itself. */
async function makeRoom(next: HeldMeeting): Promise<void> {
  const fed = findFedMeeting();
  const isEnded = fed === next || fed?.state.source === 'local';
  if (isEnded && !fed.isInterrupted) await fed.makeWay();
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
  if (fed?.state.status === 'connected') void fed.disconnect('a press');
});
