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

/** Folder of all that is stored, beside the emulator's indexes. */
const folderBeside = (index: string) => path.join(path.dirname(index), '__blobstorage__');

/** Files of the index, which are written to the disk itself: the system alone would do so some time later. */
const writtenThrough = {
  ...fs,
  writeFile: (file: string, text: string, done: Done) => fs.writeFile(file, text, { flush: true }, done),
  rename: (from: string, to: string, done: Done) =>
    // An index names only files that would be found.
    keepNames(folderBeside(to), () =>
      fs.rename(from, to, (error) => (error ? done(error) : keepNames(path.dirname(to), done))),
    ),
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

interface Database {
  getCollection: <Entry>(name: string) => Entry;
}

/** Name of the files on the disk in their index. */
const DISK_FILES = '$EXTENTS_COLLECTION$';

/** File on the disk that was written to. */
interface Written {
  id: string;
  locationId: string;
  path: string;
  size: number;
  lastModifiedInMS: number;
  LastModifyInMS?: number;
}

/** Index of the files on the disk. Another one tells which parts of them make a stored file. */
interface DiskIndex {
  lokiDBPath: string;
  db: Database;
  init: () => Promise<void>;
  updateExtent: (one: Written) => Promise<void>;
}

const { prototype: diskIndex }: { prototype: DiskIndex } = emulator(
  './dist/src/common/persistence/LokiExtentMetadataStore.js',
).default;
const { init, updateExtent } = diskIndex;
// The emulator spares files that were written lately, since it may not have noted yet who needs them. It looks for their times
// under another name than it gives them at first.
diskIndex.updateExtent = function (one) {
  return updateExtent.call(this, { ...one, LastModifyInMS: one.lastModifiedInMS });
};
// The indexes are saved one after the other. After a crash between them, a stored file may have parts on the disk that this one
// doesn't know, and couldn't be read.
diskIndex.init = async function () {
  await init.call(this);
  const folder = folderBeside(this.lokiDBPath);
  const known = new Set(
    this.db
      .getCollection<Disk['written']>(DISK_FILES)
      .find()
      .map(({ id }) => id),
  );
  for (const id of fs.existsSync(folder) ? fs.readdirSync(folder) : []) {
    if (known.has(id)) continue;
    const { size, mtimeMs } = fs.statSync(path.join(folder, id));
    await this.updateExtent({ id, locationId: 'Default', path: id, size, lastModifiedInMS: mtimeMs });
  }
};

/** Place for writes that come one after the other, each into a file of its own on the disk. */
interface Place {
  id: string;
  locationId: string;
  /** Bytes in its file. With any, the next write gets a new one. */
  offset: number;
  appendStatus: number;
  fd?: number;
}

interface DiskStore {
  deleteExtents: (ids: Iterable<string>) => Promise<number>;
  createAppendExtent: (location: string) => Place;
  getNewExtent: (place: Place) => void;
  generateExtentPath: (location: string, id: string) => string;
}

const { prototype: disk }: { prototype: DiskStore } = emulator(
  './dist/src/common/persistence/FSExtentStore.js',
).default;
const { createAppendExtent, getNewExtent } = disk;
disk.createAppendExtent = function (location) {
  return { ...createAppendExtent.call(this, location), offset: 1 };
};
// By itself, the emulator takes a place for busy ever after once its file can't be made, as on a full disk. When all are, writes
// that come together end up in one file, and destroy each other.
disk.getNewExtent = function (place) {
  getNewExtent.call(this, place);
  try {
    place.fd = fs.openSync(this.generateExtentPath(place.locationId, place.id), 'a');
  } catch (error) {
    Object.assign(place, { offset: 1, appendStatus: 0 });
    throw error;
  }
};
const { deleteExtents } = disk;
// After a crash, the index that was saved last mustn't name files that are gone. While none can be saved, as on a full disk, all
// stay. A failure here would end the emulator.
disk.deleteExtents = async function (ids) {
  const isSaved = await Promise.all([...indexes].map(save)).then(
    () => true,
    () => false,
  );
  return isSaved ? deleteExtents.call(this, ids) : 0;
};

/** What removes files from the disk, every ten minutes. */
interface Cleaner {
  referredExtentsProvider: { db: Database };
  allExtentsProvider: DiskIndex;
  extentStore: Disk['store'];
  markSweep: () => Promise<void>;
}

/** Time after which room is freed that needs work, so that the start has the computer for itself. */
const QUIET_SECONDS = 300;

/** Free bytes that it leaves to recordings, since it needs some room at first. */
const LEAST_FREE = 512 * 1024 * 1024;

const { prototype: cleaner }: { prototype: Cleaner } = emulator(
  './dist/src/blob/gc/BlobGCManager.js',
).default;
const { markSweep } = cleaner;
cleaner.markSweep = async function () {
  await markSweep.call(this);
  if (process.uptime() < QUIET_SECONDS) return;
  try {
    const { bavail, bsize } = fs.statfsSync(folderBeside(this.allExtentsProvider.lokiDBPath));
    if (bavail * bsize < LEAST_FREE) return;
    await freeRoom({
      files: this.referredExtentsProvider.db.getCollection('$BLOBS_COLLECTION$'),
      written: this.allExtentsProvider.db.getCollection(DISK_FILES),
      store: this.extentStore,
    });
  } catch (error) {
    console.error(error);
  }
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
