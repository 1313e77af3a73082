import type { paths } from '../../src/core/api/paths.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { addMeeting } from '../meetings/create-meeting.ts';
import { meetings } from '../meetings/meetings.ts';
import { connectSource } from '../recordings/sources.ts';
import { Refusal } from '../server/refusal.ts';
import type { Call } from '../server/routing.ts';
import { callerIdsOf } from './caller-ids.ts';

type ConferenceCall = Call<typeof paths.v1.teams.meetings.functions.createConferenceCall>;

/** Makes the meeting of a call that the service places. */
export function createConferenceCall({ store, caller, params }: ConferenceCall): Meeting | undefined {
  const { teamId, phoneNumberId } = params;
  const number = callerIdsOf(store, teamId, caller.account.$id).find(({ $id }) => $id === phoneNumberId);
  if (!number) throw new Refusal(404, 'phone_number_not_found');
  return store.transaction(() => {
    const meeting = addMeeting({ store, caller }, teamId, { description: 'Conference call' });
    connectSource({ store, caller, meeting }, 'conference', { phoneNumberId });
    return store.get(meetings, meeting.$id);
  });
}
