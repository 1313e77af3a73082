/*
 * Tests that erasing leaves nothing of a meeting behind, and leaves alone what was restored or is
 * still needed. `holdMeeting` spreads the same words over many kinds of records and puts files
 * into folders with the meeting's id; `isLeft` then looks for the words in all records and for the
 * id in all file names. Time passes only by moving the clock, with the eraser run once for each
 * day. Both tests share one service, and the clock is set right after each.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { endpoints } from '../src/core/api/endpoints.ts';
import { makeNote } from '../tests/make-note.ts';
import { serviceInMemory } from '../tests/service-in-memory.ts';
import { eraseMeetings } from './erase-meetings.ts';
import { recordChanges, recordValues } from './integrations/record-fields.ts';
import { trackingRecords } from './integrations/tracking-system.ts';
import { hearings } from './meetings/hearings.ts';
import { makeMeeting, meetings } from './meetings/meetings.ts';
import { recordings } from './recordings/recordings.ts';
import { accounts } from './server/records.ts';
import { sharablePages } from './sharable-pages/pages.ts';
import { addMember, type Member } from './teams/make-team.ts';
import { tellWebhooks, webhooks, writeEvent } from './webhooks/webhooks.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const { meetings: calls, members } = endpoints.v1.teams;
const WORDS = 'Wants 170k';

afterEach(() => {
  vi.useRealTimers();
});

/**
 * Only `Date` is faked, so promises and timers run as usual. The days count from the present
 * `Date.now()`, which may be faked already: two calls with 1 put the clock two days ahead, and a
 * negative number puts it back.
 */
const putAhead = (days: number) =>
  vi.useFakeTimers({ now: Date.now() + days * 24 * 3_600_000, toFake: ['Date'] });

/** Has days pass of which Noterra is used each. */
async function pass(days: number) {
  // Goes day by day because one big leap doesn't count as that many days of use, as the first test
  // shows.
  for (let day = 0; day < days; day++) {
    putAhead(1);
    await eraseMeetings(service);
  }
}

/** Meeting whose words stand in many places. */
async function holdMeeting(owner: Member, meeting = {}): Promise<string> {
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'completed', description: WORDS, ...meeting },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: WORDS })],
      speechData: [{ speaker: '', text: WORDS, start: 0, end: 900 }],
    },
  });
  // The recording and the hearing name the same file, and the page's snippet refers to the same
  // meeting.
  const [name, item] = [`recordings/${$id}/finished`, { $id: 's', meetingId: $id, sourceId: 's' }];
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 5 });
  store.insert(hearings, { $id, file: name, duration: 5, until: 5, lines: [{ text: WORDS }] } as never);
  store.insert(sharablePages, {
    ...{ teamId: owner.teamId, accountId: owner.accountId, referenceId: 'r', layoutId: 'stacked' },
    ...{ title: WORDS, description: '', meetingIds: [$id], datasources: [{ ...item, type: 'snippet' }] },
  });
  const person = { number: $id, type: 'candidate', name: 'Ada', emails: [], phoneNumbers: [] } as const;
  store.insert(trackingRecords, { teamId: owner.teamId, system: 'bullhorn', ...person } as never);
  // Both changes and the present values below belong to one contact, so the words also stand in
  // what a later meeting found there.
  const place = { teamId: owner.teamId, contactId: `bullhorn-candidate-${$id}` };
  const told = { comments: WORDS };
  store.insert(recordChanges, { ...place, meetingId: $id, values: told, told, takenBack: 'told' });
  // What a later meeting found in the record.
  store.insert(recordChanges, {
    ...{ ...place, meetingId: 'later', before: told, values: { comments: `${WORDS}\nKind` } },
    told: { comments: 'Kind' },
  });
  store.insert(recordValues, { ...place, values: { comments: 'Kind' } });
  tellWebhooks(service, $id, await writeEvent(service, 'meeting.completed', $id));
  for (const area of ['recordings', 'attachments', 'snippets', 'shared-documents']) {
    // The content doesn't matter to `isLeft`, which goes by the id in the file's name.
    stored.set(`${area}/${$id}/file`, Buffer.from(WORDS));
  }
  return $id;
}

/** Whether a word of the meeting is left anywhere. */
const isLeft = (meetingId: string) =>
  [...stored.keys()].some((name) => name.includes(meetingId)) ||
  store.query<{ kind: string }>(
    'SELECT kind FROM records WHERE data LIKE ? OR long LIKE ?',
    ...[`%${WORDS}%`, `%${WORDS}%`],
  ).length > 0;

it('erases a deleted meeting after 30 days, wherever something of it is kept', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const webhook = { name: 'CRM', url: 'https://crm.example', eventTypes: ['meeting.completed' as const] };
  // Added before the meeting is made, as `holdMeeting` tells webhooks of it.
  store.insert(webhooks, { ...webhook, teamId, status: 'enabled', secret: '' });
  const $id = await holdMeeting(owner);
  const remove = () => ask(owner, 'DELETE', calls.deleteMeeting(teamId, $id));
  await remove();
  await ask(owner, 'POST', calls.restoreMeeting(teamId, $id));
  // Restoring ends the first count. After these 29 days and the 29 that follow the second
  // deletion, 58 have passed in all, yet the meeting must still be there.
  await pass(29);
  await remove();
  await pass(29);
  // A clock that is wrong for a while takes nothing away.
  for (const days of [1000, -1000]) {
    // The second leap takes back the first, so the clock ends where it was, with an eraser run at
    // either end.
    putAhead(days);
    await eraseMeetings(service);
  }
  expect(store.get(meetings, $id)?.deletionId).toBeTruthy();

  // Nor does one that was right all the time, before it has gone on for a day.
  putAhead(20);
  await eraseMeetings(service);
  expect(store.get(meetings, $id)?.deletionId).toBeTruthy();

  // Fails once and then removes files as usual. Records are erased before files, so after the
  // failure the files are what is left.
  const storage = vi.spyOn(service.files, 'removeFoldersOf').mockRejectedValueOnce(new Error('Away'));
  await expect(pass(2)).rejects.toThrow('Away');
  expect(isLeft($id)).toBe(true);
  // Finds the deletion still noted, as that is removed only after the files, and so finishes the
  // job.
  await eraseMeetings(service);
  expect(isLeft($id)).toBe(false);
  // An address that was given out before still works for a while.
  stored.set(`recordings/${$id}/upload`, Buffer.from(WORDS));
  // The late file goes with the next day's run, which clears the folders of erased meetings once
  // more.
  await pass(1);
  expect(isLeft($id)).toBe(false);
  await pass(1);
  // One failed removal, its repetition and the one for late files. The last day adds none, since
  // the erased meeting is no longer noted.
  expect(storage).toHaveBeenCalledTimes(3);
});

it('erases the private meetings of a removed member who doesn’t come back, and keeps restored ones', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const [left, back] = [add('Contributor', teamId, 'Left'), add('Contributor', teamId, 'Back')];
  // One private meeting for each of the two members; `shared` is a meeting of the member who stays
  // away, but not a private one.
  const own = await Promise.all([left, back].map((member) => holdMeeting(member, { private: true })));
  const shared = await holdMeeting(left);
  const restored = await holdMeeting(owner);
  await ask(owner, 'DELETE', calls.deleteMeeting(teamId, restored));
  await ask(owner, 'POST', calls.restoreMeeting(teamId, restored));
  for (const { accountId } of [left, back]) {
    expect((await ask(owner, 'DELETE', members.deleteTeamMember(teamId, accountId))).status).toBe(204);
  }
  // The account outlives the membership, so the member can be added again with the same address,
  // before the days have passed.
  const { email } = store.get(accounts, back.accountId)!;
  addMember(store, teamId, { name: 'Back', email, role: 'Contributor' });
  await pass(31);
  // In order: the private meeting of the one who left, that of the one who came back, the shared
  // one and the restored one. Only the first is gone.
  expect([...own, shared, restored].map((id) => store.get(meetings, id) !== undefined)).toEqual([
    false,
    true,
    true,
    true,
  ]);
});
