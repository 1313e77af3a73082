import {
  AsYouType,
  type CountryCode,
  getCountryCallingCode,
  isValidPhoneNumber,
  parsePhoneNumberFromString,
} from 'libphonenumber-js/max';

const toDigits = (text: string) => text.replace(/\D/g, '');

/**
 * Puts a plus before a dial code that the package doesn't see: after "00" in countries where calls abroad begin
 * otherwise, and at the start where it could belong to a local number.
 */
function withPlus(typed: string, country: CountryCode): string {
  const text = typed.trim();
  const spelled = text.replace(new RegExp(`^00|^(?=${getCountryCallingCode(country)})`), '+');
  const number = parsePhoneNumberFromString(text, country);
  if (!number?.isValid()) return isValidPhoneNumber(spelled) ? spelled : text;
  // "49 511 123456" is no local number of Germany, where such a one begins with a zero. Mobile ones often lack it.
  const lacksZero = toDigits(number.formatNational()) === `0${toDigits(text)}`;
  return lacksZero && number.getType() !== 'MOBILE' ? spelled : text;
}

/** What a number that is being typed says so far; without a dial code it is one of `country`. */
export function readTyped(text: string, country: string): AsYouType {
  const typed = new AsYouType(country as CountryCode);
  typed.input(withPlus(text, country as CountryCode));
  return typed;
}

/** Groups the digits of a typed number as its country does. A text with an extension or other signs stays as it is. */
export function groupDigits(text: string, country: string): string {
  if (!/^[\d\s()+./-]*\d$/.test(text)) return text;
  const code = country as CountryCode;
  const grouped = new AsYouType(code).input(withPlus(text, code)).replace(/\D+/g, ' ').trim();
  if (toDigits(grouped) !== toDigits(text)) return text;
  return text.includes('+') ? `+${grouped}` : grouped;
}

/**
 * The number to dial for a typed text: in international form, with the extension after a comma. Without a prefix it
 * is one of `country`. Undefined if the text is no valid number.
 */
export function getNumberToDial(text: string, country = 'US'): string | undefined {
  const code = country as CountryCode;
  const number = parsePhoneNumberFromString(withPlus(text, code), code);
  if (!number?.isValid()) return undefined;
  return number.ext ? `${number.number},${number.ext}` : number.number;
}
