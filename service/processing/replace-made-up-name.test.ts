import { expect, it } from 'vitest';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { replaceMadeUpName } from './replace-made-up-name.ts';

const { service, store, add } = serviceInMemory();
const MADE_UP = '\u200bNoterra Meeting: Mar 3rd 9:05 am';

function hold(behaviour: string, more: Partial<Meeting> = {}) {
  const anna = add('Contributor');
  const { teamId, accountId } = anna;
  savePreferences(store, memberPreferencesId(teamId, accountId), { meetingTitleBehaviour: behaviour });
  const record = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
  return makeMeeting(store, anna, {
    meeting: { description: MADE_UP, externalContactId: contactIdOf(record), ...more },
    contents: { speechData: [{ speaker: 'Ada', text: 'Hello.', start: 0, end: 900 }] },
  });
}

const nameOf = ({ $id }: Meeting) => store.get(meetings, $id)?.description;

it.each<[string, Partial<Meeting>, string]>([
  ['ai_generated', {}, 'Ada Byron'],
  ['ai_generated', { description: 'Talk with Ada' }, 'Talk with Ada'],
  ['contact_name', {}, 'Ada Byron'],
  ['contact_name', { description: 'Tom Berg', isDescriptionGenerated: true }, 'Ada Byron'],
  ['contact_name', { description: 'Tom Berg' }, 'Tom Berg'],
  // The only guest who speaks.
  ['contact_name', { externalContactId: null }, 'Ada'],
  ['off', {}, MADE_UP],
])('with "%s", %o is named %j', async (behaviour, more, name) => {
  const meeting = hold(behaviour, more);
  await replaceMadeUpName(service, meeting);
  expect(nameOf(meeting)).toBe(name);
});

it('lets a model find a better name than the rules, but leaves one that is typed meanwhile', async () => {
  const [meeting, typed] = [hold('ai_generated'), hold('ai_generated')];
  await replaceMadeUpName(service, meeting);
  const models = await startModels({
    hear: () => undefined,
    write: () => {
      store.update(meetings, typed.$id, { description: 'Typed' });
      return { name: 'Ada, for Halden’s data team' };
    },
  });
  Object.assign(service.settings, models.settings);
  for (const one of [meeting, typed]) await replaceMadeUpName(service, one);
  models.stop();
  expect([meeting, typed].map(nameOf)).toEqual(['Ada, for Halden’s data team', 'Typed']);
});
