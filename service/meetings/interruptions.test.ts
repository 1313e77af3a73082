/*
 * Plays requests against a service held in memory to check when a press that would cut off a
 * talking colleague goes through. The table sends four kinds of press along one course: refused
 * with 409 and nothing stored, then accepted once `interrupts` names whoever talks. The second
 * test shows that a member's own recording or bot needs no names, and how others learn who ended a
 * bot. Both tests share one store, so each adds its own members and meeting.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { noteSent } from '../recordings/sources.ts';
import type { Member } from '../teams/make-team.ts';
import { makeMeeting, meetings } from './meetings.ts';

const { service, store, ask, add } = serviceInMemory();
const { finishMeeting, deleteMeeting, functions, sources, meetingDetails } = endpoints.v1.teams.meetings;

const sendBot = ({ teamId }: Member, sender: Member, $id: string) => {
  const bot = { joinUrl: 'https://zoom.us/j/1', botName: 'Bot' };
  return ask(sender, 'POST', sources.connectMeetingBot(teamId, $id), bot);
};
/**
 * Goes to the service directly instead of through an endpoint. The unused first member keeps its
 * parameters equal to those of `sendBot`, so either can stand as `talk` in the table.
 */
const record = async (_: Member, { accountId }: Member, $id: string) =>
  noteSent(service, { name: `recordings/${$id}/local`, accountId }, true);

it.each([
  ['ends', 'POST', finishMeeting, record, { status: 'pending' }],
  ['makes private', 'POST', functions.privacySetupForMeetings, record, { private: true }],
  ['deletes', 'DELETE', deleteMeeting, record, { deletionId: expect.any(String) }],
  ['disconnects the bot of', 'DELETE', sources.getActiveSource, sendBot, { activeSource: null }],
])('whoever %s a meeting names the colleagues who talk there', async (_, method, path, talk, outcome) => {
  const owner = add('Owner');
  const { teamId } = owner;
  const [bea, carl] = ['Bea', 'Carl'].map((name) => add('Admin', teamId, name)) as [Member, Member];
  const { $id } = makeMeeting(store, owner);
  await talk(owner, bea, $id);
  const before = store.get(meetings, $id);
  const press = (body?: object) => ask(owner, method, path(teamId, $id), body);
  // Only the privacy row needs a body of its own, { private: true }. Elsewhere this is false,
  // which spreads to nothing.
  const more = 'private' in outcome && outcome;
  const refusal = { status: 409, code: 'others_talking' };
  // Others may talk by now than those of whom the member was told; pages of earlier versions name nobody.
  for (const told of [{ interrupts: [carl.accountId] }, {}])
    expect(await press({ ...more, ...told })).toMatchObject(refusal);
  if (!more) expect(await press()).toMatchObject(refusal);
  // The whole record is compared, so a refused press may not change a single field.
  expect(store.get(meetings, $id)).toEqual(before);

  const { talking } = (await ask(owner, 'GET', meetingDetails(teamId, $id))).data;
  expect(talking).toMatchObject([{ accountId: bea.accountId, name: 'Bea' }]);
  // Carl isn't talking. Naming him too does no harm, as only talkers who are missing from the list
  // cause a refusal.
  const interrupts = [bea.accountId, carl.accountId];
  expect((await press({ ...more, interrupts })).status).toBe(204);
  expect(store.get(meetings, $id)).toMatchObject(outcome);
});

it('lets people end their own recordings and bots without naming anybody, and tells colleagues who has disconnected one', async () => {
  const owner = add('Owner');
  const bea = add('Admin', owner.teamId, 'Bea');
  const { $id, teamId } = makeMeeting(store, owner);
  const source = sources.getActiveSource(teamId, $id);
  await sendBot(owner, bea, $id);
  // It would take the place of the colleague's.
  expect((await sendBot(owner, owner, $id)).code).toBe('others_talking');
  // The owner's microphone goes on without the bot.
  await record(owner, owner, $id);
  expect((await ask(bea, 'DELETE', source)).status).toBe(204);
  // The owner is told who pressed, while Bea, who did it herself, gets null below.
  expect((await ask(owner, 'GET', source)).data).toEqual({
    endedBy: { accountId: bea.accountId, name: 'Bea' },
  });
  expect((await ask(bea, 'GET', source)).data).toBeNull();
  expect((await ask(owner, 'POST', finishMeeting(teamId, $id))).status).toBe(204);
  // A repeated request finds it ended.
  expect((await ask(bea, 'POST', finishMeeting(teamId, $id))).status).toBe(204);
});
