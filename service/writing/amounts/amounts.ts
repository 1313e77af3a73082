import { CURRENCY_AFTER, IN_LAKHS, readCurrency, SIGN_BEFORE, usualPay } from './name-currency.ts';
import { type FoundNumber, findNumbers, NUMBER_WORD } from './numbers.ts';

/** Time for which somebody is paid an amount. Nothing can be made of one by the week or by the piece. */
export type Period = 'hourly' | 'daily' | 'weekly' | 'monthly' | 'yearly' | 'other';

/** Amount of money as somebody named it, or the two ends of a range. */
interface Amount {
  /** Places of its first character and the one behind its last. */
  start: number;
  end: number;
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
  /(?:(?<!s |\b(?:day|evening|hour|morning|night|once|one|shift|time|twice|weekday|weekend) )\b(?:an?|by the|each|every|for (?:an?|the)|on the|per) (hour|day|week|month|year|annum)\b(?=$|[.,?!]| (?:and|are|at|before|do|for|gross|here|if|in|now|on|or|right|roughly|then|there|up|with|would|you)\b)|\b(?<!\ball )(hourly|daily|weekly|monthly|yearly|annual(?:ly)?|day)(?= (?:figure|now|pay|rate|right|salary|wage)|[.?!,]?$))/gi;

const readPeriod = (words: string) => PERIODS.find(([pattern]) => pattern.test(words.toLowerCase()))![1];

/** What tells that a statement is of pay. Any other may tell how somebody spends their time: "I run every day." */
const OF_PAY =
  /^(?!(?:he|I|it|she|they|we|you)\b)(?:\S+ ){0,3}\S+$|\b(?:by the (?:day|hour|month|week)|hourly|in a month|earn\w*|get|gets|gross|make|makes|money|net|paid|pay\w*|rate|salary|wages?)\b/i;

/** Time for which a question asks what somebody is paid: "What do they give you an hour?" */
export function askedPeriod(text: string): Period | undefined {
  if (/\bhow many\b/i.test(text) || !(text.endsWith('?') || OF_PAY.test(text))) return undefined;
  const [, time, rate] = [...text.matchAll(PERIOD_NAMED)].at(-1) ?? /\w per (\w+)\?$/i.exec(text) ?? [];
  const words = time ?? rate;
  return words ? readPeriod(words) : undefined;
}

/** What may follow a number that is an amount without its currency, as in "I'm on forty two". */
const AFTER_BARE =
  /^(?:$|[.,;:!?…–-]|['’](?:d|s)\b| (?:a|actually|after|all|already|always|an|and|as|at|base|basic|because|before|but|by|cash|fixed|flat|for|from|gross|here|I(?:['’]d|['’]m)?|if|in|including|is|it is|minimum|net|no|now|odd|on|or|otherwise|per|plus|right|since|so|something|straight|that|then|there|to|today|too|up|when|where|which|with|without|would|yeah|yes|you)\b)/i;
/** What stands before a number that is none. */
const BEFORE_OTHER =
  /\b(?:age|aged|band|chapter|grade|half|level|number|page|point|quarter|room|since|step|turned|version|year|years|[ap]m)[ -]$/i;
/** Letters of a number that is a name, as in "PO no. NF-20817". */
const LETTERS_BEFORE = /(?<!\p{L})\p{Lu}{1,5}-$/u;
const YEAR = /^(?:19|20)\d\d$/;
/** Things that are counted: "six thousand boxes" are no money. */
const COUNTED =
  /^ (?!(?:across|always|as|bonus|gross|includes|is|less|minus|perhaps|plus|sometimes|thanks|this|unless|was|yes)\b)\p{L}{2,}s\b/iu;

/** What follows a number of which a part was misheard: "ninety to thousand", "sixty to or so". */
const MISHEARD =
  /^ (?:(?:for|or|to) (?:hundred|thousand|million)\b|to+(?=$|[.,;:!?…]| (?:an? (?!hundred|million|thousand)|about|and|but|gross|if|ish|maybe|now|or|per|plus|so|something|then|yeah|yes)\b))/i;
/** What follows a short number that isn't told to its end: "seventy something", "sixty…" */
const TRAILS_OFF = new RegExp(
  `${MISHEARD.source}|^[ -](?:odd|something)\\b|^(?:,? (?:${NUMBER_WORD}))* ?(?:…|\\.{2,}|[–—-]+$)(?=$| (?:\\d|(?:erm?|i don['’]t|no|uh|um|well|${NUMBER_WORD})\\b))`,
  'i',
);

/** The few words before a place, so that a long text costs no more than a short one. */
const wordsBefore = (text: string, end: number) => text.slice(Math.max(0, end - 30), end);

/** Numbers of which each follows the one before, such as "one", "eighty five". */
function inRows(text: string): FoundNumber[][] {
  const rows: FoundNumber[][] = [];
  for (const number of findNumbers(text)) {
    const last = rows.at(-1)?.at(-1);
    const isDigits = /\d/.test(
      text.slice(number.start, number.end) + (last ? text.slice(last.start, last.end) : ''),
    );
    if (last && !isDigits && /^[ -]$/.test(text.slice(last.end, number.start))) rows.at(-1)!.push(number);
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
  const currency =
    readCurrency(sign?.[1] ?? name?.[1] ?? '') ??
    (/lakh|lpa|crore/i.test(unit?.[2] ?? '') ? IN_LAKHS : undefined);
  const [period, endOfPeriod = end] = periodAfter(text, end);

  const isNamed = Boolean(currency) || scale > 1;
  const isYear = numbers.length === 1 && YEAR.test(text.slice(start, end));
  const isLarge = numbers.length === 1 && numbers[0]! >= 1000 && !COUNTED.test(text.slice(end));
  const isMoney = isNamed || isLarge || period !== undefined || AFTER_BARE.test(text.slice(end));
  const isBroken = (isNamed ? MISHEARD : TRAILS_OFF).test(text.slice(end));
  const before = wordsBefore(text, start);
  const isName = BEFORE_OTHER.test(before) || LETTERS_BEFORE.test(before);
  const isOther = isBroken || (!isNamed && (isYear || isName));
  if (!isMoney || isOther || /^\s?(?:%|per ?cent)/i.test(text.slice(end))) return undefined;
  return { start, end: endOfPeriod, ends: [numbers], scale, currency, period, isSure: isNamed || isLarge };
}

/** Amounts of money in a sentence, and what may be one: whether "forty two" is money depends on the talk. */
export function findAmounts(text: string): Amount[] {
  const found: Amount[] = [];
  for (const row of inRows(text)) {
    const last = found.at(-1);
    const [first] = row as [FoundNumber];
    const between = last ? text.slice(last.end, first.start) : '';
    // "Twelve pounds eighty", and "twelve dollars and eighty cents"
    const coins = /^ (?:cents?|pence|p)\b/i.exec(text.slice(first.end))?.[0] ?? '';
    const isNext = between === ' ' || (between === ' and ' && coins !== '');
    const isCents = row.length === 1 && first.value < 100 && last?.currency && !last.period && isNext;
    if (
      isCents &&
      last.ends.length === 1 &&
      last.ends[0]!.length === 1 &&
      /[a-z]$/i.test(wordsBefore(text, last.end))
    ) {
      const behind = first.end + coins.length;
      const [period, end = behind] = periodAfter(text, behind);
      Object.assign(last, { ends: [[last.ends[0]![0]! + first.value / 100]], end, period });
      continue;
    }
    const amount = readAmount(text, row);
    if (!amount) continue;
    const totalOf = ({ ends, scale }: Amount) => ends[0]![0]! * scale;
    // "Two lakh twenty thousand"
    const isPart = isNext && last && !last.period && last.ends.length === 1 && totalOf(amount) < last.scale;
    if (isPart && last.scale >= 100_000) {
      const { end, period, currency = last.currency } = amount;
      Object.assign(last, { ends: [[totalOf(last) + totalOf(amount)]], scale: 1, end, period, currency });
      continue;
    }
    const isRange =
      last?.ends.length === 1 &&
      (/^(?: ?[-–] ?| to | up to |,? maybe | or )$/.test(text.slice(last.end, amount.start)) ||
        (text.slice(last.end, amount.start) === ' and ' &&
          /\bbetween (?:about |around )?$/i.test(wordsBefore(text, last.start))));
    if (!isRange) found.push(amount);
    else
      Object.assign(last, {
        end: amount.end,
        ends: [...last.ends, ...amount.ends],
        scale: Math.max(amount.scale, last.scale),
        currency: amount.currency ?? last.currency,
        period: amount.period ?? last.period,
        isSure: last.isSure || amount.isSure,
      });
  }
  return found;
}

/** Value of numbers that were said one after the other. Undefined where it could be more than one. */
function join([first = 0, second, ...others]: number[], period?: Period): number | undefined {
  if (second === undefined) return first;
  const [last, ...more] = second === 0 ? others : [second, ...others];
  if (last === undefined || more.length > 0 || last >= 100) return undefined;
  const isHourly = period === 'hourly' || period === 'other';
  // "Thirteen oh five", "eleven five" and "nineteen fifty" an hour
  if (isHourly && first > 4 && first < 100)
    return first + (second === 0 || last >= 10 ? last / 100 : last / 10);
  if (first < 10) {
    const whole = first * 100 + last;
    // "Two thirteen" an hour are 2.13, as few get 213.
    if (isHourly && whole > 150) return whole / 100;
    // "Six five" a month are 6500.
    if (period === 'monthly' && last < 10 && second > 0) return first * 1000 + last * 100;
    return last >= 10 || second === 0 ? whole : undefined;
  }
  if (first >= 100) return undefined;
  // "Thirty six eight" are 36.8 thousand, "nineteen fifty" a month 1950.
  if (last < 10) return second === 0 ? undefined : first + last / 10;
  return period && period !== 'yearly' ? first * 100 + last : undefined;
}

/** Amount that is understood: its values, and the time for which they are paid. */
export interface Pay {
  from: number;
  to?: number;
  period: Period;
  currency?: string;
}

/** Most that anybody gets for an hour, where money isn't counted in large numbers. */
const MOST_HOURLY = 300;
/** Less than this nobody gets for a day. */
const LEAST_DAILY = 40;

/** What a talk tells of an amount besides its own words. */
interface Context {
  /** Time for which the question asks. */
  asked?: Period;
  /** Amount before it, which tells what "I'd like six" means. */
  known?: Pay;
  /** Currency of the country in which the talk is at home. */
  home?: string;
}

const toCents = (value: number) => Math.round(value * 100) / 100;

/** What people leave out of short numbers: thousands, and whatever larger ones their pay is counted in. */
function scalesOf(currency: string): number[] {
  const { alone, lakhs } = usualPay(currency);
  if (lakhs) return [1, 1000, 100_000, 10_000_000];
  return alone ? [1, 1000] : [1, 1000, 1_000_000];
}

/** What "six" is beside an amount that is known: 6000 a month after five thousand, and 1700 is "seventeen" after 1300. */
function scaleLike(value: number, { from, period }: Pay, currency: string): number | undefined {
  const isAlike = (scale: number, most = 1.8) => value * scale > from * 0.6 && value * scale < from * most;
  if (value >= 1000) return isAlike(1) ? 1 : undefined;
  if (isAlike(1, period === 'hourly' ? 1.45 : 1.8)) return 1;
  // "A red one" is no thousand.
  const scale = scalesOf(currency).find((one) => value !== 1 && one > 1 && isAlike(one));
  return scale ?? (from > 1000 && from < 2000 && isAlike(100) ? 100 : undefined);
}

/** Least that is a month's pay, as a share of the most: for an amount in full, and for a short number, which has to be clearer. */
const [LEAST_MONTHLY, LEAST_SHORT] = [1 / 60, 1 / 25];
/** What is less than this share of a month's pay may be paid beside it, as it was said: "Two hundred a month for the phone". */
const LEAST_NAMED = 1 / 1000;

/** What a short number has to be multiplied by to be what people usually get for some months. */
function scaleToPay(value: number, currency: string, months = 1): number | undefined {
  const { monthly } = usualPay(currency);
  return scalesOf(currency).find((scale) => {
    const share = (value * scale) / months / monthly;
    return share > LEAST_SHORT && share < 1;
  });
}

/** What somebody is paid. Undefined where it could be more than one thing. */
export function readPay(amount: Amount, { asked, known, home = '' }: Context = {}): Pay | undefined {
  const { ends, scale, currency, period: own } = amount;
  const isSpokenPrice = ends.every(([first = 0, second = 0]) => first > 9 && first < 60 && second > 9);
  const isMonthly = known?.period === 'monthly' && known.from < 3000;
  const hint = own ?? asked ?? (isSpokenPrice && !isMonthly ? 'hourly' : known?.period);
  const values = ends.map((numbers) => join(numbers, hint));
  const [first, last = first] = values;
  if (first === undefined || last === undefined) return undefined;
  // "160 to 185 thousand" begins with thousands, too, and "one to one point five million" with millions.
  const isShared = scale === 1 && last >= 1000 && first < 1000;
  const shared = isShared && [1_000_000, 1000].find((one) => first * one <= last);
  const [from, to] = [first * (shared || scale), last * scale];
  const money = currency ?? known?.currency ?? home;
  const { monthly, alone, lakhs } = usualPay(money);
  // Nobody says "twenty nine bucks" of thousands.
  const isWhole = currency !== undefined && scale === 1 && from < 1000;
  const [factor, period] = findTime() ?? [];
  if (!factor || !period) return undefined;
  const [low, high] = [toCents(from * factor), toCents(to * factor)];
  return { from: low, to: high > low ? high : undefined, period, currency };

  /** By what the numbers are to be multiplied, and for which time that is paid. */
  function findTime(): [factor: number | undefined, period: Period] | undefined {
    if (own) return [scaleFor(own), own];
    const isForeign = Boolean(currency) && currency !== (known?.currency ?? home);
    const like =
      known && !isForeign && (!asked || asked === known.period) ? scaleLike(from, known, money) : undefined;
    if (known && like && !(isWhole && like > 1)) return [like, known.period];
    if (isWhole && !asked) return from < 100 ? [1, 'hourly'] : undefined;
    // Who gets twenty four an hour may mean thirty eight an hour as well as a year.
    if (known?.period === 'hourly' && !asked && from > known.from && from < known.from * 2) return undefined;
    // Something else than what was asked and answered
    if (known && known.period === asked) asked = undefined;
    if (asked === 'hourly' && from > MOST_HOURLY && alone) return undefined;
    if (from >= 10_000 && asked === 'daily' && !alone) return [1, asked];
    if (from >= 10_000) return [1, asked === 'monthly' || from < monthly ? 'monthly' : 'yearly'];
    // Somebody who is asked for an hour may tell what comes together in a month.
    if (from >= 1000 && asked && asked !== 'hourly' && asked !== 'yearly') return [1, asked];
    // Some thousands that nobody gets for a month are a fee, a bonus or the like.
    if (from >= 1000) return [1, from > monthly * LEAST_MONTHLY && monthly > 0 ? 'monthly' : 'other'];
    if (asked === 'daily' && from < LEAST_DAILY) return undefined;
    if (asked && asked !== 'yearly') return [scaleFor(asked), asked];
    if (isSpokenPrice || (currency && from % 1 > 0.001 && from < 60)) return [1, 'hourly'];
    if (lakhs === 'yearly' && from < 100) return [100_000, 'yearly'];
    if (!alone && asked) return [scaleFor(asked), asked];
    if (from < 13) return undefined;
    if (!alone) return from < 100 ? [scaleToPay(from, money), 'monthly'] : undefined;
    const [hourly, thousands, mostYearly] = alone;
    if (from <= hourly && !asked) return [1, 'hourly'];
    return (asked || from >= thousands) && from <= mostYearly ? [1000, 'yearly'] : undefined;
  }

  /** By what a number is to be multiplied that was said of a time: "thirty two a month" in Sweden are thousands. */
  function scaleFor(time: Period): number | undefined {
    if (from >= 1000 || (time !== 'monthly' && time !== 'yearly')) return 1;
    if (time === 'monthly' && (isWhole || from >= (alone ? 100 : monthly * LEAST_NAMED))) return 1;
    return alone ? 1000 : scaleToPay(from, money, time === 'yearly' ? 12 : 1);
  }
}
