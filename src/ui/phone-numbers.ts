import { AsYouType, type CountryCode, parsePhoneNumberFromString } from 'libphonenumber-js/min';

/** "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;

/**
 * What was typed or pasted into a field that showed a dial code, before or behind it: "+1+44 20 7946 0018" is the
 * British number.
 */
export function withoutShownDialCode(text: string): string {
  const entered = text.replace(/(?<=.)\+\d{1,3}$/, '');
  return entered.slice(Math.max(entered.lastIndexOf('+'), 0));
}

/** What was typed of a number so far, in international form; a national number is one of the given country. */
export function toInternational(text: string, country = 'US'): string {
  const typed = new AsYouType(country as CountryCode);
  typed.input(text);
  return typed.getNumberValue() ?? text;
}

/**
 * The number to dial for what was typed, in international form and with its extension behind a comma. A number
 * without a prefix is one of the given country. None when it is no valid number.
 */
export function getNumberToDial(text: string, country = 'US'): string | undefined {
  const parsed = parsePhoneNumberFromString(text, country as CountryCode);
  if (!parsed?.isValid()) return undefined;
  return parsed.ext ? `${parsed.number},${parsed.ext}` : parsed.number;
}
