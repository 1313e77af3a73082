import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { keepSentences, sentencesOfTalk } from '../reading/talk-sentences.ts';

/** Words of somebody who tells the recruiter what others needn't know: "My boss doesn't know yet." */
const CONFIDED =
  /\b(?:no idea that I|nobody (?:at work |else )?knows|not a word to)\b|(?:\bnot|n['’]t) (?:(?:mention|tell|told) (?:(?:it|that|this) to )?(?:anybody|anyone|her|him|my|the|them)|know (?:\w+ )?yet)\b/i;

/** Talk without what was told in confidence, which notes may hold, but nothing that others read. */
export function withoutConfidences(lines: TranscriptSegment[]): TranscriptSegment[] {
  if (!lines.some(({ text }) => CONFIDED.test(text))) return lines;
  const sentences = sentencesOfTalk(lines);
  return keepSentences(lines, sentences, (place) => !CONFIDED.test(sentences[place]!.text));
}
