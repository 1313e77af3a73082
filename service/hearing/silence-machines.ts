import { readdirSync, readFileSync } from 'node:fs';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import type { Stretch } from './find-speech.ts';

/** What machines say in calls: that they are recorded, and some words in place of the people outside. */
const SOUNDS = new URL('../telephony/sounds/', import.meta.url);
const GREETING = 'greeting.webm';

/** Frames in a second, those by which a sound is known again, and those from one such place to the next. */
const [FRAMES, KNOWN, STEP] = [50, 75, 25];

/** Pitches of which the loudness counts: all tones, then more and more of the high ones alone. */
const PITCHES = 4;

/** Loudness below which all is silence. */
const SILENCE = 0.01;

/** Likeness from which on it is the same sound. In 45 minutes of other people's words, none came above 0.81. */
const SAME = 0.88;

/** By how much a longer sound has to be more alike, since some begin or end with the same words. */
const CLEARLY = 0.05;

/** Loudness of each frame. */
function describe(sound: Float32Array): Float32Array {
  const size = SAMPLE_RATE / FRAMES;
  return Float32Array.from({ length: Math.floor(sound.length / size) }, (_, frame) => {
    let sum = 0;
    for (let index = frame * size; index < (frame + 1) * size; index++) sum += sound[index]! ** 2;
    return Math.log(Math.sqrt(sum / size) + SILENCE);
  });
}

/** Shapes of a sound at places that lie `step` frames apart, however loud it is. The product of two is their likeness. */
function shapesOf(sound: Float32Array, step: number): { frame: number; shape: Float32Array }[] {
  const pitches: Float32Array[] = [];
  let higher = sound;
  while (pitches.length < PITCHES) {
    pitches.push(describe(higher));
    const before = higher;
    higher = before.map((sample, index) => sample - (before[index - 1] ?? 0));
  }
  const shapes = [];
  for (let frame = 0; frame + KNOWN <= pitches[0]!.length; frame += step) {
    const shape = new Float32Array(PITCHES * KNOWN);
    for (const [pitch, loudness] of pitches.entries()) {
      const part = loudness.subarray(frame, frame + KNOWN);
      const mean = part.reduce((sum, value) => sum + value, 0) / KNOWN;
      for (const [index, value] of part.entries()) shape[pitch * KNOWN + index] = value - mean;
    }
    const size = Math.sqrt(compare(shape, shape));
    // Silence has no shape.
    if (size > 1) shapes.push({ frame, shape: shape.map((value) => value / size) });
  }
  return shapes;
}

function compare(one: Float32Array, other: Float32Array): number {
  let sum = 0;
  for (let index = 0; index < one.length; index++) sum += one[index]! * other[index]!;
  return sum;
}

async function readSounds() {
  const names = readdirSync(SOUNDS).filter((name) => name.endsWith('.webm') && name !== GREETING);
  const sounds = await Promise.all(
    names.map(async (name) => {
      const [sound] = await decodeSound(readFileSync(new URL(name, SOUNDS)));
      return { seconds: sound.length / SAMPLE_RATE, shapes: shapesOf(sound, 1) };
    }),
  );
  return sounds.sort((a, b) => a.seconds - b.seconds);
}

let known: ReturnType<typeof readSounds> | undefined;

/**
 * Finds where machines speak on a side of a call. They are known by their sound: their words are often misheard, and people
 * may say the same ones.
 */
export async function findMachines(side: Float32Array): Promise<Stretch[]> {
  known ??= readSounds();
  const sounds = await known;
  return shapesOf(side, STEP).flatMap(({ frame, shape }) => {
    let most = SAME;
    let found: Stretch | undefined;
    for (const { seconds, shapes } of sounds) {
      const likenesses = shapes.map((other) => compare(shape, other.shape));
      const likeness = Math.max(...likenesses);
      if (likeness < most) continue;
      most = likeness + CLEARLY;
      const start = (frame - shapes[likenesses.indexOf(likeness)]!.frame) / FRAMES;
      found = { start, end: start + seconds };
    }
    return found ?? [];
  });
}

export function silenceMachines(side: Float32Array, machines: Stretch[]): void {
  for (const { start, end } of machines)
    side.fill(0, Math.max(0, start * SAMPLE_RATE), Math.max(0, end * SAMPLE_RATE));
}
