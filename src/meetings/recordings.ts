import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { MeetingIds } from './meeting.ts';

/**
 * Time after which the address of a recording is read again. It stays valid for twelve hours, and a new one
 * interrupts the player, so only a window that stood open for long asks again.
 */
export const MEDIA_ADDRESS_STALE_MS = 6 * 3_600_000;

export interface RecordingMedia {
  /** Signed address, which expires after twelve hours. */
  url: string;
  type: 'audio' | 'video';
}

export async function getRecordingUrl({ teamId, meetingId }: MeetingIds): Promise<RecordingMedia> {
  const path = endpoints.v1.teams.meetings.recordings.getRecordingUrl(teamId, meetingId);
  const url = (await instance.get<ApiResponse<string>>(path)).data.data;
  return { url, type: url.includes('.mp4') ? 'video' : 'audio' };
}

const recordingUrlQuery = ({ teamId, meetingId }: MeetingIds) =>
  queryOptions({
    queryKey: ['recording-url', teamId, meetingId],
    queryFn: teamId && meetingId ? () => getRecordingUrl({ teamId, meetingId }) : skipToken,
    staleTime: MEDIA_ADDRESS_STALE_MS,
    refetchOnReconnect: true,
  });

export const useGetRecordingUrl = ({ enabled, ...ids }: MeetingIds & { enabled: boolean }) =>
  useQuery({ ...recordingUrlQuery(ids), enabled });
