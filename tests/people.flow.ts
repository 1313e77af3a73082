/*
 * Follows members through the list of persons, a person's page and the settings that decide which
 * fields persons have. Most records are put straight into the store, which also serves to write as
 * a colleague would while a page or dialog is open, and to read back what was saved. Two tests
 * hold back the list's requests to look at the page before its data arrives. Handlers, storage
 * entries and flags that a page needs from its start are set before signing in, because that is
 * what opens the page.
 */
import type { Page } from '@playwright/test';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { fieldsOf, saveFields } from '../service/people/person-fields.ts';
import { changePerson, makePerson, persons } from '../service/people/persons.ts';
import { SUGGESTED_FIELDS } from '../service/people/suggested-fields.ts';
import { expect, expectAlert, returnTo, test } from './fixtures.ts';

/**
 * The shape in which a person keeps both e-mail addresses and phone numbers.
 */
const at = (value: string) => ({ value, type: 'work' });
/**
 * The question mark limits this to requests for the list; a single person is read from /persons/
 * and its id.
 */
const lists = /\/persons\?/;

test('somebody is found by name, address or number, and the list goes on while scrolling', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // Makes 45 persons, 10 to 54, each a minute older than the one before. Person 10 is thus the
  // latest and leads the list, and with two digits throughout, the names sort as text in the order
  // of their numbers.
  for (let index = 10; index < 55; index++) {
    // The last person alone has a phone number, and is a client where the others are candidates:
    // these fields are spread last and replace the tags above.
    const more = index === 54 ? { tags: ['client'], phoneNumbers: [at('+442079460054')] } : {};
    makePerson(store, team.$id, {
      firstName: 'Person',
      lastName: String(index),
      tags: ['candidate'],
      emails: [at(`person-${index}@tests.example`)],
      $updatedAt: new Date(Date.now() - index * 60_000).toISOString(),
      ...more,
    });
  }
  const reads: URL[] = [];
  // Listens from before the sign-in, so that the very first request is counted too.
  page.on('request', (request) => lists.test(request.url()) && reads.push(new URL(request.url())));
  await signIn(page, team.add('Viewer'), `/app/teams/${team.$id}/people`);
  const nameOf = (name: string) => page.getByRole('link', { name, exact: true });
  await expect(nameOf('Person 10')).toBeVisible();

  // The page that is on its way takes nothing away, and is asked for once.
  let goOn = () => {};
  // Gives the test the key to its own promise: requests wait for `held` until `goOn` is called.
  // After that the promise stays resolved, and later requests pass without waiting.
  const held = new Promise<void>((resolve) => (goOn = resolve));
  await page.route(lists, async (route) => {
    await held;
    await route.continue();
  });
  // The wheel turns whatever is under the pointer, which therefore has to be over the list.
  await page.mouse.move(600, 500);
  // Scrolls a little and looks, again and again, until the person is in view. The short timeout
  // ends a vain look early, so that the next turn of the wheel comes soon.
  await expect(async () => {
    await page.mouse.wheel(0, 500);
    await expect(nameOf('Person 29')).toBeInViewport({ timeout: 300 });
  }).toPass();
  // One request for the first part and one that is held. Person 29 is the twentieth and already in
  // view, so the first answer carries at least twenty, and scrolling on above the end must not ask
  // again.
  expect(reads).toHaveLength(2);
  // The alert closes by itself.
  const end = page.getByText('No more person records.').waitFor();
  goOn();
  await expect(async () => {
    await page.mouse.wheel(0, 900);
    await expect(nameOf('Person 54')).toBeInViewport({ timeout: 300 });
  }).toPass();
  // The wait began before the held request was let go, and its result is collected here; begun
  // now, it could miss an alert that has already closed.
  await end;
  // The third request brought the rest of the 45, and reaching the end asks for nothing more.
  expect(reads).toHaveLength(3);
  await page.keyboard.press('Home');
  await expect(nameOf('Person 10')).toBeInViewport();

  const box = page.getByRole('searchbox', { name: 'search-people' });
  // Typed as one would dial it within the country: the blanks and the leading 0 must still lead to
  // the stored +442079460054.
  await box.fill('020 7946 0054');
  await expect(nameOf('Person 10')).toBeHidden();
  await expect(nameOf('Person 54')).toBeVisible();
  await box.fill('nobody');
  await expect(page.getByText("We couldn't find any records.")).toBeVisible();
  await box.fill('person-3');
  await expect(nameOf('Person 30')).toBeVisible();
  // The first three requests came from scrolling. Each of the texts may be asked for once,
  // although they are typed one after the other.
  expect(reads.slice(3).map((url) => url.searchParams.get('hint'))).toEqual([
    '020 7946 0054',
    'nobody',
    'person-3',
  ]);

  await page.getByRole('button', { name: 'Show filters' }).click();
  await page.getByRole('button', { name: 'filter-sort' }).click();
  await page.getByRole('menuitem', { name: 'Z - A' }).click();
  // Row 0 holds the headings. The search matches the addresses of persons 30 to 39, so 39 leads
  // from Z to A.
  await expect(page.getByRole('row').nth(1)).toContainText('Person 39');
  // Order and search text have to survive a reload, the text also in its box.
  await page.reload();
  await expect(page.getByRole('row').nth(1)).toContainText('Person 39');
  await expect(box).toHaveValue('person-3');
  const reset = page.getByRole('button', { name: 'Reset filters' });
  await reset.click();
  // Searching again after the reset shows that the order was reset as well: 30 is the latest
  // changed of the ten and leads them again.
  await box.fill('person-3');
  await expect(page.getByRole('row').nth(1)).toContainText('Person 30');
  await reset.click();
  await expect(nameOf('Person 10')).toBeVisible();
  await page.getByRole('row').nth(1).getByRole('link', { name: 'Open person record' }).click();
  await expect(page.getByRole('heading', { name: 'Person 10' })).toBeVisible();
  await page.getByRole('button', { name: 'Edit emails' }).click();
  const email = page.getByRole('dialog').getByRole('textbox', { name: 'Email' });
  await email.fill('typed@tests.example');
  // Going back with an unsaved entry is refused, and the typed address must still stand in the
  // open dialog. After Cancel the way back is free.
  await page.goBack();
  await expectAlert(page, 'Please save or cancel first.');
  await expect(email).toHaveValue('typed@tests.example');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Back to people' }).click();
  await expect(nameOf('Person 10')).toBeVisible();
});

test('a list is printed with the columns that it has on the screen', async ({
  page,
  team,
  store,
  signIn,
}) => {
  makePerson(store, team.$id, { firstName: 'Ada', lastName: 'Byron', phoneNumbers: [at('+442079460001')] });
  await signIn(page, team.owner, `/app/teams/${team.$id}/people`);
  await expect(page.getByRole('columnheader', { name: 'Phone' })).toBeVisible();
  await page.emulateMedia({ media: 'print' });
  // Narrow enough that the screen drops the phone column, as the last step shows at the same
  // width. In print the column has to stay.
  await page.setViewportSize({ width: 718, height: 1000 });
  await expect(page.getByText('Ada Byron')).toBeVisible();
  await expect(page.getByRole('columnheader', { name: 'Phone' })).toBeVisible();
  await page.emulateMedia({ media: 'screen' });
  await expect(page.getByRole('columnheader', { name: 'Phone' })).toBeHidden();
});

test('a member who looks at somebody far down returns to the same place, which is then brought up to date', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // Last names run from 100 to 199, all of three digits, so the alphabet puts them in the order of
  // their numbers and `made[81]` is Person 181.
  const made = Array.from({ length: 100 }, (_, index) =>
    makePerson(store, team.$id, { firstName: 'Person', lastName: String(index + 100) }),
  );
  // Runs in the page before its own scripts, so the list finds the alphabetical order in session
  // storage when it starts. The object has to keep the shape in which the page stores its filters.
  await page.addInitScript(() => {
    const filters = { description: '', tag: [], orderBy: 'ALPHABETICAL_ASC' };
    sessionStorage.setItem('people', JSON.stringify({ state: { filters }, version: 0 }));
  });
  await signIn(page, team.owner, `/app/teams/${team.$id}/people`);
  const nameOf = (name: string) => page.getByRole('link', { name, exact: true });
  await expect(async () => {
    // That is 5760 pixels down, where 80 rows of 72 would end. While later parts of the list are
    // missing, the page is shorter and scrolls as far as it can, so this is repeated until the
    // person is in view.
    await page.evaluate(() => window.scrollTo(0, 80 * 72));
    await expect(nameOf('Person 180')).toBeInViewport({ timeout: 300 });
  }).toPass();
  // The real position is noted, not the one asked for, because the return below must hit it
  // exactly.
  const place = await page.evaluate(() => window.scrollY);
  await nameOf('Person 180').click();
  await expect(page.getByRole('heading', { name: 'Person 180' })).toBeInViewport();
  // The person's page must open at its top and not take over the position of the list.
  expect(await page.evaluate(() => window.scrollY)).toBe(0);

  // The new name sorts where the old one did, between 181 and 182, so the update changes a row
  // without moving the others.
  changePerson(store, made[81]!.$id, () => ({ lastName: '181 Smith' }));
  let goOn = () => {};
  const held = new Promise<void>((resolve) => (goOn = resolve));
  await page.route(lists, async (route) => {
    await held;
    await route.continue();
  });
  await page.goBack();
  // The request is still held, so the list has to come from what the page already knows, with the
  // old name. The match is exact: "Person 181 Smith" wouldn't pass here.
  await expect(nameOf('Person 181')).toBeInViewport();
  expect(await page.evaluate(() => window.scrollY)).toBe(place);
  goOn();
  await expect(nameOf('Person 181 Smith')).toBeVisible();
  await page.getByRole('link', { name: 'calls' }).click();
  await expect(page.getByRole('heading', { name: 'Calls' })).toBeInViewport();
  // Coming back by the menu keeps the place as going back does. Pressed once more while the list
  // is open, the same link leads to its top.
  await page.getByRole('link', { name: 'people' }).click();
  await expect(nameOf('Person 180')).toBeInViewport();
  await page.getByRole('link', { name: 'people' }).click();
  await expect(nameOf('Person 100')).toBeInViewport();
});

test('a person is corrected without undoing what others write', async ({ page, team, store, signIn }) => {
  const emails = [at('one@tests.example'), at('two@tests.example')];
  const { $id } = makePerson(store, team.$id, {
    firstName: 'Ada',
    lastName: 'Byron',
    tags: ['contact'],
    emails,
  });
  // Reads the store at each call, so later checks see the present state and not the one at the
  // start.
  const stored = () => store.get(persons, $id)!;
  await signIn(page, team.add('Viewer'), `/app/teams/${team.$id}/persons/${$id}`);
  const dialog = page.getByRole('dialog');

  await page.getByRole('button', { name: 'Edit person' }).click();
  // Blanks are no name: with them, nobody would find the person again.
  await dialog.getByLabel('Last Name').fill('  ');
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(dialog.getByText('Last name is required')).toBeVisible();
  await dialog.getByLabel('Last Name').fill('King');
  await dialog.getByRole('combobox', { name: 'Record Type' }).click();
  await page.getByRole('option', { name: 'Client' }).click();
  // A colleague writes while the dialog is open with the old first name in it. Saving must carry
  // over the last name and the tag that were changed here, and leave the colleague's first name
  // and number alone: Augusta King.
  changePerson(store, $id, () => ({ firstName: 'Augusta', phoneNumbers: [at('+442079460001')] }));
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('heading', { name: 'Augusta King' })).toBeVisible();
  await expectAlert(page, 'Person updated successfully');
  await expect(dialog).toBeHidden();

  await page.getByRole('button', { name: 'Edit emails' }).click();
  // Exact, so that other labels with "Email" in them aren't counted. The count is taken anew at
  // each check and follows deleting and undoing.
  const fields = dialog.getByLabel('Email', { exact: true });
  await dialog.getByRole('button', { name: 'Delete' }).first().click();
  await expect(fields).toHaveCount(1);
  // An undone deletion puts the address back in its old place, first of the two, and not at the
  // end.
  await dialog.getByRole('button', { name: 'Undo Delete' }).click();
  await expect(fields.first()).toHaveValue('one@tests.example');
  await dialog.getByRole('button', { name: 'Delete' }).first().click();
  await dialog.getByRole('button', { name: 'Add Another Email' }).click();
  await fields.last().fill('three@tests.example');

  // When the person can't be read afresh, nothing is sent, and what was typed stays.
  const person = `**/persons/${$id}`;
  // All methods are refused here, the reading that comes before a save included.
  await page.route(person, (route) => route.fulfill({ status: 500, json: {} }));
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'An error has occurred, please try again later.');
  await page.unroute(person);
  // The store still has the two addresses from the start, while the dialog keeps its own unsaved
  // state.
  expect(stored().emails).toHaveLength(2);
  await expect(fields.last()).toHaveValue('three@tests.example');

  // A refused save shows on the page what a colleague has added; the next one must not take that for deleted.
  changePerson(store, $id, ({ emails }) => ({ emails: [...emails, at('colleague@tests.example')] }));
  // Now the PUT alone fails and reading works, so the page gets to know the colleague's address
  // although the save is refused.
  await page.route(person, (route) =>
    route.request().method() === 'PUT' ? route.fulfill({ status: 500, json: {} }) : route.continue(),
  );
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('colleague@tests.example')).toBeVisible();
  await page.unroute(person);
  await dialog.getByRole('button', { name: 'Save' }).click();
  await expect(dialog).toBeHidden();
  // From "one" and "two" the member deletes "one" and adds "three", and the colleague adds
  // "colleague". All three changes must be there, along with the tag and the number from before.
  expect(stored()).toMatchObject({
    firstName: 'Augusta',
    tags: ['contact', 'client'],
    emails: ['two', 'three', 'colleague'].map((name) => at(`${name}@tests.example`)),
    phoneNumbers: [at('+442079460001')],
  });

  // Whoever returns to the window sees what was changed meanwhile.
  changePerson(store, $id, () => ({ firstName: 'Ada' }));
  await returnTo(page);
  await expect(page.getByRole('heading', { name: 'Ada King' })).toBeVisible();
});

test('every talk with a person is listed, and note-takers of one talk share a row', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makePerson(store, team.$id, { firstName: 'Ada' });
  const colleague = team.add('Contributor', 'Carl Colleague');
  // The second goes straight into the timestamp, so it needs two digits: 10 gives 10:15:10.
  const hold = (owner: typeof colleague, description: string, second: number, duration: number) =>
    makeMeeting(store, owner, {
      meeting: {
        description,
        status: 'completed',
        startTime: `2025-01-05T10:15:${second}.000Z`,
        duration,
        personIds: [$id],
      },
    });
  // Two members note the same talk, ten seconds apart and with the same person. The longer record,
  // 600 against 60, is expected to lead the row they share.
  hold(team.owner, 'Short copy', 10, 60);
  hold(colleague, 'Whole talk', 20, 600);
  // Names no person and so must not appear on Ada's page.
  makeMeeting(store, team.owner, { meeting: { description: 'With others', status: 'completed' } });
  await page.setViewportSize({ width: 400, height: 800 });
  await signIn(page, team.owner, `/app/teams/${team.$id}/persons/${$id}`);
  await page.getByRole('tab', { name: 'Meetings' }).click();
  // Links are found by their accessible names, and the pattern would also catch the meeting with
  // others if it were listed. The second link expected below has such a name but no text, hence
  // the empty string.
  const links = page.getByRole('table', { name: 'Meetings' }).getByRole('link', { name: /copy|talk|others/ });
  await expect(links).toHaveText(['Whole talk', '']);
  await page.getByRole('button', { name: 'Note-takers' }).click();
  await expect(page.getByRole('link', { name: 'Short copy', exact: true })).toBeVisible();

  // No person has this id. The page must say so, and show no empty table beside it.
  await page.goto(`/app/teams/${team.$id}/persons/${'x'.repeat(24)}`);
  await expect(page.getByText('This person could not be found.')).toBeVisible();
  await expect(page.getByRole('table')).toHaveCount(0);
});

/** Switches on the features that are still behind a flag. */
async function showFields(page: Page): Promise<void> {
  // Set before the page's own scripts run, on each load, so this has to be called before signing
  // in.
  await page.addInitScript(() => localStorage.setItem('showPersonRecords', 'true'));
}

test('an owner decides what is kept on persons', async ({ page, team, store, signIn }) => {
  const suggested = (key: string) => SUGGESTED_FIELDS.find((field) => field.key === key)!;
  // The order counts: later checks compare the team's fields as a list, and the other owner below
  // removes the first.
  saveFields(store, team.$id, [suggested('notice-period'), suggested('private-number'), suggested('skills')]);
  await showFields(page);
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/configure-person-records`);
  const dialog = page.getByRole('dialog');
  const rows = page.getByRole('table', { name: 'Person fields' }).getByRole('row');
  const fields = () => fieldsOf(store, team.$id);

  await page.getByRole('button', { name: 'Add', exact: true }).click();
  // A field that the team already has isn't offered again.
  await expect(page.getByRole('option', { name: 'Notice Period' })).toHaveCount(0);
  await page.getByRole('option', { name: 'Languages' }).click();
  // Renames the suggestion while adding it. The label becomes "Speaks" and the key stays
  // "languages", as the check of the stored fields shows.
  await dialog.getByRole('combobox').fill('Speaks');
  // The help stands in the field's label, and still isn't left for the field.
  const help = dialog.getByRole('img', { name: 'Help' }).first();
  await help.click();
  await expect(help).toBeFocused();
  await page.getByRole('tooltip').getByRole('button', { name: 'close' }).click();
  await dialog.getByRole('button', { name: 'Add Field' }).click();
  // One row of headings and four fields: the three from the start and the one just added.
  await expect(rows).toHaveCount(5);

  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await dialog.getByRole('combobox').fill('Shoe');
  await page.getByRole('option', { name: 'Create a New Field with Your Input' }).click();
  // Blanks don't count as a label, so the field can't be added yet.
  await dialog.getByLabel('Field Label').fill('  ');
  await expect(dialog.getByRole('button', { name: 'Add' })).toBeDisabled();
  await dialog.getByLabel('Field Label').fill('Shoe Size');
  await dialog.getByLabel('Type of Field').click();
  await page.getByRole('option', { name: 'Number' }).click();
  // Makes the field required, which is stored as `nullable: false`.
  await dialog.getByRole('switch').click();
  await dialog.getByRole('button', { name: 'Add' }).click();
  await expect(rows.last()).toContainText('Shoe Size');
  await expect(rows.last().getByLabel('This field requires a value')).toBeVisible();

  // Persons' values outlive the edit of a dropdown, and a phone number stays one.
  await page.getByRole('button', { name: 'Edit Notice Period' }).click();
  // One option to a line. "Two Weeks" was there before and has to keep its value "14 days", which
  // persons may already hold; the new "Half a Year" gets a value made from its label.
  await dialog.getByLabel('Picklist Options').fill('Two Weeks\nHalf a Year');
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expect(dialog).toBeHidden();
  await page.getByRole('button', { name: 'Edit Private Number' }).click();
  // Changes whether a value is required and nothing else: the type must still be phoneNumber after
  // the update.
  await dialog.getByRole('switch').click();
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expect(dialog).toBeHidden();
  // Extra properties are allowed in each entry, but the list itself must have exactly these five
  // in this order.
  expect(fields()).toMatchObject([
    { validation: { options: [{ value: '14 days' }, { value: 'half_a_year' }] } },
    { validation: { type: 'phoneNumber', nullable: false } },
    { key: 'skills' },
    { key: 'languages', label: 'Speaks' },
    { label: 'Shoe Size', validation: { type: 'number', nullable: false } },
  ]);

  await page.getByRole('button', { name: 'Manage Fields' }).click();
  await page.getByRole('checkbox', { name: 'Speaks' }).check();
  await page.getByRole('checkbox', { name: 'Shoe Size' }).check();
  // Locking is a draft until Save. The store is changed in between, so that saving meets fields
  // other than those the page has loaded.
  await page.getByRole('button', { name: 'Lock' }).click();
  // Another owner has been here since.
  saveFields(store, team.$id, [...fields().slice(1), suggested('resume')]);
  await page.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'Changes saved successfully');
  // A locked field gives true, an open one its key. The other owner removed "notice-period" and
  // added "resume", and both must outlast the save, with the locks on "Speaks" and "Shoe Size"
  // alone.
  expect(fields().map(({ key, lock }) => lock || key)).toEqual([
    'private-number',
    'skills',
    true,
    true,
    'resume',
  ]);
  await page.getByRole('button', { name: 'Manage Fields' }).click();
  await page.getByRole('checkbox', { name: 'Select all fields' }).check();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  // The five are those listed above, so locked fields can be deleted as well, and so can the one
  // that another owner added.
  await dialog.getByRole('button', { name: 'Delete 5 Fields' }).click();
  await expectAlert(page, '5 field(s) deleted successfully');
  expect(fields()).toEqual([]);
});

test('values of every type are kept on a person', async ({ page, team, store, signIn }) => {
  // The first ten suggestions are the ten fields filled in below; the salary is edited twice.
  saveFields(store, team.$id, SUGGESTED_FIELDS.slice(0, 10));
  const { $id } = makePerson(store, team.$id, { firstName: 'Ada' });
  await showFields(page);
  await signIn(page, team.add('Viewer'), `/app/teams/${team.$id}/persons/${$id}`);
  await page.getByRole('tab', { name: 'Details' }).click();
  const dialog = page.getByRole('dialog');
  const choose = async (name: string) => page.getByRole('option', { name }).click();
  // A row holds the field's label, the way to fill its dialog, and the text that the page shows
  // afterwards. The steps are functions because they can run only once the loop has opened the
  // dialog.
  const inputs: [label: string, give: () => Promise<void>, shown: string][] = [
    ['Current Employer', () => dialog.getByRole('textbox').fill('Acme'), 'Acme'],
    [
      'Expected Salary',
      () => dialog.getByLabel('Expected Salary').pressSequentially('180 000'),
      'USD 180000',
    ],
    [
      'Expected Salary',
      async () => {
        // The amount isn't typed again: 180000 must stay as saved in the step before when the
        // currency alone changes.
        await dialog.getByRole('combobox', { name: 'Currency' }).click();
        await choose('EUR');
      },
      'EUR 180000',
    ],
    ['Years of Experience', () => dialog.getByRole('textbox').fill('12.50'), '12.5'],
    ['Willing to Relocate', () => dialog.getByLabel('Yes').check(), 'Yes'],
    [
      'Available From',
      async () => {
        await dialog.getByRole('textbox').click();
        // Month and year come first, since the button for the day belongs to the month that is
        // shown.
        await page.getByRole('combobox', { name: 'Month' }).selectOption('January');
        await page.getByRole('combobox', { name: 'Year' }).selectOption('2030');
        await page.getByRole('button', { name: /January 5/ }).click();
      },
      'Jan 05, 2030',
    ],
    [
      'Notice Period',
      async () => {
        await dialog.getByRole('combobox').click();
        // The option is chosen by its label and shown by its value, so "Two Weeks" turns into "14
        // days".
        await choose('Two Weeks');
      },
      '14 days',
    ],
    [
      'Languages',
      async () => {
        await dialog.getByRole('combobox').click();
        // The list must stay open after the first choice, as it isn't opened again for the second.
        // The two are shown in the order chosen and read without a blank between them.
        await choose('French');
        await choose('English');
      },
      'FrenchEnglish',
    ],
    ['Skills', () => dialog.getByRole('textbox').fill('  Python   Spark '), 'Python Spark'],
    ['Private Number', () => dialog.getByRole('textbox').fill('(202) 555-0123'), '+12025550123'],
    [
      'Resume',
      async () => {
        // Made in memory, with a dash outside ASCII in its name, which has to come back unchanged
        // on the page and in the download.
        const file = { name: 'Ada – CV.txt', mimeType: 'text/plain', buffer: Buffer.from('Mathematics') };
        await dialog.getByLabel('Document', { exact: true }).setInputFiles(file);
      },
      'Ada – CV.txt',
    ],
  ];
  for (const [label, give, shown] of inputs) {
    // The id of a row is made from its label: "Years of Experience" becomes
    // "person-field-years-of-experience".
    const row = page.locator(`#person-field-${label.toLowerCase().replaceAll(' ', '-')}`);
    await row.hover();
    await row.getByRole('button', { name: 'Edit' }).click();
    await give();
    await dialog.getByRole('button', { name: 'Save' }).click();
    // The next round uses the same locator for its own dialog, so this one must be gone before.
    await expect(dialog).toBeHidden();
    await expect(row.getByRole('definition')).toHaveText(shown);
  }

  const resume = page.locator('#person-field-resume');
  // Listening starts before the press, or a quick download could be missed.
  const download = page.waitForEvent('download');
  await resume.hover();
  await resume.getByRole('button', { name: 'Download file' }).click();
  expect((await download).suggestedFilename()).toBe('Ada – CV.txt');
  await resume.getByRole('button', { name: 'Delete file' }).click();
  await expect(resume.getByRole('definition')).toHaveText('—');
  // Deleting the file must take the document off the person too, and not just empty the field that
  // showed it.
  expect(store.get(persons, $id)?.documents).toEqual([]);
});
