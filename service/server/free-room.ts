import { createHash } from 'node:crypto';

/** Where bytes of a stored file lie: in which file on the disk, and where there. */
interface Chunk {
  id: string;
  offset: number;
  count: number;
}

/** Stored file as the emulator's index knows it. */
interface StoredFile {
  $loki: number;
  persistency?: Chunk;
  committedBlocksInOrder?: { persistency: Chunk }[];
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

const chunksOf = ({ persistency, committedBlocksInOrder: blocks }: StoredFile): Chunk[] => [
  ...(persistency ? [persistency] : []),
  ...(blocks ?? []).map((block) => block.persistency),
];

async function digest(bytes: AsyncIterable<Buffer>): Promise<string> {
  const hash = createHash('sha256');
  for await (const piece of bytes) hash.update(piece);
  return hash.digest('base64');
}

/**
 * Moves what is needed out of files on the disk of which much isn't needed any more. The emulator removes them once nothing in
 * them is. Stored files stay as they are: only the index tells another place.
 */
export async function freeRoom({ files, written, store }: Disk): Promise<void> {
  const needed = new Map<string, { file: StoredFile; chunk: Chunk }[]>();
  for (const file of files.find()) {
    for (const chunk of chunksOf(file)) {
      const known = needed.get(chunk.id);
      if (known) known.push({ file, chunk });
      else needed.set(chunk.id, [{ file, chunk }]);
    }
  }
  let moved = 0;
  for (const { id, size } of written.find()) {
    const parts = needed.get(id) ?? [];
    const bytes = parts.reduce((sum, { chunk }) => sum + chunk.count, 0);
    if (bytes > size * LEAST_NEEDED || store.isActiveExtent(id)) continue;
    if (moved > 0 && moved + bytes > MOST_BYTES) return;
    for (const { file, chunk } of parts) {
      const copy = await store.appendExtent(await store.readExtent(chunk));
      const isSame =
        (await digest(await store.readExtent(copy))) === (await digest(await store.readExtent(chunk)));
      if (!isSame) throw new Error('A stored file can’t be moved.');
      // It may have been removed or replaced meanwhile.
      if (files.get(file.$loki) !== file) continue;
      Object.assign(chunk, copy);
      files.update(file);
    }
    moved += bytes;
  }
}
