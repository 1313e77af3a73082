import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { type Heard, type Recording, toSegment } from '../writing/hear-recording.ts';
import { hearPiece } from './ears.ts';

/** Seconds of a piece. Other recordings wait for one, and its sound takes memory. */
const PIECE = 60;

/** Shortest rest, in seconds, that is a piece of its own. */
const SHORTEST_REST = 15;

/**
 * Hears a recording with the model that comes with Noterra, piece by piece, and goes on where it was left. `keep` gets what
 * was heard after each piece.
 */
export async function listen(
  { duration, cut }: Recording,
  heard: Heard,
  keep: (heard: Heard) => void,
): Promise<TranscriptSegment[]> {
  let current = heard;
  while (current.until < duration) {
    const from = current.until;
    const isLast = from + PIECE + SHORTEST_REST > duration;
    const to = isLast ? duration : from + PIECE;
    const sound = await cut(from, to);
    const piece = sound && (await hearPiece({ file: sound.bytes, isLast }));
    // A video's sound may begin later than its picture.
    const start = from + (sound?.start ?? 0);
    const lines = (piece?.lines ?? []).map((line) => toSegment(start, line));
    const until = isLast || !piece?.until ? to : start + piece.until;
    current = { ...current, lines: [...current.lines, ...lines], until };
    keep(current);
  }
  return current.lines;
}
