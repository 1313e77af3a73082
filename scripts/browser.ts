import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { chromium } from '@playwright/test';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The Chromium for the browser tests: the one from the setting, the system's or Playwright's own. */
export function findBrowser(): string | undefined {
  const onPath = (process.env.PATH ?? '')
    .split(path.delimiter)
    .flatMap((folder) => NAMES.map((name) => path.join(folder, name)));
  return [process.env.NOTERRA_CHROMIUM ?? '', ...onPath, chromium.executablePath()].find(
    (file) => file !== '' && existsSync(file),
  );
}

function run(command: string, ...args: string[]): boolean {
  return spawnSync(command, args, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
}

/** Installs Chromium where there is none: with the system's packages as root on Debian, else Playwright's. */
export function installBrowser(): void {
  if (findBrowser()) return;
  console.log('Installing Chromium …');
  const debian = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (debian && run('apt-get', 'update') && run('apt-get', 'install', '-y', 'chromium') && findBrowser())
    return;
  run(process.execPath, 'node_modules/@playwright/test/cli.js', 'install', 'chromium');
  if (!findBrowser()) throw new Error('No Chromium found. Install it, or name it in NOTERRA_CHROMIUM.');
}
