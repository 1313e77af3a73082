import { isEnglish, isKnownName } from '../texts/english-words.ts';
import { consonantsOf, distance, lettersOf, soundsOf, speak } from './sounds.ts';

// Fuzzy search for a team's terms, by sound and spelling.

/** Term that may have been said where other words were heard: those from `start` to `end` of a text. */
export interface Alike {
  term: string;
  start: number;
  end: number;
  /** Whether all words that were heard exist. */
  areWords: boolean;
}

/** Most words that stand for a term, and most letters of one. */
const [MOST_WORDS, MOST_LETTERS] = [6, 30];

/** Difference for each sound of a term up to which it may have been said. */
const MOST_DIFFERENCE = 0.4;

/** Least number of sounds of a term. Shorter ones sound like too much. */
const SHORTEST = 3;

/** A word with its apostrophes, but without the "'s" of an owner. */
const WORD = /[\p{L}\p{M}\p{N}]+(?:['’](?!s\b)\p{L}+)*/gu;

const wordsOf = (text: string) => text.split(/[ -]+/);

interface Term {
  text: string;
  sounds: string;
  consonants: string;
}

function readTerm(text: string): Term {
  const sounds = speak(wordsOf(text).map(soundsOf));
  return { text, sounds, consonants: consonantsOf(sounds) };
}

/** Words of a name by which people call the whole, as they say "Kesselbrook" for "Kesselbrook Foods". */
function tellingWords(term: string): string[] {
  const words = wordsOf(term);
  const isName = words.length > 1 && words.every((word) => /^\p{Lu}/u.test(word));
  return isName ? words.filter((word) => !isKnownName(word) && !isEnglish(word.toLowerCase())) : [];
}

/** The terms that were read last: those of a talk are needed for each of its words. */
let known: { key: string; terms: Term[] } | undefined;

/** A team's terms, and parts of them, with their sounds. Of those that sound the same, none is certain. */
function readTerms(texts: string[]): Term[] {
  const key = JSON.stringify(texts);
  if (known?.key === key) return known.terms;
  const own = texts.map((text) => text.trim()).filter((text) => /^[\p{Script=Latin}\p{M}'’ -]+$/u.test(text));
  const bySound = new Map<string, Term | undefined>();
  for (const text of [...own, ...own.flatMap(tellingWords)]) {
    const term = readTerm(text);
    const other = bySound.get(term.sounds);
    const isOther = bySound.has(term.sounds) && (!other || lettersOf(other.text) !== lettersOf(text));
    bySound.set(term.sounds, isOther ? undefined : (other ?? term));
  }
  const terms = [...bySound.values()].filter((term) => term && term.sounds.length >= SHORTEST) as Term[];
  known = { key, terms };
  return terms;
}

export const overlap = (one: Alike, other: Alike) => one.start < other.end && other.start < one.end;

/** Terms that sound like some words of a text, the nearest first. Whether one was said, only the sound of these can tell. */
export function findAlike(text: string, terms: string[]): Alike[] {
  const places = [...text.matchAll(WORD)].map(({ 0: word, index }) => ({
    sounds: word.length > MOST_LETTERS ? '' : soundsOf(word),
    isWord: isEnglish(word.toLowerCase()) || isKnownName(word),
    start: index,
    end: index + word.length,
  }));
  const all = readTerms(terms);
  const found: (Alike & { far: number })[] = [];
  for (const [first, { start }] of places.entries()) {
    const some = places.slice(first, first + MOST_WORDS);
    for (const [index, { end, ...last }] of some.entries()) {
      if (index > 0 && !/^[ -]$/.test(text.slice(some[index - 1]!.end, last.start))) break;
      const words = some.slice(0, index + 1);
      const heard = speak(words.map(({ sounds }) => sounds));
      const areWords = words.every(({ isWord }) => isWord);
      const said = text.slice(start, end);
      const consonants = consonantsOf(heard);
      for (const term of all) {
        const most = MOST_DIFFERENCE * term.sounds.length;
        const isLikely =
          Math.abs(heard.length - term.sounds.length) <= most &&
          (consonants[0] === term.consonants[0] || consonants.at(-1) === term.consonants.at(-1));
        // A word that exists was meant as one: an epic evening has nothing to do with "Epic".
        const isSame =
          said.includes(term.text) || (areWords && said.toLowerCase() === term.text.toLowerCase());
        if (!isLikely || isSame) continue;
        const far = distance(heard, term.sounds);
        // "Kubernete's" was meant as "Kubernetes".
        const ending = /s$/i.test(term.text) ? (/^['’]s\b/.exec(text.slice(end))?.[0].length ?? 0) : 0;
        if (far <= most)
          found.push({
            ...{ term: term.text, start, end: end + ending },
            ...{ areWords, far: far / term.sounds.length },
          });
      }
    }
  }
  const nearest: Alike[] = [];
  for (const { far, ...one } of found.sort((one, other) => one.far - other.far)) {
    // With a word before or after it, a term would take its place.
    if (!nearest.some((other) => other.term === one.term && overlap(one, other))) nearest.push(one);
  }
  return nearest;
}
