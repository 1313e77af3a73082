import type { Page } from '@playwright/test';
import { meetingContents } from '../service/meetings/meetings.ts';
import { endSessions } from '../service/server/sessions.ts';
import type { Store } from '../service/server/store.ts';
import type { Member } from '../service/teams/make-team.ts';
import { addSampleCallerIds } from '../service/telephony/sample.ts';
import { expect, openWithin, PASSWORD, test } from './fixtures.ts';
import { button, makeReviewed, noteField, showNotes } from './reviewed-meeting.ts';

const coverOf = (page: Page) => page.getByRole('dialog', { name: 'Please sign in again' });

/** Lets the member's session end just before the service gets the next request to this address. */
const endSessionAt = (page: Page, address: RegExp, store: Store, { accountId }: Member) =>
  page.route(
    address,
    (route) => {
      endSessions(store, accountId);
      return route.continue();
    },
    { times: 1 },
  );

async function signInAgain(page: Page): Promise<void> {
  await page.getByPlaceholder('Enter password').fill(PASSWORD);
  await page.keyboard.press('Enter');
}

/** All that lies in the clipboard, in every form that another program could take. */
const readClipboard = (page: Page) =>
  page.evaluate(async () => {
    const [item] = await navigator.clipboard.read();
    const forms = (item?.types ?? []).map(async (type) => (await item!.getType(type)).text());
    return (await Promise.all(forms)).join();
  });

test('the page behind the sign-in can’t be copied or heard', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { $id, address } = await makeReviewed(store, team);
  await signIn(page, team.owner, '/app/calls');
  await openWithin(page, address);
  await showNotes(page);
  await noteField(page, 'Notice').fill('Six weeks');
  await button(page, 'Play the recording').click();
  const isSilent = () =>
    page.evaluate(() => [...document.querySelectorAll('audio')].every(({ paused }) => paused));
  await expect.poll(isSilent).toBe(false);
  await endSessionAt(page, /\/notes\/\w+$/, store, team.owner);
  await button(page, 'Save & Update').click();

  await expect(coverOf(page)).toBeVisible();
  await expect.poll(isSilent).toBe(true);
  await expect(page).toHaveTitle('Please sign in again | Noterra');
  await page.mouse.click(40, 400);
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+c');
  const copied = await readClipboard(page);
  expect(copied).toContain('Your session has ended');
  expect(copied).not.toMatch(/170k|Six weeks|Ada/);

  await page.goBack();
  const question = page.getByRole('dialog', { name: 'Discard your changes?' });
  await question.getByRole('button', { name: 'Keep Editing' }).click();
  await signInAgain(page);
  await expect(noteField(page, 'Notice')).toHaveText('Six weeks');
  await expect.poll(() => store.get(meetingContents, $id)?.meetingNotes?.[1]?.combinedNote).toContain('Six');
});

test('words are dropped behind the sign-in only where their own member says so', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  await button(page, 'Start A Meeting').click();
  const text = page.getByRole('textbox', { name: /^Notes for/ });
  await text.fill('First');
  const live = new URL(page.url()).pathname;
  const saved = () => store.get(meetingContents, live.split('/').at(-1)!)?.meetingNotes?.[0]?.manualNote;
  await expect.poll(saved).toBe('<p>First</p>');
  const discard = async () => {
    await button(page, 'Leave without saving').click();
    await button(page, 'Discard').click();
  };
  endSessions(store, team.owner.accountId);
  await text.fill('Second');
  await discard();
  await expect(page).toHaveURL('/login');
  await signIn(page, team.owner, live);
  await expect(text).toHaveText('First');

  endSessions(store, team.owner.accountId);
  await text.fill('Third');
  await expect(coverOf(page)).toBeVisible();
  const other = await context.newPage();
  await signIn(other, team.add('Admin'), '/app/calls');
  await discard();
  await expect(page).toHaveURL('/app');
  await signIn(other, team.owner, '/app/calls');
  await expect.poll(saved).toBe('<p>Third</p>');
});

test('logging out waits for words that are being saved', async ({ page, team, store, signIn }) => {
  await signIn(page, team.owner);
  await button(page, 'Start A Meeting').click();
  const text = page.getByRole('textbox', { name: /^Notes for/ });
  await expect(text).toBeVisible();
  const meetingId = new URL(page.url()).pathname.split('/').at(-1)!;
  const saved = () => store.get(meetingContents, meetingId)?.meetingNotes?.[0]?.manualNote;
  const loggingOut = Promise.withResolvers<void>();
  await page.route(/\/notes\/\w+$/, async (route) => {
    await loggingOut.promise;
    await route.continue();
  });
  let savedAtEnd: ReturnType<typeof saved>;
  await page.route(/session/, (route) => {
    if (route.request().method() === 'DELETE') savedAtEnd = saved();
    return route.continue();
  });
  await text.fill('Knows Ada');
  await page.getByRole('link', { name: 'Logo' }).click();
  await button(page, team.owner.name).click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  loggingOut.resolve();
  await expect(page).toHaveURL('/login');
  expect(savedAtEnd).toBe('<p>Knows Ada</p>');
});

test('the sign-in can be put off while something is recorded', async ({ page, team, store, signIn }) => {
  await signIn(page, team.owner);
  await button(page, 'Start A Meeting').click();
  await button(page, 'Record with Microphone').click();
  const isRecording = () =>
    expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  await isRecording();
  endSessions(store, team.owner.accountId);
  await page.getByRole('textbox', { name: /^Notes for/ }).fill('Knows Ada');
  await expect(page.getByText('You have been signed out, but your recording goes on.')).toBeVisible();
  const live = page.url();
  for (const putOff of [() => button(page, 'Later').click(), () => page.goBack()]) {
    await button(page, 'Sign In').click();
    await expect(coverOf(page)).toBeVisible();
    await putOff();
    await expect(coverOf(page)).toBeHidden();
    await isRecording();
    expect(page.url()).toBe(live);
  }
  await button(page, 'Sign In').click();
  await signInAgain(page);
  await isRecording();
  await expect(button(page, 'Sign In')).toBeHidden();

  await openWithin(page, '/app/calls');
  await button(page, 'Go Back').click();
  await expect(page.getByText('The recording ended when the page was left.')).toBeVisible();
  await expect(button(page, 'Go Back')).toBeHidden();
  await button(page, 'Go On Recording').click();
  await isRecording();
});

test('a question, a chosen file and a dialled number outlast the session, but are nothing for the next member', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  const { address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  const prompt = page.getByRole('textbox', { name: 'Ask anything about this meeting...' });
  const answers = page.getByRole('article', { name: 'Answer' });
  await prompt.fill('What does she earn?');
  await endSessionAt(page, /chat\/message$/, store, team.owner);
  await prompt.press('Enter');
  await signInAgain(page);
  await expect(answers).toHaveCount(1);

  await page.getByRole('tab', { name: 'Attachments' }).click();
  await button(page, 'Add an attachment').click();
  const file = { name: 'Job.txt', mimeType: 'text/plain', buffer: Buffer.from('An editor') };
  await page.locator('input[type=file]').setInputFiles(file);
  await endSessionAt(page, /upload-context$/, store, team.owner);
  await button(page, 'Add').click();
  await signInAgain(page);
  await button(page, 'Add').click();
  await expect(page.getByText('By: Olga Owner')).toBeVisible();

  await openWithin(page, '/app/calls');
  await button(page, 'Open dialer').click();
  const number = page.getByPlaceholder('Enter number');
  await number.fill('2015550123');
  const other = await context.newPage();
  await signIn(other, team.add('Admin', 'Ada Admin'), '/app/calls');
  await signInAgain(page);
  await expect(number).toHaveValue(/555/);
  await page.keyboard.press('Escape');

  // The tab shows another site while somebody else signs in.
  await page.goto('about:blank');
  await signIn(other, team.add('Admin', 'Nora Next'), address);
  await page.goto(address);
  await expect(prompt).toBeVisible();
  await expect(page.getByText('What does she earn?')).toBeHidden();
});
