import {
  AsYouType,
  type CountryCode,
  getCountryCallingCode,
  Metadata,
  parsePhoneNumberFromString,
} from 'libphonenumber-js/min';

/** Formats "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;

/**
 * Removes the dial code that a field had already shown before a number was typed or pasted beside it:
 * "+1+44 20 7946 0018" becomes the British number.
 */
export function withoutShownDialCode(text: string): string {
  const entered = text.replace(/(?<=.)\+\d{1,3}$/, '');
  return entered.slice(Math.max(entered.lastIndexOf('+'), 0));
}

/**
 * Writes the prefix "00" as "+", also in countries that have another one. Only where the own one is longer, as
 * Australia's "0011", it stays.
 */
function withPlus(text: string, country: string): string {
  const metadata = new Metadata();
  metadata.selectNumberingPlan(country as CountryCode);
  const isLonger = /^00./.test(metadata.numberingPlan?.IDDPrefix() ?? '');
  return isLonger ? text : text.replace(/^[\s(]*00[\s)]*(?=[1-9])/, '+');
}

/** Converts a number that is being typed to international form; without a prefix it is one of `country`. */
export function toInternational(text: string, country = 'US'): string {
  const typed = new AsYouType(country as CountryCode);
  typed.input(withPlus(text, country));
  return typed.getNumberValue() ?? text;
}

/**
 * Replaces the dial code that a field has shown when a number abroad was typed behind it: "+1 0044 20" becomes "+4420".
 */
export function withTypedPrefix(text: string, country: string): string {
  const dialCode = `+${getCountryCallingCode(country as CountryCode)}`;
  const typed = text.startsWith(dialCode) ? text.slice(dialCode.length).trimStart() : '';
  if (!typed.startsWith('0')) return text;
  const number = toInternational(typed, country);
  return /^\+[1-9]/.test(number) && !number.startsWith(dialCode) ? number : text;
}

/** Splits a typed text into the number and what follows it: an extension, or the keys "*" and "#". */
export function splitExtension(text: string): [number: string, rest: string] {
  const start = text.search(/(?<=\d[\s.)]*)[a-z,;*#][^+]*$|^[*#].*$/i);
  if (start < 0) return [text, ''];
  const rest = text.slice(start);
  // All spellings of "extension" are written as a comma, as it is dialled.
  return [text.slice(0, start), rest.replace(/^[^\d*#]+/, ',')];
}

/**
 * The number to dial for a typed text: in international form, with the extension after a comma. Without a prefix it
 * is one of `country`. Undefined if the text is no valid number.
 */
export function getNumberToDial(text: string, country = 'US'): string | undefined {
  const parsed = parsePhoneNumberFromString(withPlus(text, country), country as CountryCode);
  if (!parsed?.isValid()) return undefined;
  return parsed.ext ? `${parsed.number},${parsed.ext}` : parsed.number;
}
