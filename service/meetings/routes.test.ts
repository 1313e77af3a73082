/*
 * Tests the meeting endpoints by sending requests to the app itself, over one in-memory store that
 * the tests share. Before each test a new team with an admin and a contributor is made, so that
 * meetings left by earlier tests stay out of its lists. Meetings, types and records are put
 * straight into the store, while changes and reads go through the helpers, which sign a member in
 * and unpack the answer. What one member does is often checked through what another can see.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingDetails } from '../../src/meetings/meeting-details.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { createApp } from '../app.ts';
import { trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import type { Files } from '../server/files.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, type Member, makeTeam } from '../teams/make-team.ts';
import { makeMeeting } from './meetings.ts';

const store = new Store(':memory:');
/**
 * `files` has no methods here, so a route that calls one would throw.
 */
const app = createApp({ store, files: {} as Files, settings: readSettings({}) });
const calls = endpoints.v1.teams;

let teamId: string;
let anna: Member;
let ben: Member;

beforeEach(() => {
  teamId = makeTeam(store, 'Team');
  // The team's id in the address keeps it different from test to test, as members of earlier teams
  // are still in the store.
  anna = addMember(store, teamId, { name: 'Anna', email: `anna@${teamId}.example`, role: 'Admin' });
  ben = addMember(store, teamId, { name: 'Ben', email: `ben@${teamId}.example`, role: 'Contributor' });
});

/**
 * The method follows from the body: POST with one, GET without. A DELETE has to be named, with
 * undefined as its body, and a POST that has nothing to say needs an empty object.
 */
async function ask(member: Member, path: string, body?: object, method = body ? 'POST' : 'GET') {
  const { access } = await member.signIn();
  const answer = await app.request(path, {
    method,
    headers: { 'x-access-token': access, 'content-type': 'application/json' },
    body: body && JSON.stringify(body),
  });
  // A 204 answer has no body, and parsing it as JSON would throw.
  const content = answer.status === 204 ? undefined : await answer.json();
  return { status: answer.status, content, data: content?.data, code: content?.code };
}

/**
 * Meetings are completed unless `more` says otherwise, since it is spread last.
 */
function meeting(owner: Member, description: string, more: Partial<Meeting> = {}) {
  return makeMeeting(store, owner, { meeting: { description, status: 'completed', ...more } });
}

/**
 * The query is joined without a question mark, so the path has to bring its own. Descriptions come
 * back in the order of the answer, which lets tests check sorting too.
 */
async function list(member: Member, query: string): Promise<string[]> {
  const { data } = await ask(member, `${calls.meetings.getMeetings(teamId)}${query}`);
  return data.meetings.map((found: Meeting) => found.description);
}

async function details(member: Member, { $id }: { $id: string }): Promise<MeetingDetails> {
  return (await ask(member, calls.meetings.meetingDetails(teamId, $id))).data;
}

describe('the meeting list', () => {
  it('takes every filter', async () => {
    const type = makeMeetingType(store, anna, { name: 'Intake' });
    meeting(anna, 'Intake with Ada', {
      startTime: '2026-03-01T09:00:00Z',
      meetingTypeId: type.$id,
      tags: ['autoJoin'],
    });
    meeting(anna, 'Call with Bo', {
      startTime: '2026-03-02T09:00:00Z',
      status: 'failed',
      externalContactId: 'bullhorn-candidate-1',
    });
    meeting(ben, 'Chat', { startTime: '2026-03-03T09:00:00Z', tags: ['voicemail', 'phone'] });
    // Without `orderBy` the newest start comes first. Repeated `accountId` or `tag` values widen
    // the result, `null` finds meetings that have no such value, and an empty description filters
    // nothing. Descriptions match in any case and anywhere: "WITH b" finds "Call with Bo" but not
    // "Intake with Ada". Pages count from 0, so page 1 with a limit of 2 holds just the third
    // meeting.
    const cases: [string, string[]][] = [
      ['', ['Chat', 'Call with Bo', 'Intake with Ada']],
      ['orderBy=dateASC', ['Intake with Ada', 'Call with Bo', 'Chat']],
      ['fromDate=2026-03-02T00:00:00Z&toDate=2026-03-02T23:59:59Z', ['Call with Bo']],
      [`status=${encodeURIComponent('["failed","created"]')}`, ['Call with Bo']],
      [`accountId=${anna.accountId}`, ['Call with Bo', 'Intake with Ada']],
      [`accountId=${anna.accountId}&accountId=${ben.accountId}`, ['Chat', 'Call with Bo', 'Intake with Ada']],
      [`meetingTypeId=${type.$id}`, ['Intake with Ada']],
      ['meetingTypeId=null', ['Chat', 'Call with Bo']],
      ['tag=autoJoin&tag=voicemail', ['Chat', 'Intake with Ada']],
      ['description=WITH%20b', ['Call with Bo']],
      ['description=', ['Chat', 'Call with Bo', 'Intake with Ada']],
      ['externalContactId=null', ['Chat', 'Intake with Ada']],
      ['externalContactId=bullhorn-candidate-1', ['Call with Bo']],
      ['page=1&limit=2', ['Intake with Ada']],
    ];
    // Ben asks, so this also shows that a contributor sees a colleague's meetings that aren't
    // private. The query is passed as the message, to tell which case failed.
    for (const [query, found] of cases) expect(await list(ben, query), query).toEqual(found);
    // The status has to be a JSON list; a bare word is refused.
    expect((await ask(ben, `${calls.meetings.getMeetings(teamId)}status=failed`)).status).toBe(400);
  });

  it('pages through all meetings once, also when one is added meanwhile', async () => {
    // Clearing the lowest bit gives the start minutes 10, 10, 12, 12, 14, 14 and 16. Newest first
    // and in threes, the second page ends between the two meetings of minute 10, where a cursor
    // made of the time alone would skip or repeat one.
    for (let minute = 10; minute < 17; minute++) {
      // Two of the same minute: a page may end between them.
      meeting(anna, `Meeting ${minute}`, { startTime: `2026-03-01T09:${minute & ~1}:00Z` });
    }
    const seen: string[] = [];
    let cursor: string | null = '0';
    while (cursor !== null) {
      const query = new URLSearchParams({ limit: '3', cursor });
      const { data } = await ask(anna, `${calls.meetings.getMeetings(teamId)}${query}`);
      seen.push(...data.meetings.map((found: Meeting) => found.description));
      // The new meeting starts later than all others, so it would come first in the list. If pages
      // were counted by offset, every later one would shift by one and repeat a meeting.
      if (cursor === '0') {
        expect(data.total).toBe(7);
        meeting(anna, 'New', { startTime: '2026-03-01T10:00:00Z' });
      }
      cursor = data.next;
    }
    // Sorting drops the order of the pages: what counts is that each of the seven came exactly
    // once and the new one not at all.
    expect(seen.sort()).toEqual(Array.from({ length: 7 }, (_, index) => `Meeting ${10 + index}`));
  });

  it("leaves out colleagues' private meetings, deleted ones and other teams'", async () => {
    const secret = meeting(anna, 'Private', { private: true });
    const old = meeting(anna, 'Old');
    const stranger = addMember(store, makeTeam(store, 'Other'), {
      name: 'C',
      email: 'c@c.example',
      role: 'Owner',
    });
    // A contributor may not delete a colleague's meeting. The owner may, but a second time the
    // meeting counts as not found.
    expect((await ask(ben, calls.meetings.deleteMeeting(teamId, old.$id), undefined, 'DELETE')).status).toBe(
      403,
    );
    expect((await ask(anna, calls.meetings.deleteMeeting(teamId, old.$id), undefined, 'DELETE')).status).toBe(
      204,
    );
    expect((await ask(anna, calls.meetings.deleteMeeting(teamId, old.$id), undefined, 'DELETE')).status).toBe(
      404,
    );
    expect(await list(anna, '')).toEqual(['Private']);
    expect(await list(ben, '')).toEqual([]);
    // A colleague's private meeting is answered as if it didn't exist, not as forbidden, so the
    // answer doesn't give away that there is one.
    expect((await ask(ben, calls.meetings.meetingDetails(teamId, secret.$id))).code).toBe(
      'meeting_not_found',
    );
    expect((await ask(stranger, calls.meetings.getMeetings(teamId))).code).toBe('team_not_found');
    expect((await ask(stranger, calls.meetings.meetingDetails(stranger.teamId, old.$id))).status).toBe(404);

    // The empty object makes this a POST. Ben then sees the restored meeting, but still not the
    // private one.
    await ask(anna, calls.meetings.restoreMeeting(teamId, old.$id), {});
    expect(await list(ben, '')).toEqual(['Old']);
  });
});

describe("a meeting's settings", () => {
  it('show in its details once changed', async () => {
    const type = makeMeetingType(store, anna, {
      name: 'Intake',
      script: { pages: ['<p>Hello</p>'] },
      noteTemplate: {
        email: false,
        categories: ['Skills', 'Salary'].map((name) => ({
          name,
          prompt: '',
          detailLevel: 1,
          manualOnly: false,
          externalFieldIds: [],
        })),
      },
    });
    // The note belongs to no category of the type and has typed text, so it must outlast the
    // changes of type below.
    const { $id } = makeMeeting(store, anna, {
      contents: {
        meetingNotes: [
          {
            $id: 'n1',
            name: 'General',
            manualNote: '<p>Typed</p>',
            combinedNote: null,
            prompt: '',
            detailLevel: -1,
            manualOnly: false,
            externalFieldIds: [],
          },
        ],
      },
    });
    await ask(anna, calls.meetings.functions.changeMeetingType(teamId, $id), { meetingTypeId: type.$id });
    await ask(anna, calls.meetings.functions.setMeetingAutojoin(teamId, $id), { autoJoinEnabled: true });
    await ask(anna, calls.meetings.functions.privacySetupForMeetings(teamId, $id), { private: true });

    const changed = await details(anna, { $id });
    expect(changed.meeting).toMatchObject({ meetingTypeId: type.$id, tags: ['autoJoin'], private: true });
    expect(changed.meetingScript).toEqual({ pages: ['<p>Hello</p>'] });
    // What was typed before the type changed is still there.
    expect(changed.meetingNotes?.map(({ name, manualNote }) => [name, manualNote])).toEqual([
      ['Skills', null],
      ['Salary', null],
      ['General', '<p>Typed</p>'],
    ]);
    // A page that shows a category goes on knowing it by its id.
    await ask(anna, calls.meetings.functions.changeMeetingType(teamId, $id), { meetingTypeId: type.$id });
    // The comparison covers whole notes with their ids, so choosing the same type again must not
    // make new ones.
    expect((await details(anna, { $id })).meetingNotes).toEqual(changed.meetingNotes);
    await ask(anna, calls.meetings.functions.changeMeetingType(teamId, $id), { meetingTypeId: null });
    // Without a type its empty categories go, while the note with typed text stays.
    expect((await details(anna, { $id })).meetingNotes?.map(({ name }) => name)).toEqual(['General']);
  });

  it('cannot be changed by members without the right, nor privacy by anyone but the owner', async () => {
    const { $id } = meeting(ben, "Ben's");
    const privacy = calls.meetings.functions.privacySetupForMeetings(teamId, $id);
    // Anna is an admin, yet privacy is up to the meeting's owner, who is Ben.
    expect((await ask(anna, privacy, { private: true })).code).toBe('insufficient_permissions');
    const viewer = addMember(store, teamId, { name: 'V', email: `v@${teamId}.example`, role: 'Viewer' });
    // Here the viewer owns the meeting and is still refused: owning it doesn't make up for the
    // role's missing right.
    const own = meeting(viewer, "Viewer's");
    expect((await ask(viewer, calls.meetings.functions.changeMeetingType(teamId, own.$id), {})).status).toBe(
      403,
    );
  });

  it('link a record of the tracking system and what belongs to it', async () => {
    const person = { teamId, emails: ['ada@example.com'], phoneNumbers: [] };
    store.insert(trackingRecords, { ...person, type: 'candidate', number: '17', name: 'Ada Byron' });
    // The empty list comes after the spread and replaces the person's address, so that only the
    // candidate has it.
    store.insert(trackingRecords, { ...person, type: 'job', number: '4', name: 'Engineer', emails: [] });
    const found = await ask(ben, `${calls.integrations.contacts.getContacts(teamId)}?limit=5&hint=byr`);
    // The hint matches inside the name and in any case, "byr" in "Ada Byron". The list must hold
    // exactly one entry, so the job isn't offered as a contact. It is read from `content`, as this
    // answer has no `data`.
    expect(found.content).toEqual({ deals: [expect.objectContaining({ id: 'bullhorn-candidate-17' })] });

    const { $id } = meeting(ben, 'Call');
    const link = calls.meetings.functions.linkContact(teamId, $id);
    const jobs = await ask(ben, `${calls.meetings.notes.searchNoteLinks(teamId, $id, 'jobOrder')}?hint=`);
    // The job's value is taken from the search, as its form is up to the service. The second link
    // has no value on purpose and must read back as null.
    const noteLinks = [{ id: 'jobOrder', value: jobs.data[0].value }, { id: 'noteAction' }];
    // The id is sent without the system's prefix; the details below must show it with the prefix.
    await ask(ben, link, { contactId: 'candidate-17', noteLinks });
    const linked = await details(ben, { $id });
    expect(linked.meeting.externalContactId).toBe('bullhorn-candidate-17');
    expect(linked.contact).toMatchObject({
      id: 'bullhorn-candidate-17',
      name: 'Ada Byron',
      source: 'bullhorn',
    });
    expect(linked.noteLinks).toMatchObject([{ displayValue: 'Engineer' }, { value: null }]);

    // A record that isn't in the store can't be linked.
    expect((await ask(ben, link, { contactId: 'candidate-99', noteLinks: [] })).status).toBe(404);
    // A null contact undoes the link, after which the details have neither a contact nor note
    // links.
    await ask(ben, link, { contactId: null, noteLinks: [] });
    const unlinked = await details(ben, { $id });
    expect(unlinked).toMatchObject({ meeting: { externalContactId: null }, noteLinks: [] });
    expect(unlinked.contact).toBeUndefined();
  });
});
