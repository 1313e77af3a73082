/*
 * Checks which type compareTypes picks for a talk, by its place in the list, and where it or
 * findType has to give none. One helper builds the types, two of which the tests share, and the
 * talks are plain lines: the texts of the sample talk for a candidate, three written ones for a
 * client. Percentages aren't compared, so new weights fail here only once they change the choice.
 */
import { expect, test } from 'vitest';
import { BROUGHT_TALK, readTalkTranscript } from '../../recordings/sample-talk.ts';
import { compareTypes, findType } from './compare-types.ts';

const type = (name: string, ...notes: [name: string, prompt: string][]) => ({
  name,
  notes: notes.map(([title, prompt]) => ({ name: title, prompt })),
  script: '',
});
const INTERVIEW = type(
  'Candidate Interview',
  ['Experience', 'What have they worked on, with which tools, and leading how many people?'],
  ['Pay', 'What do they earn and expect?'],
);
const INTAKE = type('Client Intake', ['Requirements', 'What must the person bring, what is nice to have?']);

const ofCandidate = readTalkTranscript(BROUGHT_TALK).map(({ text }) => text);
const ofClient = [
  'We need a welder for the yard in Leeds, and the team is four people.',
  'They must have a ticket for pipes, and five years at sea would be nice.',
  'We pay up to forty five thousand, and I would interview them myself.',
];

test('finds the type for the people with whom somebody talked, and none where the team has only others', () => {
  expect(compareTypes([INTAKE, INTERVIEW], ofCandidate)?.index).toBe(1);
  expect(compareTypes([INTAKE, INTERVIEW], ofClient)?.index).toBe(0);
  // The talk has a side, or the line above would find nothing. A lone type has no others to lower
  // its certainty, so any score above 0 would give 95 percent; undefined means that it scored 0.
  expect(compareTypes([INTERVIEW], ofClient)).toBeUndefined();
  expect(compareTypes([INTERVIEW, INTAKE], ['Hello, can you hear me?', 'Yes, I can.'])).toBeUndefined();
  const voicemail = [
    "Kowalski here. I'm calling about the drivers you sent us on Monday.",
    "One of them didn't turn up today. Please call me back before four.",
  ];
  expect(compareTypes([INTERVIEW, INTAKE], voicemail)).toBeUndefined();
});

test('files no talk of an unknown kind under the type that is most like it', () => {
  const reference = type(
    'Reference Check',
    ['Strengths', ''],
    ['Weaknesses', ''],
    ['Working relationship', ''],
  );
  const feedback = [
    'So how did it go with Liam yesterday?',
    'He was good, we liked him. He knew his stuff on the budgets.',
    'And anything that worried you?',
    'He was a bit quiet with the team, and he couldn’t tell us how he’d deal with a late supplier.',
    'So is that a no?',
    'No, we’d like to see him again, with Graham this time.',
    'When?',
    'Thursday at ten.',
    'I’ll let him know. And the other one?',
    'Not for us, she was far too senior.',
  ];
  const speechData = feedback.map((text, line) => ({ text, speaker: '', start: line * 9000, end: 0 }));
  const meeting = { speechData, meetingNotes: [], teamNames: [] };
  expect(compareTypes([INTERVIEW, INTAKE, reference], feedback)?.index).toBe(2);
  // findType gets index 2 as well from the same types and lines, so it is isOfKnownKind that turns
  // this into undefined.
  expect(findType([INTERVIEW, INTAKE, reference], feedback, meeting)).toBeUndefined();
});

test('a long script for another job finds no talk by its many words', () => {
  // Both interview types have the same notes, whose words thus occur in two of three types, more
  // than half, and don't count. The 40 words from the talk give this script many hits, but the
  // nouns after them lower its share.
  const script = `${ofCandidate.join(' ').split(' ').slice(0, 40).join(' ')} forklift pallets scanner pickers shelves ramps
    drums crates labels loaders freight customs docks seals straps trucks trailers tyres brakes axles cranes hooks`;
  const ofJob = { ...INTERVIEW, name: 'Warehouse Lead', script };
  expect(compareTypes([ofJob, INTERVIEW, INTAKE], ofCandidate)?.index).toBe(1);
});
