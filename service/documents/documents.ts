import { formatValue } from '../../src/fields/format-value.ts';
import type { DocumentTemplate } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { RECORD_FIELDS, recordValues } from '../integrations/record-fields.ts';
import { contactIdOf, findLinkedRecord, type TrackingRecord } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { meetingContents, type StoredDocument } from '../meetings/meetings.ts';
import { isOwnText, rememberOwnTexts, wasWritten } from '../meetings/own-texts.ts';
import { findDocument } from '../meetings/published-documents.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { eachForItself, textsAtOnce } from '../models/each-for-itself.ts';
import { ModelFailure, type Models } from '../models/model-server.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { hasGaps } from '../texts/brackets.ts';
import { fillTemplate } from '../writing/tasks.ts';

/** Changes the stored documents of a meeting. */
export function changeDocuments(
  store: Store,
  meetingId: string,
  change: (documents: StoredDocument[]) => StoredDocument[],
): void {
  store.update(meetingContents, meetingId, ({ documents }) => ({ documents: change(documents) }));
}

/** Parts of the service that writing a document needs. */
export type Writing = Models & Pick<Service, 'store'>;

/** Values that people have saved in the linked record, by the labels of their fields. */
function savedValues(store: Store, { teamId }: Meeting, record?: TrackingRecord): Record<string, string> {
  if (!record) return {};
  const { values = {} } = store.first(recordValues, { teamId, contactId: contactIdOf(record) }) ?? {};
  const texts = RECORD_FIELDS[record.type].map((field) => [
    field.schema.description,
    formatValue({ ...field, type: field.type === 'salary' ? 'money' : field.type }, values[field.id], ''),
  ]);
  return Object.fromEntries(texts.filter(([, text]) => text));
}

/** What is known for a meeting's documents. */
function factsFor(store: Store, meeting: Meeting) {
  const record = findLinkedRecord(store, meeting.teamId, meeting.externalContactId ?? '');
  const { hostName, startTime } = meeting;
  return {
    ...teamTextsOf(store, meeting),
    hostName,
    startTime,
    saved: savedValues(store, meeting, record),
  };
}

/** Writes a document's text from its template and what is known of the meeting. */
export const writeText = (service: Writing, meeting: Meeting, template: string): Promise<string> =>
  fillTemplate(service, template, factsFor(service.store, meeting));

/** Text that a document would have if nothing had been said. One that has it tells nothing of the talk. */
export function textWithoutTalk(store: Store, meeting: Meeting, template: string): Promise<string> {
  const { meetingNotes, ...facts } = factsFor(store, meeting);
  const typed = (meetingNotes ?? []).map((note) => ({ ...note, combinedNote: note.manualNote }));
  return fillTemplate({ settings: {} }, template, {
    ...facts,
    meetingNotes: typed,
    speechData: null,
    guesses: [],
  });
}

/** Text that replaces another, as somebody has asked for it. One in which a model has filled nothing replaces none. */
export async function writeAnew(service: Writing, meeting: Meeting, template: string): Promise<string> {
  const text = await writeText(service, meeting, template);
  if (service.settings.languageModel && text === template && hasGaps(template)) {
    const reason = 'The language model has found nothing to fill in, so that the text stays as it is.';
    throw new ModelFailure(422, 'model_refused', reason);
  }
  return text;
}

export const templatesOf = (store: Store, { meetingTypeId }: Meeting): DocumentTemplate[] =>
  (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.documentTemplates) || [];

const isPredefined = ({ type }: StoredDocument) => type === 'predefined';

/**
 * Current template of a document. When the meeting's type has lost it, the one that the document was written
 * from.
 */
export const templateOf = (store: Store, meeting: Meeting, { name, template }: StoredDocument): string =>
  templatesOf(store, meeting).find((each) => each.name === name)?.value ?? template;

const keyOf = (name: string) => `document ${name}`;

/** Name under which a document is remembered that plain rules wrote, since these only renew their own. */
const plainKeyOf = (name: string) => `plain ${keyOf(name)}`;

const findByName = (documents: StoredDocument[], name: string) =>
  documents.find((each) => each.name === name);

/** Templates of the meeting's type, and of the documents that another type has left. */
function allTemplates(store: Store, meeting: Meeting, known: StoredDocument[]): DocumentTemplate[] {
  const templates = templatesOf(store, meeting);
  const others = known
    .filter((document) => isPredefined(document) && !templates.some(({ name }) => name === document.name))
    .map(({ name, template }) => ({ name, value: template, upload: false, email: false }));
  return [...templates, ...others];
}

/** Names of the documents that can be written anew. */
export const renewableNames = (store: Store, meeting: Meeting): string[] =>
  allTemplates(store, meeting, store.get(meetingContents, meeting.$id)?.documents ?? []).map(
    ({ name }) => name,
  );

/** Whether the service would write a document anew, since nobody has changed it. */
function isRenewable({ store, settings }: Writing, meetingId: string, document: StoredDocument): boolean {
  const key = settings.languageModel ? keyOf(document.name) : plainKeyOf(document.name);
  return isPredefined(document) && isOwnText(store, meetingId, key, document.text);
}

/** Time for which people wait for a document that is due. After that, a model is away, and may be so for long. */
const LONGEST_DUE_MS = 3 * 60_000;

/** Refuses a document that is just being written anew, as for another linked person: it may still name the one before. */
export function refuseDue(service: Writing, meetingId: string, name: string): void {
  const due = service.store.get(dueTexts, meetingId);
  const isSoon = due !== undefined && Date.now() - Date.parse(due.$createdAt) < LONGEST_DUE_MS;
  if (
    isSoon &&
    !due.isGivenUp &&
    !due.isOnlyNew &&
    isRenewable(service, meetingId, findDocument(service.store, meetingId, name))
  )
    throw new Refusal(409, 'document_due');
}

/**
 * Templates without a document so far, or with one that can be renewed: by a model, from a late transcript, or for another
 * linked person.
 */
function dueTemplates(
  service: Writing,
  meeting: Meeting,
  known: StoredDocument[],
  isOnlyNew: boolean,
): DocumentTemplate[] {
  return allTemplates(service.store, meeting, known).filter(({ name }) => {
    const before = findByName(known, name);
    if (!before) return !wasWritten(service.store, meeting.$id, keyOf(name));
    return !isOnlyNew && isRenewable(service, meeting.$id, before);
  });
}

/** Remembers documents as the service has written them: they are renewed, as for another linked person, until somebody changes them. */
function rememberWritten(
  { store, settings }: Writing,
  meetingId: string,
  written: Pick<StoredDocument, 'name' | 'text'>[],
): void {
  const keysOf = settings.languageModel ? [keyOf] : [keyOf, plainKeyOf];
  const texts = written.flatMap(({ name, text }) => keysOf.map((key): [string, string] => [key(name), text]));
  rememberOwnTexts(store, meetingId, texts);
}

interface HowToWrite {
  /** Names of those that are written whoever has changed them before. No others are, then. */
  anew?: string[];
  isOnlyNew?: boolean;
  /** Does what follows from a new text, which is stored together with that. */
  follow?: (template: DocumentTemplate) => void;
}

/** Writes one document, unless a model has written it from the same before. */
async function writeOne(
  service: Writing,
  meeting: Meeting,
  template: DocumentTemplate,
  known: StoredDocument | undefined,
  { anew, follow }: HowToWrite,
): Promise<void> {
  const { store, settings } = service;
  const { $id } = meeting;
  const { name, value } = template;
  const source: [name: string, text: string] = [
    `source of ${keyOf(name)}`,
    JSON.stringify([value, meeting.externalContactId, teamTextsOf(store, meeting)]),
  ];
  if (!anew && known && settings.languageModel && isOwnText(store, $id, ...source)) return;
  const text = await (anew && known ? writeAnew : writeText)(service, meeting, value);
  store.transaction(() => {
    const before = findByName(store.get(meetingContents, $id)?.documents ?? [], name);
    // Members may have changed or deleted it while a model wrote.
    if (before?.text !== known?.text || (before && !isPredefined(before))) return;
    const updatedAt = new Date().toISOString();
    const document = { name, type: 'predefined' as const, template: value, text, updatedAt };
    changeDocuments(store, $id, (all) => {
      if (before) return all.map((one) => (one.name === name ? document : one));
      // They stand in the order of their templates, whichever is written first.
      const names = allTemplates(store, meeting, all).map((one) => one.name);
      const later = names.slice(names.indexOf(name) + 1);
      const place = all.findIndex((one) => later.includes(one.name));
      return all.toSpliced(place < 0 ? all.length : place, 0, document);
    });
    rememberWritten(service, $id, [document]);
    if (settings.languageModel) rememberOwnTexts(store, $id, [source]);
    follow?.(template);
  });
}

/**
 * Writes the missing documents of the meeting's type, and renews those that nobody has changed, unless `isOnlyNew`. Members'
 * own documents stay.
 */
export async function writeDocuments(
  service: Writing,
  meeting: Meeting,
  how: HowToWrite = {},
): Promise<void> {
  const { store } = service;
  const known = store.get(meetingContents, meeting.$id)?.documents ?? [];
  const due = how.anew
    ? allTemplates(store, meeting, known).filter(({ name }) => how.anew?.includes(name))
    : dueTemplates(service, meeting, known, how.isOnlyNew ?? false);
  const write = async (template: DocumentTemplate) => {
    // Each reads all of the meeting's texts, which takes a while where they are long.
    await letOthersWork();
    await writeOne(service, meeting, template, findByName(known, template.name), how);
  };
  await eachForItself(due, write, textsAtOnce(service));
}
