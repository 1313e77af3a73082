/*
 * Drives the meeting page in a browser while the test process reads and changes the service's
 * store directly. A test typically puts a meeting into the store, signs in at its address, waits
 * with meetingIsOpen where a form may open by itself, and then checks both what the page shows and
 * what was stored. Direct updates of the store play the part of colleagues and bots, which the
 * open page must notice without a reload. Routes that abort a request or hold it behind a promise
 * fix the order of events on the network, so they have to be set before the step that sends the
 * request. Saves arrive on their own time, so stored values are polled unless something awaited
 * earlier vouches for them.
 */
import { copyFileSync, readFileSync, rmSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import { trackingRecords } from '../service/integrations/tracking-system.ts';
import { contentsOfType } from '../service/meeting-types/contents-of-type.ts';
import { makeMeetingType } from '../service/meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../service/meetings/meetings.ts';
import { Files } from '../service/server/files.ts';
import { memberships, roles } from '../service/server/records.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import { addSampleCallerIds } from '../service/telephony/sample.ts';
import { endpoints } from '../src/core/api/endpoints.ts';
import { expect, expectAlert, openDatabasesLate, type TestTeam, test } from './fixtures.ts';
import { makeNote } from './make-note.ts';

/**
 * Maps the name of a note to its stored HTML. Missing contents or missing notes give an empty
 * object, so a poll can begin before anything is stored. Of two notes with the same name the later
 * one wins, and the keys follow the stored order, which one test compares.
 */
const notesOf = (store: Store, meetingId: string) =>
  Object.fromEntries(
    (store.get(meetingContents, meetingId)?.meetingNotes ?? []).map((note) => [note.name, note.manualNote]),
  );

/**
 * Stores a meeting type with three script pages and two note categories for the owner of the team.
 * The image on the second page has a broken source, and its error handler would change the title
 * of the document, so a test that shows this page can tell from the title whether the handler ran.
 */
function makeInterview(store: Store, team: TestTeam) {
  // Both categories spread these values and add only their name, so they share the same
  // externalFieldIds array.
  const category = { prompt: '', detailLevel: 0.5, manualOnly: false, externalFieldIds: [] };
  return makeMeetingType(store, team.owner, {
    name: 'Interview',
    script: {
      pages: ['<p>Say hello</p>', '<p>Ask why<img src="x" onerror="document.title=1"></p>', '<p>Thank</p>'],
    },
    noteTemplate: {
      categories: [
        { ...category, name: 'Experience' },
        { ...category, name: 'Salary' },
      ],
      email: false,
    },
  });
}

/** Waits for the meeting's page, and closes what it opens by itself. */
async function meetingIsOpen(page: Page) {
  // This button stands for a page on which the meeting can be held. Viewers don't get it, so their
  // test waits for another heading instead.
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeVisible();
  // The key goes to whatever is open at that moment, so it has to follow the wait: pressed on a
  // page that is still loading, it would close nothing.
  await page.keyboard.press('Escape');
}

test('notes are kept to the last word, and all else can be set meanwhile', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const type = makeInterview(store, team);
  // System, type and number together make the contact ID that is expected further down,
  // 'bullhorn-candidate-7'. The phone number turns up again in the phone form.
  store.insert(trackingRecords, {
    teamId: team.$id,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Ada Byron',
    emails: ['ada@example.com'],
    phoneNumbers: ['+16175550107'],
  });
  // Without a meeting type the button reads 'General', which is the name clicked next.
  const { $id } = makeMeeting(store, team.owner, { meeting: { description: 'Call', meetingTypeId: null } });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);

  await page.getByRole('button', { name: 'Meeting Type: General' }).click();
  await page.getByRole('menuitem', { name: 'Interview' }).click();
  await expect(page.getByText('Say hello')).toBeVisible();
  await page.getByRole('button', { name: 'Go to page 2' }).click();
  await expect(page.getByText('Ask why')).toBeVisible();
  await page.getByRole('button', { name: 'Go to last page' }).click();
  await expect(page.getByText('Thank')).toBeVisible();
  // Checked after the second script page was shown, so the error handler of its image has had its
  // chance to set the title to 1.
  await expect(page).toHaveTitle('Meeting Call | Noterra');

  const name = page.getByRole('textbox', { name: 'Edit Meeting name' });
  await name.fill('Interview with Ada');
  await name.press('Enter');
  await page.getByRole('button', { name: /^Record Name/ }).click();
  await page.getByRole('textbox', { name: 'Select Connected Record' }).fill('ada');
  await page.getByRole('menuitem', { name: /Ada Byron/ }).click();
  // The choice has to be finished before the phone form opens, because that form takes its number
  // from the connected record.
  await expect(page.getByRole('button', { name: 'Record Name: Ada Byron' })).toBeEnabled();
  await page.getByRole('button', { name: 'Connect Phone Call' }).click();
  // The pattern leaves open what stands before the number, since the record holds it with its
  // country code as +16175550107.
  await expect(page.getByPlaceholder('Enter phone number')).toHaveValue(/617 555 0107/);
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Make Meeting Private' }).click();
  await page.getByRole('button', { name: 'Make this Meeting Private' }).click();
  await expect(page.getByRole('button', { name: 'Private Meeting' })).toBeVisible();
  // A single read, not a poll: it counts on all four changes being stored by the time the 'Private
  // Meeting' button is visible.
  expect(store.get(meetings, $id)).toMatchObject({
    description: 'Interview with Ada',
    externalContactId: 'bullhorn-candidate-7',
    meetingTypeId: type.$id,
    private: true,
  });

  // Typing goes through the keyboard rather than through fill, because fill would focus the field
  // itself and hide a lost focus.
  const notes = page.getByRole('textbox', { name: 'Notes for Experience' });
  await notes.click();
  await page.keyboard.type('Ten years of Ada');
  // The category changes while the note is still being saved, and typing goes on there.
  await page.getByRole('button', { name: 'Salary' }).click();
  // There is no click on the new field, so the text lands in Salary only if choosing the category
  // also moved the focus there.
  await page.keyboard.type('90k');
  await expect(page.getByRole('textbox', { name: 'Notes for Salary' })).toHaveText('90k');
  // The note that was left in the middle of its saving must still arrive whole.
  await expect.poll(() => notesOf(store, $id).Experience).toBe('<p>Ten years of Ada</p>');
  await page.keyboard.type(' a year');
  // At once: the field has not even reported the edit.
  await page.getByRole('button', { name: 'End Recording' }).click();
  await expect(page.getByText("named 'Interview with Ada'.")).toBeVisible();
  // Read once, right after the page reports the end: the last words have to be stored before the
  // meeting finishes. '90k' and ' a year' were typed in two goes and must form one paragraph.
  expect(notesOf(store, $id).Salary).toBe('<p>90k a year</p>');
});

test('typing goes on in the category that is chosen from the menu of a narrow window', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // The team's ID is part of the note IDs, so notes of the same name in different teams don't
  // collide.
  const notes = ['General', 'Salary'].map((name) => makeNote(name, { $id: `${name}${team.$id}` }));
  const { $id } = makeMeeting(store, team.owner, { contents: { meetingNotes: notes } });
  // At this width the categories are offered in a combobox, where the wider window of the test
  // above has a button for Salary.
  await page.setViewportSize({ width: 800, height: 800 });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('textbox', { name: 'Notes for General' }).click();
  await page.keyboard.type('Knows Ada');
  await page.getByRole('combobox', { name: 'Note Category' }).click();
  await page.getByRole('option', { name: 'Salary' }).click();
  // Again without a click: when the menu closes, the focus has to pass to the field of the chosen
  // category.
  await page.keyboard.type('90 k');
  // Comparing the whole object also rules out a third note and text that ended up in the wrong
  // category.
  await expect
    .poll(() => notesOf(store, $id))
    .toEqual({ General: '<p>Knows Ada</p>', Salary: '<p>90 k</p>' });
});

test('a bot waits to be let in, records, pauses and leaves', async ({ page, team, store, signIn }) => {
  const meetingUrl = 'https://meet.google.com/abc-defg-hij';
  const { $id } = makeMeeting(store, team.owner, { meeting: { description: 'Video call', meetingUrl } });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  // The stored join address makes this dialog open by itself. That is why meetingIsOpen isn't used
  // here, as its Escape would close the dialog.
  const dialog = page.getByRole('dialog', { name: 'Connect a Bot' });
  const address = dialog.getByRole('textbox', { name: 'Meeting Join URL' });
  await expect(address).toHaveValue(meetingUrl);
  await address.fill('https://zoom.us/j/123');
  // Only the first request is aborted, so the second click on the same button gets through. In
  // between, the edited address must stay in the field and not fall back to the stored one.
  await page.route('**/sources/meeting-bot', (route) => route.abort(), { times: 1 });
  await dialog.getByRole('button', { name: 'Connect Bot' }).click();
  await expectAlert(page, "Noterra can't be reached");
  await expect(address).toHaveValue('https://zoom.us/j/123');
  await dialog.getByRole('button', { name: 'Connect Bot' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Meeting Bot' })).toBeVisible();
  // The bot is connected but hasn't been let in yet, so the page offers to disconnect it while
  // nothing is being recorded.
  await expect(page.getByRole('status', { name: 'Not Recording' })).toBeVisible();
  // Another window finds the bot there.
  await page.reload();
  // Names match as parts of a text by default, so without exact this would also find 'Not
  // Recording'.
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Pause Bot Recording' }).click();
  await page.getByRole('button', { name: 'Resume Bot Recording' }).click();
  // Waiting for an enabled button lets the pause and the resumption finish before the bot is
  // disconnected.
  await expect(page.getByRole('button', { name: 'Pause Bot Recording' })).toBeEnabled();
  await page.getByRole('button', { name: 'Disconnect Meeting Bot' }).click();
  await expect(page.getByRole('button', { name: 'Connect Meeting Bot' })).toBeVisible();
  // Polled because the button may change before the store does. Null is required: a meeting that
  // couldn't be found would give undefined and fail.
  await expect.poll(() => store.get(meetings, $id)?.activeSource).toBeNull();

  // Keys alone open one form in place of the other, and lead into it.
  await page.getByRole('button', { name: 'Connect Phone Call' }).press('Enter');
  await expect(page.getByPlaceholder('Enter phone number')).toBeFocused();
  await page.getByRole('button', { name: 'Connect Meeting Bot' }).press('Enter');
  await expect(address).toBeFocused();
  // A single dialog is left, so opening the bot form has closed the phone form.
  await expect(page.getByRole('dialog')).toHaveCount(1);
  // The focus is in the address field, so Enter submits the form with the address it holds.
  await page.keyboard.press('Enter');
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  // As when everybody leaves the video call.
  store.update(meetings, $id, { activeSource: null });
  await expectAlert(page, 'The meeting bot has left the call');
  await expect(page.getByRole('button', { name: 'Connect Meeting Bot' })).toBeVisible();
  // As when a colleague holds the meeting on the phone meanwhile.
  store.update(meetings, $id, { activeSource: { sourceId: 'call', type: 'phone' } });
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  // The source changes from phone to conference without being null in between, so the page has to
  // follow the type and not just whether there is a source.
  store.update(meetings, $id, { activeSource: { sourceId: 'other', type: 'conference' } });
  await expect(page.getByRole('button', { name: 'Disconnect Conference' })).toBeVisible();
  // The same change to null led to a message about the bot above. This time the message must name
  // the conference, the source that was held last.
  store.update(meetings, $id, { activeSource: null });
  await expectAlert(page, 'The conference call has ended');
  await expect(page.getByRole('status', { name: 'Not Recording' })).toBeVisible();
});

test('a planned meeting waits for its start, and can begin early', async ({ page, team, store, signIn }) => {
  // 600,000 milliseconds are ten minutes, long enough that the start still lies ahead when the
  // page is reloaded at the end.
  const startTime = new Date(Date.now() + 600_000).toISOString();
  const { $id } = makeMeeting(store, team.owner, { meeting: { description: 'Later', startTime } });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await expect(page.getByText('Starts on')).toBeVisible();
  // A hidden check also passes on an empty page, so it comes after the text about the start is
  // visible.
  await expect(page.getByRole('status', { name: 'Not Recording' })).toBeHidden();
  await page.getByRole('button', { name: 'Start Early' }).click();
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
  // The planned time hasn't come yet, so the microphone button can only return if the early start
  // outlives the page.
  await page.reload();
  await expect(page.getByRole('button', { name: 'Record with Microphone' })).toBeVisible();
});

test('an outside link makes exactly one meeting, also of a record that nobody finds', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // No record with this number is stored. The meeting must be made all the same and keep the
  // reference as 'bullhorn-candidate-404'.
  const link = new URLSearchParams({
    teamId: team.$id,
    contactId: '404',
    type: 'candidate',
    description: 'Ada',
  });
  // An object holds one value for a key, so the repeated parameter is appended. Both values must
  // reach the list of participants, in this order.
  link.append('participant', 'ada@example.com');
  link.append('participant', 'bo@example.com');
  await signIn(page, team.owner, `/app/start-meeting?${link}`);
  // The pattern ends with the meeting's ID, so the address of the link itself doesn't satisfy it.
  await page.waitForURL(/\/meetings\/\w+$/);
  await expect(page.getByRole('textbox', { name: 'Edit Meeting name' })).toHaveValue('Ada');
  // Stepping back leads to the start page, not to a second meeting.
  await page.goBack();
  await expect(page).toHaveURL('/app');
  await expect(page.getByRole('link', { name: 'Ada', exact: true })).toBeVisible();
  // One step further back the link must be gone from the history as well, since opening it again
  // could make another meeting.
  await page.goBack();
  await expect(page).not.toHaveURL(/start-meeting|meetings/);
  const made = store.find(meetings, { teamId: team.$id });
  // Counted only after both steps back, so a meeting made by either of them would show.
  expect(made).toHaveLength(1);
  expect(made[0]).toMatchObject({
    externalContactId: 'bullhorn-candidate-404',
    participants: ['ada@example.com', 'bo@example.com'],
  });
});

test('somebody who may start no meeting is told so by a link for one', async ({ page, team, signIn }) => {
  await signIn(page, team.add('Viewer'), `/app/start-meeting?teamId=${team.$id}&description=Ada`);
  await expect(page.getByText("You don't have permission to perform this action.")).toBeVisible();
  // Another try with the same role would be refused again, so only the way back is offered.
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL('/app');
});

test('the choice of a meeting type goes on by itself', async ({ page, team, store, signIn }) => {
  const type = makeInterview(store, team);
  // The clock has to be replaced before the page loads, or the page would set its timers on the
  // real one.
  await page.clock.install();
  // The address gives no meeting type, only a description that contains the name of one. The step
  // is still expected to open with that type chosen.
  const step = `/app/start-meeting/steps/2?teamId=${team.$id}&description=Interview%20with%20Bo`;
  await signIn(page, team.owner, step);
  await expect(page.getByRole('radio', { name: 'Interview' })).toBeChecked();
  // Runs the page's timers through 17 seconds without waiting that long. Nothing is clicked, so
  // only a timer can lead on to the meeting.
  await page.clock.runFor(17_000);
  await page.waitForURL(/\/meetings\/\w+$/);
  // Matching against a list of one also demands that exactly one meeting was made.
  expect(store.find(meetings, { teamId: team.$id })).toMatchObject([{ meetingTypeId: type.$id }]);
});

test('a recording made elsewhere finishes the meeting', async ({ page, team, store, signIn }) => {
  const { $id } = makeMeeting(store, team.owner, { meeting: { description: 'Dictation' } });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  // Submitted without a file first: the dialog must stay open and ask for one.
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(dialog.getByText('A file is required*')).toBeVisible();
  await dialog.locator('input[type=file]').setInputFiles('service/recordings/sample-talks/phone-screen.webm');
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  // The length may be stored after the heading appears, so it is polled. A value above 1 shows
  // that the file was really measured.
  await expect.poll(() => store.get(meetings, $id)?.duration).toBeGreaterThan(1);
});

test('an uploaded file takes the place of no other, and can be sent again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner);
  // Writes through the service's own class, so the file lies under the name that an upload to this
  // meeting takes.
  const files = new Files(readSettings(), store);
  const name = `recordings/${$id}/upload`;
  await files.write(name, Buffer.from('of a colleague'));
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  const talk = 'service/recordings/sample-talks/phone-screen.webm';
  await dialog.locator('input[type=file]').setInputFiles(talk);
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(dialog.getByRole('alert')).toContainText('already uploaded to this meeting');
  // The refusal alone isn't enough: the bytes of the earlier file must be unchanged too.
  expect(String(await files.read(name))).toBe('of a colleague');

  // It had arrived, and only the answer was lost.
  await files.write(name, readFileSync(talk));
  await dialog.locator('input[type=file]').setInputFiles(talk);
  // The stored bytes now equal those of the chosen file, so the upload that was refused a moment
  // ago counts as arrived and the meeting finishes.
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
});

test('a chosen recording stays when another form would open by itself, and is told to be gone once it is', async ({
  page,
  team,
  store,
  signIn,
}, testInfo) => {
  // Without stored numbers the late answer would bring nothing, and the conference button awaited
  // below depends on them.
  addSampleCallerIds(store, team.owner);
  const { $id } = makeMeeting(store, team.owner);
  // A gate for the request for caller IDs: its route waits for this promise, and the test opens it
  // once a file has been chosen.
  const { promise: isLate, resolve: answer } = Promise.withResolvers<void>();
  const callerIds = endpoints.v1.teams.dialer.getCallerId(team.$id);
  // Set before signing in, so that the first request is already caught. The star at the end also
  // lets an address with a query match.
  await page.route(`**${callerIds}*`, async (route) => {
    await isLate;
    await route.continue();
  });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  // A copy in the test's own folder, because the file is deleted later and other tests need the
  // sample.
  const talk = testInfo.outputPath('talk.webm');
  copyFileSync('service/recordings/sample-talks/phone-screen.webm', talk);
  await dialog.locator('input[type=file]').setInputFiles(talk);
  // The wait begins before the gate opens. Begun afterwards, it could miss the response.
  const answered = page.waitForResponse((response) => response.url().includes(callerIds));
  answer();
  await answered;
  // The button for conferences comes with the numbers.
  await expect(page.getByRole('button', { name: 'Connect Conference Call' })).toBeVisible();
  await expect(dialog.getByText('talk.webm')).toBeVisible();

  const finish = dialog.getByRole('button', { name: 'Upload and Finish' });
  await expect(finish).toBeEnabled();
  // The page got hold of the file when it was chosen but reads it for the upload only now, so the
  // deletion comes to light at this point.
  rmSync(talk);
  await finish.click();
  await expect(dialog.getByRole('alert')).toContainText('it was changed, moved or deleted');
  // A failed upload must not finish the meeting.
  expect(store.get(meetings, $id)?.status).toBe('created');
});

test('an upload that is under way when a colleague ends the meeting still becomes its recording', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { meeting: { description: 'Dictation' } });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  let release = () => {};
  // The promise runs its callback at once, so release is already the real function when the route
  // below is set.
  const ended = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(`**/recordings/${$id}/upload*`, async (route) => {
    await ended;
    await route.continue();
  });
  await page.getByRole('button', { name: 'Upload Recording' }).click();
  const dialog = page.getByRole('dialog', { name: 'Upload a Recording' });
  await dialog.locator('input[type=file]').setInputFiles('service/recordings/sample-talks/phone-screen.webm');
  // Resolves when the upload is sent, not when it is answered, as the route holds it back. The
  // wait is set up before the click so that the request can't slip by.
  const stored = page.waitForRequest((request) => request.url().includes(`/recordings/${$id}/upload`));
  await dialog.getByRole('button', { name: 'Upload and Finish' }).click();
  await stored;
  // dispatchEvent returns false when a listener cancelled the event, so false means that the page
  // would ask before it is left. The function runs in the browser and can't use variables of the
  // test.
  const leavesAtOnce = () => dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(await page.evaluate(leavesAtOnce)).toBe(false);

  const { access } = await team.add('Admin').signIn();
  const service = `http://localhost:${process.env.NOTERRA_SERVICE_PORT ?? 5000}`;
  const finish = `${service}${endpoints.v1.teams.meetings.finishMeeting(team.$id, $id)}`;
  // This request comes from the test process and not from the page, so the page's routes don't
  // touch it.
  expect((await fetch(finish, { method: 'POST', headers: { 'x-access-token': access } })).status).toBe(204);
  await expect.poll(() => store.get(meetings, $id)?.status).toBe('completed');
  await expect(page.getByText('Your file is still being uploaded and will be added.')).toBeVisible();
  // Let go only after the store says 'completed', which makes sure that the upload arrives after
  // the end.
  release();
  await expect(page.getByText("Admin Example has ended the meeting named 'Dictation'")).toBeVisible();
  // The meeting was already completed, so this length can only come from the late upload.
  await expect.poll(() => store.get(meetings, $id)?.duration).toBeGreaterThan(1);
});

test('a recording goes on when the text editor cannot be loaded, and the editor comes with the next try', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // Contents for no meeting type bring the category 'General', whose field is looked for below.
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  let fail = () => {};
  const isRecording = new Promise<void>((resolve) => {
    fail = resolve;
  });
  // Matches the editor's script within one part of the path, whatever stands between its name and
  // the ending.
  const CODE = /rich-text-editor[^/]*\.js/;
  await page.route(CODE, async (route) => {
    await isRecording;
    await route.abort();
  });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  // The editor's code is still held back here, so the recording must start without waiting for it.
  await page.getByRole('button', { name: 'Record with Microphone' }).click();
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  fail();
  await expect(page.getByText("The text editor couldn't be loaded.")).toBeVisible();
  // The promise is settled by now, so this try is aborted at once and the message has to come
  // back.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("The text editor couldn't be loaded.")).toBeVisible();
  await page.unroute(CODE);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('textbox', { name: 'Notes for General' }).fill('Still here');
  await expect.poll(() => notesOf(store, $id).General).toContain('Still here');
  // Two failures and one success later, the same recording must still be running on the page.
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
});

test('typing goes on when a colleague changes the type and the name, and outlives a closed page for its writer alone', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const type = makeInterview(store, team);
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  const address = `/app/teams/${team.$id}/meetings/${$id}`;
  await signIn(page, team.owner, address);
  await meetingIsOpen(page);
  await page.getByRole('textbox', { name: 'Notes for General' }).click();
  await page.keyboard.type('Ten years ');
  store.update(meetings, $id, { meetingTypeId: type.$id, description: 'Call with Ada' });
  // The new contents have Experience and Salary but no General, the category that is being written
  // in.
  store.update(meetingContents, $id, contentsOfType(store, type.$id));
  await expect(page.getByRole('button', { name: 'Experience' })).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Edit Meeting name' })).toHaveValue('Call with Ada');
  // No click comes before this, so the field, its focus and the place of the cursor must have
  // survived the change of type.
  await page.keyboard.type('of Ada');
  await expect.poll(() => notesOf(store, $id).General).toBe('<p>Ten years of Ada</p>');
  // The type's own categories come first, and the one kept for its text follows them.
  expect(Object.keys(notesOf(store, $id))).toEqual(['Experience', 'Salary', 'General']);

  const NOTES = /\/notes\/\w+$/;
  // Set on the context, so it holds for its other pages too and has to be removed before the
  // colleague's page opens.
  await context.route(NOTES, (route) => route.abort());
  // Three letters make three steps to the left, which puts the cursor before the last word. The
  // text then reads 'Ten years of modern Ada'.
  for (const _ of 'Ada') await page.keyboard.press('ArrowLeft');
  await page.keyboard.type('modern ');
  await expectAlert(page, 'Could not update note');
  await page.getByRole('button', { name: 'End Recording' }).click();
  await expectAlert(page, 'Your notes could not be saved yet.');
  // With unsaved notes the end must not go through, so the status is still the one from before.
  expect(store.get(meetings, $id)?.status).toBe('created');
  await page.close();
  await context.unroute(NOTES);

  const colleague = await context.newPage();
  await signIn(colleague, team.add('Admin'), address);
  await meetingIsOpen(colleague);
  await colleague.getByRole('button', { name: 'General' }).last().click();
  // The colleague's page shares the browser's storage but belongs to another account. It must show
  // what the service has, without the word that couldn't be saved.
  await expect(colleague.getByRole('textbox', { name: 'Notes for General' })).toHaveText('Ten years of Ada');
  await colleague.getByRole('button', { name: 'End Recording' }).click();
  await expect(colleague.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  await expect.poll(() => store.get(meetings, $id)?.status).toBe('completed');

  const nextVisit = await context.newPage();
  // Called before signing in loads the page, so that it is in force from the start.
  await openDatabasesLate(nextVisit);
  await signIn(nextVisit, team.owner, `${address}/history`);
  await nextVisit.getByRole('tab', { name: 'Database Notes' }).click();
  const note = nextVisit.getByRole('textbox', { name: 'General', exact: true });
  // Every save of the added word was aborted until the page closed, so it can only come from what
  // the browser kept for this member. It must be offered even though the meeting has ended
  // meanwhile.
  await expect(note).toHaveText('Ten years of modern Ada');

  // Another window of the same member shows what this one saves.
  const beside = await context.newPage();
  // Pages of one context share the sign-in, so the address can be opened directly.
  await beside.goto(`${address}/history`);
  await beside.getByRole('tab', { name: 'Database Notes' }).click();
  await note.fill('Ten years of Ada 95');
  await nextVisit.getByRole('button', { name: 'Save & Update' }).click();
  await expectAlert(nextVisit, 'Notes updated successfully');
  // This page isn't reloaded, so the saved text has to reach it from the other window.
  await expect(beside.getByRole('textbox', { name: 'General', exact: true })).toHaveText(
    'Ten years of Ada 95',
  );
});

test('two who write into one note, during the meeting and after it, keep each other’s words, and learn of contradictions', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  const address = `/app/teams/${team.$id}/meetings/${$id}`;
  // A page made from the browser gets a context of its own, so the two accounts share neither
  // sign-in nor storage.
  const colleague = await browser.newPage();
  await Promise.all([signIn(page, team.owner, address), signIn(colleague, team.add('Admin'), address)]);
  const fields = [page, colleague].map((one) => one.getByRole('textbox', { name: 'Notes for General' }));
  const [own, other] = fields as [Locator, Locator];
  /** Matches both texts in the order in which they arrived. */
  const eitherOrder = (one: string, another: string) =>
    new RegExp(`^(?:<p>)?(?:${one}(?:</p><p>)?${another}|${another}(?:</p><p>)?${one})(?:</p>)?$`);
  for (const field of fields) await field.click();
  // Both type at the same time, key by key. With fill, each would replace the whole text in one go
  // and nothing would interleave.
  await Promise.all([own.pressSequentially('Ten years'), other.pressSequentially('Wants 95k')]);
  // Either text may come first, in one paragraph or in two, but each must be in one piece: letters
  // of both mixed together don't match.
  await expect.poll(() => notesOf(store, $id).General).toMatch(eitherOrder('Ten years', 'Wants 95k'));
  // Each goes on where the own words ended.
  await Promise.all([own.pressSequentially(' of Ada'), other.pressSequentially(' at least')]);
  const both = eitherOrder('Ten years of Ada', 'Wants 95k at least');
  await expect.poll(() => notesOf(store, $id).General).toMatch(both);

  store.update(meetings, $id, { status: 'completed' });
  // The combined note is filled from the manual one, so that both members find these words on the
  // history page.
  store.update(meetingContents, $id, ({ meetingNotes }) => ({
    meetingNotes: meetingNotes!.map((note) => ({ ...note, combinedNote: note.manualNote })),
  }));
  for (const one of [page, colleague]) {
    // Both load the page before either edits, so the second save starts from a text that doesn't
    // know the first change.
    await one.goto(`${address}/history`);
    await one.getByRole('tab', { name: 'Database Notes' }).click();
  }
  const notes = [page, colleague].map((one) => one.getByRole('textbox', { name: 'General', exact: true }));
  // Found by its words, so only this member's part of the note is replaced.
  await notes[0]!.getByText('Ten years').fill('Twelve years of Ada');
  await notes[1]!.getByText('Wants 95k').fill('Wants 99k');
  for (const one of [page, colleague]) {
    await one.getByRole('button', { name: 'Save' }).click();
    await expectAlert(one, 'Notes updated successfully');
  }
  // Looks at the page that saved last: it must show the other member's change beside its own.
  await expect(notes[1]!).toHaveText(eitherOrder('Twelve years of Ada', 'Wants 99k'));

  // The same words, of which only people can tell what is right.
  await page.reload();
  // This page saved before the colleague did and may lack 'Wants 99k'. After loading anew, both
  // edit the same words from the same starting text.
  await page.getByRole('tab', { name: 'Database Notes' }).click();
  await notes[0]!.getByText('Wants 99k').fill('Wants 110k');
  await notes[1]!.getByText('Wants 99k').fill('Wants 105k');
  await page.getByRole('button', { name: 'Save' }).click();
  await expectAlert(page, 'Notes updated successfully');
  // The order decides who is told: the first save goes through, and the second meets words that
  // have changed since it began.
  await colleague.getByRole('button', { name: 'Save' }).click();
  await expectAlert(colleague, 'A colleague has changed the same words meanwhile');
  // Neither version is dropped. The text is read without the border between paragraphs, so the
  // saved words and the member's own stand right beside each other.
  await expect(notes[1]!).toContainText('Wants 110kWants 105k');
});

test('a colleague who ends the meeting takes away no name and no dialog that is being written', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  const address = `/app/teams/${team.$id}/meetings/${$id}`;
  const colleague = await browser.newPage();
  await Promise.all([signIn(page, team.owner, address), signIn(colleague, team.add('Admin'), address)]);
  await page.getByRole('button', { name: 'Add a category' }).click();
  const dialog = page.getByRole('dialog', { name: 'Add a Database Note' });
  await dialog.getByLabel('Note Title').fill('Salary');
  // Filled without Enter, so the new name is still unsaved when the meeting ends.
  await colleague.getByRole('textbox', { name: 'Edit Meeting name' }).fill('Ada Byron');
  const closesAtOnce = () => dispatchEvent(new Event('beforeunload', { cancelable: true }));
  // False means that the page holds on to the unsaved name and would ask before closing.
  expect(await colleague.evaluate(closesAtOnce)).toBe(false);

  store.update(meetings, $id, { status: 'completed' });
  // The colleague's page moves on by itself, and the name it was holding must still be stored
  // after the end.
  await expect(colleague).toHaveURL(`${address}/completed`);
  await expect.poll(() => store.get(meetings, $id)?.description).toBe('Ada Byron');
  // The second answer comes long after the first, which tells of the end.
  for (let answers = 0; answers < 2; answers++) await page.waitForResponse(/\/details$/);
  await dialog.getByRole('switch', { name: 'Manual Only' }).check();
  await dialog.getByRole('button', { name: 'Add Note' }).click();
  // The page with the open dialog leaves for the completed view only once the note has been added.
  await expect(page).toHaveURL(`${address}/completed`);
  expect(notesOf(store, $id)).toHaveProperty('Salary');
});

test('a meeting that a colleague deletes while it is held is restored from its page', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  // Any ID here marks the meeting as deleted, and restoring it sets the field back to null.
  store.update(meetings, $id, { deletionId: 'deletion' });
  const notice = page.getByText('This meeting was deleted.');
  await notice.getByRole('button', { name: 'Restore' }).click();
  await expect(notice).toBeHidden();
  expect(store.get(meetings, $id)?.deletionId).toBeNull();
});

test('members who may only look cannot hold a meeting', async ({ page, team, store, signIn }) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  await signIn(page, team.add('Viewer'), `/app/teams/${team.$id}/meetings/${$id}`);
  await expect(page.getByRole('heading', { name: 'Cannot join meeting' })).toBeVisible();
  // Checked after the heading, since the button is also absent while the page is still loading.
  await expect(page.getByRole('button', { name: 'End Recording' })).toBeHidden();
  await page.getByRole('button', { name: 'Back To Dashboard' }).click();
  await expect(page).toHaveURL('/app');
});

test('a meeting whose end doesn’t reach the service says so until it has ended, also on a page that was loaded anew', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  await signIn(page, team.owner, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  // Every attempt to finish fails until the route is removed. The route belongs to the page and
  // stays in force across the reload.
  await page.route('**/finish', (route) => route.abort());
  await page.getByRole('button', { name: 'End Recording' }).click();
  const notice = page.getByRole('alert').filter({ hasText: 'Your meeting has not ended yet.' });
  await expect(notice).toBeVisible();
  await page.reload();
  // The notice must return on the fresh page, so the attempt to end the meeting has to outlive the
  // one that made it.
  await expect(notice).toBeVisible();
  await page.unroute('**/finish');
  await notice.getByRole('button', { name: 'End Recording' }).click();
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  await expect(notice).toBeHidden();
});

test('a member who loses the right to hold a meeting learns it, and talks on until they disconnect', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  const member = team.add('Admin');
  await signIn(page, member, `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('button', { name: 'Record with Microphone' }).click();
  // Waits until three seconds are on the timer, so the recording is truly under way when the role
  // changes.
  await expect(page.getByRole('timer', { name: 'Recorded time' })).toHaveText('00:03');
  const roleId = store.first(roles, { teamId: team.$id, name: 'Viewer' })!.$id;
  // The membership changes in the store while the page stays open, so the member must learn of it
  // without a reload.
  store.update(memberships, store.first(memberships, { accountId: member.accountId })!.$id, { roleId });
  const reason = "Your role doesn't allow editing this meeting any more.";
  await expect(page.getByText(`${reason} Your recording goes on`)).toBeVisible();
  await page.getByRole('button', { name: 'Disconnect Microphone' }).click();
  // The page that turns members away may appear only now, because showing it earlier would have
  // cut off the recording.
  await expect(page.getByRole('heading', { name: 'Cannot join meeting' })).toBeVisible();
});

test('a meeting that becomes private ends the recording of others, and leaves them the words that it takes no longer', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const { $id } = makeMeeting(store, team.owner, { contents: contentsOfType(store, null) });
  await signIn(page, team.add('Admin'), `/app/teams/${team.$id}/meetings/${$id}`);
  await meetingIsOpen(page);
  await page.getByRole('button', { name: 'Record with Microphone' }).click();
  await expect(page.getByRole('timer', { name: 'Recorded time' })).toHaveText('00:03');
  // Set up before the meeting becomes private, because the refused answer can come at any moment
  // after that.
  const refusal = page.waitForResponse(
    (answer) => /\/details$/.test(answer.url()) && answer.status() === 403,
  );
  const notes = page.getByRole('textbox', { name: /^Notes for/ });
  await notes.click();
  // Comes between focusing the field and typing, so the words are written when the service no
  // longer takes them.
  store.update(meetings, $id, { private: true });
  await page.keyboard.type('Ada starts in May');
  await expect(
    page.getByText('This meeting is private now, so only its owner can save notes.'),
  ).toBeVisible();
  await refusal;
  // Nobody talks on where nothing can be recorded any more.
  const told = page
    .getByRole('alert')
    .filter({ hasText: 'Olga Owner has made this meeting private, so only they can open it.' });
  await expect(told).toContainText('Your recording has ended.');
  await expect(page.getByText('Please copy what you have typed.')).toBeVisible();
  await expect(notes).toHaveText('Ada starts in May');

  // The page may ask before it is left with unsaved words, and accepting lets the reload go on.
  page.on('dialog', (question) => question.accept());
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Cannot join meeting' })).toBeVisible();
  // The words are kept across the reload but shown in a region instead of a text field, with
  // copying as the way to take them along.
  await expect(page.getByRole('region', { name: 'General' })).toHaveText(/Ada starts in May/);
  await page.getByRole('button', { name: 'Copy Notes' }).click();
  await expectAlert(page, 'Copied to clipboard');
});
