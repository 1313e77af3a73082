import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import { kind, type Store } from '../server/store.ts';

/** States in which a meeting's texts are written. Each text is made from those of the states before. */
export const WRITING_STATUSES = ['transcrpt', 'summarize', 'doc-gen'] as const satisfies MeetingStatus[];
export type WritingStatus = (typeof WRITING_STATUSES)[number];

/** Ended meetings that lack texts, from those of the state `from` on; the id is the meeting's. */
export const dueTexts = kind<{
  from: WritingStatus;
  /**
   * Number of times that a model has refused to write them, and the time from which it may be asked again.
   */
  refusals: number;
  notBefore: number;
  /** Only notes and documents that were never written are due, such as those of another meeting type. */
  isOnlyNew?: boolean;
  /** The model is not asked again before the next start of the service, which may bring another one. */
  isGivenUp?: boolean;
}>('due-texts', { isOfMeeting: true });

const FRESH = { refusals: 0, notBefore: 0, isGivenUp: false };

/** Whether the service is still going to write an ended meeting's empty notes. */
export function areNotesDue(store: Store, { $id, status }: Pick<Meeting, '$id' | 'status'>): boolean {
  if (PROCESSING_STATUSES.includes(status)) return status !== 'doc-gen';
  const due = store.get(dueTexts, $id);
  return due !== undefined && !due.isGivenUp && due.from !== 'doc-gen';
}

/** Tries texts again that a model has refused, since the next start may bring another model. */
export function retryRefused(store: Store): void {
  for (const { $id, isGivenUp } of store.find(dueTexts)) if (isGivenUp) store.update(dueTexts, $id, FRESH);
}

/**
 * Makes a meeting's texts due from this state on. They are written as soon as possible; those that people
 * have changed stay.
 */
export function writeLater(store: Store, meetingId: string, from: WritingStatus): void {
  const earlier = store.get(dueTexts, meetingId)?.from ?? from;
  const isEarlier = WRITING_STATUSES.indexOf(earlier) < WRITING_STATUSES.indexOf(from);
  store.save(dueTexts, meetingId, { ...FRESH, from: isEarlier ? earlier : from, isOnlyNew: false });
}

/** Makes the empty notes of an ended meeting due, and the documents that it lacks. */
export function writeNewNotes(store: Store, meetingId: string): void {
  const due = store.get(dueTexts, meetingId);
  if (due && !due.isOnlyNew) writeLater(store, meetingId, 'summarize');
  else store.save(dueTexts, meetingId, { ...FRESH, from: 'summarize', isOnlyNew: true });
}
