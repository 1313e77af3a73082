import { UNCLEAR } from '../../transcripts/notices.ts';
import { askedPeriod, findAmounts, type Period } from './amounts.ts';
import { settleMentions } from './corrections.ts';
import {
  currenciesOf,
  currencyIn,
  isPayable,
  MISHEARD_MONEY,
  meantCurrency,
  usualPay,
} from './name-currency.ts';
import { findNumbers, NUMBER_WORD, type Span } from './numbers.ts';
import { type Pay, readPay } from './read-pay.ts';
import { findTimes, type Time } from './times.ts';

/** Place in a sentence where somebody names money or a time. */
export interface Mention extends Span {
  /** Place of its sentence in the talk. */
  place: number;
  /** What is paid; missing for a time. */
  pay?: Pay;
  /** Whether an amount can be nothing else than money. */
  isSure?: boolean;
  time?: Time;
  /** Place of the sentence in which it was corrected last. It then has the value from there. */
  correctedAt?: number;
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
/** What somebody is paid in a year, if it goes on like that. */
export const perYear = ({ from, period }: Pay) => from * TIMES_A_YEAR[period];
/** Share of the last amount below which one is an allowance or the like, and tells nothing of others. */
const LEAST_SHARE = 0.4;

/** What may stand before a notice that is all of an answer: "So a month." */
const BEFORE_NOTICE = /^(?:(?:it['’]s|just|no|okay|only|right|so|that['’]s|well|yeah|yes)\b|[\s,.])*$/i;

/** Number for a duration without its unit: "Is your notice three months?" "Two." Or "It's three months. No, it's down to two." */
const WITHOUT_UNIT = new RegExp(
  `(?:^(?:(?:it['’]s|just|no|only|yeah|yes),? )*|\\b(?:actually|call it|down to|i['’]d say|it says|it['’]s|make (?:it|that)|more like|no,?|only|rather|sorry,?|up to) )(\\d{1,2}|${NUMBER_WORD})(?=[.,;!?]|$| (?:actually|but|for|from|now|on|really|since|then|these days|yeah|yes)\\b)`,
  'i',
);
/** Most weeks or months of a notice that is told so. More are pay: "You're on 47, and your notice is two months?" "57." */
const LONGEST_NOTICE = 13;
/** Sentences in which a notice is still spoken of. */
const LONGEST_ON_NOTICE = 3;

/** Such a number, with the unit of the notice that was asked for or told shortly before. */
function findShortNotice(sentences: string[], place: number): Time[] {
  const text = sentences[place]!;
  const found = WITHOUT_UNIT.exec(text);
  if (!found) return [];
  const start = found.index + found[0].length - found[1]!.length;
  const before = [...sentences.slice(Math.max(0, place - LONGEST_ON_NOTICE), place), text.slice(0, start)];
  const asked = before.findLastIndex((words) => words.endsWith('?'));
  const near = before.slice(Math.max(0, asked)).join(' ');
  const [, unit] = /\b(day|week|month)s?\b(?!.*\b(?:day|week|month)s?\b)/i.exec(near) ?? [];
  if (!unit) return [];
  const [number] = findNumbers(found[1]!);
  if (!number || (!/day/i.test(unit) && number.value > LONGEST_NOTICE)) return [];
  const duration = `${found[1]} ${unit.toLowerCase()}${/^(?:1|one)$/i.test(found[1]!) ? '' : 's'}`;
  return [{ start, end: start + found[1]!.length, text: duration, duration }];
}

/** Pounds from which on nobody speaks of a weight. */
const MOST_WEIGHT = 1000;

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

  /** Whether "pounds" are a weight, as none are at home in the talk. */
  isWeight = (named: string) =>
    named.startsWith('GBP ') && this.local.length > 0 && !this.local.some((code) => named.includes(code));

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
    // "Five thousand invoices a month" may be meant.
    if (named !== MISHEARD_MONEY) this.last = named ?? this.last;
    if (!pay) return;
    pay.currency = named ?? this.last;
    if (!named) this.#open.push(pay);
  }
}

/** Terms of people who count their pay in lakhs. CTC is their "cost to company". */
const OF_INDIA = /\b(?:CTC|crores?|lakhs?|LPA)\b/;

/** All money and times in the sentences of a talk, each read in the light of what was said before. */
function readMentions(sentences: string[], countries: string[]): Mention[] {
  const local = currenciesOf(countries);
  // Where people from India speak elsewhere, "twenty four" may be lakhs as well as thousands.
  const isIndian = sentences.some((text) => OF_INDIA.test(text));
  const isUnclear = isIndian && local.length > 0 && !local.some((code) => usualPay(code).lakhs);
  let asked: { period: Period; place: number } | undefined;
  let known: Pay | undefined;
  const money = new NamedMoney(local);
  if (isIndian && local.length === 0) money.last = 'INR';
  return sentences.flatMap((text, place) => {
    const amounts = findAmounts(text).filter(
      ({ currency = '', period, ends, scale }) =>
        period || Math.max(...ends.flat()) * scale >= MOST_WEIGHT || !money.isWeight(currency),
    );
    money.hear(text.slice(0, amounts[0]?.start), amounts.length === 0);
    const isApart = (one: Span) => (other: Span) => one.end <= other.start || other.end <= one.start;
    // "A week" in "six hundred a week" is no time, and "three" in "three weeks" no amount.
    const named = findTimes(text);
    const short = findShortNotice(sentences, place).filter((time) => named.every(isApart(time)));
    const times = [...named, ...short].filter((time) =>
      amounts.every((amount) => !amount.period || isApart(time)(amount)),
    );
    const period = asked && place - asked.place <= LONGEST_ANSWER ? asked.period : undefined;
    const pays = amounts.flatMap((amount, index) => {
      if (!times.every(isApart(amount))) return [];
      const after = text.slice(amount.end, amounts[index + 1]?.start);
      const own = money.meant(amount.currency);
      const other = own ? undefined : money.meant(currencyIn(after, true));
      // "By the day, two hundred and forty"
      const named = askedPeriod(text.slice(0, amount.start).replace(/[\s,:]+$/, ''));
      if (isUnclear && !known && !own && !amount.isSure) return [];
      const home = other ?? money.last ?? money.local[0];
      const pay = readPay({ ...amount, currency: own }, { asked: named ?? period, known, home });
      money.give(pay, own ?? other);
      if (!pay) return [];
      // "I have the 2391" tells nothing of what an hour is paid.
      const isNone = pay.period === 'other' && !amount.period;
      const isExtra =
        known && known.period !== 'other' && (isNone || perYear(pay) < perYear(known) * LEAST_SHARE);
      const isLarge = !known || pay.from >= 1000;
      const isClear =
        amount.currency !== MISHEARD_MONEY &&
        (amount.period || named || period || pay.from % 1 > 0 || (amount.isSure && isLarge));
      if (isClear && !isExtra && isPayable(perYear(pay), pay.currency ?? home)) known = pay;
      return [{ place, start: amount.start, end: amount.end, pay, isSure: amount.isSure }];
    });
    // Who names a time of their own, or can't be understood, has answered the question.
    if (text === UNCLEAR || amounts.some((amount) => amount.period)) asked = undefined;
    // "A week, great" is a notice.
    const isAnswer =
      !text.endsWith('?') &&
      times.some(({ start, duration }) => duration && BEFORE_NOTICE.test(text.slice(0, start)));
    const next = pays.length === 0 && !isAnswer ? askedPeriod(text) : undefined;
    if (next) asked = { period: next, place };
    return [...pays, ...times.map((time) => ({ place, start: time.start, end: time.end, time }))];
  });
}

/** Money and times in the sentences of a talk from these countries, as they were settled. */
export const findMentions = (sentences: string[], countries: string[]): Mention[] =>
  settleMentions(sentences, readMentions(sentences, countries));
