import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import { kind, type Store } from '../server/store.ts';
import { NO_TRANSCRIPT } from '../writing/passages.ts';
import { meetingContents } from './meetings.ts';

/** The states in which a meeting's texts are written, each from those before. */
export const WRITING_STATUSES = ['transcrpt', 'summarize', 'doc-gen'] as const satisfies MeetingStatus[];
export type WritingStatus = (typeof WRITING_STATUSES)[number];

/** Meetings that have ended and still lack texts, from those of this state on; the id is the meeting's. */
export const dueTexts = kind<{
  from: WritingStatus;
  /** How often a model has refused to write them, and when it is asked again. */
  refusals: number;
  notBefore: number;
  /** Only notes that were never written are due, such as those of a new category. */
  isOnlyNew?: boolean;
  /** The model is not asked again before the service is started anew, perhaps with another one. */
  isGivenUp?: boolean;
}>('due-texts');

/** In the place of a time: the next start may bring a server that recognises speech. */
const NEXT_START = Number.MAX_SAFE_INTEGER;

/** Whether a meeting's transcript is due and waits for a server that recognises speech to be set. */
export const awaitsServer = (store: Store, meetingId: string): boolean =>
  store.get(dueTexts, meetingId)?.notBefore === NEXT_START;

/**
 * Has transcripts that are due wait while no server is set that could write them; called at each start. One of a
 * recording that never had a server goes without.
 */
export function holdTranscripts(store: Store, hasServer: boolean): void {
  for (const { $id, notBefore } of store.find(dueTexts, { from: 'transcrpt' })) {
    const lines = store.get(meetingContents, $id)?.speechData ?? [];
    const isOwed = !lines.some(({ text }) => text.startsWith(NO_TRANSCRIPT));
    if (!hasServer && isOwed) store.update(dueTexts, $id, { notBefore: NEXT_START });
    else if (notBefore === NEXT_START) store.update(dueTexts, $id, FRESH);
  }
}

const FRESH = { refusals: 0, notBefore: 0, isGivenUp: false };

/** Whether the service is still going to write the notes of an ended meeting that are empty. */
export function areNotesDue(store: Store, { $id, status }: Pick<Meeting, '$id' | 'status'>): boolean {
  if (PROCESSING_STATUSES.includes(status)) return status !== 'doc-gen';
  const due = store.get(dueTexts, $id);
  return due !== undefined && !due.isGivenUp && due.from !== 'doc-gen';
}

/** Has texts tried again that a model has refused to write: by now it may be another. */
export function retryRefused(store: Store): void {
  for (const { $id, isGivenUp } of store.find(dueTexts)) if (isGivenUp) store.update(dueTexts, $id, FRESH);
}

/** Has the service write a meeting's texts from this state on, as soon as it can. What people have changed stays. */
export function writeLater(store: Store, meetingId: string, from: WritingStatus): void {
  const earlier = store.get(dueTexts, meetingId)?.from ?? from;
  const isEarlier = WRITING_STATUSES.indexOf(earlier) < WRITING_STATUSES.indexOf(from);
  const notBefore = awaitsServer(store, meetingId) ? NEXT_START : 0;
  store.save(dueTexts, meetingId, {
    ...FRESH,
    notBefore,
    from: isEarlier ? earlier : from,
    isOnlyNew: false,
  });
}

/** Has the service write the notes of an ended meeting that are still empty. */
export function writeNewNotes(store: Store, meetingId: string): void {
  const due = store.get(dueTexts, meetingId);
  if (due && !due.isOnlyNew) writeLater(store, meetingId, 'summarize');
  else store.save(dueTexts, meetingId, { ...FRESH, from: 'summarize', isOnlyNew: true });
}
