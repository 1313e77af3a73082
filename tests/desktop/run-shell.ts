import * as childProcess from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PassThrough } from 'node:stream';
import { compileFunction } from 'node:vm';
import { chromium } from '@playwright/test';
import { findBrowser } from '../../scripts/browser.ts';
import { keepAlerts } from '../alerts.ts';
import { test as base } from '../fixtures.ts';
import { type Computer, StandIn } from './electron.ts';

const FOLDER = path.resolve('dist/desktop');
const MAIN_SCRIPT = path.join(FOLDER, 'main.cjs');

/** Log and process list of macOS, as far as the shell reads them. */
export class MacSystem {
  readonly log = new PassThrough();
  readonly #paths = new Map<string, string>();

  /** Lets a process ask for the microphone, with the line that the audio daemon then logs. */
  useMicrophone(processId: string, processPath: string) {
    this.#paths.set(processId, processPath);
    this.log.write(
      `2026-03-05 14:07:09.123456+0100 0x1a2b Info 0x0 312 0 coreaudiod: (TCC) [com.apple.TCC:access] SEND: 0/7 ` +
        `synchronous to com.apple.tccd.system: request: msgID=312.7, function=TCCAccessRequest, ` +
        `service=kTCCServiceMicrophone, target_token={pid:${processId}, auid:501, euid:501},\n`,
    );
  }

  childProcess(): Partial<typeof childProcess> {
    const spawn = () =>
      Object.assign(new EventEmitter(), { stdout: this.log, stderr: new PassThrough(), kill: () => true });
    const execFile = (
      _program: string,
      [, processId]: string[],
      answer: (error: unknown, output: string) => void,
    ) => answer(null, `${this.#paths.get(String(processId))}\n`);
    return { ...childProcess, spawn, execFile } as unknown as typeof childProcess;
  }
}

type Circumstances = { mac?: MacSystem; isWindows?: boolean; arguments?: string[] };

/** Runs the shell's real main process, as built, on the stand-in for Electron. */
function runShell(computer: Computer, { mac, isWindows, arguments: given = [] }: Circumstances): StandIn {
  const run = new StandIn(computer);
  const load = createRequire(MAIN_SCRIPT);
  const modules: Record<string, unknown> = { electron: run.module() };
  if (mac) modules['node:child_process'] = mac.childProcess();
  const otherPlatform = isWindows ? 'win32' : 'linux';
  const ownProcess = Object.create(process, {
    platform: { value: mac ? 'darwin' : otherPlatform },
    execPath: { value: '/programs/noterra/app-3.28.0/noterra' },
    arch: { value: 'arm64' },
    argv: { value: ['noterra', ...given] },
  });
  const log = (...words: unknown[]) => void run.log.push(words.map(String).join(' '));
  const main = compileFunction(
    readFileSync(MAIN_SCRIPT, 'utf8'),
    ['require', 'exports', 'module', '__dirname', 'process', 'console'],
    { filename: MAIN_SCRIPT },
  );
  main((name: string) => modules[name] ?? load(name), {}, {}, FOLDER, ownProcess, { log, error: log });
  return run;
}

/** Opens a run's own browser on the profile that the one before left on disk. */
async function openBrowser(profile: string) {
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    userAgent:
      'Mozilla/5.0 AppleWebKit/537.36 (KHTML, like Gecko) Noterra/3.28.0 Chrome/152.0 Electron/45.8.2',
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      // Pages from files have these rights in Electron.
      '--allow-file-access-from-files',
      '--disable-web-security',
    ],
  });
  await keepAlerts(browser);
  return browser;
}

interface DesktopFixtures {
  /** A computer on which the desktop application is installed. */
  computer: Computer;
  start: (circumstances?: Circumstances) => StandIn;
}

export const test = base.extend<DesktopFixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright asks for a pattern
  computer: async ({}, use) => {
    const userData = mkdtempSync(path.join(tmpdir(), 'noterra-desktop-'));
    await use({ userData, isPackaged: true, openBrowser: () => openBrowser(path.join(userData, 'profile')) });
    rmSync(userData, { recursive: true });
  },
  start: async ({ computer }, use) => {
    const runs: StandIn[] = [];
    await use((circumstances = {}) => {
      const run = runShell(computer, circumstances);
      runs.push(run);
      return run;
    });
    for (const run of runs) await run.closeBrowser();
  },
});
