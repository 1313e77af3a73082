import { object, string } from 'yup';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { fieldsOnPersons } from './person-fields.ts';
import { changePerson, type PersonCall, type PersonDocument } from './persons.ts';

const LARGEST_DOCUMENT = 25 * 1024 * 1024;

type FileCall = PersonCall<'{fieldKey}'>;

/** Where a document lies: under its own id, whatever its name is. */
export const documentFile = (personId: string, documentId: string) => `persons/${personId}/${documentId}`;

function fileFieldOf({ store, params }: FileCall) {
  const found = fieldsOnPersons(store, params.teamId).find(({ key }) => key === params.fieldKey);
  if (found?.validation.type !== 'file') throw new Refusal(404, 'person_field_not_found');
  return found;
}

function documentOf({ person, params }: FileCall): PersonDocument {
  const document = person.documents.find(({ fieldKey }) => fieldKey === params.fieldKey);
  if (!document) throw new Refusal(404, 'document_not_found');
  return document;
}

/** The interface expects this answer outside "data". */
export function uploadAddress(call: FileCall): Response {
  fileFieldOf(call);
  const referenceId = newId();
  const fileUrl = call.files.address(documentFile(call.person.$id, referenceId), 'write');
  return Response.json({ referenceId, fileUrl });
}

/** Has the field hold what was uploaded, in place of what it held before. */
export async function keepDocument(call: FileCall): Promise<void> {
  const { store, files, person } = call;
  const { key: fieldKey } = fileFieldOf(call);
  const { $id, filename } = await call.body(
    object({
      $id: string()
        .matches(/^\w{24}$/)
        .required(),
      filename: string().required(),
    }),
  );
  const size = await files.size(documentFile(person.$id, $id));
  if (size === 0) throw new Refusal(400, 'document_not_uploaded');
  if (size > LARGEST_DOCUMENT) {
    await files.remove(documentFile(person.$id, $id));
    throw new Refusal(400, 'document_too_large');
  }
  let replaced: PersonDocument[] = [];
  changePerson(store, person.$id, ({ documents }) => {
    if (documents.some((document) => document.$id === $id)) throw new Refusal(409, 'document_in_use');
    replaced = documents.filter((document) => document.fieldKey === fieldKey);
    const others = documents.filter((document) => document.fieldKey !== fieldKey);
    return { documents: [...others, { $id, fieldKey, filename }] };
  });
  for (const document of replaced) await files.remove(documentFile(person.$id, document.$id));
}

export function readDocument(call: FileCall): { url: string } {
  fileFieldOf(call);
  const { $id, filename } = documentOf(call);
  return { url: call.files.address(documentFile(call.person.$id, $id), 'read', { download: filename }) };
}

export async function deleteDocument(call: FileCall): Promise<void> {
  const { validation } = fileFieldOf(call);
  const { $id } = documentOf(call);
  if (!validation.nullable) throw new Refusal(400, 'validation_error', 'This field requires a value');
  changePerson(call.store, call.person.$id, ({ documents }) => ({
    documents: documents.filter((document) => document.$id !== $id),
  }));
  await call.files.remove(documentFile(call.person.$id, $id));
}
