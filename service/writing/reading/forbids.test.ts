import { expect, test } from 'vitest';
import { forbids } from './forbids.ts';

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
])('what forbids something is known by its words: %s', (prompt) => expect(forbids(prompt)).toBe(true));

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
])('what only sounds like it forbids nothing: %s', (prompt) => expect(forbids(prompt)).toBe(false));
