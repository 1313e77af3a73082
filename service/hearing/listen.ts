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

interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Sound between two seconds; undefined when there is none. */
  cut(from: number, to: number): Promise<(Pick<Cut, 'timeOf'> & { bytes: Uint8Array }) | undefined>;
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
 * Hears a recording with the model that comes with Noterra, piece by piece, and goes on where it was left. `keep` gets what
 * was heard after each piece. Where nothing was understood, a notice says why.
 */
export async function listen(
  { duration, cut }: Recording,
  heard: Heard,
  keep: (heard: Heard) => void,
): Promise<HeardLine[]> {
  let current = heard;
  while (current.until < duration) {
    const from = current.until;
    const isLast = from + PIECE + SHORTEST_REST > duration;
    const to = isLast ? duration : from + PIECE;
    const sound = await cut(from, to);
    if (!sound) {
      current = { ...current, until: to };
      continue;
    }
    const { timeOf } = sound;
    const piece = await hearIfPossible({ file: sound.bytes, isLast });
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
    keep(current);
  }
  const { lines, isUnclear } = current;
  if (lines.some(wasSaid) || (lines.length === 0 && !isUnclear)) return lines;
  return [notice(lines.length > 0 ? REFUSED_TRANSCRIPT : UNCLEAR, 0, duration)];
}
