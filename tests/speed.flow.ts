/*
 * Drives the real screens in a browser to keep their loading quick: the scripts' weight and number
 * stay under limits, requests go out side by side, and waits are shown. Responses are counted by a
 * listener, while request order is tested by routes that hold answers back on promises. Listeners
 * and routes must therefore be in place before the sign-in or click that causes the traffic.
 */
import { gzipSync } from 'node:zlib';
import type { Page, Response } from '@playwright/test';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { expect, test } from './fixtures.ts';

/** Counts a screen's scripts, and adds up their compressed sizes in kB. */
function weighScripts(page: Page): () => Promise<{ count: number; weight: number }> {
  const sizes: Promise<number>[] = [];
  const weigh = (response: Response) => {
    const isScript = new URL(response.url()).pathname.endsWith('.js');
    // The promise is stored at once, before the body is read, so a script whose body is still
    // arriving is counted and waited for too.
    if (isScript) sizes.push(response.body().then((body) => gzipSync(body).length));
  };
  page.on('response', weigh);
  return async () => {
    // The page may load more while the next one is looked at.
    page.off('response', weigh);
    // Bytes become kB here: scripts of 150,000 and 60,000 bytes give 210.
    const weight = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
    return { count: sizes.length, weight };
  };
}

test('screens load quickly: the sign-in page and the dashboard keep their weight, in few scripts', async ({
  page,
  team,
  signIn,
}) => {
  const weighSignIn = weighScripts(page);
  await page.goto('/login', { waitUntil: 'networkidle' });
  expect((await weighSignIn()).weight).toBeLessThan(250);

  const dashboard = await page.context().newPage();
  const weighDashboard = weighScripts(dashboard);
  await signIn(dashboard, team.owner);
  await expect(dashboard.getByRole('button', { name: team.owner.name, exact: true })).toBeVisible();
  // A quiet network alone could be reached before the dashboard loads, so its button is awaited
  // first.
  await dashboard.waitForLoadState('networkidle');
  const { count, weight } = await weighDashboard();
  expect(weight).toBeLessThan(400);
  // Each takes a way to the server and back.
  expect(count).toBeLessThan(16);
});

test('the account, the teams and the code of the dashboard load side by side', async ({
  page,
  team,
  signIn,
}) => {
  // Each answer waits until all have been asked for.
  const all = Promise.withResolvers<void>();
  const awaited = ['/details', '/v1/teams', '/signed-in-'];
  await page.route(/\/details$|\/v1\/teams$|\/signed-in-.*\.js$/, async (route) => {
    const asked = awaited.findIndex((part) => route.request().url().includes(part));
    // Each part is struck off once, so a repeated request finds -1 and can't stand in for one
    // still missing.
    if (asked >= 0) awaited.splice(asked, 1);
    if (awaited.length === 0) all.resolve();
    // Were one request sent only after another's answer, the list would never empty and the test
    // would time out here.
    await all.promise;
    await route.continue();
  });
  await signIn(page, team.owner);
  await expect(page.getByText('There are no meetings matching to show.')).toBeVisible();
});

test('whatever takes its time says so, from the start page to the first dialog', async ({
  page,
  team,
  store,
  signIn,
}) => {
  makeMeeting(store, team.owner, { meeting: { description: 'Intake' } });
  /** Holds a request until it is let go. */
  const hold = async (url: RegExp) => {
    const asked = Promise.withResolvers<void>();
    const { promise: isLetGo, resolve: letGo } = Promise.withResolvers<void>();
    await page.route(url, async (route) => {
      asked.resolve();
      await isLetGo;
      await route.continue();
    });
    return { isAsked: asked.promise, letGo };
  };
  // This pattern also fits a meeting's details further down. They pass freely, since the promise
  // stays resolved once let go.
  const account = await hold(/\/details$/);
  await page.setViewportSize({ width: 1600, height: 900 });
  await signIn(page, team.owner, '/');
  await account.isAsked;
  await expect(page.getByText('Loading...')).toBeVisible();
  account.letGo();

  const dialog = await hold(/\/meeting-details-dialog-.*\.js$/);
  const tile = page.getByRole('region', { name: 'Calendar' }).getByRole('button', { name: 'Intake' });
  const details = page.waitForResponse(/\/meetings\/\w+\/details$/);
  await tile.click();
  // With the details answered, only the dialog's script is still held, so the tile has to show
  // loading for that alone.
  await Promise.all([dialog.isAsked, details]);
  await expect(tile.getByLabel('Loading')).toBeVisible();
  dialog.letGo();
  await expect(page.getByRole('dialog', { name: 'Intake' })).toBeVisible();
  await expect(tile.getByLabel('Loading')).toBeHidden();
});
