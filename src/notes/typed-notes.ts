import { ServiceError } from '../core/api/errors.ts';
import { getSignedInAccountId } from '../core/session.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { Logger } from '../ui/logger.ts';
import {
  draftsRead,
  editNote,
  hasDrafts,
  listDraftPlaces,
  type NoteDrafts,
  noteDraftsOf,
} from './note-drafts.ts';
import { saveDraft } from './note-saving.ts';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 20_000;
/** The service has said no. That may change, as when a role is given back, but rarely soon. */
const LONGEST_PAUSE_REFUSED_MS = 3_600_000;

const isRefused = (error: unknown) =>
  error instanceof ServiceError && [400, 403, 404, 413].includes(error.status ?? 0);

/**
 * What one member types into a meeting's notes while it is held. It belongs to no screen: texts are kept in
 * the browser and sent until the service has them, the latest of each note, also by a later page or session.
 */
export class TypedNotes {
  readonly drafts: NoteDrafts;
  readonly #accountId: string;
  readonly #teamId: string;
  readonly #meetingId: string;
  #saving?: Promise<void>;
  #pause = FIRST_PAUSE_MS;
  #timer?: ReturnType<typeof setTimeout>;
  #isTypedHere = false;

  constructor(name: string, accountId: string, teamId: string, meetingId: string) {
    this.drafts = noteDraftsOf(name);
    this.#accountId = accountId;
    this.#teamId = teamId;
    this.#meetingId = meetingId;
  }

  get isUnsaved(): boolean {
    return hasDrafts(this.drafts.getState());
  }

  /** Words of this page are missing in the service. */
  get isWarningDue(): boolean {
    return this.#isTypedHere && this.isUnsaved;
  }

  isOf(accountId: string | undefined, meetingId: string): boolean {
    return this.#accountId === accountId && this.#meetingId === meetingId;
  }

  /** Keeps a note with its new text until it is sent. */
  keep(note: MeetingNote, manualNote: string): void {
    this.#isTypedHere = true;
    editNote(this.drafts, note, 'manualNote', manualNote);
  }

  #texts(): (string | null)[] {
    return Object.values(this.drafts.getState().notes).map(({ manualNote }) => manualNote);
  }

  /**
   * Settles once the service has every word typed so far; whoever types on sends again. Fails when it can't have
   * them now; that is tried again then.
   */
  async send(): Promise<void> {
    const typed = new Set(this.#texts());
    try {
      while (this.#texts().some((text) => typed.has(text))) await this.#saveOnce();
      this.#pause = FIRST_PAUSE_MS;
    } catch (error) {
      this.#tryLater(error);
      throw error;
    }
  }

  #tryLater(error: unknown): void {
    clearTimeout(this.#timer);
    const pause = Math.min(this.#pause, isRefused(error) ? LONGEST_PAUSE_REFUSED_MS : LONGEST_PAUSE_MS);
    this.#timer = setTimeout(() => {
      this.#pause = pause * 2;
      this.send().catch(Logger.warn);
    }, pause);
  }

  /** Sends the drafts as they stand. Calls that come meanwhile share the one under way. */
  #saveOnce(): Promise<void> {
    this.#saving ??= navigator.locks
      .request(`notes ${this.#meetingId}`, () => this.#saveDrafts())
      .finally(() => {
        this.#saving = undefined;
      });
    return this.#saving;
  }

  async #saveDrafts(): Promise<void> {
    // All windows share one session, which may have become somebody else's.
    if (getSignedInAccountId() !== this.#accountId) throw new ServiceError('unauthorized', 401);
    const ids = { teamId: this.#teamId, meetingId: this.#meetingId };
    const drafts = Object.values(this.drafts.getState().notes);
    const results = await Promise.allSettled(
      drafts.map((draft) => saveDraft(ids, this.drafts, draft, 'manualNote')),
    );
    const failure = results.find((result) => result.status === 'rejected');
    if (failure) throw failure.reason;
  }
}

const PREFIX = 'typed-notes';
const opened = new Map<string, TypedNotes>();

/** The one place of this page for what a member types during a meeting. */
export function typedNotesOf(accountId: string, teamId: string, meetingId: string): TypedNotes {
  const name = [PREFIX, accountId, teamId, meetingId].join('-');
  const notes = opened.get(name) ?? new TypedNotes(name, accountId, teamId, meetingId);
  opened.set(name, notes);
  return notes;
}

/** What is told when a step has to wait for notes that can't be saved now. */
export const NOTES_NOT_SAVED =
  'Your notes could not be saved yet. They are kept on this computer. Please try again.';

/** Settles once every word that the member typed for the meeting is saved. Fails when one can't be saved now. */
export async function finishNotes(meetingId: string): Promise<void> {
  const accountId = getSignedInAccountId();
  const typed = [...opened.values()].filter((notes) => notes.isOf(accountId, meetingId));
  await Promise.all(typed.map((notes) => notes.send()));
}

/** Sends what earlier pages of this member left unsaved, of whatever meeting. */
export async function resumeNotes(accountId: string): Promise<void> {
  await draftsRead;
  const own = `${PREFIX}-${accountId}-`;
  for (const name of listDraftPlaces().filter((place) => place.startsWith(own))) {
    const [teamId = '', meetingId = ''] = name.slice(own.length).split('-');
    typedNotesOf(accountId, teamId, meetingId).send().catch(Logger.warn);
  }
}

globalThis.addEventListener?.('beforeunload', (event) => {
  if ([...opened.values()].some((notes) => notes.isWarningDue)) event.preventDefault();
});
// Words that were typed while the network was away are saved as soon as it is back.
globalThis.addEventListener?.('online', () => {
  for (const notes of opened.values()) notes.send().catch(Logger.warn);
});
