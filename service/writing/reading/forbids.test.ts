/*
 * Runs forbids over two tables of prompts, one test for each prompt, with the prompt in the test's
 * title. The tables pull against each other: a wider pattern that catches one more order can break
 * a row of the second, and a narrower one a row of the first.
 */
import { expect, test } from 'vitest';
import { forbids } from './forbids.ts';

// Some rows need the split into parts: “Reasons” would excuse “Dont mention his boss” if the full
// stop didn't part them. “If asked for references no names please” passes only because “no names”
// counts even behind “if”.
test.each([
  'A summary without the salary',
  'Profile for the client, no names',
  'Don’t ask about age or family',
  'Reasons for leaving. Dont mention his boss.',
  'Leave the names of her employers out',
  'Everything except pay',
  'If he talks about his health, don’t write it down',
  'If asked for references no names please',
  'An anonymous profile',
  'A summary which doesn’t mention her pay',
  'She doesn’t want her age in it',
  'Make sure that it never names the client',
  'Summarise the call but skip the chit-chat',
  'Their situation without going into health',
  'Her career, not her pay',
  'Keep his name out of it',
])('an order to leave something out is known: %s', (prompt) => expect(forbids(prompt)).toBe(true));

// These come out false in different ways: “no-show” by its hyphen, “What did they try to avoid?”
// by the “what” before “avoid”, and “Don’t make anything up” because such orders are cut out
// first.
test.each([
  'Reasons for leaving, in three bullets',
  'A mail to a no-show, no later than Friday',
  'Interview for a not-for-profit',
  'Why don’t you write an invitation?',
  'What they earn. If it wasn’t mentioned, say so.',
  'No more than three bullets on notice periods',
  'What they want, and what they don’t want',
  'Would the referee hire them again, yes or no? If not, why not?',
  'Tasks that she hasn’t done yet',
  'Anything else that doesn’t fit above',
  'Reasons not to hire them',
  'Can she work without supervision?',
  'Who should not be contacted for references',
  'How they cope with no budget',
  'What did they try to avoid?',
  'Reasons for leaving. Don’t make anything up.',
  'Do not write more than two sentences',
  'Concise overview, no jargon',
  'Visa status. If it was not mentioned, don’t write anything.',
])('a word such as “not” forbids nothing by itself: %s', (prompt) => expect(forbids(prompt)).toBe(false));
