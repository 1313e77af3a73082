import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { splitSentences } from '../../texts/html.ts';
import { wasSaid } from '../../transcripts/notices.ts';

/** Sentence of a talk, and who says it. */
export interface Spoken {
  /** Place of its line in the transcript. */
  line: number;
  /** Empty where speakers are not told apart. */
  speaker: string;
  isTeam: boolean;
  text: string;
}

/** Parts of a sentence that recognisers run together, as some write small letters only: "And your notice? 4 weeks." */
export const partSpoken = (text: string): string[] => text.split(/(?<=\p{L}{2}[.?!]) (?=[\p{Ll}\d])/u);

/** Sentence of a talk, with the place of its line in the transcript. */
interface TalkSentence {
  line: number;
  text: string;
}

export const sentencesOfTalk = (lines: TranscriptSegment[]): TalkSentence[] =>
  lines.flatMap((segment, line) =>
    wasSaid(segment) ? splitSentences(segment.text).map((text) => ({ line, text })) : [],
  );

/** Talk with some of its sentences, given by their places. Notices stay, and lines without a word go. */
export function keepSentences(
  lines: TranscriptSegment[],
  sentences: TalkSentence[],
  isKept: (place: number) => boolean,
): TranscriptSegment[] {
  const byLine = Map.groupBy(sentences.entries(), ([, { line }]) => line);
  return lines.flatMap((segment, line) => {
    if (!wasSaid(segment)) return [segment];
    const own = (byLine.get(line) ?? []).flatMap(([place, { text }]) => (isKept(place) ? [text] : []));
    return own.length > 0 ? [{ ...segment, text: own.join(' ') }] : [];
  });
}
