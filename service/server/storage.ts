import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ACCOUNT, Files } from './files.ts';
import type { Settings } from './settings.ts';

/** Limit for an emulator that runs but never answers. On a busy machine it needs half a minute. */
const LONGEST_START_MS = 5 * 60_000;
const ATTEMPT_MS = 250;

const hasEnded = ({ exitCode, signalCode }: ChildProcess) => exitCode !== null || signalCode !== null;

/** Emulator of the storage vendor, which runs beside the service and ends with it. */
export class Storage {
  readonly #settings: Settings;
  readonly #key: string;
  #child?: ChildProcess;

  constructor(settings: Settings, key: string) {
    this.#settings = settings;
    this.#key = key;
    process.once('exit', () => this.stop());
  }

  get processId(): number | undefined {
    return this.#child?.pid;
  }

  /** Starts the emulator and waits until files can be kept. From then on, it is started again whenever it dies. */
  async start(): Promise<void> {
    const child = this.#spawn();
    this.#child = child;
    // Complaints are told only while it doesn't start; it also complains of being ended.
    let complaint = '';
    const listen = (text: Buffer) => (complaint += text);
    child.stderr.on('data', listen);
    const files = new Files(this.#settings, this.#key);
    const latest = Date.now() + LONGEST_START_MS;
    for (;;) {
      try {
        await files.prepare(this.#settings.interfaceOrigins);
        break;
      } catch (error) {
        if (hasEnded(child) || Date.now() > latest) throw new Error(complaint.trim(), { cause: error });
        await pause(ATTEMPT_MS);
      }
    }
    child.stderr.off('data', listen).resume();
    if (hasEnded(child)) void this.#startAgain(child);
    else child.once('exit', () => void this.#startAgain(child));
  }

  stop(): void {
    const child = this.#child;
    this.#child = undefined;
    child?.kill();
  }

  async #startAgain(died: ChildProcess): Promise<void> {
    // Both may be ended at once, the emulator a moment before the service.
    await pause(ATTEMPT_MS);
    if (this.#child !== died) return;
    console.error('The file storage has ended by itself and is started again.');
    await this.start().catch((error) => {
      console.error(error);
      const failed = this.#child;
      failed?.kill();
      if (failed) void this.#startAgain(failed);
    });
  }

  #spawn() {
    const { dataFolder, blobPort } = this.#settings;
    const folder = path.join(dataFolder, 'files');
    mkdirSync(folder, { recursive: true });
    const main = createRequire(import.meta.url).resolve('azurite/dist/src/blob/main.js');
    const place = ['--location', folder, '--blobHost', '127.0.0.1', '--blobPort', String(blobPort)];
    return spawn(
      process.execPath,
      [
        '--import',
        import.meta.resolve('./storage-process.ts'),
        main,
        ...place,
        '--silent',
        '--skipApiVersionCheck',
        '--disableTelemetry',
      ],
      {
        stdio: ['pipe', 'ignore', 'pipe'],
        env: { ...process.env, AZURITE_ACCOUNTS: `${ACCOUNT}:${this.#key}` },
      },
    );
  }
}
