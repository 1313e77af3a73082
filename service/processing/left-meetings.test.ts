import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';

const { store, ask, add } = serviceInMemory();
const { members, meetings: paths } = endpoints.v1.teams;

it('ends the meetings that a suspended member was holding, and no others', async () => {
  const owner = add('Owner');
  const carl = add('Contributor', owner.teamId);
  const { teamId } = carl;
  const begin = (more: Partial<Meeting> = {}, manualNote: string | null = null) =>
    makeMeeting(store, carl, {
      meeting: more,
      contents: { meetingNotes: [makeNote('General', { manualNote })] },
    }).$id;
  const record = async (meetingId: string) => {
    await ask(carl, 'GET', paths.sources.getUploadSourceUrl(teamId, meetingId, 'local', true));
    return meetingId;
  };
  const recorded = await record(begin());
  const typed = begin({}, '<p>Knows Ada</p>');
  const withBot = begin();
  const bot = { joinUrl: 'https://zoom.us/j/1', botName: 'Bot', finishOnTermination: false };
  await ask(carl, 'POST', paths.sources.connectMeetingBot(teamId, withBot), bot);
  const planned = begin({ startTime: '2100-01-01T09:00:00.000Z' }, '<p>Ask about Ada</p>');
  const empty = begin();
  const shared = await record(begin());
  await ask(owner, 'GET', paths.status.getStatus(teamId, shared));

  await ask(owner, 'PATCH', members.updateTeamMember(teamId, carl.accountId), { inactive: true });
  const statuses = (ids: string[]) => ids.map((id) => store.get(meetings, id)?.status);
  expect(statuses([recorded, typed, withBot])).toEqual(['pending', 'pending', 'pending']);
  expect(statuses([planned, empty, shared])).toEqual(['created', 'created', 'created']);
});
