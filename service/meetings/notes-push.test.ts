import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { integrationFlags } from '../integrations/integration-flags.ts';
import { connections } from '../integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType, meetingTypes } from '../meeting-types/meeting-types.ts';
import type { Member } from '../teams/make-team.ts';
import { FROM_SAMPLE } from '../writing/reading/kept-parts.ts';
import { makeMeeting, meetingContents, meetings } from './meetings.ts';
import { pushedNotes } from './notes-push.ts';
import { settleWaitingRecords } from './settle-records.ts';

const { store, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

let teamId: string;
let owner: Member;
let meetingId: string;

const note = makeNote('Pay', { combinedNote: '<p>Earns 155k. Wants 170k.</p>' });

beforeEach(() => {
  owner = add('Contributor');
  teamId = owner.teamId;
  const candidate = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada' } as const;
  store.insert(trackingRecords, { ...candidate, emails: [], phoneNumbers: [] });
  const meeting = {
    description: 'Screening',
    status: 'completed',
    externalContactId: contactIdOf(candidate),
  };
  meetingId = makeMeeting(store, owner, {
    meeting: meeting as object,
    contents: { meetingNotes: [note] },
  }).$id;
});

it('pushes notes to the linked record, and says when that is gone', async () => {
  const path = calls.functions.pushDealNotes(teamId, meetingId);
  await ask(owner, 'POST', path);
  // The second request is that of a client whose first answer was lost.
  await ask(owner, 'POST', path);
  const [pushed, ...more] = store.find(pushedNotes, { meetingId });
  expect(more).toEqual([]);
  expect(pushed?.notes[0]).toEqual({ name: 'Pay', text: note.combinedNote });

  store.update(meetings, meetingId, { externalContactId: 'bullhorn-candidate-404' });
  expect(await ask(owner, 'POST', path)).toMatchObject({ status: 404, code: 'contact_not_found' });
  expect(store.get(meetings, meetingId)?.statusNotesPush).toBe('failed');
  store.insert(connections, { teamId, key: 'bullhorn', status: 'disconnected' });
  expect(await ask(owner, 'POST', path)).toMatchObject({ code: 'tracking_system_disconnected' });
});

it('sends no sentence that says why a note is empty, in whatever words a version has stored it', async () => {
  const sentences = [
    '<p>Nothing was found on this in the transcript.</p>',
    '<ul><li><p>Nothing was found on this in the transcript.</p></li></ul>',
    '<p>Noterra found nothing that surely belongs here. What was said stands in the transcript.</p>',
    '<p>What was said on this at 00:27 and 01:10 couldn’t be made out.</p>',
    '<p>What was said stands under “Pay &amp; more”, in the order of the talk.</p>',
    '<p>Noterra can’t write this by itself: it quotes what was said on a subject, as in “Reasons for leaving, in three bullets, without names”. A language model can: “Models” in Noterra’s README tells how to set its address.</p>',
    '<p>Noterra can’t write this by itself: it quotes what was said on a subject, as in “Reasons for leaving, in three bullets”, and can’t heed words such as “without” or “don’t”. A language model can: whoever runs Noterra finds under “Models” in its README how to set one up.</p>',
  ];
  const typed = '<p>Wants 90k.</p>';
  const texts = sentences.flatMap((sentence) => [sentence, sentence + typed]);
  store.update(meetingContents, meetingId, {
    meetingNotes: texts.map((combinedNote, place) => makeNote(`${place}`, { combinedNote })),
  });
  await ask(owner, 'POST', calls.functions.pushDealNotes(teamId, meetingId));
  const received = store.find(pushedNotes, { meetingId })[0]!.notes.map(({ text }) => text);
  expect(received).toEqual(sentences.flatMap(() => ['', typed]));
});

it('sends what a record lacks once the meeting is linked to it or made public', async () => {
  const { linkContact, privacySetupForMeetings } = calls.functions;
  const grace = { teamId, number: '8', system: 'bullhorn', type: 'candidate', name: 'Grace' } as const;
  store.insert(trackingRecords, { ...grace, emails: [], phoneNumbers: [] });
  const link = (contactId: string) =>
    ask(owner, 'POST', linkContact(teamId, meetingId), { contactId, noteLinks: [] });
  const setPrivate = (isPrivate: boolean) =>
    ask(owner, 'POST', privacySetupForMeetings(teamId, meetingId), { private: isPrivate });
  const received = () =>
    store
      .find(pushedNotes, { meetingId })
      .flatMap(({ contactId, notes }) => (notes.length > 0 ? contactId.slice(-1) : []));
  const state = async () => {
    const { data } = await ask(owner, 'GET', calls.meetingDetails(teamId, meetingId));
    return [Boolean(data.meeting.notesPushedAt), data.isPushDue];
  };

  expect(await state()).toEqual([false, true]);
  await link('candidate-8');
  expect(received()).toEqual(['8']);
  expect(await state()).toEqual([true, false]);
  await setPrivate(true);
  expect(await state()).toEqual([false, false]);
  await link('candidate-7');
  expect(received()).toEqual([]);
  expect(await state()).toEqual([false, false]);
  await setPrivate(false);
  expect(received()).toEqual(['7']);
  // Whom the meeting isn't linked to any more loses the notes.
  await link('candidate-8');
  expect(received()).toEqual(['8']);
  const noteCategory = { ...EMPTY_CATEGORY, name: 'Still empty' };
  await ask(owner, 'POST', calls.noteCategories.createNoteCategory(teamId, meetingId), { noteCategory });
  expect(await state()).toEqual([true, false]);

  // A choice among the notes' further links goes after them.
  const choose = (value: string) =>
    ask(owner, 'POST', linkContact(teamId, meetingId), {
      contactId: 'candidate-8',
      noteLinks: [{ id: 'noteAction', value }],
    });
  await choose('Interview');
  expect(store.find(pushedNotes, { meetingId })[0]?.links).toEqual([
    { label: 'Note Action', name: 'Interview' },
  ]);

  // Where members push notes by hand, they are due until somebody does.
  store.insert(integrationFlags, { teamId, integration: 'bullhorn', values: { notesPushMode: 'manual' } });
  store.update(meetingContents, meetingId, {
    meetingNotes: [{ ...note, combinedNote: '<p>Wants 180k.</p>' }],
  });
  const texts = () => JSON.stringify(store.find(pushedNotes, { meetingId }));
  await choose('Screening Call');
  expect(texts()).not.toContain('180k');
  expect(await state()).toEqual([true, true]);
  // What was taken back returns all the same, to whichever record is the right one.
  await setPrivate(true);
  await setPrivate(false);
  expect(texts()).toContain('180k');
  await link('candidate-7');
  expect(received()).toEqual(['7']);
});

it('takes the notes of a private meeting back, as soon as their system can be reached', async () => {
  await ask(owner, 'POST', calls.functions.pushDealNotes(teamId, meetingId));
  const received = () => JSON.stringify(store.find(pushedNotes, { meetingId }));
  const connection = store.insert(connections, { teamId, key: 'bullhorn', status: 'error' });
  await ask(owner, 'POST', calls.functions.privacySetupForMeetings(teamId, meetingId), { private: true });
  expect(received()).toContain('Earns 155k.');
  store.update(connections, connection.$id, { status: 'connected' });
  settleWaitingRecords(store);
  expect(received()).not.toContain('155k');
});

it('sends what was saved while the system was disconnected once it is connected again', async () => {
  const connection = store.insert(connections, { teamId, key: 'bullhorn', status: 'error' });
  expect((await ask(owner, 'POST', calls.functions.pushDealNotes(teamId, meetingId))).status).toBe(409);
  settleWaitingRecords(store);
  expect(store.find(pushedNotes, { meetingId })).toEqual([]);
  await ask(owner, 'DELETE', calls.deleteMeeting(teamId, meetingId));
  store.update(connections, connection.$id, { status: 'connected' });
  settleWaitingRecords(store);
  expect(store.find(pushedNotes, { meetingId })).toEqual([]);
  await ask(owner, 'POST', calls.restoreMeeting(teamId, meetingId));
  expect(store.find(pushedNotes, { meetingId })).toHaveLength(1);
  expect(store.get(meetings, meetingId)?.statusNotesPush).toBe('completed');
});

it('files the notes elsewhere when another type of meeting says so', async () => {
  const change = async (noteDestination?: string) => {
    const type = noteDestination && makeMeetingType(store, owner, { name: noteDestination, noteDestination });
    const path = calls.functions.changeMeetingType(teamId, meetingId);
    await ask(owner, 'POST', path, { meetingTypeId: type ? type.$id : null });
    return store.find(pushedNotes, { meetingId }).map(({ destination }) => destination);
  };
  expect(await change('Client log')).toEqual(['Client log']);
  // Notes that were filed stay there when the type gets another destination.
  const { meetingTypeId } = store.get(meetings, meetingId)!;
  store.update(meetingTypes, meetingTypeId!, { noteDestination: 'Call log' });
  const { data } = await ask(owner, 'GET', calls.meetingDetails(teamId, meetingId));
  expect(data.isPushDue).toBe(false);
  expect(await change('Archive')).toEqual(['Archive']);
  expect(await change()).toEqual(['Archive']);
});

it('sends what people have typed in a meeting with a sample talk, and nothing else', async () => {
  const path = calls.functions.pushDealNotes(teamId, meetingId);
  const sample = { ...note, combinedNote: FROM_SAMPLE + note.combinedNote };
  store.update(meetings, meetingId, { hasSampleTalk: true });
  store.update(meetingContents, meetingId, { meetingNotes: [sample] });
  await ask(owner, 'POST', path);
  expect(store.find(pushedNotes, { meetingId })).toEqual([]);

  store.insert(integrationFlags, { teamId, integration: 'bullhorn', values: { attachTranscript: 'true' } });
  const typed = makeNote('Notice', { combinedNote: '<p>Four weeks.</p>' });
  store.update(meetingContents, meetingId, { meetingNotes: [sample, typed] });
  await ask(owner, 'POST', path);
  const [pushed] = store.find(pushedNotes, { meetingId });
  expect(pushed?.notes.map(({ text }) => text)).toEqual(['', '<p>Four weeks.</p>']);
  expect(pushed?.transcript).toBeUndefined();
});
