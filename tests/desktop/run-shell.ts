import * as childProcess from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PassThrough } from 'node:stream';
import { compileFunction } from 'node:vm';
import { test as base } from '../fixtures.ts';
import { type Computer, StandIn } from './electron.ts';

const FOLDER = path.resolve('dist/desktop');
const MAIN_SCRIPT = path.join(FOLDER, 'main.cjs');

/** macOS's log and process list, as far as the shell reads them. */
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

type Circumstances = { mac?: MacSystem; arguments?: string[] };

/** Runs the shell's real main process, as built, on the stand-in for Electron. */
function runShell(computer: Computer, { mac, arguments: given = [] }: Circumstances): StandIn {
  const run = new StandIn(computer);
  const load = createRequire(MAIN_SCRIPT);
  const modules: Record<string, unknown> = { electron: run.module() };
  if (mac) modules['node:child_process'] = mac.childProcess();
  const ownProcess = Object.create(process, {
    platform: { value: mac ? 'darwin' : 'linux' },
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

interface DesktopFixtures {
  /** A computer on which the desktop application is installed. */
  computer: Computer;
  start: (circumstances?: Circumstances) => StandIn;
}

export const test = base.extend<DesktopFixtures>({
  computer: async ({ context }, use) => {
    const userData = mkdtempSync(path.join(tmpdir(), 'noterra-desktop-'));
    // Installed applications speak to the production service unless told otherwise.
    await context.addInitScript(() => {
      localStorage.environment ??= JSON.stringify({ state: { selectedEnvironment: 'local' }, version: 0 });
    });
    await use({ context, userData, isPackaged: true, wasOpenedAtLogin: false });
    rmSync(userData, { recursive: true });
  },
  start: async ({ computer }, use) => {
    await use((circumstances = {}) => runShell(computer, circumstances));
  },
});
