import { linkedContact } from '../integrations/tracking-system.ts';
import { Refusal } from '../server/refusal.ts';
import { hasGaps } from '../writing/brackets.ts';
import { markUnreadable } from './attached-documents.ts';
import { dueTexts } from './due-texts.ts';
import { currentHearing, transcriptSoFar } from './hearings.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetingContents } from './meetings.ts';
import { comparePushed } from './notes-push.ts';

/** Meeting with everything that its page shows. */
export function readDetails({ store, meeting, request }: MeetingContext) {
  const stored = store.get(meetingContents, meeting.$id);
  if (!stored) throw new Refusal(404, 'meeting_not_found');
  const { documents, speechData, meetingNotes, meetingScript, noteLinks } = stored;
  const { externalContactId, teamId } = meeting;
  const { notesPushedAt, isPushDue } = comparePushed(store, meeting);
  const due = store.get(dueTexts, meeting.$id);
  const hearing = currentHearing(store, meeting);
  return {
    meeting: { ...meeting, notesPushedAt, documents: markUnreadable(store, meeting.documents) },
    meetingNotes,
    meetingScript,
    noteLinks,
    speechData: transcriptSoFar(store, meeting, speechData),
    hearing: hearing && { until: hearing.until, duration: hearing.duration },
    documents: documents.map(({ text, template, ...shown }) => ({
      ...shown,
      size: Buffer.byteLength(text),
      hasGaps: shown.type === 'predefined' && hasGaps(text),
    })),
    isPushDue,
    areTextsDue: due !== undefined && !due.isGivenUp,
    areTextsRefused: due?.isGivenUp,
    contact: externalContactId
      ? linkedContact(store, { teamId, contactId: externalContactId, serviceUrl: request.url })
      : undefined,
  };
}
