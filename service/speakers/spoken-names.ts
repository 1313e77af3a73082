import { isEnglish, isKnownName } from '../texts/english-words.ts';
import { splitSentences } from '../texts/html.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { distance, soundsOfName } from '../vocabulary/sounds.ts';

/**
 * What somebody does with a name: says that it is theirs, and maybe where they work, greets or asks for whoever has it, or
 * speaks of them, who then are hardly there. Who calls out "So Daniel, …" may speak to him, or of him, which is unclear.
 */
type Use = 'own' | 'work' | 'greeting' | 'mention' | 'unclear';

/** Where something begins, with the small words that may stand there. */
const START =
  '[,.!?] (?:(?:ah|all right|alright|and|but|good|great|no|now|oh|okay|ok|right|so|well|yeah|yes)[,.!]? )*';
/** Greetings, and "high" and "by", as they are misheard. */
const GREETING =
  '(?:hi|high|hiya|by|hello|hey|(?:good )?(?:morning|afternoon|evening)|bye|thanks|thank you|cheers|welcome|sorry)(?: (?:again|there))?';
const END = '(?:$|[,.!?]| (?:again|and|calling|here|please|speaking)\\b)';

/** Uses of a name, which is "@", by the words around it. The first one counts, and else it is mentioned. */
const USES = (
  [
    ['mention', "@'s"],
    ['own', "\\b(?:my name is|my name's|i'm|i am|call me) @"],
    ['work', `(?:\\b(?:this is|it's) |${START}(?:${GREETING},? )?)@ (?:at|from|with)\\b`],
    ['own', `\\b(?:this is|it's) @(?!, (?:he|her|his|my|our|she|their|they|who|whose)\\b)${END}`],
    ['own', `${START}(?:${GREETING},? )?@,? (?:here|speaking)\\b`],
    ['greeting', `${START}(?:${GREETING},? @|@(?:!$|,? ${GREETING}\\b))`],
    [
      'greeting',
      `\\b(?:is this|is that|must be|you're|are you|i(?:'d like to)? (?:speak|talk)(?:ing)? (?:to|with)) @${END}`,
    ],
    ['unclear', `${START}@(?:$|[,.!?])`],
  ] as [Use, string][]
).map(([use, words]) => [use, new RegExp(words.replaceAll("'", "['’]"), 'i')] as const);

/** Characters on each side of a name that tell its use. */
const NEAR = 60;

interface SpokenName {
  /** Missing behind a title, as in "Mrs Hill". */
  first?: string;
  last?: string;
  /** Whether it may be any word, which has its capital since a sentence begins with it. */
  isWord: boolean;
  use: Use;
}

const WORD = "(\\p{Lu}\\p{L}+(?:[’'-]\\p{Lu}\\p{L}+)*)";
const NAME = new RegExp(`(?<![\\p{L}’'])((?:Dr|Miss|Mr|Mrs|Ms|Prof)\\.? )?${WORD}(?: ${WORD})?`, 'gu');

function findNames(sentence: string, isAnswer: boolean): SpokenName[] {
  // A sentence begins with a capital, whatever its first word is. In "Will you" and "Hope the", it is no name.
  const said = sentence.replace(
    /^(\p{L}+)( (?:he|I|it|my|she|that|the|there|they|this|we|you|your)\b)?/u,
    (start, word, next) =>
      isEnglish(word.toLowerCase()) && (next || !isKnownName(word)) ? start.toLowerCase() : start,
  );
  const text = `. ${isAnswer ? "it's " : ''}${said}`;
  return [...text.matchAll(NAME)].map(({ 0: name, 1: title, 2: first = '', 3: last, index }) => {
    const end = index + name.length;
    const around = `${text.slice(Math.max(0, index - NEAR), index)}@${text.slice(end, end + NEAR)}`;
    const use = USES.find(([, words]) => words.test(around))?.[0] ?? 'mention';
    return {
      ...(title && !last ? { last: first } : { first, last }),
      isWord: !isAnswer && said.startsWith(first) && isEnglish(first.toLowerCase()),
      // Nobody is called by their full name.
      use: use === 'unclear' && last ? 'mention' : use,
    };
  });
}

/** Somebody who may speak, with the sounds of each of their names. */
interface Person {
  name: string;
  sounds: string[];
}

const toPerson = (name: string): Person => ({ name, sounds: name.split(/\s+/).map(soundsOfName) });

/** Those of some people whose name it may be. Half of it is enough, and so is a short form, as in "Dan" for Daniel. */
function findCalled({ first, last }: SpokenName, people: Person[]): Person[] {
  const [own, family] = [first, last].map((word) => word && soundsOfName(word));
  return people.filter(({ name, sounds: [given, ...others] }) => {
    const isFirst = own === given || (first !== undefined && name.startsWith(first));
    return family && others.length > 0 ? (!own || isFirst) && others.includes(family) : isFirst;
  });
}

/** Difference between the sounds of two names, for each of them, up to which one may be the other misheard. */
const MISHEARD = 0.35;

function mayBeMisheard({ first, last = '' }: SpokenName, { sounds }: Person): boolean {
  const heard = soundsOfName(first ?? last);
  return sounds.some((own) => distance(heard, own) <= MISHEARD * Math.max(heard.length, own.length));
}

/** How somebody answers who has the name that was said. */
const SAYS_ME =
  /^(?:(?:oh|hello|hi|yes|yeah)[,.!]? )*(?:speaking|that['’]s me|this is (?:s?he|her|him))(?:[,.!]|$)/i;
/** How somebody answers who speaks of them. "No, it's fine" and "Hang on" say nothing of who speaks. */
const IS_OTHER = new RegExp(
  [
    '\\bwrong (?:number|person)\\b',
    '\\bno, (?:s?he|this)\\b',
    '\\b(?:fetch|get|pass (?:you )?(?:on|over) to|put) (?:her|him|them)\\b',
    "\\b(?:s?he|they)\\b.{0,20}\\b(?:not|n['’]t) (?:around|available|here|in)\\b",
    "\\bs?he(?: is|['’]s) (?:\\w+ )?(?:away|off|out)\\b",
    "(?:\\bi am|['’]m|['’]s|\\bthis is) (?:her|his|their)\\b",
  ].join('|'),
  'i',
);
const LONGEST_ANSWER = 60;

/** Who brings two people together: "David, this is Hannah." Where nobody else is there, Hannah says it herself. */
const INTRODUCES = /^\p{Lu}\p{L}+, (?:and )?this is\b/u;

/** Who asks so is told a name, often without another word. */
const ASKS_WHO =
  /\b(?:your name|who am i (?:speaking|talking)|who(?: is|['’]s) (?:calling|speaking|this)|and you are)\b|\bwho are you\?/i;

/** Somebody whose name was said, whom nobody knows. */
const UNKNOWN = '?';

/** Lines with which somebody begins. People say their names there, and strangers hear theirs; later ones are of others. */
const OPENING_LINES = 2;

/** What the names that are said in a talk tell of its voices. */
interface SpokenNames {
  /** Names that somebody says to be their own. Those of people who aren't known are "?". */
  own: Map<Who, string[]>;
  /** Names to which somebody answers, each as often as they do. */
  answered: Map<Who, string[]>;
  /** Voices that speak for a company, as they say behind their name. */
  forOthers: Set<Who>;
  /** People who are spoken of, or for whom somebody else answers. */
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
    forOthers: new Set(),
    mentioned: new Set(),
  };
  const note = (names: Map<Who, string[]>, who: Who, name: string) =>
    names.set(who, [...(names.get(who) ?? []), name]);
  const groups = [expected, others].map((names) => names.map(toPerson));
  const isPerson = (text: string) => groups.flat().some(({ name }) => name === text.replace(/[.!]$/, ''));
  const openings = new Set(
    [...Map.groupBy(lines, ({ who }) => who).values()].flatMap((own) => own.slice(0, OPENING_LINES)),
  );
  /** Whose name it is. Undefined where that is open, as of two people with the same one. */
  const personOf = (name: SpokenName, line: HeardLine): string | undefined => {
    const called = groups.map((people) => findCalled(name, people)).find(({ length }) => length > 0);
    if (called) return called.length === 1 ? called[0]!.name : undefined;
    const isSomebody = openings.has(line) && !name.isWord;
    return isSomebody && !groups[0]!.some((one) => mayBeMisheard(name, one)) ? UNKNOWN : undefined;
  };
  /** Takes up what a voice does with a name; `reply` is what the next one says. */
  const read = (name: SpokenName, line: HeardLine, reply?: HeardLine) => {
    const person = personOf(name, line);
    const isOwn = name.use === 'own' || name.use === 'work';
    if (!person || (isOwn && !openings.has(line))) return;
    if (name.use === 'work') spoken.forOthers.add(line.who!);
    if (isOwn) note(spoken.own, line.who!, person);
    else if (name.use === 'mention') spoken.mentioned.add(person);
    else if (name.use !== 'unclear' && reply) {
      const answer = reply.text.slice(0, LONGEST_ANSWER);
      if (SAYS_ME.test(answer)) note(spoken.own, reply.who!, person);
      else if (IS_OTHER.test(answer)) spoken.mentioned.add(person);
      else note(spoken.answered, reply.who!, person);
    }
  };
  let [next, reply]: (HeardLine | undefined)[] = [];
  const voiced = lines.filter(({ who }) => who !== undefined);
  const areMany = new Set(voiced.map(({ who }) => who)).size > 2;
  for (const [index, line] of [...voiced.entries()].toReversed()) {
    if (line.who !== next?.who) reply = next;
    next = line;
    // "Martin Sowerby." is how some answer their phone, and who is asked for their name.
    const before = voiced[index - 1];
    const isAnswer = before ? ASKS_WHO.test(before.text) : isPerson(line.text);
    for (const [place, sentence] of splitSentences(line.text).entries()) {
      if (areMany && INTRODUCES.test(sentence)) continue;
      for (const name of findNames(sentence, isAnswer && place === 0)) read(name, line, reply);
    }
  }
  return spoken;
}
