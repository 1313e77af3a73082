import { object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { addMeeting } from '../meetings/create-meeting.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { connectSource } from '../recordings/sources.ts';
import type { Context, Sends } from '../server/routing.ts';
import { findCallerId } from './caller-ids.ts';

type ConferenceContext = Context<typeof paths.v1.teams.meetings.functions.createConferenceCall>;

/** Creates the meeting of a call that the service places. */
export function createConferenceCall(context: ConferenceContext): Meeting {
  const { store, caller, params } = context;
  const { $id: phoneNumberId } = findCallerId(context, params.phoneNumberId);
  return store.transaction(() => {
    const meeting = addMeeting({ store, caller }, params.teamId, { description: 'Conference call' });
    connectSource({ store, caller, meeting }, 'conference', { phoneNumberId });
    return store.get(meetings, meeting.$id)!;
  });
}

const aPhone = object({ phoneNumberId: string().required() });

/** Calls the member's phone, to take the meeting's sound from there. */
export async function connectConferenceCall(context: MeetingContext & Sends<typeof aPhone>): Promise<void> {
  const { phoneNumberId } = await context.body(aPhone);
  findCallerId(context, phoneNumberId);
  connectSource(context, 'conference', { phoneNumberId });
}
