import type { Who } from '../writing/hear-recording.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { findSpeech, type Stretch } from './find-speech.ts';
import { recogniseSpeech } from './recognise-speech.ts';

/** What somebody said, in seconds from the sound's beginning. */
interface SpokenLine extends Stretch {
  text: string;
  who?: Who;
}

/** Seconds of speech that are heard at once, and of silence within them. The model understands words better beside others. */
const [LONGEST_TURN, LONGEST_SILENCE] = [10, 1.5];

/** Joins stretches that are heard at once. */
function joinStretches(stretches: Stretch[]): Stretch[][] {
  const turns: Stretch[][] = [];
  for (const stretch of stretches) {
    const turn = turns.at(-1);
    const isNear =
      turn !== undefined &&
      stretch.end - turn[0]!.start <= LONGEST_TURN &&
      stretch.start - turn.at(-1)!.end <= LONGEST_SILENCE;
    if (isNear) turn.push(stretch);
    else turns.push([stretch]);
  }
  return turns;
}

/** Longest time between a pause and the place in the text where a sentence ends, for the two to belong together. */
const MOST_APART = 1;

/**
 * Spreads the text of several stretches over them. The model tells no times, so a sentence is taken to end in the pause
 * next to its place in the text. Stretches without such an end between them share a line.
 */
function spreadText(text: string, stretches: Stretch[]): SpokenLine[] {
  const spoken = stretches.reduce((sum, { start, end }) => sum + end - start, 0);
  const sentenceEnds = [...text.matchAll(/[.!?]\s+/g)].map(({ index, 0: { length } }) => {
    const place = index + length;
    return { place, second: (place / text.length) * spoken };
  });
  const lines: SpokenLine[] = [];
  let [place, start, passed] = [0, stretches[0]!.start, 0];
  for (const [index, stretch] of stretches.entries()) {
    passed += stretch.end - stretch.start;
    const next = stretches[index + 1];
    const distance = (end: { second: number }) => Math.abs(end.second - passed);
    const [nearest] = sentenceEnds
      .filter((end) => end.place > place)
      .sort((a, b) => distance(a) - distance(b));
    if (next && (!nearest || distance(nearest) > MOST_APART)) continue;
    const end = next ? nearest!.place : text.length;
    lines.push({ start, end: stretch.end, text: text.slice(place, end).trim() });
    if (next) [place, start] = [end, next.start];
  }
  return lines.filter((line) => line.text);
}

/** Hears what is said in a turn. Stretches that make no sentences at once are heard one by one. */
async function hearTurn(sound: Float32Array, turn: Stretch[]): Promise<SpokenLine[]> {
  const [start, end] = [turn[0]!.start, turn.at(-1)!.end].map((second) => Math.round(second * SAMPLE_RATE));
  const text = await recogniseSpeech(sound.slice(start, end));
  if (turn.length === 1 || /[.!?]/.test(text)) return text ? spreadText(text, turn) : [];
  const lines: SpokenLine[] = [];
  for (const stretch of turn) lines.push(...(await hearTurn(sound, [stretch])));
  return lines;
}

/** What was heard of a piece of sound, and the second from which on the rest is heard with the piece after it. */
export interface HeardSound {
  lines: SpokenLine[];
  /** Whether somebody spoke whose words can't be made out. */
  isUnclear: boolean;
  until: number;
}

/** Seconds at the end of a piece in which a word may have begun that can't be told from silence yet. */
const UNSURE_END = 0.5;

/** Hears everything that is said in a file. What it breaks off is left for the piece after it, unless it is the last. */
export async function hearSound(file: Uint8Array, isLast: boolean): Promise<HeardSound> {
  const sound = await decodeSound(file);
  const length = sound.length / SAMPLE_RATE;
  const stretches = await findSpeech(sound);
  const sureEnd = length - UNSURE_END;
  const brokenOff = stretches.find(({ end }) => end > sureEnd);
  const rest = brokenOff?.start ?? sureEnd;
  // Without anything before the rest, waiting for more would never end.
  const until = isLast || rest <= 0 ? length : rest;
  const lines: SpokenLine[] = [];
  const whole = stretches.filter(({ start }) => start < until);
  let isUnclear = false;
  for (const turn of joinStretches(whole)) {
    const heard = await hearTurn(sound, turn);
    lines.push(...heard);
    isUnclear ||= heard.length === 0;
  }
  return { lines, isUnclear, until };
}
