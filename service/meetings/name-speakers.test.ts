import { expect, it } from 'vitest';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import type { HeardLine, Who } from '../writing/hear-recording.ts';
import { feedingSources } from './feeding-sources.ts';
import { makeMeeting, meetingContents } from './meetings.ts';
import { nameSpeakers, renameGuest } from './name-speakers.ts';
import { rememberOwnTexts } from './own-texts.ts';

const { store, add } = serviceInMemory();
const QUESTIONS = 'And where do you work today? Tell me about your team. How long is your notice?';

const heard = (...said: [who: Who | undefined, text: string][]): HeardLine[] =>
  said.map(([who, text], index) => ({
    speaker: '',
    who,
    text,
    start: index * 1000,
    end: index * 1000 + 900,
  }));

const anna = add('Contributor');
const record = { teamId: anna.teamId, system: 'bullhorn', name: 'Ada Byron (Halden Labs)' } as const;
for (const [number, type] of [['7', 'candidate'] as const, ['8', 'job'] as const])
  store.insert(trackingRecords, { ...record, number, type, emails: [], phoneNumbers: [] });
const linked = { externalContactId: contactIdOf({ ...record, number: '7', type: 'candidate' }) };

it.each<[string, Partial<Meeting>, HeardLine[], string[], Map<Who, string>?]>([
  ['the sides of a call', linked, heard(['member', 'Hello.'], ['guest', 'Hi.']), ['member', 'Ada Byron']],
  [
    'a side behind which several people may sit',
    { ...linked, personIds: ['a', 'b'] },
    heard(['member', 'Hello.'], ['guest', 'Hi.']),
    ['member', 'Speaker 2'],
  ],
  [
    'the member who asks, and the only other person',
    linked,
    heard([1, 'At a bank. Is that fine?'], [2, QUESTIONS], [undefined, 'Mm.']),
    ['Ada Byron', 'member', ''],
  ],
  [
    'several guests',
    linked,
    heard([1, QUESTIONS], [2, 'At a bank.'], [3, 'I do, too.']),
    ['member', 'Speaker 2', 'Speaker 3'],
  ],
  [
    'people who ask alike',
    linked,
    heard([1, QUESTIONS], [2, 'Who asks? And why? Do you know?']),
    ['Speaker 1', 'Speaker 2'],
  ],
  [
    'a member whose voice is known',
    linked,
    heard([1, QUESTIONS], [2, 'At a bank.']),
    ['Ada Byron', 'Bea'],
    new Map([[2, 'Bea']]),
  ],
  [
    'a talk on a job order',
    { externalContactId: contactIdOf({ ...record, number: '8', type: 'job' }) },
    heard([1, QUESTIONS], [2, 'A nurse.']),
    ['member', 'Speaker 2'],
  ],
])('names %s', (_, about, lines, names, known?: Map<Who, string>) => {
  const meeting = makeMeeting(store, anna, { meeting: about });
  const named = nameSpeakers(store, meeting, lines, known);
  const expected = names.map((name) => (name === 'member' ? meeting.hostName : name));
  expect(named.map(({ speaker }) => speaker)).toEqual(expected);
  expect(named[0]).not.toHaveProperty('who');
});

it('leaves open which of two members speaks who have both recorded', () => {
  const meeting = makeMeeting(store, anna, { meeting: linked });
  for (const { accountId } of [anna, add('Contributor')]) {
    const { teamId } = anna;
    store.insert(feedingSources, {
      ...{ teamId, accountId, meetingId: meeting.$id, type: 'local', details: {}, hasRecorded: true },
    });
  }
  const named = nameSpeakers(store, meeting, heard([1, QUESTIONS], [2, 'At a bank.']));
  expect(named.map(({ speaker }) => speaker)).toEqual(['Speaker 1', 'Speaker 2']);
});

it('names the person whom a meeting is linked to afterwards, and nobody once the link is gone', () => {
  const meeting = makeMeeting(store, anna, {});
  const { $id } = meeting;
  const read = () => store.get(meetingContents, $id)?.speechData?.map(({ speaker }) => speaker);
  const speechData = nameSpeakers(store, meeting, heard([1, QUESTIONS], [2, 'At a bank.']));
  store.update(meetingContents, $id, { speechData });
  rememberOwnTexts(store, $id, [['transcript', JSON.stringify(speechData)]]);
  expect(read()).toEqual([meeting.hostName, 'Speaker 2']);
  renameGuest(store, meeting, { ...meeting, ...linked });
  expect(read()).toEqual([meeting.hostName, 'Ada Byron']);
  renameGuest(store, { ...meeting, ...linked }, meeting);
  expect(read()).toEqual([meeting.hostName, 'Speaker 2']);
});
