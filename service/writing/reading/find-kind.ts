import { asksNothing } from './missing-words.ts';
import { type Prompt, PURPOSE, WHEN } from './prompt.ts';

/** Words of those who turn a candidate down. */
export const REJECTION =
  /\b(?:bad news|rejections?|unsuccessful|declines?(?! (?:an?|her|his|my|our|the) )|(?:declin|reject|turn(?:ing)? down)(?:e|ing)? (?:(?:an?|my|our|the) )?(?:applicants?|candidates?|her|him|people|some(?:body|one)|them)|(?:did)?(?:n['’]t| not) (?:get|got|getting) the (?:job|position|role))\b/i;

/** Words behind which something else is named: "feedback on an interview". */
const PHRASES = /[,;:.!?()\n·¶]|\b(?:about|and|at|for|from|in|of|on|that|to|who|with)\b/gi;

const blank = (words: string) => ' '.repeat(words.length);

/** Words that stand between a deed and what it is done with. */
const BETWEEN = /^(?:an?|for|her|his|my|next|of|our|the|their|this|to|your|.+['’]s)$/i;

/**
 * Whether what a prompt names is only part of what it is for, in words that nobody has understood: "offer withdrawal", "postpone an
 * interview". A "panel interview" is an interview.
 */
function isPartOfOther(rest: string): boolean {
  const [whole = ''] = rest.match(/[^,;:.!?()\n]*§[^,;:.!?()\n]*/) ?? [];
  // "Questions on the motivation for an interview"
  const phrase = whole.replace(/\b(?:about|on) .*? (?=(?:at|for|in)\b.*§)/i, '');
  const [before = [], [next = ''] = []] = phrase.split(PURPOSE).map((words) => words.trim().split(/\s+/));
  if (/^\p{L}/u.test(next) && !asksNothing(next)) return true;
  return BETWEEN.test(before.at(-1) ?? '') && !before.every(asksNothing);
}

/**
 * Takes out the words that name a kind: those in the first phrase that has any, and of several the last, as an "interview debrief"
 * is no interview. Undefined where the prompt names none, or something else that is done with it.
 */
export function takeKind<Kind extends { words: RegExp }>(prompt: Prompt, kinds: Kind[]): Kind | undefined {
  for (const text of [prompt.rest.replace(WHEN, blank), prompt.rest]) {
    const phrases = text.replace(PHRASES, (words) => '\n'.repeat(words.length)).matchAll(/[^\n]+/g);
    for (const { 0: phrase, index: start } of [...phrases, { 0: text, index: 0 }]) {
      const found = kinds.flatMap((kind) => {
        const { 0: words = '', index = 0 } = kind.words.exec(phrase) ?? {};
        return words ? [{ kind, words, index, end: index + words.length }] : [];
      });
      const last = Math.max(...found.map(({ end }) => end));
      const best = found.find(({ end }) => end === last);
      if (!best) continue;
      const whole = prompt.rest;
      prompt.put(PURPOSE, start + best.index, best.words.length);
      if (!isPartOfOther(prompt.rest)) return best.kind;
      prompt.rest = whole;
      return undefined;
    }
  }
  return undefined;
}
