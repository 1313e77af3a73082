import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { CallerId, CallerIdNumber } from '../../src/core/caller-ids.ts';
import { newId } from '../ids.ts';
import { makeMeeting } from '../meetings.ts';
import { Refusal } from '../refusal.ts';
import { get, may, member, post, type Route, reply } from '../routing.ts';
import { callerIds, callerIdsOf } from '../telephony.ts';

const { dialer, meetings } = paths.v1.teams;

/** Numbers from which members call, and calls that the service places. */
export const telephonyRoutes: Route[] = [
  get(dialer.getCallerId, member, ({ store, caller, params }): CallerId => {
    const phoneNumbers = callerIdsOf(store, params.teamId, caller.account.$id);
    return { phoneNumbers: phoneNumbers.map(({ teamId: _team, accountId: _account, ...number }) => number) };
  }),
  post(paths.v1.teams.registerCallerId, member, async ({ store, caller, params, body }) => {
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
  }),
  post(meetings.functions.createConferenceCall, may('meetings.edit'), ({ store, caller, params }) => {
    const { teamId, phoneNumberId } = params;
    const number = callerIdsOf(store, teamId, caller.account.$id).find(({ $id }) => $id === phoneNumberId);
    if (!number) throw new Refusal(404, 'phone_number_not_found');
    const { $id: accountId, name = '' } = caller.account;
    return makeMeeting(
      store,
      { teamId, accountId, name },
      {
        meeting: {
          description: 'Conference call',
          status: 'started',
          phoneNumbers: [number.value],
          activeSource: { sourceId: newId(), type: 'conference' },
        },
      },
    );
  }),
];
