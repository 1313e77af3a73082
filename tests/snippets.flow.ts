/*
 * Takes recorded meetings through cutting snippets, sharing them by link and composing them into
 * submittals. Each test seeds the store through makeHeld, acts in the browser as a team member or
 * as a client with a link, and then checks the page, the store or both. Several tests change the
 * store while a page is open, to see how the page copes with what it couldn't know. Others mark or
 * refuse signed media addresses and move the page's clock, which the service doesn't share.
 */
import type { Page } from '@playwright/test';
import { contactIdOf, trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeeting, meetings } from '../service/meetings/meetings.ts';
import { recordings } from '../service/recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../service/recordings/sample-talk.ts';
import { Files } from '../service/server/files.ts';
import { newId } from '../service/server/ids.ts';
import { memberships, roles } from '../service/server/records.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import { sharablePages } from '../service/sharable-pages/pages.ts';
import { issueShareToken } from '../service/sharable-pages/share-tokens.ts';
import { addSnippet, newSnippet } from '../service/snippets/snippets.ts';
import type { Scope } from '../src/core/scope-catalogue.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import { expect, expectAlert, type TestTeam, test } from './fixtures.ts';

// The link is read back from the clipboard in the page, which the browser refuses without this
// permission.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] });

/**
 * Read once for all tests; makeHeld writes these bytes anew for each meeting.
 */
const TALK = readTalk(BROUGHT_TALK);

/** A meeting with a recording and a document. */
async function makeHeld(store: Store, team: TestTeam, more: Partial<Meeting> = {}) {
  // What the caller passes is spread last, so it replaces the defaults, as "Second talk" does with
  // the description. The brackets in the document are there on purpose: the submittal form warns
  // of them.
  const meeting = makeMeeting(store, team.owner, {
    meeting: { description: 'Screening with Ada', status: 'completed', ...more },
    contents: {
      documents: [
        {
          name: 'Profile',
          text: '<p>Ada, [notice period]</p>',
          template: '',
          type: 'adhoc',
          updatedAt: '2026-01-05T10:00:00Z',
        },
      ],
    },
  });
  const { $id } = meeting;
  const settings = readSettings();
  const files = new Files(settings, store);
  const name = `recordings/${$id}/finished`;
  // The file is written first, so that the recording inserted next names one that exists. That
  // recording takes the $id of its meeting.
  await files.write(name, TALK);
  const recording = store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 157 });
  return {
    $id,
    address: `/app/teams/${team.$id}/meetings/${$id}/history`,
    // Cuts seconds 42 to 50 of the 157, thus 8 seconds. It runs only when a test calls it, so a
    // meeting has no snippet until then.
    cut: (title: string) =>
      addSnippet(
        { store, files, settings },
        newSnippet(recording, { title, description: '', startTime: 42, endTime: 50 }),
      ),
  };
}

/**
 * Without exact, a name matches any part of a label: "Create" would also find "Create a Snippet",
 * and "Play" would find "Play Her best moment".
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

async function choose(page: Page, subject: string, action: string): Promise<void> {
  await button(page, `Actions for ${subject}`).click();
  await page.getByRole('menuitem', { name: action }).click();
}

const soundOf = (page: Page) =>
  page.locator('audio').evaluate(({ duration, paused }: HTMLAudioElement) => ({ duration, paused }));

/** Whether the sound that is played can be seen. */
const isDrawn = (page: Page) =>
  page.getByRole('img', { name: 'Sound spectrum' }).evaluate((canvas: HTMLCanvasElement) => {
    // Takes the row of pixels at half the height, with four values for each pixel. An empty canvas
    // holds only zeros there, so one value above 0 means that something is drawn.
    const middle = canvas.getContext('2d')?.getImageData(0, canvas.height / 2, canvas.width, 1).data;
    return middle?.some((value) => value > 0);
  });

/**
 * A player can be visible without having loaded anything; its time passes 0 only once there is
 * something to play. Callers poll this, since that takes a moment.
 */
const isHeard = (page: Page) =>
  page
    .getByRole('dialog')
    .locator('video')
    .evaluate(({ currentTime }: HTMLVideoElement) => currentTime > 0);

test('a moment of a meeting is cut, heard, shared with a client and taken back', async ({
  page,
  browser,
  team,
  store,
  signIn,
}) => {
  const { $id, address } = await makeHeld(store, team);
  // The clock is replaced before the first page loads, so that the page's timers follow it and can
  // be moved forward below.
  await page.clock.install();
  await signIn(page, team.owner, address);
  // The 157 seconds are 2 minutes and 37 seconds; the pattern takes anything from 02:30 to 02:39.
  await expect(page.getByText(/^00:00\/02:3\d$/)).toBeVisible();
  // Moves the player off its beginning, so that the form's start time shows whether it follows the
  // player's position.
  await page.getByRole('slider', { name: 'Duration' }).press('PageUp');
  await button(page, 'Cut a snippet').click();
  await expect(page.getByLabel('Start Time')).not.toHaveValue('00:00');
  await page.getByLabel('End Time').fill('00:50');
  await page.getByLabel('Start Time').fill('00:42');
  await button(page, 'Play').click();
  // The position moves on while it is being checked, so any second from 40 to 49 will do for a
  // start at 42.
  await expect(page.getByRole('slider', { name: 'Position' })).toHaveAttribute('aria-valuetext', /^00:4\d$/);
  await button(page, 'Create a Snippet').click();
  await page.getByLabel('Snippet Name').fill('Her best moment');
  await button(page, 'Create').click();
  await openTab(page, 'Snippets');
  const card = page.getByRole('article', { name: 'Her best moment' });
  await expect(card).toContainText('00:42 - 00:50');
  await expect(card).toContainText('Completed');

  await button(page, 'Play Her best moment').click();
  await expect.poll(() => isHeard(page)).toBe(true);
  await button(page, 'close').click();
  // By the next time, the address has expired. Within one second the service would sign the same one again.
  await page.route(/\/url$/, async (route) => {
    // The service still answers the request itself; only the mark "&renewed" is added to the
    // address, to tell it from the one used for the first play.
    const response = await route.fetch();
    await route.fulfill({ response, json: { data: `${(await response.json()).data}&renewed` } });
  });
  // Refuses every signed address without the mark, as if it had expired. The second play can
  // succeed only if the page asks for an address again.
  await page.route(/sig=/, (route) =>
    route.request().url().endsWith('&renewed') ? route.continue() : route.fulfill({ status: 403 }),
  );
  // Eleven seconds pass for the page alone. The service keeps real time, which is why the
  // addresses have to be marked by hand.
  await page.clock.fastForward(11_000);
  await button(page, 'Play Her best moment').click();
  await expect.poll(() => isHeard(page)).toBe(true);
  await button(page, 'close').click();

  await choose(page, 'Her best moment', 'Share');
  await button(page, 'Copy Link').click();
  await expectAlert(page, 'Copied to clipboard');
  const link = await page.evaluate(() => navigator.clipboard.readText());
  const client = await browser.newPage();
  // The client's page has a browser context of its own, so it brings no session and opens with the
  // link alone. It also needs its own clock, installed before the link is opened.
  await client.clock.install();
  await client.goto(link);
  await button(client, 'Play the recording').click();
  // From 42 to 50 makes 8 seconds. With 0 digits, closeTo accepts a difference of less than 0.5,
  // which leaves room for how the cut falls.
  await expect.poll(() => soundOf(client)).toEqual({ duration: expect.closeTo(8, 0), paused: false });
  await expect.poll(() => isDrawn(client)).toBe(true);
  // The wait begins before the click, or a quick download could start unnoticed.
  const download = client.waitForEvent('download');
  await client.getByRole('link', { name: 'Download Her best moment' }).click();
  expect((await download).suggestedFilename()).toBe('Her best moment.webm');
  // More than a day passes on the client's clock only, so the open page has to notice the expiry
  // by itself.
  await client.clock.fastForward('25:00:00');
  await expect(client.getByRole('heading', { name: 'Sorry, Link has expired!' })).toBeVisible();

  await choose(page, 'Her best moment', 'Delete');
  await expect(card).toBeHidden();
  // The card may vanish before the store has changed, hence the poll. An empty list is expected,
  // not undefined, so the meeting itself must remain.
  await expect.poll(() => store.get(meetings, $id)?.recordingSnippets).toEqual([]);
  const later = await browser.newPage();
  await later.goto(link);
  await expect(later.getByText('Resource Unavailable')).toBeVisible();

  await openTab(page, 'Submittals');
  // Sharing has made a submittal, which stays in the list although its snippet is gone.
  await expect(button(page, 'Actions for Her best moment')).toBeVisible();
  // Removed behind the page's back: the list still offers the submittal, and only opening it
  // brings out that it no longer exists.
  for (const submittal of store.find(sharablePages, { teamId: team.$id })) {
    store.remove(sharablePages, submittal.$id);
  }
  await choose(page, 'Her best moment', 'View');
  await expectAlert(page, 'This submittal was deleted meanwhile.');
  await expect(page.getByText('doesnt have any shareable pages')).toBeVisible();
});

test('a shared page that stood open for long plays at the first press', async ({ browser, team, store }) => {
  const held = await makeHeld(store, team);
  await held.cut('Her plans');
  // Read from the store after the cut, since the submittal below refers to the snippet by its $id.
  const [snippet] = store.get(meetings, held.$id)!.recordingSnippets;
  const { referenceId } = store.insert(sharablePages, {
    teamId: team.$id,
    accountId: team.owner.accountId,
    referenceId: newId(),
    title: 'Meet Ada',
    description: '',
    layoutId: 'stacked',
    meetingIds: [held.$id],
    datasources: [{ $id: newId(), meetingId: held.$id, type: 'snippet', sourceId: snippet!.$id }],
  });
  const token = await issueShareToken(store, referenceId, 1);
  // The page may have read another address meanwhile, or not, as on a computer that slept.
  for (const [passed, hasNewer] of [
    ['05:30', true],
    ['00:11', false],
  ] as const) {
    // Each case gets a fresh page and counts from 0. After five and a half minutes the page has
    // fetched a second address by itself; after eleven seconds it still has only the first.
    const page = await browser.newPage();
    // Within one second the service would sign the same address again.
    let asked = 0;
    await page.route(/\/url\?/, async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, json: { data: `${(await response.json()).data}&asked=${++asked}` } });
    });
    let refused = 0;
    // Only the first address is refused; the second, ending in "asked=2", goes through. The count
    // tells whether the page has tried the old one at all.
    await page.route(/asked=1$/, (route) => {
      refused++;
      return route.fulfill({ status: 403 });
    });
    await page.clock.install();
    await page.goto(`/app/teams/${team.$id}/sharable-pages/view/${referenceId}/external?token=${token}`);
    const progress = page.getByRole('slider', { name: 'Duration' });
    await progress.press('ArrowRight');
    await page.clock.fastForward(passed);
    // Checked before the press, so that a request caused by the press can't be taken for one made
    // during the wait.
    await expect.poll(() => asked).toBe(hasNewer ? 2 : 1);
    await button(page, 'Play the recording').click();
    // The snippet lasts 8 seconds, so a digit from 2 to 8 shows that the position has moved well
    // into it.
    await expect(progress).toHaveAttribute('aria-valuenow', /[2-8]/);
    // With a newer address the old one must never be tried. Without one it is tried and refused,
    // and the same press still has to lead to sound.
    expect(refused > 0).toBe(!hasNewer);
  }
});

test('whoever edits a submittal leaves on it what is of meetings that they can’t see, or that were deleted', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const editor = team.add('Contributor', 'Eve Editor');
  const role = { name: 'Editor', description: '', type: 'custom', status: 'published' } as const;
  // The role may edit the whole team's submittals, but of meetings it opens only the editor's own.
  // That is why one meeting is handed to the editor below and the other stays with the owner.
  const scopes: Scope[] = ['meetings.view', 'shareable-pages.edit_team', 'shareable-pages.view_team'];
  const { $id: roleId } = store.insert(roles, { ...role, teamId: team.$id, scopes });
  store.update(memberships, store.first(memberships, { accountId: editor.accountId })!.$id, { roleId });
  const [seen, hidden] = [await makeHeld(store, team), await makeHeld(store, team)];
  // A deletionId marks the meeting as deleted while its record stays, so the test can bring it
  // back later by setting null.
  const deleted = await makeHeld(store, team, { deletionId: newId() });
  store.update(meetings, seen.$id, { accountId: editor.accountId });
  // All three meetings have a document called Profile, so only the meetingId tells the items
  // apart, and the nickname shows on the shared page which is which.
  const itemOf = (meetingId: string, nickname: string) =>
    ({ $id: newId(), meetingId, type: 'document', sourceId: 'Profile', nickname }) as const;
  const { $id, referenceId } = store.insert(sharablePages, {
    teamId: team.$id,
    accountId: team.owner.accountId,
    referenceId: newId(),
    title: 'Met Ada',
    description: '',
    layoutId: 'stacked',
    meetingIds: [seen.$id, hidden.$id, deleted.$id],
    datasources: [
      itemOf(seen.$id, 'Who she is'),
      itemOf(hidden.$id, 'What she earns'),
      itemOf(deleted.$id, 'Where she lives'),
    ],
  });
  await signIn(
    page,
    editor,
    `/app/teams/${team.$id}/sharable-pages/edit/${$id}?referenceMeetingId=${seen.$id}`,
  );
  // Its name tells of the meeting, too.
  const unseen = "you can't see";
  await expect(page.getByRole('article', { name: 'Document' })).toContainText([unseen, unseen]);
  const isShown = page.getByRole('checkbox', { name: 'Document' }).first();
  await isShown.uncheck();
  await isShown.check();
  await page.getByRole('textbox', { name: 'Title', exact: true }).fill('Meet Ada');
  // The items began as Who, What, Where. Taking What off and putting it back made it Who, Where,
  // What. The first unseen one is now Where, and moving it up gives Where, Who, What.
  await button(page, 'Move "Document" up').first().click();
  await button(page, 'Update').click();
  await expectAlert(page, 'Submittal has been updated succesfully');

  // Brought back only after the update, so that the shared page can show that its item was kept
  // while the meeting was deleted.
  store.update(meetings, deleted.$id, { deletionId: null });
  const token = await issueShareToken(store, referenceId, 1);
  await page.goto(`/app/teams/${team.$id}/sharable-pages/view/${referenceId}/external?token=${token}`);
  await expect(page.getByRole('heading', { name: 'Meet Ada' })).toBeVisible();
  // What was taken off and put back stands last.
  const names = ['Where she lives', 'Who she is', 'What she earns'];
  await expect(page.getByRole('article')).toContainText(names);
  const download = page.waitForEvent('download');
  await page.getByRole('link', { name: 'Download What she earns' }).click();
  expect((await download).suggestedFilename()).toBe('What she earns.pdf');
});

test('a submittal is composed of several meetings, framed by the team’s looks, and edited', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const ada = {
    teamId: team.$id,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Ada Byron',
  } as const;
  store.insert(trackingRecords, { ...ada, emails: [], phoneNumbers: [] });
  // The id is derived from the same fields as the record. Both meetings carry it, which lets the
  // form opened from the first one offer the second as well.
  const externalContactId = contactIdOf(ada);
  const first = await makeHeld(store, team, { externalContactId });
  await makeHeld(store, team, { externalContactId, description: 'Second talk' });
  await first.cut('Her plans');

  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/document-branding`);
  await page.getByRole('switch', { name: 'Document branding' }).check();
  await button(page, 'Elements').click();
  const preview = page.frameLocator('iframe[title=Preview]');
  await expect(preview.getByText('Candidate Profile')).toBeVisible();
  // Loading a frame anew can add a step to the history, and Back would then walk through old
  // previews. The count must stay the same while the tag lines are typed.
  const countSteps = () => page.evaluate(() => history.length);
  const steps = await countSteps();
  // Header and footer each have a field of this name, so it is looked up within its own card.
  const fill = (card: string, text: string) =>
    page.getByRole('region', { name: card }).getByLabel('Tag Line', { exact: true }).fill(text);
  await fill('Footer', 'Since 1990');
  await expect(preview.getByText('Since 1990')).toBeInViewport();
  await fill('Header', 'Byron & Sons');
  await expect(preview.getByText('Byron & Sons')).toBeInViewport();
  expect(await countSteps()).toBe(steps);
  const isOn = page.getByRole('switch', { name: 'Document branding' });
  // The switch doesn't jump back until the page knows of the press.
  const pressed = await isOn.evaluate(async (input: HTMLInputElement) => {
    input.click();
    // Three microtasks in a row let promise callbacks that follow the click run, but no timer or
    // answer from the network can come in between.
    await new Promise<void>((resolve) => queueMicrotask(() => queueMicrotask(() => queueMicrotask(resolve))));
    return input.checked;
  });
  expect(pressed).toBe(false);
  // What can't be saved now doesn't hold the page, and is there again once it can.
  await expect(page.getByText('Please enable document branding')).toBeVisible();
  // dispatchEvent returns false when a listener cancels the event, so true means that the page
  // lets the user leave.
  expect(await page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(
    true,
  );
  await isOn.check();
  // The editor stays when neither a change nor the next read of the branding arrives.
  await expect(button(page, 'Save')).toBeEnabled();
  let failedReads = 0;
  // This fires when a request gets no answer at all, not for an answer with an error status. Only
  // reads are counted, from just before the connection is cut.
  page.on('requestfailed', (request) => {
    if (request.method() === 'GET') failedReads++;
  });
  await page.context().setOffline(true);
  await button(page, 'Save').click();
  // One for the change, and two tries to read the branding again.
  await expect.poll(() => failedReads).toBe(3);
  await button(page, 'Elements').click();
  await expect(page.getByRole('region', { name: 'Header' })).toContainText('Tag Line');
  await page.context().setOffline(false);
  await button(page, 'Save').click();
  await expect(button(page, 'Discard Changes')).toBeDisabled();
  // Both buttons are disabled while saving.
  await expect(button(page, 'Save')).toBeEnabled();

  await page.goto(first.address);
  await openTab(page, 'Submittals');
  await button(page, 'Create').click();
  await page.getByRole('checkbox', { name: 'Her plans' }).check();
  await openTab(page, 'Meetings');
  await page.getByText('Second talk').click();
  await expect(page.getByRole('checkbox', { name: 'Second talk' })).toBeChecked();
  await openTab(page, 'Elements');
  // The preview shows no text, so the list tells what a client would find in it.
  await expect(page.getByText('something still stands in brackets')).toHaveCount(2);
  // Both meetings have a Profile, so the name alone would match two boxes; this takes the second.
  await page.getByRole('checkbox', { name: 'Profile' }).nth(1).check();
  await page.getByRole('textbox', { name: 'Title', exact: true }).fill('Meet Ada');
  await page.getByRole('textbox', { name: 'Title of Profile' }).fill('Who she is');
  // The snippet was ticked first, so the document stands below it. One move up puts it on top, the
  // order in which the stored datasources are checked.
  await button(page, 'Move "Who she is" up').click();
  await openTab(page, 'Layout');
  await button(page, 'Uniform').click();
  await button(page, 'Publish').click();
  await expectAlert(page, 'Submittal created succesfully');

  const [stored] = store.find(sharablePages, { teamId: team.$id });
  expect(stored).toMatchObject({
    layoutId: 'uniform',
    datasources: [{ sourceId: 'Profile', nickname: 'Who she is' }, { type: 'snippet' }],
  });
  await expect(button(page, 'Share Meet Ada')).toBeInViewport();
  // The form is no step behind this page, but one ahead.
  await page.goForward();
  await expect(page.getByRole('heading', { name: 'Create Submittal' })).toBeVisible();
  await page.goBack();
  await choose(page, 'Meet Ada', 'Edit');
  await expect(page.getByRole('textbox', { name: 'Title of Profile' })).toHaveValue('Who she is');
  await button(page, 'Update').click();
  await expectAlert(page, 'Submittal has been updated succesfully');
  await expect(button(page, 'Share Meet Ada')).toBeInViewport();
  await page.goForward();
  await expect(page.getByRole('heading', { name: 'Update Submittal' })).toBeVisible();
  await page.goBack();
  // Saving without a change may alter nothing but the time of the update.
  expect(store.get(sharablePages, stored!.$id)).toEqual({ ...stored, $updatedAt: expect.any(String) });

  await choose(page, 'Meet Ada', 'View');
  await expect(page.getByRole('heading', { name: 'Meet Ada' })).toBeVisible();
  await expect(page.frameLocator('iframe[name=header]').getByText('Byron & Sons')).toBeVisible();
  await expect(page.getByRole('article')).toHaveCount(2);
  // The footer has its height before it is in sight, as on paper.
  await page.setViewportSize({ width: 1280, height: 300 });
  // Loaded anew in the low window, so that the footer is out of sight from the start and never had
  // a chance to be measured in view.
  await page.reload();
  const footer = page.locator('iframe[name=footer]');
  await expect.poll(async () => (await footer.boundingBox())?.height).toBeGreaterThan(40);
  await expect(footer).not.toBeInViewport();
  await page.setViewportSize({ width: 1280, height: 800 });

  await page.goBack();
  await choose(page, 'Meet Ada', 'Edit');
  await page.getByRole('textbox', { name: 'Title', exact: true }).fill('Ada alone');
  // The snippet vanishes while the form is open. The first press on Update must then name what
  // would be lost instead of dropping it silently, and keep the title typed before.
  store.update(meetings, first.$id, { recordingSnippets: [] });
  await button(page, 'Update').click();
  await expect(page.getByText('left out once you update: Her plans')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Title', exact: true })).toHaveValue('Ada alone');
});
