import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useFailureAlert } from '../core/failure-alert.ts';

/** A finished call in the service's log. */
export interface PhoneCallLog {
  callSid: string;
  teamId: string;
  fromNumber: string;
  toNumber: string;
  /** ISO 8601 */
  callTimestamp: string;
  /** Seconds; null when nobody answered. */
  callDuration: number | null;
  callDirection: 'inbound' | 'outbound';
  /** The meeting that recorded the call. */
  meetingId: string | null;
  /** "completed", "unknown" or another word of the calling network. */
  callStatus: string;
  /** Such as "voicemail" and "forwarded". */
  tags: string[];
  fromPersonId?: string | null;
  toPersonId?: string | null;
}

const REREAD_MS = 60_000;

async function getPhoneCallLogs({ teamId, accountId }: { teamId: string; accountId: string }) {
  const path = endpoints.v1.teams.getPhoneCallLog(teamId, accountId);
  const params = { limit: '100' };
  return (await instance.get(path, { params })).data;
}

/** Beginning of the query keys of call logs. */
export const phoneCallLogsKey = ['phone-call-logs'];

const phoneCallLogsQuery = (teamId?: string, accountId?: string) =>
  queryOptions({
    queryKey: [...phoneCallLogsKey, teamId, accountId],
    queryFn: teamId && accountId ? () => getPhoneCallLogs({ teamId, accountId }) : skipToken,
    select: ({ data }) => data.phoneCallLogs ?? [],
    refetchInterval: REREAD_MS,
  });

/** The member's last calls in a team, the newest first. */
export function usePhoneCallLogs(teamId?: string, accountId?: string) {
  const query = useQuery(phoneCallLogsQuery(teamId, accountId));
  useFailureAlert(query.error);
  return query;
}
