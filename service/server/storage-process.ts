import { ServerResponse } from 'node:http';
import { createRequire } from 'node:module';

/*
 * Loaded into the emulator's process before the emulator itself.
 */

// Ends it also when the service is killed; it would keep port and files from the next one.
process.stdin
  .on('close', () => process.kill(process.pid, 'SIGTERM'))
  .resume()
  .unref();

/** Index in which the emulator finds its files. By itself, it writes it to disk only every five seconds. */
interface Index {
  autosaveEnable: (...options: unknown[]) => void;
  saveDatabase: (done: (error?: unknown) => void) => void;
}

const { prototype: index }: { prototype: Index } = createRequire(
  createRequire(import.meta.url).resolve('azurite/package.json'),
)('lokijs');

const indexes = new Set<Index>();
const { autosaveEnable } = index;
index.autosaveEnable = function (...options) {
  indexes.add(this);
  autosaveEnable.apply(this, options);
};

const save = (one: Index) =>
  new Promise<void>((resolve, reject) => one.saveDatabase((error) => (error ? reject(error) : resolve())));

// A whole file counts as stored only once it would be found again. What is appended to recordings is checked by the
// pages that record.
const { end } = ServerResponse.prototype;
ServerResponse.prototype.end = function (this: ServerResponse, ...content: Parameters<typeof end>) {
  const { method, headers, url } = this.req;
  const isWholeFile = headers['x-ms-blob-type'] === 'BlockBlob' || url?.includes('comp=blocklist');
  if (method !== 'PUT' || !isWholeFile) return end.apply(this, content);
  Promise.all([...indexes].map(save)).then(
    () => end.apply(this, content),
    // Without an answer, the sender tries again.
    () => this.destroy(),
  );
  return this;
} as typeof end;
