import { AsYouType, type CountryCode, Metadata, parsePhoneNumberFromString } from 'libphonenumber-js/min';

/** Formats "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;

/** Writes the prefix "00" as "+", unless the country has a longer one that begins so, as Australia's "0011". */
function withPlus(text: string, country: string): string {
  const metadata = new Metadata();
  metadata.selectNumberingPlan(country as CountryCode);
  const ownPrefix = metadata.numberingPlan?.IDDPrefix() ?? '';
  const isOwn = /^00./.test(ownPrefix) && new RegExp(`^(?:${ownPrefix})`).test(text.replace(/\D/g, ''));
  return isOwn ? text : text.replace(/^[\s(]*00[\s)]*(?=[1-9])/, '+');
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
  const { countryCallingCode, nationalNumber, ext } = parsed;
  // The package takes Germany's dial code without its plus for that of an area. No area has numbers that long.
  const lacksPlus = text.trim().startsWith(countryCallingCode) && nationalNumber.length > 11;
  const number = lacksPlus ? `+${nationalNumber}` : parsed.number;
  return ext ? `${number},${ext}` : number;
}
