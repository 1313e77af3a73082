import { CURRENCY_AFTER, IN_LAKHS, MISHEARD_MONEY, readCurrency, SIGN_BEFORE } from './name-currency.ts';
import { type FoundNumber, findNumbers, NUMBER_WORD, type Span } from './numbers.ts';

/** Time for which somebody is paid an amount. Nothing can be made of one by the week or by the piece. */
export type Period = 'hourly' | 'daily' | 'weekly' | 'monthly' | 'yearly' | 'other';

/** Amount of money as somebody named it, or the two ends of a range. */
export interface Amount extends Span {
  /** Numbers of each end, as they were said: "thirty six eight" are two. */
  ends: number[][];
  /** What "k" and the like multiply them by. */
  scale: number;
  /** Codes of the currencies that are called so, parted by blanks. */
  currency?: string;
  period?: Period;
  /** Whether it can be nothing else than money. */
  isSure: boolean;
}

const SCALE = /^(?:\s?(k|m)\b|[ -](grand|lakhs?|lpa|crores?)\b)(?:[ -]a year)?/i;
const SCALES = new Map([
  ['k', 1000],
  ['grand', 1000],
  ['lakh', 100_000],
  ['lpa', 100_000],
  ['m', 1_000_000],
  ['crore', 10_000_000],
]);

const PERIODS: [RegExp, Period][] = [
  [/hour|\bhr\b/, 'hourly'],
  [/dai|day/, 'daily'],
  [/week/, 'weekly'],
  [/month/, 'monthly'],
  [/year|ann/, 'yearly'],
  [/./, 'other'],
];
const TIME =
  '(?:hour|hr|day|week|month|year|annum|shift|night|session|visit|class|lesson|mile|job|case|piece|head|trip|evening|weekend|call|kilometre|pop|go|call[- ]?out)\\b';
/** Anything else that is paid one by one, as in "eighty five pounds a tuning". */
const PIECE =
  '(?:an?|each|every|for (?:an?|each|every|one)|per) (?!bit\\b|bonus\\b|couple\\b|few\\b|little\\b|lot\\b|half\\b|minimum\\b|start\\b)(\\p{L}+)(?=$|[.,;:!?]| (?:and|but|for|if|in|of|on|or|plus|to|with)\\b)';
/** Words that may stand between an amount and its time. */
const FILLERS =
  '(?:(?:,? ?(?:about|after tax|all in|and change|before tax|base|basic|cash|fixed|flat|gross|in the hand|net|odd|on average|or so|plus \\w+|pre tax|roughly|straight|take home|plus expenses|as well))*)';
/** What follows a time for which nothing is paid: "sixty, a month's notice", "fifty two, a day from home". */
const OF_ITS_OWN =
  "(?!(?:['’]s)? (?:at home|commute|drive|from home|holiday|in the office|leave|notice|of|off|on site|remote|rent|walk|working)\\b)";
const PERIOD_AFTER = new RegExp(
  `^${FILLERS}(?:,? ?(?:(?:an?|by the|each|every|for (?:an?|each|every|the)|in the|on the|per|the|/) ?(${TIME})${OF_ITS_OWN}|((?:hour|dai|week|month|year|annual)ly|p\\.?a\\b))| ?${PIECE})`,
  'iu',
);
const PERIOD_NAMED =
  /(?:(?<!s |\b(?:day|evening|hour|morning|night|once|one|shift|time|twice|weekday|weekend) )\b(?:an?|by the|each|every|for (?:an?|the)|on the|per) (hour|day|week|month|year|annum)\b(?=$|[.,?!]| (?:and|are|at|before|do|for|gross|here|if|in|now|on|or|right|roughly|then|there|up|with|would|you)\b)|\b(?<!\ball )(?:(hourly|daily|weekly|monthly|yearly|annual(?:ly)?)(?= (?:figure|now|pay|rate|right|salary|wage)|[.?!,]?$)|(day) rate\b))/gi;

const readPeriod = (words: string) => PERIODS.find(([pattern]) => pattern.test(words.toLowerCase()))![1];

/** What tells that a statement is of pay. Any other may tell how somebody spends their time: "I run every day." */
const OF_PAY =
  /^(?!(?:he|I|it|she|they|we|you)\b)(?:\S+ ){0,3}\S+$|\b(?:by the (?:day|hour|month|week)|hourly|in a month|earn\w*|get|gets|gross|make|makes|money|net|paid|pay\w*|rate|salary|wages?)\b/i;

/** Time for which a question asks what somebody is paid: "What do they give you an hour?" */
export function askedPeriod(text: string): Period | undefined {
  if (text.endsWith('?') ? /\bhow many\b/i.test(text) : !OF_PAY.test(text)) return undefined;
  const [, ...named] = [...text.matchAll(PERIOD_NAMED)].at(-1) ?? [];
  const words = named.find(Boolean);
  return words ? readPeriod(words) : undefined;
}

/** What stands before an age, "I'm sixty one", and before a number that is a name, "PO no. NF-20817". */
const BEFORE_OTHERS = /\b(?:(?:I|he|she)['’][dms]|I am) $|\p{L}-$/iu;
/** What is left of a number before another one: "two thirty" was heard as "to thirty", and "four twenty" as "for twenty". */
const LOST_NUMBER = /^(?:for|to) $/i;
const YEAR = /^(?:19|20)\d\d$/;
/** Words behind an amount that name neither a currency nor a thing. */
const NAMES_NONE = `(?:across|after|always|and|as|at|base|basic|before|bonus|but|by|for|from|gross|I|if|in|including|includes|is|it|last|less|minus|most|net|of|on|or|perhaps|plus|so|some|sometimes|than|thanks|that|these|this|to|unless|was|when|with|without|yes|${NUMBER_WORD})\\b`;
/** Any other word. */
const NAME = ` (?!${NAMES_NONE})[\\p{L}'’]+`;
/** Words behind thousands that no recogniser writes for dollars: "eighteen thousand dear hams a month", "random months". */
const MISHEARD = new RegExp(
  `^(?:${NAME}){1,3}? (?:(?:an?|each|every|per|the) (hour|day|week|month|year|annum)|(?:amount|month)s)\\b`,
  'iu',
);
/** Things that are counted: "six thousand boxes" and "forty square metres" are no money. */
const COUNTED = new RegExp(`^(?:${NAME})??${NAME}(?<=\\p{L}{2}s)(?![\\p{L}'’])`, 'iu');

/** What follows a short number that was misheard or isn't told to its end: "ninety to thousand", "seventy something", "sixty…" */
const TRAILS_OFF = new RegExp(
  `^ (?:(?:for|or|to) (?:hundred|thousand|million)\\b|to+(?=$|[.,;:!?…]| (?:an hour|a (?:day|week|month|year)|and|at|but|gross|now|on|or|plus|so|with)\\b))|^[ -](?:odd|something)\\b|^(?:,? (?:${NUMBER_WORD}))* ?(?:…|\\.{2,}|[–—-]+$)(?=$| (?:\\d|(?:erm?|i don['’]t|no|uh|um|well|${NUMBER_WORD})\\b))`,
  'i',
);

/** What may stand before either end of a range. */
const ROUGHLY = '(?:,? (?:about|around|maybe|roughly|say)\\b)*,? ';
const BETWEEN = new RegExp(`\\bbetween${ROUGHLY}$`, 'i');
const AND = new RegExp(`^,? and${ROUGHLY}$`, 'i');
/** What follows the one end of a range that was heard: nothing, as in "between 80 and." */
const NO_OTHER_END = /^(?:,? and)?(?:$|[.!?…])/i;

/** The few words before a place, so that a long text costs no more than a short one. */
const wordsBefore = (text: string, end: number) => text.slice(Math.max(0, end - 30), end);

/** Numbers of which each follows the one before, such as "one", "eighty five". */
function inRows(text: string): FoundNumber[][] {
  const rows: FoundNumber[][] = [];
  for (const number of findNumbers(text)) {
    const last = rows.at(-1)?.at(-1);
    const areWords = last && !/\d/.test(text.slice(last.start, number.end));
    if (areWords && /^[ -]$/.test(text.slice(last.end, number.start))) rows.at(-1)!.push(number);
    else rows.push([number]);
  }
  return rows;
}

/** Time for which an amount is paid, from the words behind it, and where these end. */
function periodAfter(text: string, end: number): [period?: Period, end?: number] {
  const words = PERIOD_AFTER.exec(text.slice(end));
  return words ? [readPeriod(words[1] ?? words[2] ?? 'piece'), end + words[0].length] : [];
}

/** Amount that begins with a row of numbers; undefined where these are something else. */
function readAmount(text: string, row: FoundNumber[]): Amount | undefined {
  const first = row[0]!;
  const numbers = row.map(({ value }) => value);
  const sign = SIGN_BEFORE.exec(wordsBefore(text, first.start));
  const start = first.start - (sign?.[0].length ?? 0);
  let end = row.at(-1)!.end;
  const unit = SCALE.exec(text.slice(end));
  const scale = SCALES.get((unit?.[1] ?? unit?.[2] ?? '').toLowerCase().replace(/s$/, '')) ?? 1;
  end += unit?.[0].length ?? 0;
  const name = CURRENCY_AFTER.exec(text.slice(end));
  end += name?.[0].length ?? 0;
  const after = text.slice(end);
  const isLarge = numbers.length === 1 && numbers[0]! * scale >= 1000;
  const named =
    readCurrency(sign?.[1] ?? name?.[1] ?? '') ??
    (/lakh|lpa|crore/i.test(unit?.[2] ?? '') ? IN_LAKHS : undefined);
  const told = periodAfter(text, end);
  const misheard = isLarge && !named && told.length === 0 ? MISHEARD.exec(after) : null;
  const [period, endOfPeriod = end] = misheard
    ? [readPeriod(misheard[1] ?? 'month'), end + misheard[0].length]
    : told;
  const currency = misheard ? MISHEARD_MONEY : named;

  const isNamed = Boolean(currency) || scale > 1;
  const isCounted = !period && COUNTED.test(after);
  const isOther = YEAR.test(text.slice(start, end)) || BEFORE_OTHERS.test(wordsBefore(text, start));
  const isNone = isCounted || isOther || TRAILS_OFF.test(after) || LOST_NUMBER.test(text.slice(0, start));
  if ((isNone && !isNamed) || /^\s?(?:%|per ?cent)/i.test(after)) return undefined;
  return { start, end: endOfPeriod, ends: [numbers], scale, currency, period, isSure: isNamed || isLarge };
}

/** Adds cents to an amount: "twelve pounds eighty", and "twelve dollars and eighty cents". Tells whether they are some. */
function addCents(text: string, amount: Amount, row: FoundNumber[]): boolean {
  const { start, end, value } = row[0]!;
  const [coins = ''] = /^ (?:cents?|pence|p)\b/i.exec(text.slice(end)) ?? [];
  const between = text.slice(amount.end, start);
  const isNext = between === ' ' || (between === ' and ' && coins !== '');
  const isBehindName = Boolean(amount.currency) && /[a-z]$/i.test(wordsBefore(text, amount.end));
  const mayHaveCents = isBehindName && amount.ends.flat().length === 1 && !amount.period;
  if (!mayHaveCents || !isNext || row.length > 1 || value >= 100) return false;
  const behind = end + coins.length;
  const [period, endOfPeriod = behind] = periodAfter(text, behind);
  Object.assign(amount, { ends: [[amount.ends[0]![0]! + value / 100]], end: endOfPeriod, period });
  return true;
}

/** What the beginning of an amount comes to. "One sixty five" are 165. */
function totalOf({ ends, scale }: Amount): number {
  const [first = 0, second = 0] = ends[0]!;
  return (first < 10 && second >= 10 ? first * 100 + second : first) * scale;
}

/** Adds the rest of an amount that is told in lakhs: "two lakh twenty thousand". Tells whether it is one. */
function addToLakhs(amount: Amount, between: string, rest: Amount): boolean {
  const isInLakhs = amount.scale >= 100_000 && amount.ends.length === 1 && !amount.period;
  if (!isInLakhs || between !== ' ' || totalOf(rest) >= amount.scale) return false;
  const { end, period, currency = amount.currency } = rest;
  Object.assign(amount, { ends: [[totalOf(amount) + totalOf(rest)]], scale: 1, end, period, currency });
  return true;
}

/** Makes an amount a range whose other end is the next one. Tells whether it is. */
function addEnd(text: string, amount: Amount, next: Amount): boolean {
  const between = text.slice(amount.end, next.start);
  const times = totalOf(next) / totalOf(amount);
  // "Eighty, eighty five thousand". Who types "85k, 95k" may mean two things.
  const isNear = [1, 1000].some((scale) => times > scale && times < scale * MOST_ALIKE);
  const isRange =
    /^(?: ?[-–] ?| to | up to |,? maybe | or )$/.test(between) ||
    (between === ', ' && /[a-z]/i.test(text[amount.start]!) && !amount.period && isNear) ||
    (AND.test(between) && BETWEEN.test(wordsBefore(text, amount.start)));
  if (!isRange || amount.ends.length > 1) return false;
  Object.assign(amount, {
    end: next.end,
    ends: [...amount.ends, ...next.ends],
    scale: Math.max(next.scale, amount.scale),
    currency: next.currency ?? amount.currency,
    period: next.period ?? amount.period,
    isSure: amount.isSure || next.isSure,
  });
  return true;
}

/** Numbers in a row of which one is as much greater are parts of an amount. Others are the ends of a range. */
const MOST_ALIKE = 1.5;

/** Whether two numbers are parts of one, which a pause has torn: "sixteen, one thousand", "fifteen, ten", "14:20", "100 and 500". */
function areTorn(text: string, amount: Amount, { start, end, value }: FoundNumber): boolean {
  const first = totalOf(amount);
  // "Oh, fifty two" begins with no number.
  if (first === 0 || amount.isSure || amount.period || BETWEEN.test(wordsBefore(text, amount.start)))
    return false;
  const between = text.slice(amount.end, start);
  if (/^[:/]$/.test(between)) return true;
  // "Fifty two, ten percent bonus", "fifty two, forty of it basic"
  if (/^ ?[^ .,;:!?]/.test(text.slice(end))) return false;
  const isRange = value >= first && value <= first * MOST_ALIKE;
  return /^,? and $/.test(between) ? first % 100 === 0 : /^,? \p{Sc}?$/u.test(between) && !isRange;
}

/** Amounts of money in a sentence, whether or not all of each was heard. */
function findHeard(text: string): Amount[] {
  const found: Amount[] = [];
  const torn = new Set<Amount | undefined>();
  for (const row of inRows(text)) {
    const last = found.at(-1);
    if (last && addCents(text, last, row)) continue;
    const amount = readAmount(text, row);
    const between = text.slice(last?.end, row[0]!.start);
    if (last && amount && (addToLakhs(last, between, amount) || addEnd(text, last, amount))) continue;
    // "Fifty five to sixty to thousand" has lost an end.
    const hasLostEnd = !amount && between === ' to ';
    if (last && (hasLostEnd || areTorn(text, last, row[0]!))) torn.add(last).add(amount);
    if (amount) found.push(amount);
  }
  return found.filter((one) => !torn.has(one));
}

/** Whether an end of a range was misheard: "between 95,110" and "between 100 and 100" were other amounts, and nobody knows which. */
function isHalf(text: string, { start, end, ends }: Amount): boolean {
  if (!BETWEEN.test(wordsBefore(text, start))) return false;
  const [from = 0, to] = ends.map((numbers) => Number(numbers.join('')));
  // "Five minutes between two meetings", "between ten and ten thirty"
  if (from <= 12) return false;
  if (to === undefined) return NO_OTHER_END.test(text.slice(end));
  return to === from || to * (to < 1000 ? 1000 : 1) < from;
}

/** Whether a sentence names a range of which only one end was heard. */
export const hasHalfRange = (text: string): boolean =>
  /\bbetween\b/i.test(text) && findHeard(text).some((amount) => isHalf(text, amount));

/** Amounts of money in a sentence, and all numbers that may be one: whether "forty two" is money depends on the talk. */
export function findAmounts(text: string): Amount[] {
  const found = findHeard(text);
  const half = found.findIndex((amount) => isHalf(text, amount));
  return half < 0 ? found : found.slice(0, half);
}
