import tokenizer from 'llama-tokenizer-js';
import { UNHEARD } from '../transcripts/notices.ts';

// The profanity filter, how sentences begin, ranges, and words that nobody writes like the model any more.

/**
 * Obscene words, in all their forms. They are said rarely in such talks, and hurt where nobody has said them, so that they are
 * written only if they were heard clearly.
 */
const OBSCENE =
  /\b(?:\p{L}*(?:fuck|shit(?!ak))\p{L}*|(?:bitch|cunt|damn|piss|porn|slut|twat|wank|whore)\p{L}*|(?:arse|ass|cock|dick|fag|prick|tit)(?:e?s|head\p{L}*|hole\p{L}*|suck\p{L}*|got\p{L}*)?|bastards?|bollocks|crap|nigg(?:a|er)s?|puss(?:y|ies))\b/giu;

/**
 * Beginning of a sentence, which the model writes small behind some words: "Great! so when could you start?" None follows the
 * full stop of "ACME Inc. for two years".
 */
const BEGINNING = /(?<=\p{L}{2}[.?!] )(?<!\b(?:approx|Co|Corp|etc|Inc|Ltd|vs)\. )\p{Ll}/gu;

/** "Between ninety thousand and a hundred and ten thousand", which the model mostly writes as one number. */
const JOINED_RANGE = /\b(between \p{Sc}?\d\d),(1\d\d,000)\b/giu;

/** "A hundred and eighty thousand", of which the model often writes two numbers: "100 and 80,000". */
const PARTED_HUNDRED = /(?<!\b(?:between|from) )\b100 and (\d\d?),?000\b/gi;

/** "Fifty eight an hour", which the model writes as "58.000 hour". */
const JOINED_HOUR = /(?<=\b\d\d)\.000(?= hour\b)/g;

/** The hyphen of "to-day" and "to-morrow", which old books have; not that of "day-to-day". */
const OLD_HYPHEN = /(?<=(?<!-)\bto)-(?=(?:day|morrow|night)\b)/gi;

/** Text of some tokens, with a gap for each obscene word of which one isn't clear. */
export function writeDecently(tokens: number[], areClear: boolean[]): string {
  const write = (some: number[]) => tokenizer.decode(some, false, false);
  const decent = write(tokens).replace(OBSCENE, (word, place: number) => {
    const isOwn = (index: number) => {
      const [start, end] = [index, index + 1].map((count) => write(tokens.slice(0, count)).length);
      return start! < place + word.length && end! > place;
    };
    return tokens.every((_, index) => areClear[index] || !isOwn(index)) ? word : UNHEARD;
  });
  return decent
    .replace(OLD_HYPHEN, '')
    .replace(BEGINNING, (letter) => letter.toUpperCase())
    .replace(JOINED_HOUR, ' an')
    .replace(JOINED_RANGE, '$1,000 and $2')
    .replace(PARTED_HUNDRED, (_, thousands: string) => `1${thousands.padStart(2, '0')},000`);
}
