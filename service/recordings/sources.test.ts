/*
 * Checks through the service's endpoints how bots, recorders and uploads come to feed a meeting,
 * and what lists and tags tell of them. Each test adds its own member and meetings, since the
 * store is shared. Time passes by replacing `Date.now`, so no test waits for a bot to be let in or
 * for a hold to run out.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import type { Member } from '../teams/make-team.ts';
import { BROUGHT_TALK, readTalk } from './sample-talk.ts';

const { store, stored, ask, add } = serviceInMemory();
const { sources, getMeetings, status: meetingStatus } = endpoints.v1.teams.meetings;

/** Source of the team's newest meeting, as lists show it. */
const listedSource = async (member: Member) =>
  (await ask(member, 'GET', getMeetings(member.teamId))).data.meetings[0].activeSource;

it('sends a bot to video meetings alone, which can be paused once it records', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const send = (joinUrl: string) =>
    ask(anna, 'POST', sources.connectMeetingBot(teamId, $id), { joinUrl, botName: 'Bot' });
  const control = async (action: string) =>
    (await ask(anna, 'POST', sources.controlMeetingBot(teamId, $id), { action })).status;
  const status = async () =>
    (await ask(anna, 'GET', sources.getActiveSource(teamId, $id))).data?.options.status;

  // Only the host counts, and here the platform's name is in the path. The next address passes
  // because its host ends with `.zoom.us`.
  expect((await send('https://example.com/zoom.us')).code).toBe('invalid_meeting_platform');
  expect((await send('https://us02web.zoom.us/j/1')).status).toBe(204);
  expect((await send('https://meet.google.com/abc-defg-hij')).status).toBe(204);
  expect(await status()).toBe('connecting');
  // Refused because the bot is still connecting: only one that records or is paused can be
  // controlled.
  expect(await control('pause')).toBe(409);
  const now = Date.now();
  // Both mocked times count from the same `now`, so they stand for 4 and 9 seconds after it, not 4
  // and then 9 more.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 4000);
  expect((await listedSource(anna)).options.status).toBe('waitingRoom');
  clock.mockReturnValue(now + 9000);
  expect(await status()).toBe('recording');
  expect(await control('pause')).toBe(204);
  expect(await status()).toBe('paused');
  clock.mockRestore();
  await ask(anna, 'DELETE', sources.getActiveSource(teamId, $id));
  // Without an active source, the answer could only name a colleague who ended the last one. Anna
  // is alone in this, so there is no status.
  expect(await status()).toBeUndefined();
});

it('tells in lists of a recording on a computer while somebody holds it', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  // Asking for the status isn't recording, so the list must still show no source.
  await ask(anna, 'GET', meetingStatus.getStatus(teamId, $id));
  expect(await listedSource(anna)).toBeNull();
  await ask(anna, 'GET', sources.getUploadSourceUrl(teamId, $id, 'local', true));
  expect(await listedSource(anna)).toEqual({ type: 'local' });
  // Nobody has sent sound or asked for an address in these 80 seconds, so the hold has run out by
  // then.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 80_000);
  expect(await listedSource(anna)).toBeNull();
  clock.mockRestore();
});

it('marks a meeting with where its sound comes from', async () => {
  const anna = add('Contributor');
  const feed = async (path: (teamId: string, meetingId: string) => string, tags: string[] = []) => {
    const { $id, teamId } = makeMeeting(store, anna, { meeting: { tags } });
    const bot = { joinUrl: 'https://meet.google.com/abc-defg-hij', botName: 'Bot' };
    // Compares the function itself, so the bot's path must be passed as it is. Wrapped in an arrow
    // function, it would be asked for with GET and without a body.
    const method = path === sources.connectMeetingBot ? 'POST' : 'GET';
    expect(
      (await ask(anna, method, path(teamId, $id), method === 'POST' ? bot : undefined)).status,
    ).toBeLessThan(300);
    return $id;
  };
  const tagsOf = (meetingId: string) => store.get(meetings, meetingId)?.tags;
  expect(tagsOf(await feed(sources.connectMeetingBot))).toEqual(['autoJoinManuallySet']);
  // A bot that was planned keeps its `autoJoin` tag, and isn't marked as sent by hand, too.
  expect(tagsOf(await feed(sources.connectMeetingBot, ['autoJoin']))).toEqual(['autoJoin']);
  expect(tagsOf(await feed((...ids) => sources.getUploadSourceUrl(...ids, 'local', true)))).toEqual([
    'local',
  ]);

  // Asking for an upload's address only notes that one has begun. No source is added, so there is
  // no tag until the meeting is finished.
  const uploaded = await feed((...ids) => sources.getUploadSourceUrl(...ids, 'upload', false));
  expect(tagsOf(uploaded)).toEqual([]);
  stored.set(`recordings/${uploaded}/upload`, readTalk(BROUGHT_TALK));
  await ask(anna, 'POST', endpoints.v1.teams.meetings.finishMeeting(anna.teamId, uploaded));
  // The tags may be written after the request to finish was answered, so the test tries until they
  // are there.
  await vi.waitFor(() => expect(tagsOf(uploaded)).toEqual(['upload', 'audio']));
});
