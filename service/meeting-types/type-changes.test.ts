import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { makeMeetingType, meetingTypes } from './meeting-types.ts';

const { store, ask, add } = serviceInMemory();
const list = endpoints.v1.teams.meetingTypes;
const one = endpoints.v2.teams.meetingTypes;
const setDefault = endpoints.v1.teams.functions.setDefaultMeetingType;

type Member = ReturnType<typeof add>;

const namesFor = async (member: Member) => {
  const { data } = await ask(member, 'GET', list.getMeetingTypes(member.teamId, true, true));
  return (data.meetingTypes as MeetingType[]).map(({ name }) => name);
};

const DRAFT = { name: 'Screening', scope: 'account', status: 'draft' };

const CONTENTS = {
  script: { pages: ['<p>Hello</p>'] },
  noteTemplate: {
    email: true,
    categories: [
      { name: 'Pay', prompt: '<p>Pay?</p>', detailLevel: -1, manualOnly: false, externalFieldIds: ['f1'] },
    ],
  },
  documentTemplates: [{ name: 'Thank_you 2', value: '<p>[Name]</p>', upload: true, email: false }],
};

test('what is changed is stored as it is sent, and the rest stays', async () => {
  const anna = add('Admin');
  const { teamId } = anna;
  const $id: string = (await ask(anna, 'POST', one.createMeetingType(teamId), DRAFT)).data;
  const change = async (content: object) => {
    const path = one.updateMeetingType(teamId, $id);
    expect(await ask(anna, 'PATCH', path, content)).toMatchObject({ status: 204 });
    return (await ask(anna, 'GET', path)).data.meetingType;
  };
  expect(await change({ ...CONTENTS, activityType: 'Interview', autoLinkContact: false })).toMatchObject({
    ...DRAFT,
    ...CONTENTS,
    activityType: 'Interview',
    autoLinkContact: false,
    createdBy: anna.accountId,
  });
  expect(await change({ activityType: null, documentTemplates: null, script: null })).toMatchObject({
    noteTemplate: CONTENTS.noteTemplate,
    activityType: null,
    documentTemplates: [],
    script: null,
  });
});

test('a name that the team has is refused, whoever has it; a copy finds a free one', async () => {
  const anna = add('Admin');
  const ben = add('Contributor', anna.teamId);
  const create = (name: string) => ask(anna, 'POST', one.createMeetingType(anna.teamId), { ...DRAFT, name });
  makeMeetingType(store, ben, { name: 'Mine', scope: 'account' });
  makeMeetingType(store, ben, { name: 'Gone', disabled: true });
  const { $id } = makeMeetingType(store, anna, { name: 'x'.repeat(255), default: true });
  for (const name of [' mine ', 'GONE']) {
    expect((await create(name)).code).toBe('validateMeetingType_duplicate_name');
  }
  expect((await create('\u200b\u3164')).status).toBe(400);
  const rename = (name: string) => ask(anna, 'PATCH', one.updateMeetingType(anna.teamId, $id), { name });
  expect((await rename('Mine')).code).toBe('validateMeetingType_duplicate_name');
  expect((await rename('Own ')).status).toBe(204);
  expect((await rename('own')).status).toBe(204);

  for (const cloneScope of ['account', 'team', 'team']) {
    expect((await ask(anna, 'POST', one.cloneMeetingType(anna.teamId, $id), { cloneScope })).status).toBe(
      200,
    );
  }
  expect(await namesFor(anna)).toEqual(['Gone', 'own', 'own (Copy)', 'own (Copy 2)', 'own (Copy 3)']);
  expect(store.find(meetingTypes, { teamId: anna.teamId, default: true })).toHaveLength(1);

  const { deleteTeamMember } = endpoints.v1.teams.members;
  await ask(anna, 'DELETE', deleteTeamMember(anna.teamId, ben.accountId));
  expect((await create('Gone')).code).toBe('validateMeetingType_duplicate_name');
  expect((await create('Mine')).status).toBe(200);
});

test('the team has one default, and its own order', async () => {
  const anna = add('Admin');
  const { teamId } = anna;
  const [a, b, c, d] = ['A', 'B', 'C', 'D'].map((name) => makeMeetingType(store, anna, { name }).$id);
  const ownType = makeMeetingType(store, anna, { name: 'Own', scope: 'account' }).$id;
  for (const meetingTypeId of [a, c]) await ask(anna, 'PUT', setDefault(teamId), { meetingTypeId });
  expect(store.find(meetingTypes, { teamId, default: true }).map(({ name }) => name)).toEqual(['C']);
  const draft = makeMeetingType(store, anna, { name: 'Draft', status: 'draft' }).$id;
  const archived = makeMeetingType(store, anna, { name: 'Archived', disabled: true }).$id;
  for (const meetingTypeId of [ownType, draft, archived]) {
    const answer = await ask(anna, 'PUT', setDefault(teamId), { meetingTypeId });
    expect(answer.code).toBe('meeting_type_not_for_all');
  }
  const losses: [string, string, object?][] = [
    ['PATCH', one.updateMeetingType(teamId, c!), { disabled: true }],
    ['PATCH', one.updateMeetingType(teamId, c!), { status: 'draft', name: 'New C' }],
    ['PATCH', one.updateMeetingType(teamId, c!), { scope: 'account' }],
    ['DELETE', one.deleteMeetingType(teamId, c!)],
    ['POST', list.bulkArchiveMeetngTypes(teamId), { meetingTypeIds: [a, c] }],
    ['POST', list.bulkDeleteMeetngTypes(teamId), { meetingTypeIds: [a, c] }],
  ];
  for (const [method, path, body] of losses) {
    expect((await ask(anna, method, path, body)).code, `${method} ${path}`).toBe('meeting_type_is_default');
  }
  expect(store.find(meetingTypes, { teamId, default: true }).map(({ name }) => name)).toEqual(['C']);
  for (const id of [draft, archived]) await ask(anna, 'DELETE', one.deleteMeetingType(teamId, id));
  await ask(anna, 'PUT', setDefault(teamId), {});
  expect(store.find(meetingTypes, { teamId, default: true })).toEqual([]);

  const changed = store.get(meetingTypes, a!)?.$updatedAt;
  const order = { scope: 'team', meetingTypeIds: [d, 'unknown', ownType, a, d] };
  expect((await ask(anna, 'PATCH', list.reorderMeetngTypes(teamId), order)).status).toBe(204);
  expect(await namesFor(anna)).toEqual(['D', 'B', 'C', 'A', 'Own']);
  expect(store.get(meetingTypes, a!)?.$updatedAt).toBe(changed);
  await ask(anna, 'DELETE', one.deleteMeetingType(teamId, b!));
  makeMeetingType(store, anna, { name: 'New' });
  expect(await namesFor(anna)).toEqual(['D', 'C', 'A', 'Own', 'New']);
});

test('meetings of a deleted type become "General" and keep what it gave them', async () => {
  const anna = add('Admin');
  const types = ['One', 'Two'].map((name) => makeMeetingType(store, anna, { name }).$id);
  const held = types.map((meetingTypeId) =>
    makeMeeting(store, anna, {
      meeting: { meetingTypeId },
      contents: { meetingScript: { pages: ['<p>Hello</p>'] } },
    }),
  );
  await ask(anna, 'DELETE', one.deleteMeetingType(anna.teamId, types[0]!));
  const rest = { meetingTypeIds: [types[1], 'unknown'] };
  expect((await ask(anna, 'POST', list.bulkDeleteMeetngTypes(anna.teamId), rest)).status).toBe(204);
  for (const { $id } of held) {
    expect(store.get(meetings, $id)?.meetingTypeId).toBeNull();
    expect(store.get(meetingContents, $id)?.meetingScript?.pages).toHaveLength(1);
  }
  expect(await namesFor(anna)).toEqual([]);
});

test('each call asks for the right to what it changes; of many types none is changed when one is refused', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const ben = add('Contributor', teamId);
  const viewer = add('Viewer', teamId);
  const admin = add('Admin', teamId);
  const teams = makeMeetingType(store, owner, { name: 'Team' }).$id;
  const bens = makeMeetingType(store, ben, { name: 'Ben', scope: 'account' }).$id;
  const shared = makeMeetingType(store, ben, { name: 'Shared' }).$id;
  const foreign = makeMeetingType(store, add('Owner'), { name: 'Foreign' }).$id;
  const update = (id: string) => one.updateMeetingType(teamId, id);
  const both = { meetingTypeIds: [bens, teams] };
  const attempts: [Member, string, string, object | undefined, number][] = [
    [viewer, 'POST', one.createMeetingType(teamId), { ...DRAFT, name: 'V' }, 403],
    [ben, 'POST', one.createMeetingType(teamId), { ...DRAFT, name: 'T', scope: 'team' }, 403],
    [ben, 'PATCH', update(bens), { disabled: false, scope: 'account' }, 204],
    [ben, 'PATCH', update(bens), { scope: 'team' }, 403],
    [ben, 'PATCH', update(teams), { disabled: true }, 403],
    [admin, 'PATCH', update(shared), { scope: 'account' }, 403],
    [admin, 'PATCH', update(shared), { scope: 'team', disabled: false }, 204],
    [ben, 'PATCH', update(shared), { scope: 'account' }, 204],
    [ben, 'POST', one.cloneMeetingType(teamId, teams), { cloneScope: 'team' }, 403],
    [ben, 'POST', one.cloneMeetingType(teamId, teams), { cloneScope: 'account' }, 200],
    [viewer, 'POST', one.cloneMeetingType(teamId, teams), { cloneScope: 'account' }, 403],
    [ben, 'DELETE', one.deleteMeetingType(teamId, teams), undefined, 403],
    [ben, 'POST', list.bulkArchiveMeetngTypes(teamId), both, 403],
    [ben, 'POST', list.bulkDeleteMeetngTypes(teamId), both, 403],
    [ben, 'PATCH', list.reorderMeetngTypes(teamId), { scope: 'team', ...both }, 403],
    [ben, 'PUT', setDefault(teamId), { meetingTypeId: bens }, 403],
    [owner, 'PATCH', update(foreign), { disabled: true }, 404],
    [owner, 'PUT', setDefault(teamId), { meetingTypeId: foreign }, 404],
    [owner, 'PATCH', update(teams), { name: ' ' }, 400],
    [owner, 'PATCH', update(teams), { name: 'x'.repeat(256) }, 400],
    [owner, 'PATCH', update(teams), { script: { pages: ['x'.repeat(8193)] } }, 400],
  ];
  for (const [caller, method, path, body, status] of attempts) {
    expect(await ask(caller, method, path, body), `${caller.name} ${method} ${path}`).toMatchObject({
      status,
    });
  }
  expect(store.get(meetingTypes, bens)).toMatchObject({ disabled: false, scope: 'account' });
  expect((await ask(owner, 'POST', list.bulkArchiveMeetngTypes(teamId), both)).status).toBe(204);
  expect(store.find(meetingTypes, { teamId, disabled: true })).toHaveLength(2);
});

test('the type with the longest fitting name is suggested for a meeting', async () => {
  const anna = add('Admin');
  const suggest = async (name: string) => {
    const path = `${list.getSuggestedMeetingType(anna.teamId)}meetingName=${encodeURIComponent(name)}`;
    return (await ask(anna, 'GET', path)).data.meetingType?.name;
  };
  for (const name of ['Interview', 'Technical Interview', 'Intake']) makeMeetingType(store, anna, { name });
  expect(await suggest('Technical interview with Ada')).toBe('Technical Interview');
  expect(await suggest('Lunch')).toBeUndefined();
});
