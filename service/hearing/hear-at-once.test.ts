/*
 * Runs hearNew over 288 seconds with a mocked hearPiece, whose delays let pieces overlap and
 * finish out of order. Each piece goes by the second at which it begins: cut writes that into the
 * bytes, and the mock reads it back as a name. The mock tells its end and its voices before the
 * long wait.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { ModelFailure } from '../models/model-server.ts';
import { NOTHING_HEARD } from '../transcripts/hear-recording.ts';
import { PART_REFUSED } from '../transcripts/notices.ts';
import { hearPiece } from './ears.ts';
import { hearNew } from './listen.ts';

vi.mock(import('./ears.ts'), async (importOriginal) => ({
  ...(await importOriginal()),
  hearPiece: vi.fn(),
  prepareEars: vi.fn(),
}));

/** Seconds of a piece before the pause at which it ends. */
const UNTIL_PAUSE = 57;

it('hears pieces at the same time, each from the pause before it and with all earlier voices, and joins them in their order', async () => {
  const known: Record<string, string[]> = {};
  let [atOnce, most] = [0, 0];
  vi.mocked(hearPiece).mockImplementation(async ({ file, isLast }, { foundEnd, shareVoices } = {}) => {
    const name = String(Buffer.from(file));
    atOnce += 1;
    most = Math.max(most, atOnce);
    const until = isLast ? 60 : UNTIL_PAUSE;
    await wait(1);
    foundEnd?.(until);
    known[name] = (await shareVoices?.({ near: [`voice at ${name}`], guests: [] }))?.near ?? [];
    // Later ones are ready first.
    await wait(200 - Number(name) / 2);
    atOnce -= 1;
    // Fails only after its end and voices were told, so 171 is still kept as an end, and the piece
    // at 228 still knows this voice.
    if (name === '114') throw new ModelFailure(422, 'model_refused');
    return {
      lines: [{ start: 0, end: 1, text: name }],
      turns: [{ start: 0, end: 1, voices: `voice at ${name}` }],
      isUnclear: false,
      until,
    };
  });
  const cut = async (from: number, to: number) => ({
    bytes: Buffer.from(String(from)),
    timeOf: Number,
    hasSides: false,
    to,
  });
  const kept: number[] = [];
  const { lines } = await hearNew({ duration: 288, cut }, NOTHING_HEARD, ({ until }) => kept.push(until));

  expect(most).toBe(5);
  // Ends count from the beginning of the talk: each piece starts where the one before ended, and
  // the last takes its full 60 seconds, from 228 to 288.
  expect(kept).toEqual([57, 114, 171, 228, 288]);
  expect(lines.map(({ start, text }) => [start / 1000, text])).toEqual([
    [0, '0'],
    [57, '57'],
    [114, PART_REFUSED],
    [171, '171'],
    [228, '228'],
  ]);
  expect(known['0']).toEqual([]);
  expect(known['228']).toEqual(['0', '57', '114', '171'].map((name) => `voice at ${name}`));
});
