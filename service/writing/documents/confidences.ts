import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { keepSentences, sentencesOfTalk } from '../reading/talk-sentences.ts';

/** Words of somebody who tells the recruiter what others needn't know: "My boss doesn't know yet." */
const CONFIDED =
  /\b(?:no idea that I|nobody (?:at work |else )?knows|not a word to)\b|(?:\bnot|n['’]t) (?:(?:mention|tell|told) (?:(?:it|that|this) to )?(?:anybody|anyone|her|him|my|the|them)|know (?:\w+ )?yet)\b/i;

const NUMBER = `(?:${NUMBER_WORD}|[£$€]?\\d[\\d,.]*k?)`;
/** Words of somebody who tells what they were or are paid: "I came in on forty eight." What is counted has its name behind it. */
const PAID = new RegExp(
  `\\b(?:earn\\w*|got|on|paid|pays?|salary|up to|wages?)(?: (?:about|around|at|just|me|nearly|of|only|over|to|us|was))* ${NUMBER}(?:(?: |-| and )${NUMBER})*(?: (?:a|an|per|grand|k|euros?|dollars?|pounds?|when|then|there|after|at|and|in|plus|with|as|before|now)\\b|[,.;!?]|$)`,
  'i',
);

const without = (lines: TranscriptSegment[], words: RegExp): TranscriptSegment[] => {
  if (!lines.some(({ text }) => words.test(text))) return lines;
  const sentences = sentencesOfTalk(lines);
  return keepSentences(lines, sentences, (place) => !words.test(sentences[place]!.text));
};

/** Talk without what was told in confidence, which notes may hold, but nothing that others read. */
export const withoutConfidences = (lines: TranscriptSegment[]) => without(lines, CONFIDED);

/** Talk for whatever doesn't ask for pay. Of any time, it is nobody else's business. */
export const withoutPay = (lines: TranscriptSegment[]) => without(lines, PAID);
