import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { app } from 'electron';

type Values = { launchAtStartup?: boolean; 'ignored-notifications'?: Record<string, boolean> };

function read(file: string): Values {
  try {
    const values: unknown = JSON.parse(readFileSync(file, 'utf8'));
    return typeof values === 'object' && !Array.isArray(values) ? { ...values } : {};
  } catch {
    return {};
  }
}

/** Lasting state of the shell: one JSON file in the user's data folder. */
export class ShellStorage {
  readonly #file: string;
  readonly #values: Values;

  constructor(name = 'store.json') {
    this.#file = path.join(app.getPath('userData'), name);
    this.#values = read(this.#file);
  }

  get<Key extends keyof Values>(key: Key): Values[Key] {
    return this.#values[key];
  }

  set<Key extends keyof Values>(key: Key, value: Values[Key]) {
    this.#values[key] = value;
    this.#write();
  }

  delete(key: keyof Values) {
    delete this.#values[key];
    this.#write();
  }

  /** Writes the file if it can. On a full disk the values last until the application quits. */
  #write() {
    try {
      writeFileSync(`${this.#file}.new`, JSON.stringify(this.#values));
      renameSync(`${this.#file}.new`, this.#file);
    } catch (error) {
      console.error('Store file cannot be written:', error);
    }
  }
}
