import { isEnglish, isKnownName } from '../texts/english-words.ts';
import { consonantsOf, distance, lettersOf, soundsOf, soundsOfName, speak } from './sounds.ts';

/** Limits for a term and for what was heard in its place, in words and letters. */
const [MOST_WORDS, MOST_LETTERS] = [6, 30];

/** Most terms with the same consonants. Where there are more, none is certain. */
const MOST_ALIKE = 50;

/** Difference for each sound of a term with which it's still the same, and the same in place of a word that nobody knows. */
const [MOST_DIFFERENCE, MOST_OF_RARE] = [0.1, 0.12];

/** The same beside another word of the term, and if the first consonants are the same there, too. */
const [MOST_OF_PART, MOST_OF_PART_WITH_START] = [0.3, 0.5];

/** Share of English words, names aside, below which a talk is in a language whose spellings sound otherwise. */
const LEAST_ENGLISH = 0.6;

/** Words before things rather than names. */
const ARTICLES = new Set(
  'a an any each every her his its my no our some that the their these this those your'.split(' '),
);
/** Other words that hold a sentence together. */
const LINKS = new Set(
  `am and are as at be but by called can did do for from get go had has have he him i if in into is it me not of off on
  one or out over she so them then there they to too up us use used uses using via was we were what when who will with
  you`.split(/\s+/),
);

/** Words after which names stand. After others, such as "we" or "to", ordinary words are more likely what they seem. */
const BEFORE_NAMES = new Set(
  'and are ask at be by call called for from in into is joined of on or over tell use used uses using via was were with'.split(
    ' ',
  ),
);

interface Word {
  letters: string;
  sounds: string;
  /** Sounds by which it's the same name for ears. */
  name: string;
  consonants: string;
  hasCapital: boolean;
  /** Whether it is English or a name that many have. Others are rare, or nobody said them. */
  isKnown: boolean;
  isCommonName: boolean;
}

interface Term {
  text: string;
  words: Word[];
  sounds: string;
  /** Whether each word has a capital. */
  isName: boolean;
  /** Whether it's only a word of a term, by which people call the whole. */
  isHalf: boolean;
}

/** Words of which a word is made, as "PyTorch" and "Tidewater" are. Of the latter, only a silent "e" matters. */
function partsOf(word: string): string[] {
  const ends = [...word.matchAll(/(?<=..)e(?=...)/g)].map(({ index }) => index + 1);
  const pairs = ends.map((end) => [word.slice(0, end), word.slice(end)]);
  const pair = pairs.find((parts) => parts.every((part) => isEnglish(part.toLowerCase())));
  return pair ?? word.split(/(?<=\p{Ll})(?=\p{Lu})/u);
}

function readWord(text: string): Word {
  const letters = lettersOf(text);
  const sounds = letters.length > MOST_LETTERS ? '' : speak(partsOf(text).map(soundsOf));
  const hasCapital = /^\p{Lu}/u.test(text);
  const isCommonName = hasCapital && isKnownName(text);
  const isKnown = isCommonName || isEnglish(text.toLowerCase().replace('’', "'"));
  const name = hasCapital ? soundsOfName(sounds && text) : '';
  return { letters, sounds, name, consonants: consonantsOf(sounds), hasCapital, isKnown, isCommonName };
}

type Read = (text: string) => Word;

const isRare = (word: Word) => !word.isKnown;
const hasCapital = (word: Word) => word.hasCapital;
const isSmall = ({ letters }: Word) => ARTICLES.has(letters) || LINKS.has(letters);
const soundsOfAll = (words: Word[]) => speak(words.map(({ sounds }) => sounds));
const lettersOfAll = (words: Word[]) => words.map(({ letters }) => letters).join('');

/** What is left of both without the same words at their begins and ends. */
function withoutSame(heard: Word[], term: Word[]): [Word[], Word[]] {
  const most = Math.min(heard.length, term.length);
  let [start, end] = [0, 0];
  while (start < most && heard[start]!.letters === term[start]!.letters) start++;
  while (end < most - start && heard.at(-1 - end)!.letters === term.at(-1 - end)!.letters) end++;
  return [heard.slice(start, heard.length - end), term.slice(start, term.length - end)];
}

/** Whether people may well have said these words rather than the term, however much they sound alike. */
function makeSense(said: Word[], meant: Word[], isPart: boolean, isNamesPlace: boolean): boolean {
  // A common name is nobody's misspelling of another: "Daniel Brooks" is not "Danielle Brooks".
  const areKnown = meant.every(({ isCommonName }) => isCommonName) && said.length === meant.length;
  // Nor is it a short form of one, or the one for the other sex: "Michael Stone" is not "Michaela Stone".
  const [name, other] = [said[0]!, meant[0]!];
  const isOtherForm = other.letters.startsWith(name.letters) || other.sounds.startsWith(name.sounds);
  if (said.length === 1 && meant.length === 1 && name.isCommonName && isOtherForm) return true;
  if (said.some(isRare)) return areKnown && !isPart;
  return areKnown || !isNamesPlace || said.some(isSmall) || (said.length === 1 && !isPart);
}

/** How far a term may be from what was heard, if it can be certain at all. */
function mostDistance(said: Word[], meant: Word[], term: Term): number | undefined {
  const isPart = meant.length < term.words.length;
  const size = soundsOfAll(meant).length;
  if (!isPart && size < (said.length > 1 ? 6 : 5)) return;
  // After the telling word of a name, hardly anything else can follow.
  const isToldBefore = isPart && term.words.some((word) => isRare(word) && !meant.includes(word));
  const isShort = !isToldBefore && size < (isPart ? 5 : 7);
  if (said.some(isSmall) || (!isPart && !said.some(isRare)) || isShort) return 0;
  if (![...said, ...meant].some(isRare) && !isToldBefore) return size * MOST_DIFFERENCE;
  const [start, other] = [said, meant].map((words) => consonantsOf(soundsOfAll(words)).slice(0, 2));
  return size * (isPart ? (start === other ? MOST_OF_PART_WITH_START : MOST_OF_PART) : MOST_OF_RARE);
}

/** Whether a whole name was heard that sounds the same, as "Shawn Murphy" does for "Shaun Murphy". Half of one tells too little. */
const isSameName = (heard: Word[], { words }: Term): boolean =>
  words.length > 1 &&
  words.length === heard.length &&
  words.every(({ name }, index) => name !== '' && name === heard[index]!.name);

/** How far a term is from what was heard after another word, if it's certain that the term was said. */
function compare(heard: Word[], term: Term, before: Word | undefined): number | undefined {
  const [said, meant] = withoutSame(heard, term.words);
  const isPart = said.length < heard.length;
  const haveCapitals = heard.every(hasCapital);
  const isNamesPlace = term.isName && (haveCapitals || (before ? BEFORE_NAMES.has(before.letters) : isPart));
  if (said.length === 0 && meant.length === 0) {
    if (term.isHalf) return;
    return heard.some(isRare) || (heard.length > 1 && isNamesPlace) ? 0 : undefined;
  }
  if (said.length === 0 || meant.length === 0) return;
  if (isSameName(heard, term)) return 0;
  if (makeSense(said, meant, isPart, said.length > 1 ? isNamesPlace : haveCapitals)) return;
  const most = mostDistance(said, meant, term);
  if (most === undefined) return;
  const sounds = soundsOfAll(heard);
  if (sounds === term.sounds || lettersOfAll(said) === lettersOfAll(meant)) return 0;
  const far = most && distance(sounds, term.sounds);
  return far && far <= most ? far : undefined;
}

/** Terms by what they have in common with all that sounds like them. */
interface Terms {
  byConsonants: Map<string, Term[]>;
  /** Those of several words, by the letters of the first and the last one, of which one is often heard rightly. */
  byWord: Map<string, Term[]>;
  /** Those that are rare, by their first consonants. */
  byStart: Map<string, Term[]>;
}

function put(terms: Map<string, Term[]>, key: string, term: Term): void {
  const alike = terms.get(key) ?? [];
  alike.push(term);
  terms.set(key, alike);
}

/** Least number of sounds of a word by which people call something that has more words. */
const SHORTEST_HALF = 5;

function readTerms(texts: string[], read: Read): Terms {
  const terms: Terms = { byConsonants: new Map(), byWord: new Map(), byStart: new Map() };
  const spoken = texts
    .filter((text) => /^[\p{Script=Latin}\p{M}'’ -]+$/u.test(text))
    .map((text) => text.trim());
  const wordsOf = (text: string) => text.split(/[ -]+/);
  // People say half of a name, if it tells enough.
  const halves = spoken.flatMap((text) => {
    const words = wordsOf(text).map((word) => [word, read(word)] as const);
    const isName = words.length > 1 && words.every(([, word]) => hasCapital(word));
    const telling = words.filter(([, word]) => isRare(word) && word.sounds.length >= SHORTEST_HALF);
    return isName ? telling.map(([word]) => word) : [];
  });
  const own = new Set(spoken);
  // Lists may hold a term several times, in other letter cases too. The first one counts.
  const different = new Map([...spoken, ...halves].reverse().map((text) => [lettersOf(text), text]));
  for (const text of different.values()) {
    const parts = wordsOf(text);
    if (parts.length > MOST_WORDS) continue;
    const words = parts.map(read);
    const sounds = soundsOfAll(words);
    const consonants = consonantsOf(sounds);
    const term = { text, words, sounds, isName: words.every(hasCapital), isHalf: !own.has(text) };
    put(terms.byConsonants, consonants, term);
    if (words.length > 1)
      for (const { letters } of [words[0]!, words.at(-1)!]) put(terms.byWord, letters, term);
    else if (isRare(words[0]!)) put(terms.byStart, consonants.slice(0, 2), term);
  }
  return terms;
}

/** Terms that may have been said in the place of some words. */
function findAlike({ byConsonants, byWord, byStart }: Terms, heard: Word[], consonants: string): Term[] {
  const same = byConsonants.get(consonants) ?? [];
  const more = heard.length > 1 ? [heard[0]!, heard.at(-1)!].map(({ letters }) => byWord.get(letters)) : [];
  if (heard.length <= 2 && heard.some(isRare)) more.push(byStart.get(consonants.slice(0, 2)));
  const few = [same, ...more].filter((terms) => terms && terms.length <= MOST_ALIKE);
  return [...new Set(few.flatMap((terms) => terms ?? []))];
}

interface Place {
  word: Word;
  start: number;
  end: number;
  /** Whether only a blank or a hyphen is between it and the word before. */
  follows: boolean;
}

/** A word with its apostrophes, but without the "'s" of an owner. */
const WORD = /[\p{L}\p{M}\p{N}]+(?:['’](?!s\b)\p{L}+)*/gu;

function placesOf(text: string, read: Read): Place[] {
  let end = 0;
  return [...text.matchAll(WORD)].map(({ 0: word, index: start }) => {
    const follows = /^[ -]$/.test(text.slice(end, start));
    end = start + word.length;
    const isInAddress =
      /[@./_]/.test(text.charAt(start - 1)) || /^(?:[@/_]|\.\p{L})/u.test(text.slice(end, end + 2));
    return { word: read(isInAddress ? '' : word), start, end, follows };
  });
}

interface Found {
  term: string;
  far: number;
  /** Places that it takes, from the first one up to the last. */
  first: number;
  last: number;
}

function findTerms(terms: Terms, places: Place[]): Found[] {
  const found: Found[] = [];
  for (const [first, { follows }] of places.entries()) {
    const before = follows ? places[first - 1]?.word : undefined;
    const heard: Word[] = [];
    let consonants = '';
    for (let last = first; last < Math.min(places.length, first + MOST_WORDS); last++) {
      const { word, follows } = places[last]!;
      if ((last > first && !follows) || word.letters.length < 2) break;
      heard.push(word);
      consonants += word.consonants.slice(consonants.at(-1) === word.consonants[0] ? 1 : 0);
      const [best, second] = findAlike(terms, heard, consonants)
        .map((term) => ({ term: term.text, far: compare(heard, term, before) ?? Infinity, first, last }))
        .sort((one, other) => one.far - other.far);
      // Of two that sound the same, neither is certain.
      if (best && best.far < (second?.far ?? Infinity)) found.push(best);
    }
  }
  return found;
}

/** Those that don't share a place: the nearest first, and of equally near ones the longest. */
function choose(found: Found[]): Found[] {
  const taken = new Set<number>();
  const length = ({ first, last }: Found) => last - first;
  const chosen = found
    .sort((one, other) => one.far - other.far || length(other) - length(one))
    .filter(({ first, last }) => {
      const own = Array.from({ length: last - first + 1 }, (_, index) => first + index);
      const isFree = !own.some((place) => taken.has(place));
      if (isFree) for (const place of own) taken.add(place);
      return isFree;
    });
  return chosen.sort((one, other) => one.first - other.first);
}

function mend(text: string, places: Place[], terms: Terms): string {
  let mended = '';
  let end = 0;
  for (const { term, first, last } of choose(findTerms(terms, places))) {
    mended += text.slice(end, places[first]!.start) + term;
    end = places[last]!.end;
  }
  return mended + text.slice(end);
}

/**
 * Puts terms in a talk's texts where something that sounds like them was written, such as "tied water" for "Tidewater".
 * Where it isn't certain, the text stays.
 */
export function mendBySound(texts: string[], terms: string[]): string[] {
  const known = new Map<string, Word>();
  const read = (text: string) => {
    const word = known.get(text) ?? readWord(text);
    known.set(text, word);
    return word;
  };
  const places = texts.map((text) => placesOf(text, read));
  const words = places.flat().filter(({ word }) => !word.hasCapital);
  if (words.filter(({ word }) => word.isKnown).length < words.length * LEAST_ENGLISH) return texts;
  const all = readTerms(terms, read);
  return texts.map((text, index) => mend(text, places[index]!, all));
}
