import { isDeepStrictEqual } from 'node:util';
import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { formatTime } from '../../src/ui/dates.ts';
import { hasText } from '../../src/ui/text.ts';
import { flagValue } from '../integrations/integration-flags.ts';
import { requireTrackingRecord, systemIn } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { kind, type Store } from '../server/store.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { ownText } from '../writing/reading/kept-parts.ts';
import { dueTexts, unnamedMeetings } from './due-texts.ts';
import { meetingContents, meetings } from './meetings.ts';
import { isOutOfReach } from './out-of-reach.ts';
import { partTalk } from './quotable-talk.ts';

/** Notes that the applicant-tracking system received: a meeting has one entry in a record, which is brought up to date. */
export const pushedNotes = kind<{
  teamId: string;
  meetingId: string;
  /** Id of the linked record in that system. */
  contactId: string;
  notes: { name: string; text: string }[];
  /** Further links of the notes, as people read them. */
  links: { label: string; name: string }[];
  transcript?: string;
  /** Type of the meeting. */
  meetingTypeId: string | null;
  /** Note destination of that type. */
  destination: string | null;
  /** Whether the notes were taken back, because the record may not have them any more. */
  isTakenBack?: boolean;
}>('pushed-notes');

/** Entry of a meeting's notes in a record, by the ids of both. Earlier versions have made one for each push. */
export const latestPushes = kind<{ pushId: string }>('latest-pushes');

/** Id of the latest push of a meeting's notes to a record. */
const placeOf = (meetingId: string, contactId: string) => `${meetingId} ${contactId}`;

/** Latest push to the meeting's linked record. */
function findLatest(store: Store, { $id: meetingId, externalContactId: contactId }: Meeting) {
  const latest = contactId && store.get(latestPushes, placeOf(meetingId, contactId));
  return latest ? store.get(pushedNotes, latest.pushId) : undefined;
}

/**
 * Empty lines at a note's end, such as the one that is left for members' words behind each attachment's passage. Only the
 * first of them begins a match: thousands elsewhere in a note would otherwise be counted again from each.
 */
const EMPTY_END = /(?<!<p><\/p>)(?:<p><\/p>)+$/;

/** Compares a meeting's saved notes, their links and their destination with those that its linked record has. */
export function comparePushed(store: Store, meeting: Meeting) {
  const { $id, externalContactId, meetingTypeId } = meeting;
  const latest = findLatest(store, meeting);
  const last = latest?.isTakenBack ? undefined : latest;
  const destination = store.get(meetingTypes, meetingTypeId ?? '')?.noteDestination || null;
  const { meetingNotes, noteLinks } = store.get(meetingContents, $id) ?? {};
  const links = (noteLinks ?? []).flatMap(({ label, displayValue: name }) => (name ? [{ label, name }] : []));
  const notes = (meetingNotes ?? []).map((note) => ({ name: note.name, text: ownText(note) }));
  // Categories without a text are not pushed, so the record can't lack them.
  const [known, present] = [last?.notes ?? [], notes].map((all) =>
    all
      .filter(({ text }) => hasText(text))
      .map(({ name, text }) => ({ name, text: text.replace(EMPTY_END, '') })),
  );
  // Filed notes stay where they are when their type is deleted or gets another destination.
  const isMoved =
    destination !== null &&
    last !== undefined &&
    last.meetingTypeId !== meetingTypeId &&
    last.destination !== destination;
  const isLacking =
    isMoved || !isDeepStrictEqual(known, present) || !isDeepStrictEqual(last?.links ?? links, links);
  return {
    notes,
    links,
    destination,
    /** Time of the last push to the record. */
    notesPushedAt: last?.$updatedAt ?? null,
    /** Whether the record lacks any of the saved notes. */
    isPushDue: Boolean(externalContactId) && !meeting.private && isLacking,
  };
}

/** Transcript that goes along with the notes, where the team wants it. */
function attachedTranscript(store: Store, meeting: Meeting) {
  const { $id, teamId, externalContactId, hasSampleTalk } = meeting;
  if (hasSampleTalk || !flagValue(store, teamId, systemIn(externalContactId ?? ''), 'attachTranscript'))
    return undefined;
  const { speechData } = partTalk(store.get(meetingContents, $id)?.speechData ?? []);
  return (speechData ?? [])
    .filter(wasSaid)
    .map(({ start, speaker, text }) => `${formatTime(start / 1000)} ${speaker && `${speaker}: `}${text}`)
    .join('\n');
}

/**
 * Sends a meeting's saved notes to its linked record, and stores the outcome. Those of private and deleted meetings stay, and
 * what was made of a sample talk. Notes that the record already has aren't sent again, as when the answer to the first request
 * was lost.
 */
export function pushNotes(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  const contactId = meeting?.externalContactId;
  if (!contactId || meeting.private || meeting.deletionId) return;
  try {
    requireTrackingRecord(store, meeting.teamId, contactId);
  } catch (refusal) {
    store.update(meetings, meetingId, { statusNotesPush: 'failed' });
    isOutOfReach(store, meeting, contactId);
    throw refusal;
  }
  store.transaction(() => {
    const { notes, links, destination, notesPushedAt, isPushDue } = comparePushed(store, meeting);
    if (isPushDue || (!notesPushedAt && !meeting.hasSampleTalk)) {
      const transcript = attachedTranscript(store, meeting);
      const { teamId, meetingTypeId } = meeting;
      const entry = { teamId, meetingId, contactId, notes, links, transcript, meetingTypeId, destination };
      const before = findLatest(store, meeting);
      if (before) store.update(pushedNotes, before.$id, { ...entry, isTakenBack: false });
      else {
        const { $id: pushId } = store.insert(pushedNotes, entry);
        store.save(latestPushes, placeOf(meetingId, contactId), { pushId });
      }
    }
    store.update(meetings, meetingId, { statusNotesPush: 'completed' });
  });
}

/** Takes a meeting's notes back from the records that may not have them any more. */
export function takeBackNotes(
  store: Store,
  meeting: Meeting,
  isWrongIn: (contactId: string) => boolean,
): void {
  for (const { $id, contactId, isTakenBack } of store.find(pushedNotes, { meetingId: meeting.$id })) {
    if (isTakenBack || !isWrongIn(contactId) || isOutOfReach(store, meeting, contactId)) continue;
    store.update(pushedNotes, $id, { notes: [], links: [], transcript: undefined, isTakenBack: true });
  }
}

/** Whether the team pushes notes with a button instead of automatically. What was taken back returns by itself. */
function isPushedByHand(store: Store, { $id: meetingId, teamId, externalContactId }: Meeting): boolean {
  if (flagValue(store, teamId, systemIn(externalContactId ?? ''), 'notesPushMode') !== 'manual') return false;
  const pushed = store.find(pushedNotes, { meetingId });
  return pushed.length === 0 || pushed.some(({ isTakenBack }) => !isTakenBack);
}

/** States in which a meeting's notes are written. */
const WRITTEN: MeetingStatus[] = ['doc-gen', 'completed'];

/** Whether the notes are sent later, since they are still going to be written anew. */
function areToChange(store: Store, { $id }: Meeting): boolean {
  if (store.get(unnamedMeetings, $id)) return true;
  const due = store.get(dueTexts, $id);
  return due !== undefined && due.from !== 'doc-gen' && !due.isOnlyNew && !due.isGivenUp;
}

/** Sends the notes that a meeting's record lacks, if the team sends them automatically. */
export function sendDueNotes(store: Store, meeting: Meeting): void {
  if (!WRITTEN.includes(meeting.status) || areToChange(store, meeting)) return;
  if (isPushedByHand(store, meeting) || !comparePushed(store, meeting).isPushDue) return;
  try {
    pushNotes(store, meeting.$id);
  } catch {
    // The meeting is not affected, and its page offers to try again.
  }
}
