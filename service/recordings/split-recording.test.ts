import { expect, it, vi } from 'vitest';
import { piecesOf } from './recorded.ts';
import { FIRST_SOUND, splitRecording } from './split-recording.ts';

/** Beginning of a recorder's WebM file, as far as it's known by that. */
const beginningOf = (recorder: number) =>
  Buffer.from(`\x1aE\xdf\xa3\x9fB\x86\x81\x01B\xf7\x81\x01 recorder ${recorder} `, 'latin1');
const sound = (text: string) => Buffer.from(FIRST_SOUND + text, 'latin1');

it('gives each recorder the sound that it has sent, wherever that stands', () => {
  const sent = [
    [beginningOf(1), sound('one, ')],
    [beginningOf(2), sound('a, ')],
    [beginningOf(1), Buffer.from('two, ')],
    [beginningOf(2), sound('b')],
    [beginningOf(1), Buffer.from('three')],
  ];
  const files = splitRecording(piecesOf(Buffer.concat(sent.flat())));
  const texts = [`${sound('one, two, three')}`, `${sound('a, ')}${sound('b')}`];
  for (const [index, file] of files.entries()) {
    const whole = Buffer.concat([beginningOf(index + 1), Buffer.from(texts[index]!)]).toString();
    expect(file.read(0, file.size).toString()).toBe(whole);
    // Players read in small steps.
    const steps = Array.from({ length: file.size }, (_, at) => file.read(at, at + 1));
    expect(Buffer.concat(steps).toString()).toBe(whole);
  }
  expect(files).toHaveLength(2);
});

it('reads no more of each recorder where there are thousands', () => {
  const sent = Array.from({ length: 3000 }, (_, recorder) => [beginningOf(recorder), sound('')]);
  const recording = piecesOf(Buffer.concat(sent.flat()));
  const read = vi.fn(recording.read);
  expect(splitRecording({ ...recording, read })).toHaveLength(sent.length);
  expect(read.mock.calls.length).toBeLessThan(5 * sent.length);
});
