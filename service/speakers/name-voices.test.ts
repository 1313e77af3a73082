/*
 * Checks whom nameVoices names, and above all whom it leaves without a name. The first test gives
 * it short talks directly, with the people who may be there, and compares every name it gives. The
 * second goes through measureTalks, which reads written talks from text files, calls nameVoices
 * for each, and reports wrong names and whether every voice has one. The manners that nameVoices
 * weighs come from the learned weights, so learning anew can change the results of both.
 */
import { expect, it } from 'vitest';
import { CANDIDATE, heard, RECRUITER } from '../../tests/heard-lines.ts';
import type { Who } from '../transcripts/hear-recording.ts';
import { measureTalks } from './measure.ts';
import { nameVoices, type People } from './name-voices.ts';

/**
 * The talks mostly use first names or "Dan", while the results hold these full names, since a
 * spoken name is matched to a person and that person's whole name is given.
 */
const [OLIVIA, DANIEL] = ['Olivia Hart', 'Daniel Brooks'];
/**
 * Nobody is invited here, so in a talk of two, one answer to a name can be enough, and once the
 * guest is found, the other voice may get the member's name. A row with `invited` loses both: a
 * name must then be answered twice, and nobody is named for being the one who is left.
 */
const PEOPLE = { member: OLIVIA, guest: { name: DANIEL, isCandidate: true }, colleagues: ['Marcus Bell'] };

// Each row has the lines by voice, the names expected, and other people where PEOPLE doesn't fit.
// A voice missing from the names must stay without one. 'member' gets the member's name without
// saying it, unless a colleague's is said there, while 'guest' needs evidence. "Is that Daniel?"
// before "Speaking." counts as if the guest had said the name. A voice with fewer than 25 words
// has no manner, so very short rows rest on names alone.
it.each<[said: [Who, string][], names: Partial<Record<Who, string>>, more?: People]>([
  // Whoever says a name, or answers to it, has it.
  [
    [
      ['member', 'Is that Daniel?'],
      ['guest', 'Speaking.'],
    ],
    { member: OLIVIA, guest: DANIEL },
  ],
  [
    [
      ['member', 'Hello?'],
      ['guest', 'My name is Daniel and I’m ringing about the job.'],
    ],
    { member: OLIVIA, guest: DANIEL },
  ],
  [
    [
      [1, 'Hi Dan, can you hear me? So I’m Olivia.'],
      [2, 'Hi Olivia, yes, very well. Thanks for ringing back, I wanted to tell you that I got the offer.'],
      [1, 'Great!'],
    ],
    { 1: OLIVIA, 2: DANIEL },
  ],
  [
    [
      [1, 'Hi Daniel, my name’s Olivia. Did you speak to Marcus?'],
      [2, 'Hi Olivia. Yes, I did.'],
      [1, 'Great!'],
    ],
    { 1: OLIVIA, 2: DANIEL },
  ],
  // The number alone tells nobody's name, nor does it help to be asked for.
  [
    [
      ['member', RECRUITER],
      ['guest', 'Yes.'],
    ],
    { member: OLIVIA },
  ],
  [
    [
      ['member', 'Hello, is this Daniel Brooks?'],
      ['guest', `No, this is the front desk. ${CANDIDATE}`],
    ],
    { member: OLIVIA },
  ],
  // Who has no time, or wants another minute, is still the one who was called.
  [
    [
      ['member', 'Hi Daniel, it’s Olivia. Is it a bad time?'],
      ['guest', `No, it’s fine. ${CANDIDATE}`],
    ],
    { member: OLIVIA, guest: DANIEL },
  ],
  [
    [
      ['member', 'Hello, is that Daniel?'],
      ['guest', `Hang on, I’ll just close the door. ${CANDIDATE}`],
    ],
    { member: OLIVIA, guest: DANIEL },
  ],
  [
    [
      ['member', 'Hello, is that Daniel?'],
      ['guest', 'Hang on, I’ll get him.'],
    ],
    { member: OLIVIA },
  ],
  // Whoever brings two people together has another name.
  [
    [
      [1, 'Daniel, this is Marcus, he leads the team. Marcus, this is Daniel.'],
      [2, `Hi Marcus. ${CANDIDATE}`],
      [3, 'Hi Daniel, nice to meet you.'],
      [1, RECRUITER],
    ],
    {},
  ],
  [[['guest', `My name is Blessing Adu and I am calling about the job. ${CANDIDATE}`]], {}],
  [
    [
      [1, RECRUITER],
      [2, `Hello, this is Precious. ${CANDIDATE}`],
    ],
    { 1: OLIVIA },
  ],
  [[['guest', 'Hi, it’s Daniel from the dentist’s, your appointment is on Monday.']], {}],
  [
    [
      [1, RECRUITER],
      [2, `${CANDIDATE} Daniel is my brother.`],
    ],
    { 1: OLIVIA },
  ],
  [
    [
      [1, RECRUITER],
      [2, `I’m the interpreter, so I’ll say it as he does. ${CANDIDATE}`],
    ],
    { 1: OLIVIA },
  ],
  [
    [
      [1, `${RECRUITER} And what was your name again?`],
      [2, `Josh Penny. ${CANDIDATE}`],
    ],
    { 1: OLIVIA },
  ],
  // Who speaks of somebody by their name isn't them, and who names a company has no other name.
  [
    [
      [1, 'Hi there, thanks for making time.'],
      [2, 'Hello, no problem.'],
      [1, 'Daniel, what did you think of him?'],
      [
        2,
        'I liked him. I run the team myself, I have been here for nine years, and I would like such a person.',
      ],
      [1, 'And when could he start?'],
      [2, 'I would need somebody in May. My notice was three months when I came here, so I know how it is.'],
    ],
    {},
  ],
  [
    [
      [1, 'Who would you like to see again?'],
      [2, 'Daniel Brooks.'],
      [1, 'Good. And when?'],
      [2, 'On Monday.'],
    ],
    {},
  ],
  [
    [
      [1, 'Hello again.'],
      [2, 'Hello.'],
      [1, 'Have you seen all four?'],
      [2, 'I have.'],
      [1, 'And who would you take?'],
      [2, 'It’s Daniel.'],
    ],
    {},
  ],
  [
    [
      [1, 'Hi Daniel, it’s Olivia from Kestrel.'],
      [2, 'Hi Olivia.'],
      [1, 'Who are you working for?'],
      [2, `Dunmore Textiles. ${CANDIDATE}`],
      [1, 'And who put you forward there?'],
      [2, 'This is Sanjay from Barlow Lifting, an old friend.'],
    ],
    { 1: OLIVIA, 2: DANIEL },
  ],
  // A name may be any word, too.
  [
    [
      [1, 'Hi Will, it’s Olivia.'],
      [2, 'Hi Olivia.'],
      [1, 'Will you need a visa?'],
      [2, 'I won’t.'],
    ],
    { 1: OLIVIA, 2: 'Will Turner' },
    { ...PEOPLE, guest: { name: 'Will Turner', isCandidate: true } },
  ],
  // Of several people, anybody may answer.
  [
    [
      [1, 'Good morning, Daniel.'],
      [2, 'Good morning.'],
      [3, 'Hello, both.'],
    ],
    {},
  ],
  [
    [
      [1, `Hi Marcus, your microphone’s broken, right? ${RECRUITER}`],
      [2, `Thank you. ${CANDIDATE}`],
    ],
    { 2: DANIEL },
    { ...PEOPLE, invited: ['Marcus Bell'], colleagues: [] },
  ],
  // A colleague may have held the talk, and a guest may have a colleague's first name.
  [
    [
      [1, `Hi, this is Marcus. ${RECRUITER}`],
      [2, CANDIDATE],
    ],
    { 1: 'Marcus Bell', 2: DANIEL },
  ],
  [
    [
      [1, RECRUITER],
      [2, `I’m Marcus. ${CANDIDATE}`],
    ],
    { 1: OLIVIA },
  ],
  [
    [
      [1, RECRUITER],
      [2, `I’m Olivia, too. ${CANDIDATE}`],
    ],
    {},
  ],
])('%j', (said, names, people = PEOPLE) => {
  const found = nameVoices(heard(...said), people).names;
  // Numbers of voices become text as keys of an object, on both sides alike. The whole object is
  // compared, so a name too many fails as a missing one does, and {} demands that nobody is named.
  expect(Object.fromEntries(found)).toEqual(names);
});

it('gives nobody’s words to somebody else, and names both in ordinary interviews', () => {
  // Found beside this test, wherever it is started from. `learn.ts` doesn't read this folder;
  // talks that are also learned from would make the share below say less about new ones.
  const talksOf = (file: string) => measureTalks(new URL(`./unseen/${file}.txt`, import.meta.url));
  const ordinary = talksOf('ordinary');
  const others = ['somebody-else', 'about-candidates'].flatMap(talksOf);
  // No wrong name is tolerated, while a missing one is. The talks themselves are compared with an
  // empty list, so a failure shows their titles and the wrong names.
  expect([...others, ...ordinary].filter(({ wrong }) => wrong.length > 0)).toEqual([]);
  const interviews = ordinary.filter(({ title }) => title.startsWith('talk with the candidate'));
  // One voice without a name makes the whole interview count as not known. Of 20 interviews, 17
  // are enough (0.85) and 16 are not, as 0.8 isn't greater than itself. Without any interview the
  // share is NaN, which fails too, so a changed heading in the file can't pass unnoticed.
  expect(interviews.filter(({ isKnown }) => isKnown).length / interviews.length).toBeGreaterThan(0.8);
});
