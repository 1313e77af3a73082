import { DOCUMENT_PUBLISH_KEYS } from '../../src/integrations/integration-catalog.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import {
  findLinkedRecord,
  findSendable,
  isCutOff,
  requireTrackingRecord,
  systemIn,
} from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { Refusal } from '../server/refusal.ts';
import { type Condition, kind, type Store } from '../server/store.ts';
import { hasGaps } from '../texts/brackets.ts';
import { meetingContents, meetings, type StoredDocument } from './meetings.ts';
import { isOutOfReach } from './out-of-reach.ts';

/** Published documents: the latest form of each, as the applicant-tracking system got it. */
export const publishedDocuments = kind<{
  teamId: string;
  meetingId: string;
  contactId: string;
  name: string;
  text: string;
  /** Whether a member has published it, who had it before them. */
  isByHand?: boolean;
  /** Whether the document was taken back, because the record may not have it any more. */
  isTakenBack?: boolean;
}>('published-documents');

/** Documents that can't be published by themselves yet. */
const waitingDocuments = kind<{ teamId: string; system: string; meetingId: string; name: string }>(
  'waiting-documents',
  { isOfMeeting: true },
);

export function findDocument(store: Store, meetingId: string, name: string): StoredDocument {
  const document = store.get(meetingContents, meetingId)?.documents.find((each) => each.name === name);
  if (!document) throw new Refusal(404, 'document_not_found');
  return document;
}

const takesDocuments = (contactId: string) => DOCUMENT_PUBLISH_KEYS.some((key) => contactId.startsWith(key));

/** Sends a document to the meeting's linked record. */
export function publishDocument(store: Store, meeting: Meeting, name: string, isByHand?: boolean): void {
  const { text } = findDocument(store, meeting.$id, name);
  const { teamId, private: isPrivate, externalContactId: contactId, deletionId } = meeting;
  if (deletionId) throw new Refusal(404, 'meeting_not_found');
  if (isPrivate) throw new Refusal(409, 'meeting_private');
  if (!contactId) throw new Refusal(404, 'contact_not_found');
  requireTrackingRecord(store, teamId, contactId);
  if (!takesDocuments(contactId)) throw new Refusal(409, 'documents_not_accepted');
  store.transaction(() => {
    const place = { teamId, meetingId: meeting.$id, contactId, name };
    const before = store.first(publishedDocuments, place);
    if (before)
      store.update(publishedDocuments, before.$id, {
        text,
        isTakenBack: false,
        ...(isByHand && { isByHand }),
      });
    else store.insert(publishedDocuments, { ...place, text, isByHand });
  });
}

/**
 * Publishes a document that its template sends by itself. It waits while its meeting is deleted or the tracking system
 * disconnected. If it fails otherwise, its card still offers it.
 */
export function publishOrWait(store: Store, meetingId: string, name: string): void {
  // The meeting may have changed while the document was written.
  const meeting = store.get(meetings, meetingId);
  if (!meeting?.externalContactId || meeting.private) return;
  const { teamId } = meeting;
  const system = systemIn(meeting.externalContactId);
  if (meeting.deletionId || isCutOff(store, teamId, system)) {
    store.save(waitingDocuments, `${meetingId} ${name}`, { teamId, system, meetingId, name });
    return;
  }
  try {
    publishDocument(store, meeting, name);
  } catch {
    // The meeting is not affected.
  }
}

/** Condition that a waiting document's meeting is neither deleted nor private, which can both be undone. */
const IS_SHOWN: Condition = [
  `EXISTS (SELECT 1 FROM records AS meeting WHERE meeting.kind = ? AND meeting.id = json_extract(records.data, '$.meetingId')
     AND json_extract(meeting.data, '$.deletionId') IS NULL AND json_extract(meeting.data, '$.private') IS NOT TRUE)`,
  meetings.name,
];

/** Publishes documents that have waited and can be sent now. */
export function publishWaitingDocuments(store: Store): void {
  for (const { $id, meetingId, name } of findSendable(store, waitingDocuments, IS_SHOWN)) {
    store.remove(waitingDocuments, $id);
    publishOrWait(store, meetingId, name);
  }
}

/** Takes a meeting's documents back from the records that may not have them any more. */
export function takeBackDocuments(
  store: Store,
  meeting: Meeting,
  isWrongIn: (contactId: string) => boolean,
): void {
  for (const { $id, contactId, isTakenBack } of store.find(publishedDocuments, { meetingId: meeting.$id })) {
    if (isTakenBack || !isWrongIn(contactId) || isOutOfReach(store, meeting, contactId)) continue;
    store.update(publishedDocuments, $id, { text: '', isTakenBack: true });
  }
}

/** Records that have or had a document of a meeting, the one that was changed last at the end. */
export const publicationsOf = (store: Store, meetingId: string, name: string) =>
  store
    .find(publishedDocuments, { meetingId })
    .filter((one) => one.name === name)
    .sort((a, b) => a.$updatedAt.localeCompare(b.$updatedAt));

/** Whether a text has any part of the name of a record's person. */
function namesPerson(
  store: Store,
  text: string,
  { teamId, contactId }: { teamId: string; contactId: string },
) {
  const wordsOf = (words: string) => words.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  const { name = '' } = findLinkedRecord(store, teamId, contactId) ?? {};
  const words = new Set(wordsOf(text));
  return wordsOf(name).some((word) => words.has(word));
}

/**
 * Publishes the documents again that the linked record has lost, and those that a member has published in somebody else's,
 * unless they name that person. Those with gaps wait for a member.
 */
export function returnDocuments(store: Store, { $id: meetingId, externalContactId }: Meeting): void {
  if (!externalContactId) return;
  for (const { name, text } of store.get(meetingContents, meetingId)?.documents ?? []) {
    const published = publicationsOf(store, meetingId, name);
    const latest = published.at(-1);
    if (!latest || published.some(({ isTakenBack }) => !isTakenBack) || hasGaps(text)) continue;
    const isHere = latest.contactId === externalContactId;
    if (isHere || (latest.isByHand && !namesPerson(store, text, latest)))
      publishOrWait(store, meetingId, name);
  }
}

/** Whether a document's template has it published, and it isn't: it had gaps, or there was no record to publish it to. */
export function isUnpublished(
  store: Store,
  { $id: meetingId, meetingTypeId, externalContactId: contactId, private: isPrivate }: Meeting,
  { name, type }: StoredDocument,
): boolean {
  if (type !== 'predefined' || !contactId || !takesDocuments(contactId) || isPrivate) return false;
  const templates = store.get(meetingTypes, meetingTypeId ?? '')?.documentTemplates ?? [];
  if (!templates.some((template) => template.name === name && template.upload)) return false;
  const published = store.first(publishedDocuments, { meetingId, contactId, name });
  return !published || published.isTakenBack === true;
}
