import { asksNothing, findMissing } from './missing-words.ts';
import { DENIES, IS_CLAUSE, PEOPLE, type Prompt, PURPOSE, UNDERSTOOD, WHEN } from './prompt.ts';
import { isUsual } from './topics.ts';

/** Words of those who turn a candidate down. */
export const REJECTION =
  /\b(?:bad news|rejections?|unsuccessful|(?:declin|reject|turn(?:ing)? down)(?:e|ing)?\b(?! (?:an?|her|his|my|our|the|their)\b(?! (?:\w+ )?(?:applica|candidate)))|(?:did)?(?:n['’]t| not) (?:get|got|getting) the (?:job|position|role))\b/i;

/** Words behind which something else is named: "feedback on an interview", but not "summary of the candidate". */
const PHRASES =
  /[,;:.!?()\n·¶]|\b(?:about|and|as|at|for|from|in|of(?! (?:\w+ )?candidates?\b)|on|that|to|who|with)\b/gi;

const blank = (words: string) => ' '.repeat(words.length);

/** Words that stand between a deed and what it is done with, and those that go on behind that. */
const [BETWEEN, GOES_ON] = [
  /^(?:an?|another|at|for|her|his|in|my|next|of|on|our|the|their|this|to|with|your|.+['’]s)$/i,
  /^(?:got|has|is|was|were)$/i,
];

/**
 * Whether what a prompt names is only part of what it is for, in words that nobody has understood: "offer withdrawal", "postpone an
 * interview". A "panel interview" is an interview.
 */
function isPartOfOther(rest: string): boolean {
  const [whole = ''] = rest.match(/[^,;:.!?()\n]*§[^,;:.!?()\n]*/) ?? [];
  // "Account review with a client: time to hire"
  const earlier = rest.slice(0, rest.indexOf(whole)).replace(WHEN, blank);
  if (!earlier.split(/[\s,;:.!?()·]+/).every(asksNothing)) return true;
  // "Questions on the motivation for an interview"
  const phrase = whole.replace(/\b(?:about|on) .*? (?=(?:at|for|in)\b.*§)/i, '');
  const [before = [], [next = ''] = []] = phrase.split(/§+/).map((words) => words.trim().split(/\s+/));
  const asks = (word: string) => !asksNothing(word) || /^(?:accept|confirm|cover$|send)/i.test(word);
  if (/^\p{L}/u.test(next) && (asks(next) || GOES_ON.test(next))) return true;
  const isOfKind = before.findLastIndex((word) => !asks(word));
  // "Pre-interview chat", "to book interviews"
  if (before.at(-1)?.endsWith('-')) return true;
  if (before[isOfKind] === 'to' && isOfKind < before.length - 1) return true;
  return BETWEEN.test(before[isOfKind] ?? '') && before.slice(0, isOfKind).some(asks);
}

/** Somebody whom the first phrase names behind some words, such as "with", in words that nobody has understood: "the chair of the board". */
export function findStranger(rest: string, lead: string, text = ''): string | undefined {
  const [who = ''] =
    new RegExp(
      `(?<=\\b(?:${lead}) ).+?(?=$| (?:about|after|and|at|before|for|in|of|on|that|to|who|which|whose|with)\\b)`,
      'i',
    ).exec(rest.split(/[,;:.!?()\n]/)[0]!) ?? [];
  // "With salary and notice"
  const isTopic = !/^(?:an?|my|our|the) /i.test(who) && isUsual(who);
  return /[·§¶]/.test(who) || isTopic ? undefined : findMissing({ rest: who }, text)[0];
}

/**
 * Takes out the words that name a kind: those in the first phrase that has any, and of several the last, as an "interview debrief"
 * is no interview. Undefined where the prompt names none, something else that is done with it, or something else before it, or where
 * the same words mean different things to different people.
 */
export function takeKind<Kind extends { words: RegExp; sides?: string[] }>(
  prompt: Prompt,
  kinds: Kind[],
): Kind | undefined {
  // "Follow-up after no reply"
  if (prompt.rest.match(WHEN)?.some((words) => DENIES.test(words))) return undefined;
  // What stands behind "about" is a topic, and no kind.
  const timeless = prompt.rest.replace(WHEN, blank).replace(/\babout\b[^.!?\n]*/gi, blank);
  const phrases = timeless.replace(PHRASES, (words) => '\n'.repeat(words.length)).matchAll(/[^\n]+/g);
  for (const { 0: phrase, index: start } of [...phrases, { 0: timeless, index: 0 }]) {
    const found = kinds.flatMap((kind) => {
      const { 0: words = '', index = 0 } = [...phrase.matchAll(new RegExp(kind.words, 'gi'))].at(-1) ?? {};
      return words ? [{ kind, words, index, end: index + words.length }] : [];
    });
    const last = Math.max(...found.map(({ end }) => end));
    const [best, ...others] = found.filter(({ end }) => end === last);
    if (!best) continue;
    const isOther = ({ kind }: typeof best) => kind.sides?.[0] && kind.sides[0] !== best.kind.sides?.[0];
    if (best.kind.sides?.[0] && others.some(isOther)) return undefined;
    const whole = prompt.rest;
    prompt.put(PURPOSE, start + best.index, best.words.length);
    if (!isPartOfOther(prompt.rest)) return best.kind;
    prompt.rest = whole;
    return undefined;
  }
  return undefined;
}

const DEED = new RegExp(
  `(?<!\\b(?:how|what|when|where)\\b.*|\\b(?:has|needs|wants) )\\bto (?!(?:an?|all|another|any|each|every|his|my|our|some|the|their|these|this|those|your|${PEOPLE})\\b)(?=\\p{Ll})[^.;:!?\\n§¶]+|^(?:[Aa]pologi[sz]e|[Aa]sk|[Cc]ongratulate|[Ee]xplain|[Oo]ffer(?= (?:an?|her|him|the|them) )|[Pp]resent|[Tt]ell|[Ww]ish) [^.;:!?\\n§¶]+`,
  'u',
);

/** Takes out what a call or a letter is for, in the words of its prompt: "call him to apologise". */
export function takeDeed(prompt: Prompt): string | undefined {
  const { 0: words = '', index = 0 } = DEED.exec(prompt.rest) ?? {};
  const before = prompt.rest.slice(0, index);
  if (!words || IS_CLAUSE.test(before) || !before.split(/\s+/).every(asksNothing)) return undefined;
  return prompt.put(UNDERSTOOD, index, words.length).replace(/^to /, '').trim();
}
