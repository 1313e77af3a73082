/*
 * Checks the two hints that a speech model gets before it hears a meeting: the language, taken
 * from the owner's preferences, and the prompt, filled with terms from the team's vocabulary. Both
 * tests save preferences or terms first and then ask `speechHints` directly, without a recording.
 */
import { expect, it } from 'vitest';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { saveVocabulary } from '../vocabulary/vocabulary.ts';
import { speechHints } from './speech-hints.ts';

const { store, add } = serviceInMemory();

// Variants of one language count as one, so `en_us` with `en_au` still gives `en`. Two real
// languages, or none, leave the choice to the model.
it.each([
  [['en_uk'], 'en'],
  [['en_us', 'en_au'], 'en'],
  [['de_ch', 'fr'], undefined],
  [[], undefined],
])('tells the language of a call in %s', async (callLanguageCodes, language) => {
  const anna = add('Contributor');
  savePreferences(store, memberPreferencesId(anna.teamId, anna.accountId), { callLanguageCodes });
  expect((await speechHints(store, makeMeeting(store, anna))).language).toBe(language);
});

it("sends the team's terms as far as they are read, those of the meeting first", async () => {
  const anna = add('Contributor');
  const others = Array.from({ length: 200 }, (_, number) => `Term ${number}`);
  const terms = [...others, 'Halden Pharma', 'Kubernetes'];
  saveVocabulary(
    store,
    anna.teamId,
    terms.map((term) => ({ term, isManual: true })),
  );
  const meeting = makeMeeting(store, anna, {
    meeting: { description: 'Call with Halden' },
    contents: { meetingNotes: [makeNote('Skills', { manualNote: '<p>knows kubernetes</p>' })] },
  });
  const { prompt = '' } = await speechHints(store, meeting);
  expect(prompt).toMatch(/^Halden Pharma, Kubernetes, Term 0, Term 1,/);
  // In the order saved, the two likely terms take 25 characters, `Term 0` to `Term 9` another 80,
  // and 43 longer ones 9 each: 492. One more would pass 500.
  expect(prompt.length).toBeGreaterThan(400);
  expect(prompt.length).toBeLessThanOrEqual(500);
});
