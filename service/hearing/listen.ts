import type { Cut } from '../recordings/cut-recording.ts';
import { type Heard, type HeardLine, toSegment } from '../writing/hear-recording.ts';
import { ModelFailure } from '../writing/model-server.ts';
import { notice, PART_REFUSED, REFUSED_TRANSCRIPT, wasSaid } from '../writing/notices.ts';
import { hearPiece, type Piece } from './ears.ts';
import type { HeardSound } from './hear-sound.ts';

/** Seconds of a piece. Other recordings wait for one, and its sound takes memory. */
const PIECE = 60;

/** Shortest rest, in seconds, that is a piece of its own. */
const SHORTEST_REST = 15;

const UNCLEAR =
  'This recording has no transcript: nobody speaks English in it, or not clearly enough. For other languages, Noterra needs a server that recognises speech.';

/** New sound, in seconds, for which it is worth to hear a recording that still grows. */
const LEAST_NEW = 30;

export interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Whether more is being recorded. Recordings that are whole come first then. */
  isGrowing?: boolean;
  /** Sound between two seconds; undefined when there is none. */
  cut(
    from: number,
    to: number,
  ): Promise<(Pick<Cut, 'timeOf' | 'hasSides' | 'to'> & { bytes: Uint8Array }) | undefined>;
}

/** What was heard of a piece; undefined when it can't be read. */
async function hearIfPossible(piece: Piece): Promise<HeardSound | undefined> {
  try {
    return await hearPiece(piece);
  } catch (error) {
    if (error instanceof ModelFailure && !error.isPassing) return undefined;
    throw error;
  }
}

/**
 * Hears a recording with the model that comes with Noterra, piece by piece, and goes on where it was left. One that grows is
 * heard up to a pause near its end. `keep` gets what was heard after each piece.
 */
export async function hearNew(
  { duration, isGrowing = false, cut }: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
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
    const piece = await hearIfPossible({ file: sound.bytes, isLast, hasSides });
    const lines = piece
      ? piece.lines.map(({ start, end, text, who }) => ({
          ...toSegment(from, { start: timeOf(start), end: timeOf(end), text }),
          who,
        }))
      : [notice(PART_REFUSED, from, to)];
    current = {
      ...current,
      lines: [...current.lines, ...lines],
      isUnclear: current.isUnclear || piece?.isUnclear,
      until: isLast || !piece?.until ? to : from + timeOf(piece.until),
    };
    await keep(current);
  }
  return current;
}

/** Hears all that is left of a recording. Where nothing was understood, a notice says why. */
export async function listen(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<HeardLine[]> {
  const { lines, isUnclear } = await hearNew(recording, heard, keep);
  if (lines.some(wasSaid) || (lines.length === 0 && !isUnclear)) return lines;
  return [notice(lines.length > 0 ? REFUSED_TRANSCRIPT : UNCLEAR, 0, recording.duration)];
}
