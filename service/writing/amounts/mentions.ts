import { askedPeriod, findAmounts, type Pay, type Period, readPay } from './amounts.ts';
import { currenciesOf, currencyIn, isPayable, meantCurrency, usualPay } from './name-currency.ts';
import { findNumbers } from './numbers.ts';
import { findTimes, type Time } from './times.ts';

/** Places of the first character of some words and of the one behind their last. */
interface Span {
  start: number;
  end: number;
}

/** Place in a sentence where somebody names money or a time. */
export interface Mention extends Span {
  /** Place of its sentence in the talk. */
  place: number;
  /** What is paid; missing for a time. */
  pay?: Pay;
  /** Whether an amount can be nothing else than money. */
  isSure?: boolean;
  time?: Time;
}

/** Sentences after a question in which an answer still goes by the time for which it asked. */
const LONGEST_ANSWER = 4;

/** How often a year somebody is paid, to compare amounts for different times. */
const TIMES_A_YEAR: Record<Period, number> = {
  hourly: 1900,
  daily: 230,
  weekly: 52,
  monthly: 12,
  yearly: 1,
  other: 230,
};
const perYear = ({ from, period }: Pay) => from * TIMES_A_YEAR[period];
/** Share of the last amount below which one is an allowance or the like, and tells nothing of others. */
const LEAST_SHARE = 0.4;

/** Question for a duration: "Is your notice three months?" "Two, actually." */
const DURATION_ASKED = /\b(day|week|month)s?['’]?\b[^.?!]*[?.]?$/i;

/** Number with which somebody answers such a question. */
function findShortAnswer(text: string, question: string): Time[] {
  const [number] = findNumbers(text);
  const [, unit] =
    (/\bnotice\b|\bhow (?:long|many)\b|\b(?:months|weeks)\?/i.test(question) &&
      DURATION_ASKED.exec(question)) ||
    [];
  const isAnswer =
    number &&
    number.value > 0 &&
    /^(?:(?:it['’]s|just|no|only|yes|yeah),? )*$/i.test(text.slice(0, number.start));
  if (
    !unit ||
    !isAnswer ||
    !/^(?:$|[.,!]| (?:actually|but|for|from|in|now|on|to|yeah|yes)\b)/.test(text.slice(number.end))
  )
    return [];
  const duration = `${text.slice(number.start, number.end)} ${unit.toLowerCase()}${number.value === 1 ? '' : 's'}`;
  return [{ start: number.start, end: number.end, text: duration, duration }];
}

/** The currency of which a talk is. Once it's named, it holds for all amounts to come. */
class NamedMoney {
  last?: string;
  /** Currencies that are at home in the talk, the likeliest first. */
  readonly local: string[];
  /** Pay in the last sentence whose currency may still be named: "Thirty eight thousand." "Euros." */
  #open: Pay[] = [];

  constructor(local: string[]) {
    this.local = local;
  }

  /** The currency that is meant by a name of several, as far as that is known. */
  meant = (named?: string) => named && (meantCurrency(named, this.local) ?? named);

  /** Hears words before an amount, or a sentence without any: "What do you take for a day, in francs?" */
  hear(words: string, isWhole: boolean): void {
    const isAlone = isWhole && words.split(' ').length < 4;
    const named = this.meant(currencyIn(words, isAlone));
    if (named && isAlone) for (const pay of this.#open) pay.currency = named;
    this.last = named ?? this.last;
    this.#open = [];
  }

  /** Gives an amount its currency: the one that is named with it, or the last. */
  give(pay?: Pay, named?: string): void {
    this.last = named ?? this.last;
    if (!pay) return;
    pay.currency = this.last;
    if (!named) this.#open.push(pay);
  }
}

/** Terms of people who count their pay in lakhs. CTC is their "cost to company". */
const OF_INDIA = /\b(?:CTC|crores?|lakhs?|LPA)\b/;

/** Money and times in the sentences of a talk from these countries, each read in the light of what was said before. */
export function findMentions(sentences: string[], countries: string[]): Mention[] {
  const local = currenciesOf(countries);
  // Where people from India speak elsewhere, "twenty four" may be lakhs as well as thousands.
  const isIndian = sentences.some((text) => OF_INDIA.test(text));
  const isUnclear = isIndian && local.length > 0 && !local.some((code) => usualPay(code).lakhs);
  let asked: { period: Period; place: number } | undefined;
  let known: Pay | undefined;
  const money = new NamedMoney(local);
  if (isIndian && local.length === 0) money.last = 'INR';
  return sentences.flatMap((text, place) => {
    const amounts = findAmounts(text);
    money.hear(text.slice(0, amounts[0]?.start), amounts.length === 0);
    const isApart = (one: Span) => (other: Span) => one.end <= other.start || other.end <= one.start;
    // "A week" in "six hundred a week" is no time, and "three" in "three weeks" no amount.
    const times = [...findTimes(text), ...findShortAnswer(text, sentences[place - 1] ?? '')].filter((time) =>
      amounts.every((amount) => !amount.period || isApart(time)(amount)),
    );
    const period = asked && place - asked.place <= LONGEST_ANSWER ? asked.period : undefined;
    const pays = amounts.flatMap((amount, index) => {
      if (!times.every(isApart(amount))) return [];
      const after = text.slice(amount.end, amounts[index + 1]?.start);
      const own = money.meant(amount.currency);
      const other = own ? undefined : money.meant(currencyIn(after, true));
      // "By the day, two hundred and forty"
      const named = amount.period
        ? undefined
        : askedPeriod(text.slice(0, amount.start).replace(/[\s,:]+$/, ''));
      if (isUnclear && !known && !own && !amount.isSure && !amount.period) return [];
      const home = other ?? money.last ?? money.local[0];
      const pay = readPay({ ...amount, currency: own }, { asked: named ?? period, known, home });
      money.give(pay, own ?? other);
      const isExtra = pay && known && perYear(pay) < perYear(known) * LEAST_SHARE;
      const isLarge = !known || (pay && pay.from >= 1000);
      const isClear = pay && (amount.period || named || pay.from % 1 > 0 || (amount.isSure && isLarge));
      if (isClear && !isExtra && isPayable(perYear(pay), pay.currency ?? home)) known = pay;
      return pay ? [{ place, start: amount.start, end: amount.end, pay, isSure: amount.isSure }] : [];
    });
    // Who names a time of their own no longer answers for the one that was asked.
    if (amounts.some((amount) => amount.period)) asked = undefined;
    // "A week, great" is a notice.
    const isAnswer = !text.endsWith('?') && times.some(({ start, duration }) => duration && start === 0);
    const named = pays.length === 0 && !isAnswer ? askedPeriod(text) : undefined;
    if (named) asked = { period: named, place };
    const all = [...pays, ...times.map((time) => ({ place, start: time.start, end: time.end, time }))];
    return all.sort((a, b) => a.start - b.start);
  });
}
