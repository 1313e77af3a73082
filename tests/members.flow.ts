import type { Page } from '@playwright/test';
import { mails } from '../service/server/mail.ts';
import { memberships, roles } from '../service/server/records.ts';
import { addMember, makeTeam } from '../service/teams/make-team.ts';
import { ALL_SCOPES } from '../src/core/scope-catalogue.ts';
import { expect, expectAlert, returnTo, test } from './fixtures.ts';

const settings = (teamId: string, tab: string) => `/app/teams/${teamId}/settings/${tab}`;

async function chooseAction(page: Page, row: string, action: string) {
  await page.getByRole('button', { name: `Actions for ${row}`, exact: true }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

async function chooseRole(page: Page, role: string) {
  await page.getByRole('combobox', { name: 'Role' }).click();
  await page.getByRole('option', { name: role, exact: true }).click();
}

test('an administrator invites a colleague, who gets in without a password', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const admin = team.add('Admin', 'Ada Admin');
  const address = `nia-${team.$id.toLowerCase()}@tests.example`;
  addMember(store, makeTeam(store, 'Her First Team'), { name: 'Nia New', email: address, role: 'Viewer' });
  await signIn(page, admin, settings(team.$id, 'team-members'));
  await page.getByRole('button', { name: 'Invite Member' }).click();
  const dialog = page.getByRole('dialog', { name: 'Invite a Team Member' });
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Invite Member' }).click();
  const email = dialog.getByLabel('Email');
  await dialog.getByLabel('Name').fill('Nia New');
  await email.fill(admin.email.toUpperCase());
  await chooseRole(page, 'Contributor');
  await dialog.getByRole('button', { name: 'Invite' }).click();
  await expect(dialog.getByText('This person is already on your team!')).toBeVisible();
  await expect(dialog.getByLabel('Name')).toHaveValue('Nia New');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Keep Editing' }).click();
  await expect(dialog.getByLabel('Name')).toHaveValue('Nia New');
  await email.fill(address);
  await dialog.getByRole('button', { name: 'Invite' }).dblclick();
  await expectAlert(page, 'Team member added successfully');
  await expect(dialog).toBeHidden();
  await expect(page.getByRole('row', { name: /Nia New.*Contributor/ })).toBeVisible();

  const invited = await (await browser.newContext()).newPage();
  const openMail = () => invited.goto(store.find(mails, { to: address }).at(-1)!.link!);
  await openMail();
  await expect(invited.getByLabel('Email Address')).toHaveValue(address);
  await invited.getByRole('button', { name: 'Send me a magic link' }).click();
  await expect(invited.getByText(`We've sent a login link to ${address}.`)).toBeVisible();
  await openMail();
  await invited.getByRole('button', { name: 'I Agree' }).click();
  await invited.getByRole('link', { name: 'Skip Onboarding' }).click();
  await expect(invited.getByRole('combobox', { name: 'Team' })).toHaveText(team.name);
});

test('members get another role, are suspended and removed, and the table follows', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const colleague = team.add('Viewer', 'Vera Viewer');
  const watcher = team.add('Viewer', 'Walt Watcher');
  await signIn(page, team.owner, settings(team.$id, 'team-members'));
  const row = page.getByRole('row', { name: /Vera Viewer/ });
  const counts = page.getByRole('paragraph');
  await expect(counts).toHaveText(['0', 'Admins', '3', 'Team Members']);

  await chooseAction(page, 'Vera Viewer', 'Edit');
  await chooseRole(page, 'Admin');
  await page.getByRole('button', { name: 'Update' }).click();
  await expectAlert(page, 'Team member role updated successfully');
  await expect(row).toContainText('Admin');
  await expect(counts).toHaveText(['1', 'Admin', '3', 'Team Members']);

  await chooseAction(page, 'Vera Viewer', 'Suspend Account');
  await page.getByRole('button', { name: 'Suspend Account' }).click();
  await expect(row).toContainText('Suspended');
  await chooseAction(page, 'Vera Viewer', 'Resume Access');
  await page.getByRole('button', { name: 'Resume Access' }).click();
  await expect(row).not.toContainText('Suspended');

  // Nobody gives others rights that they don't have, not even those whom they have already.
  const scopes = [...ALL_SCOPES].filter((scope) => scope.startsWith('members'));
  const clerk = {
    teamId: team.$id,
    name: 'Clerk',
    description: '',
    type: 'custom',
    status: 'published',
  } as const;
  const walt = store.first(memberships, { teamId: team.$id, accountId: watcher.accountId })!;
  store.update(memberships, walt.$id, { roleId: store.insert(roles, { ...clerk, scopes }).$id });
  const other = await (await browser.newContext()).newPage();
  await signIn(other, watcher, settings(team.$id, 'team-members'));
  await other.getByRole('button', { name: 'Actions for Vera Viewer' }).click();
  await expect(other.getByRole('menuitem', { name: 'Edit' })).toBeDisabled();
  await expect(other.getByRole('menuitem', { name: 'Suspend Account' })).toBeEnabled();

  // Somebody who joined meanwhile is there once the owner comes back to this window.
  team.add('Viewer', 'Nell Newcomer');
  await returnTo(page);
  await expect(counts).toHaveText(['1', 'Admin', '4', 'Team Members']);

  // Two removals at once: both go out, and both tell what came of them.
  await page.route(`**/members/${colleague.accountId}`, (route) => route.abort());
  await chooseAction(page, 'Vera Viewer', 'Remove Member');
  await page.getByRole('button', { name: 'Remove' }).click();
  await chooseAction(page, 'Walt Watcher', 'Remove Member');
  await page.getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByRole('row', { name: /Walt Watcher/ })).toBeHidden();
  await expect(counts).toHaveText(['1', 'Admin', '3', 'Team Members']);
  await expect(row).toBeVisible();

  // A filter stays under the pointer while it is pressed, though the search beside it shrinks.
  await page.getByRole('searchbox', { name: 'search-team-members' }).click();
  await page.getByRole('button', { name: 'filter-roles' }).click({ delay: 500 });
  await expect(page.getByRole('menuitemcheckbox', { name: 'Admin' })).toBeVisible();
});

test('an owner makes a role, gives it to members and sends again only what failed', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const [anna, ben] = [team.add('Viewer', 'Anna Able'), team.add('Viewer', 'Ben Baker')];
  const roleOf = (accountId: string) => {
    const membership = store.first(memberships, { teamId: team.$id, accountId })!;
    return store.get(roles, membership.roleId)!.name;
  };
  await signIn(page, team.owner, settings(team.$id, 'roles'));
  await page.getByRole('link', { name: 'Create a Role' }).click();
  await page.getByRole('textbox', { name: 'Role Name' }).fill('Sourcer');
  const right = (name: string) => page.getByRole('switch', { name });
  await right('Delete Team Meetings').click();
  await expect(right('View Team Meetings')).toBeChecked();
  await expect(right('View Team Meetings')).toBeDisabled();
  await expect(right('Delete their own Meeting')).not.toBeChecked();
  await page.getByRole('button', { name: 'Next' }).click();

  const search = page.getByRole('searchbox', { name: 'search-team-members' });
  await search.fill('a');
  await page.getByRole('menuitemcheckbox', { name: /Anna Able/ }).click();
  await page.getByRole('menuitemcheckbox', { name: /Ben Baker/ }).click();
  await page.keyboard.press('Escape');
  const address = `nils-${team.$id.toLowerCase()}@tests.example`;
  await page.getByRole('textbox', { name: 'Name' }).fill('Nils New');
  await page.getByRole('textbox', { name: 'Email address' }).fill(address);
  await page.getByRole('tab', { name: 'Billing' }).click();
  await expectAlert(page, 'What you typed would be lost.');
  await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Nils New');
  const sent: string[] = [];
  page.on('request', (request) => {
    if (!['GET', 'OPTIONS'].includes(request.method())) sent.push(request.url().split('/').at(-1)!);
  });
  await page.route(`**/members/${ben.accountId}/assign-role`, (route) => route.abort(), { times: 1 });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText(/^Ben Baker: /)).toBeVisible();
  expect(roleOf(anna.accountId)).toBe('Sourcer');
  expect(roleOf(ben.accountId)).toBe('Viewer');
  expect(store.find(mails, { to: address })).toHaveLength(1);
  sent.length = 0;
  await page.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'Role saved successfully');
  expect(sent).toEqual(['assign-role']);
  expect(roleOf(ben.accountId)).toBe('Sourcer');

  await chooseAction(page, 'Sourcer', 'Duplicate');
  await expect(page.getByRole('row', { name: /Sourcer \(Copy\)/ })).toBeVisible();
  await chooseAction(page, 'Sourcer', 'Delete Role');
  await expect(page.getByText('All 3 members currently in this role')).toBeVisible();
  await page.getByRole('button', { name: 'Delete Role' }).click();
  await expect(page.getByRole('row', { name: /^Sourcer Custom/ })).toBeHidden();
  await page.getByRole('tab', { name: 'Team Members' }).click();
  await expect(page.getByRole('row', { name: /Anna Able.*Viewer/ })).toBeVisible();
});

test('a new right counts in open windows, and a role that is deleted while it is edited can be saved anew', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const colleague = team.add('Viewer');
  const { $id } = store.insert(roles, {
    teamId: team.$id,
    name: 'Sourcer',
    description: '',
    scopes: ['meetings.view'],
    type: 'custom',
    status: 'published',
  });
  const membership = store.first(memberships, { teamId: team.$id, accountId: colleague.accountId })!;
  store.update(memberships, membership.$id, { roleId: $id });
  const window = await (await browser.newContext()).newPage();
  await signIn(window, colleague, settings(team.$id, 'notifications'));
  await expect(window.getByRole('tab')).toHaveText(['Meeting Types', 'Notifications']);

  await signIn(page, team.owner, settings(team.$id, `roles/${$id}`));
  await page.getByRole('button', { name: /^Integrations/ }).click();
  await page.getByRole('switch', { name: 'View Team Integrations' }).click();
  await page.getByRole('button', { name: /^Team Settings/ }).click();
  await page.getByRole('switch', { name: 'View Team Settings' }).click();
  await page.getByRole('button', { name: 'Next' }).click();
  await expectAlert(page, 'Role updated successfully');
  // The colleague comes back to the window.
  await returnTo(window);
  await window.getByRole('tab', { name: 'Integrations' }).click();
  await expect(window.getByText('You have no integrations connected.')).toBeVisible();
  await window.getByRole('tab', { name: 'Team Defaults' }).click();
  await expect(window.getByRole('heading', { name: 'Team Defaults' })).toBeVisible();

  await page.goBack();
  const name = page.getByRole('textbox', { name: 'Role Name' });
  await name.fill('Senior Sourcer');
  store.remove(roles, $id);
  await page.getByRole('button', { name: 'Next' }).click();
  await expectAlert(page, 'This role was deleted meanwhile. What you typed is still here.');
  await expect(name).toHaveValue('Senior Sourcer');
  await page.getByRole('button', { name: 'Next' }).click();
  await expectAlert(page, 'Draft role created');
  expect(store.first(roles, { teamId: team.$id, name: 'Senior Sourcer' })?.scopes).toEqual([
    'meetings.view',
    'integrations.view_team',
    'settings:team.view',
  ]);
});

test('lists that could not be read are not shown as empty', async ({ page, team, signIn }) => {
  await signIn(page, team.owner);
  const offline = '**/v1/teams/*/{roles,members?*}';
  await page.route(offline, (route) => route.abort());
  for (const [tab, message] of [
    ['team-members', "The team members couldn't be loaded."],
    ['roles/some-role', "The role couldn't be loaded."],
  ] as const) {
    await page.goto(settings(team.$id, tab));
    await expect(page.getByText(message)).toBeVisible();
  }
  await page.unroute(offline);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("This role doesn't exist any more.")).toBeVisible();
});
