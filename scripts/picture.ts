import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { findBrowser } from './browser.ts';

// `npm run picture` renews the README's picture: the page of a sample meeting, as a new colleague finds it.

const PASSWORD = 'Picture-of-Noterra-1';
const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-picture-'));
Object.assign(process.env, { NOTERRA_DATA: dataFolder, NOTERRA_SAMPLE_PASSWORD: PASSWORD });
process.once('exit', () => rmSync(dataFolder, { recursive: true, force: true }));
await import('./start.ts');

const { readSettings } = await import('../service/server/settings.ts');
const { SAMPLE_OWNER } = await import('../service/sample-team.ts');
const browser = await chromium.launch({ executablePath: findBrowser() });
try {
  const baseURL = readSettings().interfaceOrigins[0];
  const page = await browser.newPage({ baseURL, viewport: { width: 1280, height: 800 } });
  await page.goto('/login/password');
  await page.getByRole('textbox', { name: 'Email' }).fill(SAMPLE_OWNER);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Login', exact: true }).click();
  await page.getByText('Phone Screen: Daniel Brooks').first().click();
  await page.getByRole('tab', { name: 'Database Notes' }).click();
  await page.getByRole('heading', { name: 'Salary' }).waitFor();
  await page.evaluate('document.fonts.ready');
  await page.screenshot({ path: 'docs/meeting.jpg', type: 'jpeg', quality: 80, animations: 'disabled' });
} catch (error) {
  console.error(error);
  process.exitCode = 1;
}
await browser.close();
// The service goes on otherwise.
process.exit();
