/*
 * Builds a small data folder in the emulator's layout and runs the takeover on it again and again,
 * each round failing at a later move, until one gets through. The rounds share the folder, so each
 * goes on from what the one before has left. Then the contents, a time of change and the absence
 * of the old layout are checked.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { Files } from './files.ts';
import { takeFormerFiles } from './former-files.ts';
import { Store } from './store.ts';

const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-former-'));
afterAll(() => rmSync(dataFolder, { recursive: true, force: true }));

const store = new Store(':memory:');

/**
 * `id` names a file in `__blobstorage__`, and the numbers count bytes: ('own', 7, 4) is "Anna" out
 * of "Hello, Anna".
 */
const part = (id: string, offset: number, count: number) => ({ persistency: { id, offset, count } });

/** Entry of the emulator's index. */
function entry(name: string, where: object, more: object = {}) {
  const properties = { lastModified: '2026-12-31T10:00:00.000Z' };
  // An empty `snapshot` and a true `isCommitted` let an entry pass the filter of `readIndex`.
  // `more` is spread last, so that it can override them.
  return { name, snapshot: '', isCommitted: true, properties, ...where, ...more };
}

it('takes over what earlier versions stored, wherever the service is killed meanwhile', async () => {
  const folder = path.join(dataFolder, 'files');
  mkdirSync(path.join(folder, '__blobstorage__'), { recursive: true });
  mkdirSync(path.join(dataFolder, 'calls'));
  writeFileSync(path.join(dataFolder, 'calls', 'CA1'), 'Hello from a call');
  writeFileSync(path.join(folder, '__blobstorage__', 'shared'), 'Good morningGood night');
  writeFileSync(path.join(folder, '__blobstorage__', 'own'), 'Hello, Anna');
  const data = [
    entry('recordings/M1/local', { committedBlocksInOrder: [part('shared', 0, 5), part('own', 7, 4)] }),
    entry('recordings/M1/finished-9-0', part('shared', 12, 10)),
    entry('accounts/A/picture', part('own', 0, 11)),
    entry('attachments/M1/empty', part('*', 0, 0)),
    entry('recordings/M2/local', {
      committedBlocksInOrder: [part('lost', 0, 4), part('shared', 12, 4), part('own', 7, 40)],
    }),
    entry('attachments/M1/unfinished', part('shared', 0, 4), { isCommitted: false }),
  ];
  const index = { collections: [{ name: '$BLOBS_COLLECTION$', data }] };
  writeFileSync(path.join(folder, '__azurite_db_blob__.json'), JSON.stringify(index));
  vi.spyOn(console, 'log').mockReturnValue();
  const complain = vi.spyOn(console, 'error').mockReturnValue();

  for (let steps = 0, isDone = false; !isDone; steps++) {
    const files = new Files({ dataFolder, port: 1 }, store);
    const { take } = files;
    let left = steps;
    // Each file gets its place by this.
    files.take = async (...given) => {
      // `receive` also ends in `this.take`, so files put together from parts are stopped here too.
      // Round 0 fails at the call, round 1 moves it and fails at the next file, round 2 stores
      // two, and round 3 the last three.
      if (left-- === 0) throw new Error('Killed');
      await take.apply(files, given);
    };
    isDone = await takeFormerFiles(files, dataFolder).then(
      () => true,
      () => false,
    );
    // Any other error counts as "not done" as well, so a lasting one would repeat the loop forever
    // without this bound.
    expect(steps).toBeLessThan(9);
  }
  const files = new Files({ dataFolder, port: 1 }, store);
  const read = async (name: string) => String(await files.read(name));
  expect(await read('calls/CA1')).toBe('Hello from a call');
  expect(await read('recordings/M1/local')).toBe('Good Anna');
  expect(await read('recordings/M1/finished-9-0')).toBe('Good night');
  expect(await read('accounts/A/picture')).toBe('Hello, Anna');
  expect(await read('attachments/M1/empty')).toBe('');
  // The rest of what was damaged before.
  expect(await read('recordings/M2/local')).toBe('GoodAnna');
  expect(await files.changedAt('accounts/A/picture')).toBe(Date.parse('2026-12-31T10:00:00.000Z'));
  expect(readdirSync(path.join(folder, 'attachments', 'M1'))).toEqual(['empty']);
  // The parts announce 4 + 4 + 40 = 48 bytes, but there is no file `lost`, and `own` ends 4 bytes
  // after offset 7, which leaves 8.
  expect(complain).toHaveBeenCalledWith(expect.stringContaining('recordings/M2/local'));
  const left = ['files/__blobstorage__', 'files/__azurite_db_blob__.json', 'calls'];
  expect(left.filter((name) => existsSync(path.join(dataFolder, name)))).toEqual([]);
});
