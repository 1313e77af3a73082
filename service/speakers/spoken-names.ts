import { isEnglish, isKnownName } from '../texts/english-words.ts';
import { splitSentences } from '../texts/html.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { distance, soundsOf, soundsOfName } from '../vocabulary/sounds.ts';

/**
 * What somebody does with a name: says that it is theirs, greets whoever has it, asks for them, or speaks of them, who then
 * are hardly there.
 */
type Use = 'own' | 'greeting' | 'question' | 'mention';

/** Words in any letter case and with any apostrophe, as whole ones. */
const some = (words: string, after = '') =>
  new RegExp(`(?<!\\p{L})(?:${words.replaceAll("'", "['’]")})(?!\\p{L})${after}`, 'iu');

/** Small words with which a sentence begins. */
const SMALL =
  '(?:(?:ah|all ?right|alright|and|anyway|aye|but|cheers|fine|good|great|lovely|no|now|oh|okay|ok|perfect|right|so|sure|thanks|um|uh|well|yeah|yep|yes)[,.!]? )*';
const OPENING = new RegExp(`^${SMALL}$`, 'i');

const ENDS = /^(?:[,.!?]|$| (?:and|please)\b)/;
const FROM = /^ (?:again|at|calling|from|here|speaking|with)\b/i;
const IS_OF = /^ (?:calling )?(?:at|from|with)\b/i;
/** What stands before one's own name, whatever follows, and what does so where nothing else is said of that person. */
const IS_NAME = some("my name is|my name's", ' $');
const [SAYS_NAME, SAYS_WHO] = [
  some("i'm|i am|calls? me|called me", ' $'),
  some("this is|here is|it's", ' $'),
];
const IS_SPEAKING = /^,? (?:here|speaking)\b/i;
/** Who is introduced: "This is Olivia, she …". */
const IS_INTRODUCED = /^, (?:he|her|his|my|our|she|their|they|who|whose)\b/i;

const ASKS_FOR = some(
  "is it|is this|is that|you must be|you're|are you|(?:chat|speak|speaking|talk|talking|word) (?:to|with)|for|looking for|get hold of|reach",
  ' $',
);
const GREETS = new RegExp(
  `(?:^|[,.!?] )${SMALL}(?:hi|hiya|hello|hey|(?:good )?(?:morning|afternoon|evening)|good day|goodbye|bye|thanks|thank you|cheers|welcome|sorry)(?: (?:again|there|so much|very much))?,? $`,
  'i',
);
/** What follows a name that is called out, and a greeting behind it. */
const [CALLS, GREETS_BEHIND] = [
  /^(?:[.!?]?$|,| (?:how|tell|thanks|what|you|your)\b)/i,
  /^,? (?:good (?:morning|afternoon|evening)|hello|hey|hi|hiya|thanks)\b/i,
];

/** What is done with a name between two parts of a sentence. Undefined where it might be anything. */
function readUse(before: string, after: string): Use | undefined {
  if (/^['’]s\b/.test(after)) return 'mention';
  if (IS_NAME.test(before) || SAYS_NAME.test(before)) return 'own';
  if (SAYS_WHO.test(before) && (ENDS.test(after) || FROM.test(after)))
    return IS_INTRODUCED.test(after) ? 'mention' : 'own';
  const isAlone = OPENING.test(before) || GREETS.test(before) || before.endsWith(', ');
  if (IS_SPEAKING.test(after) && isAlone && !/\bno $/i.test(before)) return 'own';
  if (ASKS_FOR.test(before) && ENDS.test(after)) return 'question';
  if (GREETS.test(before)) return after.startsWith(' from ') ? 'own' : 'greeting';
  // "Callum! Are you sitting down?" "Olivia, hello." Or a greeting that was misheard: "By Olivia, …".
  const isFirst = OPENING.test(before);
  const isMisheard = !isFirst && /^\p{L}{1,5} $/u.test(before) && after.startsWith(',');
  if (isMisheard || (isFirst && (after === '!' || GREETS_BEHIND.test(after)))) return 'greeting';
  // Who calls out "So Daniel, …" may speak to him, or of him: "What did you think of him?"
  const isCalled = isFirst ? CALLS.test(after) : some('you|your').test(before) && /^[,.!?]?$/.test(after);
  return isCalled || (before.endsWith(', ') && ENDS.test(after)) ? undefined : 'mention';
}

const TITLE = /(?<!\p{L})(?:Dr|Miss|Mr|Mrs|Ms|Prof)\.? $/u;
const IS_TITLE = /^(?:Dr|Miss|Mr|Mrs|Ms|Prof)$/;
/** A word with a capital, and another one behind it. */
const CAPITALS = /(?<![\p{L}’'])\p{Lu}\p{L}+(?:[’'-]\p{Lu}\p{L}+)*/gu;
const SURNAME = /^ (\p{Lu}\p{L}+(?:[’'-]\p{Lu}\p{L}+)*)/u;

const wordsOf = (name: string) => name.toLowerCase().split(/\s+/);

/** Fewest letters of a short form, as in "Dan" for Daniel. */
const SHORT_FORM = 3;

interface SpokenName {
  first: string;
  /** What follows it, or the only name of somebody with a title. */
  last?: string;
  hasTitle: boolean;
  /** Whether somebody says for whom they speak: "It's Sarah from the dentist's." */
  isForOthers: boolean;
  /** Whether it is surely a name: "My name is Blessing." */
  isSure: boolean;
  /** Whether a sentence begins with it, so that any word has its capital. */
  isFirst: boolean;
  use: Use;
}

/** Difference between the sounds of two names, for each of them, up to which one may be the other misheard. */
const MISHEARD = 0.35;

function mayBeMisheard({ first, last }: SpokenName, name: string): boolean {
  const owns = wordsOf(name).map(soundsOf);
  return [first, last ?? first]
    .map(soundsOf)
    .every((heard) =>
      owns.some((own) => distance(heard, own) <= MISHEARD * Math.max(heard.length, own.length)),
    );
}

/** Sounds of names that were compared before. In a large team, the same hundreds are compared with each that is said. */
const knownSounds = new Map<string, string>();
const MOST_KNOWN = 10_000;

function soundsOfKnown(name: string): string {
  const known = knownSounds.get(name);
  if (known !== undefined) return known;
  if (knownSounds.size >= MOST_KNOWN) knownSounds.clear();
  const sounds = soundsOfName(name);
  knownSounds.set(name, sounds);
  return sounds;
}

const soundAlike = (one: string, other: string) =>
  one === other || soundsOfKnown(one) === soundsOfKnown(other);

/** Whether a spoken name is a person's. Half of it is enough. */
function fits({ first, last, hasTitle }: SpokenName, name: string): boolean {
  const [own = '', ...others] = wordsOf(name);
  const isLast = (word: string) => others.some((other) => soundAlike(word, other));
  if (hasTitle) return isLast(last ?? first);
  const isFirst = soundAlike(first, own) || (first.length >= SHORT_FORM && own.startsWith(first));
  return isFirst && (!last || others.length === 0 || isLast(last));
}

/** Whether a word is nobody's name, as "Hi" before one is. */
const isNobody = (word: string) =>
  GREETS.test(`${word} `) || (isEnglish(word.toLowerCase()) && !isKnownName(word));

function findNames(sentence: string): SpokenName[] {
  const names: SpokenName[] = [];
  let end = 0;
  for (const { 0: word, index } of sentence.matchAll(CAPITALS)) {
    if (index < end || IS_TITLE.test(word) || (index === 0 && isNobody(word))) continue;
    const hasTitle = TITLE.test(sentence.slice(0, index));
    const before = sentence.slice(0, index).replace(TITLE, '');
    const [surname = '', last] = SURNAME.exec(sentence.slice(index + word.length)) ?? [];
    const after = sentence.slice(index + word.length + surname.length);
    // Nobody is called by their full name.
    const use = readUse(before, after) ?? (surname ? 'mention' : undefined);
    if (!use) continue;
    names.push({
      first: word.toLowerCase(),
      last: last?.toLowerCase(),
      hasTitle,
      isForOthers: use === 'own' && IS_OF.test(after) && !SAYS_NAME.test(before),
      isSure: IS_NAME.test(before),
      isFirst: !before,
      use,
    });
    // "Hello Daniel" holds one name, not two.
    if (use !== 'mention') end = index + word.length + surname.length;
  }
  return names;
}

/** Whether a word is somebody's name, and not "There" or "Both". */
const isName = (word: string) =>
  word.length > 2 && (isKnownName(word[0]!.toUpperCase() + word.slice(1)) || !isEnglish(word));

const BEFORE_ANSWER = '^(?:(?:ah|oh|um|hello|hi|hiya|hey|yes|yeah|yep)[,.!]? )*';
/** How somebody answers who was asked for by their name, without a doubt or with one. */
const SAYS_ME = new RegExp(
  `${BEFORE_ANSWER}(?:speaking|that['’]s me|this is (?:s?he|her|him)|(?:you['’]re )?(?:speaking|talking) to (?:her|him))\\b`,
  'i',
);
const SAYS_YES = new RegExp(
  `${BEFORE_ANSWER}(?:yes|yeah|yep|yup|aye|it is|i am|you are|correct|indeed|hello|hi|hiya|hey|that['’]s right|(?:good )?(?:morning|afternoon|evening))\\b`,
  'i',
);
/** How somebody answers a greeting that is for another. Whatever else they say, they take it for theirs. */
const NOT_FOR_ME =
  /\bwrong (?:number|person)\b|(?:\bis|\bare|['’](?:s|re)) (?:away|off|out)\b|(?:\bis|\bare|['’](?:s|re))(?: not|n['’]t) (?:around|available|here|in)\b|\bnot here\b|\b(?:fetch|find|get) (?:her|him|them)\b|(?:\bi am|\bi['’]m|\bit['’]s|\bthis is) (?:her|his|their)\b/i;
/** How somebody answers whom a name doesn't belong to, and the characters in which they do. */
const SAYS_NO =
  /(?<!(?:this is|that['’]s|(?:speaking|talking) to) )\b(?:s?he|him|his|hers?|himself|herself)\b|\bwrong (?:number|person)\b|\b(?:hang|hold) on\b|\b(?:one|just a) (?:moment|second|sec)\b|^(?:(?:oh|sorry|um|hello|hi)[,.]? )*no[,.]/i;
const LONGEST_ANSWER = 60;

/** Who asks so is told a name, often without another word. */
const ASKS_WHO = some(
  "your (?:full )?name|who are you(?! \\p{L})|who am i (?:speaking|talking)|who i'm (?:speaking|talking)|who(?: is|'s) (?:calling|speaking|this)|who have i got|and you are",
);

/** Somebody whose name was said, whom nobody knows. */
const UNKNOWN = '?';

/** Lines with which somebody begins. Whoever isn't known says or hears their name there; later ones are of other people. */
const OPENING_LINES = 2;

/** What the names that are said in a talk tell of its voices. */
interface SpokenNames {
  /** Names that somebody says to be their own. Those of people who aren't known are "?". */
  own: Map<Who, string[]>;
  /** Names to which somebody answers, each as often as they do. */
  answered: Map<Who, string[]>;
  /** Names to which somebody doesn't answer. */
  refused: Map<Who, string[]>;
  /** Voices that speak for a company, as they say behind their name. */
  forOthers: Set<Who>;
  /** People who are spoken of. */
  mentioned: Set<string>;
}

/**
 * Finds who speaks by the names that are spoken: "This is Olivia", or "Hi Daniel" before somebody says "Hello", but not
 * "It's about Daniel". `expected` are those who most likely speak, so that a similar name may be theirs, misheard; it tells
 * nothing then.
 */
export function findSpokenNames(
  lines: readonly HeardLine[],
  expected: string[],
  others: string[] = [],
): SpokenNames {
  const spoken: SpokenNames = {
    own: new Map(),
    answered: new Map(),
    refused: new Map(),
    forOthers: new Set(),
    mentioned: new Set(),
  };
  const note = (names: Map<Who, string[]>, who: Who, name: string) =>
    names.set(who, [...(names.get(who) ?? []), name]);
  const openings = new Set(
    [...Map.groupBy(lines, ({ who }) => who).values()].flatMap((own) => own.slice(0, OPENING_LINES)),
  );
  /** Takes up what a voice does with a name; `reply` is what the next one says. */
  const read = (name: SpokenName, line: HeardLine, reply?: HeardLine) => {
    const who = line.who!;
    const called = [expected, others].map((people) => people.filter((one) => fits(name, one)));
    const [known = UNKNOWN, second] = called.find((people) => people.length > 0) ?? [];
    // Of two people with the same name, either may be meant.
    if (second) return;
    const isWord = !name.isSure && (name.isFirst || !isName(name.first));
    const isUnsure = isWord || !openings.has(line) || expected.some((one) => mayBeMisheard(name, one));
    if (known === UNKNOWN && isUnsure) return;
    if (name.isForOthers) spoken.forOthers.add(who);
    if (name.use === 'own') note(spoken.own, who, known);
    else if (name.use === 'mention') spoken.mentioned.add(known);
    else if (reply) {
      const start = reply.text.slice(0, LONGEST_ANSWER);
      const isAsked = name.use === 'question';
      const isTheirs = !(isAsked ? SAYS_NO : NOT_FOR_ME).test(start);
      if (!isTheirs) note(spoken.refused, reply.who!, known);
      else if (!isAsked) note(spoken.answered, reply.who!, known);
      else if (SAYS_ME.test(start)) note(spoken.own, reply.who!, known);
      else note(SAYS_YES.test(start) ? spoken.answered : spoken.refused, reply.who!, known);
    }
  };
  // "Martin Sowerby." is how some answer their phone.
  const [first] = lines;
  const name = [...expected, ...others].find((one) => first?.text.replace(/[.!]$/, '') === one);
  if (first?.who !== undefined && name?.includes(' ')) note(spoken.own, first.who, name);
  let [next, reply]: (HeardLine | undefined)[] = [];
  for (const line of lines.toReversed()) {
    if (line.who === undefined) continue;
    if (line.who !== next?.who) reply = next;
    next = line;
    for (const sentence of splitSentences(line.text))
      for (const name of findNames(sentence)) read(name, line, reply);
    const answer = reply && ASKS_WHO.test(line.text) ? findNames(`I'm ${reply.text}`) : [];
    if (answer[0]?.use === 'own') read(answer[0], reply!);
  }
  return spoken;
}
