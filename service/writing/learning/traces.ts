import { NUMBER_WORD } from '../amounts/numbers.ts';

const CONTRACTIONS: [RegExp, string][] = [
  [/\bcan(?:['’]t|not)\b/g, 'can not'],
  [/\bwon['’]t\b/g, 'will not'],
  [/n['’]t\b/g, ' not'],
  [/['’]ll\b/g, ' will'],
  [/['’]re\b/g, ' are'],
  [/['’]ve\b/g, ' have'],
  [/['’]m\b/g, ' am'],
  [/['’]d\b/g, ' would'],
  [/\b(he|how|it|she|that|there|what|when|where|who)['’]s\b/g, '$1 is'],
];

const NUMBER = new RegExp(
  `(?:[$€£] ?)?\\b(?:\\d+(?:[.,]\\d+)*k?|(?:${NUMBER_WORD})(?:[ -](?:and |point )?(?:half|${NUMBER_WORD}))*)(?![\\w'’])`,
  'g',
);

/** Words that say the same to whoever sorts them. */
const ALIKE: [RegExp, string][] = [
  [/\b(?:mon|tues|wednes|thurs|fri|satur|sun)days?\b/g, 'monday'],
  [
    /\b(?:january|february|march|april|june|july|august|september|october|november|december|spring|summer|autumn|winter|christmas|easter)\b/g,
    'june',
  ],
  [/\b(?:19|20)\d\d\b/g, 'year'],
  [/\bhe\b/g, 'she'],
  [/\b(?:him|his)\b/g, 'her'],
];

/** Words of a text as they are compared: without short forms and endings, any number as "#", a large one as "# #". */
function wordsOf(text: string): string[] {
  let simple = text.toLowerCase();
  for (const [short, long] of CONTRACTIONS) simple = simple.replace(short, long);
  for (const [words, one] of ALIKE) simple = simple.replace(words, one);
  simple = simple.replace(NUMBER, (number) => (/[$€£]|thousand|\d[.,]?\d{3}$|k$/.test(number) ? '# #' : '#'));
  return (simple.match(/#|\p{L}+/gu) ?? []).map((word) =>
    word.length > 4 ? word.replace(/ies$/, 'y').replace(/(?:ing|ed|es|s|e)$/, '') : word,
  );
}

/** Words, pairs and near pairs of a text, each with what it is marked with. */
export function tracesIn(text: string, mark = ''): string[] {
  const words = wordsOf(text);
  const pairs = words.flatMap((word, index) => [
    ...(index > 0 ? [`${words[index - 1]} ${word}`] : [`^ ${word}`]),
    ...(index > 1 ? [`${words[index - 2]} … ${word}`] : []),
  ]);
  return [...new Set([...words, ...pairs])].map((trace) => mark + trace);
}
