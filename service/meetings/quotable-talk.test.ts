/*
 * Checks that words a transcript marks as guessed get into neither notes, published documents nor
 * proposed field values. The first test runs the whole way over an in-memory service: a stored
 * talk becomes notes and documents, the records are settled, and then what the linked record got
 * is read back. The other two call `partTalk` and `writeNote` directly, to pin how guesses are
 * replaced and what a note says in their place.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { CANDIDATE, RECRUITER } from '../../tests/heard-lines.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { writeNotes } from '../processing/write-notes.ts';
import { writeNote } from '../writing/notes/write-note.ts';
import { NOTHING_FOUND, saysNothing } from '../writing/reading/empty-notes.ts';
import { makeMeeting } from './meetings.ts';
import { pushedNotes } from './notes-push.ts';
import { publishedDocuments } from './published-documents.ts';
import { partTalk } from './quotable-talk.ts';
import { settleRecords } from './settle-records.ts';

const { service, store, ask, add } = serviceInMemory();

/** What a record gets and is offered of a talk whose last answer was heard well, or only guessed. */
async function reachRecord(isUnclear: boolean) {
  const owner = add('Contributor');
  const { teamId } = owner;
  const ada = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...ada, emails: [], phoneNumbers: ['+16175550107'] });
  // With `upload` set, the document is published without a member asking for it. Its only content
  // is the bracketed gap, so the published text shows whether the answer was used.
  const profile = { name: 'Profile', value: '<p>[Salary expectation]</p>', upload: true, email: false };
  const type = makeMeetingType(store, owner, { name: 'Interview', documentTemplates: [profile] });
  const lines = [
    RECRUITER,
    CANDIDATE,
    'Which salary would you expect in your next position?',
    'I would want ninety thousand.',
  ];
  const meeting = makeMeeting(store, owner, {
    meeting: { meetingTypeId: type.$id, externalContactId: contactIdOf(ada), status: 'completed' },
    contents: {
      meetingNotes: [makeNote('Pay', { prompt: '<p>Which salary do they expect?</p>' })],
      speechData: lines.map((text, place) => {
        // Even places are the recruiter's and odd ones the candidate's, so the salary answer at
        // place 3 is Ada's.
        const speaker = place % 2 ? 'Ada Byron' : 'Olivia';
        const line = { speaker, text, start: place * 9000, end: place * 9000 + 8000 };
        // Only the last line carries the flag, so the two runs differ in nothing else.
        return place === lines.length - 1 ? { ...line, isUnclear } : line;
      }),
    },
  });
  // Notes and documents have to exist before the records are settled, and the stored results are
  // read only after that.
  await writeNotes(service, meeting);
  await writeFirstDocuments(service, meeting);
  settleRecords(store, meeting.$id);
  const path = endpoints.v1.teams.meetings.fields.getFieldSuggestions(teamId, meeting.$id);
  const fields: { id: string; suggested?: unknown }[] = (await ask(owner, 'GET', path)).data;
  const place = { meetingId: meeting.$id };
  // Optional chaining turns a push or publication that never happened into undefined, which is
  // what the run with a guessed answer expects.
  return {
    notes: store.first(pushedNotes, place)?.notes[0]?.text,
    document: store.first(publishedDocuments, place)?.text,
    proposed: fields.find(({ id }) => id === 'desiredSalary')?.suggested,
  };
}

it('sends and proposes nothing that was only guessed', async () => {
  expect(await reachRecord(false)).toMatchObject({
    notes: expect.stringContaining('ninety thousand'),
    document: '<p>$90,000</p>',
    proposed: { amount: 90_000 },
  });
  expect(await reachRecord(true)).toEqual({ notes: undefined, document: undefined, proposed: undefined });
});

it('says once that an answer was unclear, however many lines it has', () => {
  const say = (speaker: string, text: string, isUnclear?: boolean) => ({
    speaker,
    text,
    start: 0,
    end: 0,
    isUnclear,
  });
  // Ada's first guess opens a notice. The line without a speaker joins it, as an empty name fits
  // anyone, and her next guess joins too. Olivia's guess has another name, so it opens a second
  // notice.
  const { speechData } = partTalk([
    say('Olivia', 'What do you pay?'),
    say('Ada', 'Thirsty two', true),
    say('', '…', true),
    say('Ada', 'and the barn', true),
    say('Olivia', 'I sea', true),
    say('Ada', 'Since May.'),
  ]);
  expect(speechData.map(({ speaker, text }) => `${speaker}: ${text}`)).toEqual([
    'Olivia: What do you pay?',
    'Ada: [unclear]',
    'Olivia: [unclear]',
    'Ada: Since May.',
  ]);
});

it('tells of a note’s subject that an answer could not be made out, only where there was one', async () => {
  const talk = [
    'What do you do at the moment?',
    'I lead payroll at Dunmore Textiles.',
    'What would you want to earn?',
    'Seven tea towels',
  ];
  const lines = talk.map((text, place) => ({
    speaker: place % 2 ? 'Ada' : 'Olivia',
    text,
    start: place * 9000,
    end: place * 9000 + 8000,
    isUnclear: place === 3,
  }));
  // The talk asks about pay but never about a licence, so only the first note may mention an
  // unclear answer.
  const notes = ['Salary', 'Driving licence'].map((name) => makeNote(name, { $id: name }));
  const meeting = { ...partTalk(lines), teamNames: ['Olivia'], meetingNotes: notes };
  const written = await Promise.all(notes.map((note) => writeNote({ settings: {} }, note, meeting)));
  // The unclear line is at place 3 and starts at 3 * 9000 = 27000 ms, hence 00:27.
  expect(written).toEqual(['<p>What was said on this at 00:27 couldn’t be made out.</p>', NOTHING_FOUND]);
  // Both sentences must count as saying nothing. Filtering for those that don't makes a failure
  // show the very wording that isn't recognised.
  expect(
    written.filter((note) => !saysNothing(note)),
    'reworded notes that `SENTENCES` lacks',
  ).toEqual([]);
});
