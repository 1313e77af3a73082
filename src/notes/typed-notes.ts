import {
  isContentTooLarge,
  isForbidden,
  isOfOwnerAlone,
  isRefused,
  ServiceError,
} from '../core/api/errors.ts';
import { beforeLogout } from '../core/logout.ts';
import { getSignedInAccountId } from '../core/session.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { Logger } from '../ui/logger.ts';
import { allDraftsRead, areDraftsKept } from './draft-store.ts';
import { listTypedNotes, NoteDrafts } from './note-drafts.ts';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 20_000;
/** Pause after a refusal, which may be lifted, as when a role is given back, but rarely soon. */
const LONGEST_PAUSE_REFUSED_MS = 3_600_000;

/** Statuses of refusals that pass soon: the session is over, a colleague was quicker, or too much was asked at once. */
const PASSING = [401, 409, 429];

/**
 * The notes that one member types while a meeting is held. They belong to no screen: drafts are kept in the
 * browser and sent until the service has them, if need be by a later page or session.
 */
export class TypedNotes {
  readonly drafts: NoteDrafts;
  readonly #accountId: string;
  readonly #meetingId: string;
  #saving?: Promise<void>;
  #pause = FIRST_PAUSE_MS;
  #timer?: ReturnType<typeof setTimeout>;
  #isTypedHere = false;

  constructor(accountId: string, ids: MeetingIds) {
    this.drafts = new NoteDrafts(accountId, ids, 'manualNote');
    this.#accountId = accountId;
    this.#meetingId = ids.meetingId;
  }

  /** Whether closing the page needs a warning, because words typed in it are not saved. */
  get isWarningDue(): boolean {
    return this.#isTypedHere && !this.drafts.isEmpty;
  }

  isOf(accountId: string | undefined, meetingId: string): boolean {
    return this.#accountId === accountId && this.#meetingId === meetingId;
  }

  keep(note: MeetingNote, text: string): void {
    this.#isTypedHere = true;
    this.drafts.keep(note, text);
  }

  /**
   * Settles once the service has every text typed so far; what is typed later needs another call. Rejects when a
   * text can't be saved now, and then tries again by itself.
   */
  async send(): Promise<void> {
    const typed = new Set(this.drafts.texts);
    try {
      while (this.drafts.texts.some((text) => typed.has(text))) await this.#saveOnce();
      this.#pause = FIRST_PAUSE_MS;
    } catch (error) {
      this.#tryLater(error);
      throw error;
    }
  }

  #tryLater(error: unknown): void {
    clearTimeout(this.#timer);
    const isLasting = isRefused(error) && !PASSING.includes(error.status);
    const pause = Math.min(this.#pause, isLasting ? LONGEST_PAUSE_REFUSED_MS : LONGEST_PAUSE_MS);
    this.#timer = setTimeout(() => {
      this.#pause = pause * 2;
      this.send().catch(Logger.warn);
    }, pause);
  }

  /** Sends the drafts as they stand. Calls that come meanwhile share the request under way. */
  #saveOnce(): Promise<void> {
    this.#saving ??= navigator.locks
      .request(`notes ${this.#meetingId}`, async () => {
        // All windows share one session, which may have become somebody else's.
        if (getSignedInAccountId() !== this.#accountId) throw new ServiceError('unauthorized', 401);
        await this.drafts.send();
      })
      .finally(() => {
        this.#saving = undefined;
      });
    return this.#saving;
  }
}

const opened = new Map<string, TypedNotes>();

/** The notes that a member types in a meeting; all parts of the page share them. */
export function typedNotesOf(accountId: string, teamId: string, meetingId: string): TypedNotes {
  const key = [accountId, teamId, meetingId].join('-');
  const notes = opened.get(key) ?? new TypedNotes(accountId, { teamId, meetingId });
  opened.set(key, notes);
  return notes;
}

/** Error shown when a note is longer than the service takes. */
export const NOTE_TOO_LONG = 'One of your notes is too long to be saved. Please shorten it.';

/** What becomes of notes that can't be saved now. */
export const formatKept = () =>
  areDraftsKept() ? 'are kept on this computer.' : 'are kept in this window alone: please leave it open.';

/** Reason why notes can't be saved before somebody does something about it. */
export function formatNotesRefusal(error: unknown): string | undefined {
  if (isContentTooLarge(error)) return NOTE_TOO_LONG;
  if (isOfOwnerAlone(error))
    return `This meeting is private now, so only its owner can save notes. Yours ${formatKept()} Please copy what you need.`;
  return isForbidden(error)
    ? `Your role doesn't allow editing this meeting any more. Your notes ${formatKept()} Reach out to a team admin to request access.`
    : undefined;
}

/** Error shown when a step has to wait for notes that can't be saved now. */
export const formatNotesError = (error: unknown): string =>
  formatNotesRefusal(error) ?? `Your notes could not be saved yet. They ${formatKept()} Please try again.`;

/** Settles once all notes that the member typed in the meeting are saved; rejects if one can't be saved now. */
export async function finishNotes(meetingId: string): Promise<void> {
  const accountId = getSignedInAccountId();
  const typed = [...opened.values()].filter((notes) => notes.isOf(accountId, meetingId));
  await Promise.all(typed.map((notes) => notes.send()));
}

/** Sends the notes that earlier pages of this member left unsaved, of all meetings. */
export async function resumeNotes(accountId: string): Promise<void> {
  await allDraftsRead;
  for (const { teamId, meetingId } of listTypedNotes(accountId)) {
    typedNotesOf(accountId, teamId, meetingId).send().catch(Logger.warn);
  }
}

globalThis.addEventListener?.('beforeunload', (event) => {
  if ([...opened.values()].some((notes) => notes.isWarningDue)) event.preventDefault();
});
beforeLogout(() => Promise.all([...opened.values()].map((notes) => notes.send())));
// Notes typed without a network are saved as soon as it is back.
globalThis.addEventListener?.('online', () => {
  for (const notes of opened.values()) notes.send().catch(Logger.warn);
});
