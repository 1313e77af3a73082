import { connections } from '../service/integrations/team-integrations.ts';
import { expect, test } from './fixtures.ts';

test('a recruiter finds an integration, connects it by its key, sets it up and disconnects it', async ({
  page,
  team,
  signIn,
}) => {
  await signIn(page, team.add('Contributor'), `/app/teams/${team.$id}/settings/integrations`);
  await expect(page.getByText('You have no integrations connected.')).toBeVisible();
  await page.getByRole('tab', { name: 'All Integrations' }).click();
  await expect(page.getByRole('row').filter({ hasNot: page.getByRole('columnheader') })).toHaveCount(53);
  await page.getByRole('searchbox', { name: 'Search for an integration' }).fill('CLOCK');
  await page.getByRole('row', { name: /Clockwork/ }).click();
  await expect(page).toHaveURL(/\/integrations\/clockwork$/);

  const connect = page.getByRole('button', { name: 'Connect', exact: true });
  await page.getByLabel('API Key').fill('key-1 ');
  await connect.click();
  await expect(page.getByText('Required*')).toHaveCount(3);
  await page.getByLabel('API Secret').fill('secret-1');
  await page.getByLabel('Firm Service Key').fill('service-1');
  await page.getByLabel('Firm Name').fill('Harbour');
  for (const name of ['API Key', 'API Secret']) {
    await expect(page.getByLabel(name)).toHaveAttribute('type', 'password');
  }
  // A refusal is told, and loses nothing that was typed.
  await page.route('**/authorize-key', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await connect.click();
  await expect(page.getByText('An error has occurred, please try again later.')).toBeVisible();
  const [request] = await Promise.all([page.waitForRequest('**/authorize-key'), connect.click()]);
  expect(request.postDataJSON()).toEqual({
    type: 'clockwork',
    apiKey: 'key-1',
    extras: { apiSecret: 'secret-1', firmServiceKey: 'service-1', firmName: 'Harbour' },
  });
  await expect(page.getByText('Successfully connected integration')).toBeVisible();

  const update = page.getByRole('button', { name: 'Update' });
  await expect(update).toBeDisabled();
  await page.getByRole('switch', { name: 'Attach the transcript to the notes' }).check();
  await update.click();
  await expect(page.getByText('Integration flags updated successfully')).toBeVisible();
  await expect(update).toBeDisabled();
  await page.reload();
  await expect(page.getByRole('switch', { name: 'Attach the transcript to the notes' })).toBeChecked();

  await page.getByRole('button', { name: 'Disconnect' }).click();
  await expect(page.getByText('Disconnected integration successfully')).toBeVisible();
  await expect(page.getByLabel('API Key')).toBeVisible();
});

test('consent leads to the outside page and back to where it began', async ({
  page,
  store,
  team,
  signIn,
}) => {
  const address = `/app/teams/${team.$id}/settings/integrations/aircall`;
  await signIn(page, team.owner, address);
  await page.getByRole('button', { name: 'Connect Team' }).click();
  await page.getByRole('button', { name: 'Deny' }).click();
  await expect(page.getByText('Unable to complete the request right now.')).toBeVisible();
  await expect(page).toHaveURL(new RegExp(`${address}$`));

  await page.getByRole('button', { name: 'Connect Team' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();
  await expect(page.getByText('Successfully linked account.')).toBeVisible();
  await expect(page).toHaveURL(new RegExp(`${address}$`));

  // The second part is the member's own.
  await page.getByLabel('Email').fill('olga@calls.example');
  await page.getByRole('button', { name: 'Connect Account' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Account' })).toBeVisible();
  expect(store.first(connections, { teamId: team.$id, key: 'aircallMember' })?.accountId).toBe(
    team.owner.accountId,
  );
  await page.getByRole('button', { name: 'Disconnect Team' }).click();
  await expect(page.getByRole('button', { name: 'Connect Team' })).toBeVisible();
});
