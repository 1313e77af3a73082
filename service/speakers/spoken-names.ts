import { isEnglish, isKnownName } from '../texts/english-words.ts';
import { splitSentences } from '../texts/html.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { distance, soundsOf } from '../vocabulary/sounds.ts';

/**
 * What somebody does with a name: says that it is theirs, speaks to whoever has it, or speaks of them, who then are hardly
 * there.
 */
type Use = 'own' | 'address' | 'mention';

/** Words in any letter case and with any apostrophe, as whole ones. */
const some = (words: string, after = '') =>
  new RegExp(`(?<!\\p{L})(?:${words.replaceAll("'", "['’]")})(?!\\p{L})${after}`, 'iu');

/** Small words with which a sentence begins. */
const SMALL =
  '(?:(?:ah|all ?right|and|anyway|aye|but|fine|good|great|lovely|no|now|oh|okay|ok|perfect|right|so|sure|thanks|um|uh|well|yeah|yep|yes)[,.]? )*';
const OPENING = new RegExp(`^${SMALL}$`, 'i');

const SAYS_OWN = some("this is|my name is|my name's|it's", ' $');
const SAYS_I = /(?:^|[.,] )i(?:['’]m| am) $/i;
const FROM = /^,? (?:again|at|calling|from|here|speaking|with)\b/i;
const ENDS = /^(?:[,.!?]|$)/;
/** Who is introduced, as in "This is Olivia, she …". */
const IS_OTHER = /^, (?:he|her|his|my|our|she|their|they|who|whose)\b/i;

const ASKS_WHO = some(
  "is this|is that|am i speaking (?:to|with)|am i talking to|you must be|you're|are you",
  ' $',
);
const GREETS = new RegExp(
  `(?:^|[,.!?] )${SMALL}(?:hi|hiya|hello|hey|(?:good )?(?:morning|afternoon|evening)|good day|goodbye|bye|thanks|thank you|cheers|welcome|sorry)(?: (?:again|there|so much|very much))?,? $`,
  'i',
);
/** How a sentence goes on behind the name of whoever is greeted, where nobody pauses. */
const GOES_ON = /^(?: (?:and|can|good|great|how|i['’]m|is|it['’]s|my|nice|thank|thanks|this)\b)/i;
const ASKS =
  /^,? (?:are|can|could|did|do|have|how|let|tell|thank|thanks|what|when|where|which|why|would|you|your)\b/i;
const WISHES = some(
  "thanks|thank you|(?:nice|good|great|lovely|pleasure) (?:to|talking|speaking|meeting|seeing)|bye|goodbye|take care|see you|(?:speak|talk) (?:to you )?(?:soon|later)|how are you|how's it going|can you hear me|good luck|have a (?:good|great|lovely|nice)|congratulations|cheers",
  '[^?]{0,60}, $',
);

/** What is done with a name between two parts of a sentence. Undefined where it might be anything. */
function readUse(before: string, after: string): Use | undefined {
  if (SAYS_OWN.test(before) && (ENDS.test(after) || FROM.test(after)))
    return IS_OTHER.test(after) ? 'mention' : 'own';
  if (SAYS_I.test(before) && (ENDS.test(after) || FROM.test(after))) return 'own';
  if (
    /^ (?:here|speaking)\b/i.test(after) &&
    (OPENING.test(before) || GREETS.test(before) || before.endsWith(', '))
  )
    return 'own';
  if (ASKS_WHO.test(before) && ENDS.test(after)) return 'address';
  if (GREETS.test(before) && (ENDS.test(after) || GOES_ON.test(after))) return 'address';
  if (OPENING.test(before)) {
    if (ASKS.test(after)) return 'address';
    if (/^[.!?]?$/.test(after)) return undefined;
  }
  // A greeting that was misheard: "By Olivia, …".
  if (/^\p{L}{1,5} $/u.test(before) && after.startsWith(',')) return undefined;
  if (before.endsWith(', ') && /^[.!?]?$/.test(after)) return WISHES.test(before) ? 'address' : undefined;
  return 'mention';
}

const TITLE = /(?<!\p{L})(?:Dr|Miss|Mr|Mrs|Ms|Prof)\.? $/u;
const IS_TITLE = /^(?:Dr|Miss|Mr|Mrs|Ms|Prof)$/;
/** A word with a capital, and another one behind it. */
const CAPITALS = /(?<![\p{L}’'])\p{Lu}\p{L}+(?:[’'-]\p{Lu}\p{L}+)*/gu;
const SURNAME = /^ (\p{Lu}\p{L}+(?:[’'-]\p{Lu}\p{L}+)*)/u;

const wordsOf = (name: string) => name.toLowerCase().split(/\s+/);

/** Fewest letters of a short form, as in "Dan" for Daniel. */
const SHORT_FORM = 3;

/** Difference between the sounds of two names, for each of them, up to which one may be the other misheard. */
const MISHEARD = 0.35;

function mayBeMisheard(said: string, name: string): boolean {
  const heard = soundsOf(said);
  return wordsOf(name)
    .map(soundsOf)
    .some((own) => distance(heard, own) <= MISHEARD * Math.max(heard.length, own.length));
}

interface SpokenName {
  first: string;
  /** What follows it, or the only name of somebody with a title. */
  last?: string;
  hasTitle: boolean;
  /** Whether a sentence begins with it, so that any word has its capital. */
  isFirst: boolean;
  use: Use;
}

/** Whether a spoken name is a person's. Half of it is enough. */
function fits({ first, last, hasTitle }: SpokenName, name: string): boolean {
  const [own = '', ...others] = wordsOf(name);
  if (hasTitle) return others.includes(last ?? first);
  const isFirst = first === own || (first.length >= SHORT_FORM && own.startsWith(first));
  return isFirst && (!last || others.length === 0 || others.includes(last));
}

function findNames(sentence: string): SpokenName[] {
  const names: SpokenName[] = [];
  let end = 0;
  for (const { 0: word, index } of sentence.matchAll(CAPITALS)) {
    if (index < end || IS_TITLE.test(word)) continue;
    const hasTitle = TITLE.test(sentence.slice(0, index));
    const before = sentence.slice(0, index).replace(TITLE, '');
    const [surname = '', last] = SURNAME.exec(sentence.slice(index + word.length)) ?? [];
    const use = readUse(before, sentence.slice(index + word.length + surname.length));
    if (!use) continue;
    names.push({ first: word.toLowerCase(), last: last?.toLowerCase(), hasTitle, isFirst: !before, use });
    // "Hello Daniel" holds one name, not two.
    if (use !== 'mention') end = index + word.length + surname.length;
  }
  return names;
}

/** Whether a word is somebody's name, and not "There" or "Both". */
const isName = (word: string) =>
  word.length > 2 &&
  (isKnownName(word[0]!.toUpperCase() + word.slice(1))
    ? !/day$|^(?:april|august|june|may|march)$/.test(word)
    : !isEnglish(word));

/** Begins the key of somebody who is none of the people asked for. */
const UNKNOWN = '? ';

/** Voices that use a name, by what they do with it. */
type Users = Record<Use, Set<Who>>;

/** The only voice that a name can belong to. */
function findBearer({ own, address, mention }: Users, voices: Who[]): Who | undefined {
  const others = new Set([...address, ...mention]);
  const [first, second] = own;
  if (first !== undefined) return second === undefined && !others.has(first) ? first : undefined;
  const left = address.size > 0 ? voices.filter((who) => !others.has(who)) : [];
  return left.length === 1 ? left[0] : undefined;
}

/** What the voices of a talk tell by the names that they speak. */
export interface SpokenNames {
  /** Voices that can only be those of people who are known. */
  named: Map<Who, string>;
  /** Voices of people with other names. */
  strangers: Set<Who>;
  /** How often people are spoken of. */
  mentions: Map<string, number>;
}

/**
 * Finds who speaks by the names that are spoken: "This is Olivia", "Hi Daniel", but not "It's about Daniel". `expected` are
 * those who most likely speak, so that a similar name may be theirs, misheard; it tells nothing then.
 */
export function findSpokenNames(
  lines: readonly HeardLine[],
  expected: string[],
  others: string[] = [],
): SpokenNames {
  const voices = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const users = new Map<string, Users>();
  const mentions = new Map<string, number>();
  const add = (spoken: SpokenName, who: Who) => {
    const called = [expected, others].map((people) => people.filter((name) => fits(spoken, name)));
    const [name, second] = called.find((people) => people.length > 0) ?? [];
    if (!name && (spoken.use === 'mention' || spoken.isFirst || !isName(spoken.first))) return;
    if (!name && expected.some((one) => mayBeMisheard(spoken.first, one))) return;
    const key = name && !second ? name : UNKNOWN + spoken.first;
    if (name && !second && spoken.use === 'mention') mentions.set(name, (mentions.get(name) ?? 0) + 1);
    const known = users.get(key) ?? { own: new Set(), address: new Set(), mention: new Set() };
    known[spoken.use].add(who);
    users.set(key, known);
  };
  for (const { who, text } of lines) {
    if (who === undefined) continue;
    for (const sentence of splitSentences(text)) for (const spoken of findNames(sentence)) add(spoken, who);
  }
  const bearers = [...users].flatMap(([name, own]) => {
    const who = findBearer(own, voices);
    return who === undefined ? [] : [{ who, name, isKnown: !name.startsWith(UNKNOWN) }];
  });
  // Who has two names has none.
  const sure = bearers.filter(({ who }) => bearers.filter((one) => one.who === who).length === 1);
  const named = new Map(sure.flatMap(({ who, name, isKnown }) => (isKnown ? [[who, name]] : [])));
  return {
    named,
    strangers: new Set(bearers.flatMap(({ who, isKnown }) => (isKnown ? [] : [who]))),
    mentions,
  };
}
