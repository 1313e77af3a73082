import { AsYouType, type CountryCode, parsePhoneNumberFromString } from 'libphonenumber-js/min';

/** "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;

/** What was typed of a number so far, in international form; a national number is one of the given country. */
export function toInternational(text: string, country = 'US'): string {
  const typed = new AsYouType(country as CountryCode);
  typed.input(text);
  return typed.getNumberValue() ?? text;
}
