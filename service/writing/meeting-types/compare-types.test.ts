import { expect, test } from 'vitest';
import { BROUGHT_TALK, readTalkTranscript } from '../../recordings/sample-talk.ts';
import { compareTypes } from './compare-types.ts';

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
  expect(compareTypes([INTERVIEW], ofClient)).toBeUndefined();
  expect(compareTypes([INTERVIEW, INTAKE], ['Hello, can you hear me?', 'Yes, I can.'])).toBeUndefined();
  const voicemail = [
    "Kowalski here. I'm calling about the drivers you sent us on Monday.",
    "One of them didn't turn up today. Please call me back before four.",
  ];
  expect(compareTypes([INTERVIEW, INTAKE], voicemail)).toBeUndefined();
});

test('a long script for another job finds no talk by its many words', () => {
  const script = `${ofCandidate.join(' ').split(' ').slice(0, 40).join(' ')} forklift pallets scanner pickers shelves ramps
    drums crates labels loaders freight customs docks seals straps trucks trailers tyres brakes axles cranes hooks`;
  const ofJob = { ...INTERVIEW, name: 'Warehouse Lead', script };
  expect(compareTypes([ofJob, INTERVIEW, INTAKE], ofCandidate)?.index).toBe(1);
});
