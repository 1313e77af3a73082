import type { Page } from '@playwright/test';
import { trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeeting, meetingContents, meetings } from '../service/meetings/meetings.ts';
import { makePerson } from '../service/people/persons.ts';
import { readTalk } from '../service/recordings/sample-talk.ts';
import { callerIds, memberships } from '../service/server/records.ts';
import { readSettings } from '../service/server/settings.ts';
import { phoneCalls } from '../service/telephony/phone-calls.ts';
import { addSampleCallerIds } from '../service/telephony/sample.ts';
import { endpoints } from '../src/core/api/endpoints.ts';
import { formatTime } from '../src/ui/dates.ts';
import { expect, expectAlert, openWithin, test } from './fixtures.ts';
import { button, makeReviewed, showNotes } from './reviewed-meeting.ts';
import { countOpenMicrophones, watchMicrophones } from './sound.ts';

const OUTBOX = `http://localhost:${readSettings().port}/outbox`;
const callWindow = (page: Page) => page.getByRole('region', { name: 'Active call' });

async function dial(page: Page, digits: string) {
  await page.getByRole('button', { name: 'Open dialer' }).click();
  for (const digit of digits) {
    await page.getByRole('button', { name: new RegExp(`^Dial ${digit}( |$)`) }).click();
  }
  await page.getByRole('button', { name: 'Start call' }).click();
}

test('a call from the dial pad is recorded into its meeting, and stands in the log like a busy one', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  await signIn(page, team.owner);
  await dial(page, '6175550199');
  await expectAlert(page, /could not be reached/);

  await dial(page, '6175550100');
  const window = callWindow(page);
  // It rings for two seconds.
  await expect(window.getByRole('timer')).toHaveText(/0[3-9]|[1-5]\d$/);
  // Pressed twice, it doesn't become its opposite again.
  await window.getByRole('button', { name: 'Pause call' }).dblclick({ delay: 150 });
  await window.getByRole('button', { name: 'Record call' }).click();
  // The call goes on wherever the member is.
  await page.getByRole('link', { name: 'calls' }).click();
  await window.getByRole('button', { name: 'End call' }).click();
  await expect(window).toBeHidden();

  await expect(page.getByRole('row', { name: /617 555 0100/ }).getByLabel('Outbound')).toBeVisible();
  await expect(page.getByRole('row', { name: /617 555 0199/ }).getByLabel('Missed Call')).toBeVisible();
  const called = { teamId: team.$id, description: '\u200bNoterra Call: +16175550100' };
  await expect
    .poll(() => store.first(meetings, called))
    .toMatchObject({
      status: 'completed',
      tags: ['outbound_phone', 'phone', 'audio'],
    });
  // The meeting is that call: list, call log and player tell the same length.
  const { $id: meetingId, duration } = store.first(meetings, called)!;
  expect(store.first(phoneCalls, { meetingId })?.callDuration).toBe(duration);
  await page.goto(`/app/teams/${team.$id}/meetings/${meetingId}/history`);
  await expect(page.getByText(`/${formatTime(duration)}`)).toBeVisible();
});

test('the transcript of a call holds what people say, and nothing of what machines do', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  // Somebody talks on the other side, of recording the call, too.
  const body = readTalk('phone-screen.webm');
  const headers = { 'access-control-allow-origin': '*' };
  await page.route('**/line/voice', (route) => route.fulfill({ body, contentType: 'audio/webm', headers }));
  await signIn(page, team.owner);
  await dial(page, '6175550100');
  const window = callWindow(page);
  await expect(window.getByRole('timer')).toHaveText(/2[4-9]|[3-5]\d$/);
  // The recording is announced again.
  await window.getByRole('button', { name: 'Pause call' }).click();
  await window.getByRole('button', { name: 'Record call' }).click();
  await expect(window.getByRole('timer')).toHaveText(/[345]\d$/);
  await window.getByRole('button', { name: 'End call' }).click();
  const find = () => store.first(meetings, { teamId: team.$id });
  await expect.poll(() => find()?.status).toBe('completed');
  const read = () => {
    const lines = store.get(meetingContents, find()!.$id)?.speechData ?? [];
    return lines.map((line) => line.text).join(' ');
  };
  // A meeting that waits long for its transcript is completed without it. Sound wavers on a busy machine, and single words are
  // misheard then.
  await expect.poll(read).toMatch(/^.{0,20}(Daniel|Olivia)/);
  const text = read();
  expect(text).toMatch(/recording our|instead of typing/);
  expect(text).not.toMatch(/note that|being recorded/);
});

test('a second call rings with its name, and the first has its window back afterwards', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  store.insert(trackingRecords, {
    teamId: team.$id,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Ada Byron',
    emails: [],
    phoneNumbers: ['+16175550101'],
  });
  await signIn(page, team.owner);
  await dial(page, '6175550100');
  const window = callWindow(page);
  await expect(window.getByRole('timer')).toBeVisible();

  const outside = await context.newPage();
  await outside.goto(OUTBOX);
  await outside.getByLabel('From').fill('+16175550101');
  await outside.getByLabel('To').selectOption(own.$id);
  await outside.getByRole('button', { name: 'Call', exact: true }).click();
  await expect(window).toContainText('Ada Byron');
  await window.getByRole('button', { name: 'Accept call' }).click();
  await window.getByRole('button', { name: 'Open Call' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  // The first call has no place on this page but its window.
  await expect(window).toContainText('+16175550100');
  await page.getByRole('button', { name: 'Dial Pad' }).click();
  await page.getByRole('button', { name: 'Dial 5 JKL' }).click();
  await expect(page.getByLabel('Entered digits')).toHaveValue('5');
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Disconnect Phone' }).click();
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  await window.getByRole('button', { name: 'End call' }).click();
  await expect(window).toBeHidden();

  // Who has hung up is offered the same number again.
  await page.getByRole('button', { name: 'Connect Phone Call' }).click();
  await page.getByRole('button', { name: 'Country: United States' }).click();
  await page.getByPlaceholder('Search...').fill('united k');
  await page.getByRole('menuitem', { name: 'United Kingdom' }).click();
  await page.getByPlaceholder('Enter phone number').fill('+16175550102');
  await page.getByRole('button', { name: 'Call', exact: true }).click();
  await page.getByRole('button', { name: 'Disconnect Phone' }).click();
  await expect(page.getByRole('dialog', { name: 'Connect a Call' })).toBeVisible();
  await expect(page.getByPlaceholder('Enter phone number')).toHaveValue('+1 617 555 0102');
  // It lies over the notes, and has taken no focus.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog', { name: 'Connect a Call' })).toBeHidden();
});

/** Has an outside person call one of the member's numbers, and the member take the call. */
async function beCalled(
  page: Page,
  numberId: string,
  accept = () => callWindow(page).getByRole('button', { name: 'Accept call' }).click(),
) {
  const outside = await page.context().newPage();
  await outside.goto(OUTBOX);
  await outside.getByLabel('From').fill('+16175550101');
  await outside.getByLabel('To').selectOption(numberId);
  await outside.getByRole('button', { name: 'Call', exact: true }).click();
  await accept();
  await outside.close();
}

test('a call is told to those who don’t see it, and taken and ended by keys from within a dialog', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  const { $id } = makePerson(store, team.$id, { firstName: 'Ada' });
  await signIn(page, team.owner, `/app/teams/${team.$id}/persons/${$id}`);
  await page.getByRole('button', { name: 'Edit person' }).click();
  const name = page.getByRole('dialog').getByLabel('Last Name');
  await name.pressSequentially('By');
  await beCalled(page, own.$id, async () => {
    await expect(page.getByRole('alert')).toContainText('Incoming call from Unknown Caller. Press F6');
    await page.keyboard.type('r');
    await page.keyboard.press('F6');
    await page.keyboard.press('Enter');
  });
  const window = callWindow(page);
  await expect(window.getByRole('timer')).toBeVisible();
  await expect(page.getByRole('alert')).toBeHidden();
  await page.keyboard.type('on');
  await expect(name).toHaveValue('Byron');
  await page.keyboard.press('F6');
  await expect(window.getByRole('button', { name: 'End call' })).toBeFocused();
  await page.keyboard.press('F6');
  await expect(name).toBeFocused();
  await page.keyboard.press('F6');
  await page.keyboard.press('Enter');
  await expect(window).toBeHidden();
  await expect(name).toBeFocused();
});

test('a call and the buttons of a dialog can both be used', async ({ page, team, store, signIn }) => {
  addSampleCallerIds(store, team.owner);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  const { address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await showNotes(page);
  await button(page, 'Edit with AI').first().click();
  const save = button(page, 'Save');
  await beCalled(page, own.$id);
  const hangUp = callWindow(page).getByRole('button', { name: 'End call' });
  for (const width of [1600, 1000, 400]) {
    await page.setViewportSize({ width, height: 800 });
    await save.click({ trial: true });
    await hangUp.click({ trial: true });
  }
  await save.click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await hangUp.click();
  await expect(callWindow(page)).toBeHidden();
});

/** Keeps the service from saying what feeds a meeting. */
const holdSources = (page: Page) =>
  page.route('**/sources/active', async (route) => {
    if (route.request().method() !== 'GET') await route.continue();
  });

test('nothing but hanging up ends a call, and its page knows it at once', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  const other = makeMeeting(store, team.owner);
  store.insert(phoneCalls, {
    accountId: team.owner.accountId,
    teamId: team.$id,
    isOver: true,
    fromNumber: '+16175550102',
    toNumber: own.value,
    callTimestamp: new Date().toISOString(),
    callDuration: null,
    callDirection: 'inbound',
    callStatus: 'unknown',
    meetingId: null,
    tags: [],
  });
  await signIn(page, team.owner);
  await beCalled(page, own.$id);
  await holdSources(page);
  const window = callWindow(page);
  await window.getByRole('button', { name: 'Open Call' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();

  await openWithin(page, '/app/calls');
  await expect(page.getByRole('button', { name: 'Call back' })).toBeDisabled();
  await openWithin(page, `/app/teams/${team.$id}/meetings/${other.$id}`);
  await page.getByRole('button', { name: 'Record with Microphone' }).click();
  await expect(page.getByRole('dialog')).toContainText('Your call with +1 617 555 0101 goes on');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Microphone' })).toBeVisible();
  await page.getByRole('button', { name: 'End Recording' }).click();
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  await expect(window.getByRole('timer')).toBeVisible();
  await window.getByRole('button', { name: 'End call' }).click();
  await expect(window).toBeHidden();
});

test('a member learns which colleague has ended their call', async ({ page, team, store, signIn }) => {
  addSampleCallerIds(store, team.owner);
  await signIn(page, team.owner);
  await beCalled(page, store.first(callerIds, { teamId: team.$id, type: 'native' })!.$id);
  await expect.poll(() => store.first(meetings, { teamId: team.$id })).toBeTruthy();
  const { $id } = store.first(meetings, { teamId: team.$id })!;
  const { access } = await team.add('Admin', 'Bob Admin').signIn();
  const path = endpoints.v1.teams.meetings.sources.getActiveSource(team.$id, $id);
  await fetch(`http://localhost:${readSettings().port}${path}`, {
    method: 'DELETE',
    headers: { 'x-access-token': access, 'content-type': 'application/json' },
    body: JSON.stringify({ interrupts: [team.owner.accountId] }),
  });
  await expectAlert(page, 'Bob Admin has ended your phone call.');
  await expect(callWindow(page)).toBeHidden();
});

test('a page that was reloaded during a call says that the call has ended', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  await signIn(page, team.owner);
  await beCalled(page, store.first(callerIds, { teamId: team.$id, type: 'native' })!.$id);
  await callWindow(page).getByRole('button', { name: 'Open Call' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  page.on('dialog', (question) => question.accept());
  await page.reload();
  const notice = page.getByText('The call ended when the page was reloaded.');
  await expect(notice).toBeVisible();
  await page.getByRole('button', { name: 'Record with Microphone' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Microphone' })).toBeVisible();
  await expect(notice).toBeHidden();
});

test('two calls of one meeting can both be ended', async ({ page, team, store, signIn }) => {
  addSampleCallerIds(store, team.owner);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  await signIn(page, team.owner);
  await holdSources(page);
  // The window finds the call's meeting late.
  const { promise: isLate, resolve: find } = Promise.withResolvers<void>();
  await page.route(
    ({ searchParams }) => searchParams.get('limit') === '5' && searchParams.has('fromDate'),
    async (route) => {
      await isLate;
      await route.continue();
    },
  );
  await beCalled(page, own.$id);
  await expect.poll(() => store.first(meetings, { teamId: team.$id })).toBeTruthy();
  const { $id } = store.first(meetings, { teamId: team.$id })!;
  await openWithin(page, `/app/teams/${team.$id}/meetings/${$id}`);
  await page.getByRole('button', { name: 'Connect Phone Call' }).click();
  await page.getByPlaceholder('Enter phone number').fill('+16175550102');
  await page.getByRole('button', { name: 'Call', exact: true }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  const window = callWindow(page);
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  find();
  await expect(window.getByRole('button', { name: 'Open Call' })).toBeEnabled();
  await page.getByRole('button', { name: 'Disconnect Phone' }).click();
  await expect(window).toBeHidden();
  // The first call has taken the second one's place.
  await expect(page.getByRole('button', { name: 'Dial Pad' })).toBeVisible();
  // A press that follows the first too soon is taken for the second half of a double press.
  const hangUp = page.getByRole('button', { name: 'Disconnect Phone' });
  await expect(async () => {
    if (await hangUp.isVisible()) await hangUp.click({ timeout: 1000 });
    await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible({ timeout: 1000 });
  }).toPass();
});

test('a caller ID is verified either way, and a greeting is recorded, heard and removed', async ({
  page,
  context,
  team,
  signIn,
}) => {
  await watchMicrophones(page);
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/general`);
  const outside = await context.newPage();
  await outside.goto(OUTBOX);
  const call = (number: string) => outside.getByRole('article').filter({ hasText: number });
  const enter = async (number: string) => {
    const field = page.getByPlaceholder('Enter phone number');
    await field.fill('');
    await field.fill(number);
  };

  await page.getByRole('button', { name: 'Add new Caller ID' }).click();
  await enter('+12025550188');
  await page.getByRole('button', { name: 'Verify' }).click();
  const code = await page
    .getByRole('dialog')
    .getByText(/^\d{5}$/)
    .innerText();
  await call('+12025550188').getByLabel('Code').fill(code);
  await call('+12025550188').getByRole('button', { name: 'Enter' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Close', exact: true }).last().click();
  await expect(page.getByText('+12025550188')).toBeVisible();

  await page.getByRole('button', { name: 'Try new calling infrastructure' }).click();
  await enter('+12025550189');
  await page.getByRole('button', { name: 'Verify with Telnyx' }).click();
  await page.getByLabel('One-time code').fill(
    await call('+12025550189')
      .getByText(/^\d{5}$/)
      .innerText(),
  );
  await page.getByRole('button', { name: 'Register' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText('+12025550189')).toBeVisible();
  // The next number has moved under the pointer by the second press.
  await page.getByRole('button', { name: 'Delete', exact: true }).first().dblclick({ delay: 150 });
  await expect(page.getByText('+12025550188')).toBeHidden();
  await expect(page.getByText('+12025550189')).toBeVisible();

  await page.getByRole('button', { name: 'Record', exact: true }).click();
  await page.getByRole('button', { name: 'Start Recording' }).dblclick();
  await page.getByRole('button', { name: 'Finish Recording (00:01)' }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('My Voicemail.wav')).toBeVisible();
  expect(await countOpenMicrophones(page)).toBe(0);
  await page.getByRole('button', { name: 'play' }).click();
  await expect(page.getByText('Playing', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'delete', exact: true }).last().click();
  await page.getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByText('My Voicemail.wav')).toBeHidden();
});

test('a call ends when its member is suspended, and both sides hear of it', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const member = team.add('Admin');
  addSampleCallerIds(store, member);
  const { $id } = store.first(callerIds, { accountId: member.accountId, type: 'native' })!;
  await signIn(page, member, '/app/calls');
  const outside = await context.newPage();
  await outside.goto(OUTBOX);
  const number = `+1617555${1000 + (Date.now() % 9000)}`;
  await outside.getByLabel('From').fill(number);
  await outside.getByLabel('To').selectOption($id);
  await outside.getByRole('button', { name: 'Call', exact: true }).click();
  const otherSide = outside.locator('#calls').getByRole('article').filter({ hasText: number });
  const window = callWindow(page);
  // Nobody has told their name.
  await expect(window.getByRole('alert')).toContainText('Incoming call from Unknown Caller.');
  await window.getByRole('button', { name: 'Accept call' }).click();
  await expect(window.getByRole('timer')).toBeVisible();
  await expect(otherSide).toBeVisible();

  store.update(memberships, store.first(memberships, { accountId: member.accountId })!.$id, {
    inactive: true,
  });
  await expectAlert(page, 'Your phone call has ended.');
  await expect(window).toBeHidden();
  await expect(otherSide).toHaveCount(0);
});

test('a caller whom nobody answers hears the greeting and leaves a message', async ({
  page,
  team,
  store,
}) => {
  addSampleCallerIds(store, team.owner);
  await page.goto(OUTBOX);
  const own = store.first(callerIds, { teamId: team.$id, type: 'native' })!;
  // Other tests call from their own numbers.
  const caller = `+1617555${1000 + (Date.now() % 9000)}`;
  await page.getByLabel('From').fill(caller);
  await page.getByLabel('To').selectOption(own.$id);
  await page.getByRole('button', { name: 'Call', exact: true }).click();
  const call = page.locator('#calls').getByRole('article').filter({ hasText: caller });
  await expect
    .poll(() => call.locator('audio').evaluate((audio: HTMLAudioElement) => audio.currentTime))
    .toBeGreaterThan(0);
  await call.getByRole('button', { name: 'Leave a message' }).click();
  await call.getByRole('button', { name: 'Send the message and hang up' }).click();
  await expect(call).toHaveCount(0);
  expect(store.first(phoneCalls, { teamId: team.$id })).toMatchObject({
    tags: ['voicemail'],
    meetingId: expect.any(String),
  });
});
