import { beside } from '../server/beside.ts';
import type { Heard, HeardLine, Who } from '../writing/hear-recording.ts';
import type { Spoken } from './find-speakers.ts';
import type { Voice } from './voices.ts';

const { partTurns } = beside<typeof import('./tell-apart.ts')>(new URL('./tell-apart.ts', import.meta.url));

/** A whole talk, and the voices in it: the first one belongs to the lines of speaker 1. */
export interface Talk {
  lines: HeardLine[];
  voices: Voice[];
}

/** Turns of a talk whose voices are sent along with each new piece. More would take longer the longer a talk is. */
const MOST_KNOWN = 200;

/** Voices by which new sound is parted: all that were heard, or some from everywhere in a long talk. */
export function knownVoices({ turns = [] }: Heard): string[] {
  const step = Math.ceil(turns.length / MOST_KNOWN);
  return turns.filter((_, index) => index % step === 0).map(({ voices }) => voices);
}

/** Share of the time that others speak at the other end of a call. In a room, the computer plays a sound at most. */
const LEAST_CALL = 0.03;

function isCall(lines: HeardLine[]): boolean {
  const timeOf = (who: Who) =>
    lines.reduce((sum, line) => (line.who === who ? sum + line.end - line.start : sum), 0);
  return timeOf('guest') > LEAST_CALL * timeOf('member');
}

/**
 * Settles who says each line, now that all voices of the talk are known. `hearAgain` gets the turns in which two people
 * speak after all, with what each of them says in seconds from the turn's beginning.
 */
export async function settleSpeakers(
  { lines, turns = [], isPhoneCall }: Heard,
  hearAgain: (
    from: number,
    to: number,
    spoken: Spoken[],
    voices: Voice[],
  ) => Promise<HeardLine[] | undefined>,
): Promise<Talk> {
  // The microphone of a call is the member's, and one in a room everybody's.
  const isAlone = isPhoneCall || isCall(lines);
  const open = turns.filter(({ isSide }) => !(isSide && isAlone));
  const parted = await partTurns(open);
  const voices = parted?.voices ?? [];
  const settled: HeardLine[] = [];
  let next = 0;
  const takeUntil = (end: number) => {
    const first = next;
    while (next < lines.length && lines[next]!.start < end) next += 1;
    return lines.slice(first, next);
  };
  for (const [index, { start, end }] of open.entries()) {
    settled.push(...takeUntil(start));
    const within = takeUntil(end);
    const own = within.filter(({ who }) => who !== 'guest');
    const spoken = parted?.spoken[index] ?? [];
    const persons = new Set(spoken.map(({ person }) => person));
    const again = persons.size > 1 ? await hearAgain(start / 1000, end / 1000, spoken, voices) : undefined;
    const [who] = persons.size === 1 ? persons : [];
    settled.push(
      ...within.filter((line) => !own.includes(line)),
      ...(again?.length ? again : own.map((line) => ({ ...line, who }))),
    );
  }
  settled.push(...lines.slice(next));
  return { lines: settled.sort((a, b) => a.start - b.start), voices };
}
