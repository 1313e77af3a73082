/*
 * Drives a browser through what can stand between a member and a screen: changed terms, an
 * unverified address, a waiting update, a missing or suspended membership. Records are set in
 * `store`, `signIn` opens a page, and the checks look at the screen and sometimes at the store
 * again. Where a record changes behind an open page, `returnTo` or a new address comes before the
 * page is expected to show it.
 */
import { memberPreferencesId, preferences, savePreferences } from '../service/preferences/preferences.ts';
import { mails } from '../service/server/mail.ts';
import { accounts, memberships } from '../service/server/records.ts';
import { makeTeam } from '../service/teams/make-team.ts';
import { expect, expectAlert, returnTo, test } from './fixtures.ts';

test('new terms stand over every screen until the member agrees, once', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const consentId = memberPreferencesId(team.$id, team.owner.accountId);
  // The member has agreed before, but to version 0.9. That must be in the store before `signIn`,
  // so that the first screen already finds the consent outdated.
  savePreferences(store, consentId, { policyConsent: { version: '0.9', lastAcceptedTerms: '2020-01-31' } });
  await signIn(page, team.owner, '/app/calls');
  const terms = page.getByRole('dialog', { name: 'Terms & Conditions Update' });
  await expect(terms).toBeVisible();
  await page.keyboard.press('Escape');
  await page.mouse.click(5, 400);
  await expect(terms).toBeVisible();

  // The consent is read again slowly, as it was before: the terms must not flash back meanwhile.
  const { promise: mayBeRead, resolve: allowReading } = Promise.withResolvers<void>();
  // Only reads wait. A save sent to the same address goes on at once; held as well, it could not
  // succeed before `allowReading`, which is called only after the success alert.
  await page.route('**/preferences/policy-consent', async (route) => {
    if (route.request().method() === 'GET') await mayBeRead;
    await route.continue();
  });
  // Listening starts before the press, since an answer that came earlier would be missed. It is
  // awaited after `allowReading`, so the last check looks at the page once the late answer is in.
  const isRead = page.waitForResponse(
    (answer) => answer.url().endsWith('/policy-consent') && answer.request().method() === 'GET',
  );
  await terms.getByRole('button', { name: 'I Agree' }).click();
  await expectAlert(page, 'Policy accepted successfully');
  await expect(terms).toBeHidden();
  await page.getByRole('link', { name: 'People' }).click();
  await expect(page).toHaveTitle(/People/);
  await expect(terms).toBeHidden();
  allowReading();
  await isRead;
  await expect(terms).toBeHidden();
  expect(store.get(preferences, consentId)?.values.policyConsent).toEqual({
    version: '1.0',
    lastAcceptedTerms: new Date().toISOString().slice(0, 10),
  });
});

test('an unverified member has the link mailed again and follows it', async ({
  page,
  context,
  team,
  store,
  signIn,
}) => {
  const { accountId, email } = team.owner;
  store.update(accounts, accountId, { emailVerification: false });
  await signIn(page, team.owner);
  const banner = page.getByRole('region', { name: 'Email verification' });
  await banner.getByRole('button', { name: 'Verify Now' }).click();
  await expectAlert(page, 'Verification email sent');
  // The countdown may have moved before the check looks, so 05:00 and 04:58 both pass, while 03:59
  // doesn't.
  await expect(banner.getByRole('button')).toHaveText(/^Resend email in 0(5:00|4:\d\d)$/);

  const mailed = await context.newPage();
  await mailed.goto(store.first(mails, { to: email })!.link!);
  await expectAlert(mailed, 'Email verified successfully');
  await expect(mailed).toHaveURL(/\/app\/profile$/);
  // The first window sees it once its member comes back.
  await returnTo(page);
  await expect(banner).toBeHidden();
});

test('the desktop application offers to restart into an update', async ({ page, team, signIn }) => {
  // The bridge as the desktop shell puts it into the page.
  await page.addInitScript(() => {
    // An init script runs before the page's own scripts at each load, which is why it is added
    // before `signIn`. The update is played by a window event, and a restart only leaves a mark on
    // the body for the last check to find.
    const bridge = {
      onUpdateAvailable: (callback: () => void) => window.addEventListener('update', callback),
      restart: () => document.body.setAttribute('data-restarted', ''),
    };
    Object.assign(window, { DesktopBridge: bridge });
  });
  await signIn(page, team.owner);
  // An absent text counts as hidden, so the page must be drawn before the next check means
  // anything.
  await expect(page.getByRole('button', { name: 'Olga Owner', exact: true })).toBeVisible();
  await expect(page.getByText('Update Available')).toBeHidden();
  await page.evaluate(() => window.dispatchEvent(new Event('update')));
  await expect(page.getByText('Update Available')).toBeVisible();
  // Nothing else may take the press where there is little room.
  await page.setViewportSize({ width: 600, height: 800 });
  // A click waits until the button itself would receive it, so anything lying over it at this
  // width makes the test time out.
  await page.getByRole('button', { name: 'Restart Now' }).click();
  await expect(page.locator('body')).toHaveAttribute('data-restarted');
});

test('without their settings, outside services are never reached', async ({ page, team, signIn }) => {
  const outside: string[] = [];
  page.on('request', (request) => {
    if (new URL(request.url()).hostname !== 'localhost') outside.push(request.url());
  });
  await signIn(page, team.owner);
  await page.getByRole('button', { name: 'Olga Owner', exact: true }).click();
  await expect(page.getByRole('menuitem', { name: 'Logout' })).toBeVisible();
  await expect(page.getByRole('menuitem', { name: /Referral/ })).toBeHidden();
  // Waits for a pause in the traffic, so that requests sent late are in the list before it is
  // compared.
  await page.waitForLoadState('networkidle');
  expect(outside).toEqual([]);
});

test('every screen gives the same answer to members of another team, and to members of none', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const other = makeTeam(store, 'Another Team');
  await signIn(page, team.owner, `/app/teams/${other}/people`);
  const answer = page.getByRole('heading', { name: "You're not part of this team" });
  // The check comes before each move: the first round looks at the people screen opened by
  // `signIn`, and the check after the loop at the last address.
  for (const address of [
    'analytics',
    'settings/notifications',
    'meetings/aB3dE5gH7jK9mN1pQ3rS5tU7/history',
  ]) {
    await expect(answer).toBeVisible();
    await page.goto(`/app/teams/${other}/${address}`);
  }
  await expect(answer).toBeVisible();
  await page.goto('/app/');
  await expect(page.getByRole('button', { name: 'Start A Meeting' })).toBeVisible();

  const { $id } = store.first(memberships, { teamId: team.$id, accountId: team.owner.accountId })!;
  store.remove(memberships, $id);
  for (const address of [
    '/app',
    '/app/calls',
    `/app/teams/${team.$id}/people`,
    `/app/teams/${team.$id}/analytics`,
  ]) {
    await page.goto(address);
    await expect(page.getByText("You're not part of a team.")).toBeVisible();
  }
});

test('a suspended member learns it on an open page, and goes on there once let in again', async ({
  page,
  team,
  store,
  signIn,
}) => {
  const carl = team.add('Admin', 'Carl Colleague');
  const { $id } = store.first(memberships, { teamId: team.$id, accountId: carl.accountId })!;
  await signIn(page, carl, `/app/teams/${team.$id}/settings/team-members`);
  await page.getByRole('button', { name: 'Invite Member' }).click();
  await page.getByLabel('Name').fill('Ada');
  // The suspension keeps the membership's record, so the same `$id` serves to let the member in
  // again below.
  store.update(memberships, $id, { inactive: true });
  await returnTo(page);
  const answer = page.getByText("You're not part of a team.");
  await expectAlert(page, 'The team could not be found.');
  await expect(page.getByLabel('Name')).toHaveValue('Ada');
  // The typed name held the form open though the team was gone. Emptying the field leaves nothing
  // to lose, and only then is the answer expected.
  await page.getByLabel('Name').fill('');
  await expect(answer).toBeVisible();

  store.update(memberships, $id, { inactive: false });
  await returnTo(page);
  await expect(page.getByRole('button', { name: 'Invite Member' })).toBeVisible();
});
