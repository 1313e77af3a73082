import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import path from 'node:path';

// The headless shell needs half the time of a full Chromium, so it comes first.
const NAMES = [
  'chromium-headless-shell',
  'chrome-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
];

/** Chromium for the browser tests, from the setting or the system. Without one, Playwright takes its own. */
export function findBrowser(): string | undefined {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  const onPath = NAMES.flatMap((name) => folders.map((folder) => path.join(folder, name)));
  return [process.env.NOTERRA_CHROMIUM ?? '', ...onPath].find((file) => file !== '' && existsSync(file));
}

function run(command: string, ...args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(command, args, { stdio: ['ignore', 'ignore', 'inherit'] });
    child.on('error', () => resolve(false)).on('exit', (code) => resolve(code === 0));
  });
}

/** Installs Chromium: with the system's packages as root on Debian, else Playwright's own unless that is there. */
export async function installBrowser(): Promise<void> {
  const isDebian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  const packages = [
    'install',
    '-y',
    '--no-install-recommends',
    'chromium-headless-shell',
    'fonts-liberation',
  ];
  if (isDebian && (await run('apt-get', 'update')) && (await run('apt-get', ...packages))) return;
  const playwright = 'node_modules/@playwright/test/cli.js';
  if (await run(process.execPath, playwright, 'install', '--only-shell', 'chromium')) return;
  throw new Error('Chromium could not be installed. Install it, or name it in NOTERRA_CHROMIUM.');
}
