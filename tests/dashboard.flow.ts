/*
 * Follows the meetings dashboard through its list, filters, search, day calendar and dialogs, with
 * a real service whose store the tests can reach. Most tests fill the store first, sign in, and
 * then act in the page. Some write to the store while the page is open, to stand for changes made
 * elsewhere, and wait for the page to show them. Others count or hold back the list's requests,
 * since what is read and how often matters as much as what is shown. Rows are found by their
 * links, and calendar entries by their region.
 */
import type { Page } from '@playwright/test';
import { trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeetingType, meetingTypes } from '../service/meeting-types/meeting-types.ts';
import { makeMeeting, meetings } from '../service/meetings/meetings.ts';
import { memberships } from '../service/server/records.ts';
import type { Store } from '../service/server/store.ts';
import type { Member } from '../service/teams/make-team.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import { expect, expectAlert, test } from './fixtures.ts';

const HOUR_MS = 3_600_000;

/**
 * Gives a completed meeting of 600 unless told otherwise. The extra fields are spread last, so a
 * status or duration among them replaces the default. The owner decides whose meeting it is.
 */
function addMeeting(store: Store, owner: Member, description: string, more: Partial<Meeting> = {}): Meeting {
  const meeting = { description, status: 'completed', duration: 600, ...more } as const;
  return makeMeeting(store, owner, { meeting });
}

/** A team with 60 meetings, 27 of them the owner's. One has a type that is not in use any more. */
function addManyMeetings(store: Store, owner: Member, colleague: Member): void {
  const hoursAgo = (hours: number) => new Date(Date.now() - hours * HOUR_MS).toISOString();
  makeMeetingType(store, owner, { name: 'Intake' });
  const { $id: retired } = makeMeetingType(store, owner, { name: 'Retired', disabled: true });
  for (let index = 1; index <= 27; index++) {
    // Call 3 alone has the autoJoin tag and the disabled type. A filter by that tag must thus
    // leave exactly one row, while the other 26 calls are voicemail.
    const special = index === 3 ? { tags: ['autoJoin'], meetingTypeId: retired } : { tags: ['voicemail'] };
    addMeeting(store, owner, `Call ${index}`, { startTime: hoursAgo(index * 30), ...special });
  }
  for (let index = 1; index <= 33; index++) {
    // One hour earlier than the call of the same index, so the two members' meetings alternate:
    // Call 1 is 30 hours old, Chat 1 is 31, Call 2 is 60. No two share a start time, which keeps
    // the order by date definite.
    addMeeting(store, colleague, `Chat ${index}`, { startTime: hoursAgo(index * 30 + 1) });
  }
}

/** The requests of the list. */
const lists = /\/meetings\?.*dateDESC/;
/**
 * Counts the rows that have a link in them. A row without one, such as that which offers to try
 * again, is left out.
 */
const rowsOf = (page: Page) => page.getByRole('row').filter({ has: page.getByRole('link') });
/**
 * Exact, because "Call 1" is also a part of "Call 10" and "Call 27".
 */
const nameOf = (page: Page, name: string) => page.getByRole('link', { name, exact: true });

/** Scrolls a long list until a row, or what stands in its place, can be seen. */
const scrollTo = (page: Page, row: number, target = nameOf(page, `Call ${row}`)) =>
  expect(async () => {
    // Reckons with 72 pixels for a row, so row 27 is sought at 1944. The browser stops at the end
    // of what is loaded so far, which makes the list ask for more. The scroll is therefore
    // repeated until the target has come.
    await page.evaluate((top) => window.scrollTo(0, top), row * 72);
    // The short timeout hands control back to the outer retry, which scrolls again now that the
    // page may have grown. With a long one, each attempt would wait at a place that is out of
    // date.
    await expect(target).toBeInViewport({ timeout: 300 });
  }).toPass();

test('the list goes on while scrolling, and its filters outlive a restart', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addManyMeetings(store, team.owner, team.add('Contributor', 'Carl Colleague'));
  const lena = team.add('Contributor', 'Lena Leaving');
  await page.setViewportSize({ width: 1600, height: 900 });
  await signIn(page, team.owner);
  await expect(nameOf(page, 'Call 1')).toBeVisible();
  const table = page.getByRole('table', { name: 'Meetings' });
  // The 27 meetings of the owner and the heading row. With everyone's meetings it is 27 + 33 + 1 =
  // 61, as expected further down.
  await expect(table).toHaveAttribute('aria-rowcount', '28');
  // What stood behind an endless list would be out of the keys' reach.
  await page.getByRole('main').focus();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('region', { name: 'Calendar' }).getByRole('button').first()).toBeFocused();
  await scrollTo(page, 27);
  await expect(page.getByText('No more meetings.')).toBeVisible();
  await page.keyboard.press('Home');

  // The menu stays open between the options, and Escape closes it at the end. Clicking an option
  // toggles it, so the result depends on what was chosen before.
  const choose = async (pill: string, ...options: string[]) => {
    await page.getByRole('button', { name: pill }).click();
    for (const option of options)
      await page.getByRole('menuitemcheckbox', { name: option, exact: true }).click();
    await page.keyboard.press('Escape');
  };
  // The owner is chosen to begin with. The first click takes that choice away and the second adds
  // the colleague, so the chats come and the calls go.
  await choose('filter-from', 'Olga Owner (You)', 'Carl Colleague');
  await expect(nameOf(page, 'Chat 1')).toBeVisible();
  await expect(nameOf(page, 'Call 1')).toBeHidden();
  await choose('filter-from', 'All');
  await expect(table).toHaveAttribute('aria-rowcount', '61');
  await page.getByRole('button', { name: 'filter-tags' }).click();
  // The arrow key moves from the option to the action within it, and Enter uses that action, which
  // leaves this source as the only one chosen. It is the keyboard's way to what a mouse finds at
  // the end of the option.
  await page.getByRole('menuitemcheckbox', { name: 'Bot Added Automatically' }).press('ArrowRight');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await expect(rowsOf(page)).toHaveCount(1);
  await expect(nameOf(page, 'Call 3')).toBeVisible();
  // No meeting was given this type, so together with the tag filter nothing is left. Choosing all
  // types again must bring back Call 3, whose own type is disabled.
  await choose('filter-meeting-type', 'Intake');
  await expect(page.getByText('There are no meetings matching to show.')).toBeVisible();
  await choose('filter-meeting-type', 'All');
  await expect(nameOf(page, 'Call 3')).toBeVisible();

  const reads: string[] = [];
  // Listens before the reload, so that the very first request of the new page is among those
  // counted.
  page.on('request', (request) => reads.push(request.url()));
  await page.reload();
  await expect(rowsOf(page)).toHaveCount(1);
  await expect(page.getByRole('button', { name: 'filter-tags' })).toContainText('+1');
  // One request is enough only if the kept filters are known before the list is first read.
  // Reading without them and then again with them would make two.
  expect(reads.filter((url) => lists.test(url))).toHaveLength(1);
  // A reset goes back to the owner's own meetings, 27 and the heading, and not to those of the
  // whole team.
  await page.getByRole('button', { name: 'filter-reset' }).click();
  await expect(table).toHaveAttribute('aria-rowcount', '28');

  // Two are chosen, and two are left in the team once one of them has gone: not the same two.
  await choose('filter-from', 'Lena Leaving');
  // The choice still names the member who is gone. If it were judged by numbers alone, two chosen
  // of two in the team would pass for everyone and give 61 rows. The 28 expected below are the
  // owner's own.
  store.remove(memberships, store.first(memberships, { accountId: lena.accountId })!.$id);
  await page.reload();
  await expect(table).toHaveAttribute('aria-rowcount', '28');
});

/** A meeting of the owner's on each of the past days, the latest first: "Call 1", "Call 2" and so on. */
function addDailyMeetings(store: Store, owner: Member, days: number): void {
  for (let day = 1; day <= days; day++) {
    const startTime = new Date(Date.now() - day * 24 * HOUR_MS).toISOString();
    addMeeting(store, owner, `Call ${day}`, { startTime });
  }
}

test('a long list goes on after a change and after a failure', async ({ page, team, store, signIn }) => {
  // Made without a start time, unlike the daily ones. It is the entry that the calendar offers
  // below, and with the 599 others it makes a list of 600.
  addMeeting(store, team.owner, 'Now');
  addDailyMeetings(store, team.owner, 599);
  await page.setViewportSize({ width: 1600, height: 900 });
  await signIn(page, team.owner);
  await expect(nameOf(page, 'Call 1')).toBeVisible();
  let reads = 0;

  // The next page is due while the list is being read again, which takes a few requests only.
  await scrollTo(page, 90);
  // Each answer is held back by 300 ms, which leaves time for scrolling to ask for the next page
  // while the first pages are still being read again. The handler is set after the first scroll,
  // so the count begins with the change.
  await page.route(lists, async (route) => {
    reads++;
    await new Promise((resolve) => setTimeout(resolve, 300));
    await route.continue();
  });
  await page.getByRole('region', { name: 'Calendar' }).getByRole('button', { name: 'Now' }).click();
  // Changing a meeting is what makes the page read its list again.
  await page.getByRole('switch', { name: 'Make Meeting Private' }).click();
  await page.getByRole('button', { name: 'close' }).click();
  // Makes sure that the new reading has begun before the scroll goes on; otherwise the two might
  // not overlap.
  await expect.poll(() => reads).toBeGreaterThan(0);
  await scrollTo(page, 250);
  // The limit covers both the repeated reading and the pages on the way to row 250. Readings that
  // keep starting over would go past it.
  expect(reads).toBeLessThan(7);
  // Waits for the handlers that still hold a request. One that finished later could disturb the
  // count, which starts again from zero below.
  await page.unrouteAll({ behavior: 'wait' });

  // A failure is told once, then the list waits.
  reads = 0;
  await page.route(lists, (route) => {
    // What is under way is read again meanwhile, without a cursor.
    if (!route.request().url().includes('cursor')) return route.continue();
    // Only requests with a cursor, those for further pages, are counted and made to fail.
    reads++;
    return route.fulfill({ status: 400, json: { code: 'validation_error' } });
  });
  const retry = page.getByRole('row').getByRole('button', { name: 'Try again' });
  // Row 599 can't arrive while its page fails, so the scroll looks for the button that stands in
  // its place.
  await scrollTo(page, 599, retry);
  // The end of the list stays in view all this time, which could set off one request after
  // another. The count must still be one when the time is over.
  await page.waitForTimeout(1500);
  expect(reads).toBe(1);
  // Lifted before the click, so that the new attempt reaches the service.
  await page.unroute(lists);
  await retry.click();
  await scrollTo(page, 599);
});

test('what is under way is followed, and nothing else of a long list is read for it', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // This meeting and the next are unfinished, each in a different state, and are the newest in the
  // list. The 120 daily ones behind them are completed.
  const { $id } = addMeeting(store, team.owner, 'Just held', { status: 'summarize' });
  const { $id: leftId } = addMeeting(store, team.owner, 'Just left', { status: 'created' });
  addDailyMeetings(store, team.owner, 120);
  await page.setViewportSize({ width: 1600, height: 900 });
  await signIn(page, team.owner);
  // Loads the further pages first. Had they not been read, finding no request with a cursor later
  // would prove nothing.
  await scrollTo(page, 120);
  const reads: string[] = [];
  // The && records a request only if it is one of the list's. Listening starts after the scroll,
  // whose own requests do have cursors.
  page.on('request', (request) => lists.test(request.url()) && reads.push(request.url()));
  // Has a duration now, while its status is still "created". The page has to go on following it
  // until the status changes too.
  store.update(meetings, leftId, { duration: 60 });
  store.update(meetings, $id, { status: 'failed' });
  // Back to the top, where the two newest meetings have their rows.
  await page.evaluate(() => window.scrollTo(0, 0));
  await expect(rowsOf(page).filter({ hasText: 'Just held' })).toContainText('Failed');
  // The service ends a meeting some time after its call.
  store.update(meetings, leftId, { status: 'failed' });
  await expect(rowsOf(page).filter({ hasText: 'Just left' })).toContainText('Failed');
  // Changes were seen twice by now, and neither led to another reading of the pages further down.
  expect(reads.filter((url) => url.includes('cursor'))).toEqual([]);
  // The calendar leaves a meeting out while it is analysed, and no longer.
  const day = page.getByRole('region', { name: 'Calendar' });
  await expect(day.getByRole('button', { name: 'Just held' })).toBeVisible();
});

test('a search is sent once the text rests, and the box stays as it is when nothing is found', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addMeeting(store, team.owner, 'Interview with Zoë');
  addMeeting(store, team.owner, 'Stand-up');
  // Installed before the page opens, so that the page's timers run by this clock and can be
  // stopped later.
  await page.clock.install();
  await signIn(page, team.owner);
  const searches: string[] = [];
  page.on('request', (request) => {
    // Requests without a description, or with an empty one, are no searches and are passed over.
    const text = new URL(request.url()).searchParams.get('description');
    if (text) searches.push(text);
  });
  const box = page.getByRole('searchbox', { name: 'search-meetings' });
  await expect(rowsOf(page)).toHaveCount(2);
  // However slow the machine is, this takes no time.
  let now = Date.now();
  // Stops the page's clock, acts, and lets it run again, so no delay of the page can end between
  // two keys. The clock can't be paused at a time that has passed, which is why each use goes a
  // minute further ahead.
  const atOnce = async (act: () => Promise<void>) => {
    now += 60_000;
    await page.clock.pauseAt(now);
    await act();
    await page.clock.resume();
  };
  // Capitals find "Zoë" as well, including the letter with the diaeresis.
  await atOnce(() => box.pressSequentially('ZOË'));
  await expect(rowsOf(page)).toHaveCount(1);
  await expect(nameOf(page, 'Interview with Zoë')).toBeVisible();
  await box.press('x');
  await expect(page.getByText('There are no meetings matching to show.')).toBeVisible();
  await expect(box).toBeFocused();
  await expect(box).toHaveValue('ZOËx');
  // Three keys typed in one go made one search, and the single "x" another. Searches for "Z" or
  // "ZO" would show up here.
  expect(searches).toEqual(['ZOË', 'ZOËx']);

  // A reset also forgets text that was not searched for yet.
  await box.press('Tab');
  await expect(page.getByRole('button', { name: 'filter-from' })).toBeFocused();
  // The text and the reset fall into the same stopped moment, so the reset comes while the search
  // is still due.
  await atOnce(async () => {
    await box.fill('Stand');
    await page.getByRole('button', { name: 'filter-reset' }).press('Enter');
  });
  await expect(rowsOf(page)).toHaveCount(2);
  await expect(box).toHaveValue('');
  // Leaves time for a forgotten search to be sent after all, before the count is compared.
  await page.waitForTimeout(1200);
  expect(searches).toHaveLength(2);
});

test("the day's calendar moves on with the time and prepares a meeting", async ({
  page,
  team,
  store,
  signIn,
}) => {
  // Today at a full hour in local time, written as an ISO string. The inner call returns
  // milliseconds, from which the outer Date is made.
  const at = (hours: number) => new Date(new Date().setHours(hours, 0, 0, 0)).toISOString();
  const planned = { status: 'created', meetingUrl: 'https://meet.example/1' } as const;
  addMeeting(store, team.owner, 'First', { ...planned, startTime: at(12), endTime: at(13) });
  // Has no end on purpose: the calendar gives it half an hour, which is the "2:00pm - 2:30pm"
  // expected below.
  addMeeting(store, team.owner, 'Second', { ...planned, startTime: at(14) });
  const { $id: intake } = makeMeetingType(store, team.owner, { name: 'Intake' });
  const person = { teamId: team.$id, emails: ['ada@mail.example'], phoneNumbers: [] };
  store.insert(trackingRecords, {
    ...person,
    system: 'bullhorn',
    type: 'candidate',
    number: '17',
    name: 'Ada Byron',
  });
  await page.setViewportSize({ width: 1600, height: 1000 });
  // Sets the page's time to eleven, before either meeting. Without it, the outcome would depend on
  // the hour at which the test runs.
  await page.clock.install({ time: new Date(at(11)) });
  await signIn(page, team.owner);

  const day = page.getByRole('region', { name: 'Calendar' });
  const tile = (name: string) => day.getByRole('button', { name });
  // Compares the upper edges; y grows downwards, so the smaller value is higher up. Each call
  // measures anew, since the line moves with the time.
  const isLineAbove = async (name: string) => {
    const line = await day.getByRole('img', { name: 'Now' }).boundingBox();
    return line!.y < (await tile(name).boundingBox())!.y;
  };
  await expect(tile('Second')).toContainText('2:00pm - 2:30pm');
  expect(await isLineAbove('First')).toBe(true);
  // From 11:00 to about 12:30, which is within the first meeting (12 to 13) and before the second
  // at 14. The line must now be below the upper edge of the one and above that of the other.
  await page.clock.runFor(90 * 60_000);
  await expect(tile('First')).toHaveAttribute('data-status', 'current');
  expect(await isLineAbove('First')).toBe(false);
  expect(await isLineAbove('Second')).toBe(true);

  await tile('Second').click();
  const dialog = page.getByRole('dialog', { name: 'Second' });
  await dialog.getByRole('switch', { name: 'Bot Auto Joins' }).click();
  const privacy = dialog.getByRole('switch', { name: 'Make Meeting Private' });
  await privacy.press('Space');
  // Both switches have to be stored before their state is looked at, because the reload further
  // down shows only what the service has.
  await expect(dialog.getByLabel('Saving')).toHaveCount(0);
  await expect(privacy).toBeChecked();
  // A control that is disabled while it saves would lose the focus, and people at a keyboard would
  // have to find their place again.
  await expect(privacy).toBeFocused();
  await dialog.getByRole('button', { name: 'Meeting Type: General' }).click();
  await page.getByRole('menuitem', { name: 'Intake' }).click();
  // A locator looks for its element each time it is used, so this one also serves after the
  // reload.
  const type = dialog.getByRole('button', { name: 'Meeting Type: Intake' });
  await expect(type).toBeEnabled();
  await expect(type).toBeFocused();
  await dialog.getByRole('button', { name: 'Record Name: Select an option' }).click();
  await page.getByPlaceholder('Search for a contact').fill('byr');
  // The search waits for the typing to rest. Moving the page's clock on by a second ends that
  // delay without a real wait.
  await page.clock.runFor(1000);
  await page.getByRole('menuitem', { name: 'Ada Byron (ada@mail.example)' }).click();
  await expect(dialog.getByRole('button', { name: 'Record Name: Ada Byron' })).toBeEnabled();
  await dialog.getByRole('button', { name: 'close' }).click();
  await expect(tile('Second')).toContainText('Auto');

  // A type that is archived meanwhile keeps its name.
  store.update(meetingTypes, intake, { disabled: true });
  await page.reload();
  await tile('Second').click();
  await expect(dialog.getByRole('switch', { name: 'Bot Auto Joins' })).toBeChecked();
  await expect(privacy).toBeChecked();
  await expect(type).toBeVisible();
  await expect(dialog.getByRole('button', { name: 'Record Name: Ada Byron' })).toBeVisible();

  // A change that fails is told, also when the dialog was closed meanwhile, and the switch shows what is stored.
  const { promise: isClosed, resolve: close } = Promise.withResolvers<void>();
  // Holds the answer until the test lets it go, so the failure is certain to arrive after the
  // dialog has closed.
  await page.route('**/privacy', async (route) => {
    await isClosed;
    await route.fulfill({ status: 500, json: {} });
  });
  await privacy.click();
  await dialog.getByRole('button', { name: 'close' }).click();
  await expect(dialog).toBeHidden();
  close();
  await expectAlert(page, 'An error has occurred, please try again later.');
  await tile('Second').click();
  // The click meant to turn the switch off. Its request failed, so it has to be on again, as
  // stored.
  await expect(privacy).toBeChecked();
});

test('the details dialog goes by what became of the meeting, and by the role', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const viewer = team.add('Viewer');
  const planned = { status: 'created', meetingUrl: 'https://meet.example/1' } as const;
  const soon = new Date(Date.now() + 60_000).toISOString();
  const { $id: finished } = addMeeting(store, viewer, 'Finished', planned);
  const { $id: deleted } = addMeeting(store, viewer, 'Deleted', planned);
  // Three participants, one of them the viewer, who isn't counted as a guest: the dialog says "2
  // guests".
  const participants = [viewer.name, 'Ada Byron', 'Bo Chen'];
  addMeeting(store, viewer, 'Planned', { ...planned, startTime: soon, participants });
  await page.setViewportSize({ width: 1600, height: 1000 });
  await signIn(page, viewer);
  const tile = (name: string) =>
    page.getByRole('region', { name: 'Calendar' }).getByRole('button', { name, exact: false });

  await tile('Planned').click();
  const dialog = page.getByRole('dialog', { name: 'Planned' });
  await expect(dialog).toContainText('2 guests');
  // The meeting is the viewer's own, and still the role keeps each of these controls disabled.
  await expect(dialog.getByRole('switch', { name: 'Bot Auto Joins' })).toBeDisabled();
  await expect(dialog.getByRole('button', { name: 'Meeting Type: General' })).toBeDisabled();
  await expect(dialog.getByRole('button', { name: 'Record Name: Select an option' })).toBeDisabled();
  await dialog.getByRole('button', { name: 'close' }).click();

  // Marked as deleted behind the page's back, while its entry is still in the calendar. The click
  // has to find this out, say so and take the entry away.
  store.update(meetings, deleted, { deletionId: 'gone' });
  await tile('Deleted').click();
  await expectAlert(page, '"Deleted" has been deleted.');
  await expect(tile('Deleted')).toHaveCount(0);

  // The entry was drawn when this meeting was still planned. Once completed, it offers the way to
  // its page in place of the settings.
  store.update(meetings, finished, { status: 'completed' });
  await tile('Finished').click();
  await page.getByRole('button', { name: 'Open in Noterra' }).click();
  await expect(page).toHaveURL(/history$/);
});

test('a phone shows the list or the day, and filters in a dialog', async ({
  browser,
  team,
  store,
  signIn,
}) => {
  // Touch is settled when a browser context is made, so the test opens a page of its own. Without
  // hasTouch, tap() would throw.
  const page = await browser.newPage({ hasTouch: true, viewport: { width: 400, height: 800 } });
  addMeeting(store, team.owner, 'Voicemail', { tags: ['voicemail'] });
  addMeeting(store, team.owner, 'Recorded here', { tags: ['local'] });
  await signIn(page, team.owner);
  await expect(rowsOf(page)).toHaveCount(2);
  await page.getByRole('button', { name: 'filter-dialog' }).click();
  const filters = page.getByRole('dialog', { name: 'Filters' });
  await expect(filters.getByRole('button', { name: 'From: Olga Owner (You)' })).toBeVisible();
  await filters.getByRole('button', { name: /^Sources:/ }).click();
  // Where a mouse would find "Only".
  const voicemail = page.getByRole('menuitemcheckbox', { name: 'Voicemail' });
  const { width } = (await voicemail.boundingBox())!;
  // Aims 24 pixels from the right edge. On a touch screen that spot must act like the rest of the
  // option and uncheck it; the "Only" action would have left it checked.
  await voicemail.tap({ position: { x: width - 24, y: 16 } });
  await expect(voicemail).not.toBeChecked();
  await page.keyboard.press('Escape');
  // The calendar fills the window, and nothing beside it could be tapped.
  await filters.getByRole('button', { name: 'Date Range: Select Option' }).tap();
  // Both conditions have to hold for the same element: a cell of the grid that is also marked as
  // today.
  const today = page.getByRole('gridcell').and(page.locator('[data-today]')).getByRole('button');
  await today.tap();
  // One tapped day is enough for a range, which then starts and ends today. Both meetings were
  // made just now, so it is the source filter that removes one of them.
  await page.getByRole('button', { name: 'Done' }).tap();
  await expect(filters.getByRole('button', { name: /^Date Range: .* to / })).toBeVisible();
  await filters.getByRole('button', { name: 'Apply All' }).tap();
  await expect(rowsOf(page)).toHaveCount(1);
  await expect(nameOf(page, 'Recorded here')).toBeVisible();

  await page.getByRole('button', { name: 'Calendar' }).click();
  // The list showed one meeting a moment ago; the day shows both, since the list's filters don't
  // apply to it.
  await expect(page.getByRole('region', { name: 'Calendar' }).getByRole('listitem')).toHaveCount(2);
  await expect(page.getByRole('table')).toBeHidden();
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(400);
});

test('a deleted meeting is gone from the day, and can be restored from the list', async ({
  page,
  team,
  store,
  signIn,
}) => {
  addMeeting(store, team.owner, 'Mistake');
  addMeeting(store, team.owner, 'Interview');
  await page.setViewportSize({ width: 1600, height: 900 });
  await signIn(page, team.owner);
  const tiles = page.getByRole('region', { name: 'Calendar' }).getByRole('listitem');
  await expect(tiles).toHaveCount(2);
  await nameOf(page, 'Mistake').click();
  await page.getByRole('button', { name: 'Delete' }).click();
  const question = page.getByRole('dialog', { name: 'Delete Meeting' });
  await expect(question).toContainText('Mistake');
  await question.getByRole('button', { name: 'Confirm Delete' }).click();
  await expectAlert(page, 'Meeting deleted successfully');
  await expect(tiles).toHaveCount(1);
  await expect(tiles).toContainText('Interview');
  const marks = page.getByRole('img', { name: 'This meeting is scheduled for deletion' });
  // The list keeps the deleted meeting and marks it, whereas the calendar has dropped it already.
  // That row is the way to restore it.
  await expect(rowsOf(page).filter({ has: marks })).toContainText('Mistake');
  await nameOf(page, 'Mistake').click();
  await page.getByRole('button', { name: 'Restore' }).click();
  await expect(page.getByRole('button', { name: 'Delete meeting' })).toBeVisible();
  // Goes back from the meeting's page to the dashboard, where list and calendar must both show the
  // restored meeting without a reload.
  await page.goBack();
  await expect(rowsOf(page)).toHaveCount(2);
  await expect(marks).toHaveCount(0);
  await expect(tiles).toHaveCount(2);
});
