/*
 * Drives the frame around the app's screens in a real browser: choosing a team, the navigation,
 * alerts, signing in and out, lost connections and redirects. Tests that sign in get a team of
 * their own from the fixtures and open an address as one of its members, then check what the page
 * shows and where it ends up. States that clicks can't easily reach are made from outside: by
 * writing to the service's `store`, by answering or aborting requests with `page.route`, or by
 * taking the browser offline. The order of those steps matters, since a route must stand before
 * the request that it is to catch and be gone before the page is expected to recover.
 */
import { memberPreferencesId, savePreferences } from '../service/preferences/preferences.ts';
import { mails } from '../service/server/mail.ts';
import { accounts, roles } from '../service/server/records.ts';
import { endSessions } from '../service/server/sessions.ts';
import { addMember, makeTeam } from '../service/teams/make-team.ts';
import { expect, expectAlert, openWithin, PASSWORD, returnTo, test } from './fixtures.ts';

test('switching the team asks first, except on the start page, and nobody leaves unsaved changes unasked', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const other = makeTeam(store, 'Second team');
  // The owner's own details go in again, so that the one person who signs in can choose between
  // both teams.
  addMember(store, other, { ...team.owner, role: 'Owner' });
  await signIn(page, team.owner, '/app');
  const selector = page.getByRole('combobox', { name: 'Team' });
  const choose = async (name: string) => {
    await selector.click();
    await page.getByRole('option', { name }).click();
  };
  await expect(selector).toHaveText(team.name);
  await choose('Second team');
  await expect(selector).toHaveText('Second team');
  // A dialog that has yet to open would count as hidden too. The check means something because the
  // line before has waited until the switch was done.
  await expect(page.getByRole('dialog')).toBeHidden();

  await page.getByRole('link', { name: 'analytics' }).click();
  await expect(page.getByRole('heading', { name: 'Analytics' })).toBeVisible();
  await choose(team.name);
  await expect(page.getByRole('dialog', { name: 'Switch Team' })).toContainText(
    'Do you really want to switch the team?',
  );
  await page.getByRole('button', { name: 'Cancel' }).click();
  // Cancelling must leave the old choice in the selector, not the one that was just clicked.
  await expect(selector).toHaveText('Second team');
  await choose(team.name);
  await page.getByRole('button', { name: 'Confirm' }).click();
  // Analytics stays open across the switch, with only the team in the address replaced. From
  // People, below, the same switch ends on the start page.
  await expect(page).toHaveURL(`/app/teams/${team.$id}/analytics`);
  await expect(selector).toHaveText(team.name);

  await page.getByRole('link', { name: 'People' }).click();
  await expect(page.getByRole('heading', { name: 'People' })).toBeVisible();
  await choose('Second team');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL('/app');
  await expect(selector).toHaveText('Second team');

  await openWithin(page, `/app/teams/${other}/settings/notifications`);
  const choice = page.getByRole('checkbox', { name: 'Missed Call' });
  // `uncheck` does nothing to an empty box, so this relies on the choice being on for a new team.
  // Without a real change there would be no question, and `keep` would wait in vain.
  await choice.uncheck();
  // The click waits for its dialog, so each call also proves that the question was asked.
  const keep = () =>
    page.getByRole('dialog', { name: 'Discard your changes?' }).getByText('Keep Editing').click();
  await choose(team.name);
  await keep();
  await page.getByRole('button', { name: team.owner.name }).click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  await keep();
  // Two refused ways out, the team switch and the logout, must both have left the edited form as
  // it was.
  await expect(choice).not.toBeChecked();
  await choose(team.name);
  // Names match by part, so more than one button can answer to this one, and Playwright refuses to
  // click when several do. The last in the document is taken.
  await page.getByRole('button', { name: 'Discard' }).last().click();
  await expect(page).toHaveURL(`/app/teams/${team.$id}/settings/general`);
});

test('an alert stands in the first row of the navigation, however long it is', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/notifications`);
  // A plain click changes the box whichever way it was set, and an unsaved change is all that is
  // needed to make the alert appear.
  await page.getByRole('checkbox').first().click();
  const alert = page.getByRole('alert').filter({ hasText: 'Please save or cancel first.' });
  for (const width of [960, 1600]) {
    await page.setViewportSize({ width, height: 800 });
    // Each press shows the alert anew, should it be gone before it was looked at.
    await expect(async () => {
      await page.getByRole('link', { name: 'People' }).click();
      // The short limit ends an attempt soon when the alert has gone, so that `toPass` can press
      // the link again. A missing box makes the comparisons below fail, which also leads to
      // another attempt.
      const box = await alert.boundingBox({ timeout: 1000 });
      // In one line.
      expect(box?.height).toBeLessThan(80);
      expect(box?.y).toBeLessThan(10);
      await alert.getByRole('button').click({ timeout: 1000 });
    }).toPass();
    // The alert of the first width must be gone, or the second round could measure it instead of a
    // new one.
    await expect(alert).toBeHidden();
  }
  // In the lowest windows, the navigation scrolls away, and the alert stays.
  await page.setViewportSize({ width: 960, height: 300 });
  await expect(async () => {
    await page.evaluate(() => scrollTo(0, 400));
    // A real click would first scroll the link into view and so undo the scrolling above. The bare
    // event reaches the link where it is.
    await page.getByRole('link', { name: 'People' }).dispatchEvent('click');
    await expect(alert).toBeInViewport({ timeout: 1000 });
  }).toPass();
});

test('windows follow a sign-out and another sign-in', async ({ page, team, signIn, context }) => {
  const other = team.add('Admin', 'Ada Admin');
  await signIn(page, team.owner, '/app/calls');
  // Pages of one context share their `localStorage`, and with it the tokens, while each page runs
  // its own copy of the app.
  const second = await context.newPage();
  await second.goto('/app/calls');
  await second.getByRole('button', { name: team.owner.name, exact: true }).click();
  await second.getByRole('menuitem', { name: 'Logout' }).click();
  // Nothing is done to the first page here: it has to notice by itself that the other one signed
  // out.
  await expect(page).toHaveURL('/login');

  await signIn(second, team.owner, '/app/calls');
  await page.goto('/app/calls');
  await expect(page.getByRole('button', { name: team.owner.name, exact: true })).toBeVisible();
  // This replaces the owner's tokens in the shared storage. The first page, still open as the
  // owner, must change to the other member without being loaded by the test.
  await signIn(second, other, '/app/calls');
  await expect(page.getByRole('button', { name: other.name, exact: true })).toBeVisible();
});

test('narrow windows move navigation items into a menu', async ({ page, team, signIn }) => {
  await page.setViewportSize({ width: 434, height: 800 });
  await signIn(page, team.owner, '/app/calls');
  const items = page.getByRole('navigation', { name: 'Main' }).getByRole('link');
  // A list of texts checks number and order as well, so a third link left in the bar would fail
  // here.
  await expect(items).toHaveText(['Meetings', 'Calls']);
  await page.getByRole('button', { name: 'More' }).click();
  await expect(page.getByRole('menuitem')).toHaveText(['People', 'Analytics', 'Team Settings']);
  await page.getByRole('menuitem', { name: 'People' }).click();
  await expect(page).toHaveURL(`/app/teams/${team.$id}/people`);
  await page.setViewportSize({ width: 520, height: 800 });
  // The two links that stayed and the three from the menu make five: at 520 pixels everything is
  // back in the bar.
  await expect(items).toHaveCount(5);
});

test('quiet mode lasts until the logout, and the menu shows the onboarding progress', async ({
  page,
  team,
  store,
  signIn,
}) => {
  await signIn(page, team.owner, '/app/calls');
  const quiet = page.getByRole('switch', { name: 'Quiet Mode' });
  await quiet.check();
  await page.reload();
  // The reload shows that the setting outlives a page load, so its absence at the end of the test
  // must come from the logout.
  await expect(quiet).toBeChecked();
  await page.getByRole('button', { name: team.owner.name, exact: true }).click();
  await page.getByRole('menuitem', { name: /Complete Onboarding.*20%/ }).click();
  // The first open step joins the address at once.
  await expect(page).toHaveURL(new RegExp(`/app/teams/${team.$id}/onboarding`));
  await expect(page.getByRole('link', { name: 'Skip Onboarding' })).toBeVisible();
  // Written straight to the store, the request for onboarding is there for the next load, which
  // makes the dashboard a page that could lead to it.
  savePreferences(store, memberPreferencesId(team.$id, team.owner.accountId), { onboardingRequested: true });
  await page.goto('/app');
  await page.getByRole('button', { name: team.owner.name, exact: true }).click();
  const countPages = () => page.evaluate(() => history.length);
  // Taken just before the logout. A page that is pushed on the way out would add one to the
  // length, while one that replaces the current entry leaves it as it is.
  const opened = await countPages();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  await expect(page).toHaveURL(/\/login/);
  // Nobody is led to the onboarding on the way out, from where Back would show the dashboard again.
  expect(await countPages()).toBe(opened);
  await signIn(page, team.owner, '/app/calls');
  await expect(quiet).not.toBeChecked();
});

test('a member who may not start or see meetings is told why', async ({ page, team, store, signIn }) => {
  await signIn(page, team.add('Viewer'), '/app');
  const start = page.getByRole('button', { name: 'Start A Meeting' });
  await expect(start).toBeDisabled();
  // A disabled button may not take the pointer itself, and an ordinary `hover` would wait for
  // that. With `force` the mouse moves there regardless.
  await start.hover({ force: true });
  await expect(page.getByRole('tooltip')).toContainText("Your role doesn't have permission to change this.");

  const { $id } = store.first(roles, { teamId: team.$id, name: 'Viewer' })!;
  // The role is looked up by team, so other tests keep their viewers. The list of scopes is
  // replaced as a whole, which leaves this role without any for meetings.
  store.update(roles, $id, { scopes: ['billing.view'] });
  await signIn(page, team.add('Viewer'), '/app');
  await expect(page.getByText("Your role doesn't include meetings.")).toBeVisible();
  // A missing permission must not look like a failed read, which another attempt could mend.
  await expect(page.getByRole('button', { name: 'Try Again' })).toBeHidden();
});

test('the page comes back by itself when the service does', async ({ page, team, signIn }) => {
  await signIn(page, team.owner, '/app/calls');
  const account = page.getByRole('button', { name: team.owner.name, exact: true });
  await expect(account).toBeVisible();

  // Matches calls with a version in their path, such as `/v1/`, so that the page's own files still
  // load while the service seems to be down.
  const service = /\/v\d\//;
  await page.route(service, (route) => route.abort());
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await expect(page.getByText(/Page will reload in \d seconds/)).toBeVisible();
  // The card stays while it reads again. Were the service to answer already, the page would reload by itself.
  const { promise: held, resolve: release } = Promise.withResolvers<void>();
  // Playwright asks the route that was added last first. Requests with `details` in their address
  // are therefore held here, while the other calls are still aborted at once.
  await page.route(/details/, async (route) => {
    await held;
    await route.abort();
  });
  const reload = page.getByRole('button', { name: 'Reload' });
  await reload.click();
  await expect(reload).toBeDisabled();
  release();
  // The held handlers must be released first, because `wait` lasts until running handlers have
  // finished. From here on requests reach the service again, and the page has to recover without
  // another press.
  await page.unrouteAll({ behavior: 'wait' });
  await expect(account).toBeVisible();

  // What was read once stays on the screen when a later read fails.
  await page.route(service, (route) => route.abort());
  await page.getByRole('link', { name: 'People' }).click();
  // The title proves that the new screen was opened. Without it, the account button could still be
  // that of the old one.
  await expect(page).toHaveTitle(/People/);
  await expect(account).toBeVisible();
});

test('a screen that is first opened without a connection leaves a way back, and opens once there is one', async ({
  page,
  team,
  signIn,
  context,
}) => {
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/team-members`);
  const tab = (name: string) => page.getByRole('tab', { name });
  // The rows must have been read before the connection goes, since the test comes back to them
  // offline.
  await expect(page.getByRole('row', { name: team.owner.email })).toBeVisible();
  await context.setOffline(true);
  await tab('Assign Phone Numbers').click();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("Noterra can't be reached.")).toBeVisible();
  await tab('Team Members').click();
  await expect(page.getByRole('row', { name: team.owner.email })).toBeVisible();
  await tab('Billing').click();
  await expect(page.getByText("This page couldn't be loaded.")).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByRole('button', { name: 'Manage Billing' })).toBeVisible();
  // This tab failed earlier. It must open now, so a failed first attempt may not be remembered for
  // good.
  await tab('Assign Phone Numbers').click();
  await expect(page.getByRole('button', { name: 'Claim Numbers' })).toBeVisible();
});

test('what failed for want of a connection is read by itself with the next one', async ({
  page,
  team,
  signIn,
  context,
}) => {
  const details = '**/billings/voip';
  await page.route(details, (route) => route.abort());
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/billing`);
  await expect(page.getByText("The billing details couldn't be loaded.")).toBeVisible();
  await context.setOffline(true);
  // The first failure came from the aborted route, not from being offline. Removing the route
  // while there is no connection leaves the return of the connection as the sign to read again.
  await page.unroute(details);
  await context.setOffline(false);
  await expect(page.getByText('There is currently no billing subscription')).toBeVisible();
});

test('a calendar that is first opened without a connection leaves the page as it is', async ({
  page,
  team,
  signIn,
  context,
}) => {
  await signIn(page, team.owner);
  const dates = page.getByRole('button', { name: /filter-date-range/ });
  // Everything but the calendar itself must be there before the connection is cut.
  await expect(dates).toBeVisible();
  await context.setOffline(true);
  await dates.click();
  await expect(page.getByText("The calendar couldn't be loaded.")).toBeVisible();
  await context.setOffline(false);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('grid').first()).toBeVisible();
});

test('a screen that a broken answer took down comes back with a good one', async ({ page, team, signIn }) => {
  const list = /\/meetings\?/;
  await page.route(list, async (route) => {
    // The real answer is fetched and only its list replaced, so status and headers are those of a
    // success. The `null` among the meetings then breaks the screen that shows them, not the
    // request.
    const response = await route.fetch();
    const { data } = await response.json();
    await route.fulfill({ response, json: { data: { ...data, meetings: [null] } } });
  });
  await signIn(page, team.owner);
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await page.unroute(list);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: 'Meetings' })).toBeVisible();
});

test('a new version of the service waits for words that are not saved yet', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, '/app/profile');
  await page.getByRole('button', { name: 'Edit name' }).click();
  const name = page.getByLabel('Full Name');
  await name.fill('Olga Ostrom');
  const details = /\/details$/;
  // The page calls the service across origins, where a script can read a header of this kind only
  // if the answer exposes it by name.
  const headers = {
    'access-control-allow-origin': '*',
    'access-control-expose-headers': 'x-service-version',
    'x-service-version': '99',
  };
  // One answer does two things: it refuses the save, so the words stay unsaved, and it reports
  // another version.
  await page.route(details, (route) => route.fulfill({ status: 500, headers }));
  await page.getByRole('button', { name: 'Update' }).click();
  await expectAlert(page, 'please try again later');
  await expect(name).toHaveValue('Olga Ostrom');
  await page.unroute(details);
  await page.getByRole('button', { name: 'Update' }).click();
  // The new version is announced once the second attempt has saved the name and nothing is left to
  // lose.
  await expect(page.getByRole('heading', { name: 'Version Update' })).toBeVisible();
});

test('a session that ended elsewhere leads to the login page', async ({ page, team, signIn }) => {
  await signIn(page, team.owner, '/app/calls?tab=2');
  await expect(page.getByRole('button', { name: team.owner.name, exact: true })).toBeVisible();
  // Added only after the page has opened normally, so that the refusals meet a member who was
  // signed in.
  await page.route(/\/v\d\//, (route) =>
    route.fulfill({
      status: 401,
      json: { code: 'unauthorized' },
      headers: { 'access-control-allow-origin': '*' },
    }),
  );
  await page.reload();
  // `from` carries the whole address, query included: `/app/calls?tab=2` is encoded so that its
  // `?` and `=` don't mix with the login page's own query.
  await expect(page).toHaveURL('/login?error=unauthorized&from=%2Fapp%2Fcalls%3Ftab%3D2');
  await expect(page.getByText('You have been signed out. Please sign in again.')).toBeVisible();
  // A token left behind would make the login page take the visitor for signed in.
  expect(await page.evaluate(() => localStorage.getItem('X-Access-Token'))).toBeNull();
});

test('unsaved words wait under the sign-in until their member is back, and for nobody else', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const { accountId, email } = team.owner;
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/team-members`);
  await page.getByRole('button', { name: 'Invite Member' }).click();
  const name = page.getByLabel('Name');
  await name.fill('Ada Byron');
  await page.getByLabel('Email').fill(`invited-${email}`);
  await page.getByRole('combobox', { name: 'Role' }).click();
  await page.getByRole('option', { name: 'Viewer' }).click();
  // The sessions end in the service alone. The browser still holds its tokens, and the page learns
  // of it when the invitation is refused.
  endSessions(store, accountId);
  await page.getByRole('button', { name: 'Invite', exact: true }).click();
  const question = page.getByRole('dialog', { name: 'Please sign in again' });
  await expect(question).toBeVisible();

  const second = await context.newPage();
  // Another member now signs in through the storage that both windows share. The first window must
  // neither take over that session nor close its question.
  await signIn(second, team.add('Admin', 'Carl Colleague'));
  await expect(second.getByRole('button', { name: 'Carl Colleague', exact: true })).toBeVisible();
  await page.getByPlaceholder('Enter password').fill('wrong');
  await page.keyboard.press('Enter');
  await expectAlert(page, 'Invalid email or password');
  // The waiting invitation must not have gone out in the colleague's name.
  expect(store.first(accounts, { email: `invited-${email}` })).toBeUndefined();
  await page.getByPlaceholder('Enter password').fill(PASSWORD);
  await page.keyboard.press('Enter');
  // What was refused is sent again by itself.
  await expect(page.getByRole('row', { name: 'Ada Byron' })).toBeVisible();
  // The password typed in the first window signs in the second one too, which changes back from
  // the colleague to the owner.
  await expect(second.getByRole('button', { name: team.owner.name, exact: true })).toBeVisible();

  await page.getByRole('button', { name: 'Invite Member' }).click();
  await name.fill('Grace');
  await second.getByRole('button', { name: team.owner.name, exact: true }).click();
  await second.getByRole('menuitem', { name: 'Logout' }).click();
  await question.getByRole('button', { name: 'Login with Magic Link' }).click();
  await expectAlert(page, `Login link sent to ${email}.`);
  // The mail is looked up once, without waiting, which is why the alert that it was sent comes
  // first. Opening the link in the second window has to answer the question in the first.
  await second.goto(store.first(mails, { to: email })!.link!);
  await expect(question).toBeHidden();
  await expect(name).toHaveValue('Grace');

  endSessions(store, accountId);
  // No request is under way this time, so the return to the window is what makes the page find out
  // that its session has ended.
  await returnTo(page);
  await question.getByRole('button', { name: 'Leave without saving' }).click();
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(page).toHaveURL('/login');
});

test('addresses that lead nowhere, or elsewhere', async ({ page, team, signIn }) => {
  // Gives Back a page to return to.
  await page.goto('/forgot-password');
  await page.goto('/nowhere');
  await expect(page).toHaveURL('/404');
  await page.goBack();
  // Back must skip `/nowhere`. Had the redirect added an entry instead of replacing it, Back would
  // land there and be sent to `/404` again.
  await expect(page).toHaveURL('/forgot-password');
  await page.goForward();
  await page.getByRole('link', { name: 'Go Home' }).click();
  await expect(page).toHaveURL('/login');
  await page.goto('/oauth2/authorize?client_id=a&state=b');
  await expect(page).toHaveURL('/login?returnUrl=%2Foauth2%2Fauthorize%3Fclient_id%3Da%26state%3Db');

  // The address is encoded twice: reading the query turns `%252Fapp%252Fcalls` into
  // `%2Fapp%2Fcalls`, and a second decoding gives `/app/calls`.
  await signIn(page, team.owner, '/desktop-routing?resource=%252Fapp%252Fcalls');
  await expect(page).toHaveURL('/app/calls');
  // None of these may lead out of the app. Decoded, the first is `//elsewhere.example`, which
  // browsers take for another host. The second has a tab between the slashes, which they drop,
  // with the same result. The third names a scheme.
  for (const elsewhere of [
    '%252F%252Felsewhere.example',
    '%252F%2509%252Felsewhere.example',
    'https:elsewhere',
    '',
  ]) {
    await page.goto(`/desktop-routing?resource=${elsewhere}`);
    await expect(page).toHaveURL('/app');
  }
  await page.goto('/login');
  await expect(page).toHaveURL('/app');
});
