import type { paths } from '../../src/core/api/paths.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import type { Call } from '../server/routing.ts';
import { callerIdsOf } from './caller-ids.ts';

type ConferenceCall = Call<typeof paths.v1.teams.meetings.functions.createConferenceCall>;

/** Makes the meeting of a call that the service places. */
export function createConferenceCall({ store, caller, params }: ConferenceCall): Meeting {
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
}
