/*
 * Follows one person's own account through the browser: the guided setup of a newcomer, the
 * profile with its password and signed-in devices, and the voice sample. The store takes the place
 * of whatever lies outside the page, giving up the mailed code, receiving the digits typed during
 * a call and gaining a connection that a team owner would make. Steps within a test build on each
 * other, since progress, sessions and the password carry over. Second browser pages act as further
 * devices of the same account.
 */
import { connections } from '../service/integrations/team-integrations.ts';
import { memberPreferencesId, preferencesOf, savePreferences } from '../service/preferences/preferences.ts';
import { mails } from '../service/server/mail.ts';
import { accounts } from '../service/server/records.ts';
import { takeTypedCode, verificationCalls } from '../service/telephony/verification-calls.ts';
import { expect, expectAlert, PASSWORD, test } from './fixtures.ts';

test('a newcomer is led from step to step until all is set up, and nobody is led back who skips the rest', async ({
  page,
  context,
  store,
  team,
  signIn,
}) => {
  // The code is later put on the clipboard and pasted from it, and the page may do neither without
  // these permissions.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const { accountId, email, ...newcomer } = team.add('Contributor', 'Nora New');
  const id = memberPreferencesId(team.$id, accountId);
  savePreferences(store, id, { onboardingRequested: true });
  // The returned prefs hold defaultRegion alone. This comes before the sign-in, so the page starts
  // from the reduced account.
  store.update(accounts, accountId, ({ prefs: { defaultRegion } }) => ({ prefs: { defaultRegion } }));
  await signIn(page, { ...newcomer, accountId, email });
  const heading = (name: string) => page.getByRole('heading', { name, level: 1 });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

  await press('Create Password');
  await page.getByLabel('Password', { exact: true }).fill('Harbour!2026');
  await press('Request One-Time Code');
  const codeField = page.getByLabel('One-time code');
  await codeField.fill('12345x');
  await expect(page.getByText('OTP must be numbers only')).toBeVisible();
  // The mail's subject begins with the six digits, and at(-1) takes the last mail found for this
  // address.
  const code = store.find(mails, { to: email }).at(-1)!.subject.slice(0, 6);
  // A wrong code that can't be right by chance: 000000, unless that is the real one, in which case
  // 000001. The real code must still work after this failed try.
  await codeField.fill(code === '000000' ? '000001' : '000000');
  await press('Next');
  await expectAlert(page, 'Invalid or expired code. Request a new code.');
  // As people copy it from another place.
  await page.evaluate((text) => navigator.clipboard.writeText(text), `${code.slice(0, 3)}-${code.slice(3)}`);
  // A real paste, because fill would bypass the field's paste handling. A code such as 482913 is
  // on the clipboard as 482-913, and the field has to drop the hyphen.
  await codeField.press('ControlOrMeta+V');
  await expect(codeField).toHaveValue(code);
  await press('Next');

  await expect(heading('Set Your Region & Phone Number')).toBeVisible();
  // Five steps count 20% each. The password makes 20%; with the phone number and the calling
  // system done it is 60% further down.
  await expect(page.getByText('20%')).toBeVisible();
  await page.getByRole('link', { name: 'Skip Onboarding' }).click();
  await expect(page.getByRole('heading', { name: 'Meetings' })).toBeVisible();
  // Polled, because the page may move on before the server has stored the change.
  await expect.poll(() => preferencesOf(store, id).onboardingRequested).toBe(false);
  await expect(page).toHaveURL(/\/app$/);
  // Asks for the onboarding again after the skip. The 20% in the menu entry shows that the
  // finished step was kept.
  savePreferences(store, id, { onboardingRequested: true });
  await page.getByRole('button', { name: 'Nora New', exact: true }).click();
  await page.getByRole('menuitem', { name: /Complete Onboarding.*20%/ }).click();
  await page.getByPlaceholder('Enter phone number').fill('2025550188');
  await press('Verify by Call');
  // Reading the code waits until the page shows it, so the record of the call is looked up after
  // that. The code is then handed to the store in place of digits typed on a phone.
  const shownCode = await page.getByText(/^\d{5}$/).innerText();
  const [call] = store.find(verificationCalls, { accountId });
  takeTypedCode(store, call!.$id, shownCode);
  await press('Next');

  await expect(heading('Connect Your Calling System')).toBeVisible();
  await page.getByRole('button', { name: 'Aircall' }).click();
  await expect(page.getByText('Only team owners can connect this integration.')).toBeVisible();
  // A Contributor may not connect the team, so the record is inserted as if an owner had done it.
  // The reload lets the page learn of it, and the same button then asks for the member's email.
  store.insert(connections, { teamId: team.$id, key: 'aircallTeam' });
  await page.reload();
  await page.getByRole('button', { name: 'Aircall' }).click();
  await page.getByRole('dialog').getByLabel('Email').fill('nora@calls.example');
  await press('Connect');
  await expect(page.getByText('60%')).toBeVisible();
  await press('Next');

  // The outside system's page leads back to the same step. Typed values bring no question on the way there.
  page.on('dialog', (question) => question.dismiss());
  // With the handler above, a question about leaving the page would be answered with "stay", the
  // outside page would not open and "Allow" would not be found.
  await page.getByPlaceholder('Search for an ATS').fill('sales');
  await page.getByRole('button', { name: 'Salesforce' }).click();
  await page.getByLabel('Login URL').fill('https://agency.example');
  await press('Connect');
  await press('Allow');
  await expect(page.getByRole('button', { name: /Salesforce.*Connected/ })).toBeVisible();
  await press('Next');

  // This step can't be passed until a calendar is connected, whereas the button works after the
  // connection below.
  await expect(page.getByRole('button', { name: 'Next', exact: true })).toBeDisabled();
  await page.getByRole('button', { name: /Google Calendar/ }).click();
  await press('Allow');
  await press('Next');
  await expect(heading('Google Calendar Configuration')).toBeVisible();
  await press('Next');

  await expectAlert(page, 'You have completed your onboarding!');
  await expect(page).toHaveURL(/\/app$/);
  await expect.poll(() => preferencesOf(store, id).onboardingRequested).toBe(false);
  await page.getByRole('button', { name: 'Nora New', exact: true }).click();
  await expect(page.getByRole('menuitem', { name: 'Logout' })).toBeVisible();
  // toBeHidden also passes while the menu is closed, so the check for "Logout" comes first to
  // prove that it is open.
  await expect(page.getByRole('menuitem', { name: /Complete Onboarding/ })).toBeHidden();
});

test('a member changes picture, name and password, and signs another device out', async ({
  page,
  browser,
  team,
  signIn,
}) => {
  // Has its own cookies and so counts as a second device of the same owner.
  const phone = await browser.newPage({ viewport: { width: 400, height: 800 } });
  await signIn(phone, team.owner, '/app/profile');
  await signIn(page, team.owner, '/app/profile');
  const dialog = page.getByRole('dialog');

  await page.getByRole('button', { name: 'Change picture' }).click();
  const choose = (buffer: Buffer) =>
    page
      .getByLabel('Picture', { exact: true })
      .setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer });
  // One byte above 2,000,000. A limit of 2 × 1024 × 1024 = 2,097,152 bytes would let this through.
  await choose(Buffer.alloc(2_000_001));
  await expectAlert(page, 'File size must be less than 2MB');
  // Wider than high on purpose: 300 by 200 has to come out as a square of 200 by 200, which the
  // natural size shows below.
  await choose(await page.screenshot({ clip: { x: 0, y: 0, width: 300, height: 200 } }));
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expectAlert(page, 'Profile picture updated successfully');
  // The one in the account menu changes with it.
  const pictures = page.locator('img[src^="blob:"]');
  await expect(pictures).toHaveCount(2);
  // Runs inside the page, so it can't use variables of this test. For an element that is no image
  // it returns false, which fails the comparison.
  const sizeOf = (image: SVGElement | HTMLElement) =>
    image instanceof HTMLImageElement && [image.naturalWidth, image.naturalHeight];
  expect(await pictures.first().evaluate(sizeOf)).toEqual([200, 200]);

  await page.getByRole('button', { name: 'Edit name' }).click();
  // The hint below the only field can be read whole.
  const content = dialog.locator('.MuiDialogContent-root');
  expect(await content.evaluate((box) => box.scrollHeight - box.clientHeight)).toBe(0);
  await dialog.getByLabel('Full Name').fill('Olga Ostrom');
  await dialog.getByRole('button', { name: 'Update' }).click();
  await expect(page.getByRole('heading', { name: 'Olga Ostrom' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Olga Ostrom' })).toBeVisible();

  await page.getByRole('button', { name: 'Change Password' }).click();
  const save = dialog.getByRole('button', { name: 'Save' });
  await dialog.getByLabel('Enter your old password').fill('Wrong-Horse-1');
  await dialog.getByLabel('Enter your new password').fill('Harbour!2026');
  await dialog.getByLabel('Confirm your new password').fill('Harbour!2026');
  await save.click();
  await expectAlert(page, 'The old password is wrong. Please try again.');
  // Just the old password is typed again: the failed try must leave the dialog open with both new
  // entries in place.
  await dialog.getByLabel('Enter your old password').fill(PASSWORD);
  await save.click();
  await expectAlert(page, 'Your password has been updated successfully');
  const devices = page.getByRole('button', { name: /^Actions for/ });
  await expect(devices).toHaveCount(1);
  // The password change ended the phone's session, but its open page shows that after a fresh
  // load.
  await phone.reload();
  await expect(phone).toHaveURL(/\/login/);

  await page.getByRole('button', { name: 'Delete Account' }).click();
  await dialog.getByRole('button', { name: 'I Understand, Continue' }).click();
  await dialog.getByRole('combobox', { name: 'Reason for leaving' }).click();
  await page.getByRole('option', { name: 'Too expensive' }).click();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Delete Account' }).click();
  await dialog.getByRole('button', { name: 'I Understand, Continue' }).click();
  // Cancelling starts the dialog over at its first page, yet the chosen reason is remembered.
  await expect(dialog.getByRole('combobox', { name: 'Reason for leaving' })).toHaveText('Too expensive');
  await page.keyboard.press('Escape');

  await signIn(phone, team.owner, '/app/profile');
  await page.reload();
  await expect(devices).toHaveCount(2);
  await expect(page.getByRole('button', { name: 'See More Devices' })).toBeVisible();
  // The last entry has to be the phone, as this page must stay signed in while the phone is sent
  // to the login.
  await devices.last().click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await expectAlert(page, 'Device removed successfully');
  await expect(devices).toHaveCount(1);
  await phone.reload();
  await expect(phone).toHaveURL(/\/login/);
});

test('a voice sample is recorded and heard again, and the next meeting records by itself', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, '/app/profile');
  await page.getByRole('button', { name: 'Record', exact: true }).click();
  // Gathers the index sent with each upload. Listening starts before the first recording and goes
  // on past the cancelled one, so the comparison at the end covers both.
  const samples: unknown[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('storeVoiceBiometric')) samples.push(request.postDataJSON()?.index);
  });
  for (const phrase of ['1 of 2', '2 of 2']) {
    await expect(page.getByText(phrase)).toBeVisible();
    await page.getByRole('button', { name: 'Start Recording' }).click();
    // Waits until the meter has moved, so that the recording isn't finished before any sound has
    // arrived.
    await expect(page.getByRole('meter')).not.toHaveAttribute('aria-valuenow', '0');
    await page.getByRole('button', { name: 'Finish Recording' }).click();
    await page.getByRole('button', { name: 'play', exact: true }).click();
    await page.getByRole('button', { name: 'Next' }).click();
  }
  await expect(page.getByText('All done!')).toBeVisible();
  await page.getByRole('button', { name: 'close' }).click();
  // Given up: nothing of it is sent.
  await page.getByRole('button', { name: 'Record', exact: true }).click();
  await page.getByRole('button', { name: 'Start Recording' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();

  await page.getByRole('switch', { name: 'Always use local recording' }).check();
  await page.goto('/app');
  await page.getByRole('button', { name: 'Start A Meeting' }).click();
  await expect(page.getByRole('status', { name: 'Recording', exact: true })).toBeVisible();
  // One upload for each of the two phrases, in order; a third entry would mean that the cancelled
  // recording was sent too.
  expect(samples).toEqual([0, 1]);
});
