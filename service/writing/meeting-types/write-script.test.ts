import { expect, test } from 'vitest';
import { plainText } from '../../texts/html.ts';
import { writeScript } from './write-script.ts';

const write = async (prompt: string) => {
  const script = await writeScript({ settings: {} }, prompt);
  return {
    headings: [...(script ?? '').matchAll(/<h3>(.*?)<\/h3>/g)].map(([, heading]) => heading),
    questions: plainText(script ?? '').match(/^.*\?.*$/gm)?.length,
    text: plainText(script ?? ''),
  };
};

test.each([
  ['Only questions on motivation for an interview with a baker', ['Motivation']],
  [
    'phone screen w/ pickers, just pay, shift pattern & right to work',
    ['Pay', 'Shift pattern', 'Right to work'],
  ],
  ['Interview a tiler. I want to hear about: Excel, planning. Nothing else.', ['Excel', 'Planning']],
  [
    'Interview a vet, 20 minutes on experience and 10 on motivation',
    ['Experience (20 minutes)', 'Motivation (10 minutes)'],
  ],
  [
    'Exit interview in the order salary, manager',
    ['Welcome', 'Salary', 'Manager', 'Reasons', 'Looking Back', 'Goodbye'],
  ],
  [
    'Reference check, last of all whether they’d hire her again',
    ['Opening', 'Work', 'Conclusion', 'Questions'],
  ],
])('a script has what was asked for, in its order: %s', async (prompt, headings) =>
  expect((await write(prompt)).headings).toEqual(headings),
);

test.each([
  ['Reference check, no more than four questions, start with criticism', 4],
  ['Twenty questions for an interview with a pharmacist', 20],
  ['Interview a vet with one question per topic', 5],
  ['Interview a vet, 5 questions on night shifts and 3 on motivation', 8],
  ['I’ve got 10 minutes with a candidate for site engineer, what do I ask?', 4],
  ['A 45 minute interview with a plumber who lives 20 minutes away', 14],
])('a script is as long as was asked: %s', async (prompt, questions) =>
  expect((await write(prompt)).questions).toBe(questions),
);

test.each([
  [
    'Reference check, only whether he’s afraid of his boss and why he left',
    /^Questions\nAsk whether he’s afraid of his boss\.\nAsk why he left\.$/,
  ],
  [
    'Interview a vet: can she lift dogs, does she have a car?',
    /Questions\nAsk: can she lift dogs\?\nAsk: does she have a car\?\n/,
  ],
])('a script has the questions that a prompt has ready: %s', async (prompt, text) =>
  expect((await write(prompt)).text.replaceAll('• ', '')).toMatch(text),
);

test.each([
  ['Counter-offer call: they’ve been offered more money to stay', /^Where They Stand\n(?!.*name salary)/s],
  [
    'I’m ringing temps on Friday to see who can work. Keep it to 4 questions.',
    /^Opening\n.*See who can work\./s,
  ],
  ['Interview a cook about Zusatzrente', /\nZusatzrente\nAsk about Zusatzrente\.\n(?!.*Zusatzrente)/s],
  ['Call to win a new client: budget', /\nBudget\nWhat can you tell me about budget\?\n/],
  ['Screen a nurse, comp expectations', /\nComp expectations\nWhich salary do you expect\?\n/],
])('a script makes nothing up: %s', async (prompt, text) =>
  expect((await write(prompt)).text.replaceAll('• ', '')).toMatch(text),
);

test('a script says how long the call takes', async () =>
  expect((await write('Half an hour with a candidate')).text).toMatch(/say that the call takes 30 minutes/));
