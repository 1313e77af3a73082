/*
 * Checks how a model's answer becomes a text, an outcome and remarks, however loosely the model
 * kept to what was asked. Answers with a form go through `readAnswer` and then `takeText`, those
 * with marks through `withoutThoughts` and then `takeMarked`. Both rely on the cleaning that the
 * last table tries with `textOf`.
 */
import { expect, test } from 'vitest';
import { aRecord, oneOf, readAnswer } from './answer-form.ts';
import { TEXT, takeMarked, takeText, textOf, withoutThoughts } from './take-answer.ts';

const FENCE = '```';
const LIST = '- Wants nights\n- Has a forklift licence';
const NOTE =
  'Note: I have another offer.\nThe transcript of her degree is missing.\n\nLet me know if you agree.';

// Each row has the answer, its text, then the outcome and remarks where they differ from “written”
// and none. A text of null means there is nothing to write, while a missing one counts as written
// but empty. An answer packed into its own text is unpacked by a second round of `takeText`.
test.each([
  [{ outcome: 'written', text: NOTE, remarks: 'I kept it short.' }, NOTE, 'written', 'I kept it short.'],
  [{ outcome: 'written', text: `${FENCE}markdown\n${LIST}\n${FENCE}`, remarks: null }, LIST],
  [{ outcome: 'nothing_to_write', text: null, remarks: 'No pay.' }, '', 'nothing_to_write', 'No pay.'],
  [{ outcome: 'refused', text: 'I can’t.' }, 'I can’t.', 'refused'],
  [{ Text: LIST }, LIST],
  [{ text: 'None.', remarks: 'None.' }, 'None.'],
  [{ outcome: 'Nothing to write', text: 'Nobody spoke of it.' }, 'Nobody spoke of it.', 'nothing_to_write'],
  [{ outcome: 'written', text: JSON.stringify({ outcome: 'written', text: LIST }) }, LIST],
  [{ outcome: 'written', text: LIST.replace('\n', '\\n') }, LIST],
  [{ text: null }, '', 'nothing_to_write'],
  // These don't tell whether there is a text, and are asked for once more.
  [{}, ''],
  [{ outcome: 'written', text: null, remarks: LIST }, '', 'written', LIST],
] as const)('takes the text out of %j', (answer, text, outcome = 'written', remarks = undefined) =>
  expect(takeText(readAnswer(JSON.stringify(answer), TEXT)!)).toEqual({ outcome, text, remarks }),
);

test('names no choices that servers refuse, such as those of an empty dropdown', () =>
  expect([[], ['A', 'A']].map((names) => oneOf(names).enum)).toEqual([undefined, ['A']]));

test('mends broken JSON, unless words of the text would be lost', () => {
  // In `cut`, a quote before a comma could just as well end the JSON string, so mending it might
  // drop “bike” unnoticed.
  const [text, cut] = ['She said "no" to nights.\n- Yes', '- Said "no, never"\n- Has a "van", "bike"'];
  expect(readAnswer(`Sure:\n{outcome: "written", "text": "${text}",}`, TEXT)).toMatchObject({ text });
  expect(readAnswer(`{"text": "${cut}"}`, TEXT)).toBeUndefined();
  expect(readAnswer(`{"gap": {"text": "${cut}"}}`, { gap: aRecord(TEXT) })).toBeUndefined();
});

// Thoughts have to go first, or the “a list” inside them would be taken as marked text. Several
// marked parts are joined by line ends, and only what follows the last closing mark can become
// remarks, so “And:” is lost.
test.each<[answer: string, remarks?: string]>([
  [`Sure! Here it is:\n<answer>\n${LIST}\n</answer>\nShall I go on?`, 'Shall I go on?'],
  [`<think>They want <answer>a list</answer>.</think>\n<answer>${LIST}</answer>`],
  ['<answer>- Wants nights</answer>\nAnd:\n<answer>- Has a forklift licence</answer>'],
  [`<answer>${LIST}`],
  [`<answer>${FENCE}\n${LIST}\n${FENCE}</answer>`],
])('takes what stands between marks alone: %j', (answer, remarks) =>
  expect(takeMarked(withoutThoughts(answer))).toEqual({ outcome: 'written', text: LIST, remarks }),
);

test('leaves each line where there are no marks, and takes a reason for none', () => {
  // Lines that sound like talk about the text stay in it, since nothing here tells them apart.
  expect(takeMarked(NOTE)).toEqual({ outcome: 'unmarked', text: NOTE });
  expect(takeMarked('<answer></answer> Nobody spoke of it.')).toEqual({
    outcome: 'nothing_to_write',
    text: '',
    remarks: 'Nobody spoke of it.',
  });
});

// A written-out \n becomes a line end unless a small letter follows, which keeps C:\new whole.
// Entries that say nothing drop out of a list, and an object with a single part loses that part's
// name.
test.each([
  ['Doesn’t start at the station.', 'Doesn’t start at the station.'],
  [['call the plant', null, 'N/A', 'I won’t mention it'], '- call the plant\n- I won’t mention it'],
  [7, '7'],
  ['يعمل في المستشفى', 'يعمل في المستشفى'],
  ['Medical Transcriptionist', 'Medical Transcriptionist'],
  [[{ who: 'Ada', what: 'calls' }, { promise: 'I’ll write' }], '- who: Ada, what: calls\n- I’ll write'],
  ['C:\\new', 'C:\\new'],
  ['Unknown', undefined],
  [null, undefined],
  [{}, undefined],
])('takes the text of a part: %j', (part, text) => expect(textOf(part)).toBe(text));
