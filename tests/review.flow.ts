import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { feedback } from '../service/feedback/feedback.ts';
import { flagsOf, integrationFlags } from '../service/integrations/integration-flags.ts';
import { connections } from '../service/integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeetingType } from '../service/meeting-types/meeting-types.ts';
import { dueTexts } from '../service/meetings/due-texts.ts';
import { hearings } from '../service/meetings/hearings.ts';
import { makeMeeting, meetingContents, meetings } from '../service/meetings/meetings.ts';
import { pushedNotes, pushNotes } from '../service/meetings/notes-push.ts';
import { recordings } from '../service/recordings/recordings.ts';
import { Files } from '../service/server/files.ts';
import { mails } from '../service/server/mail.ts';
import { endSessions } from '../service/server/sessions.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import { EMPTY_CATEGORY } from '../src/meeting-types/note-category.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import type { TranscriptSegment } from '../src/meetings/meeting-details.ts';
import { expect, expectAlert, type TestTeam, test } from './fixtures.ts';
import { makeNote } from './make-note.ts';

const DETAILS = /\/meetings\/\w+\/details$/;
const TALKS = 'service/recordings/sample-talks';
const transcript: TranscriptSegment[] = JSON.parse(readFileSync(`${TALKS}/phone-screen.json`, 'utf8'));

const note = (name: string, combinedNote: string) =>
  makeNote(name, { $id: name.toLowerCase(), combinedNote, prompt: '<p>What was said about it?</p>' });

/** A screening that was held and analysed, with the sample recording; the linked candidate has its notes. */
async function makeReviewed(store: Store, team: TestTeam, more: Partial<Meeting> = {}) {
  const candidate = { teamId: team.$id, number: '7', type: 'candidate', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...candidate, emails: ['ada@mail.example'], phoneNumbers: [] });
  const { $id } = makeMeeting(store, team.owner, {
    meeting: {
      description: 'Screening with Ada',
      status: 'completed',
      externalContactId: contactIdOf(candidate),
      ...more,
    },
    contents: {
      meetingNotes: [note('Pay', '<p>Earns 155k. Wants 170k.</p>'), note('Notice', '<p>Four weeks</p>')],
      speechData: transcript,
    },
  });
  const name = `recordings/${$id}/finished`;
  const files = new Files(readSettings(), store.secret('storage'));
  await files.write(name, readFileSync(`${TALKS}/phone-screen.webm`), 'audio/webm');
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 157 });
  pushNotes(store, $id);
  return { $id, address: `/app/teams/${team.$id}/meetings/${$id}/history` };
}

/** Notes that were pushed to records since the meeting was made. */
const pushesOf = (store: Store, meetingId: string) => store.find(pushedNotes, { meetingId }).slice(1);

const noteField = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const showNotes = (page: Page) => page.getByRole('tab', { name: 'Database Notes' }).click();

test('a finished meeting turns into its review by itself', async ({ page, team, store, signIn }) => {
  const { $id, address } = await makeReviewed(store, team, { status: 'transcrpt' });
  await page.clock.install();
  await signIn(page, team.owner, address);
  await expect(page.getByRole('status')).toContainText('not ready to view');
  // Its transcript is still to come.
  const later = { speaker: 'Noterra', text: 'Follows by itself', start: 0, end: 9, isNotice: true };
  store.update(meetingContents, $id, { speechData: [later] });
  const notBefore = Date.now() + 3_600_000;
  store.insert(dueTexts, { $id, from: 'transcrpt', refusals: 1, notBefore });
  store.update(meetings, $id, { status: 'completed' });
  await page.clock.fastForward(10_000);
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toHaveText(/Earns 155k/);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await expect(page.getByText('Follows by itself')).toBeVisible();
  // People read along while the service listens.
  const hearing = { file: 'a', duration: 3600, until: 750, isTimeless: false };
  store.insert(hearings, { $id, ...hearing, lines: transcript.slice(1, 3) });
  await page.clock.fastForward(2500);
  await expect(page.getByText(transcript[1]!.text)).toBeVisible();
  await expect(page.getByText('12:30 of 60:00 so far')).toBeVisible();
  store.update(meetingContents, $id, { speechData: transcript });
  store.remove(dueTexts, $id);
  await page.clock.fastForward(2500);
  await expect(page.getByText(transcript[0]!.text)).toBeVisible();
  // Questions that only the transcript answers.
  await page.getByRole('tab', { name: 'Intelligence' }).click();
  await expect(page.getByText('Which skills were mentioned?')).toBeVisible();

  store.update(meetings, $id, { status: 'failed' });
  await page.reload();
  await expect(page.getByRole('status')).toContainText('We are unable to process the call.');
  await expect(page.getByRole('region', { name: 'Pay' })).toContainText('Earns 155k');
  await button(page, 'Delete meeting').click();
  await button(page, 'Confirm Delete').click();
  await expect(page).toHaveURL('/app');
  store.update(meetings, $id, { status: 'completed' });
  await page.goto(address);
  await button(page, 'Restore').click();
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toBeVisible();
});

test('only a meeting that does not exist is said not to; other failures are tried again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { address } = await makeReviewed(store, team);
  await page.route(DETAILS, (route) => route.fulfill({ status: 500, json: { code: 'down' } }));
  await signIn(page, team.owner, address);
  await expect(page.getByRole('heading', { name: 'The meeting could not be loaded' })).toBeVisible();
  await page.unroute(DETAILS);
  await button(page, 'Try Again').click();
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toBeVisible();
  await page.goto(`/app/teams/${team.$id}/meetings/AAAAAAAAAAAAAAAAAAAAAAAA/history`);
  await expect(page.getByRole('heading', { name: 'Meeting not found' })).toBeVisible();
});

test('an open page closes once its meeting is deleted or private, but not over typed words', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await page.clock.install();
  await signIn(page, team.add('Admin'), address);
  await showNotes(page);
  await button(page, 'Add Note Category').click();
  const title = page.getByPlaceholder('Enter a title of your note');
  await title.fill('Bonus');
  store.update(meetings, $id, { deletionId: 'deletion' });
  const isRead = page.waitForResponse(DETAILS);
  await page.clock.fastForward(300_000);
  await isRead;
  store.update(meetings, $id, { deletionId: null, private: true });
  const isRefused = page.waitForResponse((answer) => DETAILS.test(answer.url()) && answer.status() === 403);
  await page.clock.fastForward(300_000);
  await isRefused;
  await expect(title).toHaveValue('Bonus');
  await button(page, 'Cancel').click();
  await expect(page.getByRole('heading', { name: 'Access Restricted' })).toBeVisible();
  await expect(noteField(page, 'Pay')).toHaveCount(0);
});

test('the recording plays, and the transcript goes along', async ({ page, team, store, signIn }) => {
  const { address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const progress = page.getByRole('slider', { name: 'Duration' });
  const current = page.getByRole('listitem').and(page.locator('[aria-current]'));
  await expect(page.getByText(/^00:00\/02:3\d$/)).toBeVisible();
  await expect(current).toContainText('Is now still a good time?');

  await button(page, 'Play the recording').click();
  await expect(progress).not.toHaveAttribute('aria-valuenow', '0');
  const isDrawn = () =>
    page.getByRole('img', { name: 'Sound spectrum' }).evaluate((canvas: HTMLCanvasElement) => {
      const middle = canvas.getContext('2d')?.getImageData(0, canvas.height / 2, canvas.width, 1).data;
      return middle?.some((value) => value > 0);
    });
  await expect.poll(isDrawn).toBe(true);
  await button(page, 'Pause the recording').click();

  const line = transcript.findIndex(({ text }) => text.startsWith('The client is'));
  const second = Math.floor(transcript[line]!.start / 1000);
  await page.getByRole('listitem').nth(line).click();
  await expect(progress).toHaveAttribute('aria-valuenow', String(second));
  await expect(current).toContainText('The client is');
  await button(page, 'Skip forward 10 seconds').click();
  await expect(progress).toHaveAttribute('aria-valuenow', String(second + 10));
  await button(page, 'Playback speed control').click();
  await page.getByRole('menuitem', { name: '2x' }).click();
  await button(page, 'Adjust volume').click();
  await page.getByRole('slider', { name: 'Volume' }).press('Home');
  const sound = await page
    .locator('audio')
    .evaluate(({ playbackRate, volume }: HTMLAudioElement) => [playbackRate, volume]);
  expect(sound).toEqual([2, 0]);

  const download = page.waitForEvent('download');
  await button(page, 'Download recording').click();
  expect((await download).suggestedFilename()).toBe('Screening with Ada.webm');
});

test('sound plays once its storage can be reached, even one that keeps other pages out', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { address } = await makeReviewed(store, team);
  let isAway = true;
  await page.route(/\/recordings\/.*sig=/, async (route) => {
    const { origin } = await route.request().allHeaders();
    await (isAway || origin ? route.abort() : route.continue());
  });
  await signIn(page, team.owner, address);
  const sound = page.locator('audio:not([crossorigin])');
  await expect.poll(() => sound.evaluate(({ error }: HTMLAudioElement) => error?.code)).toBeGreaterThan(0);
  await expectAlert(page, "The recording can't be reached");
  isAway = false;
  await button(page, 'Play the recording').click();
  await expect(page.getByRole('slider', { name: 'Duration' })).not.toHaveAttribute('aria-valuenow', '0');
});

test('a recording goes on with a new address once the old one has expired', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { address } = await makeReviewed(store, team);
  await page.clock.install();
  const survey = page.getByRole('dialog', { name: 'How was your experience?' });
  await page.addLocatorHandler(survey, () => button(page, 'Cancel').click());
  // Addresses that are signed within one second are the same, so those that were asked for are counted.
  let asked = 0;
  page.on('request', (request) => {
    if (request.method() === 'GET' && request.url().endsWith('/recordings/url')) asked++;
  });
  await page.route(/\/recordings\/.*sig=/, (route) =>
    asked < 2 ? route.fulfill({ status: 403 }) : route.continue(),
  );
  await signIn(page, team.owner, address);
  const progress = page.getByRole('slider', { name: 'Duration' });
  await expectAlert(page, "The recording can't be reached");
  await page.clock.fastForward(11_000);
  await button(page, 'Skip forward 10 seconds').click();
  await button(page, 'Play the recording').click();
  await expect(page.getByText(/^00:1\d\/02:3\d$/)).toBeVisible();
  await expect(progress).not.toHaveAttribute('aria-valuenow', '10');

  // The page reads another address in time, which waits until nothing can be heard.
  const source = () => page.locator('audio').getAttribute('src');
  const [heard, before] = [await source(), asked];
  await page.clock.fastForward('31:00');
  await expect.poll(() => asked).toBeGreaterThan(before);
  await expect(button(page, 'Pause the recording')).toBeVisible();
  expect(await source()).toBe(heard);
  await button(page, 'Pause the recording').click();
  await expect.poll(source).not.toBe(heard);
  await expect(progress).toHaveAttribute('aria-valuenow', /[1-9]/);
});

test('a long transcript is scrolled to the match and to the second that is heard', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  const say = (index: number): TranscriptSegment => ({
    speaker: 'Ada',
    // Between one line and ten.
    text: `Line ${index}. ${'What was said goes on for a while. '.repeat((index * 7) % 20)}`,
    start: index * 152,
    end: index * 152 + 140,
  });
  store.update(meetingContents, $id, { speechData: Array.from({ length: 1036 }, (_, index) => say(index)) });
  await signIn(page, team.owner, address);
  // Asking a thousand lines for their roles takes long.
  const current = page.locator('li[aria-current]');
  const progress = page.getByLabel('Duration');
  await expect(progress).toHaveAttribute('aria-valuemax', /^15\d$/);
  await progress.press('End');
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await expect(current).toContainText('Line 1035.');
  await expect(current).toBeInViewport({ ratio: 0.9 });
  await progress.press('Home');
  await expect(current).toContainText('Line 6.');
  await expect(current).toBeInViewport({ ratio: 0.9 });

  const match = page.locator('li:has(mark)');
  for (const line of ['line 811.', 'line 1035.']) {
    await page.getByPlaceholder('Search in transcript').fill(line);
    await expect(match).toContainText(line, { ignoreCase: true });
    await expect(match).toBeInViewport({ ratio: 0.9 });
  }
});

test('the transcript is searched, copied and downloaded', async ({ page, context, team, store, signIn }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const startTime = new Date(2026, 2, 5, 15, 7).toISOString();
  const { $id, address } = await makeReviewed(store, team, { startTime });
  const last = { speaker: 'Olivia Hart', text: 'Ada <ada@mail.example> & Co', start: 157_000, end: 157_500 };
  store.update(meetingContents, $id, { speechData: [...transcript, last] });
  await signIn(page, team.owner, address);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await page.getByPlaceholder('Search in transcript').fill('interview');
  const marked = page.locator('mark');
  await expect(page.getByRole('listitem').filter({ has: marked })).toContainText('second interview');
  await button(page, 'Next match').click();
  await expect(page.getByRole('listitem').filter({ has: marked })).toContainText('by Tuesday');
  await button(page, 'Next match').click();
  await button(page, 'Previous match').click();
  await expect(page.getByRole('listitem').filter({ has: marked })).toContainText('second interview');

  const opening =
    'Screening with Ada: March 5, 2026 at 3:07 PM\nOlivia Hart: Hi Daniel, this is Olivia from Harbour Talent.';
  await button(page, 'Copy').click();
  await expectAlert(page, 'Transcript copied to clipboard');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(opening);
  // Pasted into a rich field, it has the same signs and lines.
  await page.getByRole('tab', { name: 'Database Notes' }).click();
  await noteField(page, 'Notice').fill('');
  await page.keyboard.press('ControlOrMeta+v');
  await expect(noteField(page, 'Notice')).toContainText('Ada <ada@mail.example> & Co');
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const download = page.waitForEvent('download');
  await button(page, 'Download').click();
  expect((await download).suggestedFilename()).toBe('Screening with Ada - Transcript.txt');
});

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
  expect(pushesOf(store, $id)).toHaveLength(1);

  // The end of a save leaves the cursor where it stands.
  saving = Promise.withResolvers();
  await button(page, 'Save & Update').click();
  await noteField(page, 'Notice').press('End');
  for (const _ of ' less') await page.keyboard.press('ArrowLeft');
  saving.resolve();
  await expect.poll(() => pushesOf(store, $id)).toHaveLength(2);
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
  expect(pushesOf(store, $id)).toEqual([]);
  store.update(trackingRecords, record.$id, { number: record.number });
  await banner.getByRole('button', { name: 'Try Again' }).click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(banner).toBeHidden();
  expect(pushesOf(store, $id)[0]?.notes[1]?.text).toBe('<p>Six weeks</p>');

  // What a disconnected system missed reaches it by itself later.
  const system = store.insert(connections, { teamId: team.$id, key: 'bullhorn', status: 'error' });
  await noteField(page, 'Notice').fill('Two weeks');
  await button(page, 'Save & Update').click();
  await expectAlert(page, 'Your ATS is disconnected.');
  await expect(banner).toBeVisible();
  store.update(connections, system.$id, { status: 'connected' });
  await expect(banner).toBeHidden();
  expect(pushesOf(store, $id)[1]?.notes[1]?.text).toBe('<p>Two weeks</p>');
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
  expect(pushesOf(store, $id)).toEqual([]);

  // The record gets the notes, but the answer never comes.
  await page.unroute(PUSH);
  await page.route(PUSH, async (route) => {
    await route.fetch();
    await route.abort();
  });
  await page.route(DETAILS, (route) => route.abort());
  await save.click();
  await expect(banner).toBeVisible();
  await page.unroute(PUSH);
  await page.unroute(DETAILS);
  await banner.getByRole('button', { name: 'Try Again' }).click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(banner).toBeHidden();
  await expect(save).toBeDisabled();
  expect(pushesOf(store, $id)).toHaveLength(1);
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
  await noteField(page, 'Pay').fill('170k');
  await button(page, 'Save').click();
  await expectAlert(page, 'Notes saved successfully');
  await expect(button(page, 'Save')).toBeEnabled();
  expect(pushesOf(store, $id)).toEqual([]);
  await button(page, 'Push to ATS').click();
  await expectAlert(page, 'Notes pushed to ATS successfully');
  await expect(button(page, 'Save')).toBeDisabled();
  await expect(page.getByText('Pushed to Bullhorn')).toBeVisible();
  expect(pushesOf(store, $id)).toHaveLength(1);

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
  await expect.poll(() => JSON.stringify(pushesOf(store, $id)[1])).toContain('180k');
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

test('name, privacy, type, record and link are changed from the header and the summary', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  makeMeetingType(store, team.owner, { name: 'Client Intake' });
  const { $id, address } = await makeReviewed(store, team);
  const grace = { teamId: team.$id, number: '8', type: 'candidate', name: 'Grace Hopper' } as const;
  store.insert(trackingRecords, { ...grace, emails: [], phoneNumbers: [] });
  await signIn(page, team.owner, address);
  const stored = () => store.get(meetings, $id);
  const before = stored()!;

  const name = page.getByRole('textbox', { name: 'Edit Meeting name' });
  await name.fill('Second call');
  await name.press('Enter');
  await expectAlert(page, 'Meeting name has been updated successfully');
  await expect(page).toHaveTitle(/^Second call/);
  await button(page, 'Make Meeting Private').click();
  await button(page, 'Make this Meeting Private').click();
  await expect(button(page, 'Private Meeting')).toBeVisible();

  // A failure is told also when its dialog was closed before the answer.
  const { promise: isClosed, resolve: answer } = Promise.withResolvers<void>();
  await page.route(/privacy$/, async (route) => {
    await isClosed;
    await route.fulfill({ status: 409, json: { code: 'meeting_invalid_state_privacy' } });
  });
  await button(page, 'Private Meeting').click();
  await button(page, 'Make this meeting Non-Private').click();
  await button(page, 'Cancel').click();
  answer();
  await expectAlert(page, 'The meeting privacy could not be changed');
  await button(page, 'Private Meeting').click();
  await expect(page.getByRole('dialog')).toContainText('The meeting privacy could not be changed');
  await button(page, 'Cancel').click();

  await button(page, 'Meeting Type: General').click();
  await page.getByRole('menuitem', { name: 'Client Intake' }).click();
  await expect(button(page, 'Meeting Type: Client Intake')).toBeEnabled();
  await page.route(/change-meeting-type$/, (route) => route.abort());
  await button(page, 'Meeting Type: Client Intake').click();
  await page.getByRole('menuitem', { name: 'General' }).click();
  await expectAlert(page, "Noterra can't be reached");
  await expect(button(page, 'Meeting Type: Client Intake')).toBeEnabled();

  await button(page, 'Record Name: Ada Byron').click();
  await page.getByPlaceholder('Select Connected Record').fill('grace');
  await page.getByRole('menuitem', { name: /Grace Hopper/ }).click();
  await expect(button(page, 'Record Name: Grace Hopper')).toBeEnabled();
  expect(stored()).toMatchObject({ private: true, externalContactId: contactIdOf(grace) });

  // A colleague has linked the meeting to somebody else, which a change beside the old record must not undo.
  const { externalContactId } = before;
  store.update(meetings, $id, { externalContactId });
  await page.getByRole('button', { name: /^Note Action/ }).click();
  await page.getByRole('menuitem', { name: 'Interview' }).click();
  await expectAlert(page, 'linked to another record meanwhile');
  await expect(button(page, 'Record Name: Ada Byron')).toBeEnabled();
  expect(stored()).toMatchObject({ externalContactId });

  await button(page, 'Copy the meeting link').click();
  await expectAlert(page, 'Copied to clipboard');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(page.url());
});

test('documents are attached, opened and removed', async ({ page, team, store, signIn }) => {
  const { address } = await makeReviewed(store, team);
  await signIn(page, team.owner, address);
  await page.getByRole('tab', { name: 'Attachments' }).click();
  await button(page, 'Add an attachment').click();
  const file = { name: 'Job.txt', mimeType: 'text/plain', buffer: Buffer.from('Schöne Grüße') };
  await page.locator('input[type=file]').setInputFiles(file);
  await button(page, 'Add').click();
  await expect(page.getByText('By: Olga Owner')).toBeVisible();
  await showNotes(page);
  await expect(noteField(page, 'Attached Documents')).toContainText('Schöne Grüße');
  await page.getByRole('tab', { name: 'Attachments' }).click();
  const opened = page.context().waitForEvent('page');
  await button(page, 'View attachment').click();
  await expect((await opened).getByText('Schöne Grüße')).toBeVisible();
  await button(page, 'Delete attachment').click();
  await button(page, 'Remove').dblclick();
  await expectAlert(page, 'Attachment deleted successfully');
  await expect(page.getByText('No attachment found.')).toBeVisible();
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toBeVisible();
  await expect(noteField(page, 'Attached Documents')).toHaveCount(0);
});

test('the survey comes by itself once, and only until it was answered', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await page.clock.install();
  await signIn(page, team.owner, address);
  await showNotes(page);
  const survey = page.getByRole('dialog', { name: 'How was your experience?' });
  await expect(noteField(page, 'Pay')).toBeVisible();

  // The survey doesn't disturb another dialog.
  await page.getByRole('tab', { name: 'Follow-up Material' }).click();
  await page.getByRole('button', { name: 'create document' }).click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.clock.fastForward(31_000);
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.clock.fastForward(31_000);
  await expect(survey).toContainText("Don't auto show this modal for next 7 days.");
  await survey.getByRole('radio', { name: 'Bad' }).click();
  await survey.getByRole('checkbox', { name: 'ATS Sync' }).check();
  await survey.getByRole('button', { name: 'Submit' }).dblclick();
  await expectAlert(page, 'Thank you for your feedback');
  await expect(survey).toBeHidden();
  expect(store.find(feedback, { meetingId: $id })).toMatchObject([{ value: 'BAD', sources: ['ATS Sync'] }]);
  await page.clock.fastForward(31_000);
  await expect(survey).toBeHidden();
});

test('on a phone all is in one column, and members who may only look change nothing', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  await page.setViewportSize({ width: 400, height: 800 });
  await signIn(page, team.add('Viewer'), address);
  await expect(page.getByRole('tab')).toHaveText([
    'Summary',
    'Transcript',
    'Snippets',
    'Submittals',
    'Intelligence',
    'Database Notes',
    'Database Fields',
    'Follow-up Material',
    'Attachments',
  ]);
  await expect(button(page, 'Record Name: Ada Byron')).toBeDisabled();
  await page.getByRole('button', { name: 'More' }).click();
  await expect(page.getByRole('menuitem')).toHaveText(['Non-Private', 'Copy Link']);
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Database Notes' }).click();
  await expect(button(page, 'Save & Update')).toBeDisabled();
  await expect(noteField(page, 'Pay')).toHaveAttribute('contenteditable', 'false');
  await expect(page.getByText('Click anywhere to edit')).toBeHidden();
  const isWider = () => document.documentElement.scrollWidth > document.documentElement.clientWidth;
  expect(await page.evaluate(isWider)).toBe(false);

  store.update(meetings, $id, { deletionId: 'deleted' });
  await page.reload();
  await expect(button(page, 'Restore')).toBeDisabled();
});
