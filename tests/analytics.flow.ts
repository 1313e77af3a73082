import { readFile } from 'node:fs/promises';
import { strFromU8, unzipSync } from 'fflate';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { roles } from '../service/server/records.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import { expect, test } from './fixtures.ts';

const HELD: Partial<Meeting> = { status: 'completed', duration: 600 };

test('A team lead sees, narrows, ranks and takes along how much the team talks', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const ada = team.add('Contributor', 'Ada =King');
  for (const tags of [['local'], ['outbound_phone', 'phone']]) {
    makeMeeting(store, team.owner, { meeting: { ...HELD, tags } });
  }
  for (let count = 0; count < 3; count++) {
    makeMeeting(store, ada, { meeting: { ...HELD, tags: ['inbound_phone', 'phone'], private: true } });
  }
  const address = `/app/teams/${team.$id}/analytics`;
  await signIn(page, team.owner, address);

  const calls = page.getByRole('region', { name: 'Total Calls' });
  const table = page.getByRole('table', { name: 'Leaderboard' });
  const rows = table.getByRole('row');
  await expect(calls).toContainText('Total Calls5');
  await expect(page.getByRole('region', { name: 'Total Minutes' })).toContainText('Total Minutes50');
  await expect(rows).toHaveText([/^Member Name/, /^Ada =King10 min3330/, /^Olga Owner10 min2220/]);

  // Screen readers leave the arrow keys to the page only within an application.
  await calls.getByRole('combobox', { name: 'Source' }).focus();
  for (const key of ['Tab', 'ArrowRight', 'End']) await page.keyboard.press(key);
  const day = calls.getByRole('application').getByRole('img', { name: /^Date: .+; Total; 5 calls$/ });
  await expect(day).toBeFocused();

  const legend = calls.getByRole('list', { name: 'Legend' });
  const choose = async (name: string) => {
    await calls.getByRole('combobox', { name: 'Source' }).click();
    await page.getByRole('option', { name, exact: true }).click();
  };
  await legend.getByRole('button', { name: 'Bot' }).click();
  await expect(legend).not.toContainText('Bot');
  await choose('Total');
  await expect(legend).toContainText('Bot');
  await choose('Phone Inbound');
  await expect(calls).toContainText('Total Calls3');
  await expect(legend).toHaveText('Phone Inbound');

  await page.getByRole('button', { name: 'Add Columns' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Phone Outbound' }).click();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('button', { name: /^Source: none/ }).click();
  await page.getByRole('menuitemcheckbox', { name: /^Phone( Only)?$/ }).click();
  await page.keyboard.press('Escape');
  const answer = Promise.withResolvers<void>();
  await page.route('**/analytics?*', (route) => answer.promise.then(() => route.continue()));
  await page.getByRole('button', { name: 'Apply All' }).click();
  // The old figures stay until the new ones are there, but can't be taken for them.
  const download = page.getByRole('button', { name: 'Download as CSV' });
  await expect(download).toBeDisabled();
  await expect(legend).toHaveText('Phone Inbound');
  answer.resolve();
  await expect(download).toBeEnabled();
  await expect(legend).toHaveText('Phone Inbound');
  await choose('Total');
  await expect(calls).toContainText('Total Calls4');

  await page.reload();
  await expect(rows).toHaveText([/Phone Outbound/, /^Ada =King10 min30330/, /^Olga Owner10 min11110/]);
  await table.getByRole('button', { name: 'Total Calls' }).click();
  await expect(rows.nth(1)).toContainText('Olga Owner');
  const saved = page.waitForEvent('download');
  await download.click();
  const archive = await saved;
  expect(archive.suggestedFilename()).toMatch(/^Team-of-.*-Analytics-report-all\.zip$/);
  const files = Object.entries(unzipSync(await readFile(await archive.path())));
  expect(files.map(([name]) => name.replace(/.*-/, ''))).toEqual([
    'time.csv',
    'calls.csv',
    'leaderboard.csv',
  ]);
  const [, olga, adaLine] = strFromU8(files[2]![1]).split('\n');
  expect(olga).toBe('"Olga Owner","10","1","1","10","1"');
  expect(adaLine).toBe('"Ada =King","10","3","3","30","0"');

  const chip = page.getByRole('button', { name: 'Source: Phone' });
  await chip.press('Delete');
  await expect(calls).toContainText('Total Calls5');
  await expect(chip).toBeHidden();
});

test('A member sees the own calls alone, and is told when they can’t be read or seen', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const ben = team.add('Contributor', 'Ben Bauer');
  makeMeeting(store, ben, { meeting: HELD });
  makeMeeting(store, team.owner, { meeting: HELD });
  const address = `/app/teams/${team.$id}/analytics`;
  await page.route('**/analytics?*', (route) => route.abort());
  await signIn(page, ben, address);
  await expect(page.getByText('No data available, please try again later.')).toBeVisible();
  await expect(page.getByText('Total Calls')).toBeHidden();
  await page.unroute('**/analytics?*');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('region', { name: 'Total Calls' })).toContainText('Total Calls1');
  await expect(page.getByRole('table').getByRole('row')).toHaveCount(2);
  await page.getByRole('button', { name: 'Filters' }).click();
  await expect(page.getByRole('button', { name: /^Meeting Type/ })).toBeVisible();
  await expect(page.getByRole('button', { name: /^From/ })).toBeHidden();

  const { $id } = store.first(roles, { teamId: team.$id, name: 'Viewer' })!;
  store.update(roles, $id, { scopes: ['meetings.view', 'analytics.view_all'] });
  await signIn(page, team.add('Viewer'), address);
  await expect(page.getByRole('heading', { name: 'Access Restricted' })).toBeVisible();
});

test('The filters that are shown are those that count, also after midnight and when all are cleared', async ({
  page,
  team,
  store,
  signIn,
}) => {
  for (const member of [team.owner, team.add('Contributor')]) makeMeeting(store, member, { meeting: HELD });
  await page.clock.install();
  await signIn(page, team.owner, `/app/teams/${team.$id}/analytics`);
  const calls = page.getByRole('region', { name: 'Total Calls' });
  await page.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('button', { name: /^Date Range/ }).click();
  await page.getByRole('button', { name: 'Today', exact: true }).click();
  await page.getByRole('button', { name: 'Apply All' }).click();
  await expect(page.getByRole('button', { name: /^Date Range: / })).toBeVisible();
  await expect(calls).toContainText('Total Calls2');
  await page.clock.fastForward('24:00:00');
  await expect(calls).toContainText('Total Calls0');

  await page.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('button', { name: 'Clear Filters' }).click();
  await expect(calls).toContainText('Total Calls2');
  await page
    .getByRole('main')
    .getByRole('button', { name: /Olga Owner/ })
    .locator('svg')
    .last()
    .click();
  await expect(calls).toContainText('Total Calls1');
  await expect(page.getByRole('main')).toContainText('Olga Owner (You)');
});
