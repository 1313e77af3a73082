import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';
import { useChange } from './change.ts';
import { useFailureAlert } from './failure-alert.ts';

/** A phone number from which calls can be placed. */
export interface CallerIdNumber {
  $id: string;
  value: string;
  extension?: string;
  /** "callerId" for a member's own verified number. */
  type: string;
  /** "team" for everyone in the team, "account" for the member alone. */
  scope: string;
  /** "telnyx" selects Telnyx, anything else Twilio. */
  voipSystem?: string;
}

export interface CallerId {
  phoneNumbers: CallerIdNumber[];
  /** The member's extension for dialling in to the service's direct-calling numbers. */
  authExtension?: string;
}

export async function getCallerId({ teamId }: { teamId: string }) {
  return (await instance.get<ApiResponse<CallerId>>(endpoints.v1.teams.dialer.getCallerId(teamId))).data;
}

export const callerIdQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['caller-id', teamId],
    queryFn: teamId ? () => getCallerId({ teamId }) : skipToken,
    select: ({ data }) => data,
  });

/** The numbers from which the member can call in a team. */
export function useCallerId(teamId?: string) {
  const query = useQuery(callerIdQuery(teamId));
  useFailureAlert(query.error);
  return query;
}

interface NewCallerId {
  teamId: string;
  /** In international form. */
  phoneNumber: string;
  extension?: string;
  scope: 'team' | 'account';
}

interface CallerIdRegistration {
  /** To be entered during the verification call; absent when the number needs none. */
  verificationCode?: string;
  message?: string;
}

export async function registerCallerId({ teamId, phoneNumber, extension, scope }: NewCallerId) {
  const { status, data } = await instance.post<ApiResponse<CallerIdRegistration>>(
    endpoints.v1.teams.registerCallerId(teamId),
    { phoneNumber, scope, ...(extension && { extension }) },
  );
  // 201 says that the number counts as it is, whatever else the answer holds.
  return status === 201 ? { data: {} as CallerIdRegistration } : data;
}

export const useRegisterCallerId = () => useChange(registerCallerId);
