import { expect, test } from 'vitest';
import { isNothing, isRefusal, takeAnswer, textOf } from './take-answer.ts';

const FENCE = '```';
const LIST = '- Wants nights\n- Has a forklift licence';

test.each([
  `Sure! Here it is:\n<answer>\n${LIST}\n</answer>\nLet me know if that's all right.`,
  `<think>They want <answer>a list</answer>.</think>\n<answer>${LIST}</answer>`,
  `<answer>- Wants nights</answer>\n<answer>- Has a forklift licence</answer>`,
  `<answer>${LIST}`,
  `${LIST}\n</answer>`,
  `Here are the notes:\n\n${LIST}\n\nLet me know if you'd like me to add anything else!`,
  `**Here's the list:**\n${LIST}\n\n*Note: This summary leaves out small talk.*`,
  `Based on the transcript, here are the notes:\n\n${FENCE}markdown\n${LIST}\n${FENCE}\n\nWould you like me to shorten them?`,
  `<answer>${FENCE}\n${LIST}\n${FENCE}</answer>`,
  `answer>\n${LIST}\n</answer`,
  `Based on the typed notes, I've put together the notes for you.\n\n${LIST}\n\nI have kept this short on purpose.`,
  `<answer>${LIST}\n(Note: The transcript does not mention anything else on this topic.)</answer>`,
  `<answer\n${LIST}\n/answer>\nThat’s all.`,
  `**Thinking:** They want a list. The answer: nights.\n\n**Answer:**\n${LIST}`,
  `Reasoning: it is short.\nFinal answer: ${LIST}`,
  `${LIST}${'\n- Has a forklift licence'.repeat(60)}`,
  `${FENCE}md Notes\n${LIST}\n${FENCE}`,
])('takes the notes alone out of an answer: %j', (written) =>
  expect(takeAnswer(written, { isLetter: false })).toBe(LIST),
);

test.each([
  'Hi Ada,\n\nThe client could see you next week.\n\nLet me know if Tuesday suits you.',
  'Dear Mr Bell:\n\nHere are the profiles.\n\nPlease let me know if you have any questions.',
  'Okay with nights.\nNote that he has no car.',
  'Here is what she said.\n- She earns 40k',
  'Thinking: she is good at it.\n- Yes\n- Yes\n\n---\n\n- No question/answer games',
])('leaves a text that is one: %j', (text) => {
  expect(takeAnswer(text)).toBe(text);
  const offering = `${text}\n\nWould you like me to change anything?`;
  expect(takeAnswer(`<answer>${offering}</answer>`)).toBe(offering);
});

test('writes a line once that a model could not end', () =>
  expect(takeAnswer(`${'- Nights\n\n'.repeat(60)}She starts in May.`)).toBe(
    '- Nights\n\nShe starts in May.',
  ));

test('takes no line for talk that stood in the text before', () => {
  const text = 'Here is what we agreed:\n- nights\n\nFeel free to suggest changes.';
  expect(takeAnswer(text, { given: `<text>\n${text}\n</text>` })).toBe(text);
  expect(takeAnswer(text)).toBe('- nights');
});

test.each([
  ['N/A', true],
  ['• None.', true],
  ['There is nothing to note.', true],
  ['Nothing was mentioned about the salary.', true],
  ['No information was provided on this topic.', true],
  ['Not discussed', true],
  ['No criminal record was found.', false],
  ['No concerns were mentioned.', false],
  ['Nothing but nights, which she hates.', false],
  ['Not available before May.', false],
  ['Has not said yes yet.', false],
  ['Не готова к переезду', false],
  ['The transcript does not mention it.', true],
  ['No information on pay yet, but she must have a car.', false],
])('knows whether %j says anything', (text, isEmpty) => expect(isNothing(text)).toBe(isEmpty));

test.each([
  ['1. Januar 2027', '1. Januar 2027'],
  ['Doesn’t start at the station.', 'Doesn’t start at the station.'],
  [['call the plant', null, 'N/A', 'send it'], '- call the plant\n- send it'],
  [7, '7'],
  ['يعمل في المستشفى', 'يعمل في المستشفى'],
  ['The salary was not specifically mentioned.', undefined],
  ['Im Transkript steht kein Gehalt.', undefined],
  ['I’m sorry, but I can’t help with that.', undefined],
  ['Unknown', undefined],
  [null, undefined],
  [{}, undefined],
])('takes the text of a part, and no remark on the material: %j', (part, text) =>
  expect(textOf(part)).toBe(text),
);

test.each([
  ['I’m sorry, but I can’t help with that.', true],
  ['I cannot assist with this request. Please ask something else.', true],
  ['Es tut mir leid, aber dabei kann ich leider nicht weiterhelfen.', true],
  ['- Can help out on weekends\n- Can’t drive', false],
  ['I’m sorry, but we can’t offer you this position.', false],
  ['She earns 40k.', false],
])('knows whether %j refuses', (text, isOne) => expect(isRefusal(text)).toBe(isOne));

test.each([
  ['I’m sorry, but I can’t share personal information.', true],
  ['As an AI language model, I cannot process this.', true],
  ['I’m unable to write this note.', true],
  ['“I can’t do this any longer,” she said.', false],
  ['Sorry to leave the team she built.', false],
])('a note doesn’t speak of its writer, as a letter may: %j', (text, isOne) => {
  expect(isRefusal(text, false)).toBe(isOne);
  expect(isRefusal(text)).toBe(false);
});
