import { expect, it, vi } from 'vitest';
import { keepRun, nextPieces } from './kept-audio.ts';

/** Sound in a database that has no room, and of which too much lies there to be read at once. */
const { clear } = vi.hoisted(() => ({ clear: vi.fn(async () => {}) }));

vi.mock('./piece-stores.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  openDatabase: async () => ({}),
  DatabaseStore: class {
    add = async () => Promise.reject(new Error('QuotaExceededError'));
    list = async () => Promise.reject(new Error('Too large'));
    readProgress = async () => ({ sending: 5 });
    clear = clear;
  },
}));
vi.spyOn(console, 'warn').mockReturnValue();

it('deletes no sound from a full database that it could not read', async () => {
  await keepRun('team', 'meeting')(new Blob(['sound']));
  const { pieces, progress } = await nextPieces('meeting');
  expect(pieces).toHaveLength(1);
  expect(progress?.sending).toBeUndefined();
  expect(clear).not.toHaveBeenCalled();
});
