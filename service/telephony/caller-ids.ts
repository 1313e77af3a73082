import type { CallerId } from '../../src/telephony/caller-ids.ts';
import { accounts, callerIds, isActiveMember, type StoredCallerId } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { type Context, missingPermission, type TeamContext } from '../server/routing.ts';
import type { Store, Stored } from '../server/store.ts';
import { extensionOf } from './contact-card.ts';

/** Numbers from which a member may call: their own and the team's, without forwarded ones. */
export function callerIdsOf(store: Store, teamId: string, accountId: string) {
  return store
    .find(callerIds, { teamId })
    .filter(
      ({ scope, accountId: owner }) => scope === 'team' || (owner === accountId && scope !== 'forwarded'),
    );
}

/** Number under which a member can be called in the application. */
export type NoterraNumber = Pick<StoredCallerId & Stored, '$id' | 'value' | 'teamId'> & { accountId: string };

/** All teams' numbers that ring a member; those of suspended members ring nobody. */
export const noterraNumbers = (store: Store): (NoterraNumber & { memberName: string })[] =>
  store.find(callerIds, { type: 'native' }).flatMap(({ $id, value, teamId, accountId, scope }) => {
    if (accountId === null || scope === 'forwarded' || !isActiveMember(store, { teamId, accountId }))
      return [];
    const account = store.get(accounts, accountId);
    return { $id, value, teamId, accountId, memberName: account?.name ?? account?.email ?? '' };
  });

/** Number with this id, if the member may call from it. */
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

/** Refuses members a change of the team's shared numbers, which are the owner's to decide on. */
export function refuseTeamNumber({ caller, params }: TeamContext, scope: string): void {
  if (scope === 'team' && !caller.teams.get(params.teamId)?.includes('*')) throw missingPermission();
}

/** Removes a number that was registered; claimed ones are released on the settings page. */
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
