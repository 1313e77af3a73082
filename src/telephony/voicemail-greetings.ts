import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { sendFile } from '../core/api/send-file.ts';
import { useChange } from '../core/change.ts';
import { FRESH_ADDRESS } from '../meetings/recordings.ts';
import { Logger } from '../ui/logger.ts';

const paths = endpoints.v1.teams.members.preferences;

/** The owner of a greeting: each member has one in each team. */
export interface GreetingOwner {
  teamId: string;
  accountId: string;
}

/** Path of the greeting in the service; an empty text when there is none. */
async function getVoicemailGreeting({ teamId, accountId }: GreetingOwner): Promise<string> {
  return (await instance.get(paths.getVoicemailGreeting(teamId, accountId))).data.data;
}

async function getVoicemailGreetingAudioUrl({ teamId, accountId }: GreetingOwner) {
  const path = paths.getVoicemailGreetingAudioUrl(teamId, accountId);
  return (await instance.get(path)).data.data;
}

const greetingKey = (teamId: string, accountId?: string) => ['voicemail-greeting', teamId, accountId];
const greetingKeys = ({ teamId, accountId }: GreetingOwner) => [greetingKey(teamId, accountId)];

export const useGetVoicemailGreeting = (teamId: string, accountId?: string) =>
  useQuery(
    queryOptions({
      queryKey: greetingKey(teamId, accountId),
      queryFn: accountId ? () => getVoicemailGreeting({ teamId, accountId }) : skipToken,
      gcTime: 0,
    }),
  );

/** The path is part of the key, so that a new greeting is fetched. */
export const useGetVoicemailGreetingAudioUrl = (owner: GreetingOwner, path: string) =>
  useQuery(
    queryOptions({
      queryKey: ['get-voicemail-greeting-audio-url', owner.teamId, owner.accountId, path],
      queryFn: () => getVoicemailGreetingAudioUrl(owner),
      gcTime: 0,
      ...FRESH_ADDRESS,
    }),
  );

/** Extension of a file's name, safe to use in a path; "mp3" when it has none. */
export const getFileExtension = (name: string): string => name.match(/\.([a-z0-9]+)$/i)?.[1] ?? 'mp3';

async function upload(owner: GreetingOwner, file: File, fileExtension: string): Promise<void> {
  const path = paths.getVoicemailGreetingUploadUrl(owner.teamId, owner.accountId);
  const { data } = await instance.get(path, { params: { fileExtension } });
  // Browsers may give a file named ".mp3" any type, or none.
  const type = file.type === 'audio/wav' ? file.type : 'audio/mpeg';
  const answer = await sendFile(data.data, file, type);
  if (!answer.ok) throw new Error(`Storage refused the greeting: ${answer.status}`);
}

/** Uploads a file, and only then makes it the member's greeting. */
async function setVoicemailGreeting({ file, ...owner }: GreetingOwner & { file: File }): Promise<void> {
  const fileExtension = getFileExtension(file.name);
  await upload(owner, file, fileExtension).catch((error) => {
    Logger.error('Upload failed:', error);
    throw new Error('greeting_not_uploaded');
  });
  await instance
    .put(paths.setVoicemailGreeting(owner.teamId, owner.accountId), { fileExtension })
    .catch((error) => {
      Logger.error('Failed to set voicemail greeting:', error);
      throw new Error('greeting_not_saved');
    });
}

async function deleteVoicemailGreeting({ teamId, accountId }: GreetingOwner): Promise<void> {
  await instance.delete(paths.deleteVoicemailGreeting(teamId, accountId));
}

export const useSetVoicemailGreeting = () =>
  useChange(setVoicemailGreeting, { refresh: greetingKeys, showsError: true });

export const useDeleteVoicemailGreeting = () =>
  useChange(deleteVoicemailGreeting, {
    success: 'Personalized voicemail greeting removed.',
    severity: 'error',
    refresh: greetingKeys,
  });
