import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { partUnwritten } from '../writing/reading/unwritten.ts';

/** Stands for words that were only guessed, so that nobody takes what follows for the answer. It is a gap in documents. */
const UNCLEAR = '[unclear]';

/**
 * Parts a talk into what other texts may tell and what somebody asked to leave out. Of guessed words, only the transcript tells:
 * quotes would reach people's records.
 */
export function partTalk(lines: TranscriptSegment[]): ReturnType<typeof partUnwritten> {
  const { speechData, unwritten } = partUnwritten(lines);
  return {
    speechData: speechData.map((line) => (line.isUnclear ? { ...line, text: UNCLEAR } : line)),
    unwritten,
  };
}
