/*
 * Drives a team's phone settings through a real browser and checks the outcome on the pages and,
 * where needed, in the service's store. The first test keeps two windows open, the owner's and a
 * member's, so that what the owner does to a number can be followed in the other window. The
 * second carries a form inside a frame through its states, and the third seeds a number and a
 * package straight into the store before it opens the settings. Within a test the steps build on
 * each other and can't be reordered; between the tests nothing but the two small helpers is
 * shared.
 */
import type { Page } from '@playwright/test';
import { meetings } from '../service/meetings/meetings.ts';
import { callerIds } from '../service/server/records.ts';
import { callingPackages } from '../service/voip/calling-packages.ts';
import { expect, expectAlert, returnTo, test } from './fixtures.ts';

const settings = (teamId: string, tab: string) => `/app/teams/${teamId}/settings/${tab}`;
/**
 * The text may be any part of the row, whatever its case. The locator is looked up anew at each
 * use, so a row that is redrawn after a change is still found.
 */
const rowOf = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });

test('a claimed number is given to a member, who calls from it at once, and is released in the end', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const anna = team.add('Contributor', 'Anna Contributor');
  // A page made by the browser itself has a context of its own, so the two sign-ins don't
  // overwrite each other's session. It isn't the fixture's page, hence the close at the end of the
  // test.
  const annasPage = await browser.newPage();
  await signIn(annasPage, anna);
  await signIn(page, team.owner, settings(team.$id, 'voip'));

  await page.getByRole('button', { name: 'Purchase Numbers' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('search-numbers').fill('2125550149');
  await expect(dialog.getByRole('checkbox')).toHaveCount(1);
  await dialog.getByRole('checkbox').check();
  await dialog.getByRole('button', { name: 'Next' }).click();
  // The number can still be ticked in the search, and its loss is told after Next. Confirm must
  // then end the run without a number: after a single release further down, the team is expected
  // to have none.
  await expect(dialog).toContainText('+1 212 555 0149 was skipped due to another customer claiming it first');
  await dialog.getByRole('button', { name: 'Confirm' }).click();

  await page.getByRole('button', { name: 'Claim Numbers' }).click();
  // The wait starts before the typing, since a quick answer could otherwise come before anybody
  // listens for it. The pattern names the search, so the answer to an earlier, unfiltered list
  // doesn't count.
  await Promise.all([page.waitForResponse(/contains=212/), dialog.getByLabel('search-numbers').fill('212')]);
  await expect(dialog.getByRole('checkbox', { name: /^\+1 212/ }).first()).toBeVisible();
  // A count of 0 would also hold for a list that is still empty, so the check for a 212 number has
  // to come first.
  await expect(dialog.getByRole('checkbox', { name: /^\+1 415/ })).toHaveCount(0);
  await dialog.getByRole('checkbox').first().check();
  // The number is read from the offer itself, as the first line of the label around the checkbox,
  // because the test can't know which one is offered. It later finds the row in the table.
  const offer = dialog.getByRole('checkbox').first().locator('xpath=ancestor::label');
  const [number = ''] = (await offer.innerText()).split('\n');
  // Two quick presses must buy one number. "Purchased1" is the label and its count, which stand in
  // neighbouring elements and are read without a blank between them.
  await dialog.getByRole('button', { name: 'Next' }).dblclick();
  await expect(dialog).toContainText('Purchased1');
  await dialog.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText("You've added 1 new phone numbers")).toBeVisible();

  const row = rowOf(page, number);
  const assignee = row.getByRole('combobox');
  // Done twice, first against a refusing service and then against the real one, so both runs take
  // the same steps.
  const assign = async () => {
    await assignee.fill('anna');
    await page.getByRole('option', { name: anna.email }).click();
  };
  const path = '**/phone-numbers';
  // POST alone is refused. Other requests to the same path fall through, so the page can still
  // read its list of numbers while assigning fails.
  await page.route(path, (route) =>
    route.request().method() === 'POST' ? route.fulfill({ status: 500, json: {} }) : route.fallback(),
  );
  await assign();
  await expectAlert(page, 'Error assigning');
  // After the refusal the choice must be taken back, or the owner would believe that Anna has the
  // number.
  await expect(assignee).toHaveValue('');
  await expect(row).toContainText('Unassigned');
  await page.unroute(path);
  await assign();
  // The comparison heeds case, so "Unassigned" doesn't pass for "Assigned".
  await expect(row).toContainText('Assigned');

  // Her page was opened before the number was hers, and the test hasn't reloaded it: the link has
  // to come by itself.
  await expect(annasPage.getByRole('link', { name: 'calls' })).toBeVisible();
  // She comes back to her window.
  await returnTo(annasPage);
  await annasPage.getByRole('button', { name: 'Open dialer' }).click();
  // A string is walked character by character, which gives ten presses here. The pattern takes
  // "Dial 2" as well as "Dial 2 ABC", but not a name in which more follows the digit directly.
  for (const digit of '6175550100') {
    await annasPage.getByRole('button', { name: new RegExp(`^Dial ${digit}( |$)`) }).click();
  }
  await annasPage.getByRole('button', { name: 'Start call' }).click();
  const call = annasPage.getByRole('region', { name: 'Active call' });
  await expect(call.getByRole('timer')).toBeVisible();
  await call.getByRole('button', { name: 'End call' }).click();
  await annasPage.getByRole('button', { name: 'Open dialer' }).click();
  // Typed while the number is still hers, so that the call below starts from a dialer that was
  // ready before the release.
  await annasPage.getByPlaceholder('Enter number').fill('+16175550101');

  await row.getByRole('button', { name: /^Actions for/ }).click();
  await page.getByRole('menuitem', { name: 'Permanently Release Number' }).click();
  await dialog.getByRole('button', { name: 'Release Number' }).dblclick();
  await expect(page.getByText('You have not purchased any numbers yet.')).toBeVisible();
  await expect(dialog).toBeHidden();
  // Read once without waiting, which is enough because the page has already shown the empty list.
  expect(store.find(callerIds, { teamId: team.$id })).toEqual([]);

  // No meeting is left of a call that can't be placed.
  await annasPage.getByRole('button', { name: 'Start call' }).click();
  await expectAlert(annasPage, /can’t be used any more/);
  // A zero-width space leads the description. It can't be seen on a page, but the search in the
  // store would miss the meeting without it.
  const description = '\u200bNoterra Call: +16175550101';
  // The meeting may be marked as deleted a little after the alert, so the store is asked again
  // until there is an id. A meeting that isn't found yet gives undefined, and the asking goes on.
  await expect
    .poll(() => store.first(meetings, { teamId: team.$id, description })?.deletionId)
    .toEqual(expect.any(String));
  await annasPage.close();
});

test('a bundle is begun, put aside, taken up again and submitted', async ({ page, team, signIn }) => {
  await signIn(page, team.owner, settings(team.$id, 'voip'));
  const dialog = page.getByRole('dialog');
  // Nothing is looked up before the locator is used, so it can be made before there is a frame,
  // and it serves again when the dialog opens a second time.
  const form = page.frameLocator('iframe');
  await page.getByRole('button', { name: 'Add a Regulatory Bundle' }).first().click();
  await dialog.getByRole('button', { name: 'Add Regulatory Bundle' }).click();
  // Next without a region must be answered by an alert and leave the dialog open, since the region
  // is chosen in it right after.
  await dialog.getByRole('button', { name: 'Next' }).click();
  await expectAlert(page, 'Please select a region.');
  const chooseRegion = async (name: string) => {
    await dialog.getByRole('combobox').first().click();
    await page.getByRole('option', { name }).click();
    await dialog.getByRole('button', { name: 'Next' }).click();
  };
  await chooseRegion('New Zealand');
  await expectAlert(page, 'A bundle is not required for this configuration.');
  // A region that needs no bundle ends the dialog, which is why the steps to it are repeated for
  // France.
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Add a Regulatory Bundle' }).first().click();
  await dialog.getByRole('button', { name: 'Add Regulatory Bundle' }).click();
  await chooseRegion('France');
  await form.getByLabel('Full legal name').fill('Harbour Talent');
  await form.getByRole('button', { name: 'Save for later' }).click();
  await expect(form.getByRole('heading', { name: 'Saved' })).toBeVisible();
  await dialog.getByRole('button', { name: 'close' }).click();

  await page.getByRole('button', { name: 'Add a Regulatory Bundle' }).first().click();
  // Closing the dialog must not lose the draft: it is listed, and Resume brings back the name
  // typed before.
  await expect(dialog.getByRole('listitem')).toContainText('Draft');
  await dialog.getByRole('button', { name: 'Resume' }).click();
  await expect(form.getByLabel('Full legal name')).toHaveValue('Harbour Talent');
  await form.getByLabel('Registration or passport number').fill('12');
  await form.getByLabel('Street and number').fill('Quai 1');
  await form.getByLabel('Postal code and town').fill('75001 Paris');
  await form.getByRole('button', { name: 'Submit' }).click();
  await expect(form.getByRole('heading', { name: 'Submitted' })).toBeVisible();
  await dialog.getByRole('button', { name: 'close' }).click();
  await page.getByRole('button', { name: 'Add a Regulatory Bundle' }).first().click();
  await expect(dialog.getByRole('listitem')).toContainText('Pending');
});

test('a seat goes from member to member, and billing tells what it costs', async ({
  page,
  team,
  store,
  signIn,
}) => {
  team.add('Contributor', 'Anna Contributor');
  const teamId = team.$id;
  // The number belongs to nobody, yet billing has to count it: it is the "1 Local" of the United
  // States below.
  store.insert(callerIds, {
    teamId,
    accountId: null,
    value: '+19175550100',
    type: 'native',
    scope: 'account',
  });
  // One licence at a price of 10 with no assignments: the first member takes the last seat, and
  // billing shows $10.00 a month.
  store.insert(callingPackages, {
    teamId,
    subscriptionName: 'Unlimited',
    status: 'ACTIVE',
    isCurrent: true,
    totalLicenseCount: 1,
    price: 10,
    assignments: [],
  });
  await signIn(page, team.owner, settings(teamId, 'packages'));
  const dialog = page.getByRole('dialog');
  const edit = (name: string) => page.getByRole('button', { name: `Edit packages of ${name}` }).click();
  await edit('Anna Contributor');
  // The second press doesn't take back what the first gave.
  await dialog.getByRole('button', { name: 'Assign' }).dblclick();
  await expect(dialog.getByRole('button', { name: 'Revoke' })).toBeVisible();
  await dialog.getByRole('button', { name: 'Close', exact: true }).click();
  // Cells count from 0, so this is the fourth. Of 1 licence 1 is assigned, which leaves 0, and the
  // owner's dialog must then refuse a second one.
  await expect(rowOf(page, 'Active').getByRole('cell').nth(3)).toHaveText('0');
  await edit(team.owner.name);
  await expect(dialog).toContainText('No licenses available for this package');
  await expect(dialog.getByRole('button', { name: 'Assign' })).toBeDisabled();
  await dialog.getByRole('button', { name: 'Close', exact: true }).click();

  await page.getByRole('tab', { name: 'Billing' }).click();
  await expect(rowOf(page, '$10.00/month')).toContainText('Unlimited');
  await expect(rowOf(page, 'United States')).toContainText('1 Local');
  // Listening for the new window starts before the press that opens it, or the event could be
  // missed.
  const portal = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Manage Billing' }).click();
  await expect((await portal).getByRole('heading', { name: `Billing of ${team.name}` })).toBeVisible();
});
