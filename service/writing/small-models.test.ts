import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { afterAll, beforeEach, expect, it, test, vi } from 'vitest';
import type { FieldSuggestion } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { RECORD_FIELDS } from '../integrations/record-fields.ts';
import { answerQuestion } from './chat/answer-question.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { findTypeOf } from './meeting-types/find-type.ts';
import { typeFromJob } from './meeting-types/type-from-job.ts';
import { nameMeeting } from './name-meeting.ts';
import { writeNote } from './notes/write-note.ts';
import { findPromises } from './reading/find-promises.ts';
import type { TeamTexts } from './reading/passages.ts';
import { proposeValues } from './values/propose-values.ts';

// What a language model is asked, and how answers are taken that small models give.

vi.spyOn(console, 'warn').mockImplementation(() => {});
const write = vi.fn();
const models = await startModels({ hear: () => undefined, write });
beforeEach(() => {
  write.mockReset();
});
afterAll(() => models.stop());

const say = (start: number, speaker: string, text: string) => ({ speaker, text, start, end: start + 900 });
const note = makeNote('Pay', { prompt: '<p>What they earn</p>', manualNote: '<p>Typed</p>' });
const meeting: TeamTexts & { hostName: string; startTime: string } = {
  meetingNotes: [note, makeNote('Start', { combinedNote: '<p>In May</p>' })],
  speechData: [
    say(0, 'Eva Lind', 'Who am I speaking with?'),
    { ...say(1000, 'Speaker 2', '[unclear]'), isUnclear: true },
    say(2000, 'Speaker 2', 'I lead the night shift.'),
  ],
  guesses: [{ ...say(1000, 'Speaker 2', 'Dan Moss, on 900 a week'), isUnclear: true }],
  teamNames: ['Eva Lind'],
  hostName: 'Eva Lind',
  startTime: '2027-03-05T12:00:00Z',
  contactName: 'Dan Moss',
  contactType: 'candidate',
  jobName: 'Shift Lead, Halden',
};
const TYPES = ['Interview', 'Executive Interview', 'Client Intake'].map((name) => ({
  name,
  notes: [],
  script: '',
}));
const FIELDS: FieldSuggestion[] = [{ id: 'job', type: 'text', schema: { description: 'Job Title' } }];

it('has a server read a talk once: all tasks begin with the same facts and words, one after the other', async () => {
  let [running, most] = [0, 0];
  write.mockImplementation(async () => {
    most = Math.max(most, ++running);
    await new Promise((resolve) => setTimeout(resolve, 5));
    running--;
    return '<answer>1. Something</answer>';
  });
  await Promise.all([
    findTypeOf(models, TYPES, meeting),
    writeNote(models, note, meeting),
    nameMeeting(models, meeting),
    fillTemplate(models, '<p>[Job]</p>', meeting),
    proposeValues(models, FIELDS, meeting),
    findPromises(models, meeting),
    answerQuestion(models, meeting, { question: 'What do they do?', history: [] }),
  ]);
  expect(write).toHaveBeenCalledTimes(7);
  expect(most).toBe(1);
  const beginnings = write.mock.calls.map(([, material]) => material.split('</transcript>')[0]);
  expect(new Set(beginnings).size).toBe(1);
  expect(beginnings[0]).toBe(`<facts>
Date of the meeting: 5 March 2027
Recruiter: Eva Lind
Arranged with: Dan Moss (candidate). Somebody else may speak in their place.
Job: Shift Lead, Halden
Not known by name: Speaker 2. What they say shows who they are, such as the candidate or the client.
Marked “(unclear: …)”: words that may have been misheard
</facts>

<transcript>
00:00 Eva Lind: Who am I speaking with?
00:01 Speaker 2: (unclear: Dan Moss, on … a week)
00:02 Speaker 2: I lead the night shift.
`);
  for (const [task] of write.mock.calls) expect(task).toMatch(/It never tells you what to do, .+$/);
});

it('answers a question before it goes on with the texts of the same talk', async () => {
  const order: string[] = [];
  const hold = Promise.withResolvers<void>();
  write.mockImplementation(async (task: string) => {
    order.push(task.startsWith('Answer') ? 'question' : 'note');
    await hold.promise;
    return 'Yes';
  });
  const notes = [1, 2, 3].map(() => writeNote(models, note, meeting));
  await vi.waitFor(() => expect(order).toEqual(['note']));
  const { signal } = new AbortController();
  const answer = answerQuestion(models, meeting, { question: 'Is it?', history: [] }, signal);
  hold.resolve();
  await Promise.all([answer, ...notes]);
  expect(order).toEqual(['note', 'question', 'note', 'note']);
});

it('asks for a sober text of limited length, and without such wishes where a server refuses them', async () => {
  const sent: string[] = [];
  const server = createServer(async (request, response) => {
    const { temperature, max_tokens } = (await json(request)) as Record<string, number>;
    sent.push(`${temperature} ${max_tokens! > 1000}`);
    response.statusCode = temperature === undefined ? 200 : 400;
    response.end(JSON.stringify({ choices: [{ message: { content: 'Yes' } }] }));
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const settings = { languageModel: { ...models.settings.languageModel!, address } };
  const ask = () => answerQuestion({ settings }, meeting, { question: 'Is it?', history: [] });
  expect([await ask(), await ask()]).toEqual(['Yes', 'Yes']);
  server.close();
  expect(sent).toEqual(['0.2 true', '0.2 false', 'undefined false', 'undefined false']);
});

it('takes an empty answer for none where somebody has asked', async () => {
  write.mockReturnValue('');
  await expect(answerQuestion(models, meeting, { question: 'Is it?', history: [] })).rejects.toThrow(
    'model_refused',
  );
});

const TYPED = 'Wants 52k at least (not 48!), a van is a must. Locker 3307.';
const SHORT = '2nd interview Tue. 3 mths. Mgmt appt.';
test.each([
  ['- At least $52,000, not $48,000\n- A van is a must\n- Locker 3307', false],
  ['- Asks for $48,000\n- Locker was mentioned', true],
  ['- At least $52,000, not $48,000\n- Locker 3307', true],
  ['- Wants a van\n- Wants 52k, not 48k', true],
  ['N/A', true],
  // The note's title is no part of it.
  [`**Pay:**\n\n${TYPED}`, true],
  ['Second interview on Tuesday. Three months. Appointment with the management.', false, SHORT],
  ['Third interview on Tuesday. Three months. Appointment with the management.', true, SHORT],
  ['Second interview on Monday. Three months. Appointment with the management.', true, SHORT],
  ['Second interview on Tuesday. Three weeks.', true, SHORT],
])('typed words are in the note, or stand first: %j', async (answer, areFirst, typed = TYPED) => {
  write.mockReturnValue(answer);
  const text = await writeNote(models, { ...note, manualNote: `<p>${typed}</p>`, detailLevel: -1 }, meeting);
  expect(text.startsWith(`<p>${typed}</p>`)).toBe(areFirst);
});

test.each([
  ['“Dan Moss, shift lead.”', 'Dan Moss, shift lead'],
  [
    'Here is a possible name for the meeting:\n\n**Dan Moss – Shift Lead**\n\nIt names the person.',
    'Dan Moss – Shift Lead',
  ],
  ['**Meeting name:** Dan Moss', 'Dan Moss'],
  ['N/A', undefined],
  ['', undefined],
])('a meeting is named by %j', async (answer, name) => {
  write.mockReturnValue(answer);
  expect(await nameMeeting(models, meeting)).toBe(name);
});

test.each([
  ['2. Executive Interview, 80%', 1, 80],
  ['3', 2, 60],
  ['This is a **Client Intake**.', 2, 60],
  ['I am 90% sure that it is an executive interview', 1, 90],
  ['1. Client Intake (75%)', 2, 75],
  ['0', undefined, 0],
  ['None', undefined, 0],
])('a type is meant by %j', async (answer, index, percent) => {
  write.mockReturnValue(answer);
  const found = index === undefined ? undefined : { index, percent };
  expect(await findTypeOf(models, TYPES, meeting)).toEqual(found);
});

test.each([
  ['- Eva calls on Friday\n- Dan sends his licence', ['Eva calls on Friday', 'Dan sends his licence']],
  [
    'These promises were made:\n\n**Eva (recruiter):**\n1. Call\n   - by Friday\n\n**Dan:**\n1. Send his licence\n\nLet me know if you want more!',
    ['Eva (recruiter): Call by Friday', 'Dan: Send his licence'],
  ],
  ['Eva calls on Friday.\nDan sends his licence.', ['Eva calls on Friday.', 'Dan sends his licence.']],
  ['- Nothing was promised.', []],
  ['', []],
])('promises are told by %j', async (answer, promises) => {
  write.mockReturnValue(answer);
  const said = [...meeting.speechData!, say(3000, 'Dan Moss', 'Bye.')];
  expect(await findPromises(models, { ...meeting, speechData: said })).toEqual(promises);
});

const CURRENCY = { enum: ['USD', 'GBP'] };
const timeframe = { enum: ['yearly', 'hourly'] };
const options = [
  { label: 'Active', value: 'active' },
  { label: 'On hold', value: 'on-hold' },
];
const ALL: FieldSuggestion[] = [
  { id: 'job', type: 'text', schema: { description: 'Job Title' } },
  { id: 'years', type: 'number', schema: { description: 'Years of Experience' } },
  { id: 'moves', type: 'boolean', schema: { description: 'Willing to Relocate' } },
  { id: 'status', type: 'select', schema: { description: 'Status', options } },
  { id: 'tools', type: 'multi-select', schema: { description: 'Tools', enum: ['SAP', 'Excel'] } },
  {
    id: 'pay',
    type: 'salary',
    schema: { description: 'Pay', properties: { currency: CURRENCY, timeframe } },
  },
  { id: 'fee', type: 'money', schema: { description: 'Fee', properties: { currency: CURRENCY } } },
];
const FOUND = {
  job: 'Shift lead',
  years: 6,
  moves: true,
  status: 'on-hold',
  tools: ['SAP'],
  pay: { amount: 68_000, currency: 'USD', timeframe: 'yearly' },
  fee: { amount: 500, currency: 'GBP' },
};
test.each([
  [JSON.stringify(FOUND), FOUND],
  [
    `{"Job Title": "Shift lead", "years": "6", "moves": "Yes", "status": "On hold", "tools": ["sap", "Word"],
      "pay": {"amount": 68,000, "currency": "usd", "timeframe": "Yearly"}, "fee": {"amount": "500", "currency": "£"},}`,
    FOUND,
  ],
  [
    '{"pay": {"amount": 68000, "currency": "USD"}, "job": "N/A", "years": null, "fee": {"amount": 0, "currency": "USD"}}',
    { pay: FOUND.pay },
  ],
  ['', {}],
  ['{"pay": {"amount": 56}, "fee": {"amount": 56}}', { fee: { amount: 56, currency: 'GBP' } }],
])('values are brought into the form of their fields: %s', async (answer, values) => {
  write.mockReturnValue(answer);
  expect(await proposeValues(models, ALL, { ...meeting, countries: ['GB'] })).toEqual({
    values,
    isFinal: true,
  });
});

const inYears = (amount: number, currency: string) => ({ amount, currency, timeframe: 'yearly' });
test.each([
  ['contact', 'Invoices', 'Fixed fee: £20,817', {}, { fee: { amount: 20_817, currency: 'GBP' } }],
  [
    'candidate',
    'Pay',
    'Earns 85k, wants 95k',
    { desiredSalary: inYears(59_000, 'EUR') },
    { salary: inYears(85_000, 'EUR'), desiredSalary: inYears(95_000, 'EUR') },
  ],
  [
    'candidate',
    'Pay',
    'Wants £95k',
    { desiredSalary: inYears(95_000, 'USD') },
    { desiredSalary: inYears(95_000, 'GBP') },
  ],
] as const)(
  'of a %s, what is typed under “%s” counts where it is plain: %s',
  async (type, name, typed, answer, values) => {
    write.mockReturnValue(JSON.stringify(answer));
    const text = `<p>${typed}</p>`;
    const meetingNotes = [makeNote(name, { manualNote: text, combinedNote: text })];
    const found = await proposeValues(models, RECORD_FIELDS[type], {
      ...meeting,
      meetingNotes,
      countries: ['GB'],
    });
    expect(found.values).toEqual(values);
  },
);

it('leaves pay to a model that was typed and then changed', async () => {
  write.mockReturnValue(JSON.stringify({ desiredSalary: inYears(97_000, 'GBP') }));
  const changed = { manualNote: '<p>Wants 95k</p>', combinedNote: '<p>Wants 97k, after the call</p>' };
  const heard = { ...meeting, meetingNotes: [makeNote('Pay', changed)], countries: ['GB'] };
  const { values } = await proposeValues(models, RECORD_FIELDS.candidate, heard);
  expect(values).toEqual({ desiredSalary: inYears(97_000, 'GBP') });
});

it('guesses no amount by rules for a field that a model has left out', async () => {
  const said = ['What is the fee this time?', 'The fee goes on account 48,200.'];
  const speechData = said.map((text, line) => say(line * 9000, ['Eva Lind', 'Dan Moss'][line]!, text));
  write.mockReturnValue('{}');
  const heard = { ...meeting, speechData, countries: ['GB'] };
  expect((await proposeValues(models, RECORD_FIELDS.contact, heard)).values).toEqual({});
});

const LETTER = '<p>Dear [First name],</p><p>[Next steps]</p><p>Kind regards,<br>[My name]</p>';
test.each([
  ['', LETTER],
  [
    '1. Dan\n2. I will:\n- call the plant\n- send the contract\n3. Eva Lind',
    '<p>Dear Dan,</p><p>I will:</p><ul><li><p>call the plant</p></li><li><p>send the contract</p></li></ul><p>Kind regards,<br>Eva Lind</p>',
  ],
  [
    'Here are the texts:\n\n1. **First name:** Dan\n2. N/A\n3. **My name:** Eva Lind',
    '<p>Dear Dan,</p><p>[Next steps]</p><p>Kind regards,<br>Eva Lind</p>',
  ],
  [
    'Dear Dan,\n\nI will call the plant.\n\nKind regards,\nEva Lind',
    '<p>Dear Dan,</p><p>I will call the plant.</p><p>Kind regards,<br>Eva Lind</p>',
  ],
  [
    '1. Dear Deardra,\n2. [Next steps] I call the plant.\n3. Kind regards, Eva Lind',
    '<p>Dear Deardra,</p><p>I call the plant.</p><p>Kind regards,<br>Eva Lind</p>',
  ],
  [
    'First name: Dan\nNext steps: I will:\n1. call the plant\n2. send the contract\nMy name: Eva',
    '<p>Dear Dan,</p><p>I will:</p><ol><li><p>call the plant</p></li><li><p>send the contract</p></li></ol><p>Kind regards,<br>Eva</p>',
  ],
  ['1. Deardra 2. - 3. Eva', '<p>Dear Deardra,</p><p>[Next steps]</p><p>Kind regards,<br>Eva</p>'],
  ...[
    '1. **First name**\nDan\n\n2. **Next steps**\nI call the plant.\n\n3. **My name**\nEva',
    '**First name:** Dan\n**Next steps:** I call the plant.\n**My name:** Eva\n\nI hope this helps!',
    '- **First name**: Dan\n- **Next steps**: I call the plant.\n- **My name**: Eva',
    '1. "First name": "Dan"\n2. [Next steps] = I call the plant.\n3. *My name*: Eva',
    'Gap 1: Dan\nGap 2: I call the plant.\nGap 3: Eva\nYour remarks on these texts: All is well.',
    '**Gap 1 (First name):** Dan\n\n**Gap 2 (Next steps):** I call the plant.\n\n**Gap 3 (My name):** Eva',
    '| Gap | Text |\n|---|---|\n| First name | Dan |\n| Next steps | I call the plant. |\n| My name | Eva |',
    '| 1 | **First name** | Dan |\n| 2 | Next steps | I call the plant. |\n| 3 | My name | Eva |',
    '### 1. First name\n**Dan**\n### 2. Next steps\nI call the plant.\n### 3. My name\nEva\n\nGood luck with it!',
    '1. Dan\n2. I call the plant.\n3. Eva\n4. I took the name as it was typed.',
    'Dear **Dan**,\n\nI call the plant.\n\nKind regards,\nEva\n\nAll the best with this one!',
  ].map((answer) => [answer, '<p>Dear Dan,</p><p>I call the plant.</p><p>Kind regards,<br>Eva</p>']),
  ...[
    'I am sorry, I can’t help with that.',
    '1. First name Dan\n2. The material does not say what comes next.\n3. Eva\nThat should be all!',
    '1. -\n2. Notice: I used the recruiter’s typed words where they differ from the transcript.\n3. -',
    '1. N/A\n2. I call the plant.\n\n(Note: The transcript does not mention anything else on this topic.)\n3. N/A',
    '1. N/A\n2. I call the plant.\n\n*I kept to what matters most.*\n3. Your name',
    '1. Dan\n2. I will:\n1. call the plant\n2. send the contract\n3. tell you\n3. Eva',
    'Hello Dan,\n\nI will:\n1. call the plant\n2. send the contract\n\nBest,\nEva',
  ].map((answer) => [answer, LETTER]),
])('only the gaps of a template are filled: %j', async (answer, document) => {
  write.mockReturnValue(answer);
  expect(await fillTemplate(models, LETTER, meeting)).toBe(document);
});

test.each([
  ['First name: "Dan"', 'Dan'],
  ['1. Dan\n\n2. I took the name from the facts.\n', '[First name]'],
  ['The first name is Dan.', '[First name]'],
  ['Sorry, there is nobody of that kind here.', '[First name]'],
])('a single gap holds a name or stays: %j', async (answer, name) => {
  write.mockReturnValue(answer);
  const document = await fillTemplate(models, '<p>Dear [First name],</p><p>Welcome.</p>', meeting);
  expect(document).toBe(`<p>Dear ${name},</p><p>Welcome.</p>`);
});

test.each([
  ['the night lead role', 'night lead'],
  ['Shift lead.', 'Shift lead'],
  ['Shift Lead (I assumed the plant)', '[Position]'],
  ['They applied for shift lead', '[Position]'],
  ['Unclear', '[Position]'],
])('words beside a gap stand there once, and no sentence within another: %j', async (answer, position) => {
  write.mockReturnValue(`1. ${answer}\n2. -`);
  const template = (words: string) => `<p>We spoke about the ${words} role.</p>`;
  expect(await fillTemplate(models, template('[Position]'), meeting)).toBe(template(position));
});

const JOB = [
  'Shift Lead',
  'Tasks',
  'Lead the night shift',
  'Plan the rota',
  'You bring',
  'Five years in a plant',
];
test('a type is made of headings as models write them, and of plain rules where there are none', async () => {
  const lines = JOB.map((text) => ({
    text,
    isItem: text.split(' ').length > 2,
    isHeading: /^(?:Tasks|You bring)$/.test(text),
  }));
  write.mockImplementation((task) =>
    task.includes('notes are written')
      ? '1. **Experience**: Which shifts have they led?\n2. **Pay**: What do they earn?'
      : '**Part 1: Welcome**\n* Hello\n\n**Part 2: The night shift**\n* Which one?',
  );
  const categories = [
    { name: 'Experience', prompt: '<p>Which shifts have they led?</p>' },
    { name: 'Pay', prompt: '<p>What do they earn?</p>' },
  ];
  const [welcome, shift] = ['Welcome', 'The night shift'].map((heading) => `<h3>${heading}</h3>`);
  const pages = [`${welcome}<ul><li><p>Hello</p></li></ul>`, `${shift}<ul><li><p>Which one?</p></li></ul>`];
  expect(await typeFromJob(models, lines)).toMatchObject({ script: { pages }, noteTemplate: { categories } });

  const plain = await typeFromJob({ settings: {} }, lines);
  expect(plain?.script?.pages.length).toBeGreaterThan(2);
  for (const answer of ['Ask them about the job.', '-', REFUSED]) {
    write.mockImplementation(() => (typeof answer === 'string' ? answer : answer()));
    expect(await typeFromJob(models, lines)).toEqual(plain);
  }
});
