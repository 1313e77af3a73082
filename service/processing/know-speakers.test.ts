import { afterAll, expect, it, vi } from 'vitest';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { heard } from '../../tests/heard-lines.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { nameForGood, renameSpeakers } from '../meetings/name-speakers.ts';
import { rememberOwnTexts } from '../meetings/own-texts.ts';
import { nameByModel } from './know-speakers.ts';

const { service, store, add } = serviceInMemory();
const write = vi.fn();
const models = await startModels({ hear: () => undefined, write });
// `nameByModel` returns at once where `languageModel` isn't set, so the settings must be in place
// first.
Object.assign(service.settings, models.settings);
afterAll(() => models.stop());

const owner = add('Contributor', undefined, 'Eva Lind');
const record = { system: 'bullhorn', type: 'candidate', number: '7', name: 'Ada Byron' } as const;
for (const one of [record, { ...record, number: '8', name: 'Tom Berg' }])
  store.insert(trackingRecords, { ...one, teamId: owner.teamId, emails: [], phoneNumbers: [] });

async function hold(...said: [who: number, text: string][]) {
  const meeting = makeMeeting(store, owner, {
    meeting: { status: 'completed', hostName: 'Eva Lind', externalContactId: contactIdOf({ ...record }) },
  });
  const nobody = { known: new Map(), absent: [] };
  const { named: speechData, rememberVoices } = await nameForGood(store, meeting, 0, heard(...said), nobody);
  rememberVoices();
  store.update(meetingContents, meeting.$id, { speechData });
  rememberOwnTexts(store, meeting.$id, [['transcript', JSON.stringify(speechData)]]);
  return meeting;
}

const speakers = ({ $id }: Meeting) =>
  store.get(meetingContents, $id)?.speechData?.map(({ speaker }) => speaker);

/**
 * The order counts: `renameSpeakers` puts into the stored lines what the model has told before.
 */
async function speakersOf(meeting: Meeting) {
  await nameByModel(service, meeting);
  await renameSpeakers(store, meeting.$id);
  return speakers(meeting);
}

const GERMAN: [number, string][] = [
  [1, 'Guten Tag, hier spricht Lind von der Personalberatung. Was machen Sie denn zurzeit?'],
  [2, 'Ich leite seit sechs Jahren die Nachtschicht und möchte gerne näher an meinem Wohnort arbeiten.'],
];
const NUMBERED = ['Speaker 1', 'Speaker 2'];

it('has a model tell who speaks where the rules know no language, and asks once', async () => {
  // The second quote carries quotation marks that the spoken line doesn't have, and counts all the
  // same.
  write.mockReturnValue({
    Speaker_1: { words_that_show_it: 'hier spricht Lind', name: 'Eva Lind' },
    Speaker_2: { words_that_show_it: '“Ich leite seit sechs Jahren die Nachtschicht”', name: 'Ada Byron' },
  });
  const meeting = await hold(...GERMAN);
  expect(await speakersOf(meeting)).toEqual(['Eva Lind', 'Ada Byron']);
  expect(await speakersOf(meeting)).toEqual(['Eva Lind', 'Ada Byron']);
  // What was asked is remembered by the possible people and the lines' texts, not by the speakers'
  // names, so renaming causes no second question.
  expect(write).toHaveBeenCalledOnce();
  // Of somebody else, the same words may show something else.
  store.update(meetings, meeting.$id, { externalContactId: null });
  // No model is asked here: the unlinked contact's name goes, the host's stays.
  await renameSpeakers(store, meeting.$id);
  expect(speakers(meeting)).toEqual(['Eva Lind', 'Speaker 2']);
  // Another contact changes the possible people, so the model is asked anew. Its answer leaves out
  // the first speaker, who keeps the name.
  store.update(meetings, meeting.$id, { externalContactId: contactIdOf({ ...record, number: '8' }) });
  write.mockReturnValue({ Speaker_2: { words_that_show_it: 'seit sechs Jahren', name: 'Tom Berg' } });
  expect(await speakersOf(meeting)).toEqual(['Eva Lind', 'Tom Berg']);
});

// The first quote is in neither line. The second was said by Speaker 2, but both speakers get the
// same name by it, so neither keeps it.
it.each([
  ['that nobody has said', { words_that_show_it: 'Ich bin Ada Byron', name: 'Ada Byron' }],
  ['for both', { words_that_show_it: 'seit sechs Jahren', name: 'Ada Byron' }],
])('takes no name by words %s', async (_, part) => {
  write.mockReturnValue({ Speaker_1: part, Speaker_2: part });
  expect(await speakersOf(await hold(...GERMAN))).toEqual(NUMBERED);
});

it('leaves an English talk to the rules', async () => {
  // Calls from the tests above would count against the last expectation.
  write.mockReset();
  const talk = await hold(
    [1, 'Could you tell me what you do at the moment?'],
    [2, 'I look after the night shift there.'],
  );
  expect(await speakersOf(talk)).toEqual(NUMBERED);
  expect(write).not.toHaveBeenCalled();
});
