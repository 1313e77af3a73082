/*
 * Gives short talks of two or three numbered voices to findSpokenNames and checks what it makes of
 * the names in them. Manners of talking play no part here, so each row depends on the words around
 * a name and on who speaks next.
 */
import { expect, it } from 'vitest';
import { heard } from '../../tests/heard-lines.ts';
import { findSpokenNames } from './spoken-names.ts';

/**
 * They are passed as those who are expected, so an unknown name that sounds much like one of
 * theirs is left open, not taken for a stranger's.
 */
const PEOPLE = ['Olivia Hart', 'Daniel Brooks'];

// The order of lines matters, not the numbers: in "Hi Daniel, it’s Olivia from Kestrel." the
// greeting counts for whichever other voice replies, and the second name for the speaker.
it.each<[said: [number, string][], who: Record<number, string>, strangers?: number[], absent?: string[]]>([
  [
    [
      [1, 'Hi Daniel, it’s Olivia from Kestrel.'],
      [2, 'Hello.'],
    ],
    { 1: 'Olivia Hart', 2: 'Daniel Brooks' },
  ],
  [
    [
      [1, 'Hello, this is Olivia Hart. Is that Daniel?'],
      [2, 'Speaking.'],
    ],
    { 1: 'Olivia Hart', 2: 'Daniel Brooks' },
  ],
  [
    [
      [2, 'Thanks for your time, Olivia.'],
      [1, 'Take care, Dan.'],
    ],
    { 1: 'Olivia Hart', 2: 'Daniel Brooks' },
  ],
  [
    [
      [1, 'Good morning Mr. Brooks. How are you?'],
      [2, 'Fine.'],
    ],
    { 2: 'Daniel Brooks' },
  ],
  [
    [
      [1, 'Daniel, can you tell me what you do?'],
      [2, 'I can.'],
    ],
    { 2: 'Daniel Brooks' },
  ],
  [
    [
      [1, 'Olivia speaking.'],
      [2, 'Oh hi.'],
    ],
    { 1: 'Olivia Hart' },
  ],
  // Whoever is spoken of isn't there.
  [
    [
      [1, 'It’s about Daniel.'],
      [2, 'I was his boss.'],
    ],
    {},
    [],
    ['Daniel Brooks'],
  ],
  [
    [
      [1, 'How was he?'],
      [2, 'Daniel was great. Daniel’s reports were always on time.'],
    ],
    {},
    [],
    ['Daniel Brooks'],
  ],
  [
    [
      [1, 'Hi Marcus, I’m calling about Daniel Brooks.'],
      [2, 'Sure.'],
    ],
    {},
    [2],
    [],
  ],
  [
    [
      [1, 'Hi, this is Ben from Kestrel.'],
      [2, 'Hi Ben.'],
    ],
    {},
    [1],
  ],
  // Contradictions, misheard names and other words with capitals tell nothing.
  [
    [
      [1, 'Hi Daniel.'],
      [2, 'Hi Daniel.'],
    ],
    {},
  ],
  [
    [
      [1, 'Hi Danielle.'],
      [2, 'Hi Olivier. This is Monday. Hi There.'],
    ],
    {},
  ],
  [
    [
      [1, 'Hi Daniel.'],
      [2, 'Hi.'],
      [3, 'Hello.'],
    ],
    {},
  ],
  [
    [
      [1, 'Hi Daniel.'],
      [2, 'Daniel, nice to see you.'],
      [3, 'Hello.'],
    ],
    { 3: 'Daniel Brooks' },
  ],
])('%j', (said, who, strangers = [], absent = []) => {
  // Two colleagues share a first name on purpose: "Marcus" fits both, so it is nobody's in
  // particular.
  const found = findSpokenNames(heard(...said), PEOPLE, ['Marcus Bell', 'Marcus Reed']);
  expect(Object.fromEntries(found.named)).toEqual(who);
  if (strangers.length > 0) expect([...found.strangers]).toEqual(strangers);
  if (absent.length > 0) expect([...found.mentions.keys()]).toEqual(absent);
});
