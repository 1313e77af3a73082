import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { sendFile } from '../../core/api/send-file.ts';
import { useChange } from '../../core/change.ts';
import { downloadFile } from '../../ui/downloads.ts';
import type { PersonField } from '../field-types.ts';
import { type PersonIds, personKeys } from '../persons.ts';

/** Service calls for a person's values of the team's own fields, documents included. */

const paths = endpoints.v1.teams;

async function updatePersonField({
  teamId,
  personId,
  field,
}: PersonIds & { field: PersonField }): Promise<void> {
  await instance.patch(paths.updatePersonField(teamId, personId), { fields: [field] });
}

export const useUpdatePersonField = () =>
  useChange(updatePersonField, {
    success: ({ field }) => `${field.label} updated successfully`,
    refresh: personKeys,
  });

interface FieldIds extends PersonIds {
  fieldKey: string;
}

async function getUploadUrl({ teamId, personId, fieldKey, filename }: FieldIds & { filename: string }) {
  const path = paths.getUploadUrl(teamId, personId, fieldKey);
  return (await instance.get(path, { params: { filename } })).data;
}

/** Failure of an upload to storage. Its message is shown to the member. */
class UploadError extends Error {}

async function writeDocument(address: string, file: File): Promise<void> {
  const answer = await sendFile(address, file).catch(() => {
    // The browser's own error may contain the address, with which anybody could write the file.
    throw new UploadError('Failed to upload file');
  });
  if (!answer.ok) throw new UploadError(`Azure upload failed with status: ${answer.status}`);
  if (answer.status !== 201) throw new UploadError('File upload to Azure did not return expected 201 status');
}

interface DocumentUpload extends PersonIds {
  field: PersonField;
  file: File;
}

/** Uploads a document to storage and only then attaches it to the field. */
async function setFile({ teamId, personId, field, file }: DocumentUpload): Promise<void> {
  const ids = { teamId, personId, fieldKey: field.key };
  const { referenceId, fileUrl } = await getUploadUrl({ ...ids, filename: file.name });
  await writeDocument(fileUrl, file);
  await instance.post(paths.setFile(teamId, personId, field.key), { $id: referenceId, filename: file.name });
}

export const useSetFile = () =>
  useChange(setFile, {
    success: ({ field }) => `${field.label} uploaded successfully`,
    failure: (reason) => (reason instanceof UploadError ? reason.message : formatErrorMessage(reason)),
    refresh: personKeys,
  });

async function openDocument({ teamId, personId, fieldKey }: FieldIds): Promise<void> {
  const { data } = await instance.get(paths.getFileUrl(teamId, personId, fieldKey));
  downloadFile(data.data.url);
}

export const useDownloadDocument = () => useChange(openDocument, { failure: 'Failed to download file' });

async function deleteFile({ teamId, personId, fieldKey }: FieldIds): Promise<void> {
  await instance.delete(paths.deleteFile(teamId, personId, fieldKey));
}

export const useDeleteFile = () =>
  useChange(deleteFile, { success: 'File deleted successfully', refresh: personKeys });
