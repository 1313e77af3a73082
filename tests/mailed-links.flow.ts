/*
 * Follows the links that the service mails: for login, for a new password and for verifying an
 * address, along with an invitation opened by the wrong person. A test asks for a mail through the
 * page or the service's API, then takes the link from the store that both share, or from the
 * outbox page. Since the newest mail to an address is the one taken, the request has to be
 * finished before the link is read. Used links are opened again to see that they are refused with
 * a message.
 */
import type { Page } from '@playwright/test';
import { mails } from '../service/server/mail.ts';
import { accounts } from '../service/server/records.ts';
import { endSessions } from '../service/server/sessions.ts';
import type { Store } from '../service/server/store.ts';
import { addMember, makeTeam } from '../service/teams/make-team.ts';
import { keepAlerts } from './alerts.ts';
import { expect, expectAlert, PASSWORD, test } from './fixtures.ts';

const serviceUrl = `http://localhost:${process.env.NOTERRA_SERVICE_PORT ?? 5000}`;

/** The link of the latest mail to a person. */
function mailedLink(store: Store, to: string): string {
  // Relies on the mails being found in the order they were sent. With no mail to this person there
  // is no last entry, and reading its link throws, which ends the test.
  return store.find(mails, { to }).at(-1)!.link!;
}

/**
 * Returns only when the page confirms the sending, so that callers find the mail and the button
 * for sending it again.
 */
async function askForLink(page: Page, email: string) {
  await page.goto('/login');
  await page.getByLabel('Email Address').fill(email);
  await page.getByRole('button', { name: 'Send me a magic link' }).click();
  await expect(page.getByText(`We've sent a login link to ${email}.`)).toBeVisible();
}

test('a login link opened in another tab signs in there and tells the first one', async ({
  page,
  context,
  team,
  store,
}) => {
  const { email } = team.owner;
  await askForLink(page, email);

  // A tab of the same context shares its storage with the first one, which is how a person's
  // second tab behaves.
  const other = await context.newPage();
  // The listener has to be in place before the link is opened. A link works once, so a page that
  // sent its code twice would have the second request refused.
  const verifications: string[] = [];
  other.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/magic-link-session')) {
      verifications.push(request.url());
    }
  });
  await other.goto(`${serviceUrl}/outbox`);
  await other.getByRole('article').filter({ hasText: email }).getByRole('link').click();
  // Waiting for the signed-in name first makes sure the verification has happened before the
  // requests are counted.
  await expect(other.getByRole('button', { name: 'Olga Owner', exact: true })).toBeVisible();
  expect(verifications).toHaveLength(1);
  await expect(page.getByRole('heading', { name: "You've been logged in!" })).toBeVisible();

  // A fresh context has no session, so the used link is judged on its own and not hidden by the
  // login that it already gave.
  const late = await (await context.browser()!.newContext()).newPage();
  await keepAlerts(late);
  await late.goto(mailedLink(store, email));
  await expectAlert(late, 'Invalid or expired code. Request a new code.');
  await expect(late).toHaveURL(/\/login$/);
  // The same address without any code ends at the login page in the same way.
  await late.goto('/auth/magic-link');
  await expectAlert(late, 'Invalid or expired code. Request a new code.');
  await expect(late).toHaveURL(/\/login$/);
});

test('a link is sent again only after a while, unless sending it failed', async ({ page, team }) => {
  await askForLink(page, team.owner.email);
  const resend = page.getByRole('button', { name: 'Resend link' });
  const service = '**/v1/sessions/magic-link-request';
  // The test answers in place of the service, so nothing is mailed and the failure is certain.
  await page.route(service, (route) => route.fulfill({ status: 429, json: { code: 'too_many_requests' } }));
  await resend.click();
  await expectAlert(page, 'Too many requests. Please try again later.');
  // A failed sending starts no countdown; the button can be pressed again at once.
  await expect(resend).toBeEnabled();

  await page.unroute(service);
  await resend.click();
  await expectAlert(page, `A new login link has been sent to ${team.owner.email}.`);
  // The clock may have ticked before it is read: 05:00 fits, and so does 04:58.
  await expect(resend).toHaveText(/^Resend link in 0(5:00|4:\d\d)$/);
  await page.reload();
  // The countdown outlives a reload, so reloading is no way around the wait.
  await expect(resend).toHaveText(/^Resend link in 04:\d\d$/);
  await expect(resend).toBeDisabled();
});

test('a login link for another account leaves nothing of the one before', async ({
  page,
  team,
  store,
  signIn,
}) => {
  // The address carries the id of this test's team, which keeps it apart from those of other
  // teams.
  const other = addMember(store, makeTeam(store, 'Another Team'), {
    name: 'Otto Other',
    email: `otto@${team.$id.toLowerCase()}.example`,
    role: 'Viewer',
  });
  await signIn(page, team.owner);
  // The first account's team must be on the page before the change, or there would be nothing that
  // could be left behind.
  await expect(page.getByRole('combobox', { name: 'Team' })).toHaveText(team.name);
  // Asked of the service directly, so the page stays signed in as the owner until the other
  // account's link is opened.
  await page.request.post(`${serviceUrl}/v1/sessions/magic-link-request`, { data: { email: other.email } });
  await page.goto(mailedLink(store, other.email));
  await expect(page.getByRole('button', { name: other.name, exact: true })).toBeVisible();
  await expect(page.getByRole('combobox', { name: 'Team' })).toHaveText('Another Team');
});

test('an invitation that somebody else opens says so', async ({ page, team, store, signIn }) => {
  // The owner is no member of this new team, and the address in the invitation isn't the owner's
  // either.
  const teamId = makeTeam(store, 'Another Team');
  await signIn(page, team.owner, `/accept-invite?email=someone@tests.example&teamId=${teamId}`);
  await expectAlert(page, "Your account isn't in the team of this invitation.");
});

test('a forgotten password is replaced by a mailed link', async ({ page, team, store }) => {
  const { email } = team.owner;
  await page.goto('/login/password');
  await page.getByLabel('Email Address').fill('typed@');
  // At this width the background picture is shown; what was typed has to survive the change of
  // layout.
  await page.setViewportSize({ width: 1049, height: 800 });
  await expect(page.getByAltText('Background')).toBeVisible();
  await expect(page.getByLabel('Email Address')).toHaveValue('typed@');
  await page.getByRole('link', { name: 'Forgot password?' }).click();
  await expect(page.getByRole('heading', { name: 'Recover your Password' })).toBeVisible();
  // Phones add a blank to what they complete.
  await page.getByLabel('Email address').fill(`${email} `);
  await page.getByRole('button', { name: 'Reset Password' }).click();
  await expectAlert(page, 'Please check your email for future instructions.');
  await page.reload();
  await expect(page.getByText('If you do not receive it in 0')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reset Password' })).toBeDisabled();

  // The mail is found under the bare address, so the blank typed after it was cut off.
  await page.goto(mailedLink(store, email));
  const password = page.getByLabel('New Password');
  const confirmation = page.getByLabel('Confirm Password');
  const save = page.getByRole('button', { name: 'Reset Password' });
  // One press on the empty form brings up the messages; from then on they follow the typing
  // without another press.
  await save.click();
  await expect(page.getByText('Confirm Password is required')).toBeVisible();
  // Each text breaks one rule and keeps the others: "Short1!" has a capital, a digit and a special
  // character but only 7 characters.
  for (const [typed, message] of [
    ['', 'Password is required'],
    ['Short1!', 'Password must be at least 8 characters long'],
    ['lower-case-1', 'Password must contain at least 1 uppercase letter'],
    ['No-digit-here', 'Password must contain at least 1 digit'],
    ['NoSpecial1', 'Password must contain at least 1 special character'],
  ] as const) {
    await password.fill(typed);
    // Exact, because "Password is required" is also a part of "Confirm Password is required".
    await expect(page.getByText(message, { exact: true })).toBeVisible();
  }
  await password.fill('Chosen-anew-1!');
  // The confirmation is still empty here, so a good password alone isn't enough.
  await expect(page.getByText('Passwords must match')).toBeVisible();
  await confirmation.fill('Chosen-anew-1!');
  await save.click();
  await expectAlert(page, 'You can now login with the new password');

  await page.getByLabel('Email Address').fill('olga@');
  await page.getByRole('button', { name: 'Login with password' }).click();
  await expect(page.getByText('Email Address must be a valid email')).toBeVisible();
  await page.getByLabel('Email Address').fill(` ${email} `);
  await page.getByRole('button', { name: 'Login with password' }).click();
  const signInWith = async (text: string) => {
    await page.getByLabel('Password', { exact: true }).fill(text);
    await page.getByRole('button', { name: 'Login', exact: true }).click();
  };
  // The old password has to fail before the new one is tried, which shows that it was replaced and
  // not merely joined by another.
  await signInWith(PASSWORD);
  await expectAlert(page, 'Invalid email or password. Please try again.');
  await signInWith('Chosen-anew-1!');
  await expect(page.getByRole('button', { name: 'Olga Owner', exact: true })).toBeVisible();
  await page.goto(mailedLink(store, email));
  await expectAlert(page, 'To choose a new password, log out and open the link again.');
});

test('a link that verifies an e-mail address does so after the sign-in too', async ({
  page,
  team,
  store,
}) => {
  const { email, accountId, signIn } = team.owner;
  store.update(accounts, accountId, { emailVerification: false });
  // This sign-in yields a token without touching the page, so the browser itself is still signed
  // out when the link is opened.
  const { access } = await signIn();
  await page.request.post(`${serviceUrl}/v1/accounts/${accountId}/send-verification-email`, {
    headers: { 'x-access-token': access },
  });
  await page.goto(mailedLink(store, email));
  await expect(page.getByLabel('Email Address')).toBeVisible();
  // The same in a browser whose session was ended on another device.
  await page.evaluate((token) => localStorage.setItem('X-Access-Token', token), access);
  endSessions(store, accountId);
  await page.goto(mailedLink(store, email));
  await page.getByLabel('Email Address').fill(email);
  await page.getByRole('button', { name: 'Login with password' }).click();
  // A blank added at the end of the address in the password step must not spoil the sign-in.
  await page.getByLabel('Email Address').press('End');
  await page.getByLabel('Email Address').pressSequentially(' ');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await expectAlert(page, 'Email verified successfully');
  await expect(page).toHaveURL(/\/app\/profile$/);
  expect(store.get(accounts, accountId)?.emailVerification).toBe(true);

  // Set back to unverified, so that the refusal can only come from the link having been used, not
  // from the address being verified already.
  store.update(accounts, accountId, { emailVerification: false });
  await page.goto(mailedLink(store, email));
  await expectAlert(page, 'This link is no longer valid. Please send yourself a new verification email.');
});
