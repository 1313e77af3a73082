import english from 'dictionary-en';

/** Endings and beginnings with which the dictionary's words are used, and what stands in their place there. */
const ENDINGS: [RegExp, string][] = [
  [/(?:'s|e?s|ed|ing|er|est|ly|ers|ings|able)$/, ''],
  [/(?:s|ed|ing|er|est|ers|ings|able)$/, 'e'],
  [/i(?:es|ed|er|est|ly)$/, 'y'],
  [/(.)\1(?:ed|ing|er|est|ers)$/, '$1'],
  [/s$/, ''],
  [/^re(?=.{4})/, ''],
];

/** British spellings, and what the dictionary has in their place. */
const BRITISH: [RegExp, string][] = [
  [/our/, 'or'],
  [/is(?=e|ing|ation)/, 'iz'],
  [/tre(?=s?$)/, 'ter'],
  [/ll(?=ed|ing|er)/, 'l'],
];

let words: Set<string> | undefined;

/** Entries of the English dictionary, names with a capital. It is read when it is first needed. */
function dictionary(): Set<string> {
  words ??= new Set(new TextDecoder().decode(english.dic).match(/^[^/\n]+/gm));
  return words;
}

/** Whether a word in small letters is English and no name. */
export function isEnglish(word: string): boolean {
  const all = dictionary();
  const american = BRITISH.reduce((text, [british, other]) => text.replace(british, other), word);
  return [word, american].some(
    (text) => all.has(text) || ENDINGS.some(([ending, stem]) => all.has(text.replace(ending, stem))),
  );
}

/** Whether a word is a well-known name of somebody or something. */
export const isKnownName = (word: string): boolean => dictionary().has(word);
