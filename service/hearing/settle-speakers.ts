import { beside } from '../server/beside.ts';
import type { Heard, HeardLine, Who } from '../transcripts/hear-recording.ts';
import { isHeard } from '../transcripts/notices.ts';
import type { Spoken } from './find-speakers.ts';
import type { KnownVoices } from './hear-sound.ts';
import { joinStretches } from './join-stretches.ts';
import type { Voice } from './voices.ts';

const { partTurns } = beside<typeof import('./tell-apart.ts')>(new URL('./tell-apart.ts', import.meta.url));

/** A whole talk, and the voices of those who say its lines, as far as they speak long enough. */
export interface Talk {
  lines: HeardLine[];
  voices: Map<Who, Voice>;
}

/** Turns of a talk whose voices are sent along with each new piece. More would take longer the longer a talk is. */
const MOST_KNOWN = 200;

/** Voices that were heard in a talk. */
export function voicesIn({ turns = [] }: Heard): KnownVoices {
  const voicesOf = (isOfGuests: boolean) =>
    turns.filter(({ isGuest = false }) => isGuest === isOfGuests).map(({ voices }) => voices);
  return { near: voicesOf(false), guests: voicesOf(true) };
}

function someOf(voices: string[]): string[] {
  const step = Math.ceil(voices.length / MOST_KNOWN);
  return voices.filter((_, index) => index % step === 0);
}

/** Voices by which new sound is parted: all that were heard, or some from everywhere in a long talk. */
export const knownVoices = ({ near, guests }: KnownVoices): KnownVoices => ({
  near: someOf(near),
  guests: someOf(guests),
});

/** Share of the time that others speak at the other end of a call. In a room, the computer plays a sound at most. */
const LEAST_CALL = 0.03;

function isCall(lines: HeardLine[]): boolean {
  const timeOf = (who: Who) =>
    lines.reduce((sum, line) => (line.who === who ? sum + line.end - line.start : sum), 0);
  return timeOf('guest') > LEAST_CALL * timeOf('member');
}

/** Turns that were parted where nobody else goes on, or not parted where somebody does. */
interface Misheard {
  /** Seconds between which they lie. */
  from: number;
  to: number;
  /** What each person says, in seconds from the first of them. */
  spoken: Spoken[];
  voices: Voice[];
  /** Whether they were said at the other end of a call. */
  isGuest: boolean;
}

/** Seconds around them that are cut out, too, since a cut may lose some of its first and last sound. */
const MARGIN = 0.2;

/** How many are heard again at the same time, as far as the computer has room for that. */
const AT_ONCE = 16;

/** Hears misheard turns again, each person's words apart and together. */
type HearAgain = (turns: Misheard) => Promise<HeardLine[] | undefined>;

/** What one microphone has heard, or one side of a call. */
interface Side {
  who?: 'member' | 'guest';
  lines: HeardLine[];
  turns: NonNullable<Heard['turns']>;
}

/** Milliseconds that are heard again at once at most. Their sound takes memory. */
const LONGEST_AGAIN = 60_000;

/** Neighbouring turns that are heard at once or apart, as it's known now. */
interface Settled {
  start: number;
  end: number;
  /** What each person says, in seconds of the talk. */
  spoken: Spoken[];
  /** Whether they are one turn, which was heard so. */
  isAsHeard: boolean;
}

/** Compares how a side was heard with how it's heard best, now that all its voices are known. */
function settleTurns({ lines, turns }: Side, spoken: Required<Spoken>[][]): Settled[] {
  const pieces = turns.map(({ start }, index) =>
    spoken[index]!.map((piece) => ({
      ...piece,
      start: start / 1000 + piece.start,
      end: start / 1000 + piece.end,
    })),
  );
  const starts = new Set(joinStretches(pieces.flat()).map(([first]) => first!.start));
  const missed = new Set(lines.filter((line) => !isHeard(line)).map((line) => line.start));
  const settled: Settled[] = [];
  for (const [index, { start, end }] of turns.entries()) {
    const own = pieces[index]!;
    const last = settled.at(-1);
    const isApart = starts.has(own[0]!.start) && !missed.has(start);
    if (last && !isApart && end - last.start <= LONGEST_AGAIN) {
      settled.splice(-1, 1, { ...last, end, spoken: [...last.spoken, ...own], isAsHeard: false });
    } else {
      const isAsHeard = own.every((piece, place) => starts.has(piece.start) === (place === 0));
      settled.push({ start, end, spoken: own, isAsHeard });
    }
  }
  return settled;
}

/** Settles who says the lines of a side whose voices are told apart. `nameOf` says who a person is. */
async function settleSide(
  side: Side,
  { spoken, voices }: Awaited<ReturnType<typeof partTurns>>,
  nameOf: (person: number) => Who | undefined,
  hearAgain: HearAgain,
): Promise<HeardLine[]> {
  const { who: place, lines } = side;
  const all = settleTurns(side, spoken);
  const again: (HeardLine[] | undefined)[] = [];
  const rest = all.entries();
  const hearMisheard = async () => {
    for (const [index, { start, end, spoken, isAsHeard }] of rest) {
      if (isAsHeard) continue;
      const [from, to] = [Math.max(0, start / 1000 - MARGIN), end / 1000 + MARGIN];
      const own = spoken.map((piece) => ({ ...piece, start: piece.start - from, end: piece.end - from }));
      again[index] = await hearAgain({ from, to, spoken: own, voices, isGuest: place === 'guest' });
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, hearMisheard));
  const settled: HeardLine[] = [];
  let next = 0;
  const takeUntil = (end: number) => {
    const first = next;
    while (next < lines.length && lines[next]!.start < end) next += 1;
    return lines.slice(first, next);
  };
  for (const [index, { start, end, spoken }] of all.entries()) {
    settled.push(...takeUntil(start));
    const within = takeUntil(end);
    const [person = 1, ...others] = new Set(spoken.map((piece) => piece.person));
    const who = others.length > 0 ? undefined : nameOf(person);
    settled.push(
      ...(again[index]?.some(isHeard)
        ? again[index].map((line) => ({ ...line, who: nameOf(Number(line.who)) }))
        : within.map((line) => ({ ...line, who }))),
    );
  }
  return [...settled, ...lines.slice(next)];
}

/**
 * Settles who says each line, now that all voices of the talk are known. A side of a call is one person's, unless clearly
 * different voices speak there.
 */
export async function settleSpeakers(
  { lines, turns = [], isPhoneCall }: Heard,
  hearAgain: HearAgain,
): Promise<Talk> {
  // The microphone of a call is the member's, and one in a room everybody's.
  const isAlone = isPhoneCall || isCall(lines.filter(isHeard));
  /** End of a call at which something was said. Undefined where everybody may speak. */
  const endOf = (isMember = false, isGuest = false) => {
    if (isGuest) return 'guest';
    return isMember && isAlone ? 'member' : undefined;
  };
  const voices: Talk['voices'] = new Map();
  const settled: HeardLine[] = [];
  let persons = 0;
  for (const who of [undefined, 'member', 'guest'] as const) {
    const side: Side = {
      who,
      lines: lines.filter((line) => endOf(line.who === 'member', line.who === 'guest') === who),
      turns: turns.filter(({ isSide, isGuest }) => endOf(isSide, isGuest) === who),
    };
    const parted = await partTurns(side.turns, who !== undefined);
    const { length: count } = parted.voices;
    const before = persons;
    // One voice in a recording of everybody may be that of several people who sound alike.
    const nameOf = (person: number) => (count > 1 ? before + person : who);
    for (const [index, voice] of parted.voices.entries()) {
      const own = nameOf(index + 1);
      if (own !== undefined) voices.set(own, voice);
    }
    // Words that can't be made out, such as those of music in a room, are only known by their end of a call.
    const whose = isAlone && count <= 1 ? who : undefined;
    const own = await settleSide(side, parted, nameOf, hearAgain);
    settled.push(...own.map((line) => (isHeard(line) ? line : { ...line, who: whose })));
    if (count > 1) persons += count;
  }
  return { lines: settled.sort((a, b) => a.start - b.start), voices };
}
