import { expect, test } from 'vitest';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { RECORD_FIELDS } from '../../integrations/record-fields.ts';
import { findAnswer } from '../chat/find-answer.ts';
import { fillFromWords } from '../documents/fill-from-words.ts';
import { findValues } from '../values/fill-fields.ts';
import { correctTalk } from './correct-talk.ts';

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
const [PAY, NOTICE] = [
  '“What do you earn at the moment?” “48,000. And the van.”',
  '“I have to give them 2 weeks.”',
];

test.each([
  [PAY, ['48,000. And the van.']],
  [
    '“What do you earn at the moment?” Gail: “About 48,000 before tax.”',
    ['About 48,000 before tax. And the van.'],
  ],
  [NOTICE, ['I have to give them 2 weeks.']],
  ['“And what would you want?” “52,000 at least.”', ['52,000 at least.']],
  // More than the number was misheard.
  ['“I only have to give them 2 weeks.”', ['I only have to give them 2 weeks.']],
  // These correct nothing.
  ['“What do you earn at the moment?” “Well, thirty eight thousand. And the van.”', []],
  ['“48,000.”', []],
  ['She calls it “plan 2”.', []],
])('a note that says %s changes what was heard to %j', (line, changed) => {
  const texts = correctTalk(withNote(line)).speechData.map(({ text }) => text);
  expect(texts.filter((text) => !SAID.includes(text))).toEqual(changed);
});

test('what somebody has corrected in a note is proposed, sent and answered', () => {
  const meeting = withNote(PAY, NOTICE);
  expect(findValues(RECORD_FIELDS.candidate, meeting)).toMatchObject({
    salary: { amount: 48_000 },
    noticePeriod: '2 weeks',
  });
  const facts = { ...correctTalk(meeting), hostName: 'Rita', startTime: '2027-01-01T10:00:00.000Z' };
  expect(fillFromWords('<p>[Notice period]</p>', facts)).toBe('<p>2 weeks</p>');
  const answer = findAnswer(correctTalk(meeting), { question: 'What does she earn?', history: [] });
  expect(answer).toContain('48,000');
  expect(answer).not.toContain('thirty eight');
});
