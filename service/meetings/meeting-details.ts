import { linkedContact } from '../integrations/tracking-system.ts';
import { Refusal } from '../server/refusal.ts';
import { LATE_TRANSCRIPT, UNSET_TRANSCRIPT } from '../writing/passages.ts';
import { markUnreadable } from './attached-documents.ts';
import { awaitsServer, dueTexts } from './due-texts.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetingContents } from './meetings.ts';
import { comparePushed } from './notes-push.ts';

/** Meeting with everything that its page shows. */
export function readDetails({ store, meeting, request }: MeetingContext) {
  const stored = store.get(meetingContents, meeting.$id);
  if (!stored) throw new Refusal(404, 'meeting_not_found');
  const { $id, $createdAt, $updatedAt, documents, speechData, ...contents } = stored;
  const { externalContactId, teamId } = meeting;
  const { notesPushedAt, isPushDue } = comparePushed(store, meeting);
  const due = store.get(dueTexts, meeting.$id);
  const isHeld = awaitsServer(store, meeting.$id);
  return {
    meeting: { ...meeting, notesPushedAt, documents: markUnreadable(store, meeting.documents) },
    ...contents,
    speechData:
      speechData?.map((line) =>
        isHeld && line.text === LATE_TRANSCRIPT ? { ...line, text: UNSET_TRANSCRIPT } : line,
      ) ?? null,
    documents: documents.map(({ text, template, ...shown }) => ({ ...shown, size: Buffer.byteLength(text) })),
    isPushDue,
    areTextsDue: due !== undefined && !due.isGivenUp && !isHeld,
    areTextsRefused: due?.isGivenUp,
    contact: externalContactId
      ? linkedContact(store, { teamId, contactId: externalContactId, serviceUrl: request.url })
      : undefined,
  };
}
