import type { Cut } from '../recordings/cut-recording.ts';
import { type Heard, type HeardLine, toSegment } from '../writing/hear-recording.ts';
import { ModelFailure } from '../writing/model-server.ts';
import { notice, PART_REFUSED, REFUSED_TRANSCRIPT, wasSaid } from '../writing/notices.ts';
import { hearPiece } from './ears.ts';
import type { HeardSound, Piece } from './hear-sound.ts';
import { knownVoices, settleSpeakers, type Talk } from './settle-speakers.ts';

/** Seconds of a piece. Other recordings wait for one, and its sound takes memory. */
const PIECE = 60;

/** Shortest rest, in seconds, that is a piece of its own. */
const SHORTEST_REST = 15;

const UNCLEAR =
  'This recording has no transcript: nobody speaks English in it, or not clearly enough. For other languages, Noterra needs a server that recognises speech.';

/** New sound, in seconds, for which it is worth to hear a recording that still grows. */
const LEAST_NEW = 15;

interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Whether more is being recorded. Recordings that are whole come first then. */
  isGrowing?: boolean;
  /** Ends the waiting for a turn, once somebody else goes on or nobody waits any more. */
  signal?: AbortSignal;
  /** Sound between two seconds; undefined when there is none. */
  cut(
    from: number,
    to: number,
  ): Promise<(Pick<Cut, 'timeOf' | 'hasSides' | 'to'> & { bytes: Uint8Array }) | undefined>;
}

/** What was heard of a piece; undefined when it can't be read. */
async function hearIfPossible(
  piece: Piece,
  { isGrowing, signal }: Recording,
): Promise<HeardSound | undefined> {
  try {
    return await hearPiece(piece, { isPatient: isGrowing, signal });
  } catch (error) {
    if (error instanceof ModelFailure && !error.isPassing) return undefined;
    throw error;
  }
}

const toLines = ({ lines }: HeardSound, from: number, timeOf: Cut['timeOf']): HeardLine[] =>
  lines.map(({ start, end, text, who }) => ({
    ...toSegment(from, { start: timeOf(start), end: timeOf(end), text }),
    who,
  }));

/**
 * Hears a recording with the model that comes with Noterra, piece by piece, and goes on where it was left. One that grows is
 * heard up to a pause near its end. `keep` gets what was heard after each piece.
 */
export async function hearNew(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
  const { duration, isGrowing = false, cut } = recording;
  let current = heard;
  while (isGrowing ? current.until + LEAST_NEW < duration : current.until < duration) {
    const from = current.until;
    const isRest = from + PIECE + SHORTEST_REST > duration;
    const end = isRest ? duration : from + PIECE;
    const sound = await cut(from, end);
    if (!sound) {
      current = { ...current, until: end };
      continue;
    }
    const { timeOf, hasSides, to } = sound;
    // Another kind of sound follows none that was broken off.
    const isLast = to < end || (isRest && !isGrowing);
    const { bytes: file } = sound;
    const piece = await hearIfPossible({ file, isLast, hasSides, known: knownVoices(current) }, recording);
    const lines = piece ? toLines(piece, from, timeOf) : [notice(PART_REFUSED, from, to)];
    const toMilliseconds = (second: number) => Math.round((from + timeOf(second)) * 1000);
    const turns = piece?.turns.map(({ start, end, voices }) => ({
      start: toMilliseconds(start),
      end: toMilliseconds(end),
      voices,
    }));
    current = {
      ...current,
      lines: [...current.lines, ...lines],
      turns: [...(current.turns ?? []), ...(turns ?? [])],
      isUnclear: current.isUnclear || piece?.isUnclear,
      until: isLast || !piece?.until ? to : from + timeOf(piece.until),
    };
    await keep(current);
  }
  return current;
}

/** Hears all that is left of a recording, and settles who speaks. Where nothing was understood, a notice says why. */
export async function listen(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Talk> {
  const whole = await hearNew(recording, heard, keep);
  const { lines, isUnclear } = whole;
  if (!lines.some(wasSaid)) {
    const isSilent = lines.length === 0 && !isUnclear;
    const reason = lines.length > 0 ? REFUSED_TRANSCRIPT : UNCLEAR;
    return { lines: isSilent ? [] : [notice(reason, 0, recording.duration)], voices: [] };
  }
  return settleSpeakers(whole, async (from, to, spoken) => {
    const sound = await recording.cut(from, to);
    const piece = sound && (await hearIfPossible({ file: sound.bytes, isLast: true, spoken }, recording));
    return piece && toLines(piece, from, sound.timeOf);
  });
}
