/*
 * Puts together what a meeting's page shows. The stored contents are joined with facts worked out
 * at each reading, such as who is talking, whether texts are due and which documents wait to be
 * published. Without stored contents the answer is a 404. Only the transcript has to be awaited,
 * and it passes through withLostUpload on its way out.
 */
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { linkedContact } from '../integrations/tracking-system.ts';
import { Refusal } from '../server/refusal.ts';
import { hasGaps } from '../texts/brackets.ts';
import { LOST_UPLOAD, notice } from '../transcripts/notices.ts';
import { markUnreadable } from './attached-documents.ts';
import { dueTexts } from './due-texts.ts';
import { begunUploads } from './feeding-sources.ts';
import { countHeard, currentHearing, transcriptSoFar } from './hearings.ts';
import { othersTalking } from './interruptions.ts';
import { type MeetingContext, mayWithMeeting } from './meeting-access.ts';
import { meetingContents } from './meetings.ts';
import { isGuestKnown } from './name-speakers.ts';
import { comparePushed } from './notes-push.ts';
import { isUnpublished } from './published-documents.ts';
import { renewalOf } from './renewals.ts';

/** Transcript with the notice that a recording is missing, where one was being uploaded when the meeting was left. */
function withLostUpload({ store, meeting }: MeetingContext, lines: TranscriptSegment[] | null) {
  // While the meeting is live the upload may still be going on, so nothing counts as lost yet. The
  // lines are then returned as they are, null included.
  if (isLive(meeting) || !store.get(begunUploads, meeting.$id)) return lines;
  // A last line that ends at 95000 puts the notice at 95. Without any lines it stands at 0.
  const end = (lines?.at(-1)?.end ?? 0) / 1000;
  // A new list is made, so the one passed in isn't altered.
  return [...(lines ?? []), notice(LOST_UPLOAD, end, end)];
}

/** Meeting with everything that its page shows. */
export async function readDetails(context: MeetingContext) {
  const { store, meeting } = context;
  const stored = store.get(meetingContents, meeting.$id);
  if (!stored) throw new Refusal(404, 'meeting_not_found');
  const { documents, speechData, meetingNotes, meetingScript, noteLinks } = stored;
  const { externalContactId, teamId } = meeting;
  // Who may not go on with the meeting doesn't.
  const wasLeft = meeting.wasLeft && mayWithMeeting(context.caller, 'edit', meeting);
  const { notesPushedAt, isPushDue } = comparePushed(store, meeting);
  // No row means that nothing is due, and the flags on refusal are then undefined. For a row that
  // is given up, 'transcrpt' as its origin sets only areNotesRefused, 'doc-gen' only
  // areTextsRefused, and any other origin sets both.
  const due = store.get(dueTexts, meeting.$id);
  const hearing = currentHearing(store, meeting);
  return {
    meeting: { ...meeting, wasLeft, notesPushedAt, documents: markUnreadable(store, meeting.documents) },
    meetingNotes,
    meetingScript,
    noteLinks,
    speechData: withLostUpload(context, await transcriptSoFar(store, meeting, speechData)),
    linesHeard: isLive(meeting) ? countHeard(store, meeting.$id) : undefined,
    talking: othersTalking(context, meeting),
    hearing: hearing && { until: hearing.until, duration: hearing.duration },
    documents: documents.map((document) => {
      // Text and template stay out of the answer; the page gets the size and the flags instead.
      const { text, template, ...shown } = document;
      // Counts bytes in UTF-8, not characters: "é" adds 2.
      const size = Buffer.byteLength(text);
      const isWaiting = isUnpublished(store, meeting, document);
      // Only a document that still waits can be in doubt, so for others the guest isn't looked up.
      const mayBeOfAnother = isWaiting && !isGuestKnown(store, meeting);
      return { ...shown, size, hasGaps: hasGaps(text), isUnpublished: isWaiting, mayBeOfAnother };
    }),
    isPushDue,
    areTextsDue: due !== undefined && !due.isGivenUp,
    areTextsRefused: due?.isGivenUp && due.from !== 'transcrpt',
    areNotesRefused: due?.isGivenUp && due.from !== 'doc-gen',
    adviceOnTexts: due?.advice,
    renewal: renewalOf(store, meeting.$id),
    contact: externalContactId ? linkedContact(context, { teamId, contactId: externalContactId }) : undefined,
  };
}
