import { beforeEach, expect, it } from 'vitest';
import type { TeamAnalytics } from '../../src/analytics/analytics.ts';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { roles } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { daysBetween } from './days.ts';

const { store, ask, add } = serviceInMemory();

let anna: Member;
let ben: Member;

beforeEach(() => {
  anna = add('Admin');
  ben = add('Contributor', anna.teamId);
});

const MARCH = { fromDate: '2026-03-01T00:00:00.000Z', toDate: '2026-03-31T23:59:59.999Z' };

function call(owner: Member, startTime: string, more: Partial<Meeting> = {}) {
  return makeMeeting(store, owner, { meeting: { status: 'completed', duration: 600, startTime, ...more } });
}

const get = (member: Member, query: [string, string][] | Record<string, string> = MARCH) =>
  ask(
    member,
    'GET',
    `${endpoints.v1.teams.analytics.getAnalytics(member.teamId)}?${new URLSearchParams(query)}`,
  );

const read = async (...request: Parameters<typeof get>): Promise<TeamAnalytics> =>
  (await get(...request)).data;

it('adds up what was held, a colleague’s private meetings among it, and nothing else', async () => {
  const at = '2026-03-05T10:00:00.000Z';
  call(anna, at, { duration: 60 });
  call(anna, at, { duration: 61, status: 'pending' });
  call(ben, at, { duration: 0, status: 'failed' });
  call(ben, at, { private: true });
  for (const status of ['created', 'started', 'cancelled'] as const) call(anna, at, { status });
  call(anna, at, { deletionId: 'd' });
  call(add('Owner'), at);
  const { graphData, ...rest } = await read(anna);
  expect(rest).toMatchObject({
    totalMeetings: 4,
    totalConnects: 2,
    totalSeconds: 721,
    memberData: [
      { accountId: anna.accountId, name: 'Admin', totalMeetings: 2, totalConnects: 1, totalSeconds: 121 },
      {
        accountId: ben.accountId,
        name: 'Contributor',
        totalMeetings: 2,
        totalConnects: 1,
        totalSeconds: 600,
      },
    ],
  });
  expect(graphData).toHaveLength(31);
  expect(graphData?.filter(({ totalMeetings }) => totalMeetings > 0)).toMatchObject([
    { date: '2026-03-05', totalMeetings: 4, totalTimeOnMeetings: 721 },
  ]);
});

it('counts a meeting for one source, which can be asked for', async () => {
  const at = '2026-03-05T10:00:00.000Z';
  const sources = [
    ['autoJoin', 'local'],
    ['autoJoin'],
    ['autoJoinManuallySet'],
    ['inbound_phone', 'phone'],
    ['outbound_phone'],
    ['upload', 'audio'],
    ['voicemail', 'inbound_phone'],
    ['conference'],
    ['google_calendar'],
  ];
  for (const tags of sources) call(anna, at, { tags });
  expect((await read(anna)).graphData?.[4]).toEqual({
    date: '2026-03-05',
    totalMeetings: 9,
    totalLocalMeetings: 1,
    totalBotMeetings: 2,
    totalPhoneMeetings: 2,
    totalPhoneInboundMeetings: 1,
    totalPhoneOutboundMeetings: 1,
    totalUploadMeetings: 1,
    totalVoicemailMeetings: 1,
    totalTimeOnMeetings: 9 * 600,
  });
  const narrowed: [string[], number][] = [
    [['phone'], 2],
    [['inbound_phone'], 1],
    [['bot', 'conference'], 3],
    [['something'], 0],
  ];
  for (const [names, count] of narrowed) {
    const query = [...Object.entries(MARCH), ...names.map((name): [string, string] => ['source', name])];
    expect((await read(anna, query)).totalMeetings, names.join()).toBe(count);
  }
});

it('narrows to members and types, and to the caller alone without the right to see all', async () => {
  call(anna, '2026-03-05T10:00:00.000Z', { meetingTypeId: 'intake' });
  call(ben, '2026-03-05T10:00:00.000Z');
  const count = async (member: Member, more: Record<string, string>) =>
    (await read(member, { ...MARCH, ...more })).totalMeetings;
  expect(await count(anna, { meetingTypeId: 'null' })).toBe(1);
  expect(await count(anna, { meetingTypeId: 'intake', accountId: ben.accountId })).toBe(0);
  const { memberData, totalMeetings } = await read(ben, { ...MARCH, accountId: anna.accountId });
  expect(totalMeetings).toBe(1);
  expect(memberData).toMatchObject([{ accountId: ben.accountId }]);
});

it('puts a meeting on the day on which its time zone was, also when the clocks change', async () => {
  const starts = ['2026-03-28T22:59:59.999Z', '2026-03-28T23:00:00.000Z', '2026-03-29T21:59:59.999Z'];
  for (const start of starts) call(anna, start);
  call(anna, '2026-03-29T22:00:00.000Z');
  const window = { fromDate: '2026-03-27T23:00:00.000Z', toDate: '2026-03-29T21:59:59.999Z' };
  const days = async (timezone: string) =>
    (await read(anna, { ...window, timezone })).graphData?.map((day) => [day.date, day.totalMeetings]);
  expect(await days('Europe/Berlin')).toEqual([
    ['2026-03-28', 1],
    ['2026-03-29', 2],
  ]);
  expect(await days('UTC')).toEqual([
    ['2026-03-27', 0],
    ['2026-03-28', 2],
    ['2026-03-29', 1],
  ]);
});

it.each([
  ['America/Sao_Paulo', '2018-11-04', '03:00', 'midnight is skipped'],
  ['America/Sao_Paulo', '2018-02-18', '03:00', 'the hour before midnight comes twice'],
  ['America/Havana', '2025-11-02', '04:00', 'the hour after midnight comes twice'],
])('knows when a day begins in %s on %s at %s UTC, where %s', (timeZone, date, time) => {
  const noon = new Date(`${date}T16:00:00Z`);
  const days = daysBetween(new Date(noon.getTime() - 86_400_000), noon, timeZone);
  expect(days.at(-1)).toMatchObject({ date, start: `${date}T${time}:00.000Z` });
  expect(days.at(-2)?.end).toBe(days.at(-1)?.start);
});

it('begins all time with the team’s first call', async () => {
  const allTime = { fromDate: '1969-12-31T23:00:00.000Z', toDate: '2026-03-05T22:59:59.999Z' };
  expect((await read(anna, allTime)).graphData).toMatchObject([{ date: '2026-03-05', totalMeetings: 0 }]);
  call(anna, '2026-03-01T10:00:00.000Z', { status: 'cancelled' });
  call(ben, '2026-03-03T10:00:00.000Z');
  const { graphData } = await read(anna, { ...allTime, accountId: anna.accountId });
  expect(graphData?.map(({ date }) => date)).toEqual(['2026-03-03', '2026-03-04', '2026-03-05']);
});

it('refuses who may not see analytics, and dates and time zones that are none', async () => {
  const { $id } = store.first(roles, { teamId: anna.teamId, name: 'Viewer' })!;
  store.update(roles, $id, { scopes: ['meetings.view', 'analytics.view_all'] });
  expect((await get(add('Viewer', anna.teamId))).status).toBe(403);
  const wrong: Record<string, string>[] = [
    { fromDate: 'yesterday' },
    { toDate: '2026-13-01' },
    { toDate: '2026-02-30' },
    { fromDate: '5' },
    { timezone: 'Mars/Base' },
    { fromDate: '1971-01-01', toDate: '9999-01-01' },
  ];
  for (const query of wrong) {
    expect((await get(anna, { ...MARCH, ...query })).status, JSON.stringify(query)).toBe(400);
  }
});
