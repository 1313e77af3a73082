import type { FieldType, FieldValidation, PersonField } from './field-types.ts';

/** Most characters of a first or last name. */
export const LONGEST_PERSON_NAME = 100;
/** Most e-mail addresses that a person can have, and most phone numbers. */
export const MOST_CONTACTS = 5;

const getWords = (text = ''): string[] => text.split(/\s+/).filter((word) => word !== '');

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** A list of texts, given as an array or as JSON; undefined for anything else. */
function parseTexts(value: unknown): string[] | undefined {
  const list = typeof value === 'string' ? parseJson(value) : value;
  return Array.isArray(list) && list.every((entry) => typeof entry === 'string') ? list : undefined;
}

export const parseMultiSelectValue = (value: unknown): string[] => parseTexts(value) ?? [];

/** Sign of money before a number, as in "£", "C$" and "US$". */
const SIGN = /^\p{L}{0,2}\p{Sc}/u;

/** Whether people may write a sign before amounts in a currency. */
function maySign(sign: string, currency: string): boolean {
  // Teams may offer anything as a currency, such as "POUND".
  if (!Intl.supportedValuesOf('currency').includes(currency)) return true;
  const own = (0).toLocaleString('en', { style: 'currency', currency, currencyDisplay: 'narrowSymbol' });
  return (
    own.startsWith(sign) ||
    (own.startsWith(sign.slice(-1)) && currency.startsWith(sign.slice(0, -1).toUpperCase()))
  );
}

/**
 * Leaves out what stands between thousands, and the sign of money before a number: "$180,000" and "180 000" are typed as
 * often as "180000". Another currency's sign stays, and makes it no number.
 */
export function joinThousands(typed: string, currency?: string): string {
  const plain = typed.replace(/\s/g, '').replace(/,(?=\d{3}(?:\D|$))/g, '');
  return plain.replace(SIGN, (sign) => (!currency || maySign(sign, currency) ? '' : sign));
}

/**
 * Asks which number is meant by one such as "180.000", where the dot stands between thousands for some people, or by one with
 * another currency's sign.
 */
export function askWhichNumber(typed = '', currency?: string): string | undefined {
  const plain = joinThousands(typed, currency);
  const [sign] = SIGN.exec(plain) ?? [];
  if (sign) return `Enter the amount in ${currency}, without “${sign}”`;
  if (!/^-?[1-9]\d{0,2}(?:\.\d{3})+$/.test(plain)) return undefined;
  const whole = `Enter ${plain.replaceAll('.', ',')}`;
  const number = Number(plain);
  if (Number.isNaN(number)) return whole;
  // With a fourth decimal the dot can't stand between thousands.
  return `${whole} or ${plain.endsWith('0') ? number : `${plain}0`}`;
}

/**
 * Reads a typed number. Null for an empty text, NaN for one that is no number, or could be two. Nobody has typed what was
 * `shown`: there, a dot is a decimal point.
 */
export function readNumber(typed = '', currency?: string, shown?: string): number | null {
  const plain = joinThousands(typed, currency);
  if (plain === '') return null;
  return typed !== shown && askWhichNumber(typed, currency) ? Number.NaN : Number(plain);
}

/** Splits an amount from the currency before it, which may contain blanks, as older amounts do. */
export function splitCurrency(value = '', tickers: string[] = []): { ticker?: string; amount: string } {
  const known = tickers.find((ticker) => value.startsWith(`${ticker} `));
  const end = known?.length ?? value.lastIndexOf(' ');
  const ticker = value.slice(0, end);
  return end < 0 ? { amount: value } : { ticker, amount: joinThousands(value.slice(end + 1), ticker) };
}

/** The file name in the stored value of a document field. */
export function getFileName(value = ''): string {
  const document = parseJson(value) as { fileName?: unknown } | null | undefined;
  return typeof document?.fileName === 'string' ? document.fileName : '';
}

/** A stored value as the inputs show it. A list of words is typed as one text. */
export function toInput({ value = '', validation }: Pick<PersonField, 'value' | 'validation'>): string {
  const words = validation.type === 'multiText' ? parseTexts(value) : undefined;
  return words?.join(' ') ?? value;
}

/** An input's value as a person stores it. */
export function toStored(type: FieldType, input: string): string {
  if (type === 'multiText') return JSON.stringify(getWords(input));
  if (type !== 'number') return input;
  const plain = joinThousands(input);
  return plain && String(Number(plain));
}

const REQUIRED = 'This field requires a value';

type Rule = (
  value: string,
  limits: FieldValidation,
  isPhoneNumber: (text: string) => boolean,
) => string | undefined;

const checkFilled: Rule = (value, { nullable }) => (value.trim() === '' && !nullable ? REQUIRED : undefined);

/** Why a value of each type isn't allowed, or undefined if it is. */
const RULES: Record<FieldType, Rule> = {
  text: (value, limits, ...others) => {
    const { min = 0, max = Number.POSITIVE_INFINITY } = limits;
    if (value.length < min) return `Minimum ${min} characters`;
    if (value.length > max) return `Maximum ${max} characters`;
    return checkFilled(value, limits, ...others);
  },
  multiText: (value, { nullable, minItems = 0, maxItems = Number.POSITIVE_INFINITY }) => {
    const words = value === '' ? [] : parseTexts(value);
    if (!words) return 'Enter words';
    const { length } = words;
    if (length < minItems) return `Minimum ${minItems} words required`;
    if (length > maxItems) return `Maximum ${maxItems} words allowed`;
    return length === 0 && !nullable ? REQUIRED : undefined;
  },
  number: (value, { min = 0, max = Number.POSITIVE_INFINITY }) => {
    const number = value.trim() === '' ? Number.NaN : Number(value);
    if (!Number.isFinite(number)) return 'Enter a number';
    if (number < min) return `Enter ${min} or more`;
    return number > max ? `Enter ${max} or less` : undefined;
  },
  boolean: (value) => (value === 'true' || value === 'false' ? undefined : 'Please select an option'),
  date: (value) => (Number.isNaN(Date.parse(value)) ? 'Choose a date' : undefined),
  picklist: (value) => (value === '' ? 'Select at least one option' : undefined),
  multiSelectPicklist: (value) =>
    parseMultiSelectValue(value).length === 0 ? 'Select at least one option' : undefined,
  phoneNumber: (value, _, isPhoneNumber) => {
    if (value === '') return 'Phone number is required';
    return isPhoneNumber(value) ? undefined : 'The phone number you entered is invalid';
  },
  currency: (value, limits, ...others) => {
    if (!value) return checkFilled(value, limits, ...others);
    const { amount } = splitCurrency(value, limits.tickers);
    return /^\d+(?:\.\d+)?$/.test(amount) ? undefined : 'Enter a number';
  },
  file: checkFilled,
};

/**
 * Why a value isn't allowed, or undefined if it is. Runs in the service too, so the caller passes its own
 * check of phone numbers. Fields of an unknown type take any text.
 */
export const findFault = (
  validation: FieldValidation,
  value: string,
  isPhoneNumber: (text: string) => boolean,
): string | undefined => (RULES[validation.type] ?? checkFilled)(value, validation, isPhoneNumber);
