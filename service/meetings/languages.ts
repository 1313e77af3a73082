import type { Meeting } from '../../src/meetings/meeting.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import type { Store } from '../server/store.ts';

/** Languages of a meeting's owner, as two letters. Models know no countries: "en_uk" is "en". */
export const languagesOf = (store: Store, meeting: Meeting): Set<string> =>
  new Set(preferenceOf(store, meeting, 'callLanguageCodes').map((code) => code.slice(0, 2)));
