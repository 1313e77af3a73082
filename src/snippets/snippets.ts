import { queryOptions, useMutation, useMutationState, useQuery, useQueryClient } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { formatRefusal } from '../core/format-refusal.ts';
import type { Meeting, MeetingIds, RecordingSnippet } from '../meetings/meeting.ts';
import { detailsKeys } from '../meetings/meeting-details.ts';
import { FRESH_ADDRESS } from '../meetings/recordings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';

const { snippets: snippetPaths } = endpoints.v1.teams.meetings;

interface SnippetIds extends MeetingIds {
  recordingSnippetId: string;
}

interface NewSnippet {
  title: string;
  description: string;
  /** Start and end are whole seconds of the recording. */
  start: number;
  end: number;
  mediaType: RecordingSnippet['mediaType'];
}

type Creation = MeetingIds & { snippet: NewSnippet };

async function createRecordingSnippet({ teamId, meetingId, snippet }: Creation): Promise<void> {
  await instance.post(snippetPaths.createRecordingSnippet(teamId, meetingId), snippet);
}

async function deleteRecordingSnippet({ teamId, meetingId, recordingSnippetId }: SnippetIds) {
  await instance.delete(snippetPaths.deleteSnippet(teamId, meetingId, recordingSnippetId));
}

const CREATE = ['create-snippet'];
const DELETE = ['delete-snippet'];

/**
 * Creates or deletes a snippet. The mutation stays pending until the meeting has been read again; until then
 * `useSnippets` shows the list as it will be.
 */
function useSnippetChange<Request extends MeetingIds>(
  mutationKey: string[],
  send: (request: Request) => Promise<void>,
  texts: { success: string; failure: string },
) {
  const queryClient = useQueryClient();
  const { showAlert } = useAlertContext();
  return useMutation({
    mutationKey,
    mutationFn: send,
    // Kept forever: `useRefusedSnippet` finds the text of a refused snippet here.
    gcTime: Number.POSITIVE_INFINITY,
    onSuccess: () => showAlert(texts.success, 'success'),
    onError: (error) => {
      Logger.error(error);
      showAlert(formatRefusal(error, texts.failure), 'error');
    },
    onSettled: (_, error, request) => {
      const reading = detailsKeys(request).map((queryKey) => queryClient.invalidateQueries({ queryKey }));
      // A refused change disappears from the list at once, without waiting for the meeting.
      return error ? undefined : Promise.all(reading);
    },
  });
}

export const useCreateRecordingSnippet = () =>
  useSnippetChange(CREATE, createRecordingSnippet, {
    success: 'Snippet has been created successfully',
    failure: 'Failed to create snippet',
  });

export const useDeleteRecordingSnippet = () =>
  useSnippetChange(DELETE, deleteRecordingSnippet, {
    success: 'Snippet has been deleted successfully',
    failure: 'Failed to delete snippet',
  });

/** The text of the meeting's last new snippet if it was refused, so that it needn't be typed again. */
export function useRefusedSnippet({ meetingId }: MeetingIds): NewSnippet | undefined {
  const creations = useMutationState({
    filters: { mutationKey: CREATE },
    select: ({ state }) => ({ status: state.status, ...(state.variables as Creation) }),
  });
  const last = creations.findLast((creation) => creation.meetingId === meetingId);
  return last?.status === 'error' ? last.snippet : undefined;
}

/** The meeting's snippets without those that are being deleted, and the ids of those that are being made. */
export function useSnippets({ $id, recordingSnippets }: Meeting) {
  const created = useMutationState({
    filters: { mutationKey: CREATE, status: 'pending' },
    select: ({ mutationId, state }) => ({ mutationId, ...(state.variables as Creation) }),
  });
  const deleted = useMutationState({
    filters: { mutationKey: DELETE, status: 'pending' },
    select: ({ state }) => (state.variables as SnippetIds).recordingSnippetId,
  });
  return {
    snippets: recordingSnippets.filter((snippet) => !deleted.includes(snippet.$id)),
    pending: created.filter(({ meetingId }) => meetingId === $id).map(({ mutationId }) => mutationId),
  };
}

export const snippetUrlQuery = ({ teamId, meetingId, recordingSnippetId }: SnippetIds) =>
  queryOptions({
    queryKey: ['recording-snippet', teamId, meetingId, recordingSnippetId],
    queryFn: async () => {
      const path = snippetPaths.getRecordingSnippetUrl(teamId, meetingId, recordingSnippetId);
      return (await instance.get(path)).data.data;
    },
    ...FRESH_ADDRESS,
  });

export const idsOf = (teamId: string, { meetingId, $id }: RecordingSnippet) => ({
  teamId,
  meetingId,
  recordingSnippetId: $id,
});

/** The address of a snippet's sound or video, once it has been cut. */
export const useRecordingSnippetUrl = (teamId: string, snippet: RecordingSnippet) =>
  useQuery({ ...snippetUrlQuery(idsOf(teamId, snippet)), enabled: snippet.status === 'completed' });

/** A video's thumbnail, as an object URL of this window. */
export const useSnippetThumbnail = (teamId: string, snippet: RecordingSnippet) =>
  useQuery({
    queryKey: ['snippet-thumbnail', teamId, snippet.meetingId, snippet.$id],
    queryFn: async () => {
      const path = snippetPaths.getSnippetThumbnail(teamId, snippet.meetingId, snippet.$id);
      return URL.createObjectURL((await instance.get(path, { responseType: 'blob' })).data);
    },
    staleTime: Number.POSITIVE_INFINITY,
    enabled: snippet.mediaType === 'video' && snippet.status === 'completed',
  });
