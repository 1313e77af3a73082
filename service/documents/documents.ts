import type { DocumentTemplate } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { isOwnText, noteOwnTexts, wasWritten } from '../meetings/due-texts.ts';
import { meetingContents, type StoredDocument } from '../meetings/meetings.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { fillTemplate } from '../writing/fill-template.ts';
import type { Models } from '../writing/model-server.ts';

/** The documents that come of a meeting: those of its type's templates, and those that members add. */

export function findDocument(store: Store, meetingId: string, name: string): StoredDocument {
  const document = store.get(meetingContents, meetingId)?.documents.find((each) => each.name === name);
  if (!document) throw new Refusal(404, 'document_not_found');
  return document;
}

/** Changes the meeting's documents as they are stored by now. */
export function changeDocuments(
  store: Store,
  meetingId: string,
  change: (documents: StoredDocument[]) => StoredDocument[],
): void {
  store.update(meetingContents, meetingId, ({ documents }) => ({ documents: change(documents) }));
}

/** What it takes to write a document. */
export type Writing = Models & Pick<Service, 'store'>;

/** Writes a document's text from its template and what is known of the meeting. */
export async function writeText(
  service: Writing,
  { $id, ...meeting }: Meeting,
  template: string,
): Promise<string> {
  const { store } = service;
  const { meetingNotes = null, speechData = null } = store.get(meetingContents, $id) ?? {};
  const record = findTrackingRecord(store, meeting.teamId, meeting.externalContactId ?? '');
  const { hostName, startTime } = meeting;
  return fillTemplate(service, template, {
    meetingNotes,
    speechData,
    hostName,
    startTime,
    contactName: record?.name,
  });
}

const templatesOf = (store: Store, { meetingTypeId }: Meeting): DocumentTemplate[] =>
  (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.documentTemplates) || [];

const isPredefined = ({ type }: StoredDocument) => type === 'predefined';

/** The template as the meeting's type has it by now; where it has none of this name, the one from before. */
export const templateOf = (store: Store, meeting: Meeting, { name, template }: StoredDocument): string =>
  templatesOf(store, meeting).find((each) => each.name === name)?.value ?? template;

const keyOf = (name: string) => `document ${name}`;

/**
 * Writes the documents of the meeting's type that are not there yet and, when a model can make more of them, those that
 * are still as they were first written; or all anew. Gives the templates that it used. Members' own documents stay as
 * they are.
 */
export async function writeDocuments(
  service: Writing,
  meeting: Meeting,
  { anew }: { anew: boolean },
): Promise<DocumentTemplate[]> {
  const { store } = service;
  const known = store.get(meetingContents, meeting.$id)?.documents ?? [];
  const templates = templatesOf(store, meeting);
  // What came of another type, which the meeting had before, is still its document.
  const others = known
    .filter((document) => isPredefined(document) && !templates.some(({ name }) => name === document.name))
    .map(({ name, template }) => ({ name, value: template, upload: false, email: false }));
  const due = anew
    ? [...templates, ...others]
    : templates.filter(({ name }) => {
        const before = known.find((document) => document.name === name);
        if (!before) return !wasWritten(store, meeting.$id, keyOf(name));
        const isRenewed = service.settings.languageModel && isPredefined(before);
        return isRenewed && isOwnText(store, meeting.$id, keyOf(name), before.text);
      });
  const written = await Promise.all(
    due.map(async ({ name, value }): Promise<StoredDocument> => {
      const text = await writeText(service, meeting, value);
      return { name, type: 'predefined', template: value, text, updatedAt: new Date().toISOString() };
    }),
  );
  const find = (documents: StoredDocument[], name: string) => documents.find((each) => each.name === name);
  // A model takes its time. What members have changed or deleted meanwhile stays so, unless they asked for all anew.
  const isStill = (documents: StoredDocument[], name: string) =>
    anew || find(documents, name)?.text === find(known, name)?.text;
  let kept: StoredDocument[] = [];
  changeDocuments(store, meeting.$id, (documents) => {
    kept = written.filter(({ name }) => isStill(documents, name));
    return [
      ...documents.map((before) => (isPredefined(before) && find(kept, before.name)) || before),
      ...kept.filter(({ name }) => !find(documents, name)),
    ];
  });
  if (!anew)
    noteOwnTexts(
      store,
      meeting.$id,
      kept.map(({ name, text }) => [keyOf(name), text]),
    );
  return due.filter(({ name }) => find(kept, name));
}
