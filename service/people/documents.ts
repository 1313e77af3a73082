/*
 * Keeps at most one document in each file field of a person. An upload takes two steps:
 * uploadAddress hands out an id and an address for the bytes, and keepDocument then enters that id
 * on the person once the file is there. Until the second step, the person doesn't know of the
 * file. Replacing and deleting change the person first and the storage afterwards, so a failure
 * between them leaves a stray file rather than an entry without one.
 */
import { object, string } from 'yup';
import { isTooLarge, MAX_FILE_SIZE_MB, MB } from '../../src/ui/chosen-file.ts';
import { aLine } from '../server/a-line.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { type Asks, answerJson, type Sends } from '../server/routing.ts';
import { fieldsOnPersons } from './person-fields.ts';
import { changePerson, type PersonContext, type PersonDocument } from './persons.ts';

type FileContext = PersonContext<'{fieldKey}'>;

/** Path of a document in storage. Names can repeat, so it has only ids. */
export const documentFile = (personId: string, documentId: string) => `persons/${personId}/${documentId}`;

function fileFieldOf({ store, params }: FileContext) {
  const found = fieldsOnPersons(store, params.teamId).find(({ key }) => key === params.fieldKey);
  // A field that doesn't exist and one of another type get the same answer.
  if (found?.validation.type !== 'file') throw new Refusal(404, 'person_field_not_found');
  return found;
}

function documentOf({ person, params }: FileContext): PersonDocument {
  const document = person.documents.find(({ fieldKey }) => fieldKey === params.fieldKey);
  if (!document) throw new Refusal(404, 'document_not_found');
  return document;
}

/** Address for an upload. The interface expects it outside "data". */
export function uploadAddress(context: FileContext & Asks<'filename'>) {
  // Called for its refusal alone: no address is given out for a field that can't hold a file.
  fileFieldOf(context);
  const referenceId = newId();
  const fileUrl = context.files.address(documentFile(context.person.$id, referenceId), 'store', {
    largest: MAX_FILE_SIZE_MB * MB,
  });
  return answerJson({ referenceId, fileUrl });
}

/**
 * The id becomes part of a storage path, so exactly 24 letters, digits or underscores pass, and a
 * slash or dot is refused.
 */
const aDocument = object({
  $id: string()
    .matches(/^\w{24}$/)
    .required(),
  filename: aLine().required(),
});

/** Puts an uploaded document into its field, in place of the earlier one. */
export async function keepDocument(context: FileContext & Sends<typeof aDocument>): Promise<void> {
  const { store, files, person } = context;
  const { key: fieldKey } = fileFieldOf(context);
  const { $id, filename } = await context.body(aDocument);
  const size = await files.size(documentFile(person.$id, $id));
  // A size of zero stands for a file that never arrived, and an empty one is refused alike.
  if (size === 0) throw new Refusal(400, 'document_not_uploaded');
  if (isTooLarge({ size })) {
    // No person refers to this file yet, so it would stay in storage unnoticed.
    await files.remove(documentFile(person.$id, $id));
    throw new Refusal(400, 'document_too_large');
  }
  let replaced: PersonDocument[] = [];
  changePerson(store, person.$id, ({ documents }) => {
    // Without this, sending the same id twice to one field would list the document as replaced by
    // itself, and its file would be removed while the entry stayed.
    if (documents.some((document) => document.$id === $id)) throw new Refusal(409, 'document_in_use');
    replaced = documents.filter((document) => document.fieldKey === fieldKey);
    const others = documents.filter((document) => document.fieldKey !== fieldKey);
    return { documents: [...others, { $id, fieldKey, filename }] };
  });
  for (const document of replaced) await files.remove(documentFile(person.$id, document.$id));
}

export function readDocument(context: FileContext): { url: string } {
  // Checked before the document, so one whose field the team no longer has can't be read.
  fileFieldOf(context);
  const { $id, filename } = documentOf(context);
  // Storage knows only ids, so the address carries the name under which the file is downloaded.
  return {
    url: context.files.address(documentFile(context.person.$id, $id), 'read', { download: filename }),
  };
}

export async function deleteDocument(context: FileContext): Promise<void> {
  const { validation } = fileFieldOf(context);
  const { $id } = documentOf(context);
  // A required field can't be emptied, but keepDocument can still replace its document.
  if (!validation.nullable) throw new Refusal(400, 'validation_error', 'This field requires a value');
  changePerson(context.store, context.person.$id, ({ documents }) => ({
    documents: documents.filter((document) => document.$id !== $id),
  }));
  await context.files.remove(documentFile(context.person.$id, $id));
}
