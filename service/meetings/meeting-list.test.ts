/*
 * Checks the list of meetings through its endpoint: what each filter finds, how ticked boxes work
 * together, paging, and who sees which meeting. Each test puts meetings into the store and
 * compares the descriptions that come back. Anna, an Admin, and Ben, a Contributor of her team,
 * are made anew before each test, while the store is shared by all of them.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { setConnection } from '../integrations/team-integrations.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makePerson } from '../people/persons.ts';
import type { Member } from '../teams/make-team.ts';
import { makeMeeting } from './meetings.ts';

const { store, ask, add } = serviceInMemory();
const { getMeetings, deleteMeeting, restoreMeeting, meetingDetails } = endpoints.v1.teams.meetings;

let anna: Member;
let ben: Member;
let teamId: string;

beforeEach(() => {
  anna = add('Admin', undefined, 'Anna');
  teamId = anna.teamId;
  ben = add('Contributor', teamId);
});

/**
 * Meetings are completed unless the test says otherwise, since more is spread last. The status
 * matters to the filters: "empty" takes only completed or failed meetings, and "internal" only
 * completed ones.
 */
function meeting(owner: Member, description: string, more: Partial<Meeting> = {}) {
  return makeMeeting(store, owner, { meeting: { description, status: 'completed', ...more } });
}

/**
 * Appends the query as it is, without a question mark, and keeps the order of the answer.
 */
async function list(member: Member, query = ''): Promise<string[]> {
  const { data } = await ask(member, 'GET', `${getMeetings(teamId)}${query}`);
  return data.meetings.map((found: Meeting) => found.description);
}

it('takes every filter', async () => {
  const { $id: grace } = makePerson(store, teamId, {
    firstName: 'Grâce',
    phoneNumbers: [{ value: '+16175550107', type: 'other' }],
  });
  const type = makeMeetingType(store, anna, { name: 'Intake' });
  // Has a length but no tag that tells how its sound came, so it is the one found by
  // unknown_source.
  meeting(anna, 'Intake with Ada', {
    startTime: '2026-03-01T09:00:00Z',
    meetingTypeId: type.$id,
    tags: ['google_calendar'],
    duration: 60,
    participants: ['Anna', 'Ada'],
    personIds: ['ada'],
  });
  meeting(anna, 'Call with Bo', {
    startTime: '2026-03-02T09:00:00Z',
    status: 'failed',
    externalContactId: 'bullhorn-candidate-1',
    personIds: [grace],
  });
  // No person is linked, which makes it internal. The two meetings above have personIds and count
  // as external.
  meeting(ben, 'Chat', {
    startTime: '2026-03-03T09:00:00Z',
    tags: ['voicemail', 'phone'],
    duration: 9,
    participants: ['Anna'],
  });
  // The newest meeting comes first unless orderBy says otherwise, and pages count from 0: page=1
  // with limit=2 skips Chat and Call with Bo. For voicemail with unknown_source, Chat passes by
  // its tag and Intake with Ada by having no known source.
  const cases: [string, string[]][] = [
    ['', ['Chat', 'Call with Bo', 'Intake with Ada']],
    ['orderBy=dateASC', ['Intake with Ada', 'Call with Bo', 'Chat']],
    ['fromDate=2026-03-02T00:00:00Z&toDate=2026-03-02T23:59:59Z', ['Call with Bo']],
    [`status=${encodeURIComponent('["failed","created"]')}`, ['Call with Bo']],
    [`accountId=${anna.accountId}`, ['Call with Bo', 'Intake with Ada']],
    [`accountId=${anna.accountId}&accountId=${ben.accountId}`, ['Chat', 'Call with Bo', 'Intake with Ada']],
    [`meetingTypeId=${type.$id}`, ['Intake with Ada']],
    ['meetingTypeId=null', ['Chat', 'Call with Bo']],
    ['tag=voicemail&tag=unknown_source', ['Chat', 'Intake with Ada']],
    ['tag=google_calendar&tag=voicemail', []],
    ['tag=phone&tag=google_calendar&tag=internal', []],
    ['tag=phone&tag=internal', ['Chat']],
    ['tag=unknown_source', ['Intake with Ada']],
    ['tag=empty', ['Call with Bo']],
    ['tag=external', ['Intake with Ada']],
    ['tag=external&tag=empty', ['Call with Bo', 'Intake with Ada']],
    ['tag=internal&tag=empty', ['Chat']],
    ['description=WITH%20b', ['Call with Bo']],
    ['description=ada', ['Intake with Ada']],
    ['description=grace', ['Call with Bo']],
    ['description=%2B1%20617-555%200107', ['Call with Bo']],
    // Of Anna's own meetings she is the host.
    ['description=anna', ['Chat']],
    ['description=', ['Chat', 'Call with Bo', 'Intake with Ada']],
    ['externalContactId=null', ['Chat', 'Intake with Ada']],
    ['externalContactId=bullhorn-candidate-1', ['Call with Bo']],
    ['page=1&limit=2', ['Intake with Ada']],
  ];
  for (const [query, found] of cases) expect(await list(ben, query), query).toEqual(found);
  // The first is no JSON, 1e999 is read as Infinity, and 1e30 is finite but far too large for a
  // page.
  for (const wrong of ['status=failed', 'page=1e999', 'page=1e30']) {
    expect((await ask(ben, 'GET', getMeetings(teamId) + wrong)).status, wrong).toBe(400);
  }
});

it('hides what an unticked box names, lists what the only ticked one does, and takes nothing away with a further one', async () => {
  const ways = ['voicemail', 'outbound_phone', 'inbound_phone', 'phone', 'local', 'conference', 'upload'];
  const sources = [
    [...ways, 'unknown_source'],
    ['audio', 'video'],
  ];
  const tags = [['google_calendar', 'autoJoin', 'autoJoinManuallySet'], ['empty'], ['internal', 'external']];
  // The connection gives google_calendar its box among the tags.
  setConnection(store, { teamId, key: 'googleCalendar', accountId: anna.accountId }, 'connected');
  const held: [string, Partial<Meeting>][] = [
    ['Message', { tags: ['voicemail', 'phone'], duration: 9 }],
    ['Dialled', { tags: ['phone', 'outbound_phone'], duration: 60, personIds: ['ada'] }],
    ['Taken', { tags: ['phone', 'inbound_phone'], duration: 60, personIds: ['ada'] }],
    ['Microphone', { tags: ['local', 'audio'], duration: 60, participants: ['Cy'] }],
    ['Film', { tags: ['upload', 'video'], duration: 60 }],
    ['Event', { tags: ['google_calendar', 'local', 'audio'], duration: 60, personIds: ['ada'] }],
    ['Bot', { tags: ['google_calendar', 'autoJoin'], duration: 60, personIds: ['ada'] }],
    ['Nobody came', { tags: ['google_calendar', 'autoJoin'], duration: 0, personIds: ['ada'] }],
    ['Sent', { tags: ['autoJoinManuallySet'], duration: 60 }],
    // Of a calendar that is no longer connected, and so has no box.
    ['Planned', { tags: ['microsoft_outlook'], status: 'created' }],
  ];
  for (const [name, more] of held) meeting(anna, name, more);
  // Names come back in the order of held, so the order of the list plays no part in the
  // comparisons.
  const shown = async (ticked: string[]) => {
    const found = await list(anna, `${new URLSearchParams(ticked.map((tag) => ['tag', tag]))}`);
    return held.map(([name]) => name).filter((name) => found.includes(name));
  };
  const missing = (found: string[]) => held.map(([name]) => name).filter((name) => !found.includes(name));
  // For each box, first what disappears when it alone is unticked, then what is listed when it
  // alone is ticked.
  const outcomes: Record<string, [hidden: string, listed: string]> = {};
  for (const boxes of [sources.flat(), tags.flat()]) {
    // With all boxes of a filter ticked nothing may be missing, not even Planned, which fits none
    // of them.
    expect(missing(await shown(boxes))).toEqual([]);
    for (const box of boxes) {
      // Without google_calendar, Event is hidden, but Bot still comes in through autoJoin. With
      // google_calendar alone, Event and Bot are listed, while Nobody came is left out because
      // "empty" isn't ticked.
      const hidden = missing(await shown(boxes.filter((other) => other !== box)));
      outcomes[box] = [hidden.join(', '), (await shown([box])).join(', ')];
    }
  }
  const same = (names: string): [string, string] => [names, names];
  // Audio follows from the way the sound came: the three calls are listed under it, though only
  // Microphone and Event carry the tag.
  expect(outcomes).toEqual({
    voicemail: same('Message'),
    outbound_phone: same('Dialled'),
    inbound_phone: same('Taken'),
    // Their other boxes are ticked.
    phone: ['', 'Message, Dialled, Taken'],
    local: same('Microphone, Event'),
    conference: same(''),
    upload: same('Film'),
    unknown_source: same(''),
    audio: same('Message, Dialled, Taken, Microphone, Event'),
    video: same('Film'),
    google_calendar: ['Event', 'Event, Bot'],
    autoJoin: ['Bot, Nobody came', 'Bot'],
    autoJoinManuallySet: same('Sent'),
    empty: same('Nobody came'),
    internal: same('Microphone'),
    external: ['Dialled, Taken, Event, Bot, Nobody came', 'Dialled, Taken, Event, Bot'],
  });
  // Each question has to be passed.
  expect(await shown(['google_calendar', 'internal'])).toEqual([]);
  expect(await shown(['local', 'video'])).toEqual([]);
  // The question about kinds of calls concerns calls only, so ticking inbound_phone doesn't hide
  // Microphone and Event.
  expect(await shown(['inbound_phone', 'local'])).toEqual(['Taken', 'Microphone', 'Event']);

  // Ticks the boxes of one question one after another, once alone and once with all boxes of the
  // filter's other questions ticked, and checks that no step loses a meeting.
  for (const questions of [sources, tags]) {
    for (const question of questions) {
      const others = questions.filter((one) => one !== question).flat();
      for (const beside of [[], others]) {
        let before: string[] = [];
        // Starts with one box, not with none: without any tick the filter isn't applied and
        // everything would be listed.
        for (const count of question.keys()) {
          const now = await shown([...beside, ...question.slice(0, count + 1)]);
          // The list may grow but must still hold everything from the step before.
          expect(now).toEqual(expect.arrayContaining(before));
          before = now;
        }
      }
    }
  }
});

it('pages through all meetings once, also when one is added meanwhile', async () => {
  // Clearing the lowest bit makes 10 and 11 both begin at 09:10, and leaves 16 alone at 09:16.
  // With three to a page, newest first, the second page ends between the two of 09:10, where the
  // time alone couldn't tell what comes next.
  for (let minute = 10; minute < 17; minute++) {
    // Two meetings each begin in the same minute, and a page may end between them.
    meeting(anna, `Meeting ${minute}`, { startTime: `2026-03-01T09:${minute & ~1}:00Z` });
  }
  const seen: string[] = [];
  // "0" asks for the first page, and null says that there is no further one.
  let cursor: string | null = '0';
  while (cursor !== null) {
    const query = new URLSearchParams({ limit: '3', cursor });
    const { data } = await ask(anna, 'GET', `${getMeetings(teamId)}${query}`);
    seen.push(...data.meetings.map((found: Meeting) => found.description));
    if (cursor === '0') {
      expect(data.total).toBe(7);
      // Begins later than all others, so it belongs before the first page's end. Paging by offset
      // would now show a meeting twice.
      meeting(anna, 'New', { startTime: '2026-03-01T10:00:00Z' });
    }
    cursor = data.next;
  }
  // Sorted, since ids decide the order within a minute. A meeting that was repeated, skipped or
  // newly added would break the equality.
  expect(seen.sort()).toEqual(Array.from({ length: 7 }, (_, index) => `Meeting ${10 + index}`));
});

it("leaves out colleagues' private meetings and other teams', and shows deleted ones to who may restore them", async () => {
  const secret = meeting(anna, 'Private', { private: true });
  const old = meeting(anna, 'Old');
  const stranger = add('Owner');
  const remove = async (member: Member) =>
    (await ask(member, 'DELETE', deleteMeeting(teamId, old.$id))).status;
  expect(await remove(ben)).toBe(403);
  expect(await remove(anna)).toBe(204);
  // The second attempt finds the meeting already deleted.
  expect(await remove(anna)).toBe(404);
  expect((await list(anna)).sort()).toEqual(['Old', 'Private']);
  // Another Admin may restore Old and so sees it, but Anna's private meeting stays hidden even
  // from an Admin.
  expect(await list(add('Admin', teamId, 'Ada'))).toEqual(['Old']);
  expect(await list(ben)).toEqual([]);
  const refused = { status: 404, code: 'meeting_not_found' };
  // Within the team the answer says that the meeting is its owner's, instead of denying that it
  // exists.
  expect(await ask(ben, 'GET', meetingDetails(teamId, secret.$id))).toMatchObject({
    status: 403,
    code: 'meeting_of_owner',
  });
  // Asked for under the stranger's own team, the meeting counts as not found; the next request
  // uses the foreign team's id and fails on the team itself.
  expect(await ask(stranger, 'GET', meetingDetails(stranger.teamId, old.$id))).toMatchObject(refused);
  expect((await ask(stranger, 'GET', getMeetings(teamId))).code).toBe('team_not_found');

  await ask(anna, 'POST', restoreMeeting(teamId, old.$id));
  expect(await list(ben)).toEqual(['Old']);
});

it('names people without reading all that is known of them', async () => {
  const { $id } = makePerson(store, teamId, {
    firstName: 'Zoë',
    phoneNumbers: [{ value: '+1', type: 'work' }],
  });
  const unnamed = makePerson(store, teamId, { phoneNumbers: [{ value: '+4930123', type: 'work' }] });
  makeMeeting(store, anna, { meeting: { personIds: [$id, unnamed.$id] } });
  // The spy still calls the real method. It is set after the persons are made, so only the
  // request's own reads are counted.
  const read = vi.spyOn(store, 'getAll');
  const { data } = await ask(anna, 'GET', getMeetings(teamId));
  // The host comes first, then the persons; one without a name is shown by phone number.
  expect(data.meetings[0].participants).toEqual(['Anna', 'Zoë', '+4930123']);
  expect(read.mock.calls.map(([{ name }]) => name)).not.toContain('persons');
  // The store is shared by the tests here, so the spy has to be taken off it again.
  read.mockRestore();
});
