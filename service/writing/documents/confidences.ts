import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { keepSentences, sentencesOfTalk } from '../reading/talk-sentences.ts';

/** Words of somebody who tells the recruiter what others needn't know: "My boss doesn't know yet." */
const CONFIDED =
  /\bnot a word to\b|\b(?:do not|don['’]t) (?:mention (?:it|that|this) to|tell) (?:anybody|anyone|her|him|my|the|them)(?= \w+[.,!?]|[.,!?])|\b(?:have|has)(?: not|n['’]t) told (?:anybody|anyone|her|him|my|them)\b|\b(?:do|does)(?: not|n['’]t) know (?:it |that )?yet\b/i;

/** Talk without what was told in confidence, which notes may hold, but nothing that others read. */
export function withoutConfidences(lines: TranscriptSegment[]): TranscriptSegment[] {
  if (!lines.some(({ text }) => CONFIDED.test(text))) return lines;
  const sentences = sentencesOfTalk(lines);
  return keepSentences(lines, sentences, (place) => !CONFIDED.test(sentences[place]!.text));
}
