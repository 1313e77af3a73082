import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import { kind, type Store, type Stored } from '../server/store.ts';

/** States in which a meeting's texts are written. Each text is made from those of the states before. */
export const WRITING_STATUSES = ['transcrpt', 'summarize', 'doc-gen'] as const satisfies MeetingStatus[];
export type WritingStatus = (typeof WRITING_STATUSES)[number];

/** Texts that an ended meeting lacks, from those of the state `from` on. */
interface Due {
  from: WritingStatus;
  /** Number of times that writing them has failed, and the time from which it is tried again. */
  failures: number;
  notBefore: number;
  /** What people can do about the last failure. */
  advice?: string;
  /** Only notes and documents that were never written are due, such as those of another meeting type. */
  isOnlyNew: boolean;
  /** Nobody waits for them any more: plain rules have written them. A model that comes back still writes them anew. */
  isGivenUp: boolean;
  /** Earlier texts of which a model has refused some, so that plain rules wrote these. They become due again at the end. */
  refused?: Pick<Due, 'from' | 'failures' | 'notBefore' | 'advice'>;
}

/** Ended meetings that lack texts; the id is the meeting's. */
export const dueTexts = kind<Due>('due-texts', { isOfMeeting: true });
export type DueTexts = Due & Stored;

/** Meetings, by their ids, whose speakers may have other names than those in its texts. */
export const unnamedMeetings = kind<object>('unnamed-meetings', { isOfMeeting: true });

/** Time before which nothing is tried again that only the next start can change. */
export const NEVER = Number.MAX_SAFE_INTEGER;

export const FRESH = { failures: 0, notBefore: 0, isGivenUp: false, advice: undefined, refused: undefined };

/** The first of the texts that a model hasn't written. */
const firstOf = ({ from, refused }: Due): WritingStatus => refused?.from ?? from;

/** Whether an ended meeting lacks texts for which its page, its records and its mails wait. */
export function isTextAwaited(store: Store, meetingId: string): boolean {
  const due = store.get(dueTexts, meetingId);
  return due !== undefined && !due.isGivenUp;
}

/** Whether the service is still going to write an ended meeting's empty notes. */
export function areNotesDue(store: Store, { $id, status }: Pick<Meeting, '$id' | 'status'>): boolean {
  if (PROCESSING_STATUSES.includes(status)) return status !== 'doc-gen';
  const due = store.get(dueTexts, $id);
  return due !== undefined && !due.isGivenUp && due.from !== 'doc-gen';
}

/** Tries texts again that have failed, since a start may bring another model. */
export function retryFailed(store: Store): void {
  for (const due of store.find(dueTexts))
    if (due.failures !== 0 || due.refused) store.update(dueTexts, due.$id, { ...FRESH, from: firstOf(due) });
}

/**
 * Makes a meeting's texts due from this state on. They are written as soon as possible; those that people
 * have changed stay.
 */
export function writeLater(store: Store, meetingId: string, from: WritingStatus): void {
  const due = store.get(dueTexts, meetingId);
  const earlier = due ? firstOf(due) : from;
  const isEarlier = WRITING_STATUSES.indexOf(earlier) < WRITING_STATUSES.indexOf(from);
  store.save(dueTexts, meetingId, { ...FRESH, from: isEarlier ? earlier : from, isOnlyNew: false });
}

/** Makes the empty notes of an ended meeting due, and the documents that it lacks. */
export function writeNewNotes(store: Store, meetingId: string): void {
  const due = store.get(dueTexts, meetingId);
  if (due && !due.isOnlyNew) writeLater(store, meetingId, 'summarize');
  else store.save(dueTexts, meetingId, { ...FRESH, from: 'summarize', isOnlyNew: true });
}
