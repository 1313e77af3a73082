import { isValidPhoneNumber } from 'libphonenumber-js/min';
import { string } from 'yup';
import type { CallerId } from '../../src/telephony/caller-ids.ts';
import { accounts, callerIds, isActiveMember, type StoredCallerId } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { type Context, missingPermission, type TeamContext } from '../server/routing.ts';
import type { Store, Stored } from '../server/store.ts';
import { extensionOf } from './contact-card.ts';

export const aPhoneNumber = string()
  .required()
  .test('phone-number', 'Invalid phone number', (number) => isValidPhoneNumber(number));

/** The numbers from which a member may call: the own ones and those that the team shares, but none that is forwarded. */
export function callerIdsOf(store: Store, teamId: string, accountId: string) {
  return store
    .find(callerIds, { teamId })
    .filter(
      ({ scope, accountId: owner }) => scope === 'team' || (owner === accountId && scope !== 'forwarded'),
    );
}

/** A number under which a member can be called in the application. */
export type NoterraNumber = Pick<StoredCallerId & Stored, '$id' | 'value' | 'teamId'> & { accountId: string };

/** The teams' numbers that ring a member. Nobody hears a team's calls who was suspended. */
export const noterraNumbers = (store: Store): (NoterraNumber & { memberName: string })[] =>
  store.find(callerIds, { type: 'native' }).flatMap(({ $id, value, teamId, accountId, scope }) => {
    if (accountId === null || scope === 'forwarded' || !isActiveMember(store, { teamId, accountId }))
      return [];
    const account = store.get(accounts, accountId);
    return { $id, value, teamId, accountId, memberName: account?.name ?? account?.email ?? '' };
  });

/** The number with this id, if the member may call from it. */
export function findCallerId({ store, caller, params }: TeamContext, phoneNumberId: string) {
  const number = callerIdsOf(store, params.teamId, caller.account.$id).find(
    ({ $id }) => $id === phoneNumberId,
  );
  if (!number) throw new Refusal(404, 'phone_number_not_found');
  return number;
}

export function listCallerIds({ store, caller, params }: TeamContext): CallerId {
  const phoneNumbers = callerIdsOf(store, params.teamId, caller.account.$id);
  return {
    phoneNumbers: phoneNumbers.map(({ teamId: _team, accountId: _account, ...number }) => number),
    authExtension: extensionOf(store, caller.account.$id),
  };
}

/** Only the team's owner decides on numbers that everybody in the team can use. */
export function refuseTeamNumber({ caller, params }: TeamContext, scope: string): void {
  if (scope === 'team' && !caller.teams.get(params.teamId)?.includes('*')) throw missingPermission();
}

/** Bought numbers are given back elsewhere. */
export function deleteCallerId(context: Context<'{teamId}/{phoneNumberId}'>): void {
  const { $id, type, scope } = findCallerId(context, context.params.phoneNumberId);
  if (type !== 'callerId') throw new Refusal(404, 'phone_number_not_found');
  refuseTeamNumber(context, scope);
  context.store.remove(callerIds, $id);
}

/** Whether any number that the member may use belongs to Telnyx. */
export const callsThroughTelnyx = (store: Store, { account, teams }: Context['caller']): boolean =>
  [...teams.keys()].some((teamId) =>
    callerIdsOf(store, teamId, account.$id).some(({ voipSystem }) => voipSystem === 'telnyx'),
  );
