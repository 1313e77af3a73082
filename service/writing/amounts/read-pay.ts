import type { Amount, Period } from './amounts.ts';
import { usualPay } from './name-currency.ts';

// What somebody is paid, out of an amount as they named it: "sixty" is an hour's pay, a month's or a year's, and may be
// thousands, by what was asked, what else was named, and what people usually earn in that currency.

/** Value of numbers that were said one after the other. Undefined where it could be more than one. */
function join([first = 0, second, ...others]: number[], period?: Period): number | undefined {
  if (second === undefined) return first;
  const [last, ...more] = second === 0 ? others : [second, ...others];
  // "Forty four eight hundred" are 44.8 thousand.
  if (first >= 10 && second >= 100 && second < 1000 && others.length === 0) return first + second / 1000;
  if (last === undefined || more.length > 0 || last >= 100) return undefined;
  const isHourly = period === 'hourly' || period === 'other';
  // "Thirteen oh five", "eleven five" and "nineteen fifty" an hour
  if (isHourly && first > 4) return first + (second === 0 || last >= 10 ? last / 100 : last / 10);
  if (first < 10) {
    const whole = first * 100 + last;
    // "Two thirteen" an hour are 2.13, as few get 213.
    if (isHourly && whole > 150) return whole / 100;
    return last >= 10 || second === 0 ? whole : undefined;
  }
  // "Thirty six eight" are 36.8 thousand, "nineteen fifty" a month 1950.
  if (last < 10) return second === 0 ? undefined : first + last / 10;
  return period === 'yearly' ? undefined : first * 100 + last;
}

/** Amount that is understood: its values, and the time for which they are paid. */
export interface Pay {
  from: number;
  to?: number;
  period: Period;
  currency?: string;
}

/** More than this hardly anybody gets for an hour, and less for a day, where money isn't counted in large numbers. */
const [MOST_HOURLY, LEAST_DAILY] = [300, 40];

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

/** What "six" is beside an amount that is known: 6000 a month after five thousand. */
function scaleLike(value: number, { from, period }: Pay, currency: string): number | undefined {
  const isAlike = (scale: number, most = 1.8) => value * scale > from * 0.6 && value * scale < from * most;
  if (isAlike(1, period === 'hourly' ? 1.45 : 1.8)) return 1;
  return scalesOf(currency).find((one) => one > 1 && isAlike(one));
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

/** How much more the end of a range is than its beginning, at most. "2-13 an hour" are 2.13. */
const MOST_RANGE = 3;

/** What somebody is paid. Undefined where it could be more than one thing. */
export function readPay(amount: Amount, { asked, known, home = '' }: Context = {}): Pay | undefined {
  const { ends, scale, currency, period: own } = amount;
  const isSpokenPrice = ends.every(
    ([first = 0, second = 0]) => first > 9 && first < 60 && second > 9 && second < 100,
  );
  const isMonthly = known?.period === 'monthly';
  const hint = own ?? asked ?? (isSpokenPrice && !isMonthly ? 'hourly' : known?.period);
  const [first, second = first] = ends.map((numbers) => join(numbers, hint));
  if (first === undefined || second === undefined) return undefined;
  // "Eighty thousand to a hundred"
  const last = second * 1000 > first && second * 500 < first ? second * 1000 : second;
  // "160 to 185 thousand" begins with thousands, too, and "one to one point five million" with millions.
  const isShared = scale === 1 && last >= 1000 && first < 1000;
  const shared = isShared ? [1_000_000, 1000].find((one) => first * one <= last) : scale;
  if (!shared) return undefined;
  const [from, to] = [first * shared, last * scale];
  const money = currency ?? known?.currency ?? home;
  const { monthly, alone, lakhs } = usualPay(money);
  // Nobody says "twenty nine bucks" of thousands.
  const isWhole = currency !== undefined && scale === 1 && from < 1000;
  const [factor, period] = findTime() ?? [];
  if (!factor || !period) return undefined;
  const [low, high] = [toCents(from * factor), toCents(to * factor)];
  if (high < low || high > low * MOST_RANGE) return undefined;
  return { from: low, to: high > low ? high : undefined, period, currency };

  /** By what the numbers are to be multiplied, and for which time that is paid. */
  function findTime(): [factor: number | undefined, period: Period] | undefined {
    if (own) return [scaleFor(own), own];
    const isForeign = Boolean(currency) && currency !== (known?.currency ?? home);
    const like =
      known && !isForeign && (!asked || asked === known.period) ? scaleLike(from, known, money) : undefined;
    if (known && like && !(isWhole && like > 1)) return [like, known.period];
    if (isWhole && !asked) return from < 60 ? [1, 'hourly'] : undefined;
    // Who gets twenty four an hour may mean thirty eight an hour as well as a year. And "sixteen an hour" may have been sixty.
    const isMisheard = from === (known?.from ?? 0) * 10 - 100;
    if (known?.period === 'hourly' && !asked && from > known.from && (from < known.from * 2 || isMisheard))
      return undefined;
    // Something else than what was asked and answered, or than anybody gets for a day
    if (known?.period === asked || (asked === 'daily' && from < LEAST_DAILY)) asked = undefined;
    if (from >= 10_000) return [1, asked === 'monthly' || from < monthly ? 'monthly' : 'yearly'];
    // Somebody who is asked for an hour may tell what comes together in a month.
    if (from >= 1000 && asked && asked !== 'hourly' && asked !== 'yearly') return [1, asked];
    // Some thousands that nobody gets for a month are a fee, a bonus or the like.
    if (from >= 1000) return [1, from > monthly * LEAST_MONTHLY && monthly > 0 ? 'monthly' : 'other'];
    if (asked && asked !== 'yearly') return [scaleFor(asked), asked];
    if (isSpokenPrice || (currency && from % 1 > 0.001)) return [1, 'hourly'];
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
    // "Thirteen twenty an hour", as recognisers write it
    if (time === 'hourly' && from > MOST_HOURLY && alone)
      return from > 1000 && from < 6000 ? 1 / 100 : undefined;
    // "Thirty a day" are tickets.
    if (time === 'daily' && from < LEAST_DAILY && alone) return undefined;
    if (from >= 1000 || (time !== 'monthly' && time !== 'yearly')) return 1;
    if (isWhole || (time === 'monthly' && from >= (alone ? 100 : monthly * LEAST_NAMED))) return 1;
    return alone ? 1000 : scaleToPay(from, money, time === 'yearly' ? 12 : 1);
  }
}
