import { skipToken, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import type { ReadConfig } from '../../core/api/read-config.ts';
import type { ActiveSource } from '../../meetings/meeting.ts';

const { sources } = endpoints.v1.teams.meetings;

/** Kinds of sources that the interface connects to a meeting. */
export type CallSource = 'local' | 'bots' | 'phone' | 'conference';
export type CallSourceStatus = 'inactive' | 'connecting' | 'connected';
export type RecordingState = 'inactive' | 'paused' | 'recording';

/** Kinds of sources by the service's names for them. */
const CALL_SOURCES: Partial<Record<string, CallSource>> = {
  bot: 'bots',
  phone: 'phone',
  telnyx: 'phone',
  conference: 'conference',
};

/** Kind of the source that the service runs for a meeting, if it runs one. */
export const runningSource = (active: ActiveSource | null | undefined): CallSource | undefined =>
  active?.sourceId ? CALL_SOURCES[active.type ?? 'phone'] : undefined;

export async function getActiveSource(teamId: string, meetingId: string) {
  const path = sources.getActiveSource(teamId, meetingId);
  return (await instance.get(path)).data.data;
}

const activeSourceKey = (teamId: string, meetingId: string) => ['meeting-active-source', teamId, meetingId];

export function useGetActiveSource(
  teamId: string,
  meetingId: string,
  config: Omit<ReadConfig, 'placeholderData' | 'enabled'> & { enabled: boolean },
) {
  return useQuery({
    ...config,
    queryKey: activeSourceKey(teamId, meetingId),
    queryFn: config.enabled ? () => getActiveSource(teamId, meetingId) : skipToken,
  });
}

interface MeetingBot {
  joinUrl: string;
  botName: string;
  finishOnTermination: boolean;
}

export async function attachMeetingBot(teamId: string, meetingId: string, bot: MeetingBot): Promise<void> {
  await instance.post(sources.connectMeetingBot(teamId, meetingId), bot);
}

async function updateMeetingBotStatus(
  teamId: string,
  meetingId: string,
  action: 'pause' | 'resume',
): Promise<void> {
  await instance.post(sources.controlMeetingBot(teamId, meetingId), { action });
}

/** Pauses or resumes a meeting's bot. The outcome is left to the caller to report. */
export function useUpdateMeetingBotStatus(teamId: string, meetingId: string) {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: (action: 'pause' | 'resume') => updateMeetingBotStatus(teamId, meetingId, action),
    onSuccess: () => queryClient.invalidateQueries({ queryKey: activeSourceKey(teamId, meetingId) }),
  });
}

export async function connectConferenceCall(teamId: string, meetingId: string, phoneNumberId: string) {
  await instance.post(sources.connectConferenceCall(teamId, meetingId), { phoneNumberId });
}

/**
 * Signed address of a meeting's recording in blob storage. Never log it, since anybody who has it can write there.
 * Each run of a recorder has a file of its own.
 */
export async function getUploadSourceUrl(
  teamId: string,
  meetingId: string,
  type: 'local' | 'upload',
  createIfNotExists: boolean,
  run?: string,
): Promise<string> {
  const path = sources.getUploadSourceUrl(teamId, meetingId, type, createIfNotExists);
  const { data } = await instance.get(path, { responseType: 'json', params: { run } });
  return data.data;
}
