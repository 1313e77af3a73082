import { type QueryClient, queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { accountDetailsKey } from '../core/account.tsx';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { useFailureAlert } from '../core/failure-alert.ts';
import { onboardingStatusKey } from '../core/shared-query-keys.ts';

/** A phone number from which calls can be placed. */
export interface CallerIdNumber {
  $id: string;
  value: string;
  extension?: string;
  /** "callerId" for a member's own verified number, "native" for one that the team has claimed. */
  type: 'callerId' | 'native';
  /** "team" for everyone in the team, "account" for the member alone, "forwarded" when calls to it go elsewhere. */
  scope: 'team' | 'account' | 'forwarded';
  /** Without it, Twilio. */
  voipSystem?: 'twilio' | 'telnyx';
}

export interface CallerId {
  phoneNumbers: CallerIdNumber[];
  /** The member's extension for dialling in to the service's direct-calling numbers. */
  authExtension?: string;
}

export async function getCallerId({ teamId }: { teamId: string }) {
  return (await instance.get(endpoints.v1.teams.dialer.getCallerId(teamId))).data;
}

/** Time after which the numbers of a member who has none are read again. */
const REREAD_MS = 60_000;

export const callerIdQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['caller-id', teamId],
    queryFn: teamId ? () => getCallerId({ teamId }) : skipToken,
    select: ({ data }) => data,
    // The team's owner may have assigned a number to the member meanwhile.
    refetchOnWindowFocus: 'always',
    refetchInterval: ({ state }) => state.data?.data.phoneNumbers.length === 0 && REREAD_MS,
  });

/** The numbers from which the member can call in a team. */
export function useCallerId(teamId?: string) {
  const query = useQuery(callerIdQuery(teamId));
  // Later reads happen by themselves, so nobody is told when they fail.
  useFailureAlert(query.isLoadingError ? query.error : null);
  return query;
}

/** Keys of the queries that a new or removed number changes; the account lists its calling systems. */
export const callerIdKeys = ({ teamId }: { teamId: string }) => [
  callerIdQuery(teamId).queryKey,
  onboardingStatusKey(teamId),
  accountDetailsKey,
];

export const refreshCallerIds = (queryClient: QueryClient, teamId: string) =>
  Promise.all(callerIdKeys({ teamId }).map((queryKey) => queryClient.invalidateQueries({ queryKey })));

export interface NewCallerId {
  teamId: string;
  /** In international form. */
  phoneNumber: string;
  extension?: string;
  scope: 'team' | 'account';
}

interface CallerIdRegistration {
  /** The code to enter during the verification call; absent when the number needs none. */
  verificationCode?: string;
  message?: string;
}

/** The number for a request; an empty extension is left out. */
const numberOf = ({ phoneNumber, extension }: NewCallerId) => ({
  phoneNumber,
  ...(extension && { extension }),
});

export async function registerCallerId(callerId: NewCallerId): Promise<CallerIdRegistration> {
  const { status, data } = await instance.post(endpoints.v1.teams.registerCallerId(callerId.teamId), {
    ...numberOf(callerId),
    scope: callerId.scope,
  });
  // Status 201 means that the number needs no verification, whatever else the answer holds.
  return status === 201 ? {} : data.data;
}

/** Asks Telnyx to call the number and read out a code, unless it is registered there already. */
async function verifyTelnyxCallerId(callerId: NewCallerId): Promise<{ alreadyRegistered: boolean }> {
  const path = endpoints.v1.teams.telnyx.verifyCallerId(callerId.teamId);
  const { status } = await instance.post(path, numberOf(callerId));
  return { alreadyRegistered: status === 201 };
}

async function submitTelnyxVerificationCode({
  code,
  ...callerId
}: NewCallerId & { code: string }): Promise<void> {
  const path = endpoints.v1.teams.telnyx.submitVerificationCode(callerId.teamId);
  await instance.post(path, { ...numberOf(callerId), code, scope: callerId.scope });
}

async function deleteCallerId({
  teamId,
  callerId: { $id, voipSystem },
}: {
  teamId: string;
  callerId: CallerIdNumber;
}): Promise<void> {
  const { dialer, telnyx } = endpoints.v1.teams;
  const path = voipSystem === 'telnyx' ? telnyx.deleteVerifiedCallerId : dialer.deleteCallerId;
  await instance.delete(path(teamId, $id));
}

/** Mails the member a contact card with the numbers under which any phone reaches Noterra. */
async function sendContactCard({ teamId }: { teamId: string }): Promise<void> {
  await instance.post(endpoints.v1.teams.functions.sendContactCard(teamId));
}

export const useSendContactCard = () =>
  useChange(sendContactCard, { success: 'Contact card emailed successfully' });
export const useRegisterCallerId = () => useChange(registerCallerId);
export const useVerifyTelnyxCallerId = () => useChange(verifyTelnyxCallerId);
export const useSubmitTelnyxVerificationCode = () =>
  useChange(submitTelnyxVerificationCode, { success: 'Caller ID verified', refresh: callerIdKeys });
export const useDeleteCallerId = () =>
  useChange(deleteCallerId, {
    success: 'Outbound Phone number removed successfully',
    failure: 'Error removing outbound phone number',
    refresh: callerIdKeys,
  });
