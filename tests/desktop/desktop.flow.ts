import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { makeMeeting, meetings } from '../../service/meetings/meetings.ts';
import { recordings } from '../../service/recordings/recordings.ts';
import type { Member } from '../../service/teams/make-team.ts';
import { addSampleCallerIds } from '../../service/telephony/sample.ts';
import { expect, expectAlert, PASSWORD } from '../fixtures.ts';
import type { Computer, StandIn } from './electron.ts';
import { preventable } from './electron-window.ts';
import { MacSystem, test } from './run-shell.ts';

/**
 * Read from disk at each call, so it shows what the application has written so far and not what it
 * holds in memory.
 */
const readStore = ({ userData }: Computer) =>
  JSON.parse(readFileSync(path.join(userData, 'store.json'), 'utf8'));

/** Waits until the splash has given way to the main window. */
async function pageOf(app: StandIn): Promise<Page> {
  // There is no main window at first. The optional call then yields undefined, which isn't true,
  // so polling goes on until the window exists and is visible.
  await expect.poll(() => app.mainWindow?.isVisible()).toBe(true);
  return app.mainWindow!.page;
}

/** Signs in to the local service; an installed application asks the production service unless told otherwise. */
async function logIn(page: Page, { email }: Member) {
  // The choice of service is written to storage first and the page loaded again, so that it starts
  // with that choice.
  await page.evaluate(() => {
    localStorage.environment = JSON.stringify({ state: { selectedEnvironment: 'local' } });
  });
  await page.reload();
  await page.getByLabel('Email Address').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
}

/**
 * Also waits for the member's name, the sign that the interface is ready. Where a login should
 * lead straight to something else, logIn is used without this wait.
 */
async function signIn(page: Page, member: Member) {
  await logIn(page, member);
  await expect(page.getByRole('button', { name: member.name, exact: true })).toBeVisible();
}

test('starts behind its splash, and lives on in the tray until someone quits', async ({
  computer,
  start,
}) => {
  const startedAt = Date.now();
  const app = start();
  // The first window is the splash. Later the list is down to one again, which is then the main
  // window.
  await expect.poll(() => app.windows[0]?.isVisible()).toBe(true);
  const page = await pageOf(app);
  // However quickly the page loads, the splash holds the main window back for at least 2.5 seconds
  // from the start.
  expect(Date.now() - startedAt).toBeGreaterThanOrEqual(2500);
  await expect.poll(() => app.windows).toHaveLength(1);
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible();
  expect(computer.loginItem).toEqual({ openAtLogin: true, args: ['--hidden'] });

  app.mainWindow!.setFullScreen(true);
  await expect.poll(() => app.mainWindow!.isFullScreen()).toBe(true);
  app.mainWindow!.close();
  // A window in full screen has to leave that mode before it can hide, so right after close() it
  // is still visible. Outside full screen, as further down, it hides at once.
  expect(app.mainWindow!.isVisible()).toBe(true);
  await expect.poll(() => app.mainWindow!.isVisible()).toBe(false);
  expect(app.mainWindow!.isFullScreen()).toBe(false);
  app.mainWindow!.show();

  app.mainWindow!.close();
  expect(app.mainWindow!.isVisible()).toBe(false);
  // A second start on the same computer ends by itself and brings up the window of the first,
  // which had been closed to the tray.
  const second = start();
  await expect.poll(() => second.hasEnded).toBe(true);
  expect(app.mainWindow!.isVisible()).toBe(true);

  app.tray!.choose('Quit App');
  await expect.poll(() => app.hasEnded).toBe(true);
  expect(app.tray!.isDestroyed).toBe(true);

  // Stands for someone who has removed the login item. The next start must not put it back, as
  // checked below.
  computer.loginItem = undefined;
  const hidden = start({ arguments: ['--hidden'] });
  await expect.poll(() => hidden.mainWindow).toBeDefined();
  // Waits until the start is over, with one window left, since a window that is merely not shown
  // yet would pass the next check too early.
  await expect.poll(() => hidden.windows).toHaveLength(1);
  expect(hidden.mainWindow!.isVisible()).toBe(false);
  expect(computer.loginItem).toBeUndefined();
  hidden.tray!.choose('Open Noterra');
  expect(hidden.mainWindow!.isVisible()).toBe(true);
});

test('shows itself when it is opened by hand while a start at login is under way', async ({
  computer,
  start,
}) => {
  const app = start({ arguments: ['--hidden'], isWindows: true });
  // A plain start while the hidden one is still under way. It must turn the first start into a
  // visible one, or pageOf below would wait in vain.
  start();
  await pageOf(app);
  // Each version has a folder of its own; what starts at login must be the newest one.
  expect(computer.loginItem?.path).toBe('/programs/noterra/noterra');
});

/**
 * Lets every upload of sound fail, so that the pieces stay in the page's database, where they can
 * be counted. It has to be set before recording begins.
 */
const refuseSound = async (app: StandIn) =>
  (await app.browser).route(/comp=appendblock/, (route) => route.abort());

/** Counts the stretches of sound that wait in the page's database until storage takes them. */
const countUnsent = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // Opens the database in whatever version it has. The store "pieces" must exist already, so
        // this is for pages that have recorded; otherwise the transaction throws and the promise
        // stays open.
        const opening = indexedDB.open('recordings');
        opening.onsuccess = () => {
          const count = opening.result.transaction('pieces').objectStore('pieces').count();
          count.onsuccess = () => resolve(count.result);
        };
      }),
  );

test('records from the tray, also when asked before it can, and forgets the session at logout', async ({
  computer,
  start,
  team,
  store,
}) => {
  let app = start();
  await refuseSound(app);
  let page = await pageOf(app);
  await signIn(page, team.owner);

  // Recording from the tray has to bring back a hidden window as well.
  app.mainWindow!.hide();
  app.tray!.choose('Record Now');
  expect(app.mainWindow!.isVisible()).toBe(true);
  await expect(page).toHaveURL(/\/meetings\/\w+$/);
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  expect(app.tray!.item('Record Now').enabled).toBe(false);
  expect(store.find(meetings, { teamId: team.$id })).toHaveLength(1);
  // Some sound must be waiting before the recording stops, because the check after the logout
  // relies on it.
  await expect.poll(() => countUnsent(page)).toBeGreaterThan(0);
  app.tray!.choose('Stop Recording');
  await expect.poll(() => app.tray!.item('Record Now').enabled).toBe(true);

  app.tray!.choose('Quit App');
  await expect.poll(() => app.hasEnded).toBe(true);
  // The same computer again, so the member is still signed in and no login follows.
  app = start();
  await refuseSound(app);
  // The page takes its time, in which people press again.
  const { promise: isPressed, resolve: goOn } = Promise.withResolvers<void>();
  // Holds back the teams, which the page needs before it can record. The two requests from the
  // tray below thus arrive too early and have to be kept.
  await (await app.browser).route(/\/v1\/teams$/, async (route) => {
    await isPressed;
    await route.continue();
  });
  page = await pageOf(app);
  app.tray!.choose('Record Now');
  app.tray!.choose('Record Now');
  goOn();
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  // One meeting from before the restart and one more: the two early presses count as one request.
  expect(store.find(meetings, { teamId: team.$id })).toHaveLength(2);
  app.tray!.choose('Stop Recording');
  await expect.poll(() => app.tray!.item('Record Now').enabled).toBe(true);

  await page.evaluate(() => {
    location.hash = '#/app';
  });
  const account = page.getByRole('button', { name: team.owner.name, exact: true });
  await account.click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible();
  expect(app.log).toContain('Session is cleared');
  expect(await page.evaluate(() => localStorage.getItem('X-Access-Token'))).toBeNull();
  // Compared as a whole, so that anything of the session left in the file would fail here. The two
  // settings belong to the computer and stay.
  expect(readStore(computer)).toEqual({ launchAtStartup: true, 'ignored-notifications': {} });
  // Unsent sound outlives the session.
  expect(await countUnsent(page)).toBeGreaterThan(0);

  // Asked for while nobody is signed in. The request waits for the login and then starts the
  // recording, which is why logIn is used and not signIn, whose wait is for the dashboard.
  app.tray!.choose('Record Now');
  await logIn(page, team.owner);
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
});

test('answers a repeated record request once, and lets a running recording go on', async ({
  start,
  team,
  store,
}) => {
  const mac = new MacSystem();
  const app = start({ mac });
  const page = await pageOf(app);
  await signIn(page, team.owner);
  // Settled at first, so requests pass freely. Further down a pending promise takes its place; the
  // handler reads the variable at each request and then waits for the new one.
  let isAllowed = Promise.resolve();
  await page.route(/\/meetings$/, async (route, request) => {
    if (request.method() === 'POST') await isAllowed;
    // Passes the request to handlers that were set earlier, if there are some; continue() would go
    // past them to the network.
    await route.fallback();
  });
  const countMeetings = () => store.find(meetings, { teamId: team.$id }).length;
  const isRecording = () => app.tray!.item('Stop Recording').enabled;
  const stop = async () => {
    app.tray!.choose('Stop Recording');
    await expect.poll(isRecording).toBe(false);
  };

  // Started by the member; a call is detected meanwhile.
  await page.evaluate(() => {
    localStorage.preferLocalRecording = 'true';
    location.hash = '#/app/start-meeting/steps';
  });
  await expect.poll(isRecording).toBe(true);
  await page.evaluate(() => localStorage.removeItem('preferLocalRecording'));
  // Collects addresses from here on, when the recording has begun. An accepted call offer that led
  // anywhere else would be listed.
  const visited: string[] = [];
  page.on('framenavigated', () => visited.push(page.url()));
  mac.useMicrophone('4711', '/Applications/zoom.us.app/Contents/MacOS/zoom.us');
  await expect.poll(() => app.notifications).toHaveLength(1);
  app.notifications[0]!.press('Start Meeting');
  // The click shows that the page still responds, and gives a navigation time to happen before the
  // list is checked.
  await page.getByText('Database Notes').click();
  expect(visited).toEqual([]);
  expect(isRecording()).toBe(true);
  await stop();

  const { promise, resolve: allow } = Promise.withResolvers<void>();
  isAllowed = promise;
  app.tray!.choose('Record Now');
  await expect(page).toHaveURL(/\/steps\/3/);
  // The first request is stuck at creating its meeting. This second one must join it and not begin
  // another.
  app.tray!.choose('Record Now');
  allow();
  await expect(page).toHaveURL(/\/meetings\/\w+$/);
  // Whether the recording has begun at this moment is a matter of timing, and a further press must
  // do no harm. The count stays at two: one meeting started by the member and one from the tray.
  if (!isRecording()) app.tray!.choose('Record Now');
  await expect.poll(isRecording).toBe(true);
  expect(countMeetings()).toBe(2);

  // A recording that was stopped is no reason to wait.
  await stop();
  // Pressed while the finished meeting is still on screen; a third meeting has to come of it.
  app.tray!.choose('Record Now');
  await expect.poll(isRecording).toBe(true);
  expect(countMeetings()).toBe(3);
});

test('records a call, and opens its meeting when asked to record meanwhile', async ({
  start,
  team,
  store,
}) => {
  addSampleCallerIds(store, team.owner);
  const app = start();
  const page = await pageOf(app);
  await signIn(page, team.owner);
  await page.getByRole('button', { name: 'Open dialer' }).click();
  for (const digit of '6175550100') {
    // The name may end after the digit or go on after a space, as with letters on a key. The
    // pattern accepts both, but no label in which another digit follows directly.
    await page.getByRole('button', { name: new RegExp(`^Dial ${digit}( |$)`) }).click();
  }
  await page.getByRole('button', { name: 'Start call' }).click();
  const call = page.getByRole('region', { name: 'Active call' });
  // Waits for at least three seconds of the call: 00:03 fits the first half of the pattern and
  // 00:12 the second. The recording then has something in it.
  await expect(call.getByRole('timer')).toHaveText(/0[3-9]|[1-5]\d$/);
  await expect(call.getByRole('button', { name: 'Open Call' })).toBeEnabled();
  app.tray!.choose('Record Now');
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  const [meeting, ...others] = store.find(meetings, { teamId: team.$id });
  // The tray opened the meeting of the running call and made no second one.
  expect(others).toEqual([]);
  await page.getByRole('button', { name: 'Disconnect Phone' }).click();
  await page.getByRole('button', { name: 'End Recording' }).click();
  await expect(page.getByRole('heading', { name: 'Meeting Succesfully Completed' })).toBeVisible();
  // A recording is stored under the id of its meeting. Its duration is filled in some time after
  // the end, hence the polling.
  await expect.poll(() => store.get(recordings, meeting!.$id)?.duration).toBeGreaterThan(0);

  // A colleague's call that has ended is nothing to go back to.
  const { $id } = makeMeeting(store, team.owner);
  // Makes it look as if a colleague were on the phone in this meeting. The page is opened while
  // that is so and left again before the call ends, so what it remembers is out of date.
  store.update(meetings, $id, { activeSource: { sourceId: 'call', type: 'phone' } });
  const open = (address: string) =>
    page.evaluate((route) => {
      location.hash = route;
    }, address);
  await open(`/app/teams/${team.$id}/meetings/${$id}`);
  await expect(page.getByRole('button', { name: 'Disconnect Phone' })).toBeVisible();
  await open('/app');
  await expect(page.getByRole('heading', { name: 'Meetings' })).toBeVisible();
  store.update(meetings, $id, { activeSource: null });
  app.tray!.choose('Record Now');
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  // What the computer plays is the other side of the microphone's recording.
  await page.waitForResponse((answer) => /comp=appendblock/.test(answer.url()) && answer.ok());
  // By now there are three meetings. The new one is the one that is neither the member's first
  // call nor the colleague's.
  const recorded = store
    .find(meetings, { teamId: team.$id })
    .find((one) => ![meeting!.$id, $id].includes(one.$id));
  await page.getByRole('button', { name: 'End Recording' }).click();
  await expect.poll(() => store.get(recordings, recorded!.$id)?.sides).toHaveLength(1);
});

test('asks before it quits during a recording', async ({ start, team }) => {
  const app = start();
  const page = await pageOf(app);
  await signIn(page, team.owner);
  app.tray!.choose('Record Now');
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  // A browser lets a page object to being closed only after someone has used it, so without this
  // click the question might not come up.
  await page.getByText('Database Notes').click();

  app.leavesUnsaved = false;
  app.tray!.choose('Quit App');
  await expect.poll(() => app.questions).toHaveLength(1);
  // The refused quit has to be forgotten entirely. If the application still thought that it was
  // quitting, the next close would end it and not hide the window in the tray.
  await expect.poll(() => app.isQuitting).toBe(false);
  app.mainWindow!.close();
  expect(app.mainWindow!.isVisible()).toBe(false);
  expect(app.tray!.isDestroyed).toBe(false);

  app.leavesUnsaved = true;
  app.tray!.choose('Quit App');
  await expect.poll(() => app.hasEnded).toBe(true);
});

test('loads a page anew that has crashed during a recording, which goes on by itself', async ({
  start,
  team,
}) => {
  const app = start();
  const page = await pageOf(app);
  await signIn(page, team.owner);
  app.tray!.choose('Record Now');
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  // The page may object to being loaded anew during a recording, and an unanswered question would
  // block the load.
  page.on('dialog', (question) => question.accept());
  // Begins to wait before the crash is reported, since the load could otherwise be over before
  // anyone listens.
  const loaded = page.waitForEvent('domcontentloaded');
  // Only the event is sent; the page itself still runs. What is tested is the shell's reaction,
  // which is to load the page again.
  app.mainWindow!.webContents.emit('render-process-gone', {}, { reason: 'crashed' });
  await loaded;
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  app.tray!.choose('Stop Recording');
  await expect(page.getByRole('status', { name: 'Not Recording' })).toBeVisible();
});

test('offers to record detected calls, and to restart into a downloaded update', async ({
  computer,
  start,
  team,
  store,
}) => {
  const mac = new MacSystem();
  const app = start({ mac });
  const page = await pageOf(app);
  await signIn(page, team.owner);
  const openInvitation = async () => {
    await page.evaluate((teamId) => {
      location.hash = `#/app/teams/${teamId}/settings/team-members`;
    }, team.$id);
    await page.getByRole('button', { name: 'Invite Member' }).click();
  };
  await openInvitation();
  // Typed but not sent, so that there is something to lose when the detected call takes the page
  // elsewhere.
  await page.getByLabel('Name').fill('Ada Byron');

  mac.useMicrophone('4711', '/Applications/zoom.us.app/Contents/MacOS/zoom.us');
  await expect.poll(() => app.notifications).toHaveLength(1);
  const [zoom] = app.notifications;
  expect(zoom!.options).toMatchObject({ title: 'Zoom Call Detected', body: 'Record conversation?' });
  zoom!.press('Start Meeting');
  await expect(page).toHaveURL(/\/meetings\/\w+$/);
  expect(store.find(meetings, { teamId: team.$id })).toHaveLength(1);
  // What was typed meanwhile waits where it was typed.
  await openInvitation();
  await expect(page.getByLabel('Name')).toHaveValue('Ada Byron');
  await page.getByRole('button', { name: 'Cancel' }).click();

  zoom!.press('Ignore These');
  zoom!.close();
  mac.useMicrophone('4711', '/Applications/zoom.us.app/Contents/MacOS/zoom.us');
  // The second call does make a notification, but it isn't shown, because the application was put
  // on the ignored list before. That list is in the settings file and so outlasts a restart.
  await expect.poll(() => app.notifications).toHaveLength(2);
  expect(app.notifications[1]!.isShown).toBe(false);
  expect(readStore(computer)['ignored-notifications']).toEqual({ 'externalApp--110058855': true });

  expect(app.updater.feed).toMatch(/^https:\/\/.+\/noterra\/darwin\/arm64\/RELEASES\.json$/);
  // The part before the "#" is the interface's own file. Changing only what follows moves within
  // the loaded page and doesn't load it again.
  const [home] = page.url().split('#');
  await page.goto(`${home}#/app`);
  // A client's page has no place for the offer, but a way back to one.
  await page.goto(`${home}#/app/teams/${team.$id}/sharable-pages/view/r1/external?token=old`);
  await expect(page.getByRole('heading', { name: 'Page Not found' })).toBeVisible();
  // Arrives while the client's page is open, where it can't be shown. It must be kept until the
  // way back leads to a page that has room for it.
  app.updater.emit(
    'update-downloaded',
    {},
    'Notes',
    '3.29.0',
    new Date(),
    'https://releases.noterra.example',
  );
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect(page.getByText('Update Available')).toBeVisible();
  await page.getByRole('button', { name: 'Restart Now' }).click();
  await expect.poll(() => app.updater.hasInstalled).toBe(true);
});

test('keeps other sites out of the main window, and brings consent pages back to it', async ({ start }) => {
  const app = start();
  const page = await pageOf(app);
  await page.getByRole('link', { name: 'Privacy Policy' }).click();
  await expect.poll(() => app.openedOutside).toEqual(['https://noterra.example/privacy-policy']);
  // A click with Control asks for a new window and not for a change of page, which is a different
  // path through the shell.
  await page.getByRole('link', { name: 'Forgot password' }).click({ modifiers: ['Control'] });
  await expect.poll(() => app.openedOutside).toContain('https://app.noterra.example/forgot-password?email=');
  await page.evaluate(() => {
    // The file address must be dropped without a trace. Three addresses are expected in all: the
    // policy, the forgotten password, and the site opened by the next statement.
    window.open('file://elsewhere.example/share');
    location.href = 'https://elsewhere.example/';
  });
  await expect.poll(() => app.openedOutside).toContain('https://elsewhere.example/');
  expect(app.openedOutside).toHaveLength(3);
  await expect(page).toHaveURL(/index\.html#\/login$/);
  // A redirect of the main frame, handed to the shell as an event. Preventing it keeps the window
  // where it is, and the address goes to the outside browser.
  const redirect = preventable({ url: 'https://redirected.example/', isMainFrame: true });
  app.mainWindow!.webContents.emit('will-redirect', redirect);
  expect(redirect.defaultPrevented).toBe(true);
  expect(app.openedOutside).toContain('https://redirected.example/');

  // Set on the whole context, so that it also covers the window that opens later.
  await page.context().route('https://consent.example/**', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<a href="https://app.noterra.example/oauth-callback?code=1&state=%7B%7D">Allow</a>',
    }),
  );
  // Opened by this name, the page gets a window of the application, unlike the sites above that
  // went outside.
  await page.evaluate(() => window.open('https://consent.example/', 'consent'));
  await expect.poll(() => app.windows).toHaveLength(2);
  const consent = await app.windows[1]!.page;
  await expect(consent.getByRole('link', { name: 'Allow' })).toBeVisible();
  // The bridge belongs to the interface. A foreign page in the application's window must have no
  // access to it.
  expect(await consent.evaluate(() => 'DesktopBridge' in window)).toBe(false);
  // Not awaited here: the listener has to be in place before the click, and the promise settles
  // when the answer comes.
  const answer = page.evaluate(
    () => new Promise<string>((resolve) => window.DesktopBridge!.onConsentAnswer(resolve)),
  );
  await consent.getByRole('link', { name: 'Allow' }).click();
  expect(await answer).toBe('https://app.noterra.example/oauth-callback?code=1&state=%7B%7D');
  // The shell takes the callback's address, passes it on in full and closes the consent window by
  // itself.
  await expect.poll(() => app.windows).toHaveLength(1);
});

test('closes consent pages that object, and takes the callback from its own address alone', async ({
  start,
}) => {
  const app = start();
  const page = await pageOf(app);
  await page.context().route('https://consent.example/**', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<input><script>addEventListener("beforeunload", (event) => event.preventDefault())</script>',
    }),
  );
  const openConsent = async () => {
    await page.evaluate(() => window.open('https://consent.example/', 'consent'));
    await expect.poll(() => app.windows).toHaveLength(2);
    // Pages may object only once someone has used them.
    await (await app.windows[1]!.page).getByRole('textbox').fill('me');
    return app.windows[1]!;
  };

  const consent = await openConsent();
  // Each address ends like the callback but has another scheme or host. Leaving the event alone
  // means that the shell didn't take it for an answer.
  for (const url of ['evil://x/oauth-callback', 'file:///oauth-callback', 'data:/oauth-callback']) {
    const redirect = preventable({ url });
    consent.webContents.emit('will-redirect', redirect);
    expect(redirect.defaultPrevented, url).toBe(false);
  }
  // The page objects to being closed, and the window must go all the same; the same holds below
  // when the whole application quits.
  consent.close();
  await expect.poll(() => app.windows).toHaveLength(1);

  await openConsent();
  app.tray!.choose('Quit App');
  await expect.poll(() => app.hasEnded).toBe(true);
});

test('offers to try again when the interface cannot be loaded', async ({ computer, start }) => {
  // An application that isn't packaged loads its interface from a local server, and the route
  // below makes that server unreachable.
  computer.isPackaged = false;
  const app = start();
  const browser = await app.browser;
  await browser.route(/^http:..localhost/, (route) => route.abort('connectionrefused'));
  const page = await pageOf(app);
  await expect(page.getByRole('heading')).toHaveText("Noterra can't be shown");
  // The page that reports the failure has the bridge, but these requests are meant for the
  // interface and are refused here.
  for (const request of ['enableLoopbackAudio', 'disableLoopbackAudio', 'clearSessionCache'] as const) {
    const answer = page.evaluate((name) => window.DesktopBridge![name](), request);
    await expect(answer).rejects.toThrow('is not for this page');
  }
  // The server is reachable again before the link is followed, so the second attempt can succeed.
  await browser.unroute(/^http:..localhost/);
  await page.getByRole('link', { name: 'Try again' }).click();
  await expect(page.getByLabel('Password', { exact: true })).toBeVisible();
});

test('lets the interface use the microphone, but no camera, and no other page or script anything', async ({
  start,
}) => {
  const app = start();
  const page = await pageOf(app);
  const own = page.url();
  expect(await app.grants('media', own, ['audio'])).toBe(true);
  // Video is granted here although the camera is refused below: capturing the screen is a
  // permission of its own, and the computer's sound comes with it.
  expect(await app.grants('display-capture', own, ['audio', 'video'])).toBe(true);
  expect(await app.grants('media', own, ['video'])).toBe(false);
  expect(await app.grants('geolocation', own)).toBe(false);
  expect(await app.grants('media', 'https://elsewhere.example/', ['audio'])).toBe(false);

  const refused = await page.evaluate(async () => {
    // Listens before the script is added, since the violation is reported only once. An inline
    // script like this one is what the page's content policy must block.
    const violation = new Promise<string>((resolve) =>
      document.addEventListener('securitypolicyviolation', (event) => resolve(event.effectiveDirective)),
    );
    const script = document.createElement('script');
    script.textContent = 'window.isTakenOver = true';
    document.body.append(script);
    // Waits for the report first and then looks whether the script has run. The order matters, as
    // an earlier look might come before the script had its chance.
    return [await violation, 'isTakenOver' in window];
  });
  expect(refused).toEqual(['script-src-elem', false]);
});

test('connects an outside system in a window of its own, and a meeting that has begun meanwhile goes on', async ({
  start,
  team,
}) => {
  const app = start();
  const page = await pageOf(app);
  await signIn(page, team.owner);
  const route = `#/app/teams/${team.$id}/settings/integrations/lever`;
  await page.evaluate((hash) => {
    location.hash = hash;
  }, route);
  const connect = page.getByRole('button', { name: 'Connect', exact: true });
  const context = page.context();
  // The consent page can't be reached, so the attempt must end with a message and with its window
  // closed, ready for another one.
  await context.route('**/consent/**', (consent) => consent.abort('connectionrefused'));
  await connect.click();
  await expectAlert(page, 'Unable to complete the request right now.');
  await expect.poll(() => app.windows).toHaveLength(1);
  await context.unroute('**/consent/**');
  await connect.click();
  await expect.poll(() => app.windows).toHaveLength(2);
  // The recording starts while the consent window is still open, so the answer arrives when the
  // page is somewhere else.
  app.tray!.choose('Record Now');
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(true);
  await (await app.windows[1]!.page).getByRole('button', { name: 'Allow' }).click();
  await expectAlert(page, 'Successfully linked account.');
  expect(app.tray!.item('Stop Recording').enabled).toBe(true);
  // The finished connection is announced, but it doesn't lead back to the settings, which would
  // take the member away from the running meeting.
  await expect(page).toHaveURL(/\/meetings\/\w+$/);

  // There is no second window to show it in.
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  const file = { name: 'Job.txt', mimeType: 'text/plain', buffer: Buffer.from('A job') };
  await page.locator('input[type=file]').setInputFiles(file);
  await page.getByRole('dialog').getByRole('button', { name: 'Add' }).click();
  await page.getByText('Job.txt').hover();
  // Waits from before the click, so that a quick download isn't missed. The file is saved under
  // its own name, as no window may show it.
  const saved = page.waitForEvent('download');
  await page.getByRole('button', { name: 'View Job.txt' }).click();
  expect((await saved).suggestedFilename()).toBe('Job.txt');

  app.tray!.choose('Stop Recording');
  await expect.poll(() => app.tray!.item('Stop Recording').enabled).toBe(false);
  await page.evaluate((hash) => {
    location.hash = hash;
  }, route);
  // The connection was made while the page was elsewhere, and the settings show it once they are
  // opened again.
  await expect(page.getByRole('button', { name: 'Disconnect' })).toBeVisible();
});

test('tells members who may not start meetings so when they record from the tray', async ({
  start,
  team,
  store,
}) => {
  const app = start();
  const page = await pageOf(app);
  // A viewer may sign in but not start meetings. The request has to end in a message, with the
  // page where it was and no meeting in the store.
  await signIn(page, team.add('Viewer'));
  app.tray!.choose('Record Now');
  await expect(page.getByText("Your role doesn't have permission to change this.")).toBeVisible();
  await expect(page).toHaveURL(/#\/app$/);
  expect(store.find(meetings, { teamId: team.$id })).toHaveLength(0);
});

test('says why it cannot record when there is no system audio, and does not keep the page waiting', async ({
  start,
  team,
}) => {
  const app = start();
  // Without a screen there is no source from which the computer's sound could be captured. It is
  // set before recording is asked for.
  app.screens = [];
  const page = await pageOf(app);
  await signIn(page, team.owner);
  app.tray!.choose('Record Now');
  await expectAlert(page, "Your computer's sound can't be recorded.");
  // The failed attempt must leave the tray ready for another one.
  expect(app.tray!.item('Record Now').enabled).toBe(true);
  const capture = () =>
    page.evaluate(async () => {
      // Asks the shell to prepare the capture of the computer's sound, and the call after it
      // requests the stream. With no source to offer, that request has to be rejected; left
      // unanswered, it would keep the page waiting.
      await window.DesktopBridge!.enableLoopbackAudio();
      await navigator.mediaDevices.getDisplayMedia({ video: true, audio: true });
    });
  await expect(capture()).rejects.toThrow('Refused');
  // Joined into one text, so the message is found even as a part of a longer entry.
  expect(app.log.join()).toContain('No sources found for system audio loopback capture.');
});
