import fs from 'node:fs';
import { ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import path from 'node:path';

/*
 * Loaded into the emulator's process before the emulator itself.
 */

// Ends it also when the service is killed; it would keep port and files from the next one.
process.stdin
  .on('close', () => process.kill(process.pid, 'SIGTERM'))
  .resume()
  .unref();

type Done = (error?: unknown) => void;

/** Index in which the emulator finds its files. By itself, it writes it only every five seconds. */
interface Index {
  autosaveEnable: (...options: unknown[]) => void;
  saveDatabase: (done: Done) => void;
  persistenceAdapter: { fs: object };
}

/** Has a renamed file found under its new name also after a power cut. Not every system lets folders be opened for that. */
const keepNames = (folder: string, done: Done) =>
  fs.open(folder, (error, opened) => {
    if (error) done();
    else fs.fsync(opened, () => fs.close(opened, () => done()));
  });

/** Files of the index, which are written to the disk itself: the system alone would do so some time later. */
const writtenThrough = {
  ...fs,
  writeFile: (file: string, text: string, done: Done) => fs.writeFile(file, text, { flush: true }, done),
  rename: (from: string, to: string, done: Done) =>
    fs.rename(from, to, (error) => (error ? done(error) : keepNames(path.dirname(to), done))),
};

const { prototype: index }: { prototype: Index } = createRequire(
  createRequire(import.meta.url).resolve('azurite/package.json'),
)('lokijs');

const indexes = new Set<Index>();
const { autosaveEnable } = index;
index.autosaveEnable = function (...options) {
  indexes.add(this);
  this.persistenceAdapter.fs = writtenThrough;
  autosaveEnable.apply(this, options);
};

const save = (one: Index) =>
  new Promise<void>((resolve, reject) => one.saveDatabase((error) => (error ? reject(error) : resolve())));

// A whole file, and what the service itself appends, counts as stored only once it would be found again. What pages append
// is checked by them. They have signed addresses, the service signs each request.
const { end } = ServerResponse.prototype;
ServerResponse.prototype.end = function (this: ServerResponse, ...content: Parameters<typeof end>) {
  const { method, headers, url } = this.req;
  const isWholeFile = headers['x-ms-blob-type'] === 'BlockBlob' || url?.includes('comp=blocklist');
  const isOfService = url?.includes('comp=appendblock') && headers.authorization !== undefined;
  if (method !== 'PUT' || !(isWholeFile || isOfService)) return end.apply(this, content);
  Promise.all([...indexes].map(save)).then(
    () => end.apply(this, content),
    // Without an answer, the sender tries again.
    () => this.destroy(),
  );
  return this;
} as typeof end;
