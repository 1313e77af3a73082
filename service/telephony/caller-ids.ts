import { object, string } from 'yup';
import type { CallerId, CallerIdNumber } from '../../src/core/caller-ids.ts';
import { type Call, reply } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';

export const callerIds = kind<Omit<CallerIdNumber, '$id'> & { teamId: string; accountId: string }>(
  'caller-ids',
);

/** The numbers from which a member may call: the own ones and those that the team shares. */
export function callerIdsOf(store: Store, teamId: string, accountId: string) {
  return store
    .find(callerIds, { teamId })
    .filter((number) => number.scope === 'team' || number.accountId === accountId);
}

type TeamCall = Call<'{teamId}'>;

export function listCallerIds({ store, caller, params }: TeamCall): CallerId {
  const phoneNumbers = callerIdsOf(store, params.teamId, caller.account.$id);
  return { phoneNumbers: phoneNumbers.map(({ teamId: _team, accountId: _account, ...number }) => number) };
}

export async function registerCallerId({ store, caller, params, body }: TeamCall): Promise<Response> {
  const { phoneNumber, extension, scope } = await body(
    object({
      phoneNumber: string()
        .matches(/^\+\d{6,15}$/)
        .required(),
      extension: string(),
      scope: string<CallerIdNumber['scope']>().oneOf(['team', 'account']).required(),
    }),
  );
  store.insert(callerIds, {
    teamId: params.teamId,
    accountId: caller.account.$id,
    value: phoneNumber,
    extension,
    type: 'callerId',
    scope,
  });
  // No call leaves this machine, so the number counts without one.
  return reply(201, {});
}
