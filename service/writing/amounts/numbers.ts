const ONES =
  `zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen
  seventeen eighteen nineteen`.split(/\s+/);
const TENS = 'twenty thirty forty fifty sixty seventy eighty ninety'.split(' ');
const VALUES = new Map([
  ...ONES.map((word, index) => [word, index] as const),
  ...TENS.map((word, index) => [word, (index + 2) * 10] as const),
  ['oh', 0],
]);
const SCALES = new Map([
  ['hundred', 100],
  ['thousand', 1000],
  ['million', 1_000_000],
]);

/** Pattern of any word that stands for a number. */
export const NUMBER_WORD = [...ONES.slice(1), ...TENS, ...SCALES.keys()].join('|');

const DIGITS = "(?:\\d{1,3}(?: \\d{3})+\\b|\\d+(?:[.,’']\\d+)*)";
const SMALL = `(?:(?:${TENS.join('|')})(?:[ -](?:${ONES.slice(1, 10).join('|')})\\b)?|${ONES.join('|')}|oh)`;
const BELOW_THOUSAND = `(?:(?:(?:${SMALL}|an?) )?hundred(?:(?: and)? ${SMALL}\\b(?! hundred))?|${SMALL})`;
const HALF = '(?: and (?:(?:a )?half|a quarter))?';
// "Seven thousand and seven thousand five hundred" are two numbers, and so are "between eighty thousand and ninety".
const AND = `(?<!\\bbetween (?:[\\w-]+ ){1,6}thousand) and(?! ${BELOW_THOUSAND} thousand)`;
// Recognisers write a comma where somebody pauses: "four thousand, two hundred".
const REST = `(?:(?:${AND})?|,(?= \\w+ hundred\\b)) ${BELOW_THOUSAND}\\b(?! thousand)`;
const THOUSANDS = `(?:${BELOW_THOUSAND}|an?)${HALF} thousand(?:${REST}|${HALF})`;
const WORDS = `(?:(?:${BELOW_THOUSAND}|an?)${HALF} million(?:(?: and)? ${THOUSANDS})?|${THOUSANDS}|${BELOW_THOUSAND}${HALF})`;
/** What stands behind a decimal number: "one point two million". */
const LARGE = '(?: (?:thousand|million)\\b)?';
const NUMBER = new RegExp(
  `${DIGITS}${HALF}${LARGE}|\\b${WORDS}\\b(?: point(?: (?:${ONES.slice(0, 10).join('|')}|oh)\\b)+${LARGE})?`,
  'gi',
);

const PARTS = new Map([
  ['half', 0.5],
  ['quarter', 0.25],
]);

/** Number with separators: one before three digits parts thousands, any other is a decimal point. */
function readDigits(words: string): number {
  const [digits = '', part = ''] = words.split(/ and (?:a )?/);
  const isWhole = /^\d{1,3}(?:[.,’' ]\d{3})+$/.test(digits);
  const number = isWhole
    ? digits.replace(/\D/g, '')
    : digits.replace(/[,’'](?=\d{3}\b)/g, '').replace(',', '.');
  return Number(number) + (PARTS.get(part) ?? 0);
}

/** Number without what is left over where parts of a million are multiplied. */
const roundOff = (number: number) => Number(number.toFixed(6));

/** Number in words: "One hundred and fifty five thousand" is 155000. */
function readWords(words: string): number {
  const [whole = '', decimals] = words.toLowerCase().split(' point ');
  let [sum, rest, scale] = [0, 0, 1];
  for (const word of whole.split(/[^a-z]+/)) {
    const factor = SCALES.get(word);
    const part = PARTS.get(word);
    if (part) rest += rest > 0 ? part : scale * part;
    else if (factor === 100) rest = (rest || 1) * 100;
    else if (factor) [sum, rest, scale] = [sum + (rest || 1) * factor, 0, factor];
    else rest += VALUES.get(word) ?? 0;
  }
  // "Three thousand two" are 3200: nobody leaves out the "and" of 3002.
  if (/ thousand (?:one|two|three|four|five|six|seven|eight|nine)$/.test(whole)) rest *= 100;
  if (!decimals) return sum + rest;
  const digits = decimals.split(' ').flatMap((word) => VALUES.get(word) ?? []);
  const factor = SCALES.get(decimals.split(' ').at(-1)!) ?? 1;
  return roundOff(Number(`${sum + rest}.${digits.join('')}`) * factor);
}

/** Part of a text, by the places of its first character and the one behind its last. */
export interface Span {
  start: number;
  end: number;
}

export interface FoundNumber extends Span {
  value: number;
}

/**
 * Numbers in a text, in digits or words. "Thirty six eight" are two of them, since what they mean together depends on what
 * is counted.
 */
export const findNumbers = (text: string): FoundNumber[] =>
  [...text.matchAll(NUMBER)].map(({ 0: words, index }) => {
    const [digits = '', large = ''] = words.split(/ (?=thousand|million)/i);
    const factor = SCALES.get(large.toLowerCase()) ?? 1;
    const value = /^\d/.test(words) ? roundOff(readDigits(digits) * factor) : readWords(words);
    return { value, start: index, end: index + words.length };
  });
