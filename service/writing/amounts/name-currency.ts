import { CURRENCIES, type Currency } from './currencies.ts';

const TABLE = Object.entries(CURRENCIES);

const any = (patterns: string[]) => `(?:${[...new Set(patterns)].join('|')})`;

const signsOf = ({ signs = '' }: Currency) => signs.split(' ').filter(Boolean);
const signPattern = (sign: string) => sign.replace(/^(?=\w)|(?<=\w)$/g, '\\b').replace('$', '\\$');

/** Ends what is said of an amount, or goes on with it. */
const ENDS = '(?=$|[.,;:!?]| (?:and )?(?:an?|after|all|before|gross|if|net|per|plus)\\b)';

/** What a currency is called: "Canadian dollars", "dollars", and perhaps "Canadian". */
function namesOf({ of, names, behind, isNamedByPeople }: Currency): string[] {
  const own = any([names, behind ?? ''].filter(Boolean));
  if (!of) return [own];
  return [`(?:(?:${of}) )?${own}`, ...(isNamedByPeople ? [`(?:${of})${ENDS}`] : [])];
}

const ROWS = TABLE.map(([, row]) => row);
// The longest signs come first, since "US$" ends like "$".
const SIGN = any([...ROWS.flatMap(signsOf), '$'].toSorted((a, b) => b.length - a.length).map(signPattern));
/** Pattern of any currency's name. */
const CURRENCY_NAME = any(ROWS.flatMap(namesOf));

/** Sign at the end of the words before an amount. */
export const SIGN_BEFORE = new RegExp(`(${SIGN})\\s?$`, 'i');
/** Sign or name at the start of the words behind it. */
export const CURRENCY_AFTER = new RegExp(`^\\s?(${SIGN}|${CURRENCY_NAME}\\b)`, 'i');

const CALLED = TABLE.map(
  ([code, row]) =>
    [code, new RegExp(`^${any([...signsOf(row).map(signPattern), ...namesOf(row)])}$`, 'i')] as const,
);

/** Codes of all currencies that are called so, parted by blanks: "dollars" are those of many countries. */
export function readCurrency(words: string): string | undefined {
  const name = words.trim().replace(/^\$$/, 'dollar');
  const codes = name && CALLED.flatMap(([code, pattern]) => (pattern.test(name) ? [code] : []));
  return codes && codes.length > 0 ? codes.join(' ') : undefined;
}

/** Currencies in which people count in lakhs and crores. */
export const IN_LAKHS = TABLE.flatMap(([code, { lakhs }]) => (lakhs ? [code] : [])).join(' ');

/** Currencies whose names recognisers seldom know, parted by blanks: "dirhams" become "dear hams". */
export const MISHEARD_MONEY = TABLE.flatMap(([code, { alone }]) => (alone ? [] : [code])).join(' ');

const MAY_BE_OTHERS = new RegExp(
  `^${any(ROWS.flatMap(({ behind, of, isNamedByPeople }) => [behind ?? '', (isNamedByPeople && of) || '']).filter(Boolean))}$`,
  'i',
);
const NAMED_APART = new RegExp(`\\b${CURRENCY_NAME}\\b`, 'gi');

/** Currency that is named apart from an amount. */
export function currencyIn(text: string, isBehindAmount = false): string | undefined {
  const names = [...text.matchAll(NAMED_APART)].filter(({ 0: name, index }) => {
    if (!MAY_BE_OTHERS.test(name) || /\bin pounds$/i.test(text.slice(0, index) + name)) return true;
    // "Fifty five grand, pounds obviously"
    const isApart = [text.slice(0, index), text.slice(index + name.length)].some((words) =>
      /^[\s.,!?]*$/.test(words),
    );
    return isBehindAmount && isApart;
  });
  return readCurrency(names.at(-1)?.[0] ?? '');
}

const AT_HOME = new Map(
  TABLE.flatMap(([code, { countries }]) => countries.split(' ').map((country) => [country, code] as const)),
);
const BY_CODE = new Map(TABLE);

/** Currencies that are at home in these countries. */
export const currenciesOf = (countries: string[]): string[] =>
  countries.flatMap((country) => AT_HOME.get(country) ?? []);

/** Countries in which a currency is at home. */
export const countriesWith = (code: string): string[] => BY_CODE.get(code)?.countries.split(' ') ?? [];

/** Currency that somebody means by such codes, where `local` are those that are at home in the talk, the likeliest first. */
export function meantCurrency(named: string, local: string[]): string | undefined {
  const codes = named.split(' ');
  if (codes.length === 1) return named;
  const home = local.find((code) => codes.includes(code));
  return (
    home ?? (named === MISHEARD_MONEY ? undefined : codes.find((code) => BY_CODE.get(code)?.isMeantAbroad))
  );
}

/** Currency that is meant in a talk at home in these countries, whether or not one was named. */
export function findCurrency(named: string | undefined, countries: string[]): string | undefined {
  const local = currenciesOf(countries);
  return named ? meantCurrency(named, local) : local[0];
}

/** What people usually earn where no currency is known. */
const ANYWHERE: Pick<Currency, 'monthly' | 'alone' | 'lakhs'> = { monthly: 10_000, alone: [0, 30, 130] };

/** What people usually earn in a currency, by which an amount is read that tells too little of itself. */
export const usualPay = (currency = '') => BY_CODE.get(currency) ?? ANYWHERE;

/** Most that people earn in a year where money isn't counted in large numbers, and how much less the least is. */
const [MOST_YEARLY, LEAST_SHARE] = [900_000, 1 / 500];

/** Whether somebody may earn as much in a year. More is turnover or a joke, and less is paid for something small. */
export function isPayable(yearly: number, currency?: string): boolean {
  const most = Math.max(MOST_YEARLY, usualPay(currency).monthly * 50);
  return yearly < most && yearly > most * LEAST_SHARE;
}
