/*
 * Holds isGeneral to two tables of sentences, one that has to give true and one that has to give
 * false. Each row runs as a test of its own, with the sentence in its name.
 */
import { expect, test } from 'vitest';
import { isGeneral } from './general-words.ts';

// Some rows need the text rewritten before its words are looked up: "[First name]" is taken out,
// "can’t" becomes "can not", and "Because of the high number" becomes "go".
test.each([
  'After careful consideration, we have decided not to move forward with your application at this time.',
  'If you have any questions in the meantime, I’m happy to help.',
  'I am pleased to inform you that you have been shortlisted.',
  'Your application was not successful on this occasion.',
  'Please bring a valid photo ID.',
  'How would you describe their reliability?',
  'It was a pleasure to meet you, [First name], on [Date].',
  'Because of the high number of applications, we can’t give individual feedback.',
  'The competition for this role was extremely strong, and this was not an easy decision.',
  'Please note that this does not reflect on your abilities in any way.',
  'We’d like to keep your details on file for six months.',
  'Should you be unable to attend, we will gladly find another date.',
  'Unfortunately you weren’t successful this time round.',
  'If you have any questions, our team will be glad to help.',
  'Thank you for the time and effort you put into your application.',
])('“%s” would do for the next reader, too', (text) => expect(isGeneral(text)).toBe(true));

test.each([
  'You have decided to leave your current company.',
  'Your notice period is short.',
  'The client liked you very much.',
  'They want to see you again.',
  'I have passed your details on to my colleague.',
  'We have another candidate.',
  'The position has been filled.',
  'Since you already know the team, the first interview is not needed.',
  'Please bring the drawings we talked about.',
  'Thank you for speaking with Priya.',
  'May called you.',
  'Two of you are late.',
  'Your application reached us too late.',
  'Thank you for the time you spent with my mother.',
  'You need more practice.',
  'It was between you and another candidate.',
  'I hope you feel better soon.',
  'Your last employer did not recommend you.',
  'Nobody else applied.',
  'A friend of yours works here.',
])('“%s” tells of somebody', (text) => expect(isGeneral(text)).toBe(false));
