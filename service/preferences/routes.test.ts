import { expect, it, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { notificationTypeMap } from '../../src/preferences/notification-types.ts';
import {
  definitionOf,
  optionValue,
  PREFERENCE_NAMES,
  PREFERENCES,
  type PreferenceName,
  teamKeyOf,
} from '../../src/preferences/preference-table.ts';
import type { TeamAppSetting } from '../../src/preferences/team-defaults.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import type { Member } from '../teams/make-team.ts';

const { ask, add } = serviceInMemory();
const { members, setPrivacy } = endpoints.v1.teams;
const paths = { ...members.preferences, setPrivacy };
const readPaths = endpoints.v2.teams.members.preferences;
const { getAppSettings, setTeamAppSettings } = endpoints.v2.teams.preferences;

async function read(member: Member, name: PreferenceName) {
  const path = readPaths[PREFERENCES[name].read](member.teamId, member.accountId);
  const { data } = await ask(member, 'GET', path);
  return PREFERENCES[name].isNested ? data[name] : data;
}

async function choose(member: Member, name: PreferenceName, value: unknown, of = member) {
  const { write, field = name } = PREFERENCES[name];
  const method = write === 'botPreferences' ? 'PATCH' : 'PUT';
  return (await ask(member, method, paths[write](of.teamId, of.accountId), { [field]: value })).status;
}

const setDefault = async (member: Member, name: PreferenceName, scope: string, teamValue: unknown) =>
  (await ask(member, 'PATCH', setTeamAppSettings(member.teamId, teamKeyOf(name)), { scope, teamValue }))
    .status;

/** Two different values of the preference. */
function valuesOf(name: PreferenceName): [unknown, unknown] {
  const preference = definitionOf(name);
  const [first, second] = (preference.options ?? []).map(({ id }) => optionValue(preference, id));
  if (!preference.options) return [true, false];
  return preference.control === 'several' ? [[second, first], [first]] : [first, second];
}

test.each(PREFERENCE_NAMES)('%s: members choose until the team fixes it for everybody', async (name) => {
  const owner = add('Owner');
  const member = add('Contributor', owner.teamId);
  const [own, teams] = valuesOf(name);
  const fresh = (await ask(owner, 'GET', getAppSettings(owner.teamId))).data as TeamAppSetting[];
  const start = fresh.find(({ key }) => key === teamKeyOf(name));
  expect(start).toMatchObject({ scope: 'member-overridable' });
  expect(await read(member, name)).toEqual({ scope: 'member-overridable', value: start?.teamValue });
  // Fixing the current value sends it back unchanged.
  expect(await setDefault(owner, name, 'member-overridable', start?.teamValue)).toBe(204);

  expect(await choose(member, name, own)).toBe(204);
  expect(await setDefault(owner, name, 'member-overridable', teams)).toBe(204);
  expect((await read(member, name)).value).toEqual(own);
  expect((await read(owner, name)).value).toEqual(teams);

  for (const wrong of ['nothing', 17, { a: 1 }, ['nothing'], [null]]) {
    expect(await choose(member, name, wrong)).toBe(400);
    expect(await setDefault(owner, name, 'team-locked', wrong)).toBe(400);
  }
  expect(await setDefault(owner, name, 'team-locked', teams)).toBe(204);
  expect(await read(member, name)).toEqual({ scope: 'team-locked', value: teams });
  expect(await choose(member, name, own)).toBe(403);
  expect(await setDefault(owner, name, 'member-overridable', teams)).toBe(204);
  expect(await read(member, name)).toEqual({ scope: 'member-overridable', value: teams });
});

it('keeps the consent to the terms when the team takes choices back', async () => {
  const owner = add('Owner');
  const consent = paths.getPolicyConsent(owner.teamId, owner.accountId);
  const { data } = await ask(owner, 'GET', consent);
  expect(data.version).toBeTruthy();
  await choose(owner, 'privacy', true);
  await setDefault(owner, 'privacy', 'team-locked', false);
  expect((await ask(owner, 'GET', consent)).data).toEqual(data);
});

it("leaves each member's choices to the member, and the team's to whom the role lets", async () => {
  const owner = add('Owner');
  const viewer = add('Viewer', owner.teamId);
  expect(await choose(owner, 'privacy', true, viewer)).toBe(403);
  expect(await setDefault(viewer, 'privacy', 'team-locked', true)).toBe(403);
});

it('keeps who gets which mails, whatever the role, and refuses lists of another shape', async () => {
  const viewer = add('Viewer');
  const path = paths.updateTeamMemberNotificationsPreferences(viewer.teamId, viewer.accountId);
  const choices = notificationTypeMap.map((type, index) => ({ type, email: index % 2 === 0 }));
  expect((await ask(viewer, 'GET', path)).data).toHaveLength(8);
  expect((await ask(viewer, 'PATCH', path, choices)).status).toBe(204);
  for (const wrong of [
    {},
    [{ type: 'Other', email: true }],
    [{ type: 'VoipMissedCall', email: 'yes' }],
    ['a'],
  ]) {
    expect((await ask(viewer, 'PATCH', path, wrong)).status).toBe(400);
  }
  expect((await ask(viewer, 'GET', path)).data).toEqual(choices);
});
