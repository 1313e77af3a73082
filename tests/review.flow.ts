/*
 * Drives the page of one meeting in a browser, through waiting for its analysis, reading,
 * changing, deleting and restoring it. Each test first stores a meeting with makeReviewed, then
 * signs somebody in at the address it returns and acts through roles and labels. In between, some
 * tests write to the store directly, as the service or a colleague would, and the open page has to
 * notice. Where the page's clock is faked, it is installed before signing in, so that the page's
 * timers run on it from the start.
 */
import { feedback } from '../service/feedback/feedback.ts';
import { contactIdOf, trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeetingType } from '../service/meeting-types/meeting-types.ts';
import { deletions } from '../service/meetings/deletions.ts';
import { dueTexts, FRESH } from '../service/meetings/due-texts.ts';
import { hearings } from '../service/meetings/hearings.ts';
import { meetingContents, meetings } from '../service/meetings/meetings.ts';
import { Files } from '../service/server/files.ts';
import { readSettings } from '../service/server/settings.ts';
import { expect, expectAlert, test } from './fixtures.ts';
import { button, DETAILS, makeReviewed, noteField, showNotes, transcript } from './reviewed-meeting.ts';

test('a finished meeting turns into its review by itself', async ({ page, team, store, signIn }) => {
  const { $id, address } = await makeReviewed(store, team, { status: 'transcrpt' });
  await page.clock.install();
  await signIn(page, team.owner, address);
  await expect(page.getByRole('status')).toContainText('not ready to view');
  // Its transcript is still to come.
  const later = { speaker: 'Noterra', text: 'Follows by itself', start: 0, end: 9, isNotice: true };
  // Replaces the whole sample transcript by one notice, so that spoken lines that show up below
  // must come from a later write.
  store.update(meetingContents, $id, { speechData: [later] });
  const notBefore = Date.now() + 3_600_000;
  store.insert(dueTexts, { ...FRESH, $id, from: 'transcrpt', failures: 1, notBefore, isOnlyNew: false });
  // The status changes last, so a page that reads 'completed' finds the notice and the due entry
  // already stored.
  store.update(meetings, $id, { status: 'completed' });
  await page.clock.fastForward(10_000);
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toHaveText(/Earns 155k/);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await expect(page.getByText('Follows by itself')).toBeVisible();
  // People read along while the service listens.
  const hearing = { file: 'a', duration: 3600, until: 750, isTimeless: false };
  // Only the second and third segments are heard so far. The first is held back, so that its
  // appearance further down proves that the full transcript has arrived.
  store.insert(hearings, { $id, ...hearing, lines: transcript.slice(1, 3) });
  await page.clock.fastForward(2500);
  await expect(page.getByText(transcript[1]!.text)).toBeVisible();
  // 750 seconds are 12 × 60 + 30, hence 12:30, and 3600 seconds are shown as 60:00, in minutes
  // without hours.
  await expect(page.getByText('12:30 of 60:00 so far')).toBeVisible();
  store.update(meetingContents, $id, { speechData: transcript });
  store.remove(dueTexts, $id);
  await page.clock.fastForward(2500);
  await expect(page.getByText(transcript[0]!.text)).toBeVisible();
  // Questions that only the transcript answers.
  await page.getByRole('tab', { name: 'Intelligence' }).click();
  await expect(page.getByText('What experience do they have?')).toBeVisible();

  // The contents stay as they are, so the page has to tell of the failure and still show the
  // notes.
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
  // The route has to go before the button is pressed, or the second try would get the same 500.
  await page.unroute(DETAILS);
  await button(page, 'Try Again').click();
  await showNotes(page);
  await expect(noteField(page, 'Pay')).toBeVisible();
  // No meeting was made with this id. The route is gone by now, so the answer is the service's own
  // and must lead to another heading than the 500 did.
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
  // The reader is an Admin and not the meeting's owner, since the private flag set below has to
  // shut this person out.
  await signIn(page, team.add('Admin'), address);
  await showNotes(page);
  await button(page, 'Add Note Category').click();
  const title = page.getByPlaceholder('Enter a title of your note');
  await title.fill('Bonus');
  store.update(meetings, $id, { deletionId: 'deletion' });
  // The wait starts before the clock moves, as it could otherwise miss an answer that is already
  // in. The 300,000 milliseconds that follow are five minutes, within which the page has to read
  // the meeting again.
  const isRead = page.waitForResponse(DETAILS);
  await page.clock.fastForward(300_000);
  await isRead;
  // Both fields change in one update, so the refusal awaited next stems from privacy alone and not
  // from the deletion.
  store.update(meetings, $id, { deletionId: null, private: true });
  // The status is checked too, so that a read with another answer doesn't end the wait early.
  const isRefused = page.waitForResponse((answer) => DETAILS.test(answer.url()) && answer.status() === 403);
  await page.clock.fastForward(300_000);
  await isRefused;
  await expect(title).toHaveValue('Bonus');
  // Cancel gives up the typed title, which was all that kept the page open, so the restriction may
  // now take its place.
  await button(page, 'Cancel').click();
  await expect(page.getByRole('heading', { name: 'Access Restricted' })).toBeVisible();
  await expect(noteField(page, 'Pay')).toHaveCount(0);
});

test('a deleted meeting is there only for those who may restore it, and is erased in the end', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeReviewed(store, team);
  const files = new Files(readSettings(), store);
  await signIn(page, team.owner, address);
  await button(page, 'Delete meeting').click();
  await button(page, 'Confirm Delete').click();
  await expectAlert(page, 'Meeting deleted successfully');
  // A new context has cookies and storage of its own, so the colleague's sign-in leaves that of
  // the owner alone.
  const colleague = await (await browser.newContext()).newPage();
  await signIn(colleague, team.add('Contributor'), address);
  await expect(colleague.getByRole('heading', { name: 'Meeting not found' })).toBeVisible();
  await page.goto(address);
  await expect(button(page, 'Restore')).toBeVisible();

  // Up to here the deletion has only hidden the meeting: its sound is still stored, so a restore
  // would bring it back whole.
  expect(await files.exists(`recordings/${$id}/finished`)).toBe(true);
  // Moves the deletion 31 days into the past instead of waiting: one recorded on day 1000 now
  // counts as made on day 969.
  store.update(deletions, $id, ({ day }) => ({ day: day - 31 }));
  // The service erases in its own time, hence the poll. The file is looked up just once
  // afterwards, so it has to be gone no later than the entry.
  await expect.poll(() => store.get(deletions, $id)).toBeUndefined();
  expect(await files.exists(`recordings/${$id}/finished`)).toBe(false);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Meeting not found' })).toBeVisible();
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
  const grace = {
    teamId: team.$id,
    number: '8',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Grace Hopper',
  } as const;
  store.insert(trackingRecords, { ...grace, emails: [], phoneNumbers: [] });
  await signIn(page, team.owner, address);
  // A function, since the row has to be read anew at each check. The row in before is read while
  // Ada is still linked and supplies her id for linking her again below.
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
  // Holds the answer back until the test calls answer(), which it does after closing the dialog.
  // The request never reaches the service, so the meeting stays private, as is checked further
  // down.
  await page.route(/privacy$/, async (route) => {
    await isClosed;
    await route.fulfill({ status: 409, json: { code: 'meeting_invalid_state_privacy' } });
  });
  await button(page, 'Private Meeting').click();
  await button(page, 'Make this meeting Non-Private').click();
  await button(page, 'Cancel').click();
  answer();
  await expectAlert(page, 'The meeting privacy could not be changed');
  // The dialog has to remember the failure as well: it shows the message on opening, before
  // anything is pressed in it.
  await button(page, 'Private Meeting').click();
  await expect(page.getByRole('dialog')).toContainText('The meeting privacy could not be changed');
  await button(page, 'Cancel').click();

  await button(page, 'Meeting Type: General').click();
  await page.getByRole('menuitem', { name: 'Client Intake' }).click();
  await expect(button(page, 'Meeting Type: Client Intake')).toBeEnabled();
  // An aborted request gets no answer at all, unlike the 409 above, hence another message. The
  // button must then still name the type that was stored before.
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
  // Written past the page, which goes on showing Grace while the store is back at Ada.
  store.update(meetings, $id, { externalContactId });
  await page.getByRole('button', { name: /^Note Action/ }).click();
  await page.getByRole('menuitem', { name: 'Interview' }).click();
  await expectAlert(page, 'linked to another record meanwhile');
  // The page takes over the stored link without a reload, and the refused change has left Ada's id
  // in place.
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
  // The letters ö, ü and ß take two bytes each in UTF-8, so reading the file in another encoding
  // would spoil the text looked for below.
  const file = { name: 'Job.txt', mimeType: 'text/plain', buffer: Buffer.from('Schöne Grüße') };
  await page.locator('input[type=file]').setInputFiles(file);
  await button(page, 'Add').click();
  await expect(page.getByText('By: Olga Owner')).toBeVisible();
  await showNotes(page);
  await expect(noteField(page, 'Attached Documents')).toContainText('Schöne Grüße');
  await page.getByRole('tab', { name: 'Attachments' }).click();
  // Starts listening before the click, since the new page could open before a later wait begins.
  const opened = page.context().waitForEvent('page');
  await button(page, 'View attachment').click();
  await expect((await opened).getByText('Schöne Grüße')).toBeVisible();
  await button(page, 'Delete attachment').click();
  // The second press of the double click comes while the first removal may still be running, and
  // must not turn the success into a failure.
  await button(page, 'Remove').dblclick();
  await expectAlert(page, 'Attachment deleted successfully');
  await expect(page.getByText('No attachment found.')).toBeVisible();
  await showNotes(page);
  // Waiting for Pay first shows that the notes are there. Otherwise the count of 0 below would
  // also pass on a page still loading.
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
  // The survey's time runs out while the other dialog is open. That no dialog is left after Cancel
  // shows that it was neither laid over it nor waiting right behind it.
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
  // Comparing with a list of one also checks its length, so a second entry from the double click
  // would fail here.
  expect(store.find(feedback, { meetingId: $id })).toMatchObject([{ value: 'BAD', sources: ['ATS Sync'] }]);
  // The same span brought the survey up before, and must now pass without it.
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
  // A list checks number and order too. In this width Summary is one tab among the others.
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
  // The strip of tabs is scrolled as people do it, since a click of the test would bring its tab there by itself.
  await page.getByRole('tab', { name: 'Summary' }).hover();
  for (let turn = 0; turn < 5; turn++) {
    await page.mouse.wheel(100, 0);
    // The frame callback runs before the page is painted and the timeout after it, so each turn of
    // the wheel takes effect before the next one comes.
    await page.evaluate(() => new Promise((painted) => requestAnimationFrame(() => setTimeout(painted))));
  }
  const notesTab = page.getByRole('tab', { name: 'Database Notes' });
  // A ratio of 1 asks for the whole tab, so one cut off at the edge doesn't pass.
  await expect(notesTab).toBeInViewport({ ratio: 1 });
  await notesTab.click();
  await expect(button(page, 'Save & Update')).toBeDisabled();
  await expect(noteField(page, 'Pay')).toHaveAttribute('contenteditable', 'false');
  await expect(page.getByText('Click anywhere to edit')).toBeHidden();
  const isWider = () => document.documentElement.scrollWidth > document.documentElement.clientWidth;
  expect(await page.evaluate(isWider)).toBe(false);

  // What somebody reads stays in sight in a window of another width, and on paper.
  const chosen = page.getByRole('tab', { selected: true });
  await page.setViewportSize({ width: 1280, height: 800 });
  // In the wide window two tabs are selected at once, Summary and the one chosen beside it. Back
  // in a narrow one, a single tab may be selected, and it has to be the one last clicked.
  await expect(chosen).toHaveText(['Summary', 'Database Notes']);
  await page.getByRole('tab', { name: 'Transcript' }).click();
  await page.setViewportSize({ width: 794, height: 1123 });
  await expect(chosen).toHaveText(['Transcript']);

  store.update(meetings, $id, { deletionId: 'deleted' });
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Meeting not found' })).toBeVisible();
});
