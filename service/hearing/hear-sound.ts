import type { Who } from '../writing/hear-recording.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { describeVoices, findSpeakers, moveBorders, type Spoken } from './find-speakers.ts';
import { findSpeech, type Stretch } from './find-speech.ts';
import { hearTurns, type SpokenLine } from './hear-turns.ts';
import { silenceEchoes } from './silence-echoes.ts';
import { findMachines, silenceMachines } from './silence-machines.ts';
import { packVoices, unpackVoices, type Voice } from './voices.ts';

/** Piece of a recording as a file. */
export interface Piece {
  file: Uint8Array;
  /** Whether nothing follows it. */
  isLast: boolean;
  /** Whether its left channel is the member's side, and the right one everybody else. */
  hasSides?: boolean;
  /** Voices that the microphone has heard earlier in the talk, or the recording of everybody. */
  known?: string[];
  /** Those at the other end of a call. */
  knownGuests?: string[];
  /** All that is said, with its speakers, where they are known already. */
  spoken?: Spoken[];
  /** Their voices. */
  voices?: Voice[];
  /** Whether they speak at the other end of a call. */
  isGuest?: boolean;
}

/** What was said into a microphone without another person in between, and the voices in it. */
interface HeardTurn extends Stretch {
  voices: string;
  /** Whether the microphone is one side of a call. */
  isSide?: boolean;
  /** Whether it was said at the other end. */
  isGuest?: boolean;
}

/** What was heard of a piece of sound, and the second from which on the rest is heard with the piece after it. */
export interface HeardSound {
  lines: (SpokenLine & { who?: Who })[];
  /** Turns whose speakers can be told only once the whole talk was heard. */
  turns: HeardTurn[];
  /** Whether somebody spoke whose words can't be made out. */
  isUnclear: boolean;
  /** Whether a machine spoke at the other end, as in phone calls alone. */
  isPhoneCall?: boolean;
  until: number;
}

/** Seconds at the end of a piece in which a word may have begun that can't be told from silence yet. */
const UNSURE_END = 0.5;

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

/** Hears what is said into a microphone, each one's words apart where their voices can be told apart from `known` ones. */
async function hearMicrophone(sound: Float32Array, stretches: Stretch[], known: string[]) {
  const voices = await describeVoices(sound, stretches);
  const pieces = await findSpeakers(sound, voices, known.flatMap(unpackVoices));
  const turns = await hearTurns(sound, pieces);
  const understood = turns.filter(({ lines }) => lines.length > 0);
  return {
    lines: turns.flatMap(({ lines }) => lines),
    turns: understood.map(({ start, end }) => {
      const own = pieces.filter((piece) => piece.start >= start && piece.start < end);
      return { start, end, voices: packVoices(own, start) };
    }),
    isUnclear: understood.length < turns.length,
  };
}

/** Hears the sides of a call apart from each other. */
async function hearSides(
  member: Float32Array,
  guest: Float32Array,
  machines: Stretch[],
  { isLast, known = [], knownGuests = [] }: Piece,
): Promise<HeardSound> {
  const length = member.length / SAMPLE_RATE;
  const [here, there] = [await findSpeech(member), await findSpeech(guest)];
  const until = isLast ? length : findSureEnd([...here, ...there, ...machines], length);
  const microphone = await hearMicrophone(member, endAt(until, here), known);
  const others = await hearMicrophone(guest, endAt(until, there), knownGuests);
  const lines = [
    ...microphone.lines.map((line) => ({ ...line, who: 'member' as const })),
    ...others.lines.map((line) => ({ ...line, who: 'guest' as const })),
  ];
  return {
    lines: lines.sort((a, b) => a.start - b.start),
    turns: [
      ...microphone.turns.map((turn) => ({ ...turn, isSide: true })),
      ...others.turns.map((turn) => ({ ...turn, isGuest: true })),
    ],
    isUnclear: microphone.isUnclear || others.isUnclear,
    isPhoneCall: machines.length > 0,
    until,
  };
}

/** Hears everything that is said in a file. What it breaks off is left for the piece after it, unless it is the last. */
export async function hearSound(piece: Piece): Promise<HeardSound> {
  const { file, isLast, hasSides, known = [], spoken, voices = [], isGuest } = piece;
  const [sound, guest] = await decodeSound(file, hasSides);
  const length = sound.length / SAMPLE_RATE;
  const machines = guest ? await findMachines(guest) : [];
  const [member, other] = guest ? silenceEchoes(sound, guest) : [sound];
  if (other) silenceMachines(other, machines);
  if (spoken) {
    const side = (isGuest && other) || member;
    const turns = await hearTurns(side, await moveBorders(side, spoken, voices));
    const lines = turns.flatMap(({ lines, person }) => lines.map((line) => ({ ...line, who: person })));
    return { lines, turns: [], isUnclear: false, until: length };
  }
  if (other) return hearSides(member, other, machines, piece);
  const stretches = await findSpeech(sound);
  const until = isLast ? length : findSureEnd(stretches, length);
  return { ...(await hearMicrophone(sound, endAt(until, stretches), known)), until };
}
