import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { MeetingIds } from './meeting.ts';

const FRESH_MS = 5 * 60_000;

/** Rule for reading signed addresses of recordings, so that an open page has one that doesn't expire soon. */
export const FRESH_ADDRESS = {
  staleTime: FRESH_MS,
  refetchInterval: FRESH_MS,
  refetchOnWindowFocus: true,
};

export interface RecordingMedia {
  /** Signed address, which expires after ten minutes. */
  url: string;
  type: 'audio' | 'video';
}

async function getRecordingUrl({ teamId, meetingId }: MeetingIds): Promise<RecordingMedia> {
  const path = endpoints.v1.teams.meetings.recordings.getRecordingUrl(teamId, meetingId);
  const url = (await instance.get(path)).data.data;
  return { url, type: url.includes('.mp4') ? 'video' : 'audio' };
}

export const recordingUrlQuery = ({ teamId, meetingId }: MeetingIds) =>
  queryOptions({
    queryKey: ['recording-url', teamId, meetingId],
    queryFn: teamId && meetingId ? () => getRecordingUrl({ teamId, meetingId }) : skipToken,
    ...FRESH_ADDRESS,
    refetchOnReconnect: true,
  });

export const useGetRecordingUrl = ({ enabled, ...ids }: MeetingIds & { enabled: boolean }) =>
  useQuery({ ...recordingUrlQuery(ids), enabled });
