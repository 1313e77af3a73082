/*
 * Makes a note from a whole interview in which bare numbers answer questions of several kinds, and
 * checks which answers it quotes.
 */
import { expect, test } from 'vitest';
import { BULLETS, EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { plainText } from '../../texts/html.ts';
import { noteFromTalk } from './note-from-talk.ts';

test('a note on pay and notice has the numbers that tell of these, and no others', () => {
  const said = `Tell me about your current job.
I run marketing for a garden centre chain in Kent, mostly newsletters and the summer campaigns.
How big was your team?
Five plus two experts.
And your budget?
Two hundred thousand a year.
What were your GCSEs like?
Five.
And why do you want to leave?
The owner sold up and the new people want everything done from Leeds.
What are you on at the moment?
Forty two.
And what would you want?
Forty eight.
Notice?
Six weeks.`;
  // Even lines are Rita's questions and odd ones Gail's answers, so a line added to the talk must
  // keep the pairs intact.
  const speechData = said.split('\n').map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: line % 2 === 0 ? 'Rita' : 'Gail',
    text,
  }));
  const meetingNotes = ['Experience', 'Salary and Notice'].map((name) => ({
    ...EMPTY_CATEGORY,
    $id: name,
    name,
    detailLevel: BULLETS,
    manualNote: null,
    combinedNote: null,
  }));
  // Both categories are passed, though just the second is written. Team size, budget and exam
  // results must stay out. The first line is dropped and the others are cut to their last
  // quotation, so the order of the answers counts, too.
  const note = noteFromTalk(meetingNotes[1]!, { meetingNotes, speechData, teamNames: ['Rita'] });
  const answers = plainText(note).split('\n').slice(1);
  expect(answers.map((line) => line.split('“').at(-1))).toEqual([
    'Forty two.”',
    'Forty eight.”',
    'Six weeks.”',
  ]);
});
