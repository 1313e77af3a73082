/*
 * Checks that a recording outlasts whatever interrupts it: a microphone that is unplugged or falls
 * silent, a reload, a service that is out of reach or refuses, and a page that can't be drawn. The
 * test microphones play a sound whose seconds can be told apart. A test notes the current second
 * around an interruption, ends the recording, and has the stored file decoded to see that no
 * second is missing outside the noted spans. An empty list of spans therefore means that nothing
 * may be lost at all. The last test has no microphone and follows a meeting that a bot records.
 */
import type { Page } from '@playwright/test';
import { findBrowser } from '../scripts/browser.ts';
import { makeMeeting, meetings } from '../service/meetings/meetings.ts';
import { recordings } from '../service/recordings/recordings.ts';
import { Files } from '../service/server/files.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import { expect, type SignIn, type TestTeam, test } from './fixtures.ts';
import { keepRecording, plugMicrophones, readTones } from './sound.ts';

// A recording ends by a press. Whatever else happens to it is a pause, which people see and which ends by itself.

test.use({
  // The microphones of these tests play without a press.
  launchOptions: { executablePath: findBrowser(), args: ['--autoplay-policy=no-user-gesture-required'] },
});

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();

/** Waits until the page says so of its recording. */
const isShown = (page: Page, state: string) =>
  expect(page.getByRole('status', { name: state, exact: true })).toBeVisible();

/**
 * The fields given here go into the new meeting. It belongs to the team's owner, as whom the tests
 * of this file sign in.
 */
function addMeeting(store: Store, team: TestTeam, meeting = {}) {
  const { $id } = makeMeeting(store, team.owner, { meeting });
  return { meetingId: $id, address: `/app/teams/${team.$id}/meetings/${$id}` };
}

/** Starts to record a new meeting with a headset; `now` is the second of its sound. */
async function startRecording(page: Page, store: Store, team: TestTeam, signIn: SignIn) {
  const { meetingId, address } = addMeeting(store, team);
  // Plugged in before the meeting's page is opened, so that there is a microphone by the time the
  // button is pressed.
  const now = await plugMicrophones(page, 'Headset');
  await signIn(page, team.owner, address);
  await press(page, 'Record with Microphone');
  return { meetingId, now };
}

/** Seconds of the microphones' sound in which the recording may stand still, with both ends. */
type Pause = [from: number, to: number];

/** Expects that a finished recording has all seconds from its first to its last, but for those of the pauses. */
async function expectAllBut(page: Page, store: Store, meetingId: string, pauses: Pause[]): Promise<void> {
  // The file is read once the meeting counts as completed, which may be a while after the press.
  // Meeting and recording share one id, so the same id finds both.
  await expect.poll(() => store.get(meetings, meetingId)?.status).toBe('completed');
  const files = new Files(readSettings(), store);
  const tones = await readTones(page, await files.read(store.get(recordings, meetingId)!.name));
  // One of a tenth is the noise between two others, and those below 0 are silence.
  const heard = tones.filter(([second, tenths]) => second >= 0 && tenths > 1).map(([second]) => second);
  // Seconds are compared between the first and the last that were heard, wherever the recording
  // began. With nothing heard, these are Infinity and -Infinity, and the check for more than 5
  // seconds fails as it should.
  const [first, last] = [Math.min(...heard), Math.max(...heard)];
  expect(last - first).toBeGreaterThan(5);
  // With 2 as first and 9 as last, the seconds 2 to 8 are due; 9 was heard anyway. A pause from 4
  // to 5 takes out both of its ends and leaves 2, 3, 6, 7 and 8.
  const due = Array.from({ length: last - first }, (_, index) => first + index).filter(
    (second) => !pauses.some(([from, to]) => second >= from && second <= to),
  );
  // Comparing the missing seconds with an empty list, not their number with 0, makes a failure
  // name them.
  expect(due.filter((second) => !heard.includes(second))).toEqual([]);
}

test('a recording waits for its only microphone, and goes on with whichever comes', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { meetingId, now } = await startRecording(page, store, team, signIn);
  await keepRecording(page, 2);
  // A key after a click is meant for the page, and ends nothing.
  await page.keyboard.press('Space');
  await keepRecording(page, 2);
  const unpluggedAt = now();
  // The function runs inside the page, so `unplug`, like `plugIn` and `microphones` below, is a
  // global there and not a name of this test.
  await page.evaluate(() => unplug('Headset'));
  await isShown(page, 'Paused');
  await expect(page.getByText(/^The recording is paused.* No microphone was found/)).toBeVisible();
  await page.evaluate(() => plugIn('Laptop'));
  await isShown(page, 'Recording');
  const pluggedAt = now();
  await expect(page.getByText('The recording goes on with another one: Laptop.')).toBeVisible();
  // The microphone stays plugged in but gives silence. That must show as a state of its own,
  // different from a pause.
  await page.evaluate(() => {
    microphones.get('Laptop')!.gain.value = 0;
  });
  await isShown(page, 'No Sound');
  await expect(page.getByText('Nothing is heard from your microphone.')).toBeVisible();
  await page.evaluate(() => {
    microphones.get('Laptop')!.gain.value = 0.5;
  });
  await isShown(page, 'Recording');
  const heardAt = now();

  // What is there already takes over at once.
  await page.evaluate(() => {
    // The headset comes before the laptop goes, so there is a microphone at any moment. The pauses
    // expected below don't cover this change, so it may not cost a second.
    plugIn('Headset');
    unplug('Laptop');
  });
  await expect(page.getByText('The recording goes on with another one')).toBeHidden();
  await keepRecording(page, 3);
  await press(page, 'End Recording');
  // The two spans meet at the moment of plugging in. If it was unplugged at 4, plugged in at 7 and
  // heard at 10, the seconds 4 to 10 may be missing: first for want of a microphone, then for its
  // silence.
  await expectAllBut(page, store, meetingId, [
    [unpluggedAt, pluggedAt],
    [pluggedAt, heardAt],
  ]);
});

test('a reload goes on with the recording, and a copied tab doesn’t', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { meetingId, now } = await startRecording(page, store, team, signIn);
  await keepRecording(page, 4);
  const reloadedAt = now();
  await page.reload();
  await isShown(page, 'Recording');
  await keepRecording(page, 1);
  // Taken after a further second has been recorded, so the span surely reaches past the point
  // where the sound starts again.
  const recordedAt = now();

  const copying = page.waitForEvent('popup');
  // A window opened by the page starts with a copy of its session storage, as a duplicated tab
  // does. `void` keeps the window object from being handed back to the test, which has no use for
  // it.
  await page.evaluate(() => void window.open(location.href));
  const copy = await copying;
  await expect(copy.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  await isShown(copy, 'Not Recording');
  await copy.close();
  // The recording has to run on while the copy is open and after it closes: the one span allowed
  // below ends before the copy was made.
  await keepRecording(page, 3);
  await press(page, 'End Recording');
  // The second that was just being recorded goes with the page.
  await expectAllBut(page, store, meetingId, [[reloadedAt - 1, recordedAt]]);
});

test('a reload goes on with the recording also while the service can’t be reached', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { meetingId, now } = await startRecording(page, store, team, signIn);
  await keepRecording(page, 4);
  // Matches paths with a version such as /v1/, so calls to the service fail while the page under
  // /app/ can still be loaded.
  const SERVICE = /\/v\d\//;
  await page.route(SERVICE, (route) => route.abort());
  const reloadedAt = now();
  await page.reload();
  // The page has failed, and the recording must be shown and go on all the same, without an answer
  // from the service.
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await isShown(page, 'Recording');
  await keepRecording(page, 1);
  const recordedAt = now();
  // These seconds are recorded with the service out of reach, lie in neither span below, and so
  // have to be in the file once it is back.
  await keepRecording(page, 4);
  // The page comes back by itself, and may be loaded anew for that.
  const backAt = now();
  await page.unroute(SERVICE);
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeVisible();
  await isShown(page, 'Recording');
  await keepRecording(page, 1);
  const goneOnAt = now();
  await keepRecording(page, 1);
  await press(page, 'End Recording');
  await expectAllBut(page, store, meetingId, [
    [reloadedAt - 1, recordedAt],
    [backAt, goneOnAt],
  ]);
});

test('whatever the service or a proxy refuses, people talk on, and the meeting ends once it can', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { meetingId, address } = addMeeting(store, team);
  await plugMicrophones(page, 'Headset');
  await signIn(page, team.owner, address);
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  // Requests about this one meeting are refused; what the page asks about anything else is still
  // answered.
  const SERVICE = new RegExp(`/v1/teams/.*${meetingId}`);
  // A page of a proxy that isn't JSON, a limit on requests, and a refusal with a code and a
  // message: none of them may be taken as a reason to stop recording.
  const refusals = [
    { status: 403, body: '<h1>Blocked</h1>' },
    { status: 429, json: { code: 'too_many_requests' } },
    { status: 403, json: { code: 'insufficient_permissions', message: 'Ask Ada.' } },
  ];
  const refused = new Set<string>();
  await page.route(SERVICE, (route) => {
    const { pathname } = new URL(route.request().url());
    // Keeps the last part of the path: "/v1/teams/t/meetings/m/upload" becomes "upload". The set
    // then tells which kinds of request have met a refusal.
    refused.add(pathname.replace(/.*\//, ''));
    // The refusal in front goes to the back of the list, so the three take turns without end and
    // the list is never empty.
    const refusal = refusals.shift()!;
    refusals.push(refusal);
    // Without this header, a browser hides the answer of another origin from the page, which would
    // then see a broken connection instead of the status.
    return route.fulfill({ ...refusal, headers: { 'Access-Control-Allow-Origin': '*' } });
  });
  await press(page, 'Record with Microphone');
  // Sorted, because the requests may come in any order. Waiting for all three makes sure that the
  // refusals are really met before the recording is judged.
  await expect.poll(() => [...refused].toSorted()).toEqual(['details', 'status', 'upload']);
  await keepRecording(page, 12);
  await isShown(page, 'Recording');
  await press(page, 'End Recording');
  // The end itself is refused too, so the page must say that it is still owed. Once the route is
  // gone, the meeting has to complete without another press.
  await expect(page.getByText('Your meeting has not ended yet.')).toBeVisible();
  await page.unroute(SERVICE);
  await expectAllBut(page, store, meetingId, []);
  await expect(page.getByText('Your meeting has not ended yet.')).toBeHidden();
});

test('a recording can be seen and stopped while its page can’t be drawn', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { meetingId, address } = addMeeting(store, team);
  await plugMicrophones(page, 'Headset');
  await signIn(page, team.owner, address);
  await press(page, 'Record with Microphone');
  await keepRecording(page, 2);
  const DETAILS = /\/details$/;
  // The real answer is fetched and one entry of its notes replaced by null. The request succeeds
  // and the JSON can be read, but drawing the page from it fails.
  await page.route(DETAILS, async (route) => {
    const answer = await route.fetch();
    const json = await answer.json();
    json.data.meetingNotes = [null];
    await route.fulfill({ response: answer, json });
  });
  const failure = page.getByText('Something went wrong');
  await expect(failure).toBeVisible();
  await isShown(page, 'Recording');
  await keepRecording(page, 3);
  // The spoilt answer must be gone before the press, or trying again would fetch the same one.
  await page.unroute(DETAILS);
  await press(page, 'Try again');
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeVisible();
  await keepRecording(page, 1);
  // The sound ends with the microphone, before the meeting does. What was recorded until then must
  // be whole, with the time of the failed page in it.
  await press(page, 'Disconnect Microphone');
  await isShown(page, 'Not Recording');
  await press(page, 'End Recording');
  await expectAllBut(page, store, meetingId, []);
});

test('an interview that ends with its video call leaves no warning behind', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const activeSource = { sourceId: 'bot', type: 'bot' } as const;
  const { meetingId, address } = addMeeting(store, team, { activeSource });
  await signIn(page, team.owner, address);
  await expect(page.getByRole('button', { name: 'Disconnect Meeting Bot' })).toBeVisible();
  // The meeting is ended in the store and not by a press, so the open page has to learn of it by
  // itself.
  store.update(meetings, meetingId, { activeSource: null, status: 'completed' });
  await expect(page.getByText('Noterra has ended the meeting')).toBeVisible();
  // Checked after the notice has appeared, since no alert would be there either before the page
  // knows of the end.
  await expect(page.getByRole('alert')).toHaveCount(0);
});
