import { queryOptions, skipToken, useMutationState, useQuery } from '@tanstack/react-query';
import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { type CallerIdNumber, callerIdKeys } from '../../telephony/caller-ids.ts';
import { voipBillingQuery } from '../billing.ts';
import type { NumberType } from './regions.ts';

/** A number that the team owns. */
export interface TeamPhoneNumber {
  pnId: string;
  /** In international form. */
  value: string;
  /** The member who has the number. */
  accountId: string | null;
  /** "forwarded" when calls to it go elsewhere; anything else counts as "account". */
  scope: CallerIdNumber['scope'];
}

/** A number that can be claimed. */
export interface AvailablePhoneNumber {
  phoneNumber: string;
  friendlyName: string;
  /** The number's town, or an empty text. */
  location: string;
  countryCode: string;
}

/** Result of the claim of one number. */
export interface PhoneNumberPurchaseResult {
  phoneNumber: string;
  status: 'success' | 'error';
  errorMessage?: string;
}

const paths = endpoints.v1.teams.phoneNumbers;

async function getPhoneNumbers({ teamId }: { teamId: string }) {
  return (await instance.get(paths.getPhoneNumbers(teamId))).data;
}

const phoneNumbersQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['phone-numbers', teamId],
    queryFn: teamId ? () => getPhoneNumbers({ teamId }) : skipToken,
    select: ({ data }) => data,
    // The numbers of members who have left the team are free again.
    refetchOnMount: 'always',
  });

export const useGetPhoneNumbers = (teamId?: string) => useQuery(phoneNumbersQuery(teamId));

interface OfferSearch {
  teamId: string;
  countryCode: string;
  type: NumberType;
  /** Digits, with or without an asterisk before them. */
  contains?: string;
}

async function getAvailablePhoneNumbers({ teamId, ...params }: OfferSearch) {
  const path = paths.availablePhoneNumbers(teamId);
  return (await instance.get(path, { params })).data;
}

const offersKey = (teamId: string) => ['available-phone-numbers', teamId];

/** Numbers on offer. Others claim them too, so the list is never taken from the cache. */
export const useGetAvailablePhoneNumbers = ({ teamId, countryCode, type, contains }: OfferSearch) =>
  useQuery({
    queryKey: [...offersKey(teamId), countryCode, contains, type],
    queryFn: () => getAvailablePhoneNumbers({ teamId, countryCode, type, contains }),
    select: ({ data }) => data,
    gcTime: 0,
  });

interface NumberRequest {
  teamId: string;
  pnId: string;
}

async function assignPhoneNumber({ teamId, pnId, accountId }: NumberRequest & { accountId: string }) {
  await instance.post(paths.assignPhoneNumber(teamId), { accountId, twilioPhoneNumberSid: pnId });
}

async function unassignPhoneNumber({ teamId, pnId }: NumberRequest & { accountId: null }) {
  await instance.delete(paths.unassignPhoneNumber(teamId, pnId));
}

async function changePhoneNumberScope({
  teamId,
  pnId,
  scope,
}: NumberRequest & { scope: 'account' | 'forwarded' }) {
  await instance.post(paths.changePhoneNumberScope(teamId), { scope, twilioPhoneNumberSid: pnId });
}

async function releasePhoneNumber({ teamId, pnId }: NumberRequest) {
  await instance.delete(paths.releasePhoneNumber(teamId, pnId));
}

interface Claim {
  teamId: string;
  numbers: string[];
  type: NumberType;
  countryCode: string;
}

async function purchasePhoneNumbers({ teamId, ...claim }: Claim) {
  const path = paths.purchasePhoneNumbers(teamId);
  return (await instance.post(path, claim)).data.data;
}

const numberKeys = ({ teamId }: { teamId: string }) => [
  phoneNumbersQuery(teamId).queryKey,
  ...callerIdKeys({ teamId }),
];

/** Keys of the queries that a claimed or released number changes; the bill is one of them. */
const ownedKeys = ({ teamId }: { teamId: string }) => [
  ...numberKeys({ teamId }),
  offersKey(teamId),
  voipBillingQuery(teamId).queryKey,
];

export const useAssignPhoneNumber = () =>
  useChange(assignPhoneNumber, {
    success: 'Phone number assigned successfully',
    failure: 'Error assigning phone number',
    refresh: numberKeys,
  });

export const useUnassignPhoneNumber = () =>
  useChange(unassignPhoneNumber, {
    success: 'Phone number unassigned successfully',
    failure: 'Error unassigning phone number',
    refresh: numberKeys,
  });

export const useChangePhoneNumberScope = () =>
  useChange(changePhoneNumberScope, {
    success: 'Phone number scope changed successfully',
    failure: 'Error changing phone number scope',
    refresh: numberKeys,
  });

export const useReleasePhoneNumber = () =>
  useChange(releasePhoneNumber, {
    success: 'Phone number released successfully',
    failure: 'Error releasing phone number',
    refresh: ownedKeys,
  });

export const usePurchasePhoneNumbers = () => useChange(purchasePhoneNumbers, { refresh: ownedKeys });

/**
 * The number as it will be once its pending changes are stored, whatever an older list says meanwhile. After a
 * refused change the stored state shows again.
 */
export function useChangingNumber(number: TeamPhoneNumber) {
  const changes = useMutationState({
    filters: {
      status: 'pending',
      predicate: ({ state }) => (state.variables as Partial<NumberRequest>)?.pnId === number.pnId,
    },
    select: ({ state }) => state.variables as Partial<TeamPhoneNumber>,
  });
  const changed: TeamPhoneNumber = Object.assign({}, number, ...changes);
  return {
    ...changed,
    isChanging: changes.length > 0,
    /** Whether its member is being changed. */
    isAssigning: changes.some((change) => 'accountId' in change),
  };
}
