/*
 * Runs `freeRoom` on a disk held in memory, where a map from id to text stands for the written
 * files. Whether something was moved shows in the id that each stored file points to afterwards,
 * next to the text read from there.
 */
import { Readable } from 'node:stream';
import { expect, test } from 'vitest';
import { freeRoom } from './free-room.ts';

interface Part {
  id: string;
  offset: number;
  count: number;
}

/** Disk on which an earlier version has written several stored files into one. Some are removed while room is freed. */
function makeDisk(text: string, wanted: string[], removed: string[] = []) {
  const written = new Map([['old', text]]);
  // `find` and `get` must hand out these same objects, since `move` compares them by identity
  // before it changes `persistency`.
  const files = wanted.map((word, $loki) => ({
    $loki,
    persistency: { id: 'old', offset: text.indexOf(word), count: word.length },
  }));
  const read = ({ id, offset, count }: Part) => written.get(id)!.slice(offset, offset + count);
  const isLeft = (place: number) => !removed.includes(wanted[place]!);
  const disk: Parameters<typeof freeRoom>[0] = {
    files: {
      find: () => [...files],
      get: (place) => (isLeft(place) ? files[place]! : null),
      update: () => {},
    },
    written: { find: () => [...written].map(([id, { length: size }]) => ({ id, size })) },
    store: {
      isActiveExtent: () => false,
      readExtent: async (part) => Readable.from([Buffer.from(read(part))]),
      appendExtent: async (bytes) => {
        const id = `new ${written.size}`;
        // Each piece replaces the one before, which is enough because `readExtent` gives a single
        // piece.
        for await (const piece of bytes) written.set(id, String(piece));
        return { id, offset: 0, count: written.get(id)!.length };
      },
    },
  };
  return { disk, tell: () => files.map(({ persistency }) => [read(persistency), persistency.id]) };
}

test('moves what is needed out of a file on the disk of which much is not', async () => {
  // Needed are 7 + 9 + 4 = 20 of 32 bytes, below the limit of 24, so parts are moved. "talk" is
  // still listed by `find` but gone for `get`, so its entry keeps the old place.
  const { disk, tell } = makeDisk(
    'removed talk, picture, kept talk',
    ['picture', 'kept talk', 'talk'],
    ['talk'],
  );
  await freeRoom(disk);
  expect(tell()).toEqual([
    ['picture', 'new 1'],
    ['kept talk', 'new 2'],
    ['talk', 'old'],
  ]);
  // Here 16 of 18 bytes are needed, above the limit of 13.5, so nothing moves.
  const full = makeDisk('picture, kept talk', ['picture', 'kept talk']);
  await freeRoom(full.disk);
  expect(full.tell()).toEqual([
    ['picture', 'old'],
    ['kept talk', 'old'],
  ]);
});
