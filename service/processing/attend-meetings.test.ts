/*
 * Runs calendar events through to attended meetings, on a service held in memory. Events reach the
 * store when the meetings are listed or when attendMeetings follows the calendars, so the tests
 * list first and then change the stored times and preferences. Calls of attendMeetings stand for
 * the passing of time: a bot is sent once a meeting's start is near enough, and processing starts
 * once its end has passed. The store is shared by the tests, while each gets an owner and a
 * connected calendar of its own.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { integrationFlags } from '../integrations/integration-flags.ts';
import { setConnection } from '../integrations/team-integrations.ts';
import { calendarEvents } from '../meetings/calendar-events.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { meetings } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { recordings } from '../recordings/recordings.ts';
import { memberships } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { attendMeetings } from './attend-meetings.ts';

const { service, store, ask, add } = serviceInMemory();
const { meetings: meetingPaths } = endpoints.v1.teams;

let owner: Member;
let calendar: { teamId: string; key: string; accountId: string };

beforeEach(() => {
  owner = add('Owner');
  add('Contributor', owner.teamId, 'Colleague');
  calendar = { teamId: owner.teamId, key: 'googleCalendar', accountId: owner.accountId };
  setConnection(store, calendar, 'connected');
});

const prefer = (values: object) =>
  savePreferences(store, memberPreferencesId(owner.teamId, owner.accountId), { ...values });

async function listed(): Promise<Meeting[]> {
  const path = `${meetingPaths.getMeetings(owner.teamId)}orderBy=dateASC`;
  return (await ask(owner, 'GET', path)).data.meetings;
}

/**
 * Negative seconds give a time in the past.
 */
const inSeconds = (seconds: number) => new Date(Date.now() + seconds * 1000).toISOString();

it('brings the events that the calendar’s owner wants, and takes them along unless somebody has worked on them', async () => {
  const [first, ...others] = await listed();
  expect(first).toMatchObject({
    description: 'Intro Call: Ingrid Solberg',
    participants: ['Owner', 'Ingrid Solberg'],
    tags: ['google_calendar'],
  });
  expect(others).toHaveLength(3);
  // The first event begins in less than six minutes, which the test of the suspended member relies
  // on: with bots coming 600 seconds early, one would be due at once.
  expect(Date.parse(first!.startTime) - Date.now()).toBeLessThan(6 * 60_000);

  const { teamId, accountId, key: integration } = calendar;
  // The flags keep one id for the team, so each choice takes the place of the one before.
  const choose = (importedEvents: string) =>
    store.save(integrationFlags, `flags-${teamId}`, {
      teamId,
      accountId,
      integration,
      values: { importedEvents },
    });
  choose('guests');
  // Listing follows the changed choice by itself: the same calendar gives five meetings with
  // guests, six in all and four with video.
  expect(await listed()).toHaveLength(5);
  choose('all');
  expect(await listed()).toHaveLength(6);
  choose('video');
  expect(await listed()).toHaveLength(4);

  // Bots come to calls with people from outside, or to those of the team alone, as soon as their owner wants it.
  const autoJoined = async () =>
    (await listed()).filter(({ tags }) => tags.includes('autoJoin')).map(({ description }) => description);
  prefer({ autoJoinBotsInternal: true });
  expect(await autoJoined()).toEqual(['Team Meeting']);
  prefer({ autoJoinBotsInternal: false, autoJoinBotsExternal: true });
  // The three with people from outside and the one Team Meeting make up the four that are listed.
  expect(await autoJoined()).toHaveLength(3);

  // A new name counts as work on the meeting, so it outlives the calendar's disconnection below.
  await ask(owner, 'PATCH', meetingPaths.updateMeetingName(teamId, first!.$id), { name: 'Ingrid' });
  const { $id: past } = store.find(calendarEvents, { teamId }).find(({ title }) => title === 'Team Meeting')!;
  // The event now ended 30 seconds ago, so connecting again must not bring it back: of the four,
  // the renamed one and two others remain.
  store.update(calendarEvents, past, { startTime: inSeconds(-90), endTime: inSeconds(-30) });
  setConnection(store, calendar, 'disconnected');
  expect((await listed()).map(({ description }) => description)).toEqual(['Ingrid']);
  setConnection(store, calendar, 'connected');
  expect(await listed()).toHaveLength(3);
});

it('sends a bot in time, and ends the meeting when its time is over', async () => {
  prefer({ autoJoinBotsExternal: true, botEarlyJoinTiming: 60 });
  const [{ $id } = { $id: '' }] = await listed();
  const [event] = store.find(calendarEvents, { meetingId: $id });
  const bots = () => store.find(feedingSources, { meetingId: $id });
  const plan = (start: number, end: number) =>
    store.update(meetings, $id, { startTime: inSeconds(start), endTime: inSeconds(end) });

  // With 60 seconds of lead, a start in 90 seconds is still 30 seconds too far away.
  plan(90, 300);
  attendMeetings(service);
  expect(bots()).toEqual([]);
  // A later choice is for events that are planned from then on.
  prefer({ botEarlyJoinTiming: 600 });
  // By the new preference the bot would be due, but isBotDue takes the 60 seconds kept with the
  // event first.
  attendMeetings(service);
  expect([event?.earlyJoinSeconds, bots()]).toEqual([60, []]);

  // Now 55 is less than 60, so the bot is due.
  plan(55, 300);
  attendMeetings(service);
  // The second call must find the source that the first one made, and send no other bot.
  attendMeetings(service);
  const [bot, ...more] = bots();
  expect([bot?.details.botName, more]).toEqual(["Owner's Duzorodud", []]);
  expect((await listed())[0]).toMatchObject({ activeSource: { type: 'bot' }, status: 'created' });

  // Makes the bot look as if it had come ten minutes ago, while the meeting itself began one
  // minute ago; the duration checked at the end tells the two apart.
  store.update(feedingSources, bot!.$id, { $createdAt: inSeconds(-600) } as object);
  plan(-60, -1);
  attendMeetings(service);
  // attendMeetings only starts the processing and returns, so the end has to be awaited.
  await vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe('completed'), 60_000);
  expect(store.get(meetings, $id)).toMatchObject({ hasSampleTalk: true, activeSource: null });
  expect(store.get(recordings, $id)?.contentType).toBe('video/mp4');
  // The bot's waiting for the meeting's begin doesn't count.
  expect(store.get(meetings, $id)?.duration).toBeLessThan(120);
});

it('sends no bot for a suspended member', async () => {
  prefer({ autoJoinBotsExternal: true, botEarlyJoinTiming: 600 });
  const [{ $id } = { $id: '' }] = await listed();
  // Being renamed keeps the meeting in place whatever becomes of its calendar, so that the checks
  // below have one to look at.
  await ask(owner, 'PATCH', meetingPaths.updateMeetingName(owner.teamId, $id), { name: 'Ingrid' });
  const [membership] = store.find(memberships, { accountId: owner.accountId });
  store.update(memberships, membership!.$id, { inactive: true });
  attendMeetings(service);
  // The tag is still there and the time has come, so it is the inactive membership alone that
  // holds the bot back.
  expect(store.get(meetings, $id)?.tags).toContain('autoJoin');
  expect(store.find(feedingSources, { meetingId: $id })).toEqual([]);
});
