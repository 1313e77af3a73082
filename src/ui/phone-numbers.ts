import { AsYouType, type CountryCode, parsePhoneNumberFromString } from 'libphonenumber-js/min';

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

/** Converts a number that is being typed to international form; without a prefix it is one of `country`. */
export function toInternational(text: string, country = 'US'): string {
  const typed = new AsYouType(country as CountryCode);
  typed.input(text);
  return typed.getNumberValue() ?? text;
}

/**
 * The number to dial for a typed text: in international form, with the extension after a comma. Without a prefix it
 * is one of `country`. Undefined if the text is no valid number.
 */
export function getNumberToDial(text: string, country = 'US'): string | undefined {
  const parsed = parsePhoneNumberFromString(text, country as CountryCode);
  if (!parsed?.isValid()) return undefined;
  return parsed.ext ? `${parsed.number},${parsed.ext}` : parsed.number;
}
