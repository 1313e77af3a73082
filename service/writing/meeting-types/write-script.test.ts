import { expect, test } from 'vitest';
import { plainText } from '../../texts/html.ts';
import { writeScript } from './write-script.ts';

const write = async (prompt: string) => {
  const script = (await writeScript({ settings: {} }, prompt)) ?? '';
  const text = plainText(script).replaceAll('• ', '');
  return {
    headings: [...script.matchAll(/<h3>(.*?)<\/h3>/g)].map(([, heading]) => heading),
    questions: text.match(/^(?:Ask .*|.*\?)$/gm)?.length,
    text,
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
    'Quarterly account review with a client: time to hire, fees',
    ['Opening', 'Time to hire', 'Fees', 'Open Points', 'Next Steps'],
  ],
  [
    'Assessment day for graduates, introduction, rules, the exercise and the wrap-up',
    ['Opening', 'Introduction', 'Rules', 'Exercise', 'Wrap-up', 'Open Points', 'Next Steps'],
  ],
  [
    'Exit interview, start with salary, then her manager, and finish with holidays',
    ['Opening', 'Salary', 'Manager', 'Reasons', 'Looking Back', 'Holidays', 'Goodbye'],
  ],
])('a script has what was asked for, in its order: %s', async (prompt, headings) =>
  expect((await write(prompt)).headings).toEqual(headings),
);

test.each([
  ['Reference check, no more than four questions, start with criticism', 4],
  ['Thirty minutes with a CFO candidate', 12],
  ['Nine questions for an interview with a pharmacist', 9],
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
  ['Half an hour with a candidate', /say that the call takes 30 minutes/],
  [
    'I’m ringing temps on Friday to see who can work. Keep it to 4 questions.',
    /^Opening\n.*\nSee who can work\./,
  ],
  ['First call with a parish that needs an organist', /\nThe Position\n/],
  ['Prepare a nurse for her interview', /^The Interview\n/],
  ['Verbal offer incl. handling of a counter offer', /\nTalk about handling of a counter offer\.\n/],
  ['A school leaver’s first talk', /“school leaver’s”.*\nWelcome\n(?!.*stay between)/s],
  ['Interview a cook about Zusatzrente', /\nZusatzrente\nAsk about Zusatzrente\.\n(?!.*Zusatzrente)/s],
])('a script has what its prompt has ready, and makes nothing up: %s', async (prompt, text) =>
  expect((await write(prompt)).text).toMatch(text),
);

test.each([
  ['Call to confirm an interview', 'Confirm an interview.'],
  ['Rearrange an interview with a candidate', '“Rearrange”'],
  ['Call a candidate who turned down our offer', '“turned down our offer”'],
  ['First meeting with a bakery chain', '“bakery chain”'],
  ['Panel debrief', '“Panel debrief”'],
  ['Kick-off with the marketing agency for our employer branding', '“marketing agency'],
  ['Gentle first talk with hospice volunteers, no questions about work experience', '“no questions'],
  ['90 minutes with a CFO', '“CFO”'],
  ['Call to a candidate after our client withdrew the offer', '“client withdrew the offer”'],
])('no conversation is better than another one: %s', async (prompt, named) => {
  const { text, headings } = await write(prompt);
  expect(text).toContain(named);
  expect(headings).toEqual(['Opening', 'Open Points', 'Next Steps']);
});
