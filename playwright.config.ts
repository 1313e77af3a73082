import path from 'node:path';
import { defineConfig, devices } from '@playwright/test';
import { findBrowser } from './scripts/browser.ts';

// The service of the tests and the tests themselves work on this folder; it is made anew for each run.
process.env.NOTERRA_DATA = path.resolve('data/tests');
// What they expect is written by the plain rules.
delete process.env.NOTERRA_SPEECH_URL;
delete process.env.NOTERRA_MODEL_URL;

const interfacePort = process.env.PORT ?? '3001';

// Browser flows run against the built interface and the real local service.
export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.flow.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 1 : 0,
  workers: '75%',
  reporter: [['list']],
  // Flows go on as soon as what they wait for is there; the limits are those of a machine that does much else. A
  // meeting whose page was closed ends 70 seconds later.
  timeout: 180_000,
  expect: { timeout: 90_000 },
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1280, height: 800 },
    baseURL: `http://localhost:${interfacePort}`,
    trace: 'off',
    launchOptions: {
      executablePath: findBrowser(),
      args: [
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        '--disable-background-networking',
      ],
    },
  },
  webServer: {
    command: `"${process.execPath}" tests/start-service.ts`,
    url: `http://localhost:${interfacePort}`,
    stdout: 'ignore',
    timeout: 180_000,
    reuseExistingServer: false,
  },
});
