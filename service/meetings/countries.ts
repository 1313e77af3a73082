import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { persons } from '../people/persons.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import type { Store } from '../server/store.ts';

/** Country in which a call language is spoken: "de" is Germany's, "en_uk" Britain's, and "en" nobody's. */
function countryOf(language: string): string[] {
  const [code = '', region] = language.split('_');
  if (region) return [region === 'uk' ? 'GB' : region.toUpperCase()];
  return code === 'en' ? [] : [new Intl.Locale(code).maximize().region ?? ''];
}

/** Countries in which a meeting may be at home, by the guest's phone numbers and then by the call languages. */
export function countriesOf(store: Store, meeting: Meeting): string[] {
  const record = findTrackingRecord(store, meeting.teamId, meeting.externalContactId ?? '');
  const own = meeting.personIds.flatMap((id) => store.get(persons, id)?.phoneNumbers ?? []);
  const numbers = [
    ...(record?.phoneNumbers ?? []),
    ...own.map(({ value }) => value),
    ...meeting.phoneNumbers,
  ];
  const countries = numbers.flatMap((number) => parsePhoneNumberFromString(number)?.country ?? []);
  return [...countries, ...preferenceOf(store, meeting, 'callLanguageCodes').flatMap(countryOf)];
}
