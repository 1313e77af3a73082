/*
 * Checks how the speakers of a transcript get their names, with one in-memory store whose member,
 * records, person and meeting type are set up once and shared. The table calls `nameSpeakers` and
 * looks at the lines it returns. The last two tests go the whole way: name for good, remember the
 * voices, store the transcript, mark it as the service's own text, change the meeting, then call
 * `nameLater` and `nameAgain`. That order matters, because each step reads what the one before has
 * stored.
 */
import { expect, it } from 'vitest';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { CANDIDATE, heard, RECRUITER } from '../../tests/heard-lines.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { makePerson } from '../people/persons.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { dueTexts } from './due-texts.ts';
import { feedingSources } from './feeding-sources.ts';
import { makeMeeting, meetingContents, meetings } from './meetings.ts';
import { nameAgain, nameForGood, nameLater, nameSpeakers } from './name-speakers.ts';
import { rememberOwnTexts } from './own-texts.ts';

const { store, add } = serviceInMemory();

/**
 * Speaks of the candidate as "she", so that in meetings without a type the words alone have to
 * show that the linked person isn't the one talking.
 */
const REFEREE = `She worked for me for four years, she looked after our accounts and she was very thorough. She never missed a
  deadline, and the others liked her. She could be more patient. I would hire her again, I was sorry when she left us.`;

const anna = add('Contributor');
/**
 * The bracketed part is cut off by `guestOf`, which is why the tests expect plain "Ada Byron".
 */
const record = { teamId: anna.teamId, system: 'bullhorn', name: 'Ada Byron (Halden Labs)' } as const;
// Both records have the same name, so only the type tells them apart: `guestOf` takes no name from
// a job.
for (const [number, type] of [['7', 'candidate'] as const, ['8', 'job'] as const])
  store.insert(trackingRecords, { ...record, number, type, emails: [], phoneNumbers: [] });
const linked = { externalContactId: contactIdOf({ ...record, number: '7', type: 'candidate' }) };
/**
 * Shares the contact id of the candidate's record under another name. `peopleOf` must leave this
 * person out of the other guests, or Addy would count as a second one beside Ada Byron.
 */
const { $id: addy } = makePerson(store, anna.teamId, {
  firstName: 'Addy',
  contactId: linked.externalContactId,
});
/**
 * The word "Reference" in the name is what `isOfTypeAboutGuest` looks for; it also needs a linked
 * candidate.
 */
const referenceCheck = store.insert(meetingTypes, {
  ...store.find(meetingTypes)[0]!,
  teamId: anna.teamId,
  name: 'Reference Check',
}).$id;

// Each row has a title, meeting fields, heard lines, expected names and perhaps known voices.
// Among the expected names, "member" stands for the host's name and an empty one for a line
// without a voice. Numbers follow the order in which voices are first heard: of voices 1 and 2,
// the second is at index 1 and becomes "Speaker 2". The ids "a" and "b" belong to no stored
// person, so each counts as a guest named "?".
it.each<[string, Partial<Meeting>, HeardLine[], string[], Map<Who, string>?]>([
  [
    'the sides of a call',
    linked,
    heard(['member', RECRUITER], ['guest', CANDIDATE]),
    ['member', 'Ada Byron'],
  ],
  [
    'a side behind which several people may sit',
    { ...linked, personIds: ['a', 'b'] },
    heard(['member', 'Hello.'], ['guest', 'Hi.']),
    ['member', 'Speaker 2'],
  ],
  [
    'one of two guests who were invited',
    { ...linked, personIds: ['a', 'b'] },
    heard([1, RECRUITER], [2, CANDIDATE]),
    ['member', 'Speaker 2'],
  ],
  [
    'a recruiter and a candidate',
    linked,
    heard([1, CANDIDATE], [2, RECRUITER], [undefined, 'Mm.']),
    ['Ada Byron', 'member', ''],
  ],
  [
    'a candidate whom the team calls otherwise',
    { ...linked, personIds: [addy] },
    heard([1, RECRUITER], [2, CANDIDATE]),
    ['member', 'Ada Byron'],
  ],
  [
    'several guests',
    linked,
    heard([1, RECRUITER], [2, CANDIDATE], [3, CANDIDATE]),
    ['Speaker 1', 'Speaker 2', 'Speaker 3'],
  ],
  ['people who talk alike', linked, heard([1, RECRUITER], [2, RECRUITER]), ['Speaker 1', 'Speaker 2']],
  ['too few words', linked, heard([1, 'How are you?'], [2, 'Fine.']), ['Speaker 1', 'Speaker 2']],
  [
    'a member whose voice is known',
    linked,
    heard([1, CANDIDATE], [2, RECRUITER]),
    ['Ada Byron', 'Bea'],
    new Map([[2, 'Bea']]),
  ],
  ['a reference', linked, heard([1, RECRUITER], [2, REFEREE]), ['member', 'Speaker 2']],
  [
    'a reference by phone',
    linked,
    heard(['member', 'How was she?'], ['guest', REFEREE]),
    ['member', 'Speaker 2'],
  ],
  [
    'a meeting whose type says that it is a reference check',
    { ...linked, meetingTypeId: referenceCheck },
    heard([1, `Hi Ada. ${RECRUITER}`], [2, CANDIDATE]),
    ['member', 'Speaker 2'],
  ],
  [
    'whoever says their name on the voicemail',
    { ...linked, tags: ['voicemail'] },
    heard([undefined, 'Hi Olivia, it’s Ada, please call me back.']),
    ['Ada Byron'],
  ],
  [
    'nobody by the number that has called',
    { ...linked, tags: ['voicemail'] },
    heard([undefined, 'Hi Olivia, please call me back.']),
    ['Speaker 1'],
  ],
  [
    'a talk on a job order',
    { externalContactId: contactIdOf({ ...record, number: '8', type: 'job' }) },
    heard([1, RECRUITER], [2, CANDIDATE]),
    ['member', 'Speaker 2'],
  ],
])('names %s', async (_, about, lines, names, known: Map<Who, string> = new Map()) => {
  // No feeding source is stored here, so the owner counts as the member who recorded.
  const meeting = makeMeeting(store, anna, { meeting: about });
  const named = await nameSpeakers(store, meeting, lines, { known, absent: [] });
  const expected = names.map((name) => (name === 'member' ? meeting.hostName : name));
  expect(named.map(({ speaker }) => speaker)).toEqual(expected);
  // The voice's key serves only for naming and must not get into the transcript.
  expect(named[0]).not.toHaveProperty('who');
});

// With two different accounts among the sources, `recordedMember` gives undefined, so the
// recruiter's voice keeps its number while the guest is still named.
it('leaves open which of two members speaks who have both recorded', async () => {
  const meeting = makeMeeting(store, anna, { meeting: linked });
  for (const { accountId } of [anna, add('Contributor')]) {
    const { teamId } = anna;
    store.insert(feedingSources, {
      ...{ teamId, accountId, meetingId: meeting.$id, type: 'local', details: {}, hasRecorded: true },
    });
  }
  const named = await nameSpeakers(store, meeting, heard([1, RECRUITER], [2, CANDIDATE]));
  expect(named.map(({ speaker }) => speaker)).toEqual(['Speaker 1', 'Ada Byron']);
});

/** Names the speakers of a transcript that was just heard. */
async function nameFirst(meeting: Meeting, lines: HeardLine[]) {
  // Starting at 0 makes this the whole transcript, as no part can have begun earlier.
  const { named, rememberVoices } = await nameForGood(store, meeting, 0, lines, {
    known: new Map(),
    absent: [],
  });
  // Without the remembered voices, naming again would have to guess them from the names in the
  // transcript.
  rememberVoices();
  return named;
}

it('names the speakers again when the linked record or the type changes, and has what quotes them written anew', async () => {
  const meeting = makeMeeting(store, anna, {});
  const { $id } = meeting;
  const lines = heard([1, RECRUITER], [2, CANDIDATE]);
  const speechData = await nameFirst(meeting, lines);
  store.update(meetingContents, $id, { speechData });
  // `talkToName` gives up on a transcript that isn't known as the service's own, and then nothing
  // would be renamed.
  rememberOwnTexts(store, $id, [['transcript', JSON.stringify(speechData)]]);
  const renamed = async (change: Partial<Meeting>) => {
    // Clears what an earlier round left, so that "summarize" can only come from this change.
    store.remove(dueTexts, $id);
    store.update(meetings, $id, change);
    // `nameAgain` returns at once unless the meeting has been marked here.
    nameLater(store, $id);
    await nameAgain(store, $id);
    const names = store.get(meetingContents, $id)?.speechData?.map(({ speaker }) => speaker);
    return [...names!, store.get(dueTexts, $id)?.from];
  };
  const { hostName } = meeting;
  expect(await renamed(linked)).toEqual([hostName, 'Ada Byron', 'summarize']);
  expect(await renamed({ meetingTypeId: referenceCheck })).toEqual([hostName, 'Speaker 2', 'summarize']);
  // The names stay as they were, but the talk is no longer about a candidate. That alone counts as
  // a change, so the texts are due again.
  expect(await renamed({ externalContactId: null })).toEqual([hostName, 'Speaker 2', 'summarize']);
});

it('has notes that a member changed quote people by their present names, and leaves other words alone', async () => {
  const meeting = makeMeeting(store, anna, { meeting: linked });
  const { $id, hostName } = meeting;
  const speechData = await nameFirst(meeting, heard([1, RECRUITER], [2, CANDIDATE]));
  // Only the first mention is a name before a quotation. The second has no quotation mark after
  // its colon, and the host's name doesn't change.
  const typed = `<p>“Which?” Ada Byron: “Python.”</p><p>Ada Byron: call back. ${hostName}: “Soon.”</p>`;
  const meetingNotes = [makeNote('Skills', { combinedNote: `<p>In the words of Ada Byron:</p>${typed}` })];
  store.update(meetingContents, $id, { speechData, meetingNotes });
  // Only the transcript is remembered, not the note, so the note counts as changed by a member and
  // is edited in place.
  rememberOwnTexts(store, $id, [['transcript', JSON.stringify(speechData)]]);
  const noteAfter = async (change: Partial<Meeting>) => {
    store.update(meetings, $id, change);
    nameLater(store, $id);
    await nameAgain(store, $id);
    return store.get(meetingContents, $id)?.meetingNotes?.[0]?.combinedNote;
  };
  const renamed = typed.replace('Ada Byron: “', 'Speaker 2: “');
  const ofSomebody = `<p>In the words of Speaker 2, in a talk about the candidate:</p>${renamed}`;
  const reference = { meetingTypeId: referenceCheck, ...linked };
  expect(await noteAfter(reference)).toBe(ofSomebody);
  // Speaker 2 keeps that name, and only the words about the candidate go, since no candidate is
  // linked any more.
  expect(await noteAfter({ externalContactId: null })).toBe(`<p>In the words of Speaker 2:</p>${renamed}`);
  // Linking the record again brings those words back once, without doubling them or touching the
  // rest.
  expect(await noteAfter(reference)).toBe(ofSomebody);
});
