import { ModelFailure } from '../models/model-server.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { hearPiece } from './ears.ts';
import type { HeardSound } from './hear-sound.ts';
import { PIECE, type Recording } from './listen.ts';
import { settleSpeakers, type Talk } from './settle-speakers.ts';

/** Pieces that are handed over at the same time. Their sound takes memory. */
const MOST_AT_ONCE = 16;

type Voices = Pick<HeardSound, 'turns' | 'isPhoneCall'>;

/** Hears where somebody speaks in a piece, and with which voice. Undefined for one that can't be heard. */
async function hearVoices(
  { signal, cut }: Recording,
  from: number,
  end: number,
): Promise<{ to: number; voices: Promise<Voices | undefined> }> {
  try {
    const sound = await cut(from, end);
    if (!sound) return { to: end, voices: Promise.resolve({ turns: [] }) };
    const { bytes: file, hasSides, timeOf, to } = sound;
    const toMilliseconds = (second: number) => Math.round((from + timeOf(second)) * 1000);
    const voices = hearPiece({ file, isLast: true, hasSides, isWordless: true }, { signal })
      .then(({ turns, isPhoneCall }) => {
        const moved = turns.map((turn) => ({
          ...turn,
          start: toMilliseconds(turn.start),
          end: toMilliseconds(turn.end),
        }));
        return { turns: moved, isPhoneCall };
      })
      .catch(() => undefined);
    return { to, voices };
  } catch (error) {
    if (!(error instanceof ModelFailure)) throw error;
    return { to: end, voices: Promise.resolve(undefined) };
  }
}

/** Time in which one person speaks, in milliseconds of the recording. */
type Stretch = Pick<HeardLine, 'start' | 'end' | 'who'>;

interface Spoken {
  /** Who speaks when. */
  stretches: Stretch[];
  voices: Talk['voices'];
  /** Where nothing could be heard. */
  unheard: Stretch[];
}

async function findSpoken(recording: Recording): Promise<Spoken> {
  const { duration, signal } = recording;
  const pieces: (Stretch & { voices: Promise<Voices | undefined> })[] = [];
  for (let from = 0; from < duration; ) {
    const { to, voices } = await hearVoices(recording, from, Math.min(duration, from + PIECE));
    pieces.push({ start: from * 1000, end: to * 1000, voices });
    if (pieces.length % MOST_AT_ONCE === 0) await voices;
    from = to;
  }
  const heard = await Promise.all(pieces.map(({ voices }) => voices));
  signal?.throwIfAborted();
  const turns = heard.flatMap((piece) => piece?.turns ?? []);
  // The words mean nothing.
  const toLine = (start: number, end: number, who?: Who) => ({ speaker: '', text: '-', start, end, who });
  const lines = turns.map(({ start, end, isSide, isGuest }) =>
    toLine(start, end, isGuest ? 'guest' : isSide ? 'member' : undefined),
  );
  const isPhoneCall = heard.some((piece) => piece?.isPhoneCall);
  const talk = await settleSpeakers(
    { lines, turns, isPhoneCall, until: duration, isTimeless: false },
    async ({ from, spoken }) =>
      spoken.map(({ start, end, person }) => toLine((from + start) * 1000, (from + end) * 1000, person)),
  );
  return { stretches: talk.lines, voices: talk.voices, unheard: pieces.filter((_, index) => !heard[index]) };
}

/** Longest line, in milliseconds, whose sentences have known places. Models that tell no times give one line a minute. */
const LONGEST_LINE = 30_000;

/** Sentences of a line. Their times follow from their lengths, since models tell no others. */
function splitLine(line: HeardLine): HeardLine[] {
  if (line.end - line.start > LONGEST_LINE) return [line];
  const sentences = line.text.match(/.+?(?:[.?!…]+["”’)]*(?=\s)|$)\s*/gs) ?? [line.text];
  const timeAt = (place: number) => line.start + ((line.end - line.start) * place) / line.text.length;
  let place = 0;
  return sentences.map((text) => {
    const start = timeAt(place);
    place += text.length;
    return { ...line, text: text.trim(), start: Math.round(start), end: Math.round(timeAt(place)) };
  });
}

const overlapOf = (one: Stretch, other: Stretch) =>
  Math.max(0, Math.min(one.end, other.end) - Math.max(one.start, other.start));

/** Share of the speech in a sentence that is one person's at least, for it to be theirs. */
const LEAST_SHARE = 0.7;

/** Whoever says a sentence; undefined where it may be either of two. */
function findSpeaker(line: HeardLine, stretches: Stretch[]): Who | undefined {
  const times = new Map<Who | undefined, number>();
  for (const stretch of stretches) {
    times.set(stretch.who, (times.get(stretch.who) ?? 0) + overlapOf(line, stretch));
  }
  const sum = [...times.values()].reduce((all, time) => all + time, 0);
  return [...times].find(([, time]) => sum > 0 && time >= LEAST_SHARE * sum)?.[0];
}

/** Least time for a word, in milliseconds: nobody speaks faster. */
const SHORTEST_WORD = 60;

/** Milliseconds by which the times of a line may be wrong. */
const MARGIN = 500;

/** Whether a model has invented a line, as such models do in silence: nobody spoke for as long as its words take. */
function isInvented({ text, start, end }: HeardLine, stretches: Stretch[]): boolean {
  const around = { start: start - MARGIN, end: end + MARGIN };
  const spoken = stretches.reduce((sum, stretch) => sum + overlapOf(around, stretch), 0);
  return spoken < text.split(/\s+/).length * SHORTEST_WORD;
}

/** Gives each sentence to whoever says it. What one person says stays one line. */
function partLine(line: HeardLine, stretches: Stretch[]): HeardLine[] {
  const parts: HeardLine[] = [];
  for (const sentence of splitLine(line)) {
    const who = findSpeaker(sentence, stretches);
    const last = parts.at(-1);
    if (last && last.who === who)
      parts.splice(-1, 1, { ...last, text: `${last.text} ${sentence.text}`, end: sentence.end });
    else parts.push({ ...sentence, who });
  }
  return parts;
}

/**
 * Tells who says the lines that another model has heard, by the voices in the recording, and leaves out those that it has
 * invented. Where no voices can be heard, they stay as they are.
 */
export async function tellSpeakers(recording: Recording, heard: HeardLine[]): Promise<Talk> {
  if (!heard.some(wasSaid)) return { lines: heard, voices: new Map() };
  const { stretches, voices, unheard } = await findSpoken(recording);
  const lines = heard.flatMap(({ isDoubted, ...line }) => {
    const isNear = ({ start, end }: Stretch) => start < line.end + MARGIN && end > line.start - MARGIN;
    if (!wasSaid(line) || unheard.some(isNear)) return line;
    const near = stretches.filter(isNear);
    return isDoubted && isInvented(line, near) ? [] : partLine(line, near);
  });
  return { lines, voices };
}
