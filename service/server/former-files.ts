import { createReadStream, existsSync, statSync } from 'node:fs';
import { readdir, readFile, rm, stat, utimes } from 'node:fs/promises';
import path from 'node:path';
import type { Files } from './files.ts';

/** Stretch of a file on the disk, in which earlier versions kept a part of a stored file. */
interface Part {
  persistency: { id: string; offset: number; count: number };
}

interface FormerFile extends Partial<Part> {
  name: string;
  snapshot: string;
  isCommitted: boolean;
  properties: { lastModified: string };
  committedBlocksInOrder?: Part[];
}

const partsOf = (file: FormerFile) =>
  (file.committedBlocksInOrder ?? [file as Part]).flatMap(({ persistency }) =>
    persistency?.count ? [persistency] : [],
  );

/** What is left of a part on the disk, which may have lost its end. */
function findLeft(disk: string, { id, offset, count }: Part['persistency']): Part['persistency'][] {
  const size = statSync(path.join(disk, id), { throwIfNoEntry: false })?.size ?? 0;
  return size > offset ? [{ id, offset, count: Math.min(count, size - offset) }] : [];
}

const lengthOf = (parts: Part['persistency'][]) => parts.reduce((sum, { count }) => sum + count, 0);

async function readIndex(index: string): Promise<FormerFile[]> {
  const { collections } = JSON.parse(await readFile(index, 'utf8'));
  const { data } = collections.find(({ name }: { name: string }) => name === '$BLOBS_COLLECTION$');
  return (data as FormerFile[]).filter(
    ({ name, snapshot, isCommitted }) => !snapshot && isCommitted && !name.endsWith('-difference'),
  );
}

/**
 * Takes over what earlier versions have stored with a storage emulator, which kept parts of files and an index, and the sound
 * of calls beside them. Room is freed on the way. Killed or without room, the next start goes on.
 */
export async function takeFormerFiles(files: Files, dataFolder: string): Promise<void> {
  const calls = path.join(dataFolder, 'calls');
  for (const name of existsSync(calls) ? await readdir(calls) : []) {
    await files.take(`calls/${name}`, path.join(calls, name));
  }
  await rm(calls, { recursive: true, force: true });

  const folder = path.join(dataFolder, 'files');
  const index = path.join(folder, '__azurite_db_blob__.json');
  if (!existsSync(index)) return;
  console.log('Recordings are being moved to plain files, once.');
  const disk = path.join(folder, '__blobstorage__');
  const former = await readIndex(index);
  /** Stored files that need a file on the disk, by its id. */
  const needs = new Map<string, number>();
  for (const { id } of former.flatMap(partsOf)) needs.set(id, (needs.get(id) ?? 0) + 1);

  for (const file of former) {
    const { name, properties } = file;
    const all = partsOf(file);
    if (!(await files.exists(name))) {
      const parts = all.flatMap((part) => findLeft(disk, part));
      const length = lengthOf(parts);
      if (length < lengthOf(all)) console.error(`${name} was damaged before: a part of it is missing.`);
      const [first] = parts;
      const whole = first && all.length === 1 && needs.get(first.id) === 1 && path.join(disk, first.id);
      if (whole && (await stat(whole)).size === length) await files.take(name, whole);
      else if (!(await files.receive(name, readParts(disk, parts), { length, isNew: true })))
        throw new Error(`${name} could not be moved. What there is of it stays in ${disk}.`);
      const changedAt = new Date(properties.lastModified);
      await utimes(path.join(folder, name), changedAt, changedAt);
    }
    for (const { id } of all) {
      needs.set(id, needs.get(id)! - 1);
      if (needs.get(id) === 0) await rm(path.join(disk, id), { force: true });
    }
  }
  await rm(disk, { recursive: true, force: true });
  await rm(path.join(folder, '__azurite_db_blob_extent__.json'), { force: true });
  // By this, the next start knows that something is left.
  await rm(index);
}

async function* readParts(disk: string, parts: Part['persistency'][]): AsyncGenerator<Uint8Array> {
  for (const { id, offset, count } of parts) {
    yield* createReadStream(path.join(disk, id), { start: offset, end: offset + count - 1 });
  }
}
