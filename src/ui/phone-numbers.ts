import { parsePhoneNumberFromString } from 'libphonenumber-js/min';

/** Formats "+12025550123" as "+1 202 555 0123"; a text that is no phone number stays as it is. */
export const formatPhoneNumber = (number: string) =>
  parsePhoneNumberFromString(number)?.formatInternational() ?? number;
