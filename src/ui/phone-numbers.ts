import { AsYouType, type CountryCode, Metadata, parsePhoneNumberFromString } from 'libphonenumber-js/min';

/** Formats "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;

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

/** What a number that is being typed says so far; without a dial code it is one of `country`. */
export function readTyped(text: string, country: string): AsYouType {
  const typed = new AsYouType(country as CountryCode);
  typed.input(withPlus(text, country));
  return typed;
}

/** Groups the digits of a typed number as its country does. A text with an extension or other signs stays as it is. */
export function groupDigits(text: string, country: string): string {
  if (!/^[\d\s()+./-]*\d$/.test(text)) return text;
  const grouped = new AsYouType(country as CountryCode).input(text).replace(/[^\d+]+/g, ' ');
  const toDigits = (number: string) => number.replace(/\D/g, '');
  return toDigits(grouped) === toDigits(text) ? grouped.trim() : text;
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
