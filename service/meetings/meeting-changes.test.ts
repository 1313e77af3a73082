/*
 * Sends requests to the in-memory service and checks what a change of type, auto-join or privacy
 * does to a meeting. Meetings and types are mostly put straight into the store, the change goes
 * through its endpoint, and the result is read back through the details endpoint. The service is
 * set up once for all tests, while Anna and her teamId are set anew before each one.
 */
import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingDetails } from '../../src/meetings/meeting-details.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { changeNotes } from '../notes/notes.ts';
import { memberships, roles } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { NOTHING_FOUND } from '../writing/reading/empty-notes.ts';
import { makeMeeting } from './meetings.ts';
import { rememberOwnTexts } from './own-texts.ts';

const { store, ask, add } = serviceInMemory();
const { functions, meetingDetails, noteCategories } = endpoints.v1.teams.meetings;

let anna: Member;
let teamId: string;

beforeEach(() => {
  anna = add('Admin');
  teamId = anna.teamId;
});

/**
 * Reads as Anna, whoever made the change, and doesn't look at the status, so a refused read shows
 * up only as missing data in the expectations.
 */
const details = async (meetingId: string): Promise<MeetingDetails> =>
  (await ask(anna, 'GET', meetingDetails(teamId, meetingId))).data;

it('shows changed settings in the details', async () => {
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
  const { $id } = makeMeeting(store, anna, {
    contents: {
      meetingNotes: [makeNote('General', { $id: 'n1', manualNote: '<p>Typed</p>', detailLevel: -1 })],
    },
  });
  // The three requests touch different settings, so one read afterwards can check them all.
  await ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId: type.$id });
  await ask(anna, 'POST', functions.setMeetingAutojoin(teamId, $id), { autoJoinEnabled: true });
  await ask(anna, 'POST', functions.privacySetupForMeetings(teamId, $id), { private: true });

  const changed = await details($id);
  // The object may have further fields, but the tags have to be exactly this list.
  expect(changed.meeting).toMatchObject({ meetingTypeId: type.$id, tags: ['autoJoin'], private: true });
  expect(changed.meetingScript).toEqual({ pages: ['<p>Hello</p>'] });
  // Text that was typed under the earlier type stays.
  expect(changed.meetingNotes?.map(({ name, manualNote }) => [name, manualNote])).toEqual([
    ['Skills', null],
    ['Salary', null],
    ['General', '<p>Typed</p>'],
  ]);
  // Categories keep their ids, by which an open page knows them.
  await ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId: type.$id });
  // Whole notes are compared, ids included, so giving the same type twice must change nothing.
  expect((await details($id)).meetingNotes).toEqual(changed.meetingNotes);
  // With null the meeting has no type of the team's own. Skills and Salary hold no text and go,
  // while General stays and is listed once.
  await ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId: null });
  expect((await details($id)).meetingNotes?.map(({ name }) => name)).toEqual(['General']);
});

it('keeps what members decided on its notes when the type changes', async () => {
  const category = (name: string, prompt: string) => ({
    ...{ name, prompt, detailLevel: 0.5, manualOnly: false, externalFieldIds: [] },
  });
  // Each prompt names its category and its type, such as "Pay of Intake?", so a prompt found later
  // tells which type it came from.
  const makeType = (name: string, names: string[]) =>
    makeMeetingType(store, anna, {
      name,
      noteTemplate: { email: false, categories: names.map((each) => category(each, `${each} of ${name}?`)) },
    }).$id;
  // Both types have Pay, Notice and Skills. Motivation and Hobbies are only in Screening; Visa,
  // Team and Budget only in Intake.
  const screening = makeType('Screening', ['Pay', 'Notice', 'Skills', 'Motivation', 'Hobbies']);
  const intake = makeType('Intake', ['Pay', 'Notice', 'Skills', 'Visa', 'Team', 'Budget']);
  const create = endpoints.v1.teams.createMeeting(teamId);
  const { $id } = (await ask(anna, 'POST', create, { description: 'Talk', meetingTypeId: screening })).data
    .meeting;
  const read = async () => (await details($id)).meetingNotes ?? [];
  // The id is looked up by name at each call, since the endpoints know a category by its id only.
  const idOf = async (name: string) => (await read()).find((note) => note.name === name)!.$id;
  const change = async (name: string, noteCategory: object) =>
    ask(anna, 'PATCH', noteCategories.updateNoteCategory(teamId, $id, await idOf(name)), { noteCategory });

  // Intake has a Visa too, but with another prompt. The member's own prompt has to win.
  await ask(anna, 'POST', noteCategories.createNoteCategory(teamId, $id), {
    noteCategory: category('Visa', 'Until when?'),
  });
  // Both types have Notice, so it would come back with either if the deletion weren't remembered.
  await ask(anna, 'DELETE', noteCategories.deleteNoteCategory(teamId, $id, await idOf('Notice')));
  // Only manualOnly differs from the type here. That choice has to outlast the change, while the
  // prompt goes on following the type.
  await change('Skills', { ...category('Skills', 'Skills of Screening?'), manualOnly: true });
  // A new name with the old prompt. Drive then stands in for Motivation, which must not come back
  // beside it.
  await change('Motivation', category('Drive', 'Motivation of Screening?'));
  // The types ask for 0.5, so a 1 on categories that arrive later shows that the level was kept
  // for the meeting as a whole.
  await ask(anna, 'POST', functions.changeNoteDetailLevel(teamId, $id), { detailLevel: 1 });
  // Says nothing, so that it goes with its type.
  changeNotes(store, $id, (notes) =>
    notes.map((note) => ({ ...note, combinedNote: note.name === 'Hobbies' ? NOTHING_FOUND : null })),
  );

  const giveType = (meetingTypeId: string) =>
    ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId });
  await giveType(intake);
  const shown = async () =>
    (await read()).map(({ name, prompt, manualOnly, detailLevel }) => [
      name,
      prompt,
      manualOnly,
      detailLevel,
    ]);
  const decided = [
    ['Visa', 'Until when?', false, 1],
    ['Drive', 'Motivation of Screening?', false, 1],
  ];
  // Visa takes the place that Intake gives it but keeps the member's prompt. Drive, unknown to
  // Intake, comes last, and Notice stays away.
  expect(await shown()).toEqual([
    ['Pay', 'Pay of Intake?', false, 1],
    ['Skills', 'Skills of Intake?', true, 1],
    decided[0],
    ['Team', 'Team of Intake?', false, 1],
    ['Budget', 'Budget of Intake?', false, 1],
    decided[1],
  ]);
  // On the way back Team and Budget go and Hobbies returns. Visa is no category of Screening, so
  // it now stands behind the type's own, before Drive.
  await giveType(screening);
  expect(await shown()).toEqual([
    ['Pay', 'Pay of Screening?', false, 1],
    ['Skills', 'Skills of Screening?', true, 1],
    ['Hobbies', 'Hobbies of Screening?', false, 1],
    ...decided,
  ]);
});

it('drops what it wrote itself under another type, but nothing that was typed or changed', async () => {
  const meetingNotes = ['Written', 'Typed', 'Changed'].map((name) =>
    makeNote(name, {
      $id: name,
      manualNote: name === 'Typed' ? '<p>Mine</p>' : null,
      combinedNote: '<p>A</p>',
    }),
  );
  // The given categories equal the notes, so no category counts as altered and only the texts
  // decide what stays.
  const { $id } = makeMeeting(store, anna, { contents: { meetingNotes, givenCategories: meetingNotes } });
  // Each key is made of "note" and the note's id, which equals its name here. Changed isn't
  // remembered, so its text counts as altered by somebody although it is the same "A".
  rememberOwnTexts(
    store,
    $id,
    ['Written', 'Typed'].map((name) => [`note ${name}`, '<p>A</p>']),
  );
  const { $id: meetingTypeId } = makeMeetingType(store, anna, { name: 'Afterwards' });
  await ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId });
  // Written goes with its text. Typed loses the remembered text and shows what was typed instead,
  // and Changed keeps its own.
  expect((await details($id)).meetingNotes?.map(({ name, combinedNote }) => [name, combinedNote])).toEqual([
    ['General', null],
    ['Typed', '<p>Mine</p>'],
    ['Changed', '<p>A</p>'],
  ]);
});

it('lets nobody change settings without the right, nor privacy but the owner', async () => {
  const ofAnother = makeMeeting(store, add('Contributor', teamId));
  const privacy = functions.privacySetupForMeetings(teamId, ofAnother.$id);
  // Anna is an Admin of the team, and even so may not change the privacy of a colleague's meeting.
  expect((await ask(anna, 'POST', privacy, { private: true })).code).toBe('forbidden');
  const viewer = add('Viewer', teamId);
  const own = makeMeeting(store, viewer);
  // The viewer owns this meeting and is refused all the same. The body lacks the required
  // meetingTypeId, so the 403 also shows that rights are checked before the body.
  expect((await ask(viewer, 'POST', functions.changeMeetingType(teamId, own.$id), {})).status).toBe(403);
});

it('gives a meeting nothing of a colleague’s own type that the member may not see', async () => {
  const ben = add('Contributor', teamId);
  const { $id: roleId } = store.insert(roles, {
    ...{ teamId, name: 'Guest', description: '', type: 'custom', status: 'published' },
    scopes: ['meetings.edit'],
  });
  // Ben's membership gets the custom role in place of Contributor, which leaves him with
  // meetings.edit as his only scope.
  store.update(memberships, store.first(memberships, { teamId, accountId: ben.accountId })!.$id, { roleId });
  const { $id } = makeMeeting(store, ben);
  const statuses = ['account', 'team'].map(async (scope) => {
    const type = makeMeetingType(store, anna, { name: scope, scope: scope as 'account' | 'team' });
    const path = functions.changeMeetingType(teamId, $id);
    return (await ask(ben, 'POST', path, { meetingTypeId: type.$id })).status;
  });
  // Promise.all keeps the order of the scopes, whichever request ends first. Anna's own type
  // answers 404, as if it didn't exist, and the team's type is accepted.
  expect(await Promise.all(statuses)).toEqual([404, 204]);
});
