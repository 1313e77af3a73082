import tokenizer from 'llama-tokenizer-js';
import { UNHEARD } from '../transcripts/notices.ts';

// The profanity filter, and how sentences begin.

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
  return decent.replace(BEGINNING, (letter) => letter.toUpperCase());
}
