/*
 * Checks that numbers and times people changed in the quotes of a note find their way back into
 * the talk, and that unchanged quotes leave it alone. `withNote` builds a meeting from one fixed
 * talk and a note with the given lines, and `correctTalk` returns it with new `speechData`, which
 * the tests compare with what was said. The last test follows such a correction on into field
 * values, a document and a chat answer.
 */
import { expect, test } from 'vitest';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { makeNote } from '../../../tests/make-note.ts';
import { RECORD_FIELDS } from '../../integrations/record-fields.ts';
import { readTalks } from '../approved/talks.ts';
import { findAnswer } from '../chat/find-answer.ts';
import { fillFromWords } from '../documents/fill-from-words.ts';
import { writeNote } from '../notes/write-note.ts';
import { findValues } from '../values/fill-fields.ts';
import { correctTalk } from './correct-talk.ts';

/**
 * Order matters: `withNote` gives even places to Rita and odd ones to Gail, so each question must
 * stand right before its answer.
 */
const SAID = [
  'How many people report to you?',
  'Twelve.',
  'What do you earn at the moment?',
  'Well, thirty eight thousand. And the van.',
  'And your notice?',
  'Yeah, I have to give them two months.',
  'And what would you want?',
  '[unclear]',
];

const withNote = (...lines: string[]) => ({
  meetingNotes: [
    {
      ...EMPTY_CATEGORY,
      $id: '1',
      name: 'Salary and Notice',
      manualNote: null,
      combinedNote: `<p>In the words of Gail:</p><ul>${lines.map((line) => `<li>${line}</li>`).join('')}</ul>`,
    },
  ],
  speechData: SAID.map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: line % 2 ? 'Gail' : 'Rita',
    text,
  })),
  teamNames: ['Rita'],
  guestName: 'Gail',
  contactType: 'candidate' as const,
  countries: ['GB'],
});
/**
 * The first quote is found by the question before it. The second has no question, so its words
 * beside the number must be enough to find the sentence.
 */
const [PAY, NOTICE] = [
  '“What do you earn at the moment?” “48,000. And the van.”',
  '“I have to give them 2 weeks.”',
];

// Just the number changes, so “Well,” stays although the quote leaves it out. An unclear line has
// no number to swap and takes the whole quote. “48,000.” alone has neither a question nor enough
// other words to be placed.
test.each([
  [PAY, ['Well, 48,000. And the van.']],
  ['“What do you earn at the moment?” Gail: “About 48,000 before tax.”', ['Well, 48,000. And the van.']],
  [NOTICE, ['Yeah, I have to give them 2 weeks.']],
  ['“And your notice?” “I only have to give 2 weeks.”', ['Yeah, I have to give them 2 weeks.']],
  ['“And what would you want?” “52,000 at least.”', ['52,000 at least.']],
  // A whole exchange
  [
    `${PAY} “And your notice?” “Yeah, I have to give them 2 weeks.” “And what would you want?” “52,000.”`,
    ['Well, 48,000. And the van.', 'Yeah, I have to give them 2 weeks.', '52,000.'],
  ],
  // These correct nothing.
  ['“What do you earn at the moment?” “Well, thirty eight thousand. And the van.”', []],
  ['“What do you earn at the moment?” “Thirty eight thousand and the van.”', []],
  ['“48,000.”', []],
  ['“I have to give up 2 weeks of holiday.”', []],
  ['She calls it “plan 2”.', []],
])('a note that says %s changes what was heard to %j', (line, changed) => {
  const texts = correctTalk(withNote(line)).speechData.map(({ text }) => text);
  // Lines that stayed as they were drop out, so an empty list means that nothing was corrected.
  expect(texts.filter((text) => !SAID.includes(text))).toEqual(changed);
});

// Without names, an answer ends with its line. In the last row Rita repeats the right number,
// which must not count as Gail having said it.
test.each([
  ['Rita', 'Gail', 'Okay, four weeks is fine.'],
  ['', '', 'Okay, four weeks is fine.'],
  ['Rita', 'Gail', 'Eight weeks, okay.'],
])('a number is put right where it was misheard: between “%s” and “%s”, who says “%s”', (...row) => {
  const [names, repeated] = [row.slice(0, 2), row[2]];
  const said = ['And your notice?', 'Hey, weeks.', repeated];
  const { speechData, ...meeting } = withNote('“And your notice?” “Eight weeks.”');
  // Places 0 and 2 get the first name, place 1 the second. “Hey,” is the one word that the quote
  // lacks, so “Eight” replaces it, comma included.
  const heard = said.map((text, line) => ({ ...speechData[line]!, speaker: names[line % 2]!, text }));
  const texts = correctTalk({ ...meeting, speechData: heard }).speechData.map(({ text }) => text);
  expect(texts).toEqual([said[0], 'Eight weeks.', said[2]]);
});

test('quotes that nobody has changed correct nothing', async () => {
  for (const { title, meeting } of readTalks()) {
    const note = makeNote('Summary', { detailLevel: 1 });
    const combinedNote = await writeNote({ settings: {} }, note, { ...meeting, meetingNotes: [note] });
    const { speechData } = correctTalk({ ...meeting, meetingNotes: [{ ...note, combinedNote }] });
    // The title tells which talk failed.
    expect(speechData, title).toEqual(meeting.speechData);
  }
});

test('what somebody has corrected in a note is proposed, sent and answered', () => {
  const meeting = withNote(PAY, NOTICE);
  // The fields are read from the meeting as it is, while the document and the answer below get the
  // corrected talk.
  expect(findValues(RECORD_FIELDS.candidate, meeting)).toMatchObject({
    salary: { amount: 48_000 },
    noticePeriod: '2 weeks',
  });
  const facts = { ...correctTalk(meeting), hostName: 'Rita', startTime: '2027-01-01T10:00:00.000Z' };
  expect(fillFromWords('<p>[Notice period]</p>', facts)).toBe('<p>2 weeks</p>');
  const answer = findAnswer(correctTalk(meeting), { question: 'What does she earn?', history: [] });
  expect(answer).toContain('48,000');
  // The old figure would still be here if the answer quoted the talk as it was heard.
  expect(answer).not.toContain('thirty eight');
});
