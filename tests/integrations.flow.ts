/*
 * Follows a team's integrations and webhooks through the browser, from connecting or creating one
 * to changing and removing it, and then an outside application's request for access. Connections
 * by key are typed into a form; those by consent lead to an outside page with Allow and Deny, and
 * back. The tests also write to `store` while a page is open, to play a colleague or a failing
 * connection, and read it to see what was saved. Steps build on one another, so the visible result
 * of one is often awaited before the next.
 */
import { integrationFlags } from '../service/integrations/integration-flags.ts';
import { connections } from '../service/integrations/team-integrations.ts';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { readSettings } from '../service/server/settings.ts';
import { tellWebhooks, webhooks, writeEvent } from '../service/webhooks/webhooks.ts';
import { CATALOG_ENTRIES } from '../src/integrations/integration-catalog.ts';
import { expect, expectAlert, PASSWORD, test } from './fixtures.ts';
import { makeNote } from './make-note.ts';

test('a recruiter finds an integration, connects it by its key, sets it up and disconnects it', async ({
  page,
  store,
  team,
  signIn,
}) => {
  await signIn(page, team.add('Contributor'), `/app/teams/${team.$id}/settings/integrations`);
  await expect(page.getByText('You have no integrations connected.')).toBeVisible();
  await page.getByRole('tab', { name: 'All Integrations' }).click();
  // The heading row contains column headers and is left out, so the count is of integrations alone
  // and must equal the catalogue's length.
  await expect(page.getByRole('row').filter({ hasNot: page.getByRole('columnheader') })).toHaveCount(
    CATALOG_ENTRIES.length,
  );
  await page.getByRole('searchbox', { name: 'Search for an integration' }).fill('CLOCK');
  await page.getByRole('row', { name: /Clockwork/ }).click();
  await expect(page).toHaveURL(/\/integrations\/clockwork$/);

  const connect = page.getByRole('button', { name: 'Connect', exact: true });
  // The space at the end must be gone from the request below, which carries `key-1`.
  await page.getByLabel('API Key').fill('key-1 ');
  await connect.click();
  await expect(page.getByText('Required*')).toHaveCount(3);
  await page.getByLabel('API Secret').fill('secret-1');
  await page.getByLabel('Firm Service Key').fill('service-1');
  await page.getByLabel('Firm Name').fill('Harbour');
  // Typed secrets are kept nowhere, so they hold the page.
  await page.getByRole('link', { name: 'All integrations' }).click();
  await expectAlert(page, 'What you typed would be lost.');
  await expect(page.getByLabel('API Secret')).toHaveValue('secret-1');
  for (const name of ['API Key', 'API Secret']) {
    await expect(page.getByLabel(name)).toHaveAttribute('type', 'password');
  }
  // A refusal is told, and loses nothing that was typed.
  await page.route('**/authorize-key', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  // The refusal was set up for a single request, so this press meets it and the next one reaches
  // the service.
  await connect.click();
  await expectAlert(page, 'An error has occurred, please try again later.');
  // Waiting and pressing start together, so the request can't go by before anyone listens for it.
  // No field is filled again in between, which shows that the refusal left them all in place.
  const [request] = await Promise.all([page.waitForRequest('**/authorize-key'), connect.click()]);
  expect(request.postDataJSON()).toEqual({
    type: 'clockwork',
    apiKey: 'key-1',
    extras: { apiSecret: 'secret-1', firmServiceKey: 'service-1', firmName: 'Harbour' },
  });
  await expectAlert(page, 'Successfully connected integration');

  const update = page.getByRole('button', { name: 'Update' });
  await expect(update).toBeDisabled();
  await page.getByRole('switch', { name: 'Attach the transcript to the notes' }).check();
  await update.click();
  await expectAlert(page, 'Integration settings updated successfully');
  await expect(update).toBeDisabled();
  await page.reload();
  const attaches = page.getByRole('switch', { name: 'Attach the transcript to the notes' });
  await expect(attaches).toBeChecked();
  // What a colleague has chosen meanwhile shows after a save, and outlives the next one.
  const flags = store.first(integrationFlags, { teamId: team.$id })!;
  store.update(integrationFlags, flags.$id, ({ values }) => ({
    values: { ...values, notesPushMode: 'manual' },
  }));
  // The first round switches off, the second on again, so each time there is a change and `update`
  // can be pressed. After the first save the form must show the colleague's `manual`; the second
  // save, sent from that form, must not put the older choice back.
  for (const isOn of [false, true]) {
    await attaches.setChecked(isOn);
    await update.click();
    await expect(update).toBeDisabled();
    await expect(page.getByRole('combobox', { name: 'Push notes' })).toHaveText(/When a member presses/);
  }
  expect(store.get(integrationFlags, flags.$id)?.values.notesPushMode).toBe('manual');

  await page.getByRole('button', { name: 'Disconnect' }).click();
  await expectAlert(page, 'Disconnected integration successfully');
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
  // The `$` ends the pattern, so the address must come back with nothing added to it. Waiting here
  // also lets the return finish before the next press.
  await expect(page).toHaveURL(new RegExp(`${address}$`));

  await page.getByRole('button', { name: 'Connect Team' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();

  // The second part is the member's own.
  await page.getByLabel('Email').fill('olga@calls.example');
  await page.getByRole('button', { name: 'Connect Account' }).click();
  await expect(page.getByRole('button', { name: 'Disconnect Account' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Connect Your Account' })).toBeVisible();
  await expect(page.getByText('All recorded calls from this phone system')).toBeVisible();
  expect(store.first(connections, { teamId: team.$id, key: 'aircallMember' })?.accountId).toBe(
    team.owner.accountId,
  );
  // "Connect Team" takes its place, and would ask for the way to the outside page again.
  const asked: string[] = [];
  // Listening starts only now, because the presses on `Connect Team` above ask for such addresses
  // too.
  page.on('request', (request) => asked.push(request.url()));
  // Each press is held for 200 milliseconds, which leaves time for the button to change before the
  // second one lands.
  await page.getByRole('button', { name: 'Disconnect Team' }).dblclick({ delay: 200 });
  await expectAlert(page, 'Disconnected integration successfully');
  await expect(page.getByRole('button', { name: 'Connect Team', exact: true })).toBeVisible();
  expect(asked.filter((url) => url.includes('install-url'))).toEqual([]);
});

test('a calendar brings meetings and takes them along; a tracking system has records, and shows what reached one', async ({
  page,
  store,
  team,
  signIn,
}) => {
  await page.setViewportSize({ width: 1600, height: 900 });
  const settings = `/app/teams/${team.$id}/settings/integrations`;
  // The last step matters: once `Disconnect` shows, the connection is made and the browser is
  // back, so the caller can move on without cutting off the return.
  const connect = async (name: string) => {
    await page.goto(`${settings}/${name}`);
    await page.getByRole('button', { name: 'Connect', exact: true }).click();
    await page.getByRole('button', { name: 'Allow' }).click();
    await expect(page.getByRole('button', { name: 'Disconnect' })).toBeVisible();
  };
  await signIn(page, team.owner, settings);
  await connect('google-calendar');
  await page.getByRole('link', { name: 'Meetings' }).first().click();
  await expect(page.getByText('Intro Call: Ingrid Solberg')).toBeVisible();
  await page.goBack();
  await page.getByRole('button', { name: 'Disconnect' }).click();
  await expect(page.getByRole('button', { name: 'Connect', exact: true })).toBeVisible();
  await page.getByRole('link', { name: 'Meetings' }).first().click();
  await expect(page.getByText('Nothing on your calendar')).toBeVisible();
  // The connection's record outlasts the disconnecting, or there would be no `$id` to read here.
  // Setting its status to `error` plays a calendar that no longer lets the application in.
  const calendar = store.first(connections, { teamId: team.$id, key: 'googleCalendar' })!;
  store.update(connections, calendar.$id, { status: 'error' });
  await page.goBack();
  await expect(page.getByText('Google Calendar no longer lets Noterra in.')).toBeVisible();

  await connect('bullhorn');
  // The note is written before any record is chosen. Nothing below presses a button to send it, so
  // choosing the record must be enough for the text to arrive there.
  const { $id } = makeMeeting(store, team.owner, {
    meeting: { status: 'completed', description: 'Talk' },
    contents: { meetingNotes: [makeNote('Plans', { combinedNote: '<p>Moves to Oslo.</p>' })] },
  });
  await page.goto(`/app/teams/${team.$id}/meetings/${$id}/history`);
  await page.getByRole('button', { name: 'Record Name' }).click();
  await page.keyboard.type('ravi');
  await page.getByText('Ravi Menon').click();
  const opened = page.waitForEvent('popup');
  await page.getByRole('link', { name: 'View Record' }).click();
  const record = await opened;
  await expect(record.getByRole('heading', { name: 'Ravi Menon' })).toBeVisible();
  await expect(record.getByRole('article')).toContainText('Moves to Oslo.');
});

test('an owner makes a webhook, edits it and retries what did not arrive', async ({
  page,
  store,
  team,
  signIn,
}) => {
  await signIn(page, team.owner, `/app/teams/${team.$id}/settings/webhooks`);
  await page.getByRole('button', { name: 'Create' }).click();
  const dialog = page.getByRole('dialog', { name: 'Create Webhook' });
  await dialog.getByLabel('Name').fill('Dashboard');
  // Wrong in its scheme only. The dialog stays open with the other fields filled, so correcting
  // the URL is enough. The 503 in the path comes back as the status of the delivery below.
  await dialog.getByLabel('URL').fill('http://dashboard.example/503');
  await dialog.getByRole('combobox', { name: 'Event Types' }).click();
  await page.getByRole('option', { name: 'meeting.completed' }).click();
  await page.keyboard.press('Escape');
  await dialog.getByRole('button', { name: 'Create' }).click();
  await expect(dialog.getByText('The URL must start with https://')).toBeVisible();
  await dialog.getByLabel('URL').fill('https://dashboard.example/503');
  await dialog.getByRole('button', { name: 'Create' }).click();
  await expect(dialog).toBeHidden();

  const meeting = makeMeeting(store, team.owner, {
    meeting: { status: 'completed', description: 'Screening of Ada' },
  });
  const service = { store, settings: readSettings() };
  // The event is written first and awaited, because its result is handed on to `tellWebhooks`. The
  // delivery isn't awaited here: the check for the 503 waits until the outcome shows.
  tellWebhooks(service, meeting.$id, await writeEvent(service, 'meeting.completed', meeting.$id));
  await page.getByRole('link', { name: 'Dashboard' }).click();
  await expect(page.getByText('Server Error (HTTP 503)')).toBeVisible();
  await page.getByRole('button', { name: 'Details' }).click();
  const log = page.getByRole('dialog', { name: 'Webhook Log' });
  await expect(log.getByText('"Screening of Ada"')).toBeVisible();
  await log.getByRole('button', { name: 'close' }).click();

  const secret = page.getByLabel('Secret Token');
  const before = await secret.inputValue();
  await page.getByLabel('Webhook URL').fill('https://dashboard.example/webhooks');
  await page.getByRole('button', { name: 'Regenerate' }).click();
  await page.getByRole('button', { name: 'Regenerate Token' }).click();
  await expect(secret).not.toHaveValue(before);
  // Unsaved words outlive the new secret.
  await expect(page.getByLabel('Webhook URL')).toHaveValue('https://dashboard.example/webhooks');
  const { $id: webhookId } = store.first(webhooks, { teamId: team.$id })!;
  // A colleague renames the webhook while the form still holds `Dashboard`. Saving the changed URL
  // must leave the new name alone and show it.
  store.update(webhooks, webhookId, { name: 'Board' });
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('button', { name: 'Save' })).toBeHidden();
  await expect(page.getByLabel('Webhook Name')).toHaveValue('Board');

  // This comes after the save: the address no longer ends in 503, and the same delivery now gets a
  // 200.
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Success (HTTP 200)')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeHidden();

  await page.getByRole('link', { name: 'All Webhooks' }).click();
  await page.getByRole('button', { name: 'Deactivate' }).click();
  await expect(page.getByRole('button', { name: 'Activate' })).toBeVisible();
  await page.getByRole('button', { name: 'Actions for Board' }).click();
  await page.getByRole('menuitem', { name: 'Delete Webhook' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('No webhooks configured yet.')).toBeVisible();
  // Leads back to the address of the webhook just deleted, which must say so rather than show an
  // old form.
  await page.goBack();
  await expect(page.getByText('Webhook not found')).toBeVisible();
});

test('an outside application gets its answer after a sign-in', async ({ page, team }) => {
  const { port } = readSettings();
  // Nobody is signed in at this point, so asking for access leads through the login first and then
  // on to the question.
  await page.goto(`http://localhost:${port}/outside-application`);
  await page.getByRole('link', { name: 'Ask for access' }).click();
  await page.getByLabel('Email').fill(team.owner.email);
  await page.getByRole('button', { name: 'Login with password' }).click();
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.keyboard.press('Enter');
  await expect(page.getByText(team.owner.email)).toBeVisible();
  // A list of patterns must match the items in number and order, so a third right asked for would
  // fail here.
  await expect(page.getByRole('listitem')).toHaveText([/^Read Access/, /^Write Access/]);
  await page.getByRole('button', { name: 'Allow' }).click();
  await expect(page.getByText('Access was allowed')).toBeVisible();

  // Zoom's own page knows the member by now.
  // A failed read isn't taken for "no teams" or "not connected"; each is tried twice.
  for (const list of ['**/v1/teams', '**/v1/teams/*/integrations']) {
    // Both attempts of a read are aborted, and the third request, after `Try again`, goes through.
    // A single `*` doesn't cross a slash, so the first pattern leaves the integrations' address to
    // the second.
    await page.route(list, (route) => route.abort(), { times: 2 });
  }
  await page.goto('/integrations/zoom-phone');
  await expect(page.getByText("Your teams couldn't be loaded.")).toBeVisible();
  // The integration is read only once the teams are there, so its own two failures follow now and
  // need a second `Try again`.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("The integration couldn't be loaded.")).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByRole('button', { name: 'Connect Tolv for Zoom Phone' }).click();
  await page.getByRole('button', { name: 'Allow' }).click();
  await page.getByRole('button', { name: 'Disconnect Tolv for Zoom Phone' }).click();
  await expect(page.getByRole('button', { name: 'Connect Tolv for Zoom Phone', exact: true })).toBeVisible();
});
