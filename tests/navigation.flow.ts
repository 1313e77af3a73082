import { sessions } from '../service/server/sessions.ts';
import { expect, expectAlert, PASSWORD, test } from './fixtures.ts';

test('sign in, move about, sign out', async ({ page, team, store }) => {
  const { owner } = team;
  await page.goto('/');
  await expect(page).toHaveURL(/\/login/);
  await page.goto('/login/password');
  await page.getByLabel('Email Address').fill(owner.email);
  await page.getByLabel('Password', { exact: true }).fill('wrong');
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await expectAlert(page, 'Invalid email or password. Please try again.');
  await expect(page.getByLabel('Email Address')).toHaveValue(owner.email);
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('wrong');

  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await expect(page).toHaveURL(/\/app$/);
  const account = page.getByRole('button', { name: 'Olga Owner', exact: true });
  await expect(account).toBeVisible();

  const pages = { calls: 'Call Log', People: 'People', analytics: 'Analytics', settings: 'Team Settings' };
  for (const [item, title] of Object.entries(pages)) {
    await page.getByRole('link', { name: item }).click();
    await expect(page).toHaveTitle(`${title} | Noterra`);
  }

  // Backwards through a long page, nothing that has the focus stays behind the navigation.
  await page.getByRole('button', { name: 'Contact Support' }).focus();
  for (let step = 0; step < 15; step++) {
    await page.keyboard.press('Shift+Tab');
    const navigation = await page.getByRole('banner').boundingBox();
    const top = await page.evaluate(() => document.activeElement?.getBoundingClientRect().top);
    expect(top).toBeGreaterThanOrEqual(navigation?.height ?? 0);
  }

  await page.reload();
  await expect(account).toBeVisible();
  await expect(page.getByRole('combobox', { name: 'Team' })).toHaveText(team.name);

  await account.click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  await expect(page).toHaveURL(/\/login$/);
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Send me a magic link' })).toBeVisible();
  await expect(account).toBeHidden();
  expect(store.find(sessions, { accountId: owner.accountId })).toEqual([]);
});
