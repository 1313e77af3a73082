/*
 * Drives the interface in a browser and checks, through the service's store, that sound given to a
 * meeting arrives in its recording without gaps. The fake microphone plays tones that rise by one
 * step each second, so a step tells which second was heard, and a lost or cut stretch shows as a
 * break in the count. A typical test signs in, starts a meeting, records, disturbs something such
 * as the network, session, tab or microphone, and then compares the stored recording's length and
 * tones. The meeting id in the page's address links page and store: it is the key to the meeting,
 * its recording and its contents.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Browser, Locator, Page } from '@playwright/test';
import { BufferTarget } from 'mediabunny';
import { findBrowser } from '../scripts/browser.ts';
import { meetingContents, meetings } from '../service/meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../service/preferences/preferences.ts';
import { cutRecording, DECODED } from '../service/recordings/cut-recording.ts';
import { recordings } from '../service/recordings/recordings.ts';
import { listSent, measureSent } from '../service/recordings/sent-sound.ts';
import { Files } from '../service/server/files.ts';
import { callerIds } from '../service/server/records.ts';
import { sessions } from '../service/server/sessions.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import { addMember, makeTeam } from '../service/teams/make-team.ts';
import { addSampleCallerIds } from '../service/telephony/sample.ts';
import {
  expect,
  expectAlert,
  openDatabasesLate,
  openWithin,
  PASSWORD,
  returnTo,
  type SignIn,
  type TestTeam,
  test,
} from './fixtures.ts';
import { letMinutesPass } from './passed-time.ts';
import {
  countOpenMicrophones,
  keepRecording,
  readLoudness,
  readTones,
  watchMicrophones,
  writeRisingTones,
} from './sound.ts';

/**
 * Length of the microphone's sound and of the file that tests upload. Upload tests tell by it
 * whether the file is in a recording: about 120 seconds or more with it, clearly fewer without it.
 */
const SECONDS = 120;
/**
 * Written while the module loads, because the browser gets the path as a launch argument and needs
 * the file by the time it opens the microphone.
 */
const SOUND = writeRisingTones(path.resolve('data/tones.wav'), SECONDS);

// The flags replace the microphone by a fake device, grant its use without a prompt, and let it
// play the file. Tests that launch a browser of their own have to pass on these options, or they
// would record something else.
test.use({
  launchOptions: {
    executablePath: findBrowser(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-audio-capture=${SOUND}`,
    ],
  },
});

/** What the other side of a call says: tones that are higher than those of the microphone. */
const HIGH = 54;
/**
 * Twenty seconds that begin with step 54. The microphone begins with step 0 and reaches 54 only
 * after 54 seconds, so in a shorter call a step belongs to one side alone.
 */
const OTHER_SIDE = writeRisingTones(path.resolve('data/high-tones.wav'), 20, HIGH);

/** A sound as a chosen file. A browser refuses to send one that another worker has written anew meanwhile. */
const soundFile = (file = SOUND) => ({
  name: path.basename(file),
  mimeType: 'audio/wav',
  buffer: readFileSync(file),
});

/**
 * Matches the requests that add a block to an append blob in Azure Storage. Tests block, delay or
 * count sent sound by this pattern, while requests to the service itself go through.
 */
const APPENDS = /comp=appendblock/;

/**
 * Resolves once the button is pressed, not once sound is being recorded. Where a test depends on a
 * running recording, it waits for that separately.
 */
const record = (page: Page) => page.getByRole('button', { name: 'Record with Microphone' }).click();
const endRecording = (page: Page) => page.getByRole('button', { name: 'End Recording' }).click();
/**
 * Gives an empty string for an address without a meeting instead of failing, so the page has to be
 * at a meeting already, as `startMeeting` makes sure.
 */
const meetingIdOf = (page: Page) => page.url().match(/meetings\/(\w+)/)?.[1] ?? '';

/**
 * The pattern ends with `$`, so the wait is over at the meeting's own page and not at one below
 * it, such as its history. An address ending in `/meetings/abc1` gives `abc1`.
 */
async function startMeeting(page: Page): Promise<string> {
  await page.getByRole('button', { name: 'Start A Meeting' }).click();
  await page.waitForURL(/\/meetings\/\w+$/);
  return meetingIdOf(page);
}

/** Waits until the meeting has been processed and gives its recording: the length and every second's tone. */
async function readRecording(page: Page, store: Store, meetingId: string) {
  // Processing may go on after the page has said that the meeting is completed, so the store is
  // asked repeatedly. If the meeting was completed earlier, this passes at once and the recording
  // is read as it is then; a test that expects a later addition must wait for that itself.
  await expect.poll(() => store.get(meetings, meetingId)?.status).toBe('completed');
  const recording = store.get(recordings, meetingId)!;
  const files = new Files(readSettings(), store);
  // Each tone is a pair of its step and its length in tenths of a second, so `[7, 10]` is step 7
  // heard for one second. The page is needed only to analyse the bytes and need not be the one
  // that recorded them.
  return { ...recording, tones: await readTones(page, await files.read(recording.name)) };
}

/** Bytes that were recorded of a meeting, and have arrived. */
const bytesOf = async (store: Store, meetingId: string) =>
  measureSent(await listSent(new Files(readSettings(), store), meetingId)).recorded;

/** Between the first and the last tone, none is missing or cut. The played sound itself wavers on a busy machine. */
function expectNoGap(tones: [number, number][]): void {
  // The microphone's click, a tenth of a second before the first tone, may sound like another one.
  const whole = tones.slice(tones[0]![1] > 1 ? 1 : 2, -1);
  // Keeps a nearly empty recording from passing for want of anything to compare. With the tones
  // `[0,6] [1,10] [2,10] [3,9] [4,3]`, the partial first and last are cut off and three remain,
  // just enough.
  expect(whole.length).toBeGreaterThan(2);
  // The steps must count up by one from the first whole tone. Steps 1, 2, 3 match; 1, 3, 4 would
  // be compared with 1, 2, 3 and fail, and so would a repeated second.
  expect(whole.map(([step]) => step)).toEqual(whole.map((_, index) => whole[0]![0] + index));
  // A whole tone may last from 7 to 13 tenths. That allows for wavering, but half a lost second
  // fails even though its step is present.
  for (const [, tenths] of whole) expect(Math.abs(tenths - 10)).toBeLessThanOrEqual(3);
}

test('a conversation is recorded from its start to its end', async ({ page, team, store, signIn }) => {
  await signIn(page, team.owner);
  // One list for both kinds of event, so that their order can be checked and not just their
  // number.
  const calls: string[] = [];
  // An append is noted when it has been answered, but the finish when it is sent. If an append
  // were still under way at the finish, it would be listed behind it, and the check of the order
  // below would fail.
  page.on('response', (answer) => {
    if (APPENDS.test(answer.url()) && answer.ok()) calls.push('append');
  });
  page.on('request', (request) => {
    if (request.url().endsWith('/finish')) calls.push('finish');
  });
  const meetingId = await startMeeting(page);
  const pressedAt = Date.now();
  await record(page);
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  await keepRecording(page, 12);
  // An update of the interface has replaced its files meanwhile.
  const scripts = /\/assets\/.*\.js$/;
  // From here on, no further script can be loaded, so ending the recording has to work with the
  // code that the page already holds.
  await page.route(scripts, (route) => route.fulfill({ status: 404 }));
  await endRecording(page);
  await isCompleted(page);
  await page.unroute(scripts);
  // Taken after completion and counted from before the press, so it is longer than the recording
  // can be. Sound that was stored twice would break this upper bound.
  const lasted = (Date.now() - pressedAt) / 1000;

  const { duration, tones } = await readRecording(page, store, meetingId);
  expect(duration).toBeGreaterThan(12.5);
  expect(duration).toBeLessThan(lasted);
  // Sound goes while people talk, and all of it before the end.
  expect(calls.length - 1).toBeGreaterThan(1);
  // `indexOf` finds the first finish. If that is the last entry, there was exactly one, and no
  // append was answered after it: `append, append, finish` gives 2 and 2.
  expect(calls.indexOf('finish')).toBe(calls.length - 1);
  expectNoGap(tones);
  await page.getByRole('button', { name: /^View Meeting/ }).click();
  await expect(page).toHaveURL(new RegExp(`/meetings/${meetingId}/history$`));
  // Not to the steps that would make and record another meeting.
  await page.goBack();
  await expect(page).toHaveURL(/\/app$/);
  expect(store.find(meetings, { teamId: team.$id })).toHaveLength(1);
});

/** Recording of a call, with its sides apart. */
async function readSides(store: Store, meetingId: string): Promise<Buffer> {
  // The cut runs from 0 to the full duration, so nothing is left out. It is made for the sake of
  // `sides`, which puts the member into channel 0 and the other side into channel 1, the order in
  // which the callers read them.
  const { name, duration, sides } = store.get(recordings, meetingId)!;
  const target = new BufferTarget();
  const files = new Files(readSettings(), store);
  await cutRecording(files, name, { from: 0, to: duration, sides }, () => target, DECODED);
  // The target gathers the output in memory, and its buffer is there only once the cut has been
  // finished. It must therefore be read after the await above.
  return Buffer.from(target.buffer!);
}

/** Tones of a side, as lengths in tenths of a second: those of the other side's pitch, and those of the microphone's. */
async function listenTo(page: Page, apart: Buffer, channel: number) {
  // Entries with a negative step are dropped before the split, since they would otherwise be
  // counted as low tones of the microphone.
  const tones = (await readTones(page, apart, channel)).filter(([step]) => step >= 0);
  // The border holds only while the microphone has played less than 54 seconds. After that, its
  // own tones would count as the other side's, so calls in these tests have to stay short.
  const [high, low] = [tones.filter(([step]) => step >= HIGH), tones.filter(([step]) => step < HIGH)];
  const lengthOf = (some: typeof tones) => some.reduce((sum, [, tenths]) => sum + tenths, 0);
  // The other side is recorded from its first word.
  const first = high.find(([, tenths]) => tenths > 3)?.[0];
  // A side without tones has the length 0, and `first` is undefined if no high tone lasted longer
  // than three tenths. Shorter ones are passed over, as a click can be mistaken for a tone.
  return { high: lengthOf(high), low: lengthOf(low), first };
}

test('a call keeps its two sides apart for the service, and plays both with both ears', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addSampleCallerIds(store, team.owner);
  savePreferences(store, memberPreferencesId(team.$id, team.owner.accountId), { playConsentMessage: false });
  // The line's voice is replaced by the high tones, so that a sound which leaks into the wrong
  // channel can be recognised by its pitch.
  await page.route('**/line/voice', (route) => route.fulfill({ path: OTHER_SIDE }));
  await signIn(page, team.owner);
  await page.getByRole('button', { name: 'Open dialer' }).click();
  await page.getByRole('textbox').fill('+16175550100');
  await page.getByRole('button', { name: 'Start call' }).click();
  // Waits for at least the twelfth second. `0:12` fits the first half of the pattern and `0:25`
  // the second, so a busy machine that looks late doesn't miss the moment.
  await expect(page.getByRole('timer')).toHaveText(/1[2-9]|[2-5]\d$/);
  await page.getByRole('button', { name: 'End call' }).click();
  await expect.poll(() => store.first(meetings, { teamId: team.$id })?.status).toBe('completed');
  const { $id } = store.first(meetings, { teamId: team.$id })!;
  const { name } = store.get(recordings, $id)!;
  const files = new Files(readSettings(), store);
  const apart = await readSides(store, $id);
  const [member, other] = [await listenTo(page, apart, 0), await listenTo(page, apart, 1)];
  // Lengths are in tenths of a second: of about twelve seconds, more than five must be heard on
  // the right channel, and less than half a second on the wrong one.
  expect(member.low).toBeGreaterThan(50);
  expect(member.high).toBeLessThan(5);
  expect(other.high).toBeGreaterThan(50);
  expect(other.low).toBeLessThan(5);
  // The very first step of the other side's file must be there. A recording that began a second
  // late would start with 55.
  expect(other.first).toBe(HIGH);

  const [left = 0, right = 0] = await readLoudness(page, apart);
  const played = await readLoudness(page, await files.read(name));
  expect(played).toHaveLength(1);
  // The stored file has one channel that holds the sum of both sides. The precision of 1 allows a
  // deviation below 0.05: with 0.10 on the left and 0.12 on the right, the mix must lie between
  // about 0.209 and 0.231.
  expect(played[0]! / (left + right)).toBeCloseTo(1, 1);
});

test('leaving a recording loads the next page anew when another version has replaced its code', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.owner);
  await startMeeting(page);
  await record(page);
  await keepRecording(page, 1);
  const isGone = /\/assets\/analytics-/;
  // Refuses the code of the page that is opened next, as happens when its file no longer exists
  // under that name.
  await page.route(isGone, (route) => route.fulfill({ status: 404 }));
  // Set up before the navigation, or the reload could be over before anybody waits for it. It also
  // lifts the block once the new document is there, because the reloaded page asks for the same
  // code again and must get it this time.
  const reloaded = page.waitForEvent('domcontentloaded').then(() => page.unroute(isGone));
  await openWithin(page, `/app/teams/${team.$id}/analytics`);
  await reloaded;
  await expect(page.getByRole('heading', { name: 'Analytics' })).toBeVisible();
});

test('nothing is lost while the network is away and the address expires', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  // The two flags lead the appends through three phases: aborted while offline, then one refusal
  // for an expired address, then passed on to storage.
  let isOnline = false;
  let hasExpired = false;
  await page.route(APPENDS, async (route) => {
    if (!isOnline) return route.abort();
    if (hasExpired) return route.continue();
    hasExpired = true;
    // The header that allows any origin matters: without it, the browser would hide a cross-origin
    // answer from the page, which would then see another network failure instead of a 403.
    await route.fulfill({
      status: 403,
      headers: { 'Access-Control-Allow-Origin': '*', 'x-ms-error-code': 'AuthenticationFailed' },
    });
  });
  await record(page);
  await expect(page.getByText('Your recording can’t be uploaded right now.')).toBeVisible();
  await keepRecording(page, 10);
  await endRecording(page);
  // Unsent sound is kept, and the meeting ends as soon as that has arrived.
  await expect(page.getByText('Your meeting has not ended yet.')).toBeVisible();
  expect(store.get(meetings, meetingId)?.status).toBe('created');
  // Changes what the route does from the next attempt on. Nothing is pressed after this, so the
  // page has to try again by itself.
  isOnline = true;
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  // Proves that the refusal was really given. Otherwise the test could pass having covered the
  // lost network alone.
  expect(hasExpired).toBe(true);
  const { duration, tones } = await readRecording(page, store, meetingId);
  expect(duration).toBeGreaterThan(10);
  expectNoGap(tones);
});

test('what a closed page left unsent arrives as soon as its member is back', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await page.route(APPENDS, (route) => route.abort());
  await record(page);
  await keepRecording(page, 4);
  // Leaves the app but stays at its origin, so what the browser stored there is kept. While this
  // image is shown, no code of the app runs, and lifting the block cannot let the old page send
  // the rest itself.
  await page.goto('/favicon/favicon.svg');
  await page.unroute(APPENDS);
  await page.goto('/app');
  // At about eight thousand bytes a second, this is nearly two of the four seconds. None of it
  // could have arrived before, as each append was aborted.
  await expect.poll(() => bytesOf(store, meetingId)).toBeGreaterThan(15_000);
});

test('a tab that is closed has sent what was said until then', async ({ page, team, store, signIn }) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await keepRecording(page, 4);
  // Closes the tab without ending the recording or waiting for an upload. The bytes asked for
  // below are about 3.75 seconds of the four, so hardly more than the last moment may be missing.
  await page.close();
  // A second has about eight thousand bytes.
  await expect.poll(() => bytesOf(store, meetingId)).toBeGreaterThan(30_000);
});

/**
 * The button bears this name while the microphone is connected. The check retries until then, so
 * it serves both to wait for the start and to show that a recording still goes on.
 */
const isRecording = (page: Page) =>
  expect(page.getByRole('button', { name: 'Disconnect Microphone' })).toBeVisible();
const COMPLETED = 'Meeting Succesfully Completed';
/**
 * Tells what the page shows, not that the service has processed the sound. `readRecording` waits
 * for that in the store.
 */
const isCompleted = (page: Page) => expect(page.getByRole('heading', { name: COMPLETED })).toBeVisible();

/** Ends the meeting as another member, on another computer. */
async function endElsewhere(
  browser: Browser,
  signIn: SignIn,
  team: TestTeam,
  meetingId: string,
): Promise<void> {
  // A context of its own has separate cookies and storage, and it stays online when the recording
  // page's context is set offline. Bob's sign-in therefore doesn't replace that of the member who
  // records.
  const context = await browser.newContext();
  const page = await context.newPage();
  await signIn(page, team.add('Admin', 'Bob Admin'), `/app/teams/${team.$id}/meetings/${meetingId}`);
  await endRecording(page);
  // It asks first where the service knows of the other's recording.
  const question = page.getByRole('button', { name: 'Confirm' });
  // Waits for whichever comes first. `isVisible` doesn't wait, so asked earlier it could say no
  // just before the question appears, and the meeting would never be confirmed as ended.
  await expect(question.or(page.getByRole('heading', { name: COMPLETED }))).toBeVisible();
  if (await question.isVisible()) await question.click();
  await isCompleted(page);
  await context.close();
}

test('what was said and typed before the browser died arrives after its next start', async ({
  playwright,
  launchOptions,
  baseURL,
  team,
  store,
  signIn,
}, testInfo) => {
  const profile = testInfo.outputPath('profile');
  // Both starts use the same profile folder, which is where the browser keeps its stored data
  // across the crash. The launch options are passed on because a context launched here doesn't
  // take them from the test's own browser.
  const start = () => playwright.chromium.launchPersistentContext(profile, { ...launchOptions, baseURL });
  const died = await start();
  const page = await died.newPage();
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await isRecording(page);
  // From here on nothing reaches the service, so the note and the sound exist only in the profile
  // when the browser dies.
  await died.setOffline(true);
  await page.getByRole('textbox', { name: 'Notes for General' }).pressSequentially('Earns 90k, wants 100k');
  await keepRecording(page, 3);
  // The wait begins before the crash, since the event could otherwise have passed already.
  const closed = died.waitForEvent('close');
  const browser = await died.browser()!.newBrowserCDPSession();
  // Ends the browser process at once, so the page gets no chance to save anything on closing. The
  // command's answer may never come because the connection breaks with it; that rejection is
  // expected and ignored.
  browser.send('Browser.crash').catch(() => {});
  await closed;

  const next = await start();
  await signIn(await next.newPage(), team.owner);
  // Gives undefined as long as the contents or the note are missing, so the poll goes on instead
  // of failing with an error.
  const readNote = () => store.get(meetingContents, meetingId)?.meetingNotes?.[0]?.manualNote;
  await expect.poll(readNote).toBe('<p>Earns 90k, wants 100k</p>');
  await expect.poll(() => bytesOf(store, meetingId)).toBeGreaterThan(15_000);
  await next.close();
});

test('whoever ends a meeting that a colleague records is asked first, and the colleague learns of it at once', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await keepRecording(page, 3);
  const colleague = await browser.newPage();
  await signIn(colleague, team.add('Admin', 'Bob Admin'), `/app/teams/${team.$id}/meetings/${meetingId}`);
  await endRecording(colleague);
  const question = colleague.getByRole('dialog', { name: 'End the meeting for everybody?' });
  await expect(question).toContainText('Olga Owner may still be talking');
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling must change nothing: the owner's page still records, and the meeting's status in
  // the store is as it was.
  await isRecording(page);
  expect(store.get(meetings, meetingId)?.status).toBe('created');

  // The second press has to ask again, as the first answer was a refusal.
  await endRecording(colleague);
  await question.getByRole('button', { name: 'Confirm' }).click();
  await isCompleted(colleague);
  await expect(page.getByText('Bob Admin has ended the meeting, so it is recorded no longer.')).toBeVisible();
  await isCompleted(page);
  await expect(page.getByText('Bob Admin has ended the meeting named')).toBeVisible();
  // All that was said until then is there.
  const { tones } = await readRecording(page, store, meetingId);
  expectNoGap(tones);
});

test('what was recorded offline joins a meeting that others have ended meanwhile', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  // Registered before the recording starts, so that the first append can't be missed. Once it has
  // been answered, the service holds a beginning to which the offline part can be joined.
  const appended = page.waitForResponse((answer) => APPENDS.test(answer.url()) && answer.ok());
  await record(page);
  await appended;
  await page.context().setOffline(true);
  await keepRecording(page, 4);
  // Only the recording page's context is offline, so the colleague can end the meeting while that
  // page hears nothing of it.
  await endElsewhere(browser, signIn, team, meetingId);
  // The length without the offline part. The final one must exceed it by more than the four
  // seconds spoken offline, which shows that they were added to a meeting already completed.
  const { duration: before } = await readRecording(page, store, meetingId);
  await isRecording(page);

  await page.context().setOffline(false);
  await isCompleted(page);
  const { duration, tones } = await readRecording(page, store, meetingId);
  expect(duration).toBeGreaterThan(before + 4);
  expectNoGap(tones);
});

test('a conversation goes on being recorded after the service has taken its offline page for closed', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  const appended = page.waitForResponse((answer) => APPENDS.test(answer.url()) && answer.ok());
  await record(page);
  await appended;
  await page.context().setOffline(true);
  letMinutesPass(meetingId);
  // Nobody has ended the meeting here. That it becomes completed at all shows that the service has
  // closed it itself after the minutes that were made to pass.
  const { duration: before } = await readRecording(page, store, meetingId);

  // The page learns from this answer what has become of its meeting. Waiting for it makes sure
  // that the next four seconds are recorded after the page knows, not before.
  const isTold = page.waitForResponse(
    (answer) => answer.url().endsWith(`${meetingId}/status`) && answer.ok(),
  );
  await page.context().setOffline(false);
  await isTold;
  await keepRecording(page, 4);
  await isRecording(page);
  await endRecording(page);
  await isCompleted(page);
  // The status is completed already, so `readRecording` alone would return the earlier, shorter
  // recording. The duration shows when the later part has been joined.
  await expect.poll(() => store.get(recordings, meetingId)?.duration).toBeGreaterThan(before + 4);
  const { tones } = await readRecording(page, store, meetingId);
  expectNoGap(tones);
});

test('what a page left unsent when it was closed joins a meeting that has ended', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  // Without the network the recording begins all the same; pressing twice doesn't end it.
  const meetingId = await startMeeting(page);
  // The page must have loaded its recording controls before the network goes, as it couldn't fetch
  // them afterwards.
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Record with Microphone' }).dblclick({ delay: 50 });
  await keepRecording(page, 5);
  await isRecording(page);
  await page.close();
  await endElsewhere(browser, signIn, team, meetingId);
  await expect.poll(() => store.get(meetings, meetingId)?.status).toBe('completed');
  // Nothing was sent before the page closed, so the ended meeting has no recording. Everything
  // that is found later must come from the browser's storage.
  expect(store.get(recordings, meetingId)).toBeUndefined();

  // The new page belongs to the same context and so finds the stored sound of the closed one. A
  // page from `browser.newPage()` would start with empty storage.
  const next = await page.context().newPage();
  await page.context().setOffline(false);
  await next.goto('/app');
  await expectAlert(next, 'The rest of a recording has arrived');
  const { duration, tones } = await readRecording(next, store, meetingId);
  expect(duration).toBeGreaterThan(4.5);
  expectNoGap(tones);
});

/**
 * Needs a member named Carl Contributor in the team. It returns only when the list shows him as
 * suspended, so callers can rely on the change having reached the service. The owner's page has a
 * context of its own, which leaves Carl's session alone.
 */
async function suspendCarl(browser: Browser, signIn: SignIn, team: TestTeam): Promise<Page> {
  const page = await browser.newPage();
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/team-members`);
  await page.getByRole('button', { name: 'Actions for Carl Contributor' }).click();
  await page.getByRole('menuitem', { name: 'Suspend Account' }).click();
  // The menu item only opens the question; this is the button that confirms it.
  await page.getByRole('button', { name: 'Suspend Account' }).click();
  await expect(page.getByRole('row', { name: /Carl Contributor/ })).toContainText('Suspended');
  return page;
}

test('what was said offline still reaches the team of a suspended member, who learns of notes that do not', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.add('Contributor', 'Carl Contributor'));
  const meetingId = await startMeeting(page);
  const appended = page.waitForResponse((answer) => APPENDS.test(answer.url()) && answer.ok());
  await record(page);
  await appended;
  await page.context().setOffline(true);
  // Typed while offline, so the note can't be saved before the suspension. Sound and notes part
  // ways here: the recording is still accepted, while the notes stay on the computer and the
  // member is told so.
  await page.getByRole('textbox', { name: 'Notes for General' }).fill('Knows Ada');
  await keepRecording(page, 4);
  await suspendCarl(browser, signIn, team);
  await page.context().setOffline(false);
  await expect(
    page.getByText('You no longer have access to this team. Your recording goes on'),
  ).toBeVisible();
  await page.getByRole('button', { name: 'Disconnect Microphone' }).click();
  await expect(
    page.getByText(/Notes that could not be saved before are kept on this computer/),
  ).toBeVisible();
  // The poll covers the time in which the recording doesn't exist yet and the optional chain gives
  // undefined. More than five seconds means that the part spoken offline was added to what had
  // arrived before.
  await expect.poll(() => store.get(recordings, meetingId)?.duration).toBeGreaterThan(5);
});

test('a member who is suspended while recording learns it, and the team has what was said and typed', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const carl = team.add('Contributor', 'Carl Contributor');
  await signIn(page, carl);
  const meetingId = await startMeeting(page);
  await record(page);
  await page.keyboard.press('Escape');
  await page.getByRole('textbox', { name: 'Notes for General' }).click();
  await page.keyboard.type('Knows Ada');
  await keepRecording(page, 5);

  // The note was typed and five seconds were recorded before this, all of it online. So here,
  // other than in the test before, the note is expected to reach the team.
  const ownersPage = await suspendCarl(browser, signIn, team);
  await expect(
    page.getByText('You no longer have access to this team. Your recording goes on'),
  ).toBeVisible();
  await isRecording(page);
  await page.getByRole('button', { name: 'Disconnect Microphone' }).click();
  await expect(page.getByRole('heading', { name: 'Your access has ended' })).toBeVisible();
  expect(await page.evaluate(() => window.shownAlerts)).toEqual([]);
  await page.getByRole('button', { name: 'Back to Dashboard' }).click();
  await expect(page.getByText("You're not part of a team.")).toBeVisible();

  // Carl's page has been closed out of the team, so the owner's page analyses the sound.
  const { duration, tones } = await readRecording(ownersPage, store, meetingId);
  expect(duration).toBeGreaterThan(5);
  expectNoGap(tones);
  expect(store.get(meetingContents, meetingId)?.meetingNotes?.[0]?.manualNote).toBe('<p>Knows Ada</p>');
});

test('a session that ends leaves the recording alone until the member has signed in again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await isRecording(page);
  // Opened while the session is still valid, so that the press in `endSession` is the one that
  // meets the missing session.
  await page.getByRole('button', { name: 'Make Meeting Private' }).click();
  // Removing the sessions from the store tells the page nothing by itself. The press afterwards
  // sends a request, whose refusal lets the page know that its member is signed out.
  const endSession = () => {
    for (const { $id } of store.find(sessions, { accountId: team.owner.accountId }))
      store.remove(sessions, $id);
    return page.getByRole('button', { name: 'Make this Meeting Private' }).click();
  };
  // The word on it comes with the next request, whichever that is.
  await endSession();
  await expect(page.getByText('You have been signed out, but your recording goes on.')).toBeVisible();
  const question = page.getByRole('dialog');
  // Declining to sign in must not stop the recording. The sign-in is asked for again when the
  // recording is ended, because the service has to know the member for that.
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
  await keepRecording(page, 4);
  await isRecording(page);
  await endRecording(page);
  await page.getByPlaceholder('Enter password').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await isCompleted(page);
  expect((await readRecording(page, store, meetingId)).duration).toBeGreaterThan(5);
});

test('a file is uploaded once its member has signed in again', async ({ page, team, store, signIn }) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  await dialog.locator('input[type=file]').setInputFiles(soundFile());
  const upload = dialog.getByRole('button', { name: 'Upload and Finish' });
  // The page looks at the file first. What it reads from the service meanwhile would ask for the sign-in, too.
  await upload.click({ trial: true });
  for (const { $id } of store.find(sessions, { accountId: team.owner.accountId }))
    store.remove(sessions, $id);
  // On a busy machine, another request may have asked for the sign-in before the press.
  const signInAgain = async (password: Locator) => {
    await password.fill(PASSWORD);
    await page.getByRole('button', { name: 'Login', exact: true }).click();
  };
  // Playwright runs the handler when the password field appears before an action or a retried
  // check. It covers both moments at which the question can come, before the upload is pressed and
  // after it, and `times` keeps it to a single sign-in.
  await page.addLocatorHandler(page.getByPlaceholder('Enter password'), signInAgain, { times: 1 });
  await upload.click();
  await isCompleted(page);
  // Without a given precision, the length must be within 0.005 seconds of 120, so the file was
  // neither cut nor joined by other sound.
  expect((await readRecording(page, store, meetingId)).duration).toBeCloseTo(SECONDS);
});

test('a member who signs in in another tab leaves the recording to the one who makes it', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await isRecording(page);
  const other = await page.context().newPage();
  // The stranger belongs to a different team. The meeting's id in the address keeps it unique when
  // the test is repeated against the same store.
  const stranger = addMember(store, makeTeam(store, 'Another team'), {
    name: 'Stella Stranger',
    email: `stranger-${meetingId}@tests.example`,
    role: 'Owner',
    password: PASSWORD,
  });
  // Tabs of one context share their cookies, so this sign-in takes the place of the owner's in the
  // recording tab, too.
  await signIn(other, stranger);
  await expect(other.getByRole('button', { name: 'Stella Stranger' }).first()).toBeVisible();
  await expect(page.getByText('You have been signed out, but your recording goes on.')).toBeVisible();
  const text = page.getByRole('textbox', { name: /^Notes for/ });
  await text.fill('Knows Ada');
  await returnTo(page);
  await keepRecording(page, 12);
  await isRecording(page);
  await endRecording(page);
  await page.getByPlaceholder('Enter password').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await isCompleted(page);
  expect((await readRecording(page, store, meetingId)).duration).toBeGreaterThan(12);
  // The note was typed while somebody else was signed in. It must be saved in the owner's meeting
  // after the owner has returned.
  expect(store.get(meetingContents, meetingId)?.meetingNotes?.[0]?.manualNote).toBe('<p>Knows Ada</p>');
});

test('another tab leaves a recording alone, and an uploaded file follows it', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await isRecording(page);
  const other = await page.context().newPage();
  // The same context and address, so the second tab can find out that the first one holds the
  // recording.
  await other.goto(page.url());
  await record(other);
  await expectAlert(other, 'already being recorded in another tab');
  await other.close();
  await keepRecording(page, 4);

  await page.getByRole('button', { name: 'Disconnect Microphone' }).click();
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  const input = dialog.locator('input[type=file]');
  const finish = dialog.getByRole('button', { name: 'Upload and Finish' });
  // Each refused file leaves the button disabled, and the good file afterwards goes into the same
  // input. A refusal therefore must not lock the dialog.
  for (const [content, message] of [
    ['', 'This file is empty.'],
    ['no recording', "can't be read as a recording"],
  ] as const) {
    await input.setInputFiles({ name: 'talk.mp3', mimeType: 'audio/mpeg', buffer: Buffer.from(content) });
    await expect(dialog.getByRole('alert')).toContainText(message);
    await expect(finish).toBeDisabled();
  }
  await input.setInputFiles(soundFile());
  await finish.click();
  await isCompleted(page);
  const { duration, tones, others } = await readRecording(page, store, meetingId);
  expect(others).toEqual([]);
  // The file has 120 seconds, so more than three of the four recorded seconds must have been kept
  // in front of it.
  expect(duration).toBeGreaterThan(SECONDS + 3);
  // The microphone's tones come first and have a count of their own, which starts again with the
  // file. Only the last 120 tones, those of the file, form one unbroken row.
  expectNoGap(tones.slice(-SECONDS));
});

test('an upload that is cancelled leaves the meeting to a recording', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  // A PUT is neither answered nor passed on, so the upload hangs in the middle for as long as the
  // test needs. Other requests to the same address, such as a preflight, continue.
  await page.route(/\/upload\?/, (route) =>
    route.request().method() === 'PUT' ? undefined : route.continue(),
  );
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  await dialog.locator('input[type=file]').setInputFiles(soundFile());
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(dialog.getByRole('progressbar')).toBeVisible();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  // The held requests end with the cancelled upload, and errors of their handlers at this point
  // must not fail the test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await record(page);
  await isRecording(page);
  await keepRecording(page, 2);
  expect(store.get(meetings, meetingId)?.status).toBe('created');
  await endRecording(page);
  await isCompleted(page);
  // With the file in it, the recording would last at least 120 seconds. Staying below 115 shows
  // that the cancelled upload left nothing behind.
  expect((await readRecording(page, store, meetingId)).duration).toBeLessThan(SECONDS - 5);
});

test('a member whose file came after that of a colleague learns that it is not in the meeting', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  // Holds back the first member's file until the test calls `upload`, which settles the order of
  // arrival: chosen first, but received second.
  const { promise: isUploaded, resolve: upload } = Promise.withResolvers<void>();
  await page.route(/\/upload\?/, async (route) => {
    if (route.request().method() === 'PUT') await isUploaded;
    await route.continue();
  });
  // Returns after the press, without waiting for the upload. That allows the first file to be held
  // while the colleague's goes through.
  const uploadFile = async (from: Page, file: ReturnType<typeof soundFile>) => {
    await from.getByRole('button', { name: 'Upload Recording' }).click();
    const dialog = from.getByRole('dialog', { name: 'Upload a Recording' });
    await dialog.locator('input[type=file]').setInputFiles(file);
    await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  };
  await uploadFile(page, soundFile());
  const other = await browser.newPage();
  await signIn(other, team.add('Admin'), `/app/teams/${team.$id}/meetings/${meetingId}`);
  // The colleague's page has its own context and isn't held by the route. Its file lasts 20
  // seconds, so the final length tells which of the two was taken.
  await uploadFile(other, soundFile(OTHER_SIDE));
  await isCompleted(other);
  await expect(page.getByText('Your file is still being uploaded and will be added.')).toBeVisible();
  upload();
  await expectAlert(page, 'A recording was already uploaded to this meeting.');
  await isCompleted(page);
  // Not only must the alert appear, the late file of 120 seconds must also be absent from the
  // recording.
  expect((await readRecording(page, store, meetingId)).duration).toBeLessThan(SECONDS);
});

test('an upload whose page was left is still shown there, and can be given up', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.owner);
  await startMeeting(page);
  // `openWithin` moves inside the app by path, without loading the document anew. A reload would
  // end the upload that is supposed to outlive the change of pages.
  const { pathname } = new URL(page.url());
  await page.route(/\/upload\?/, (route) =>
    route.request().method() === 'PUT' ? undefined : route.continue(),
  );
  const open = page.getByRole('button', { name: 'Upload Recording' });
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  await open.click();
  await dialog.locator('input[type=file]').setInputFiles(soundFile());
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(dialog.getByRole('progressbar')).toBeVisible();
  await openWithin(page, '/app/calls');
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeHidden();

  await openWithin(page, pathname);
  // A recording would be cut off by the end of the upload.
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeDisabled();
  await open.click();
  // The dialog was built anew on return, so the file's name shows that it is attached to the
  // running upload and doesn't offer an empty choice.
  await expect(dialog.getByText('tones.wav')).toBeVisible();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeEnabled();
  await record(page);
  await isRecording(page);
  expect(await page.evaluate(() => window.shownAlerts)).toEqual([]);
});

test('a recording whose page comes back late can be taken up again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await keepRecording(page, 4);
  const address = page.url();
  // Session storage belongs to the tab and its origin, so it can be edited from this image while
  // no code of the app is running that could write over the change.
  await page.goto('/favicon/favicon.svg');
  await page.evaluate(() => {
    const held = sessionStorage.getItem('held-meetings')!;
    // Moves the noted time 61 seconds into the past, as if the page had been away for just over a
    // minute. The pattern has no `g` flag, so it changes the first entry, and one meeting is held
    // here.
    const late = held.replace(/"wantedAt":\d+/, `"wantedAt":${Date.now() - 61_000}`);
    sessionStorage.setItem('held-meetings', late);
  });
  await page.goto(address);
  await expect(page.getByText('The recording ended when the page was left.')).toBeVisible();
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.getByRole('button', { name: 'Go On Recording' }).click();
  await keepRecording(page, 4);
  await expect(page.getByText('The recording ended when the page was left.')).toBeHidden();
  await endRecording(page);
  await isCompleted(page);
  const { duration } = await readRecording(page, store, meetingId);
  // Closing the page may cost the second that was just being recorded.
  expect(duration).toBeGreaterThan(9);
});

test('the microphone can be chosen before anything was recorded', async ({ page, team, signIn }) => {
  // As browsers do for members who were never asked, this one names no device before the microphone was opened.
  await page.addInitScript(() => {
    // The script runs before those of the page and patches the prototype, so the page can't get
    // hold of the original methods.
    const devices = MediaDevices.prototype;
    const { enumerateDevices, getUserMedia } = devices;
    let isAllowed = false;
    devices.getUserMedia = async function (constraints) {
      // Native methods work only on their own object, hence the `call` with `this`. Permission
      // counts as given only after the stream has come; if opening fails, the list of devices
      // stays empty.
      const stream = await getUserMedia.call(this, constraints);
      isAllowed = true;
      return stream;
    };
    devices.enumerateDevices = async function () {
      return isAllowed ? enumerateDevices.call(this) : [];
    };
  });
  await signIn(page, team.owner);
  await startMeeting(page);
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Audio Device Settings' }).click();
  await expect(page.getByRole('combobox', { name: 'Microphone' })).toContainText('Audio Input');
});

test('a microphone that is pulled out gives way to another', async ({ page, team, store, signIn }) => {
  // Has to come before the page is loaded, since it collects the opened tracks in the page's
  // `tracks`, which the steps below use.
  await watchMicrophones(page);
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  await record(page);
  await keepRecording(page, 2);
  await page.evaluate(() => {
    // Tracks that were closed earlier are left out, as a second end of those would say nothing
    // about the microphone in use.
    for (const track of tracks.filter(({ readyState }) => readyState === 'live')) {
      track.stop();
      // Calling `stop` on a track doesn't fire `ended`; browsers do that only when the device
      // itself goes away. The event is sent by hand, or the page would never notice.
      track.dispatchEvent(new Event('ended'));
    }
  });
  await keepRecording(page, 3);
  await endRecording(page);
  await isCompleted(page);
  expect(await countOpenMicrophones(page)).toBe(0);
  expect((await readRecording(page, store, meetingId)).duration).toBeGreaterThan(5);
});

declare global {
  /** Every recorder that the page has made. */
  var recorders: MediaRecorder[];
}

// The same course for both telephone systems. A caller id without a system is the case that the
// title calls twilio.
for (const voipSystem of [undefined, 'telnyx'] as const) {
  test(`a call goes on with the next microphone (${voipSystem ?? 'twilio'})`, async ({
    page,
    team,
    store,
    signIn,
  }) => {
    const { $id: teamId, owner } = team;
    const own = { teamId, accountId: owner.accountId, scope: 'account', type: 'callerId' } as const;
    store.insert(callerIds, { ...own, value: '+12025550143', voipSystem });
    await watchMicrophones(page);
    await page.addInitScript(() => {
      globalThis.recorders = [];
      // The class extends the browser's recorder, which is still the global one when this
      // expression is evaluated. The page's recorders work as usual but can be reached by the
      // test.
      globalThis.MediaRecorder = class extends MediaRecorder {
        constructor(...options: ConstructorParameters<typeof MediaRecorder>) {
          super(...options);
          recorders.push(this);
        }
      };
    });
    await signIn(page, owner);
    await page.getByRole('button', { name: 'Open dialer' }).click();
    await page.getByRole('textbox').fill('+16175550100');
    await page.getByRole('button', { name: 'Start call' }).click();
    await expect(page.getByRole('timer')).toHaveText(/0[3-9]|[1-5]\d$/);
    await page.evaluate(() => {
      const { mediaDevices } = navigator;
      const { getUserMedia } = mediaDevices;
      // Must be in place before the tracks end, or the page could open the next microphone at once
      // and no gap would arise. For three seconds, opening fails as it does without any device.
      mediaDevices.getUserMedia = async () => {
        throw new DOMException('', 'NotFoundError');
      };
      for (const track of tracks) {
        track.stop();
        track.dispatchEvent(new Event('ended'));
      }
      setTimeout(() => {
        mediaDevices.getUserMedia = getUserMedia;
      }, 3000);
      // The browser's recorder ends by itself, too.
      for (const recorder of recorders) recorder.stop();
    });
    const notice = page.getByText('No sound is coming from your microphone');
    await expect(notice).toBeVisible();
    // The notice disappears only if the page tries again after the original method is back.
    // Nothing in the test presses a button for it.
    await expect(notice).toBeHidden();
    await expect(page.getByRole('timer')).toHaveText(/1[2-9]|[2-5]\d$/);
    await page.getByRole('button', { name: 'End call' }).click();
    await expect.poll(() => store.first(meetings, { teamId })?.status).toBe('completed');
    expect(await countOpenMicrophones(page)).toBe(0);

    const member = await listenTo(page, await readSides(store, store.first(meetings, { teamId })!.$id), 0);
    // Three seconds before and five after it was away, at least.
    expect(member.low).toBeGreaterThan(60);
  });
}

test('a connection that is given up leaves no microphone on', async ({ page, team, signIn }) => {
  // The microphone is held back until `plugIn` is called, so the page stays in the state of
  // connecting for as long as the test wants.
  const { promise: isThere, resolve: plugIn } = Promise.withResolvers<void>();
  await watchMicrophones(page, isThere);
  await signIn(page, team.owner);
  await startMeeting(page);
  await record(page);
  const connecting = page.getByRole('button', { name: 'Connecting' });
  await expect(connecting).toBeVisible();
  // Sooner, it would be the second half of a double press.
  await page.waitForTimeout(600);
  await connecting.click();
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  plugIn();
  // Waits until the late microphone has really been opened. Without this, the count of open ones
  // would be 0 from the start, and the next check would prove nothing.
  await expect.poll(() => page.evaluate(() => tracks.length)).toBe(1);
  await expect.poll(() => countOpenMicrophones(page)).toBe(0);
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
});

test('a microphone that is slow to come is recorded by the second try', async ({ page, team, signIn }) => {
  const { promise: isThere, resolve: plugIn } = Promise.withResolvers<void>();
  await watchMicrophones(page, isThere);
  await signIn(page, team.owner);
  await startMeeting(page);
  await record(page);
  const connecting = page.getByRole('button', { name: 'Connecting' });
  await expect(connecting).toBeVisible();
  // Sooner, each press would be the second half of a double press.
  await page.waitForTimeout(600);
  await connecting.click();
  await page.waitForTimeout(600);
  await record(page);
  await expect(connecting).toBeVisible();
  // By then, the second try would have found the recorder taken by the first.
  await page.waitForTimeout(2000);
  // Both tries are waiting at this point, and both get a microphone now: two tracks are opened.
  // One must remain on, and the track of the abandoned try has to be closed.
  plugIn();
  await expect(page.getByRole('button', { name: 'Disconnect Microphone' })).toBeVisible();
  await expect.poll(() => page.evaluate(() => tracks.length)).toBe(2);
  await expect.poll(() => countOpenMicrophones(page)).toBe(1);
});

test('the first words are recorded while storage is still being opened', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await watchMicrophones(page);
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  const { promise: isOpened, resolve: open } = Promise.withResolvers<void>();
  // Holds the request for the upload's address, so the recording begins, runs and is ended before
  // there is anywhere to send it.
  await page.route(/sources\/upload/, async (route) => {
    await isOpened;
    await route.continue();
  });
  await record(page);
  await keepRecording(page, 3);
  await endRecording(page);
  // Nothing begins to record a meeting that is being ended.
  await expect(page.getByText('The meeting is being ended…')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toHaveCount(0);
  open();
  await isCompleted(page);
  // A single track was opened in all, so the sound from before the storage was ready comes from
  // the same recording and not from a second start.
  expect(await page.evaluate(() => tracks.length)).toBe(1);
  expect((await readRecording(page, store, meetingId)).duration).toBeGreaterThan(3);
});

test('what was recorded before the database had opened outlives its page, behind what lay there', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner);
  const meetingId = await startMeeting(page);
  // Set on the context rather than on the page, because it has to apply to the second page as well
  // and to last beyond the closing of the first.
  await page.context().route(APPENDS, (route) => route.abort());
  await record(page);
  await keepRecording(page, 3);
  const address = page.url();
  await page.close();

  const late = await page.context().newPage();
  // Comes before the address is opened, so that the delay is there when the page first asks for
  // its database. The first page's sound is already lying in it.
  await openDatabasesLate(late);
  await late.goto(address);
  await record(late);
  await isRecording(late);
  await keepRecording(late, 8);
  await late.close();

  const next = await page.context().newPage();
  // Lifted only for the third page. Whatever arrives was therefore kept in the browser by the two
  // pages before it.
  await page.context().unroute(APPENDS);
  await next.goto(address);
  await endRecording(next);
  await isCompleted(next);
  const { duration, tones } = await readRecording(next, store, meetingId);
  expect(duration).toBeGreaterThan(11);
  // Each recording starts the microphone's file anew with step 0. A length above two tenths sets a
  // real start apart from a short click.
  const isStart = ([step, tenths]: [number, number]) => step === 0 && tenths > 2;
  expect(tones.filter(isStart)).toHaveLength(2);
  // The count begins again where the second recording starts, so the row is checked from the last
  // start on. Two starts and more than eleven seconds, three and eight, show that the first part
  // was neither replaced nor lost.
  expectNoGap(tones.slice(tones.findLastIndex(isStart)));
});
