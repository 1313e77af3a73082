import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { useChange } from '../../core/change.ts';

interface UploadRequest {
  teamId: string;
  file: File;
  /** Receives the upload's progress in whole percent. */
  onProgress: (percent: number) => void;
}

async function generateDocumentTemplateFromPDF({ teamId, file, onProgress }: UploadRequest) {
  const path = endpoints.v1.teams.meetingTypes.functions.generateDocumentTemplateFromPDF(teamId);
  const form = new FormData();
  form.append('file', file);
  const { data } = await instance.post(path, form, {
    onUploadProgress: ({ loaded, total = 1 }) => onProgress(Math.round((loaded * 100) / total)),
  });
  return data.data;
}

export const useGenerateDocumentTemplateFromPDF = () =>
  useChange(generateDocumentTemplateFromPDF, {
    failure: (reason) => formatErrorMessage(reason, 'Failed to upload template. Please try again.'),
    showsError: true,
  });
