import fs from 'node:fs';
import { ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import path from 'node:path';
import { type Disk, freeRoom } from './free-room.ts';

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

const emulator = createRequire(createRequire(import.meta.url).resolve('azurite/package.json'));

const { prototype: index }: { prototype: Index } = emulator('lokijs');

const indexes = new Set<Index>();
const { autosaveEnable } = index;
index.autosaveEnable = function (...options) {
  indexes.add(this);
  this.persistenceAdapter.fs = writtenThrough;
  autosaveEnable.apply(this, options);
};

const save = (one: Index) =>
  new Promise<void>((resolve, reject) => one.saveDatabase((error) => (error ? reject(error) : resolve())));

// Each write gets a file of its own on the disk, so that its room is free once nothing needs it. By itself, the emulator fills
// files of 64 MB with whatever comes, and keeps each while a part of it is needed.
emulator('./dist/src/common/utils/constants.js').DEFAULT_MAX_EXTENT_SIZE = 1;

/** File on the disk that was written to. */
interface Written {
  lastModifiedInMS: number;
  LastModifyInMS?: number;
}

const { prototype: written }: { prototype: { updateExtent: (one: Written) => Promise<void> } } = emulator(
  './dist/src/common/persistence/LokiExtentMetadataStore.js',
).default;
const { updateExtent } = written;
// The emulator spares files that were written lately, since it may not have noted yet who needs them. It looks for their times
// under another name than it gives them at first.
written.updateExtent = function (one) {
  return updateExtent.call(this, { ...one, LastModifyInMS: one.lastModifiedInMS });
};

const { prototype: disk }: { prototype: { deleteExtents: (ids: Iterable<string>) => Promise<number> } } =
  emulator('./dist/src/common/persistence/FSExtentStore.js').default;
const { deleteExtents } = disk;
// After a crash, the index that was saved last mustn't name files that are gone.
disk.deleteExtents = async function (ids) {
  await Promise.all([...indexes].map(save));
  return deleteExtents.call(this, ids);
};

/** What removes files from the disk, every ten minutes. */
interface Cleaner {
  referredExtentsProvider: { db: Database };
  allExtentsProvider: { db: Database };
  extentStore: Disk['store'];
  markSweep: () => Promise<void>;
}

interface Database {
  getCollection: <Entry>(name: string) => Entry;
}

/** Time after which room is freed that needs work, so that the start has the computer for itself. */
const QUIET_SECONDS = 300;

const { prototype: cleaner }: { prototype: Cleaner } = emulator(
  './dist/src/blob/gc/BlobGCManager.js',
).default;
const { markSweep } = cleaner;
cleaner.markSweep = async function () {
  const disk: Disk = {
    files: this.referredExtentsProvider.db.getCollection('$BLOBS_COLLECTION$'),
    written: this.allExtentsProvider.db.getCollection('$EXTENTS_COLLECTION$'),
    store: this.extentStore,
  };
  await markSweep.call(this);
  if (process.uptime() > QUIET_SECONDS) await freeRoom(disk).catch(console.error);
};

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
