import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { BOTH_VERSIONS_STAND } from '../core/api/error-texts.ts';
import { type ChangeOptions, useChange } from '../core/change.ts';
import { queryClient } from '../core/query-client.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { detailsKeys } from '../meetings/meeting-details.ts';

const { documents: documentPaths, regenerateAllDocuments: regenerateAllPath } = endpoints.v1.teams.meetings;

export interface DocumentIds extends MeetingIds {
  /** The document's name. */
  filename: string;
}

export type DocumentMediaType = 'application/pdf' | 'text/plain';

/** Text of a document or, when a media type was asked for, its file. */
interface MeetingDocument {
  /** The file's name, where the service gave one. */
  filename: string;
  blob?: Blob;
  text: string;
}

/** Reads the file's name from a "Content-Disposition" header, in its encoded or its plain form. */
export function readFileName(header = ''): string {
  const [, encoded] = /filename\*=UTF-8''([^;]+)/i.exec(header) ?? [];
  if (encoded) return decodeURIComponent(encoded);
  return /filename="?([^";]+)/i.exec(header)?.[1] ?? '';
}

export async function getMeetingDocument({
  teamId,
  meetingId,
  filename,
  mediaType,
  signal,
}: DocumentIds & { mediaType?: DocumentMediaType; signal?: AbortSignal }): Promise<MeetingDocument> {
  const path = documentPaths.getMeetingDocument(teamId, meetingId, filename);
  if (!mediaType) {
    const { data } = await instance.get(path, { responseType: 'text', signal });
    return { filename: '', text: data };
  }
  const params = { mediaType };
  const { data, headers } = await instance.get(path, { responseType: 'blob', params, signal });
  return { filename: readFileName(headers['content-disposition']), blob: data, text: '' };
}

const textKey = ({ teamId, meetingId, filename }: MeetingIds & { filename?: string }) =>
  ['meeting-document', teamId, meetingId, filename].filter((part) => part !== undefined);

export const meetingDocumentQuery = (ids: DocumentIds) =>
  queryOptions({
    queryKey: textKey(ids),
    queryFn:
      ids.teamId && ids.meetingId && ids.filename
        ? ({ signal }) => getMeetingDocument({ ...ids, signal })
        : skipToken,
  });

/** Text of a document; nothing is read before all ids are known. The caller reports a failure. */
export const useMeetingDocument = (ids: DocumentIds) =>
  // A colleague may have changed it since.
  useQuery({ ...meetingDocumentQuery(ids), refetchOnMount: 'always' });

/**
 * Wraps a change of one document, or of all, after which their texts are read anew. That holds for failures too,
 * since only the answer may have been lost.
 */
const changing =
  <Request extends MeetingIds & { filename?: string }, Result>(send: (request: Request) => Promise<Result>) =>
  (request: Request) =>
    send(request).finally(() => queryClient.removeQueries({ queryKey: textKey(request) }));

const createMeetingDocument = changing(
  async ({ teamId, meetingId, filename, template }: DocumentIds & { template: string }): Promise<void> => {
    await instance.post(documentPaths.createMeetingDocument(teamId, meetingId), { filename, template });
  },
);

interface DocumentText extends DocumentIds {
  /** HTML. */
  text: string;
  /**
   * Texts from which the new one was written: the one that was stored then, and later ones that were sent without an
   * answer. The service uses them to keep what a colleague has written since.
   */
  basis: string[];
}

const uploadMeetingDocument = changing(
  async ({ teamId, meetingId, filename, text, basis }: DocumentText): Promise<boolean> => {
    const form = new FormData();
    for (const one of basis) form.append('basis', one);
    form.append('file', new Blob([text], { type: 'text/plain' }), filename);
    const path = documentPaths.uploadMeetingDocument(teamId, meetingId);
    const answer = await instance.post(path, form);
    return answer.data?.data?.isDisputed ?? false;
  },
);

/** Has the service write a document afresh from its template, and gives the new text. A draft isn't stored. */
async function writeAfresh({ teamId, meetingId, filename }: DocumentIds, isDraft: boolean): Promise<string> {
  const path = documentPaths.regenerateNewMeetingDocument(teamId, meetingId, filename);
  return (await instance.post(path, { isDraft })).data.data;
}

/** Time after which a page shows how far the service has come. Most texts are there before. */
const QUICK_MS = 1500;

/** Wraps a request for new texts, on which a model may work for long. Meanwhile, the meeting's details tell how far it is. */
const showingProgress =
  <Request extends MeetingIds, Result>(send: (request: Request) => Promise<Result>) =>
  (request: Request) => {
    const [queryKey] = detailsKeys(request);
    const timer = setTimeout(() => queryClient.invalidateQueries({ queryKey }), QUICK_MS);
    return send(request).finally(() => clearTimeout(timer));
  };

const regenerateNewMeetingDocument = changing(showingProgress((ids: DocumentIds) => writeAfresh(ids, false)));

/** Has the service write all documents of the meeting's type afresh. */
const regenerateAllDocuments = changing(
  showingProgress(async ({ teamId, meetingId }: MeetingIds): Promise<void> => {
    await instance.post(regenerateAllPath(teamId, meetingId));
  }),
);

const deleteMeetingDocument = changing(
  async ({ teamId, meetingId, filename }: DocumentIds): Promise<void> => {
    await instance.delete(documentPaths.deleteMeetingDocument(teamId, meetingId, filename));
  },
);

/** Has the service rewrite a text as the prompt says; nothing is stored. */
export async function regenerateExistingMeetingDocument({
  teamId,
  meetingId,
  ...request
}: MeetingIds & { document: string; prompt: string }): Promise<string> {
  const path = documentPaths.regenerateExistingMeetingDocument(teamId, meetingId);
  return (await instance.post(path, request)).data.data;
}

/** Mails a document to the signed-in member. */
export async function emailMeetingDocument({ teamId, meetingId, filename }: DocumentIds): Promise<void> {
  await instance.post(documentPaths.emailMeetingDocument(teamId, meetingId, filename));
}

/** Sends a document to the meeting's linked record. */
export async function publishMeetingDocument({ teamId, meetingId, filename }: DocumentIds): Promise<void> {
  await instance.post(documentPaths.publishMeetingDocument(teamId, meetingId, filename), { filename });
}

export const useCreateMeetingDocument = () =>
  useChange(createMeetingDocument, { success: 'Successfully created', refresh: detailsKeys });

export const useUploadMeetingDocument = () =>
  useChange(uploadMeetingDocument, {
    success: (_, isDisputed) => (isDisputed ? BOTH_VERSIONS_STAND : 'Successfully updated'),
    severity: (isDisputed) => (isDisputed ? 'warning' : 'success'),
    refresh: detailsKeys,
  });

export const useRegenerateNewMeetingDoc = (
  told: Pick<ChangeOptions<DocumentIds>, 'success' | 'failure'> = {},
) => useChange(regenerateNewMeetingDocument, { ...told, refresh: detailsKeys });

/** Gives a document's new text without storing it. */
export const useDraftMeetingDocument = () => useChange((ids: DocumentIds) => writeAfresh(ids, true));

export const useRegenerateAllDocuments = () =>
  useChange(regenerateAllDocuments, {
    success: 'All Follow-Up Materials regenerated successfully. ',
    refresh: detailsKeys,
  });

export const useDeleteMeetingDocument = () => useChange(deleteMeetingDocument, { refresh: detailsKeys });
