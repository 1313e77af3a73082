/*
 * Browser tests that put the owner and a colleague on one live meeting and check what happens when
 * an act of one would cut off or double the recording of the other. The meeting is made straight
 * in the store, and the same store is read afterwards to see what was really changed. Usually the
 * colleague is brought to the point where sound has reached the service, then the owner acts,
 * answers the question that names the colleague, and the colleague's window is checked for the
 * news.
 */
import type { Browser, Page } from '@playwright/test';
import { contentsOfType } from '../service/meeting-types/contents-of-type.ts';
import { makeMeeting, meetings } from '../service/meetings/meetings.ts';
import { connectBot } from '../service/recordings/sources.ts';
import { accounts } from '../service/server/records.ts';
import type { Store } from '../service/server/store.ts';
import { expect, type TestTeam, test } from './fixtures.ts';

const record = (page: Page) => page.getByRole('button', { name: 'Record with Microphone' }).click();
/**
 * Exact, because a name is otherwise matched as a part of longer ones, and in any case of letters.
 */
const recording = (page: Page) => page.getByRole('status', { name: 'Recording', exact: true });

/** The question that names a colleague, whatever was pressed. */
const questionOn = (page: Page) =>
  page.getByRole('dialog').filter({ hasText: 'Bea Admin may still be talking.' });

/** A live meeting of the team's owner, and a colleague with a phone's window. */
async function holdMeeting(store: Store, team: TestTeam, browser: Browser) {
  // The end lies 3,600,000 ms, one hour, ahead, so the meeting can't run out during a test.
  const { $id } = makeMeeting(store, team.owner, {
    meeting: { description: 'Interview', endTime: new Date(Date.now() + 3_600_000).toISOString() },
    contents: contentsOfType(store, null),
  });
  // A page made from the browser gets a context of its own, so the colleague's session doesn't mix
  // with the owner's.
  const page = await browser.newPage({ viewport: { width: 400, height: 780 } });
  return {
    $id,
    address: `/app/teams/${team.$id}/meetings/${$id}`,
    bea: team.add('Admin', 'Bea Admin'),
    page,
  };
}

/** Records until the service has heard something. */
async function beginToTalk(page: Page) {
  // The key is pressed only once the page has drawn its controls; before that it would be lost.
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeVisible();
  await page.keyboard.press('Escape');
  // The wait starts before the press and is awaited after it, since an answer that came in between
  // would be missed. An append that fails doesn't count as heard.
  const isHeard = page.waitForResponse((answer) => /comp=appendblock/.test(answer.url()) && answer.ok());
  await record(page);
  await isHeard;
}

test('an owner who deletes a meeting or makes it private is told who has begun to talk there, and the colleague whose press it was', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id, address, bea, page: colleague } = await holdMeeting(store, team, browser);
  await Promise.all([signIn(page, team.owner, `${address}/history`), signIn(colleague, bea, address)]);
  // The dialog is opened while nobody records yet, so the question can only come from what is
  // known at the confirmation.
  await page.getByRole('button', { name: 'Delete meeting' }).click();
  await beginToTalk(colleague);
  const question = questionOn(page);
  // The second press of the double click must not answer the question that the first one brings
  // up.
  await page.getByRole('button', { name: 'Confirm Delete' }).dblclick();
  await expect(question).toContainText('What they record is deleted with the meeting.');
  await question.getByRole('button', { name: 'Cancel' }).click();
  // A meeting that is gone would give undefined and fail here, so null shows both that it still
  // exists and that no deletion has begun.
  expect(store.get(meetings, $id)?.deletionId).toBeNull();

  // Wide enough for the day beside the list.
  await page.setViewportSize({ width: 1600, height: 1000 });
  await page.goto('/app');
  await page.getByRole('region', { name: 'Calendar' }).getByRole('button', { name: 'Interview' }).click();
  const isPrivate = page.getByRole('switch', { name: 'Make Meeting Private' });
  await isPrivate.click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling puts the switch back and leaves the colleague's recording running.
  await expect(isPrivate).not.toBeChecked();
  await expect(recording(colleague)).toBeVisible();
  await isPrivate.click();
  await question.getByRole('button', { name: 'Confirm' }).dblclick();
  await expect(isPrivate).toBeChecked();
  const told = colleague.getByRole('alert').filter({ hasText: 'Olga Owner has made this meeting private' });
  await expect(told).toContainText('Your recording has ended.');
});

test('whoever disconnects a colleague’s bot is asked first, and the colleague learns of it', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id, address, bea, page: colleague } = await holdMeeting(store, team, browser);
  const bot = { joinUrl: 'https://zoom.us/j/1', botName: 'Bot', finishOnTermination: false };
  const caller = { account: store.get(accounts, bea.accountId)! };
  connectBot({ store, caller, meeting: store.get(meetings, $id)! }, bot);
  await Promise.all([signIn(page, team.owner, address), signIn(colleague, bea, address)]);
  const disconnect = (one: Page) => one.getByRole('button', { name: 'Disconnect Meeting Bot' });
  // The colleague's window has to show the bot before it is disconnected, so that the later
  // message is news to an open page.
  await expect(disconnect(colleague)).toBeVisible();
  await disconnect(page).click();
  const question = questionOn(page);
  await question.getByRole('button', { name: 'Cancel' }).click();
  // The second of two quick presses does nothing.
  await expect(async () => {
    // Press and look are repeated together until the question stands. The short timeout gives up
    // on a swallowed press after one second instead of waiting the full default.
    await disconnect(page).click();
    await expect(question).toBeVisible({ timeout: 1000 });
  }).toPass();
  await question.getByRole('button', { name: 'Confirm' }).click();
  const told = colleague.getByText(
    'Olga Owner has disconnected the meeting bot, so nothing more is recorded.',
  );
  await expect(told).toBeVisible();
  expect(store.get(meetings, $id)?.activeSource).toBeNull();
  await record(colleague);
  await expect(recording(colleague)).toBeVisible();
  // The news is outdated as soon as the colleague records by microphone, so it has to go.
  await expect(told).toBeHidden();
});

test('a talk that a colleague records is recorded a second time only by somebody who knows that', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { address, bea, page: colleague } = await holdMeeting(store, team, browser);
  await signIn(colleague, bea, address);
  await beginToTalk(colleague);
  // Init scripts run before those of the page at every navigation, so this has to be set ahead of
  // the sign-in that opens the meeting.
  await page.addInitScript(() => localStorage.setItem('preferLocalRecording', 'true'));
  await signIn(page, team.owner, address);
  await expect(page.getByText('Bea Admin may be recording this meeting already.')).toBeVisible();
  await record(page);
  const question = page.getByRole('dialog', { name: 'Record it a second time?' });
  await expect(question).toContainText('Bea Admin');
  await question.getByRole('button', { name: 'Confirm' }).click();
  await expect(recording(page)).toBeVisible();
  // Confirming doesn't end the first recording; both sides are told of each other instead.
  await expect(colleague.getByText('Olga Owner may be recording this meeting, too.')).toBeVisible();
});
