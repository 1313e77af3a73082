import { createHash } from 'node:crypto';

/** Where bytes of a stored file lie: in which file on the disk, and where there. */
interface Chunk {
  id: string;
  offset: number;
  count: number;
}

/** Stored file, or part of one, as the emulator's index knows it. */
interface Part {
  persistency: Chunk;
}

interface StoredFile extends Partial<Part> {
  $loki: number;
  committedBlocksInOrder?: Part[];
}

interface Collection<Entry> {
  find(): Entry[];
  get(place: number): Entry | null;
  update(entry: Entry): void;
}

/** The emulator's disk and indexes, as far as room is freed with them. */
export interface Disk {
  files: Collection<StoredFile>;
  /** Files on the disk. Those of earlier versions hold parts of many stored files. */
  written: Pick<Collection<{ id: string; size: number }>, 'find'>;
  store: {
    isActiveExtent(id: string): boolean;
    readExtent(chunk: Chunk): Promise<AsyncIterable<Buffer>>;
    appendExtent(bytes: AsyncIterable<Buffer>): Promise<Chunk>;
  };
}

/** Share of a file on the disk that must be needed, so that it stays. */
const LEAST_NEEDED = 0.75;

/** Bytes that are moved at once. */
const MOST_BYTES = 256 * 1024 * 1024;

const partsOf = (file: StoredFile): Part[] => [
  ...(file.persistency ? [file as Part] : []),
  ...(file.committedBlocksInOrder ?? []),
];

async function digest(bytes: AsyncIterable<Buffer>): Promise<string> {
  const hash = createHash('sha256');
  for await (const piece of bytes) hash.update(piece);
  return hash.digest('base64');
}

/** Writes parts of stored files anew, and has the index tell their new places. */
async function move({ files, store }: Disk, parts: { file: StoredFile; part: Part }[]): Promise<void> {
  for (const { file, part } of parts) {
    const { persistency: before } = part;
    const copy = await store.appendExtent(await store.readExtent(before));
    const digests = [
      await digest(await store.readExtent(before)),
      await digest(await store.readExtent(copy)),
    ];
    if (digests[0] !== digests[1]) throw new Error('A copy differs.');
    // The file may have been removed or replaced meanwhile. Who is reading it goes on at the former place.
    if (files.get(file.$loki) !== file) continue;
    part.persistency = copy;
    files.update(file);
  }
}

/**
 * Moves what is needed out of files on the disk of which much isn't needed any more. The emulator removes them the next time,
 * since nothing in them is. What is stored stays as it is.
 */
export async function freeRoom(disk: Disk): Promise<void> {
  const needed = new Map<string, { file: StoredFile; part: Part }[]>();
  for (const file of disk.files.find()) {
    for (const part of partsOf(file)) {
      const { id } = part.persistency;
      const known = needed.get(id);
      if (known) known.push({ file, part });
      else needed.set(id, [{ file, part }]);
    }
  }
  let moved = 0;
  for (const { id, size } of disk.written.find()) {
    const parts = needed.get(id) ?? [];
    const bytes = parts.reduce((sum, { part }) => sum + part.persistency.count, 0);
    if (bytes > size * LEAST_NEEDED || disk.store.isActiveExtent(id)) continue;
    if (moved > 0 && moved + bytes > MOST_BYTES) return;
    await move(disk, parts).catch((error) => console.error(`What ${id} holds can't be moved:`, error));
    moved += bytes;
  }
}
