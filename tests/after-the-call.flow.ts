import type { Page } from '@playwright/test';
import { writeDocuments } from '../service/documents/documents.ts';
import { recordValues } from '../service/integrations/record-fields.ts';
import { connections } from '../service/integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeetingType } from '../service/meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../service/meetings/meetings.ts';
import { publishedDocuments } from '../service/meetings/published-documents.ts';
import { mails } from '../service/server/mail.ts';
import type { Store } from '../service/server/store.ts';
import { expect, expectAlert, type TestTeam, test } from './fixtures.ts';
import { makeNote } from './make-note.ts';

/** A meeting that was held and analysed, with its documents and two candidates to link it to. */
async function makeFinished(store: Store, team: TestTeam) {
  const [ada, grace] = ['Ada Byron', 'Grace Hopper'].map((name, index) => {
    const record = {
      teamId: team.$id,
      number: String(index),
      system: 'bullhorn',
      type: 'candidate',
      name,
    } as const;
    store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
    return contactIdOf(record);
  });
  const documentTemplates = [
    { name: 'Profile', value: '<h2>[Name]</h2><p>[Pay]</p>', upload: false, email: false },
  ];
  const { $id: meetingTypeId } = makeMeetingType(store, team.owner, { name: 'Screening', documentTemplates });
  const meeting = makeMeeting(store, team.owner, {
    meeting: {
      description: 'Screening with Ada',
      status: 'completed',
      externalContactId: ada,
      meetingTypeId,
    },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: '<p>Earns $155,000. Wants $170,000.</p>' })],
      speechData: ['I could start in May.', 'I want $170,000.'].map((text, index) => ({
        speaker: 'Ada Byron',
        text,
        start: index * 1000,
        end: index * 1000 + 900,
      })),
    },
  });
  await writeDocuments({ store, settings: {} }, meeting);
  return { $id: meeting.$id, ada, grace, address: `/app/teams/${team.$id}/meetings/${meeting.$id}/history` };
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

test('a question is answered, stopped, rated and copied, and the conversation lasts until it is cleared', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { address } = await makeFinished(store, team);
  await signIn(page, team.owner, address);
  const answers = page.getByRole('article', { name: 'Answer' });
  const prompt = page.getByRole('textbox', { name: 'Ask anything about this meeting...' });
  await button(page, 'Which salary was mentioned?').click();
  await expect(answers).toContainText('Wants $170,000.');

  let answer = Promise.withResolvers<void>();
  await page.route(/chat\/message$/, async (route) => {
    await answer.promise;
    await route.continue().catch(() => {});
  });
  await prompt.fill('Bananas?');
  await prompt.press('Enter');
  await expect(page.getByText('This may take a few seconds...')).toBeVisible();
  await prompt.fill('When can she start?');
  await prompt.press('Enter');
  await expect(prompt).toHaveValue('When can she start?');
  await button(page, 'Stop').press('Enter');
  await expect(prompt).toBeFocused();
  answer.resolve();
  // "Stop" comes up under the second press.
  await button(page, 'Send').dblclick();
  await expect(answers).toHaveCount(2);
  await expect(answers.last()).toContainText('I could start in May.');

  // One looks elsewhere while the answer is on its way.
  answer = Promise.withResolvers();
  await prompt.fill('And then?');
  await prompt.press('Enter');
  await page.getByRole('link', { name: 'Logo' }).click();
  await expect(page).toHaveURL('/app');
  await page.goBack();
  await expect(button(page, 'Stop')).toBeVisible();
  answer.resolve();
  await expect(answers).toHaveCount(3);

  await answers.last().getByRole('button', { name: 'Good answer' }).click();
  await expect(answers.last().getByLabel('Rated as good')).toBeVisible();
  await answers.last().getByRole('button', { name: 'Copy answer' }).click();
  await expectAlert(page, 'Message Copied');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('I could start in May.');

  await page.reload();
  await expect(answers).toHaveCount(3);
  await button(page, 'Clear chat').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Clear Chat' }).click();
  await expect(button(page, 'Which salary was mentioned?')).toBeVisible();
});

test('only ticked values reach the linked record, and each record has its own fields', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, ada, grace, address } = await makeFinished(store, team);
  const valuesOf = (contactId: string) => store.first(recordValues, { teamId: team.$id, contactId })?.values;
  await signIn(page, team.owner, address);
  await openTab(page, 'Database Fields');
  const row = (name: string) => page.getByRole('group', { name });
  await expect(page.getByRole('checkbox', { name: /Select all/ })).toHaveAccessibleName(
    'Select all (3 selected)',
  );

  const correct = async (name: string, value: string) => {
    await row(name).hover();
    await button(page, `Edit ${name}`).click();
    const input = page.getByRole('textbox', { name });
    await input.fill(value);
    await expect(input).toHaveValue(value);
    await button(page, 'Update').click();
  };
  await correct('Desired Salary', '175 000');
  await correct('General Comments', 'Call after two\nHas a dog');
  await row('Current Salary').getByRole('checkbox').uncheck();
  // Nothing is proposed for it, so that it isn't among the fields that are updated.
  await row('Skills').getByRole('checkbox').check();
  const system = store.insert(connections, { teamId: team.$id, key: 'bullhorn', status: 'error' });
  await page.reload();
  await openTab(page, 'Database Fields');
  await expect(page.getByText('Your ATS is disconnected.')).toBeVisible();
  // The list comes by itself once it can be read.
  store.update(connections, system.$id, { status: 'connected' });
  await expect(row('Desired Salary')).toContainText('175000');

  await page.route(/\/fields$/, (route) => route.abort());
  await button(page, 'Save and Update').click();
  await expectAlert(page, "Noterra can't be reached");
  await expect(row('Desired Salary')).toContainText('175000');
  await page.unroute(/\/fields$/);
  await button(page, 'Save and Update').dblclick();
  await expectAlert(page, '2 fields updated successfully.');
  expect(valuesOf(ada!)).toEqual({
    desiredSalary: { amount: 175_000, currency: 'USD', timeframe: 'yearly' },
    dateAvailable: 'In May',
  });
  await expect(row('Desired Salary').getByRole('deletion')).toHaveText('175000');
  await expect(row('Desired Salary').getByRole('insertion')).toHaveText('—');
  await expect(row('General Comments')).toContainText('Call after two Has a dog');

  // A colleague has linked the meeting to somebody else.
  store.update(meetings, $id, { externalContactId: grace });
  await button(page, 'Save and Update').click();
  await expectAlert(page, 'linked to another record');
  await page.reload();
  await openTab(page, 'Database Fields');
  await expect(row('Desired Salary').getByRole('insertion')).toHaveText('170000');
  expect(valuesOf(grace!)).toBeUndefined();
});

test('documents are written, rewritten, sent and deleted, and nothing typed is lost', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { $id, address } = await makeFinished(store, team);
  const stored = () => store.get(meetingContents, $id)?.documents.map(({ name, text }) => [name, text]);
  await signIn(page, team.owner, address);
  // Leaves a page to step to.
  await page.getByRole('link', { name: 'Logo' }).click();
  await expect(page).toHaveURL('/app');
  await page.goBack();
  await openTab(page, 'Follow-up Material');
  const card = (name: string) => page.getByRole('article', { name });
  const dialog = page.getByRole('dialog');
  const text = dialog.getByRole('textbox', { name: 'Profile' });

  await card('Profile').getByRole('button', { name: 'Edit' }).click();
  await expect(text).toHaveText('Ada Byron$170,000');
  await dialog.getByPlaceholder('Ask Noterra AI').fill('Sing it');
  await page.keyboard.press('Enter');
  await expect(dialog.getByRole('alert')).toContainText('can’t make this one by itself');
  await dialog.getByPlaceholder('Ask Noterra AI').fill('Replace Ada Byron with Ada Łukasz');
  const typedNext = Promise.withResolvers<void>();
  await page.route(/documents\/regenerate$/, async (route) => {
    await typedNext.promise;
    await route.continue();
  });
  await page.keyboard.press('Enter');
  await dialog.getByPlaceholder('Ask Noterra AI').fill('Thank her');
  typedNext.resolve();
  await expect(text).toContainText('Ada Łukasz');
  await expect(dialog.getByPlaceholder('Ask Noterra AI')).toHaveValue('Thank her');
  await page.keyboard.press('Escape');
  await button(page, 'Keep Editing').click();
  await page.setViewportSize({ width: 800, height: 900 });
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(1);
  await page.evaluate(() => history.forward());
  await expectAlert(page, 'What you typed would be lost');
  await page.setViewportSize({ width: 1280, height: 800 });
  await expect(text).toContainText('Ada Łukasz');
  await page.route(/documents\/upload$/, (route) => route.abort());
  await button(page, 'Update').click();
  await expectAlert(page, "Noterra can't be reached");
  await expect(text).toContainText('Ada Łukasz');
  await page.unroute(/documents\/upload$/);
  await button(page, 'Update').dblclick();
  await expectAlert(page, 'Successfully updated');
  expect(stored()).toEqual([['Profile', expect.stringContaining('Ada Łukasz')]]);

  const sync = async () => {
    await card('Profile').getByRole('button', { name: 'Edit' }).click();
    await expect(text).toContainText('Ada Łukasz');
    await button(page, 'Sync').click();
    await expect(text).toContainText('Ada Byron');
  };
  await sync();
  await button(page, 'Cancel').click();
  await card('Profile').getByRole('button', { name: 'Copy' }).click();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain('Ada Łukasz');
  await sync();
  await button(page, 'Update').click();
  await expectAlert(page, 'Successfully updated');
  expect(stored()).toEqual([['Profile', expect.stringContaining('Ada Byron')]]);

  await button(page, 'create document').click();
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Profile');
  await dialog.getByRole('textbox', { name: 'Template' }).fill('Asks for: [Pay]');
  await button(page, 'Create').click();
  await expect(dialog).toContainText('This meeting already has a document of this name');
  await dialog.getByRole('textbox', { name: 'Name' }).fill('Offer – 1/2?');
  await button(page, 'Create').click();
  await expect(card('Offer – 1/2?')).toBeVisible();

  const download = page.waitForEvent('download');
  await card('Offer').getByRole('button', { name: 'Download as pdf' }).click();
  expect((await download).suggestedFilename()).toBe('Offer – 1_2_.pdf');
  await card('Offer').getByRole('button', { name: 'Email this document to yourself.' }).click();
  await expectAlert(page, 'Follow-up material sent to your email');
  expect(store.first(mails, { to: team.owner.email })?.text).toBe('Asks for: $170,000');
  await card('Offer').getByRole('button', { name: 'Publish' }).click();
  await expect.poll(() => store.find(publishedDocuments, { meetingId: $id })).toHaveLength(1);
  store.update(meetings, $id, { private: true });
  await card('Offer').getByRole('button', { name: 'Publish' }).click();
  await expectAlert(page, 'This meeting is private');

  await card('Offer').getByRole('button', { name: 'Edit' }).click();
  await button(page, 'Delete').click();
  await expect(card('Offer')).toBeHidden();
  await button(page, 'Regenerate all').click();
  await button(page, 'Regenerate').click();
  await expectAlert(page, 'All Follow-Up Materials regenerated successfully.');
  expect(stored()).toHaveLength(1);
});
