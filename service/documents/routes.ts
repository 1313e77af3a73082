/*
 * Answers the requests about a meeting's documents: reading, mailing, publishing, creating,
 * uploading, rewriting and deleting. Handlers check what they can at once and hand slow writing to
 * `later`, whose callback does the rest. Since the stored documents may change during that time,
 * changes go through `changeDocuments`, which works on the list as it is then. An uploaded text is
 * stored only over the very text it was merged with, and is merged again if that has changed. The
 * table at the end ties each path to the access it needs.
 */
import { boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { brandings } from '../branding/routes.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { meetingContents, type StoredDocument } from '../meetings/meetings.ts';
import { findDocument, publishDocument } from '../meetings/published-documents.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { refuseTooLong } from '../meetings/text-limit.ts';
import { aLine } from '../server/a-line.ts';
import { savedAs } from '../server/files.ts';
import { later } from '../server/later.ts';
import { Refusal } from '../server/refusal.ts';
import {
  type Asks,
  del,
  get,
  LONG_TEXT,
  post,
  type Sends,
  type SendsForm,
  WITH_DOCUMENT,
} from '../server/routing.ts';
import { unneeded } from '../server/unneeded.ts';
import { readUpload } from '../server/uploads.ts';
import { mergeSent } from '../texts/merge-sent.ts';
import { letterText } from '../texts/tasks.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { rewrite } from '../writing/tasks.ts';
import { mailDocument } from './deliver.ts';
import { changeDocuments, refuseDue, renewableNames, templateOf, writeAnew, writeText } from './documents.ts';
import { makePdf } from './make-pdf.ts';
import { renewDocuments } from './renew-documents.ts';

const { documents, regenerateAllDocuments } = paths.v1.teams.meetings;

type DocumentContext = MeetingContext<'{filename}'>;

/** A document's stored text or, for a media type, the document as a file. */
async function readDocument({
  store,
  meeting,
  params,
  query,
}: DocumentContext & Asks<'mediaType'>): Promise<Response> {
  const { name, text } = findDocument(store, meeting.$id, params.filename);
  // Only answers with an extension get a `Content-Disposition` header with a file name; the plain
  // stored text goes without one.
  const answer = (content: BodyInit, type: string, extension?: string) =>
    new Response(content, {
      headers: {
        'Content-Type': type,
        ...(extension && { 'Content-Disposition': savedAs(name + extension) }),
      },
    });
  switch (query.get('mediaType')) {
    case 'application/pdf':
      return answer(
        await makePdf(name, text, store.get(brandings, meeting.teamId)),
        'application/pdf',
        '.pdf',
      );
    case 'text/plain':
      return answer(await letterText(text), 'text/plain; charset=utf-8', '.txt');
    default:
      return answer(text, 'text/plain; charset=utf-8');
  }
}

const aNewDocument = object({
  // No address can contain "." or ".." as a name.
  filename: aLine().required().notOneOf(['.', '..']),
  template: string().required(),
});

/**
 * Gives the list back, so that the check can stand inside the expression that builds the new list.
 */
function refuseTaken(documents: StoredDocument[], name: string): StoredDocument[] {
  if (documents.some((document) => document.name === name)) throw new Refusal(409, 'document_name_taken');
  return documents;
}

async function createDocument({ body, ...context }: MeetingContext & Sends<typeof aNewDocument>) {
  const { store, meeting } = context;
  const { filename: name, template } = await body(aNewDocument);
  // Nobody should wait to learn that the name is taken.
  refuseTaken(store.get(meetingContents, meeting.$id)?.documents ?? [], name);
  return later(context, async (patient) => {
    const text = await writeText(patient, meeting, template);
    patient.checkAgain();
    // A new document replaces nothing, hence the empty text as the one before.
    refuseTooLong(store, meeting.$id, '', text);
    changeDocuments(store, meeting.$id, (others) => {
      const updatedAt = new Date().toISOString();
      // Checked a second time, against the list as it is now: somebody may have taken the name
      // while the text was being written.
      return [...refuseTaken(others, name), { name, type: 'adhoc', template, text, updatedAt }];
    });
  });
}

/** Puts a text in the place of the stored one. When somebody changes that meanwhile, the text is written once more. */
async function storeText<Written extends { text: string }>(
  { store, meeting }: MeetingContext,
  name: string,
  write: (stored: string) => Written | Promise<Written>,
): Promise<Written> {
  // Each round reads the stored text, derives the new one and stores it only if the stored one is
  // still the same. If A was read and B stands there by then, nothing is replaced and the next
  // round starts from B.
  for (;;) {
    const stored = findDocument(store, meeting.$id, name).text;
    const written = await write(stored);
    refuseTooLong(store, meeting.$id, stored, written.text);
    // Set from within the callback below, as that is the only place that knows whether the
    // document was found unchanged.
    let isStored = false;
    changeDocuments(store, meeting.$id, (all) =>
      all.map((document) => {
        // The comparison is by text and not by date, so a change that ends in the same text
        // doesn't cause another round.
        if (document.name !== name || document.text !== stored) return document;
        isStored = true;
        return { ...document, text: written.text, updatedAt: new Date().toISOString() };
      }),
    );
    if (isStored) return written;
  }
}

/**
 * Stores a document's text, sent as a file that is named as the document. Tells when a colleague has changed the same
 * words, of which both versions stand.
 */
async function uploadDocument(
  context: MeetingContext & SendsForm,
): Promise<{ isDisputed: true } | undefined> {
  const { form, file } = await readUpload(context);
  const text = await file.text();
  // The form may hold several `basis` entries; all of them go to the merge, in their order.
  const basis = form.getAll('basis').map(String);
  // The merge may run more than once, each time with the text stored by then, so it must not rely
  // on an earlier round. The dispute that is told is that of the round whose text was stored.
  const { isDisputed } = await storeText(context, file.name, (stored) => mergeSent(basis, text, stored));
  return isDisputed ? { isDisputed } : undefined;
}

const aRewriting = object({ isDraft: boolean().default(false) });

/** Answers with a document's text, written afresh. A draft isn't stored before the member does so. */
async function regenerateDocument({ body, ...context }: DocumentContext & Sends<typeof aRewriting>) {
  const { store, meeting, params } = context;
  const { isDraft } = await body(aRewriting);
  const document = findDocument(store, meeting.$id, params.filename);
  // Refused before `later`, so nobody waits for a model only to learn this.
  if (document.type !== 'predefined') throw new Refusal(409, 'document_not_predefined');
  return later(context, async (patient) => {
    // A draft is only returned. Otherwise the text is written through the renewal list, which
    // joins work already under way for the meeting.
    if (isDraft) return writeAnew(patient, meeting, templateOf(store, meeting, document));
    await renewDocuments(patient, meeting, [document.name]);
    // Renewing gives back no text, so the document is looked up again once it is stored.
    return findDocument(store, meeting.$id, document.name).text;
  });
}

const aPrompt = object({ document: string().defined(), prompt: string().trim().required() });

/** Answers with the rewritten text, which the member may then store. */
async function followPrompt({ body, ...context }: MeetingContext & Sends<typeof aPrompt>) {
  const { document, prompt } = await body(aPrompt);
  const talk = shareable(teamTextsOf(context.store, context.meeting));
  return later(context, async (patient) => {
    // One text goes in and the first that comes back is taken; if there is none, the member gets
    // the sent text unchanged.
    const [rewritten = document] = await rewrite(patient, [document], prompt, talk);
    return rewritten;
  });
}

function regenerateAll(context: MeetingContext) {
  const { store, meeting } = context;
  const names = renewableNames(store, meeting);
  // Without this, an empty list would go through as a renewal that writes nothing.
  if (names.length === 0) throw new Refusal(409, 'no_document_templates');
  return later(context, (patient) => renewDocuments(patient, meeting, names));
}

/**
 * A name that isn't there leaves the list as it was, without an error.
 */
const deleteDocument = ({ store, meeting, params }: DocumentContext) =>
  changeDocuments(store, meeting.$id, (all) => all.filter(({ name }) => name !== params.filename));

const aPublication = object(unneeded('filename'));

function publish(context: DocumentContext & Sends<typeof aPublication>): void {
  const { store, meeting, params } = context;
  // Comes before publishing, so that a refusal leaves the document unpublished.
  refuseDue(context, meeting.$id, params.filename);
  publishDocument(store, meeting, params.filename, true);
}

/**
 * Viewing is enough to read, mail and publish; whatever changes texts or the list of documents, or
 * has a model write, needs the right to edit.
 */
export const documentRoutes = [
  get(documents.getMeetingDocument, mayView, readDocument),
  post(documents.emailMeetingDocument, mayView, ({ store, meeting, params, caller }) =>
    mailDocument(store, meeting, params.filename, caller.account.email),
  ),
  post(documents.publishMeetingDocument, mayView, publish),
  post(documents.createMeetingDocument, mayEdit, createDocument, LONG_TEXT),
  post(documents.uploadMeetingDocument, mayEdit, uploadDocument, WITH_DOCUMENT),
  post(documents.regenerateNewMeetingDocument, mayEdit, regenerateDocument),
  post(documents.regenerateExistingMeetingDocument, mayEdit, followPrompt, LONG_TEXT),
  post(regenerateAllDocuments, mayEdit, regenerateAll),
  del(documents.deleteMeetingDocument, mayEdit, deleteDocument),
];
