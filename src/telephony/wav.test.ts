import { expect, it } from 'vitest';
import { encodeWav } from './wav.ts';

it('writes samples as 16-bit sound behind the header', () => {
  const file = Buffer.from(encodeWav(new Float32Array([1, -1, 2, 0.5, Number.NaN]), 16_000));
  expect(file.toString('latin1', 0, 4) + file.toString('latin1', 8, 16)).toBe('RIFFWAVEfmt ');
  expect([4, 24, 28, 40].map((offset) => file.readUInt32LE(offset))).toEqual([46, 16_000, 32_000, 10]);
  expect([0, 1, 2, 3, 4].map((sample) => file.readInt16LE(44 + sample * 2))).toEqual([
    32_767, -32_767, 32_767, 16_383, 0,
  ]);
});
