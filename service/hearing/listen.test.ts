import { BufferTarget } from 'mediabunny';
import { expect, it } from 'vitest';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { BROUGHT_TALK, readTalk, readTalkTranscript } from '../recordings/sample-talk.ts';
import { type Heard, NOTHING_HEARD } from '../writing/hear-recording.ts';
import { hearPiece } from './ears.ts';
import { listen } from './listen.ts';

// These tests hear with the real model.

const wordsOf = (lines: { text: string }[]) =>
  lines.flatMap(({ text }) => text.toLowerCase().match(/[\p{L}\p{N}']+/gu) ?? []);

/** Share of the words that stand in the other text too, in the same order. */
function shareOfWords(words: string[], others: string[]): number {
  let longest = Array<number>(others.length + 1).fill(0);
  for (const word of words) {
    const next = [0];
    for (const [index, other] of others.entries()) {
      next.push(word === other ? longest[index]! + 1 : Math.max(longest[index + 1]!, next[index]!));
    }
    longest = next;
  }
  return longest.at(-1)! / words.length;
}

it('hears a talk, each line where it was said, and goes on after a break without a word too many or too few', async () => {
  const { stored, files } = filesInMemory();
  stored.set('talk', readTalk(BROUGHT_TALK));
  // Long enough for two pieces.
  const said = readTalkTranscript(BROUGHT_TALK).filter(({ end }) => end < 81_000);
  const cut = async (from: number, to: number) => {
    const target = new BufferTarget();
    const piece = await cutRecording(files, 'talk', { from, to }, () => target, DECODED);
    return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
  };
  const recording = { duration: said.at(-1)!.end / 1000, cut };
  const kept: Heard[] = [];
  const keep = (heard: Heard) => kept.push(heard);
  await expect(
    listen(recording, NOTHING_HEARD, (heard) => {
      keep(heard);
      throw new Error('The service is ended.');
    }),
  ).rejects.toThrow();
  const { lines } = await listen(recording, kept[0]!, keep);

  expect(kept).toHaveLength(2);
  const [truth, heard] = [wordsOf(said), wordsOf(lines)];
  expect(shareOfWords(truth, heard)).toBeGreaterThan(0.85);
  expect(shareOfWords(heard, truth)).toBeGreaterThan(0.85);
  for (const { start, end } of lines) {
    expect(end).toBeGreaterThan(start);
    expect(Math.min(...said.map((line) => Math.abs(line.start - start)))).toBeLessThan(1000);
  }
});

/** Sound of 20 seconds as a file, from its samples between -1 and 1. */
function makeSound(sampleAt: (second: number) => number): Uint8Array {
  const rate = 8000;
  const file = Buffer.alloc(44 + 20 * rate * 2);
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  for (const [index, value] of [16, 0x10001, rate, rate * 2, 0x100002].entries()) {
    file.writeUInt32LE(value, 16 + index * 4);
  }
  file.write('data', 36);
  file.writeUInt32LE(file.length - 44, 40);
  for (let index = 0; index < 20 * rate; index++) {
    file.writeInt16LE(Math.round(sampleAt(index / rate) * 16_000), 44 + index * 2);
  }
  return file;
}

const tone = (hertz: number, second: number) => Math.sin(2 * Math.PI * hertz * second);

it.each([
  ['a muted microphone', () => 0],
  ['noise', () => Math.random() * 2 - 1],
  ['a ringing tone', (second: number) => (second % 5 < 1 ? tone(425, second) : 0)],
  [
    'music',
    (second: number) => {
      const root = 220 * 2 ** ([0, 5, 7, 3][Math.floor(second) % 4]! / 12);
      return (
        [1, 1.25, 1.5].reduce((sum, step) => sum + tone(root * step, second), 0) *
        0.3 *
        Math.exp(-(second % 1))
      );
    },
  ],
])('hears no words in %s', async (_, sampleAt) => {
  expect((await hearPiece({ file: makeSound(sampleAt), isLast: true })).lines).toEqual([]);
});

it('refuses what is no sound, and hears the next piece', async () => {
  await expect(hearPiece({ file: Buffer.from('no sound'), isLast: true })).rejects.toThrow('model_refused');
  expect((await hearPiece({ file: makeSound(() => 0), isLast: true })).lines).toEqual([]);
});

it('hears first what somebody waits for, and nothing for which nobody waits any more', async () => {
  const file = makeSound(() => 0);
  const order: string[] = [];
  const hear = (name: string, how: Parameters<typeof hearPiece>[1]) =>
    hearPiece({ file, isLast: true }, how).then(
      () => order.push(name),
      (reason) => order.push(reason),
    );
  const givenUp = new AbortController();
  // Two may be heard at the same time.
  const all = [
    hear('first', {}),
    hear('first', {}),
    ...['live 1', 'live 2', 'live 3'].map((name) => hear(name, { isPatient: true })),
    hear('given up', { signal: givenUp.signal }),
    hear('ended', {}),
  ];
  givenUp.abort('nobody waits');
  await Promise.all(all);
  expect(order[0]).toBe('nobody waits');
  expect(order.indexOf('ended')).toBeLessThan(order.indexOf('live 2'));
  expect(order).toHaveLength(all.length);
});
