/*
 * Checks that a record in the tracking system holds what its meeting entitles it to, and loses it
 * when that ends. Before each test there are two candidates and a completed meeting linked to Tom,
 * with a note and a document that is published by itself. The tests then change the link, privacy,
 * deletion or connection, mostly through the service's API, and compare what textIn finds for both
 * candidates. Notes follow such a change at once, but a document that has to be written anew
 * arrives only with writeDue.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FieldSuggestion } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { recordValues } from '../integrations/record-fields.ts';
import { connections } from '../integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import type { Member } from '../teams/make-team.ts';
import { dueTexts, writeLater } from './due-texts.ts';
import { makeMeeting, meetings } from './meetings.ts';
import { pushedNotes } from './notes-push.ts';
import { publishedDocuments } from './published-documents.ts';
import { settleRecords, settleWaitingRecords } from './settle-records.ts';

/**
 * One store serves all tests. textIn asks for the current meeting's id, so it doesn't see what
 * earlier tests have left.
 */
const { service, store, ask, add } = serviceInMemory();
const { functions, fields, documents, deleteMeeting, restoreMeeting } = endpoints.v1.teams.meetings;

let owner: Member;
let teamId: string;
let meetingId: string;
let tom: string;
let ada: string;

beforeEach(async () => {
  owner = add('Contributor');
  teamId = owner.teamId;
  // The number tells the two records apart, and contactIdOf derives from the record the id by
  // which a meeting is linked.
  [tom, ada] = ['Tom Berg', 'Ada Byron'].map((name, index) => {
    const record = { teamId, number: `${index}`, system: 'bullhorn', type: 'candidate', name } as const;
    store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
    return contactIdOf(record);
  }) as [string, string];
  // `[Name]` is filled with the name of the linked record, which shows for whom a document was
  // written. With `upload` it is published without a member's doing.
  const profile = { name: 'Profile', value: '<h2>[Name]</h2>', upload: true, email: false };
  const type = makeMeetingType(store, owner, { name: 'Interview', documentTemplates: [profile] });
  const meeting = makeMeeting(store, owner, {
    meeting: { meetingTypeId: type.$id, externalContactId: tom, status: 'completed' },
    contents: { meetingNotes: [makeNote('Pay', { combinedNote: '<p>Earns 155k.</p>' })] },
  });
  meetingId = meeting.$id;
  // The document is published here, and the settling after it sends the note.
  await writeFirstDocuments(service, meeting);
  settleRecords(store, meetingId);
});

/**
 * Null removes the link.
 */
const link = (contactId: string | null) =>
  ask(owner, 'POST', functions.linkContact(teamId, meetingId), { contactId });

/**
 * Notes come before documents, and the expected strings rely on this order. An empty string means
 * that the record has nothing of the meeting.
 */
const textIn = (contactId: string) =>
  [
    ...store.find(pushedNotes, { meetingId, contactId }).flatMap(({ notes }) => notes),
    ...store.find(publishedDocuments, { meetingId, contactId }),
  ]
    .map(({ text }) => text)
    .join('');

/** Writes what is due, as the service does by itself. */
async function writeDue() {
  await writeFirstDocuments(service, store.get(meetings, meetingId)!);
  // settleRecords holds documents back as long as a text is awaited, so the entry has to go first.
  store.remove(dueTexts, meetingId);
  settleRecords(store, meetingId);
}

it('moves notes and documents to the right record when the link is corrected', async () => {
  expect(textIn(tom)).toBe('<p>Earns 155k.</p><h2>Tom Berg</h2>');
  await link(ada);
  // The note has moved already. The document named Tom, so Ada gets none until it is written with
  // her name.
  expect([textIn(tom), textIn(ada)]).toEqual(['', '<p>Earns 155k.</p>']);
  await writeDue();
  expect([textIn(tom), textIn(ada)]).toEqual(['', '<p>Earns 155k.</p><h2>Ada Byron</h2>']);

  // One that a member has changed may still name somebody else.
  const form = new FormData();
  // The file's name makes it the new text of the 'Profile' document, which the next request
  // publishes by that name.
  form.append('file', new File(['<p>Ada is great.</p>'], 'Profile'));
  await ask(owner, 'POST', documents.uploadMeetingDocument(teamId, meetingId), form);
  await ask(owner, 'POST', documents.publishMeetingDocument(teamId, meetingId, 'Profile'));
  await link(tom);
  await writeDue();
  // The note is back with Tom, but the text about Ada has gone to nobody, not even after writeDue.
  expect([textIn(tom), textIn(ada)]).toEqual(['<p>Earns 155k.</p>', '']);

  // This text names neither candidate, so it may go along when the link changes.
  const other = new FormData();
  other.append('file', new File(['<p>A great engineer.</p>'], 'Profile'));
  await ask(owner, 'POST', documents.uploadMeetingDocument(teamId, meetingId), other);
  await ask(owner, 'POST', documents.publishMeetingDocument(teamId, meetingId, 'Profile'));
  await link(ada);
  await writeDue();
  expect([textIn(tom), textIn(ada)]).toEqual(['', '<p>Earns 155k.</p><p>A great engineer.</p>']);
});

it('sends documents that go by themselves also where a meeting is linked only afterwards', async () => {
  // Changed in the store directly, so nothing is settled. Together with the removal below, this
  // leaves a meeting that was never linked and has published nothing.
  store.update(meetings, meetingId, { externalContactId: null });
  for (const { $id } of store.find(publishedDocuments, { meetingId })) store.remove(publishedDocuments, $id);
  await link(tom);
  await writeDue();
  expect(textIn(tom)).toContain('<h2>Tom Berg</h2>');
});

it('takes back what a private or deleted meeting has sent until it is public or restored', async () => {
  const setPrivate = (isPrivate: boolean) =>
    ask(owner, 'POST', functions.privacySetupForMeetings(teamId, meetingId), { private: isPrivate });
  // Each pair hides the meeting and shows it again; both ways have to give the same result.
  for (const [hide, show] of [
    [() => setPrivate(true), () => setPrivate(false)],
    [
      () => ask(owner, 'DELETE', deleteMeeting(teamId, meetingId)),
      () => ask(owner, 'POST', restoreMeeting(teamId, meetingId)),
    ],
  ] as const) {
    await hide();
    expect(textIn(tom)).toBe('');
    await show();
    // Nothing is written anew in between: the note and the document come back by the settling
    // alone.
    expect(textIn(tom)).toBe('<p>Earns 155k.</p><h2>Tom Berg</h2>');
  }
});

it('sends nothing of a deleted meeting from a page that is still open', async () => {
  // Read before the deletion, as a page would have done that was opened earlier.
  const { data: read } = await ask(owner, 'GET', fields.getFieldSuggestions(teamId, meetingId));
  await ask(owner, 'DELETE', deleteMeeting(teamId, meetingId));
  // The answer isn't looked at; what counts is that the record is still empty further down.
  await ask(owner, 'POST', functions.pushDealNotes(teamId, meetingId));
  const refused = { status: 404, code: 'meeting_not_found' };
  const publish = documents.publishMeetingDocument(teamId, meetingId, 'Profile');
  expect(await ask(owner, 'POST', publish)).toMatchObject(refused);
  const save = fields.updateMeetingFields(teamId, meetingId);
  expect(await ask(owner, 'PUT', save, { fields: read })).toMatchObject(refused);
  expect(textIn(tom)).toBe('');
  await ask(owner, 'POST', restoreMeeting(teamId, meetingId));
  expect(textIn(tom)).toBe('<p>Earns 155k.</p><h2>Tom Berg</h2>');
});

it('takes back what names somebody wrongly until it is written anew, and what is out of reach once it can', async () => {
  // With a text awaited, settling must not send the old one again.
  writeLater(store, meetingId, 'summarize');
  settleRecords(store, meetingId, { isWrong: true });
  // Without `isWrong` this time: the texts that were taken back must stay away until new ones are
  // written.
  settleRecords(store, meetingId);
  expect(textIn(tom)).toBe('');
  await writeDue();
  expect(textIn(tom)).toBe('<p>Earns 155k.</p><h2>Tom Berg</h2>');

  // While the connection has an error, nothing can be taken out of the record, so the note stays
  // there although the link is gone.
  const connection = store.insert(connections, { teamId, key: 'bullhorn', status: 'error' });
  await link(null);
  expect(textIn(tom)).toContain('155k');
  store.update(connections, connection.$id, { status: 'connected' });
  // Catches up on the meetings whose records were out of reach.
  settleWaitingRecords(store);
  expect(textIn(tom)).toBe('');
});

it.each([
  ['link', () => link(ada)],
  [
    'privacy',
    () => ask(owner, 'POST', functions.privacySetupForMeetings(teamId, meetingId), { private: true }),
  ],
])(
  'changes no %s where the record can’t be settled, or it would keep for good what it may not have',
  async (_, change) => {
    const before = store.get(meetings, meetingId);
    const { find } = store;
    // Only the search for pushed notes fails, which settling needs. Other searches go to the real
    // method, called on the store itself.
    const finding = vi.spyOn(store, 'find').mockImplementation(function (this: typeof store, kind, match) {
      if (kind.name === pushedNotes.name) throw new Error('The disk is full.');
      return find.call(this, kind, match) as never;
    });
    // Keeps the expected error out of the test's output.
    const logging = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect((await change()).status).toBe(500);
    finding.mockRestore();
    logging.mockRestore();
    // The change must be undone with the failed settling. Otherwise the meeting would be private
    // or linked elsewhere while the old record still had its texts.
    expect(store.get(meetings, meetingId)).toEqual(before);
  },
);

it('gives the wrong record its field values back, and proposes them for the right one', async () => {
  // What the record held before any meeting wrote to it.
  store.insert(recordValues, { teamId, contactId: tom, values: { noticePeriod: 'None' } });
  const suggestions = async (): Promise<(FieldSuggestion & { recordId: string })[]> =>
    (await ask(owner, 'GET', fields.getFieldSuggestions(teamId, meetingId))).data;
  // Reads the field as the page would and sends it back with another value.
  const save = async (noticePeriod: string) => {
    const all = await suggestions();
    const field = { ...all.find(({ id }) => id === 'noticePeriod')!, value: noticePeriod };
    await ask(owner, 'PUT', fields.updateMeetingFields(teamId, meetingId), { fields: [field] });
  };
  const noticeIn = (contactId: string) =>
    store.first(recordValues, { teamId, contactId })?.values.noticePeriod;
  await save('Four weeks');
  await save('Six weeks');
  await link(ada);
  // Two saves went by, yet the value from before the first returns, not 'Four weeks'.
  expect(noticeIn(tom)).toBe('None');
  const proposed = (await suggestions()).find(({ id }) => id === 'noticePeriod');
  // Ada's field is still empty: the value is proposed to her but not written.
  expect([proposed?.value, proposed?.suggested]).toEqual([null, 'Six weeks']);
  await save('Two months');
  // A value that was saved for the linked record ends the proposal.
  expect((await suggestions()).find(({ id }) => id === 'noticePeriod')?.suggested).toBeUndefined();
  expect([noticeIn(tom), noticeIn(ada)]).toEqual(['None', 'Two months']);
});
