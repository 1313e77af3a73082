import type { Who } from '../writing/hear-recording.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { describeVoices, findSpeakers, moveBorders, type Spoken } from './find-speakers.ts';
import { findSpeech, type Stretch } from './find-speech.ts';
import { recogniseSpeech } from './recognise-speech.ts';
import { silenceEchoes } from './silence-echoes.ts';
import { isAfterPause, packVoices, unpackVoices } from './voices.ts';

/** What somebody said, in seconds from the sound's beginning. */
interface SpokenLine extends Stretch {
  text: string;
  who?: Who;
}

/** Seconds of speech that are heard at once, and of silence within them. The model understands words better beside others. */
const [LONGEST_TURN, LONGEST_SILENCE] = [10, 1.5];

/** Joins stretches that are heard at once: nearby ones of one person. */
function joinStretches(stretches: Spoken[]): Spoken[][] {
  const turns: Spoken[][] = [];
  for (const stretch of stretches) {
    const turn = turns.at(-1);
    const isNear =
      turn !== undefined &&
      stretch.person === turn[0]!.person &&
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

/** Piece of a recording as a file. */
export interface Piece {
  file: Uint8Array;
  /** Whether nothing follows it. */
  isLast: boolean;
  /** Whether its left channel is the member's side, and the right one everybody else. */
  hasSides?: boolean;
  /** Voices that were heard earlier in the talk. */
  known?: string[];
  /** All that is said, with its speakers, where they are known already. */
  spoken?: Spoken[];
}

/** What was said without another person in between, and the voices in it. */
interface HeardTurn extends Stretch {
  voices: string;
}

/** What was heard of a piece of sound, and the second from which on the rest is heard with the piece after it. */
export interface HeardSound {
  lines: SpokenLine[];
  /** Turns of a recording of everybody, whose speakers can be told only once the whole talk was heard. */
  turns: HeardTurn[];
  /** Whether somebody spoke whose words can't be made out. */
  isUnclear: boolean;
  until: number;
}

/** Seconds at the end of a piece in which a word may have begun that can't be told from silence yet. */
const UNSURE_END = 0.5;

/** Stretches in which one person speaks, from pause to pause. */
function joinPieces(pieces: Spoken[]): Spoken[] {
  const stretches: Spoken[] = [];
  for (const { start, end, person } of pieces) {
    const last = stretches.at(-1);
    if (last && last.person === person && !isAfterPause({ start }, last)) last.end = end;
    else stretches.push({ start, end, person });
  }
  return stretches;
}

/** Hears everything that is said in stretches, turn by turn. */
async function hearTurns(sound: Float32Array, stretches: Spoken[]) {
  const turns: (Spoken & { lines: SpokenLine[] })[] = [];
  for (const turn of joinStretches(stretches)) {
    const { start, person } = turn[0]!;
    turns.push({ start, end: turn.at(-1)!.end, person, lines: await hearTurn(sound, turn) });
  }
  return turns;
}

const isUnclear = (turns: { lines: SpokenLine[] }[]) => turns.some(({ lines }) => lines.length === 0);

/** Most seconds that are heard again with the next piece. Two people who interrupt each other may find no end. */
const LONGEST_REST = 20;

/** Second up to which all sentences have come to their end. */
function findSureEnd(stretches: Stretch[], length: number): number {
  let until = length - UNSURE_END;
  for (const { start, end } of stretches.toSorted((a, b) => b.end - a.end)) {
    if (end > until && start > length - LONGEST_REST) until = Math.min(until, start);
  }
  // Without anything before the rest, waiting for more would never end.
  return until > 0 ? until : length;
}

const endAt = (until: number, stretches: Stretch[]): Stretch[] =>
  stretches
    .filter(({ start }) => start < until)
    .map(({ start, end }) => ({ start, end: Math.min(end, until) }));

/** Hears the sides of a call apart from each other. */
async function hearSides(
  [member, guest]: [Float32Array, Float32Array],
  isLast: boolean,
): Promise<HeardSound> {
  const length = member.length / SAMPLE_RATE;
  const sides = [];
  for (const [who, sound] of [
    ['member', member],
    ['guest', guest],
  ] as const) {
    sides.push({ who, sound, stretches: await findSpeech(sound) });
  }
  const until = isLast
    ? length
    : findSureEnd(
        sides.flatMap(({ stretches }) => stretches),
        length,
      );
  const turns = [];
  for (const { who, sound, stretches } of sides) {
    for (const { lines } of await hearTurns(sound, endAt(until, stretches))) {
      turns.push({ lines: lines.map((line) => ({ ...line, who })) });
    }
  }
  const lines = turns.flatMap((turn) => turn.lines).sort((a, b) => a.start - b.start);
  return { lines, turns: [], isUnclear: isUnclear(turns), until };
}

/** Hears everybody in one sound, each one's words apart where their voices can be told apart. */
async function hearEverybody(sound: Float32Array, { isLast, known = [] }: Piece): Promise<HeardSound> {
  const length = sound.length / SAMPLE_RATE;
  const stretches = await findSpeech(sound);
  const until = isLast ? length : findSureEnd(stretches, length);
  const voices = await describeVoices(sound, endAt(until, stretches));
  const pieces = moveBorders(sound, findSpeakers(voices, known.flatMap(unpackVoices)));
  const turns = await hearTurns(sound, joinPieces(pieces));
  return {
    lines: turns.flatMap(({ lines }) => lines),
    turns: turns
      .filter(({ lines }) => lines.length > 0)
      .map(({ start, end }) => {
        const own = pieces.filter((piece) => piece.start >= start && piece.start < end);
        return { start, end, voices: packVoices(own, start) };
      }),
    isUnclear: isUnclear(turns),
    until,
  };
}

/** Hears everything that is said in a file. What it breaks off is left for the piece after it, unless it is the last. */
export async function hearSound(piece: Piece): Promise<HeardSound> {
  const [sound, guest] = await decodeSound(piece.file, piece.hasSides);
  if (guest) return hearSides(silenceEchoes(sound, guest), piece.isLast);
  if (!piece.spoken) return hearEverybody(sound, piece);
  const turns = await hearTurns(sound, joinPieces(moveBorders(sound, piece.spoken)));
  const lines = turns.flatMap(({ lines, person }) => lines.map((line) => ({ ...line, who: person })));
  return { lines, turns: [], isUnclear: isUnclear(turns), until: sound.length / SAMPLE_RATE };
}
