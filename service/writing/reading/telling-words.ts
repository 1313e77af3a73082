/** Words of a text as they are compared, whatever its signs and letter case. */
export const wordsOf = (text: string): string =>
  text
    .toLowerCase()
    .match(/[\p{L}\p{N}]+/gu)
    ?.join(' ') ?? '';

/** Stem of a word, so that "starting", "starts" and "start" are one. */
const stemOf = (word: string) =>
  word.length > 4
    ? word.replace(/ies$/, 'y').replace(/(?:ings?|ed|(?<=ss)es|(?<!s)es|(?<!s)s|e)$/, '')
    : word;

/** Stems of words that don't tell what a question is about. */
const COMMON_STEMS = new Set(
  `a about after all also am an and any are as at be been but by can candidate change client could date did do
  does during each else for from give had has have he her him his how i if in into is it its just know like list long many
  me meeting mention more much my name of on or our out please s said say sentence she should so some summarise
  summarize summary t talk tell than that the their them then there these they thing this three to too two us
  want was we were what when which who will with would write you your`
    .split(/\s+/)
    .map(stemOf),
);

/** Other names of documents, by their stems. */
const DOCUMENTS = new Map([
  ['cv', 'resum'],
  ['cvs', 'resum'],
  ['résumé', 'resum'],
  ['attach', 'document'],
  ['attachment', 'document'],
]);

/** Stems of a text's words, without the common ones. */
export function tellingWords(text: string): Set<string> {
  const words = text.toLowerCase().match(/\p{Sc}|[\p{L}\p{N}]+/gu) ?? [];
  const telling = words.map(stemOf).filter((stem) => !COMMON_STEMS.has(stem));
  return new Set(telling.map((stem) => DOCUMENTS.get(stem) ?? stem));
}
