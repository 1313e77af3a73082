/*
 * Takes meeting types through their whole life in the browser: written from scratch or from a
 * content library, published, put in order, archived, deleted, cloned and edited by two at once.
 * The tests begin at the team's list in the settings, with types made there or put into the store
 * beforehand. The store also serves to change things behind an open page and to check what was
 * saved. Drafts pass from section to section of the editor before publishing, so several checks
 * look at a section after another one was open.
 */
import type { Page } from '@playwright/test';
import { makeMeetingType, meetingTypes } from '../service/meeting-types/meeting-types.ts';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { expect, expectAlert, type TestTeam, test } from './fixtures.ts';

const listOf = (team: TestTeam) => `/app/teams/${team.$id}/settings/meeting-types`;
/**
 * The heading of the table is a row as well, so callers filter by text instead of counting.
 */
const rows = (page: Page) => page.getByRole('table', { name: 'Meeting types' }).getByRole('row');
const editor = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

test('a type is made from scratch and published, and the next meeting brings its script and notes', async ({
  page,
  store,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, listOf(team));
  await page.getByRole('button', { name: 'Add a Meeting Type' }).click();
  await page.getByRole('button', { name: 'From Scratch' }).click();
  await page.getByPlaceholder('Enter a meeting type name').fill('Screening');
  await page.getByRole('button', { name: 'Create Meeting Type' }).click();

  // The help of another section can be read without opening that.
  await page.getByRole('tab', { name: 'Notes' }).locator('svg').hover();
  await page.getByRole('tooltip').getByRole('button', { name: 'close' }).click();
  await page.getByLabel('Activity Type').fill('Phone Screen');
  await page.getByRole('tab', { name: 'Script' }).click();
  await page.getByRole('button', { name: 'Add Page' }).click();
  // These words are there to be replaced, so that undo has something to bring back later.
  await editor(page, 'Page 1').fill('My own words');
  await page.getByRole('button', { name: 'Generate' }).click();
  const dialog = page.getByRole('dialog');
  const prompt = dialog.getByLabel('Prompt', { exact: true });
  await prompt.fill('Interview, no small talk');
  await dialog.getByRole('button', { name: 'Send prompt' }).click();
  await expect(dialog.getByRole('alert')).toContainText('Please say only what is to be in the text');
  // A refused prompt stays in its field, to be corrected rather than typed again.
  await expect(prompt).toHaveValue('Interview, no small talk');
  await prompt.fill('A script for a software engineer interview with headings');
  await dialog.getByRole('button', { name: 'Send prompt' }).click();
  // The draft must have arrived in the dialog before it can be inserted into the page.
  await expect(editor(page, 'Script')).toContainText('languages and tools');
  await dialog.getByRole('button', { name: 'Insert Script' }).click();
  await expect(editor(page, 'Page 1')).toContainText('languages and tools');
  // What it has replaced comes back by undo, also after a look at another page.
  await page.getByRole('button', { name: 'Add Page' }).click();
  // Seeing the second page proves that the first editor was left; removing the page then returns
  // to the first, whose undo history must still be there.
  await expect(editor(page, 'Page 2')).toBeVisible();
  await page.getByRole('button', { name: 'Remove Page' }).click();
  // This key is Meta on macOS and Control elsewhere.
  await editor(page, 'Page 1').press('ControlOrMeta+z');
  // The whole text is compared, so no part of the inserted script may remain after the undo.
  await expect(editor(page, 'Page 1')).toHaveText('My own words');
  await editor(page, 'Page 1').press('ControlOrMeta+Shift+z');
  await expect(editor(page, 'Page 1')).toContainText('languages and tools');

  await page.getByRole('tab', { name: 'Notes' }).click();
  for (const _ of ['first', 'second']) await page.getByRole('button', { name: 'Add Note' }).click();
  await editor(page, 'Prompt').fill('What do they earn?');
  // This title makes two notes of the same name, which is the first reason why publishing is
  // refused.
  await editor(page, 'Note Title').fill('Category 1');
  // Another section is open when it can't be published, and the reason stands under the list.
  await page.getByRole('tab', { name: 'Follow up Material' }).click();
  await page.getByRole('button', { name: 'Publish', exact: true }).click();
  await expect(page.getByText('Category names must be unique')).toBeVisible();
  // A note that is written by hand needs no prompt.
  const isManual = page.getByRole('switch', { name: 'Manual Only' });
  // The refusal has opened the notes section at a note without a prompt, though another section
  // was open at the press.
  await expect(page.getByText('Prompt is required')).toBeVisible();
  await isManual.click();
  await expect(page.getByText('Prompt is required')).toBeHidden();
  // Switched back off, the note needs a prompt again, so it gets one along with a title of its
  // own. With both faults gone the next press publishes.
  await isManual.click();
  await editor(page, 'Prompt').fill('Who are they?');
  await editor(page, 'Note Title').fill('Person');
  await page.getByRole('button', { name: 'Publish', exact: true }).click();

  await expect(rows(page).filter({ hasText: 'Screening' })).toContainText('Published');
  await page.getByRole('button', { name: 'Actions for Screening' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  await expect(page.getByLabel('Activity Type')).toHaveValue('Phone Screen');
  await page.getByRole('tab', { name: 'Notes' }).click();
  // The text of the list is read in one piece, so "PersonCategory 1" checks both names and that
  // Person comes first.
  await expect(page.getByRole('list', { name: 'Note categories' })).toContainText('PersonCategory 1');

  // Made after the publishing, so the meeting can be given the new type.
  const meeting = makeMeeting(store, team.owner, { meeting: { description: 'Call with Ada' } });
  const old = makeMeetingType(store, team.owner, { name: 'Old' });
  await page.goto(`/app/teams/${team.$id}/meetings/${meeting.$id}`);
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeVisible();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Meeting Type: General' }).click();
  await expect(page.getByRole('menuitem', { name: 'Old' })).toBeVisible();
  // Removed while the menu is open, so the page still offers a type that no longer exists.
  store.remove(meetingTypes, old.$id);
  await page.getByRole('menuitem', { name: 'Old' }).click();
  await expectAlert(page, 'This meeting type was deleted meanwhile.');
  // The failed choice has left the meeting on General, and the menu no longer lists the deleted
  // type.
  await page.getByRole('button', { name: 'Meeting Type: General' }).click();
  await expect(page.getByRole('menuitem', { name: 'Old' })).toBeHidden();
  await page.getByRole('menuitem', { name: 'Screening' }).click();
  await expect(page.getByText('languages and tools')).toBeVisible();
  await expect(page.getByText('Person', { exact: true })).toBeVisible();
});

test('the team’s order, archive and deletions are kept', async ({ page, store, team, signIn }) => {
  for (const name of ['A', 'B', 'C', 'D']) makeMeetingType(store, team.owner, { name: `Type ${name}` });
  // Stored before the page's own scripts run, at the reload further down too, so that the list
  // opens on the same tab each time.
  await page.addInitScript(() => sessionStorage.setItem('meetingTypes-tab-value', '1'));
  await signIn(page, team.owner, listOf(team));
  // Compared with an array, this checks the number of types and their order as well as their
  // names.
  const names = page.getByText(/^Type [A-D]$/);
  await page.getByRole('button', { name: 'Manage Meeting Types' }).click();
  // From A, B, C, D, dragging D onto B gives A, D, B, C. Moving A down by one with the keyboard
  // then gives D, A, B, C.
  await page.getByRole('row', { name: 'Type D' }).dragTo(page.getByRole('row', { name: 'Type B' }));
  await page.getByRole('button', { name: 'Move Type A' }).press('ArrowDown');
  await page.getByRole('button', { name: 'Cancel' }).click();
  // The new order is still shown after leaving the managing view by Cancel and opening it again.
  await page.getByRole('button', { name: 'Manage Meeting Types' }).click();
  await expect(names).toHaveText(['Type D', 'Type A', 'Type B', 'Type C']);
  await page.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'Meeting types reordered successfully');
  // The reload drops what the page itself remembers, so the order that follows comes from what was
  // saved.
  await page.reload();
  await expect(names).toHaveText(['Type D', 'Type A', 'Type B', 'Type C']);

  await page.getByRole('button', { name: 'Manage Meeting Types' }).click();
  for (const name of ['Type A', 'Type C'])
    await page.getByRole('checkbox', { name: `Select ${name}` }).check();
  await page.getByRole('button', { name: 'Archive' }).click();
  await expect(rows(page).filter({ hasText: 'Archived' })).toHaveCount(2);
  await page.getByRole('button', { name: 'Actions for Type B' }).click();
  await page.getByRole('menuitem', { name: 'Delete Meeting Type' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click();
  // Archived types keep their place in the list; only the deleted one is gone.
  await expect(names).toHaveText(['Type D', 'Type A', 'Type C']);
  // The search ignores case and looks at names: A and C don't match, though their rows say
  // "Archived".
  await page.getByRole('searchbox').fill('d');
  await expect(names).toHaveText(['Type D']);
});

test('a member sees why a colleague’s type can’t be changed', async ({ page, store, team, signIn }) => {
  makeMeetingType(store, team.owner, { name: 'Intake' });
  await page.addInitScript(() => sessionStorage.setItem('meetingTypes-tab-value', '1'));
  // The type belongs to the owner, and this role may look at it but not archive it.
  await signIn(page, team.add('Contributor'), listOf(team));
  await page.getByRole('button', { name: 'Actions for Intake' }).click();
  const item = page.getByRole('menuitem', { name: 'Archive' });
  await expect(item).toBeDisabled();
  // The pointer goes to the element around the item, as a disabled item may not react to it.
  await item.locator('..').hover();
  const reason = page.getByRole('tooltip');
  await expect(reason).toContainText("Your role doesn't have permission");
  // Pointers aren't the only way to read it.
  await page.mouse.move(0, 0);
  // The tooltip of the pointer has to be gone first, or it would be mistaken for the one that the
  // keyboard brings up.
  await expect(reason).toBeHidden();
  await page.keyboard.press('Home');
  // Walks down until the item has the focus, whatever number of entries comes before it. This also
  // shows that a disabled item can be reached by keyboard; if it couldn't, the loop would run
  // until the test times out.
  while (!(await item.evaluate((entry) => entry === document.activeElement))) {
    await page.keyboard.press('ArrowDown');
  }
  await expect(reason).toHaveCount(1);
  // The reason also has to be tied to the item as its description, so that screen readers speak
  // it.
  await expect(item).toHaveAccessibleDescription(/Your role doesn't have permission/);
  // What can't be changed can still be copied, and the copy is found among the member's personal
  // types.
  await page.getByRole('menuitem', { name: 'Clone as Personal' }).click();
  await page.getByRole('tab', { name: 'Personal' }).click();
  await expect(rows(page).filter({ hasText: 'Intake (Copy)' })).toBeVisible();
});

test('a type is made from questions and a document of the content library', async ({
  page,
  store,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, listOf(team));
  await page.getByRole('link', { name: 'Add Content Library' }).click();
  await page.getByRole('button', { name: 'Add Question' }).click();
  await page.getByRole('textbox', { name: 'Question 1' }).fill('What are you proud of?');
  await page.getByRole('tab', { name: 'Templates' }).click();
  await page.getByRole('button', { name: 'Upload' }).click();
  const dialog = page.getByRole('dialog');
  const picker = dialog.locator('input[type=file]');
  // Both uploads bear this name and type and differ only in their bytes, so the refusal of the
  // first shows that the content decides.
  const file = { name: 'thanks.txt', mimeType: 'text/plain' };
  await picker.setInputFiles({ ...file, buffer: Buffer.from([0x89, 0x50, 0x4e, 0x47]) });
  await expect(dialog.getByRole('alert')).toContainText("can't read pictures");
  await picker.setInputFiles({ ...file, buffer: Buffer.from('Dear Ada,\nthank you') });
  // The document's text follows a line in brackets that tells the reader to delete it.
  await expect(editor(page, 'Template')).toHaveText(/delete this line\]Dear Ada,/);
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.getByRole('button', { name: 'Yes, Continue' }).click();
  await page.getByRole('button', { name: 'From Content Library' }).click();
  await page.getByPlaceholder('Enter a meeting type name').fill('Ours');
  await page.getByRole('button', { name: 'Create Meeting Type' }).click();
  await page.getByRole('tab', { name: 'Script' }).click();
  await expect(editor(page, 'Page 1')).toContainText('What are you proud of?');
  // The uploaded document has become the one template of the new type, just as the question went
  // into its script.
  expect(store.first(meetingTypes, { teamId: team.$id })?.documentTemplates).toHaveLength(1);
});

test('two who edit one type keep each other’s changes, and replace one only after a warning', async ({
  page,
  context,
  store,
  team,
  signIn,
}) => {
  // Fields that both notes share, so that they differ in nothing but their names.
  const rest = { prompt: '<p>What?</p>', detailLevel: 1, manualOnly: false, externalFieldIds: [] };
  const categories = ['Pay', 'Start'].map((name) => ({ name, ...rest }));
  const type = makeMeetingType(store, team.owner, {
    name: 'Intake',
    noteTemplate: { categories, email: false },
  });
  await signIn(page, team.owner, `${listOf(team)}/${type.$id}`);
  // The first tab must have loaded the type before the second one changes it; otherwise it would
  // start from the new state and there would be no conflict.
  await expect(page.getByLabel('Note Destination')).toBeVisible();
  // A second tab of the same session plays the other editor.
  const other = await context.newPage();
  await other.goto(`${listOf(team)}/${type.$id}`);
  await other.getByLabel('Note Destination').fill('Client');
  await other.getByRole('tab', { name: 'Notes' }).click();
  await other.getByLabel('Note Title').fill('Salary');
  await other.getByRole('button', { name: 'Publish Changes' }).click();
  // The return to the list shows that these changes are saved before the first tab publishes its
  // own.
  await expect(other).toHaveURL(/meeting-types$/);

  await page.getByLabel('Note Destination').fill('Candidate');
  await page.getByRole('tab', { name: 'Notes' }).click();
  // The first tab renames the second note, while the other has renamed the first, so these two
  // changes don't collide. The destination was changed by both and does.
  await page.getByRole('button', { name: 'Start Complete' }).click();
  await editor(page, 'Note Title').fill('Notice');
  await page.getByRole('button', { name: 'Publish Changes' }).click();
  await expectAlert(page, 'A colleague has changed the same thing meanwhile.');
  // The warning comes before anything is replaced: the other's value still stands.
  expect(store.get(meetingTypes, type.$id)?.noteDestination).toBe('Client');
  // Pressing again after the warning is the consent to replace it.
  await page.getByRole('button', { name: 'Publish Changes' }).click();
  await expect(page).toHaveURL(/meeting-types$/);
  // Only the contested destination is overwritten. Salary is kept although this tab was opened
  // with Pay, and Notice joins it in the original order.
  expect(store.get(meetingTypes, type.$id)).toMatchObject({
    noteDestination: 'Candidate',
    noteTemplate: { categories: [{ name: 'Salary' }, { name: 'Notice' }] },
  });
});
