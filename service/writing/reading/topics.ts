import { readCategory } from '../sorting/read-talk.ts';
import { asksNothing, namesNothing } from './missing-words.ts';
import { DENIES, IS_CLAUSE, PEOPLE, type Prompt, TOPIC } from './prompt.ts';

/** What a text is to be about, as its prompt names it. */
export interface Topic {
  name: string;
  /** Whether it comes at the end. */
  isLast: boolean;
}

const BETWEEN = /(\s*(?:[,;:.](?!\d)|[!?()\n·§]|\s[+&/–-]\s|\b(?:and|as well as|plus|then)\b)\s*)/i;

/** Words behind which a topic stands. */
const LEAD = new RegExp(
  `^(?<before>|.*?\\b)(?:about|attach(?:ing)?|check(?:ing)?(?= (?:her|his|if|the|their|whether)\\b)|discuss(?:ing)?|ask(?:ing)?(?: (?:(?:an?|my|our|the) )?${PEOPLE})?(?: (?:about|for))?|confirm(?:ing)?|cover(?:ing|s)?(?! (?:letter|sheet))|find out|incl(?:ud(?:e|es|ing))?|know|mention(?:ing|s)?|regarding|(?<weak>on(?! site| top)|with))\\s+(?<name>.+)$`,
  'i',
);

/** Words before a name that don't belong to it, and what may follow it. */
const BEFORE_NAME =
  /^(?:(?:[–-]|about|an?|any|as|her|his|just|list|my|only|our|questions|some|the|their|your) )+/i;
const AFTER_NAME = new RegExp(
  ` (?:first|last|on top|only|please|(?:call|chat|conversation|meeting|session|talk)s?|(?:at|for|to|with) (?:(?:an?|my|our|the) )?${PEOPLE}\\b.*)$`,
  'i',
);

/** End of a name whose last words were understood already. */
const OPEN_END = /(?: (?:about|for|of|on|to|with))?(?: (?:an?|my|our|the))?(?: new)?$/;

/** Questions that a prompt has ready: "can she drive", and "why he left". */
export const IS_DIRECT =
  /^(?:can|could|did|do|does|has|have|is|was|will|would) (?:he|she|they|the candidate)\b/i;
const IS_INDIRECT = /^(?:how|if|what|when|where|whether|which|who|why) |^(?:by when|since when|how|why)$/i;
export const isQuestion = (name: string): boolean => IS_DIRECT.test(name) || IS_INDIRECT.test(name);

/** Words that tell how a text is to be, or what is to be done with it, and name nothing in it. */
const NO_TOPIC =
  /^(?:at|for|from|in|of|to)\b|\b(?:be|brief|bullets?|casual|formal|headings?|e-?mail|honest|informal|is|jokes?|letter|lines|notes?|pages?|positive|same|sections?|sentences|sorry|style|that|tone|urgent|warm|who|words)\b/i;
/** Name that nobody doubts in a list: "typing speed", but not "we met four people". */
const IS_SHORT = /^(?!.*\b(?:I|our|we|you)\b)[^\d\s]+(?: [^\d\s]+){0,2}$/i;
/** Things that a list can name, and are else a way to write or talk. */
const IS_CONTACT = /^(?:e-?mail|introductions?|phone)\b/i;
const IS_PERSON =
  /(?:^| )(?:applicant|candidate|client|customer|employee|graduate|hiring manager|student|temp|him|somebody|someone|them|us)s?(?:$| (?:for|to|who)\b)/i;

const [LONGEST_NAME, MOST_WORDS] = [60, 6];

/** Least chance that words which nothing leads to are what recruiters speak about. */
const LEAST_SURE = 0.95;
export const isUsual = (name: string): boolean =>
  readCategory(name).subjects.some((chance) => chance > LEAST_SURE);

const isTopic = (name: string) =>
  isQuestion(name) ||
  (/\p{L}/u.test(name) &&
    name.length > 1 &&
    name.length <= LONGEST_NAME &&
    name.split(' ').length <= MOST_WORDS &&
    !NO_TOPIC.test(name) &&
    !IS_PERSON.test(name) &&
    !name.split(' ').every(namesNothing));

const CONVERSATION = /\b(?:call|chat|conversation|meeting|session|talk)\b/i;

/** Whether words are a topic that nothing leads to. The first of a prompt name the text: "salary talk", "GDPR consent". */
const isAlone = (name: string, phrase: string, place: number) =>
  isQuestion(name)
    ? /^(?!.*\bI\b).*\b(?:he|she|they|the candidate)\b/i.test(name)
    : isUsual(name) && !/\b(?:i|we|you)\b/i.test(name) && (place > 0 || CONVERSATION.test(phrase));

/** Reads what a phrase names, whether something leads to it, and what stands before that. `next` is the sign behind the phrase. */
function readPhrase(phrase: string, next: string): { name: string; isLed: boolean; before: string } {
  // "Who to ask for", but "How do I ask about a gap"
  const isWhole = isQuestion(phrase.trim()) && !/\b(?:I|we)\b/i.test(phrase);
  const { before = '', weak, name: found } = (!isWhole && LEAD.exec(phrase)?.groups) || {};
  // "A client whose driver quit on day two", "conflict with relatives"
  const isOpen = before.replace(/[·§¶]/g, ' ').split(/\s+/).every(asksNothing);
  const led = weak && (IS_CLAUSE.test(before) || !isOpen) ? undefined : found;
  const words = (led ?? phrase).replace(BEFORE_NAME, '').trim();
  if (isQuestion(words)) return { name: words, isLed: led !== undefined, before };
  // "Two open vacancies" name no topic, but the "salary for an interview" does.
  const [own = '', ...ofNext] = words.split(/ (?:at|for|in) /);
  const isOfNext = /^\s*§/.test(next);
  const whole = isOfNext ? (ofNext.length > 0 ? own : '') : words;
  const short = whole.replace(AFTER_NAME, '');
  const name = short !== whole || /[·§]/.test(next) ? short.replace(OPEN_END, '') : short;
  return { name, isLed: led !== undefined, before };
}

/** Takes out what a text is to be about: what "about" or the like leads to, whatever stands beside it, and usual subjects. */
export function takeTopics(prompt: Prompt, isWanted: (name: string) => boolean = () => true): Topic[] {
  const topics: Topic[] = [];
  const parts = prompt.rest.split(BETWEEN);
  let [isList, isDenied] = [false, false];
  for (let place = 0; place < parts.length; place += 2) {
    const [sign = '', phrase = '', next = ''] = [parts[place - 1], parts[place], parts[place + 1]];
    const { name, isLed, before } = readPhrase(phrase, next);
    if (/[.!?\n]/.test(sign)) [isList, isDenied] = [false, false];
    if (/:|\s[–-]\s/.test(sign)) isList = true;
    isDenied = DENIES.test(phrase) || (isDenied && !isLed);
    const isListed = /,/.test(sign) && /,|and/.test(next) && IS_SHORT.test(name);
    const isNamed = isTopic(name) || ((isList || isListed) && IS_CONTACT.test(name));
    if (isDenied || !isNamed || !isWanted(name)) continue;
    // "Must ask: weekends"
    const isFree = !/:/.test(next) && (isList || isListed || isAlone(name, phrase, place));
    if (!isLed && !isFree) continue;
    isList = true;
    topics.push({ name, isLast: /\b(?:close|end|finish) $/i.test(before) });
    parts[place] = phrase.replace(name, TOPIC);
  }
  prompt.rest = parts.join('');
  return topics;
}

const IS_ALL =
  /\b(?:just|only|nothing but|exclusively)(?: (?:about|an?|ask|for|her|his|on|questions|the|their))* ¶|¶ (?:only|alone)\b|\bnothing else\b/i;

/** Whether a prompt wants nothing but its topics: "just pay and shifts", "pay only". */
export const areTopicsAll = (prompt: Prompt): boolean => prompt.take(IS_ALL) !== undefined;
