import { isHeard, UNHEARD } from '../transcripts/notices.ts';
import { hasHalfRange } from '../writing/amounts/amounts.ts';
import { loudnessOf, SAMPLE_RATE } from './decode-sound.ts';
import type { Spoken } from './find-speakers.ts';
import type { Stretch } from './find-speech.ts';
import { joinStretches } from './join-stretches.ts';
import { recogniseSpeech } from './recognise-speech.ts';

/** What somebody said, in seconds from the sound's beginning. */
export interface SpokenLine extends Stretch {
  text: string;
  /** Whether the words are guessed, as in bad sound. */
  isUnclear?: boolean;
}

/** What a microphone has heard. */
export interface Microphone {
  sound: Float32Array;
  /** The same with all that was silenced in it. */
  whole?: Float32Array;
  /** Terms that may be said into it. */
  terms?: string[];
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

/** Shortest speech, in seconds, that is missed where its words can't be made out. */
const SHORTEST_MISSED = 1;

/** Line for words that can't be made out. */
const unheard = ({ start, end }: Stretch): SpokenLine[] =>
  end - start < SHORTEST_MISSED ? [] : [{ start, end, text: UNHEARD, isUnclear: true }];

/** Share of a sound's loudness without which words lack a part. */
const MISSED = 0.02;

/** Hears what is said in a turn. What isn't clear at once is heard stretch by stretch. */
async function hearTurn(microphone: Microphone, turn: Stretch[]): Promise<SpokenLine[]> {
  const { sound, whole = sound, terms } = microphone;
  const [start, end] = [turn[0]!.start, turn.at(-1)!.end].map((second) => Math.round(second * SAMPLE_RATE));
  const heard = sound.slice(start, end);
  const isWhole = loudnessOf(heard) > (1 - MISSED) * loudnessOf(whole.subarray(start, end));
  const { text: words, isUnclear } = await recogniseSpeech(heard, terms);
  // Nobody can guess words of which a part was silenced, as an echo or a machine.
  const text = isUnclear && !isWhole ? '' : words;
  if (turn.length === 1 || (text && !isUnclear)) {
    const lines = text ? spreadText(text, turn) : unheard(turn[0]!);
    return lines.map((line) => (isUnclear || hasHalfRange(line.text) ? { ...line, isUnclear: true } : line));
  }
  const lines: SpokenLine[] = [];
  for (const stretch of turn) lines.push(...(await hearTurn(microphone, [stretch])));
  return lines.some(isHeard) ? lines : unheard({ start: turn[0]!.start, end: turn.at(-1)!.end });
}

/** What one person said without another one in between. */
interface Turn extends Spoken {
  lines: SpokenLine[];
}

/** Hears everything that is said in pieces of speech, turn by turn. */
export async function hearTurns(microphone: Microphone, pieces: Spoken[]): Promise<Turn[]> {
  const turns: Turn[] = [];
  for (const turn of joinStretches(pieces)) {
    const { start, person } = turn[0]!;
    turns.push({ start, end: turn.at(-1)!.end, person, lines: await hearTurn(microphone, turn) });
  }
  return turns;
}
