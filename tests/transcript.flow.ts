/*
 * Plays, seeks, searches and exports a reviewed meeting's recording and transcript in the browser.
 * Each test has makeReviewed put a meeting into the store, changes its contents there if needed,
 * and only then signs in at the meeting's address. The progress slider tells the position in whole
 * seconds, and the list item with aria-current tells which line belongs to it. Routes on the
 * signed recording addresses play the part of a storage that fails.
 */
import { meetingContents } from '../service/meetings/meetings.ts';
import type { TranscriptSegment } from '../src/meetings/meeting-details.ts';
import { expect, expectAlert, test } from './fixtures.ts';
import { button, makeReviewed, noteField, transcript } from './reviewed-meeting.ts';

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
  await button(page, 'Pause the recording').click();

  const line = transcript.findIndex(({ text }) => text.startsWith('The client is'));
  // Segments start in milliseconds and the slider counts whole seconds, so a start of 12,500 is
  // expected as 12.
  const second = Math.floor(transcript[line]!.start / 1000);
  await page.getByRole('listitem').nth(line).click();
  await expect(progress).toHaveAttribute('aria-valuenow', String(second));
  await expect(current).toContainText('The client is');
  await button(page, 'Skip forward 10 seconds').click();
  // The exact sum can be expected because the recording was paused above; while playing, the
  // position would run on.
  await expect(progress).toHaveAttribute('aria-valuenow', String(second + 10));
  await button(page, 'Playback speed control: 1x').click();
  await page.getByRole('menuitem', { name: '2x' }).click();
  await button(page, 'Adjust volume').click();
  await page.getByRole('slider', { name: 'Volume' }).press('Home');
  // Read from the audio element itself, so that the menu and slider are shown to reach the sound:
  // twice the speed, and volume 0 from the Home key.
  const sound = await page
    .locator('audio')
    .evaluate(({ playbackRate, volume }: HTMLAudioElement) => [playbackRate, volume]);
  expect(sound).toEqual([2, 0]);

  // The wait begins before the click, or a quick download could be missed.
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
    // At first every request fails. Later only those with an Origin header do, which is what an
    // audio element with the crossorigin attribute sends, so sound can come only through an
    // element without it.
    await (isAway || origin ? route.abort() : route.continue());
  });
  await signIn(page, team.owner, address);
  const sound = page.locator('audio:not([crossorigin])');
  // The code is undefined while there is no error, and 1 or more once loading has failed.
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
  // The clock has to be installed before the page loads, so that the page's own timers follow the
  // jumps made below.
  await page.clock.install();
  const survey = page.getByRole('dialog', { name: 'How was your experience?' });
  // Playwright calls this whenever the survey stands in the way of an action, at whatever moment
  // it opens.
  await page.addLocatorHandler(survey, () => button(page, 'Cancel').click());
  // Addresses that are signed within one second are the same, so those that were asked for are counted.
  let asked = 0;
  page.on('request', (request) => {
    if (request.method() === 'GET' && request.url().endsWith('/recordings/url')) asked++;
  });
  // The count is read at each request: with one address asked for, the recording answers 403; from
  // the second on, it is served.
  await page.route(/\/recordings\/.*sig=/, (route) =>
    asked < 2 ? route.fulfill({ status: 403 }) : route.continue(),
  );
  await signIn(page, team.owner, address);
  const progress = page.getByRole('slider', { name: 'Duration' });
  await expectAlert(page, "The recording can't be reached");
  await page.clock.fastForward(11_000);
  await button(page, 'Skip forward 10 seconds').click();
  await button(page, 'Play the recording').click();
  // The ten seconds skipped while nothing could be read must survive the change of address, so
  // playing shows 00:10 to 00:19.
  await expect(page.getByText(/^00:1\d\/02:3\d$/)).toBeVisible();
  // A value other than 10 proves that the sound moves on, and that the position wasn't merely set.
  await expect(progress).not.toHaveAttribute('aria-valuenow', '10');

  // The page reads another address in time, and takes it once the one before can't be read.
  const sound = page.locator('audio');
  const [heard, before] = [(await sound.getAttribute('src'))!, asked];
  await page.clock.fastForward('06:00');
  await expect.poll(() => asked).toBeGreaterThan(before);
  await expect(button(page, 'Pause the recording')).toBeVisible();
  // Another address has been asked for by now, but the one being heard stays, since changing the
  // source would interrupt the sound.
  await expect(sound).toHaveAttribute('src', heard);
  // A made-up error event stands for the old address failing, and only then may the source change.
  await sound.dispatchEvent('error');
  await expect(sound).not.toHaveAttribute('src', heard);
  await expect(button(page, 'Pause the recording')).toBeVisible();
  // Any digit but zero will do: 0 would mean that the new source began from the start.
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
  // The End key goes to the slider's maximum, so the length has to be known before it is pressed.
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
    // The locator must fit exactly one item, so this also fails if a second line is marked. The
    // text says "Line" with a capital, so the search has to ignore case.
    await expect(match).toContainText(line, { ignoreCase: true });
    await expect(match).toBeInViewport({ ratio: 0.9 });
  }
});

test('the transcript is searched, copied and downloaded', async ({ page, context, team, store, signIn }) => {
  // Without these permissions the page could not be asked below what its clipboard holds.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  // Months count from zero, so 2 is March, and 15:07 local time is the 3:07 PM of the copied
  // heading.
  const startTime = new Date(2026, 2, 5, 15, 7).toISOString();
  const { $id, address } = await makeReviewed(store, team, { startTime });
  // The angle brackets and the ampersand would be taken for markup if the copy for rich fields
  // didn't escape them; the pasted note is checked for them.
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
  // Filling also focuses the field, so the paste that follows lands in it, and emptying it leaves
  // only pasted text to be found.
  await noteField(page, 'Notice').fill('');
  await page.keyboard.press('ControlOrMeta+v');
  await expect(noteField(page, 'Notice')).toContainText('Ada <ada@mail.example> & Co');
  await page.getByRole('tab', { name: 'Transcript' }).click();
  const download = page.waitForEvent('download');
  await button(page, 'Download').click();
  expect((await download).suggestedFilename()).toBe('Screening with Ada - Transcript.txt');
});
