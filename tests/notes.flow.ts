import { flagsOf, integrationFlags } from '../service/integrations/integration-flags.ts';
import { connections } from '../service/integrations/team-integrations.ts';
import { trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeetingType } from '../service/meeting-types/meeting-types.ts';
import { meetingContents } from '../service/meetings/meetings.ts';
import { pushedNotes } from '../service/meetings/notes-push.ts';
import { mails } from '../service/server/mail.ts';
import { endSessions } from '../service/server/sessions.ts';
import type { Store } from '../service/server/store.ts';
import { EMPTY_CATEGORY } from '../src/meeting-types/note-category.ts';
import { expect, expectAlert, test } from './fixtures.ts';
import { button, DETAILS, makeReviewed, note, noteField, showNotes } from './reviewed-meeting.ts';

/** The meeting's only entry in its record, as text. */
function entryOf(store: Store, meetingId: string): string {
  const entries = store.find(pushedNotes, { meetingId });
  expect(entries).toHaveLength(1);
  return JSON.stringify(entries);
}

test('notes can be read while their editor is loaded, which then moves nothing', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { address } = await makeReviewed(store, team);
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(/rich-text-editor/, (route) => held.then(() => route.continue()));
  await signIn(page, team.owner, address);
  await showNotes(page);
  const pay = page.getByRole('region', { name: 'Pay' });
  await expect(pay).toContainText('Earns 155k');
  const before = await pay.boundingBox();
  release();
  await expect(noteField(page, 'Pay')).toHaveText(/Earns 155k/);
  expect(await pay.boundingBox()).toEqual(before);
});

test('a note that an earlier version has held back waits until its first line is deleted, and the page says so', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  const line = 'Please check this note, which stays in Noterra until you delete this line:';
  const meetingNotes = [note('Pay', `<p>${line}</p><p>Earns 160k.</p>`)];
  store.update(meetingContents, $id, { meetingNotes });
  await signIn(page, team.owner, address);
  await showNotes(page);
  const pay = noteField(page, 'Pay');
  await pay.press('ControlOrMeta+End');
  await pay.pressSequentially(' Wants 170k.');
  await button(page, 'Save & Update').click();
  await expectAlert(
    page,
    'Notes saved. Notes whose first line says so stay here until you delete that line.',
  );
  expect(entryOf(store, $id)).not.toContain('160k');

  await pay.getByText(line).click({ clickCount: 3 });
  await page.keyboard.press('Delete');
  await button(page, 'Save & Update').click();
  await expectAlert(page, 'Notes updated successfully');
  expect(entryOf(store, $id)).toContain('Earns 160k. Wants 170k.');
});

test('notes are saved and pushed once, with the words that were there', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  // All six tabs fit beside the recording.
  await expect(page.getByRole('tab', { name: 'Attachments' })).toBeInViewport({ ratio: 1 });
  const saved = (id: string) =>
    store.get(meetingContents, $id)?.meetingNotes?.find((each) => each.$id === id)?.combinedNote;
  await expect(button(page, 'Save & Update')).toBeDisabled();
  await noteField(page, 'Notice').fill('Six weeks');
  await page.reload();
  await showNotes(page);
  await expect(noteField(page, 'Notice')).toHaveText('Six weeks');

  // Words typed during the first save stay and are saved by the next.
  let saving = Promise.withResolvers<void>();
  await page.route(/\/notes\/notice$/, async (route) => {
    await saving.promise;
    await route.continue();
  });
  await button(page, 'Save & Update').dblclick();
  await noteField(page, 'Notice').press('End');
  await noteField(page, 'Notice').pressSequentially(' or less');
  saving.resolve();
  await expectAlert(page, 'Notes updated successfully');
  expect(saved('notice')).toBe('<p>Six weeks</p>');
  await expect(noteField(page, 'Notice')).toHaveText('Six weeks or less');
  expect(entryOf(store, $id)).toContain('<p>Six weeks</p>');

  // The end of a save leaves the cursor where it stands.
  saving = Promise.withResolvers();
  await button(page, 'Save & Update').click();
  await noteField(page, 'Notice').press('End');
  for (const _ of ' less') await page.keyboard.press('ArrowLeft');
  saving.resolve();
  await expect.poll(() => entryOf(store, $id)).toContain('<p>Six weeks or less</p>');
  expect(saved('notice')).toBe('<p>Six weeks or less</p>');
  await expect(button(page, 'Save & Update')).toBeDisabled();
  await page.keyboard.type(' much');
  await expect(noteField(page, 'Notice')).toHaveText('Six weeks or much less');
});

test('a failed save pushes nothing; a failed push is told and tried again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  await noteField(page, 'Notice').fill('Six weeks');
  await page.route(/\/notes\/notice$/, (route) => route.abort());
  await button(page, 'Save & Update').click();
  await expectAlert(page, "Error updating notes. Noterra can't be reached");
  await expect(noteField(page, 'Notice')).toHaveText('Six weeks');
  await page.unroute(/\/notes\/notice$/);

  const record = store.first(trackingRecords, { teamId: team.$id })!;
  store.update(trackingRecords, record.$id, { number: '404' });
  await button(page, 'Save & Update').click();
  const banner = page.getByRole('alert').filter({ hasText: 'We could not push the notes' });
  await expect(banner).toContainText('Please link another one');
  expect(entryOf(store, $id)).not.toContain('Six weeks');
  store.update(trackingRecords, record.$id, { number: record.number });
  await banner.getByRole('button', { name: 'Try Again' }).click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(banner).toBeHidden();
  expect(entryOf(store, $id)).toContain('<p>Six weeks</p>');

  // What a disconnected system missed reaches it by itself later.
  const system = store.insert(connections, { teamId: team.$id, key: 'bullhorn', status: 'error' });
  await noteField(page, 'Notice').fill('Two weeks');
  await button(page, 'Save & Update').click();
  await expectAlert(page, 'Your ATS is disconnected.');
  await expect(banner).toBeVisible();
  store.update(connections, system.$id, { status: 'connected' });
  await expect(banner).toBeHidden();
  expect(entryOf(store, $id)).toContain('<p>Two weeks</p>');
});

test('a push that got lost is due until it has been made up for, and never made twice', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  const PUSH = /push-deal-notes$/;
  const banner = page.getByRole('alert').filter({ hasText: 'We could not push the notes' });
  const save = button(page, 'Save & Update');
  await page.route(PUSH, (route) => route.abort());
  // A service that doesn't tell whether the record has the notes has not said that it does.
  await page.route(DETAILS, async (route) => {
    const response = await route.fetch();
    const { data } = await response.json();
    await route.fulfill({ response, json: { data: { ...data, isPushDue: undefined } } });
  });
  await noteField(page, 'Notice').fill('Six weeks');
  await save.click();
  await banner.getByRole('button', { name: 'close' }).click();
  await page.unroute(DETAILS);
  await expect(banner).toBeHidden();
  await save.click();
  await expect(banner).toBeVisible();
  await page.reload();
  await showNotes(page);
  await expect(save).toBeEnabled();
  expect(entryOf(store, $id)).not.toContain('Six weeks');

  // The record gets the notes, but the answer never comes.
  await page.unroute(PUSH);
  await page.route(PUSH, async (route) => {
    await route.fetch();
    await route.abort();
  });
  await page.route(DETAILS, (route) => route.abort());
  await save.click();
  await expect(banner).toBeVisible();
  const received = entryOf(store, $id);
  expect(received).toContain('<p>Six weeks</p>');
  await page.unroute(PUSH);
  await page.unroute(DETAILS);
  await banner.getByRole('button', { name: 'Try Again' }).click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(banner).toBeHidden();
  await expect(save).toBeDisabled();
  expect(entryOf(store, $id)).toBe(received);
});

test('typed words outlive another type, a deleted category and the session, for their writer alone', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const categories = ['General', 'Skills'].map((name) => ({ ...EMPTY_CATEGORY, name }));
  makeMeetingType(store, team.owner, { name: 'Client Intake', noteTemplate: { categories, email: false } });
  const { $id, address } = await makeReviewed(store, team);
  const empty = { ...note('General', ''), combinedNote: null };
  store.update(meetingContents, $id, { meetingNotes: [empty, note('Pay', '170k')] });
  const saved = () =>
    store.get(meetingContents, $id)?.meetingNotes?.map(({ name, combinedNote }) => [name, combinedNote]);
  await signIn(page, team.owner, address);
  await showNotes(page);
  await noteField(page, 'General').fill('Plays chess');
  await button(page, 'Meeting Type: General').click();
  await page.getByRole('menuitem', { name: 'Client Intake' }).click();
  await expect(button(page, 'Meeting Type: Client Intake')).toBeEnabled();
  await expect(noteField(page, 'General')).toHaveText('Plays chess');
  await expect.poll(saved).toContainEqual(['General', '<p>Plays chess</p>']);
  await expect(noteField(page, 'Skills')).toContainText('I lead a team');

  // A colleague deletes what is being written.
  await noteField(page, 'Pay').fill('180k');
  store.update(meetingContents, $id, { meetingNotes: [] });
  await button(page, 'Save & Update').click();
  await expectAlert(page, 'Notes updated successfully');
  expect(saved()).toEqual([['Pay', '<p>180k</p>']]);
  await expect(noteField(page, 'Pay')).toHaveText('180k');

  // One's own deletion takes unsaved words along.
  await noteField(page, 'Pay').fill('190k');
  const pay = page.getByRole('region', { name: 'Pay' });
  await pay.hover();
  await pay.getByRole('button', { name: 'Delete note' }).click();
  await button(page, 'Confirm').click();
  await expect(pay).toBeHidden();
  store.update(meetingContents, $id, { meetingNotes: [note('Notice', '')] });
  await page.reload();
  await showNotes(page);

  await noteField(page, 'Notice').fill('Six weeks');
  endSessions(store, team.owner.accountId);
  await page.evaluate(() => localStorage.setItem('X-Access-Token', 'ended'));
  await button(page, 'Save & Update').click();
  await expect(page.getByRole('dialog', { name: 'Please sign in again' })).toBeVisible();
  const colleague = await context.newPage();
  await signIn(colleague, team.add('Admin'), address);
  await showNotes(colleague);
  await expect(noteField(colleague, 'Notice')).toHaveText('');
  const nextVisit = await context.newPage();
  await signIn(nextVisit, team.owner, address);
  await showNotes(nextVisit);
  await expect(noteField(nextVisit, 'Notice')).toHaveText('Six weeks');
});

test('with pushing by hand, saving and pushing are two buttons', async ({ page, team, store, signIn }) => {
  const integration = 'bullhorn';
  const [flag] = flagsOf(store, team.$id, integration);
  store.insert(integrationFlags, { teamId: team.$id, integration, values: { [flag!.key]: 'manual' } });
  const { $id, address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  await noteField(page, 'Pay').fill('175k');
  await button(page, 'Save').click();
  await expectAlert(page, 'Notes saved successfully');
  await expect(button(page, 'Save')).toBeEnabled();
  expect(entryOf(store, $id)).not.toContain('175k');
  await button(page, 'Push to ATS').click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(button(page, 'Save')).toBeDisabled();
  await expect(page.getByText('Pushed to Bullhorn')).toBeVisible();
  expect(entryOf(store, $id)).toContain('175k');

  // Unsaved notes are pushed along with a new category.
  await noteField(page, 'Pay').fill('180k');
  await button(page, 'Add Note Category').click();
  await button(page, 'Add Note').click();
  await expect(page.getByText('Category name is required')).toBeVisible();
  await page.getByRole('textbox', { name: 'Note Title' }).fill('R'.repeat(300));
  await expect(page.getByText('Category name must be less than 255 characters')).toBeVisible();
  await page.getByRole('textbox', { name: 'Note Title' }).fill('References');
  await page.getByRole('switch', { name: 'Manual Only' }).click();
  await button(page, 'Add Note').click();
  await expect(page.getByRole('region', { name: 'References' })).toBeVisible();
  await expect.poll(() => entryOf(store, $id)).toContain('180k');
});

test('notes are restyled, rewritten, copied, mailed, added and deleted', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  const pay = page.getByRole('region', { name: 'Pay' });

  // Words that were not saved yet are part of what is restyled.
  await noteField(page, 'Notice').fill('Six weeks');
  await button(page, 'Bullets').click();
  await button(page, 'Confirm').click();
  await expectAlert(page, 'Note detail level changed');
  await expect(pay.getByRole('listitem')).toHaveText(['Earns 155k.', 'Wants 170k.']);
  await expect(page.getByRole('region', { name: 'Notice' }).getByRole('listitem')).toHaveText(['Six weeks']);

  await pay.hover();
  await pay.getByRole('button', { name: 'Edit with AI' }).click();
  const dialog = page.getByRole('dialog', { name: 'Edit Notes' });
  await dialog.getByPlaceholder('Ask Noterra AI to edit the notes').fill('Replace 170k with 180k');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('listitem')).toHaveText(['Earns 155k.', 'Wants 180k.']);
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(pay.getByRole('listitem').last()).toHaveText('Wants 180k.');
  await noteField(page, 'Pay').press('ControlOrMeta+z');
  await expect(pay.getByRole('listitem').last()).toHaveText('Wants 170k.');
  await noteField(page, 'Pay').press('ControlOrMeta+Shift+z');
  await expect(pay.getByRole('listitem').last()).toHaveText('Wants 180k.');

  await button(page, 'Copy all').click();
  await expectAlert(page, 'Copied to clipboard');
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied).toMatch(/^----Pay----\n.*Earns 155k\.\n.*Wants 180k\.\s+----Notice----\n.*Six weeks\s*$/);
  await button(page, 'Email Notes to Me').click();
  await expectAlert(page, 'Notes emailed successfully');
  const mail = store.first(mails, { to: team.owner.email });
  expect(mail?.text).toContain('• Wants 180k.');

  await button(page, 'Add Note Category').click();
  await page.getByRole('textbox', { name: 'Note Title' }).fill('References');
  await page.getByRole('textbox', { name: 'Prompt' }).fill('Who can be asked?');
  await button(page, 'Add Note').click();
  const references = page.getByRole('region', { name: 'References' });
  await references.hover();
  await references.getByRole('button', { name: 'Update Note' }).click();
  await page.getByRole('textbox', { name: 'Note Title' }).fill('Referees');
  await button(page, 'Update').click();
  const referees = page.getByRole('region', { name: 'Referees' });
  await referees.hover();
  await referees.getByRole('button', { name: 'Delete note' }).click();
  await button(page, 'Confirm').click();
  await expect(referees).toBeHidden();
});
