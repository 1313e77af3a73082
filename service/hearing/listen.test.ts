/*
 * Hears a sample talk and made-up sounds from end to end, and checks words, times, speakers and
 * the order in which pieces get their turn. `cut` takes stretches out of the talk kept in memory,
 * and `makeSound` writes functions of time to a file, so that echo, noise or a second channel can
 * be mixed in. Texts are compared with the talk's transcript by their share of common words, as a
 * few misheard ones are allowed. The tests of order rely on one piece being heard at a time, which
 * the mocked processor count brings about.
 */
import { readFileSync } from 'node:fs';
import { BufferTarget } from 'mediabunny';
import { expect, it, vi } from 'vitest';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { BROUGHT_TALK, readTalk, readTalkTranscript } from '../recordings/sample-talk.ts';
import { workFor } from '../server/beside.ts';
import { type Heard, NOTHING_HEARD } from '../transcripts/hear-recording.ts';
import { UNHEARD } from '../transcripts/notices.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { hearPiece } from './ears.ts';
import { compareVoices, hearVoice } from './known-voices.ts';
import { hearNew, listen } from './listen.ts';
import { recogniseSpeech } from './recognise-speech.ts';

// One process alone hears one piece after the other, so that their order can be told.
vi.mock(import('node:os'), async (importOriginal) => ({
  ...(await importOriginal()),
  availableParallelism: () => 1,
}));

// These tests hear with the real model.

const wordsOf = (lines: { text: string }[]) =>
  lines.flatMap(({ text }) => text.toLowerCase().match(/[\p{L}\p{N}']+/gu) ?? []);

/** Share of the words that stand in the other text too, in the same order. */
function shareOfWords(words: string[], others: string[]): number {
  // Entry i holds the longest common run, gaps allowed, between the words so far and the first i
  // others. For a b c against a c, the rows end in 1, 1 and 2, which gives 2/3.
  let longest = Array<number>(others.length + 1).fill(0);
  for (const word of words) {
    const next = [0];
    for (const [index, other] of others.entries()) {
      next.push(word === other ? longest[index]! + 1 : Math.max(longest[index + 1]!, next[index]!));
    }
    longest = next;
  }
  // Dividing by the first list makes the direction matter: truth first shows what was missed,
  // heard first what was added. An empty first list gives NaN, which fails every comparison, so a
  // test can't pass on no words.
  return longest.at(-1)! / words.length;
}

const { stored, files } = filesInMemory();
stored.set('talk', readTalk(BROUGHT_TALK));

async function cut(from: number, to: number) {
  const target = new BufferTarget();
  const piece = await cutRecording(files, 'talk', { from, to }, () => target, DECODED);
  // The target's buffer is read only once cutRecording is done. Where there is no sound, undefined
  // is passed on.
  return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
}

it('hears a talk, each line where it was said and under its speaker, and goes on after a break without a word too many or too few', async () => {
  // Long enough for two pieces.
  const [said, later] = [
    readTalkTranscript(BROUGHT_TALK).filter(({ end }) => end < 81_000),
    readTalkTranscript(BROUGHT_TALK).filter(({ end }) => end >= 81_000),
  ];
  // The transcript counts in milliseconds, a recording in seconds.
  const recording = { duration: said.at(-1)!.end / 1000, cut };
  const kept: Heard[] = [];
  const keep = (heard: Heard) => kept.push(heard);
  // The first `keep` stores its state and then throws, which ends `listen` in the middle. The
  // second call starts from that state.
  await expect(
    listen(recording, NOTHING_HEARD, (heard) => {
      keep(heard);
      throw new Error('The service is ended.');
    }),
  ).rejects.toThrow();
  const { lines, voices } = await listen(recording, kept[0]!, keep);

  // One from the broken run and one from the resumed run, so the first piece wasn't heard again.
  expect(kept).toHaveLength(2);
  const [truth, heard] = [wordsOf(said), wordsOf(lines)];
  expect(shareOfWords(truth, heard)).toBeGreaterThan(0.85);
  expect(shareOfWords(heard, truth)).toBeGreaterThan(0.85);
  const speakers = [...new Set(said.map(({ speaker }) => speaker))];
  for (const { start, end, who } of lines) {
    expect(end).toBeGreaterThan(start);
    // Lines needn't be divided as in the transcript, so each is measured against the one that
    // starts nearest to it.
    const [nearest] = said.toSorted((a, b) => Math.abs(a.start - start) - Math.abs(b.start - start));
    expect(Math.abs(nearest!.start - start)).toBeLessThan(1000);
    // Speakers are numbered from 1 in the order in which they first speak, which is also the order
    // of the set.
    expect(who).toBe(speakers.indexOf(nearest!.speaker) + 1);
  }

  const samples = speakers.map(async (name) => {
    // Samples come from the part of the talk that wasn't heard above, so voices are matched across
    // different words. Each speaker needs two lines there of more than 3 seconds.
    const [first, second] = later.filter(({ speaker, end, start }) => speaker === name && end - start > 3000);
    const parts = [first!, second!].map(({ start, end }) => cut(start / 1000, end / 1000));
    const voice = await hearVoice((await Promise.all(parts)).map((part) => part!.bytes));
    return { name, voice: voice!, isExpected: true };
  });
  const { known, absent } = compareVoices(voices, await Promise.all(samples));
  expect(known).toEqual(new Map(speakers.map((name, index) => [index + 1, name])));
  expect(absent).toEqual([]);
});

it('parts what is said into sentences, though it is surer of the words alone', async () => {
  const [sound] = await decodeSound((await cut(63, 77))!.bytes);
  const { text } = await recogniseSpeech(sound);
  expect(text.match(/[.!?]/g)?.length).toBeGreaterThan(1);
});

/** Sound of 20 seconds as a file, from each channel's samples between -1 and 1. */
function makeSound(...channels: ((second: number) => number)[]): Uint8Array {
  const rate = 8000;
  const size = channels.length * 2;
  // A header of 44 bytes, then 16-bit samples with the channels interleaved. Two channels take 4
  // bytes per moment, so 20 seconds make 640,044 bytes.
  const file = Buffer.alloc(44 + 20 * rate * size);
  file.write('RIFF', 0);
  file.writeUInt32LE(file.length - 8, 4);
  file.write('WAVEfmt ', 8);
  // Some of these 32-bit values hold two 16-bit fields, the lower half first in the file: format 1
  // with the number of channels, and bytes per moment with 16 bits per sample.
  for (const [index, value] of [
    16,
    channels.length * 0x10000 + 1,
    rate,
    rate * size,
    0x100000 + size,
  ].entries()) {
    file.writeUInt32LE(value, 16 + index * 4);
  }
  file.write('data', 36);
  file.writeUInt32LE(file.length - 44, 40);
  for (let index = 0; index < 20 * rate; index++) {
    for (const [channel, sampleAt] of channels.entries()) {
      // The factor leaves room for mixed sounds: 1.5 becomes 24,000, while anything beyond about
      // 2.04 would leave the 16-bit range and throw.
      file.writeInt16LE(Math.round(sampleAt(index / rate) * 16_000), 44 + index * size + channel * 2);
    }
  }
  return file;
}

it('hears the sides of a call apart, though the microphone stands beside the loudspeaker', async () => {
  const [sound] = await decodeSound((await cut(0, 20))!.bytes);
  const said = readTalkTranscript(BROUGHT_TALK).filter(({ start }) => start < 20_000);
  const [member] = said;
  // Splits the talk in two by the transcript: each side has sound only while its own speakers
  // talk, and silence otherwise. Whoever speaks first is the member.
  const saidBy = (isMember: boolean) => (second: number) =>
    said.some(
      ({ speaker, start, end }) =>
        start / 1000 < second && second < end / 1000 && (speaker === member!.speaker) === isMember,
    )
      ? (sound[Math.round(second * SAMPLE_RATE)] ?? 0)
      : 0;
  const [here, there] = [saidBy(true), saidBy(false)];
  // The other side comes back into the member's channel at half its loudness, a tenth of a second
  // late. Without its removal, the guest's words would be heard twice.
  const echo = (second: number) => 0.5 * there(second - 0.1);
  const file = makeSound((second) => here(second) + echo(second), there);
  const { lines } = await hearPiece({ file, isLast: true, hasSides: true });
  expect(lines.map(({ who }) => who)).toEqual(['member', 'guest', 'member', 'guest', 'member']);
});

it('leaves what somebody goes on with after a pause to be heard at once with what follows', async () => {
  const [sound] = await decodeSound((await cut(0, 45))!.bytes);
  const said = readTalkTranscript(BROUGHT_TALK);
  // The last sentence is broken off at the end.
  const sentences = [
    [0, 1],
    [9, 11],
    [7, 14.8],
  ].map(([index, start]) => ({
    from: said[index!]!.start / 1000,
    to: said[index!]!.end / 1000,
    start: start!,
  }));
  // Each entry starts at its own second of the new sound and is followed by silence until the
  // next. Second 12 lies in the entry that starts at 11, so it plays what was said 1 second into
  // that line.
  const file = makeSound((second) => {
    const { from, to, start } = sentences.findLast((one) => one.start <= second) ?? {
      from: 0,
      to: 0,
      start: 0,
    };
    const place = from + second - start;
    return place < to ? (sound[Math.round(place * SAMPLE_RATE)] ?? 0) : 0;
  });
  const hearUntil = async (isGrowing: boolean) => (await hearPiece({ file, isLast: false, isGrowing })).until;
  // Within half a second, this is the pause before the last sentence, which starts at 14.8 and is
  // left for the next piece.
  expect(await hearUntil(false)).toBeCloseTo(14.5, 0);
  // While more is being recorded, the sentence from 11 on is left too, as what follows may belong
  // to it.
  expect(await hearUntil(true)).toBeCloseTo(10.7, 0);
});

it('hears who talks over a machine, and guesses nothing from what is left below its echo', async () => {
  const sounds = new URL('../telephony/sounds/voice.webm', import.meta.url);
  const [machine] = await decodeSound(readFileSync(sounds));
  const [talk] = await decodeSound((await cut(0, 20))!.bytes);
  // The machine starts after 1 second. Before that the index is negative and finds nothing, which
  // counts as silence.
  const machineAt = (second: number) => machine[Math.round((second - 1) * SAMPLE_RATE)] ?? 0;
  const hearWith = async (loudness: number, echo: number) => {
    const saidAt = (second: number) =>
      loudness * (talk[Math.round(second * SAMPLE_RATE)] ?? 0) + echo * machineAt(second - 0.1);
    const file = makeSound(saidAt, machineAt);
    return (await hearPiece({ file, isLast: true, hasSides: true })).lines;
  };
  const truth = wordsOf(readTalkTranscript(BROUGHT_TALK).filter(({ end }) => end < 20_000));
  expect(shareOfWords(truth, wordsOf(await hearWith(0.4, 0)))).toBeGreaterThan(0.75);
  // Here the echo is as strong as the talker. What it covers must appear as unheard, and no
  // unclear line may carry guessed words.
  const below = (await hearWith(0.5, 0.5)).filter(({ end }) => end < 8);
  expect(below.filter(({ isUnclear }) => isUnclear).map(({ text }) => text)).toContain(UNHEARD);
  expect(below.filter(({ text, isUnclear }) => isUnclear && text !== UNHEARD)).toEqual([]);
});

it('writes a term as the team does where it has heard something like it', async () => {
  const hearWith = async (terms: string[]) => {
    const { bytes: file } = (await cut(0, 26))!;
    const { lines } = await hearPiece({ file, isLast: true, terms });
    return lines.map(({ text }) => text).join(' ');
  };
  // Shows that the spelling below comes from the terms and not from the model alone.
  expect(await hearWith([])).not.toContain('Harbour Talent');
  const heard = await hearWith(['Harbour Talent', 'Meridian Logistics', 'Danielle', 'Wright', 'Reckord']);
  expect(heard).toContain('Harbour Talent');
  // Being listed isn't enough for a term to get into the text.
  expect(heard).not.toMatch(/Danielle|Wright|Reckord/);
});

it('tells words that noise lets it only guess from those that it has understood', async () => {
  const [sound] = await decodeSound((await cut(0, 20))!.bytes);
  let state = 1;
  const noise = () => {
    // A fixed seed gives the same noise in each run, between -1 and 1. The state carries over from
    // one call of hearIn to the next, so their order is part of the result.
    state = (state * 16_807) % 2_147_483_647;
    return state / 2 ** 30 - 1;
  };
  const hearIn = async (level: number) => {
    const saidAt = (second: number) => sound[Math.round(second * SAMPLE_RATE)] ?? 0;
    const file = makeSound((second) => saidAt(second) + level * noise());
    return (await hearPiece({ file, isLast: true })).lines;
  };
  const lines = await hearIn(0.06);
  const truth = wordsOf(readTalkTranscript(BROUGHT_TALK));
  // Clear lines may lack the mark altogether, hence the default.
  const [guessed, understood] = [true, false].map((isGuess) =>
    wordsOf(lines.filter(({ isUnclear = false }) => isUnclear === isGuess)),
  );
  expect(shareOfWords(guessed!, truth)).toBeLessThan(0.8);
  expect(shareOfWords(understood!, truth)).toBeGreaterThan(0.85);

  // An answer that can't be made out at all leaves its place to no other words.
  const noisy = (await hearIn(0.15)).map(({ text }) => text);
  expect(noisy.filter((text) => text === UNHEARD).length).toBeGreaterThan(0);
  expect(noisy.length).toBeGreaterThan(2);
});

const tone = (hertz: number, second: number) => Math.sin(2 * Math.PI * hertz * second);

it.each([
  ['a muted microphone', () => 0],
  ['noise', () => Math.random() * 2 - 1],
  ['a ringing tone', (second: number) => (second % 5 < 1 ? tone(425, second) : 0)],
  [
    'music',
    (second: number) => {
      // Changes the root each second by semitones: in second 1 it is 5 above 220 Hz, about 294 Hz.
      const root = 220 * 2 ** ([0, 5, 7, 3][Math.floor(second) % 4]! / 12);
      return (
        [1, 1.25, 1.5].reduce((sum, step) => sum + tone(root * step, second), 0) *
        0.3 *
        Math.exp(-(second % 1))
      );
    },
  ],
])('hears no words in %s', async (_, sampleAt) => {
  // Not even a line for unheard words may appear, since nobody spoke.
  expect((await hearPiece({ file: makeSound(sampleAt), isLast: true })).lines).toEqual([]);
});

it('refuses what is no sound, and hears the next piece', async () => {
  await expect(hearPiece({ file: Buffer.from('no sound'), isLast: true })).rejects.toThrow('model_refused');
  expect((await hearPiece({ file: makeSound(() => 0), isLast: true })).lines).toEqual([]);
});

it('hears what is being recorded while long files wait, so that it is ready at its end', async () => {
  const file = makeSound(() => 0);
  // Gives the same silent file for any stretch but claims the end asked for, so only the stated
  // durations decide how many pieces there are.
  const silence = async (_: number, to: number) => ({ bytes: file, to, hasSides: false, timeOf: Number });
  const order: string[] = [];
  const hear = (name: string, duration: number, isGrowing = false) =>
    hearNew({ duration, isGrowing, cut: silence }, NOTHING_HEARD, () => order.push(name));
  await Promise.all([...['a', 'b', 'c'].map((name) => hear(name, 140)), hear('live', 100, true)]);
  // Though asked for last, the live recording waits only for the one piece that was already begun.
  // `keep` notes a name after each piece.
  expect(order.indexOf('live')).toBe(1);
});

it('hears first what somebody waits for, and nothing for which nobody waits any more', async () => {
  const file = makeSound(() => 0);
  const order: string[] = [];
  // A rejected request notes its reason in place of its name, so every request leaves exactly one
  // entry.
  const hear = (name: string, how: Parameters<typeof hearPiece>[1]) =>
    hearPiece({ file, isLast: true }, how).then(
      () => order.push(name),
      (reason) => order.push(reason),
    );
  const givenUp = new AbortController();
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
  // Those named live are the patient ones here, so a request made after them still goes first.
  expect(order.indexOf('ended')).toBeLessThan(order.indexOf('live 1'));
  expect(order).toHaveLength(all.length);
});

it('lets members take turns, however much each has uploaded, and hears live talks first', async () => {
  const file = makeSound(() => 0);
  const order: string[] = [];
  const hear = (member: string, how: Parameters<typeof hearPiece>[1]) =>
    workFor(member, () => hearPiece({ file, isLast: true }, how)).then(() => order.push(member));
  await Promise.all([
    ...Array.from({ length: 5 }, (_, index) => hear('Ada', { isPatient: index % 2 > 0 })),
    hear('Bea', { isPatient: true }),
    hear('Carl', { isLive: true }),
  ]);
  // Ada's first piece is already begun when the others ask. Carl's live one comes next, then
  // Bea's, although it is patient and two of Ada's remaining four aren't: whose turn it is weighs
  // more than patience.
  expect(order).toEqual(['Ada', 'Carl', 'Bea', 'Ada', 'Ada', 'Ada', 'Ada']);
});
