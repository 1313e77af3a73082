import { boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { brandings } from '../branding/routes.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { findDocument, publishDocument } from '../meetings/published-documents.ts';
import { refuseTooLong } from '../meetings/text-limit.ts';
import { aLine } from '../server/a-line.ts';
import { savedAs } from '../server/files.ts';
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
import { rewrite } from '../writing/tasks.ts';
import { mailDocument } from './deliver.ts';
import {
  changeDocuments,
  refuseDue,
  rememberWritten,
  templateOf,
  writeDocuments,
  writeText,
} from './documents.ts';
import { makePdf } from './make-pdf.ts';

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

async function createDocument(context: MeetingContext & Sends<typeof aNewDocument>): Promise<void> {
  const { store, meeting, body } = context;
  const { filename: name, template } = await body(aNewDocument);
  const text = await writeText(context, meeting, template);
  refuseTooLong(store, meeting.$id, '', text);
  changeDocuments(store, meeting.$id, (others) => {
    if (others.some((other) => other.name === name)) throw new Refusal(409, 'document_name_taken');
    return [...others, { name, type: 'adhoc', template, text, updatedAt: new Date().toISOString() }];
  });
}

/** Puts a text in the place of the stored one. When somebody changes that meanwhile, the text is written once more. */
async function storeText<Written extends { text: string }>(
  { store, meeting }: MeetingContext,
  name: string,
  write: (stored: string) => Written | Promise<Written>,
): Promise<Written> {
  for (;;) {
    const stored = findDocument(store, meeting.$id, name).text;
    const written = await write(stored);
    refuseTooLong(store, meeting.$id, stored, written.text);
    let isStored = false;
    changeDocuments(store, meeting.$id, (all) =>
      all.map((document) => {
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
  const basis = form.getAll('basis').map(String);
  const { isDisputed } = await storeText(context, file.name, (stored) => mergeSent(basis, text, stored));
  return isDisputed ? { isDisputed } : undefined;
}

const aRewriting = object({ isDraft: boolean().default(false) });

/** Answers with a document's text, written afresh. A draft isn't stored before the member does so. */
async function regenerateDocument(context: DocumentContext & Sends<typeof aRewriting>): Promise<string> {
  const { store, meeting, params } = context;
  const { isDraft } = await context.body(aRewriting);
  const document = findDocument(store, meeting.$id, params.filename);
  if (document.type !== 'predefined') throw new Refusal(409, 'document_not_predefined');
  const text = await writeText(context, meeting, templateOf(store, meeting, document));
  if (!isDraft) {
    await storeText(context, document.name, () => ({ text }));
    rememberWritten(context, meeting.$id, [{ name: document.name, text }]);
  }
  return text;
}

const aPrompt = object({ document: string().defined(), prompt: string().trim().required() });

/** Answers with the rewritten text, which the member may then store. */
async function followPrompt(context: MeetingContext & Sends<typeof aPrompt>): Promise<string> {
  const { document, prompt } = await context.body(aPrompt);
  const [rewritten = document] = await rewrite(context, [document], prompt);
  return rewritten;
}

async function regenerateAll(context: MeetingContext): Promise<void> {
  if ((await writeDocuments(context, context.meeting, { anew: true })) === 0)
    throw new Refusal(409, 'no_document_templates');
}

const deleteDocument = ({ store, meeting, params }: DocumentContext) =>
  changeDocuments(store, meeting.$id, (all) => all.filter(({ name }) => name !== params.filename));

const aPublication = object(unneeded('filename'));

function publish(context: DocumentContext & Sends<typeof aPublication>): void {
  const { store, meeting, params } = context;
  refuseDue(context, meeting.$id, params.filename);
  publishDocument(store, meeting, params.filename);
}

export const documentRoutes = [
  get(documents.getMeetingDocument, mayView, readDocument),
  post(documents.emailMeetingDocument, mayView, ({ store, meeting, params, caller }) =>
    mailDocument(store, meeting, params.filename, caller.account.email),
  ),
  post(documents.publishMeetingDocument, mayView, publish),
  post(documents.createMeetingDocument, mayEdit, createDocument),
  post(documents.uploadMeetingDocument, mayEdit, uploadDocument, WITH_DOCUMENT),
  post(documents.regenerateNewMeetingDocument, mayEdit, regenerateDocument),
  post(documents.regenerateExistingMeetingDocument, mayEdit, followPrompt, LONG_TEXT),
  post(regenerateAllDocuments, mayEdit, regenerateAll),
  del(documents.deleteMeetingDocument, mayEdit, deleteDocument),
];
