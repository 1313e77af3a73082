import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { mails } from '../server/mail.ts';
import type { Member } from '../teams/make-team.ts';
import { firstNotesMail } from './notes.ts';

const { store, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

let teamId: string;
let owner: Member;
let meetingId: string;

const note = makeNote('Pay', { $id: 'pay', combinedNote: '<p>Earns 155k. Wants 170k.</p>' });

beforeEach(() => {
  owner = add('Contributor');
  teamId = owner.teamId;
  meetingId = makeMeeting(store, owner, {
    meeting: { description: 'Screening', status: 'completed' },
    contents: { meetingNotes: [note, { ...note, $id: 'own', name: 'Own', manualOnly: true }] },
  }).$id;
});

const notes = () => store.get(meetingContents, meetingId)?.meetingNotes;

it('gives the notes another style, and leaves those written by hand', async () => {
  const path = calls.functions.changeNoteDetailLevel(teamId, meetingId);
  expect(await ask(owner, 'POST', path, { detailLevel: 0.5 })).toMatchObject({ status: 204 });
  expect(notes()?.map(({ combinedNote }) => combinedNote)).toEqual([
    '<ul><li><p>Earns 155k.</p></li><li><p>Wants 170k.</p></li></ul>',
    note.combinedNote,
  ]);
});

it('changes only the text of a note that was sent', async () => {
  const note = makeNote('General', { $id: 'n1', manualNote: 'a', combinedNote: 'b' });
  const { $id } = makeMeeting(store, owner, { contents: { meetingNotes: [note] } });
  await ask(owner, 'POST', calls.notes.updateNote(teamId, $id, 'n1'), { manualNote: '' });
  expect(store.get(meetingContents, $id)?.meetingNotes).toEqual([{ ...note, manualNote: '' }]);
  const missing = calls.notes.updateNote(teamId, $id, 'n2');
  expect((await ask(owner, 'POST', missing, { manualNote: '' })).status).toBe(404);
  // The application that sent this keeps the text, which it would take for saved otherwise.
  const unknown = { typedNote: 'c', basis: ['a'] };
  expect((await ask(owner, 'POST', calls.notes.updateNote(teamId, $id, 'n1'), unknown)).status).toBe(400);
});

it('has a note that is still to be written made of all typed words, also of those that arrive after the end', async () => {
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'transcrpt' },
    contents: { meetingNotes: [makeNote('General', { $id: 'n1' })] },
  });
  const path = calls.notes.updateNote(teamId, $id, 'n1');
  const type = async () => {
    await ask(owner, 'POST', path, { manualNote: '<p>a</p>' });
    return store.get(meetingContents, $id)?.meetingNotes?.[0];
  };
  expect(await type()).toMatchObject({ manualNote: '<p>a</p>', combinedNote: null });
  // When nothing is going to write the note any more, typed words go straight into it.
  store.update(meetings, $id, { status: 'completed' });
  store.update(meetingContents, $id, { meetingNotes: [makeNote('General', { $id: 'n1' })] });
  expect((await type())?.combinedNote).toContain('a');
});

it('adds typed words that arrive after the notes were written', async () => {
  const note = makeNote('General', { manualNote: '<p>a</p>' });
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'completed' },
    contents: {
      meetingNotes: [
        { ...note, $id: 'untouched', combinedNote: '<p>a</p>' },
        { ...note, $id: 'extended', combinedNote: '<p>a</p><p>Z</p>' },
        { ...note, $id: 'edited', combinedNote: '<p>A.</p>' },
      ],
    },
  });
  for (const manualNote of ['<p>a b</p>', '<p>a b</p>', '<p>a b c</p>']) {
    for (const noteId of ['untouched', 'extended', 'edited']) {
      await ask(owner, 'POST', calls.notes.updateNote(teamId, $id, noteId), { manualNote });
    }
  }
  const notes = store.get(meetingContents, $id)?.meetingNotes;
  expect(notes?.map(({ combinedNote }) => combinedNote)).toEqual([
    '<p>a b c</p>',
    '<p>a b c</p><p>Z</p>',
    '<p>A.</p><p>a b c</p>',
  ]);
});

it.each([{ name: 'a'.repeat(300) }, { name: ' ' }, { prompt: 'a'.repeat(6001) }, { detailLevel: 2 }])(
  'takes no category that a meeting type could not have: %j',
  async (fault) => {
    const noteCategory = { ...EMPTY_CATEGORY, name: 'References', ...fault };
    const { createNoteCategory, updateNoteCategory } = calls.noteCategories;
    const add = await ask(owner, 'POST', createNoteCategory(teamId, meetingId), { noteCategory });
    const change = await ask(owner, 'PATCH', updateNoteCategory(teamId, meetingId, 'pay'), { noteCategory });
    expect([add.status, change.status]).toEqual([400, 400]);
    expect(notes()?.map(({ name }) => name)).toEqual(['Pay', 'Own']);
  },
);

it('lets a meeting’s texts grow only as far as anybody writes, and become shorter at any time', async () => {
  const long = 'a'.repeat(990_000);
  const texts = ['pay', 'own', 'more'].map((id) => makeNote(id, { combinedNote: long }));
  const { $id } = makeMeeting(store, owner, { contents: { meetingNotes: [...texts, makeNote('last')] } });
  const save = async (noteId: string, combinedNote: string) =>
    (await ask(owner, 'POST', calls.notes.updateNote(teamId, $id, noteId), { combinedNote })).status;
  expect(await save('last', long)).toBe(413);
  expect(await save('pay', 'b')).toBe(200);
  expect(await save('last', long)).toBe(200);
});

it('mails the notes to whoever asks, unless there are none or the meeting is private', async () => {
  const path = calls.notes.emailNote(teamId, meetingId);
  await ask(owner, 'POST', path);
  expect(store.first(mails, { to: owner.email.toLowerCase() })).toMatchObject({
    subject: 'Notes: Screening',
    text: 'Pay\nEarns 155k. Wants 170k.\n\nOwn\nEarns 155k. Wants 170k.',
  });
  const { $id: unwritten } = makeMeeting(store, owner, { contents: { meetingNotes: [makeNote('Pay')] } });
  expect(await ask(owner, 'POST', calls.notes.emailNote(teamId, unwritten))).toMatchObject({ status: 409 });
  store.update(meetings, meetingId, { private: true });
  expect(await ask(owner, 'POST', path)).toMatchObject({ status: 403 });
});

it('mails the notes after a meeting unless its type wants none, or it is private', async () => {
  const noteTemplate = { categories: [], email: true };
  const types = [{ noteTemplate }, { noteTemplate: { ...noteTemplate, email: false } }, {}].map(
    (type, index) => makeMeetingType(store, owner, { ...type, name: `Type ${index}` }).$id,
  );
  const isMailed = async (meeting: Meeting) => (await firstNotesMail(store, meeting)) !== undefined;
  const meeting = store.get(meetings, meetingId)!;
  const mailed = await Promise.all(
    [...types, null].map((meetingTypeId) => isMailed({ ...meeting, meetingTypeId })),
  );
  expect(mailed).toEqual([true, false, false, true]);
  const withoutNotes = makeMeeting(store, owner, { meeting: { meetingTypeId: types[0] } });
  expect(await isMailed({ ...meeting, private: true })).toBe(false);
  expect(await isMailed(withoutNotes)).toBe(false);
});

it('lets members who may only look change nothing', async () => {
  const viewer = add('Viewer', teamId);
  const category = calls.noteCategories.updateNoteCategory(teamId, meetingId, 'pay');
  for (const [method, path] of [
    ['POST', calls.functions.pushDealNotes(teamId, meetingId)],
    ['POST', calls.notes.emailNote(teamId, meetingId)],
    ['DELETE', category],
  ] as const) {
    expect(await ask(viewer, method, path)).toMatchObject({ status: 403 });
  }
  expect(notes()).toHaveLength(2);
});
