/*
 * Opens a team's settings in a browser, once as the owner and once as a member whose role has lost
 * its scopes. The first test compares the whole row of tabs, then moves by click, reload, address
 * and the Back button. The second changes the role in the store before signing in, so that the
 * page reads the reduced rights from its first load.
 */
import { roles } from '../service/server/records.ts';
import { expect, test } from './fixtures.ts';

/**
 * The order counts: given a list, toHaveText compares the tabs one by one and fails on one too
 * many or too few.
 */
const EVERY_TAB = [
  'General',
  'Team Members',
  'Roles',
  'Integrations',
  'Meeting Types',
  'Document Branding',
  'Notifications',
  'Assign Phone Numbers',
  'VoIP Calling Packages',
  'Billing',
  'Webhooks',
];

test('an owner moves between the settings by tab, by address and back', async ({ page, team, signIn }) => {
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings`);
  const tabs = page.getByRole('tablist', { name: 'team-settings-tabs' }).getByRole('tab');
  await expect(tabs).toHaveText(EVERY_TAB);

  await page.getByRole('tab', { name: 'Webhooks' }).click();
  await expect(page).toHaveURL(/\/settings\/webhooks$/);
  await page.reload();
  await expect(page.getByRole('tab', { name: 'Webhooks' })).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByRole('tabpanel', { name: 'Webhooks' })).toBeVisible();

  await page.goto(`/app/teams/${team.$id}/settings/general/custom-dictionary`);
  // toSpliced returns a copy with the extra tab second, after General, and leaves EVERY_TAB as it
  // was.
  await expect(tabs).toHaveText(EVERY_TAB.toSpliced(1, 0, 'Vocabulary & Custom Spellings'));
  await page.goBack();
  await expect(page.getByRole('tabpanel', { name: 'Webhooks' })).toBeVisible();
});

test('a member sees the tabs that the role opens, and lands on the first with content', async ({
  page,
  store,
  team,
  signIn,
}) => {
  store.update(roles, store.first(roles, { teamId: team.$id, name: 'Viewer' })!.$id, { scopes: [] });
  await page.setViewportSize({ width: 400, height: 800 });
  await signIn(page, team.add('Viewer'), `/app/teams/${team.$id}/settings`);
  await expect(page.getByRole('tabpanel', { name: 'Notifications' })).toBeVisible();

  await page.getByRole('button', { name: 'open tabs' }).click();
  await expect(page.getByRole('tab')).toHaveText(['Meeting Types', 'Notifications']);
  await page.getByRole('tab', { name: 'Meeting Types' }).click();
  // At this width the tabs stand behind a button, and picking one closes them again.
  await expect(page.getByRole('tab')).toHaveCount(0);
  await expect(page.getByRole('tabpanel', { name: 'Meeting Types' })).toBeVisible();

  await page.goto(`/app/teams/${team.$id}/settings/billing`);
  await expect(page.getByRole('heading', { name: 'Access Restricted' })).toBeVisible();
});
