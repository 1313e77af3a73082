/*
 * Drives a team's settings in a real browser and checks the outcome both in the page and in the
 * server's store, which the tests read and write directly. Each test signs somebody in on a
 * settings tab, works through roles and visible names, and takes the alerts as the sign that a
 * change went through. Reloads tell what was stored from what the page merely remembers, and
 * direct writes to the store stand for colleagues who change data meanwhile.
 */
import { mails } from '../service/server/mail.ts';
import { saveVocabulary, vocabularyOf } from '../service/vocabulary/vocabulary.ts';
import { expect, expectAlert, returnTo, test } from './fixtures.ts';

const settings = (teamId: string, tab: string) => `/app/teams/${teamId}/settings/${tab}`;

test('a member changes how meetings are kept until the team decides for everybody', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const member = team.add('Contributor', 'Cora Contributor');
  await signIn(page, member, settings(team.$id, 'general'));
  const discard = page.getByRole('switch', { name: 'Discard Recordings' });
  await discard.click();
  await expectAlert(page, 'Raw recordings will be discarded after processing');
  await page.getByRole('button', { name: /^Short Meeting Duration/ }).click();
  await page.getByRole('menuitem', { name: '3 min' }).click();
  await expectAlert(page, 'Meetings shorter than 3 min will be deleted automatically');

  // Each tick follows before the one before it is stored.
  const languages = page.getByRole('button', { name: /^Language: / });
  await languages.click();
  for (const name of ['Danish', 'German', 'French'])
    await page.getByRole('menuitemcheckbox', { name }).first().click();
  // English (Global) is ticked from the start, so this click takes it away: the alert names the
  // three others and the button later counts 3, not 4.
  await page.getByRole('menuitemcheckbox', { name: 'English (Global)' }).click();
  await page.keyboard.press('Escape');
  await expectAlert(page, 'Call language updated to Danish, German, French');
  await page.getByRole('button', { name: 'Email Contact Card' }).click();
  await expectAlert(page, 'Contact card emailed successfully');
  expect(store.find(mails, { to: member.email })).toHaveLength(1);
  await page.reload();
  await expect(discard).toBeChecked();
  await expect(languages).toHaveText('3 Languages Selected');

  // A page made by the browser instead of the context gets its own cookies, so the admin's session
  // doesn't replace the member's.
  const admin = await context.browser()!.newPage();
  await signIn(admin, team.add('Admin'), settings(team.$id, 'team-defaults'));
  const scope = admin.getByRole('group', { name: 'Discard Recordings: for whom' });
  await scope.getByRole('button', { name: 'Team Wide' }).click();
  await expectAlert(admin, /^Switched to team-wide/);
  await page.reload();
  await expect(discard).toBeDisabled();
  await expect(discard).not.toBeChecked();
  await expect(page.getByText('Set for the whole team')).toBeVisible();
  await scope.getByRole('button', { name: 'Per Member' }).click();
  await expectAlert(admin, /^Switched to per-member/);
  await page.reload();
  await expect(discard).toBeEnabled();
  // The member had switched this on before the team took over. Going back to per-member unlocks
  // the switch but doesn't bring that earlier choice back.
  await expect(discard).not.toBeChecked();
});

test('the picture of a bot is chosen, cropped and shown again', async ({ page, team, signIn }) => {
  await signIn(page, team.owner, settings(team.$id, 'general'));
  await page.getByRole('button', { name: 'Team cover' }).click();
  const choose = async (file: { name: string; mimeType: string; buffer: Buffer }) => {
    // The wait starts before the click and is awaited after it; awaited here, it would hold up the
    // click that opens the chooser.
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Select Cover' }).click();
    await (await chooser).setFiles(file);
  };
  const mimeType = 'image/png';
  // Name and type say PNG but the bytes are text, so the refusal has to come from the content. The
  // screenshot below is a real PNG.
  await choose({ name: 'cover.png', mimeType, buffer: Buffer.from('no picture') });
  await expectAlert(page, /is not a picture/);
  await choose({ name: 'cover.png', mimeType, buffer: await page.screenshot() });
  await page.getByRole('button', { name: 'Update' }).click();
  await expectAlert(page, 'Cover photo updated successfully');
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.getByRole('button', { name: 'Team cover' }).click();
  await expect(page.getByRole('img', { name: 'Cover Photo' })).toBeVisible();
});

test('somebody with few rights chooses mails, and loses no choice to a failed save', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.add('Viewer'), settings(team.$id, 'notifications'));
  const missed = page.getByRole('checkbox', { name: 'Missed Call' });
  const save = page.getByRole('button', { name: 'Save' });
  await missed.uncheck();
  await page.getByRole('tab', { name: 'General' }).click();
  await expectAlert(page, /^Please save or cancel first/);
  await page.getByRole('button', { name: 'Discard Changes' }).click();
  await expect(missed).toBeChecked();
  await missed.uncheck();
  // Breaks just the first save; the second press of the same button reaches the server.
  await page.route('**/preferences/notifications', (route) => route.abort(), { times: 1 });
  await save.click();
  await expectAlert(page, /can't be reached/);
  await expect(missed).not.toBeChecked();
  await save.click();
  await expectAlert(page, 'Notification preferences updated successfully');
  await expect(save).toBeHidden();
  await page.reload();
  await expect(missed).not.toBeChecked();
});

test('words are added, found, changed and deleted, and the rest keeps its order', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const words = () => vocabularyOf(store, team.$id).map(({ term }) => term);
  // Carried by each seeded word, so that the edit further down can prove it changes the term and
  // nothing else.
  const note = { isManual: false, weight: 2 };
  saveVocabulary(
    store,
    team.$id,
    ['Zeta', 'Beta', 'Alpha', 'Beta'].map((term) => ({ term, ...note })),
  );
  const lists = '**/preferences/vocabularies';
  // Set before the sign-in so that the first load of the list fails, and lifted before the retry.
  await page.route(lists, (route) => route.abort());
  await signIn(page, team.owner, settings(team.$id, 'general/custom-dictionary'));
  await expect(page.getByText("couldn't be loaded.")).toBeVisible();
  await page.unroute(lists);
  await page.getByRole('button', { name: 'Try again' }).click();

  // The next one has moved under the pointer by the second press.
  const deletions = page.getByRole('button', { name: 'Delete Beta' });
  await expect(deletions).toHaveCount(2);
  await deletions.first().dblclick({ delay: 150 });
  await expectAlert(page, 'Deleted successfully');
  await expect(deletions).toHaveCount(1);
  // From Zeta, Beta, Alpha, Beta, losing the first Beta gives this order; losing the last would
  // give Zeta, Beta, Alpha, and a second deletion would leave no Beta.
  expect(words()).toEqual(['Zeta', 'Alpha', 'Beta']);

  await page.getByRole('button', { name: 'Edit Alpha' }).click();
  await page.getByRole('textbox', { name: 'Word or phrase' }).fill('Omega');
  // Somebody else adds a word meanwhile.
  saveVocabulary(store, team.$id, [{ term: 'New' }, ...vocabularyOf(store, team.$id)]);
  await page.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'Updated successfully');
  // Alpha stood at index 1 when its editing began and at 2 when it was saved. Writing to the old
  // index would have replaced Zeta, and writing back the list as first loaded would have dropped
  // New.
  expect(words()).toEqual(['New', 'Zeta', 'Omega', 'Beta']);
  expect(vocabularyOf(store, team.$id)[2]).toEqual({ term: 'Omega', ...note });

  await page.getByRole('searchbox', { name: 'Search for a word or phrase' }).fill('ETA');
  // The search ignores case and looks inside words: "ETA" finds Zeta and Beta, but neither New nor
  // Omega, which therefore outlive "Select all" and the deletion.
  await expect(page.getByRole('button', { name: /^Edit / })).toHaveCount(2);
  await page.getByRole('checkbox', { name: 'Select all' }).check();
  await page.getByRole('button', { name: 'Delete All' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('No results match your search')).toBeVisible();
  expect(words()).toEqual(['New', 'Omega']);

  // Whoever returns to the window sees what colleagues have added meanwhile.
  saveVocabulary(store, team.$id, [{ term: 'Theta' }]);
  // Puts the page's date a minute ahead while its timers run on, so the list is a minute old when
  // the window is returned to.
  await page.clock.setFixedTime(Date.now() + 60_000);
  await returnTo(page);
  await expect(page.getByRole('button', { name: 'Edit Theta' })).toBeVisible();
});
