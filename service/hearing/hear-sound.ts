import type { Who } from '../transcripts/hear-recording.ts';
import { isHeard } from '../transcripts/notices.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { describeVoices, findSpeakers, moveBorders, type Spoken } from './find-speakers.ts';
import { findSpeech, type Stretch } from './find-speech.ts';
import { hearTurns, type Microphone, type SpokenLine } from './hear-turns.ts';
import { LONGEST_SILENCE } from './join-stretches.ts';
import { silenceEchoes } from './silence-echoes.ts';
import { findMachines, silenceMachines } from './silence-machines.ts';
import { isAfterPause, packVoices, unpackVoices, type Voice, type VoicePiece } from './voices.ts';

/** Piece of a recording as a file. */
export interface Piece {
  file: Uint8Array;
  /** Whether nothing follows it. */
  isLast: boolean;
  /** Whether what follows is still being recorded, so that it can be heard with the last turns. */
  isGrowing?: boolean;
  /** Whether its left channel is the member's side, and the right one everybody else. */
  hasSides?: boolean;
  /** Terms that may be said in it, as the team spells them. */
  terms?: string[];
  /** All that is said, with its speakers, where they are known already. */
  spoken?: Spoken[];
  /** Their voices. */
  voices?: Voice[];
  /** Whether they speak at the other end of a call. */
  isGuest?: boolean;
  /** Whether only voices are heard, since another model hears the words. */
  isWordless?: boolean;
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

/** Voices in a talk. */
export interface KnownVoices {
  /** At the microphone, or in the recording of everybody. */
  near: string[];
  /** At the other end of a call. */
  guests: string[];
}

/** What is told of a piece before its words are heard, so that others can be heard at the same time. */
export interface Progress {
  /** The second from which on the rest is heard with the piece after it. */
  foundEnd(second: number): void;
  /** Its voices. Gives those that were heard earlier in the talk. */
  shareVoices(voices: KnownVoices): KnownVoices | Promise<KnownVoices>;
}

/** Seconds at the end of a piece in which a word may have begun that can't be told from silence yet. */
const UNSURE_END = 0.5;

/**
 * Most seconds that are heard again with the next piece: more than a stretch has. Two people who interrupt each other may find
 * no end.
 */
const LONGEST_REST = 41;

/** Seconds of silence with which the next piece begins, as its first word is heard better then. */
const SILENCE_BEFORE = 0.3;

/** Second up to which all sentences have come to their end. */
function findSureEnd(stretches: Stretch[], length: number, unsure = UNSURE_END): number {
  let until = length - unsure;
  for (const { start, end } of stretches.toSorted((a, b) => b.end - a.end)) {
    if (end > until && start > length - LONGEST_REST) until = Math.min(until, start);
  }
  const ends = stretches.map(({ end }) => end).filter((end) => end <= until);
  const sure = Math.max(until - SILENCE_BEFORE, ...ends);
  // Without anything before the rest, waiting for more would never end.
  return sure > SILENCE_BEFORE ? sure : length;
}

const endAt = (until: number, stretches: Stretch[]): Stretch[] =>
  stretches
    .filter(({ start }) => start < until)
    .map(({ start, end }) => ({ start, end: Math.min(end, until) }));

/** Voices in stretches of speech, each stretch's as one text. */
const packStretches = (voices: VoicePiece[], stretches: Stretch[]): string[] =>
  stretches.map(({ start, end }) =>
    packVoices(
      voices.filter((piece) => piece.start >= start && piece.start < end),
      start,
    ),
  );

/** Hears what is said into a microphone, each one's words apart where their voices can be told apart from `known` ones. */
async function hearMicrophone(microphone: Microphone, voices: VoicePiece[], known: string[]) {
  const pieces = await findSpeakers(microphone.sound, voices, known.flatMap(unpackVoices));
  const turns = await hearTurns(microphone, pieces);
  const understood = turns.filter(({ lines }) => lines.some(isHeard));
  // Words that follow others without a pause may be missed only since they were parted from them at a wrong place.
  const spoken = turns.filter(
    (turn, index) => understood.includes(turn) || !isAfterPause(turn, turns[index - 1]),
  );
  return {
    lines: turns.flatMap(({ lines }) => lines),
    turns: spoken.map(({ start, end }) => {
      const own = pieces.filter((piece) => piece.start >= start && piece.start < end);
      return { start, end, voices: packVoices(own, start) };
    }),
    isUnclear: understood.length < turns.length,
  };
}

/** Hears the sides of a call apart from each other. */
async function hearSides(
  member: Microphone,
  guest: Microphone,
  machines: Stretch[],
  isLast: boolean,
  { foundEnd, shareVoices }: Progress,
): Promise<HeardSound> {
  const length = member.sound.length / SAMPLE_RATE;
  const [here, there] = [await findSpeech(member.sound), await findSpeech(guest.sound)];
  const until = isLast ? length : findSureEnd([...here, ...there, ...machines], length);
  foundEnd(until);
  const [near, far] = [endAt(until, here), endAt(until, there)];
  const [members, guests] = [
    await describeVoices(member.sound, near),
    await describeVoices(guest.sound, far),
  ];
  const known = await shareVoices({
    near: packStretches(members, near),
    guests: packStretches(guests, far),
  });
  const microphone = await hearMicrophone(member, members, known.near);
  const others = await hearMicrophone(guest, guests, known.guests);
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

/** Hears one recording of everybody. */
async function hearEverybody(
  microphone: Microphone,
  isLast: boolean,
  { foundEnd, shareVoices }: Progress,
): Promise<HeardSound> {
  const { sound } = microphone;
  const length = sound.length / SAMPLE_RATE;
  const stretches = await findSpeech(sound);
  const until = isLast ? length : findSureEnd(stretches, length);
  foundEnd(until);
  const near = endAt(until, stretches);
  const voices = await describeVoices(sound, near);
  const known = await shareVoices({ near: packStretches(voices, near), guests: [] });
  return { ...(await hearMicrophone(microphone, voices, known.near)), until };
}

/** Leaves out the turns at the end with which people may go on: their words are heard better at once. */
function leaveOpenTurns({ lines, turns, until: end, ...heard }: HeardSound): HeardSound {
  const until = findSureEnd([...turns, ...lines], end, LONGEST_SILENCE);
  const isBefore = ({ start }: Stretch) => start < until;
  return { ...heard, lines: lines.filter(isBefore), turns: turns.filter(isBefore), until };
}

/** Sound of a piece: the member's side of a call and the other one, or one recording of everybody. */
async function readMicrophones({ file, hasSides, terms }: Piece) {
  const [whole, guest] = await decodeSound(file, hasSides);
  if (!guest) return { member: { sound: whole, whole, terms }, machines: [] };
  const machines = await findMachines(guest);
  const [sound, otherSound] = silenceEchoes(whole, guest);
  silenceMachines(otherSound, machines);
  return { member: { sound, whole, terms }, other: { sound: otherSound, whole: guest, terms }, machines };
}

/** Hears once more what is said by speakers who are known by now. */
async function hearKnown(microphone: Microphone, spoken: Spoken[], voices: Voice[] = []) {
  const turns = await hearTurns(microphone, await moveBorders(microphone.sound, spoken, voices));
  return turns.flatMap(({ lines, person }) => lines.map((line) => ({ ...line, who: person })));
}

/** Hears where somebody speaks, and with which voice. */
async function hearVoices({ sound }: Microphone, side: Pick<HeardTurn, 'isSide' | 'isGuest'> = {}) {
  const stretches = await findSpeech(sound);
  const packed = packStretches(await describeVoices(sound, stretches), stretches);
  return stretches.map((stretch, index): HeardTurn => ({ ...stretch, ...side, voices: packed[index]! }));
}

/** Hears everything that is said in a file. What it breaks off is left for the piece after it, unless it is the last. */
export async function hearSound(piece: Piece, progress: Progress): Promise<HeardSound> {
  const { isLast, isGrowing, spoken, voices, isGuest, isWordless } = piece;
  const { member, other, machines } = await readMicrophones(piece);
  const whole = { lines: [], turns: [], isUnclear: false, until: member.whole.length / SAMPLE_RATE };
  if (spoken) return { ...whole, lines: await hearKnown((isGuest && other) || member, spoken, voices) };
  if (isWordless) {
    const turns = other
      ? [...(await hearVoices(member, { isSide: true })), ...(await hearVoices(other, { isGuest: true }))]
      : await hearVoices(member);
    return { ...whole, turns, isPhoneCall: machines.length > 0 };
  }
  const heard = other
    ? await hearSides(member, other, machines, isLast, progress)
    : await hearEverybody(member, isLast, progress);
  return isGrowing ? leaveOpenTurns(heard) : heard;
}
