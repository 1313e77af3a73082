/** Amount of money as somebody named it, or the two ends of a range. */
export interface Amount {
  from: number;
  to?: number;
  /** ISO code of the currency, where one was named. */
  currency?: string;
  /** Words of the sentence between the previous amount and this one, and those after it. */
  before: string;
  after: string;
}

const ONES =
  `zero one two three four five six seven eight nine ten eleven twelve thirteen fourteen fifteen sixteen
  seventeen eighteen nineteen`.split(/\s+/);
const TENS = 'twenty thirty forty fifty sixty seventy eighty ninety'.split(' ');
const NUMBER_WORDS = new Map([
  ...ONES.map((word, index) => [word, index] as const),
  ...TENS.map((word, index) => [word, (index + 2) * 10] as const),
]);
const ANY_WORD = [...NUMBER_WORDS.keys(), 'hundred', 'thousand'].join('|');
const SPOKEN = new RegExp(`(?<!\\d\\s)\\b(?:${ANY_WORD})(?:(?:[ -]|\\band\\b)+(?:${ANY_WORD}))*\\b`, 'gi');

const SMALL = `(?:${ONES.join('|')}|(?:${TENS.join('|')})(?:[ -](?:${ONES.slice(1, 10).join('|')}))?)`;
const BELOW_THOUSAND = `(?:${SMALL}(?: hundred(?: (?:and )?${SMALL})?)?|hundred)`;
/** Numbers as they are written out. Others, such as "sixteen fifty", are several in a row. */
const WRITTEN_OUT = new RegExp(
  `^(?:${BELOW_THOUSAND}|(?:${BELOW_THOUSAND} )?thousand(?: (?:and )?${BELOW_THOUSAND})?)$`,
  'i',
);

/** Number in words: "One hundred and fifty five thousand" is 155000. */
function readSpoken(words: string): number {
  let [thousands, rest] = [0, 0];
  for (const word of words.toLowerCase().split(/[ -]+/)) {
    if (word === 'hundred') rest = (rest || 1) * 100;
    else if (word === 'thousand') [thousands, rest] = [(rest || 1) * 1000, 0];
    else rest += NUMBER_WORDS.get(word) ?? 0;
  }
  return thousands + rest;
}

const CURRENCIES = new Map([
  ['$', 'USD'],
  ['€', 'EUR'],
  ['£', 'GBP'],
  ['dollar', 'USD'],
  ['euro', 'EUR'],
  ['pound', 'GBP'],
]);
const SIGN = '[$€£]|\\b(?:USD|EUR|GBP|CHF)\\b';
const NUMBER = `(?:(${SIGN})\\s?)?(\\d+(?:[.,’']\\d+)*)(?:\\s?(k|thousand)\\b)?(?:\\s?(${SIGN}|dollar|euro|pound))?`;
const AMOUNT = new RegExp(`${NUMBER}(?:\\s?(?:to|-|–)\\s?${NUMBER})?(?!\\s?(?:%|percent))`, 'gi');

/** Number with separators: one before three digits parts thousands, any other is a decimal point. */
const readNumber = (digits: string) =>
  Number(/^\d{1,3}(?:[.,’']\d{3})+$/.test(digits) ? digits.replace(/\D/g, '') : digits.replace(',', '.'));

/** What may follow a salary that is named as "forty two", in thousands. */
const AFTER_SALARY =
  /^(?:$|[.,;]|['’]?k\b| (?:and|at|base|basic|before|but|gross|here|if|is|now|or|plus|so|to|with|would)\b)/i;

/** Amounts of money in a sentence. Small numbers without a currency are none, unless it speaks of a yearly salary. */
export function findAmounts(sentence: string, isSalary = false): Amount[] {
  const text = sentence.replace(SPOKEN, (words) =>
    WRITTEN_OUT.test(words) ? String(readSpoken(words)) : words,
  );
  const amounts: Amount[] = [];
  let end = 0;
  for (const match of text.matchAll(AMOUNT)) {
    const [whole, sign, digits = '', unit, name, toSign, toDigits = '', toUnit, toName] = match;
    const currency = (sign ?? name ?? toSign ?? toName)?.toLowerCase();
    const [first, last] = [readNumber(digits), readNumber(toDigits)];
    // "160 to 185 thousand" and "160 to 185,000" begin with thousands too.
    const after = text.slice(match.index + whole.length);
    const isShort = isSalary && !currency && first >= 15 && Math.max(first, last) < 200;
    const isThousands = Boolean(unit ?? toUnit) || last >= 1000 || (isShort && AFTER_SALARY.test(after));
    const scale = (value: number) => (isThousands && value < 1000 ? value * 1000 : value);
    if (!currency && scale(first) < 10_000) continue;
    amounts.push({
      from: scale(first),
      to: last > first ? scale(last) : undefined,
      currency: currency && (CURRENCIES.get(currency) ?? currency.toUpperCase()),
      before: text.slice(end, match.index),
      after,
    });
    end = match.index + whole.length;
  }
  return amounts;
}
