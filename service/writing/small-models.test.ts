import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { afterAll, beforeEach, expect, it, test, vi } from 'vitest';
import type { FieldSuggestion } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { say as answer, REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { RECORD_FIELDS } from '../integrations/record-fields.ts';
import { cleanText } from '../models/clean-text.ts';
import { answerQuestion } from './chat/answer-question.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { findTypeOf } from './meeting-types/find-type.ts';
import { typeFromJob } from './meeting-types/type-from-job.ts';
import { nameMeeting } from './name-meeting.ts';
import { writeNote } from './notes/write-note.ts';
import { NOTHING_FOUND } from './reading/empty-notes.ts';
import { findPromises } from './reading/find-promises.ts';
import type { TeamTexts } from './reading/passages.ts';
import { proposeValues } from './values/propose-values.ts';

// What a language model is asked, and how answers are taken that small models give.

vi.spyOn(console, 'warn').mockImplementation(() => {});
const write = vi.fn();
const models = await startModels({ hear: () => undefined, write });
let number = 0;
beforeEach(() => {
  write.mockReset();
  // What was learned of another model doesn't count.
  models.settings.languageModel!.model = `model ${number++}`;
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
  write.mockImplementation(async (_task, _material, names) => {
    most = Math.max(most, ++running);
    await new Promise((resolve) => setTimeout(resolve, 5));
    running--;
    return names ? {} : 'Yes';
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
Date of the meeting: Friday, 5 March 2027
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
  const awaited = { ...models, isAwaited: true };
  const answer = answerQuestion(awaited, meeting, { question: 'Is it?', history: [] });
  hold.resolve();
  await Promise.all([answer, ...notes]);
  expect(order).toEqual(['note', 'question', 'note', 'note']);
});

it('asks for a sober text of limited length, and for a form, without such wishes where a server refuses them', async () => {
  const sent: string[] = [];
  const server = createServer(async (request, response) => {
    const wishes = (await json(request)) as Record<string, unknown>;
    const names = ['stream', 'temperature', 'max_tokens', 'response_format'].filter((name) => name in wishes);
    sent.push(names.join(' '));
    response.statusCode = names.length === 0 ? 200 : 400;
    response.end(JSON.stringify({ choices: [{ message: { content: '{"name": "Dan", "text": "Yes"}' } }] }));
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const settings = { languageModel: { ...models.settings.languageModel!, address } };
  expect(await nameMeeting({ settings }, meeting)).toBe('Dan');
  expect(await nameMeeting({ settings }, meeting)).toBe('Dan');
  await answerQuestion({ settings }, meeting, { question: 'Is it?', history: [] });
  // It may have refused a single one of them.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000);
  expect(await nameMeeting({ settings }, meeting)).toBe('Dan');
  now.mockRestore();
  server.close();
  const wishes = [
    'temperature max_tokens response_format',
    'temperature max_tokens',
    'temperature response_format',
    'temperature',
    'response_format',
    '',
  ];
  // Without a form, too, it's first asked for pieces, whose silence would show.
  const all = wishes.flatMap((wish) => [`stream ${wish}`.trim(), wish]);
  expect(sent.slice(0, all.length + 3)).toEqual([...all, '', '', all[0]]);
});

test.each(['keeps to', 'ignores', 'refuses'])(
  'texts arrive whole, and nothing else, from a server that %s forms',
  async (kind) => {
    const text = 'Note: "no nights", she says, I won’t do them.\n\nThe transcript of her degree is missing:';
    const talk = 'I do not have enough information for more.';
    const give =
      (words: string | null) => (task: string, _material: string, names?: string[], hasForm?: boolean) => {
        if (kind === 'refuses' && hasForm) return REFUSED();
        const parts =
          names || task.includes('is_known')
            ? { steps: { is_known: words !== null, text: words }, remarks_on_these_texts: talk }
            : { outcome: words ? 'written' : 'nothing_to_write', text: words, remarks: talk };
        if (kind === 'keeps to') return parts;
        if (task.includes('<answer>')) return answer(`Sure!\n<answer>${words ?? ''}</answer>\n${talk}`);
        return answer(
          task.includes('answered this before') ? JSON.stringify(parts) : `${words ?? ''}\n${talk}`,
        );
      };
    const languageModel = { ...models.settings.languageModel!, model: kind };
    const writeAll = async (words: string | null) => {
      write.mockImplementation(give(words));
      const settings = { languageModel };
      return [
        await writeNote({ settings }, { ...note, manualNote: null }, meeting),
        await fillTemplate({ settings }, '<p>[Steps]</p>', meeting),
        await answerQuestion({ settings }, meeting, { question: 'Is it?', history: [] }),
      ];
    };
    const html = cleanText(text);
    expect(await writeAll(text)).toEqual([html, html, text]);
    expect(await writeAll(null)).toEqual([NOTHING_FOUND, '<p>[Steps]</p>', talk]);
  },
);

it('asks for a form again once a server has started that failed meanwhile', async () => {
  const namesOf = () => write.mock.calls.map(([, , names]) => names !== undefined);
  let failures = 4;
  write.mockImplementation(() => (failures-- > 0 ? new Response('', { status: 500 }) : '{"name": "Dan"}'));
  const restarted = { ...models.settings.languageModel!, model: 'restarted' };
  for (let times = 0; times < 2; times++) {
    expect(await nameMeeting({ settings: { languageModel: restarted } }, meeting)).toBe('Dan');
  }
  expect(namesOf()).toEqual([true, true, true, true, false, true]);
});

it('leaves a form out where a server puts it first, and would read the talk anew for each', async () => {
  const forms: boolean[] = [];
  let before = '';
  const server = createServer(async (request, response) => {
    const { response_format: form, messages } = (await json(request)) as Record<string, unknown>;
    forms.push(form !== undefined);
    const read = JSON.stringify(form ?? '');
    const prompt_tokens_details = { cached_tokens: before === read ? 9000 : 0 };
    before = read;
    const usage = { prompt_tokens: 10_000, prompt_tokens_details };
    const content = JSON.stringify(messages).includes('Name this') ? '{"name": "Dan"}' : '{"promises": []}';
    response.end(JSON.stringify({ choices: [{ message: { content } }], usage }));
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const settings = { languageModel: { ...models.settings.languageModel!, address } };
  for (let round = 0; round < 3; round++) {
    await nameMeeting({ settings }, meeting);
    await nameMeeting({ settings }, meeting);
    await findPromises({ settings }, meeting);
  }
  // After a break, it reads all anew anyway.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
  await nameMeeting({ settings }, meeting);
  now.mockRestore();
  server.close();
  expect(forms).toEqual([true, true, true, true, false, false, false, false, false, true]);
});

it('reads an answer in parts, and tells whoever has asked why there is none', async () => {
  const ask = () => answerQuestion(models, meeting, { question: 'Is it?', history: [] });
  const text = '**No, here’s why:**\n- nights';
  const parts = [
    { type: 'thinking', thinking: [] },
    { type: 'text', text: JSON.stringify({ text }) },
  ];
  write.mockImplementation(() => answer(parts));
  expect(await ask()).toBe(text);
  write.mockReturnValue({ outcome: 'nothing_to_write', text: null, remarks: 'Nobody said so.' });
  expect(await ask()).toBe('Nobody said so.');
});

it('takes an empty answer for none where somebody has asked', async () => {
  write.mockImplementation(() => answer(''));
  await expect(answerQuestion(models, meeting, { question: 'Is it?', history: [] })).rejects.toThrow(
    'model_refused',
  );
});

it('takes no draft among a model’s thoughts, and no braces in a text, for its answer', async () => {
  const written = 'Earns 900 {sic} a week.';
  const thoughts = 'I’d write {"outcome": "written", "text": "a draft", "remarks": null}.';
  const message = { content: `<answer>${written}</answer>`, reasoning_content: thoughts };
  write.mockImplementation(() => Response.json({ choices: [{ message, finish_reason: 'stop' }] }));
  const own = { ...note, manualNote: null };
  expect(await writeNote(models, own, meeting)).toBe(`<p>${written}</p>`);
  write.mockImplementation(() => answer('<answer>Earns 900 {} a week.</answer>'));
  expect(await writeNote(models, own, meeting)).toBe('<p>Earns 900 {} a week.</p>');
});

it('asks a model that ignores forms for each text once, and takes no apology for a note', async () => {
  const own = { ...note, manualNote: null };
  write.mockImplementation((task: string) =>
    answer(task.includes('<answer>') ? '<answer>Yes</answer>' : 'Yes'),
  );
  for (const _ of [1, 2, 3]) expect(await writeNote(models, own, meeting)).toBe('<p>Yes</p>');
  expect(write).toHaveBeenCalledTimes(4);
  write.mockImplementation(() => answer('I’m sorry, but I can’t help with that.'));
  await expect(writeNote(models, own, meeting)).rejects.toThrow('model_failed');
});

test.each([
  ['-', NOTHING_FOUND],
  // One that writes nothing but JSON
  [() => answer('{"outcome": "written", "text": null, "remarks": "No pay."}'), NOTHING_FOUND],
  [{ outcome: 'nothing_to_write', text: 'Nobody said what they earn.', remarks: null }, NOTHING_FOUND],
  [{ outcome: 'written', text: 'Nobody said what they earn.' }, '<p>Nobody said what they earn.</p>'],
  [{ outcome: 'refused', text: null, remarks: 'I’m sorry, but I can’t help with that.' }, undefined],
  [() => answer('<answer></answer>\nThere is nothing on this.'), NOTHING_FOUND],
  [() => answer(''), undefined],
  [() => answer('<think>They want a note.</think>\n'), undefined],
])('a note is empty only where a model says that there is nothing: %j', async (given, text) => {
  write.mockImplementation(() => (typeof given === 'function' ? given() : given));
  const written = writeNote(models, { ...note, manualNote: null }, meeting);
  if (text) expect(await written).toBe(text);
  else await expect(written).rejects.toMatchObject({ code: 'model_refused' });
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
  [{ name: 'Dan Moss – Shift Lead' }, 'Dan Moss – Shift Lead'],
  ['<think>{"name"?}</think>Sure:\n```json\n{Name: "Dan Moss",} // short\n```\nIs that right?', 'Dan Moss'],
  ['{"answer": {"name": "Dan Moss"}}', 'Dan Moss'],
  [{ name: '**"Dan Moss"**\n\nA shift lead.' }, 'Dan Moss'],
  [{ name: null }, undefined],
  [{ name: 'N/A' }, undefined],
  [{}, undefined],
  // Plain rules name it.
  ['Dan Moss', 'Shift Lead, Halden'],
  ['', 'Shift Lead, Halden'],
])('a meeting is named by %j', async (answer, name) => {
  write.mockReturnValue(answer);
  expect(await nameMeeting(models, meeting)).toBe(name);
});

it('asks once more for an answer that keeps to no form, and reads it among the thoughts, too', async () => {
  const message = { content: '', reasoning_content: 'It is this: {"name": "Dan Moss"}' };
  const thought = () => Response.json({ choices: [{ message, finish_reason: 'stop' }] });
  write.mockReturnValueOnce('I’d call it “Dan”.').mockImplementation(thought);
  expect(await nameMeeting(models, meeting)).toBe('Dan Moss');
  expect(write.mock.calls.map(([, , names]) => names)).toEqual([['name'], ['name']]);
  expect(write.mock.calls[0]![0]).toContain('- "name" (in at most eight words');
});

test.each([
  [
    { type: 'Executive Interview', percent: 80 },
    { index: 1, percent: 80 },
  ],
  [
    { type: 'client intake', percent: '75%' },
    { index: 2, percent: 60 },
  ],
  [{ type: null, percent: 100 }, undefined],
  [{ type: 'Chat', percent: 90 }, undefined],
])('a type is meant by %j', async (answer, found) => {
  write.mockReturnValue(answer);
  expect(await findTypeOf(models, TYPES, meeting)).toEqual(found);
});

test.each<[{ was_anything_promised?: boolean | string; promises: string[] | null }, string[]?]>([
  [{ promises: ['Eva calls on Friday', 'Dan sends his licence'] }],
  [{ promises: [] }],
  [{ was_anything_promised: false, promises: ['Nothing was promised.'] }, []],
  [{ was_anything_promised: 'No', promises: ['Nothing was promised.'] }, []],
  [{ promises: ['Eva sends the university transcript', 'Dan won’t mention it'] }],
  [{ promises: null }],
])('promises are told by %j', async (found, told = found.promises ?? []) => {
  write.mockReturnValue(found);
  const said = [...meeting.speechData!, say(3000, 'Dan Moss', 'Bye.')];
  expect(await findPromises(models, { ...meeting, speechData: said })).toEqual(told);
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
  [
    {
      job_title: 'Shift lead',
      years_of_experience: 6,
      willing_to_relocate: true,
      status: 'On hold',
      tools: ['SAP'],
      pay: FOUND.pay,
      fee: FOUND.fee,
    },
    FOUND,
  ],
  [
    `{"Job Title": "Shift lead", "years_of_experience": "6", "willing_to_relocate": "Yes", "status": "on-hold", "tools": ["sap", "Word"],
      "pay": {"amount": "68,000", "currency": "usd", "timeframe": "Yearly"}, "fee": {"amount": "500", "currency": "£"},}`,
    FOUND,
  ],
  [
    {
      pay: { amount: 68_000, currency: 'USD' },
      job_title: { words_that_show_it: null, value: 'Not mentioned' },
      years_of_experience: null,
      tools: { words_that_show_it: 'Not mentioned', value: ['SAP'] },
      fee: { amount: 0, currency: 'USD' },
    },
    { pay: FOUND.pay },
  ],
  [{ pay: { amount: 56, currency: null }, fee: { amount: 56 } }, { fee: { amount: 56, currency: 'GBP' } }],
])('values are brought into the form of their fields: %j', async (answer, values) => {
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
    { desired_salary: inYears(59_000, 'EUR') },
    { salary: inYears(85_000, 'EUR'), desiredSalary: inYears(95_000, 'EUR') },
  ],
  [
    'candidate',
    'Pay',
    'Wants £95k',
    { desired_salary: inYears(95_000, 'USD') },
    { desiredSalary: inYears(95_000, 'GBP') },
  ],
] as const)(
  'of a %s, what is typed under “%s” counts where it is plain: %s',
  async (type, name, typed, answer, values) => {
    write.mockReturnValue(answer);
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
  write.mockReturnValue({ desired_salary: inYears(97_000, 'GBP') });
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
const letter = (name: string, steps: string, sender: string) =>
  `<p>Dear ${name},</p>${steps}<p>Kind regards,<br>${sender}</p>`;
test.each([
  [
    { first_name: null, next_steps: null, my_name: null, remarks_on_these_texts: 'There was little.' },
    LETTER,
  ],
  [
    {
      first_name: 'Dear Dan,',
      next_steps: 'I will:\n- call the plant\n- send the contract',
      my_name: '**Eva Lind**',
    },
    letter(
      'Dan',
      '<p>I will:</p><ul><li><p>call the plant</p></li><li><p>send the contract</p></li></ul>',
      'Eva Lind',
    ),
  ],
  [
    { first_name: 'Dan', next_steps: ['call the plant (as agreed)', 'see you'], my_name: 'N/A' },
    letter('Dan', '<ul><li><p>call the plant (as agreed)</p></li><li><p>see you</p></li></ul>', '[My name]'),
  ],
  [
    {
      first_name: { is_known: true, text: 'Dan' },
      next_steps: { is_known: false, text: 'The transcript doesn’t mention any next steps.' },
      my_name: 'Eva',
    },
    letter('Dan', '<p>[Next steps]</p>', 'Eva'),
  ],
  [
    { first_name: 'Dan', next_steps: { is_known: 'no', text: 'Not discussed' }, my_name: 'Eva' },
    letter('Dan', '<p>[Next steps]</p>', 'Eva'),
  ],
  [
    { first_name: 'Dan', next_steps: '1. Januar 2027', my_name: { is_known: true, text: null } },
    letter('Dan', '<p>1. Januar 2027</p>', '[My name]'),
  ],
])('only the gaps of a template are filled: %j', async (answer, document) => {
  write.mockReturnValue(answer);
  expect(await fillTemplate(models, LETTER, meeting)).toBe(document);
});

it('leaves a document as it is where a model keeps to no form', async () => {
  write.mockReturnValue('Dear Dan,\n\nI will call the plant.\n\nKind regards,\nEva Lind');
  await expect(fillTemplate(models, LETTER, meeting)).rejects.toThrow('model_failed');
  expect(write).toHaveBeenCalledTimes(2);
});

test.each([
  ['the night lead role', 'night lead'],
  ['We spoke about the night lead role.', 'night lead'],
  ['Shift lead.', 'Shift lead'],
  ['1. Januar', '1. Januar'],
  ['- Day lead\n- Night lead', 'Day lead, Night lead'],
  ['They applied for shift lead', '[Position]'],
  ['Unclear', '[Position]'],
])('words beside a gap stand there once, and no sentence within another: %j', async (position, shown) => {
  write.mockReturnValue({ position });
  const template = (words: string) => `<p>We spoke about the ${words} role.</p>`;
  expect(await fillTemplate(models, template('[Position]'), meeting)).toBe(template(shown));
});

it('counts on where a list belongs in the place of an item', async () => {
  write.mockReturnValue({ steps: '- Call\n  - the plant\n- Write' });
  const items = '<li><p>Call</p><ul><li><p>the plant</p></li></ul></li><li><p>Write</p></li>';
  const template = (steps: string) => `<ol>${steps}<li><p>Sign</p></li></ol>`;
  expect(await fillTemplate(models, template('<li><p>[Steps]</p></li>'), meeting)).toBe(template(items));
});

const JOB = [
  'Shift Lead',
  'Tasks',
  'Lead the night shift',
  'Plan the rota',
  'You bring',
  'Five years in a plant',
];
test('a type is made of what a model writes, and of plain rules where it keeps to no form', async () => {
  const lines = JOB.map((text) => ({
    text,
    isItem: text.split(' ').length > 2,
    isHeading: /^(?:Tasks|You bring)$/.test(text),
  }));
  const script = [
    { heading: 'Welcome', questions: ['Hello'] },
    { heading: 'The night shift', questions: ['Which one?', 'How long?'] },
  ];
  const notes = [{ title: 'Experience', what_to_tell_about_the_candidate: 'Which shifts have they led?' }];
  write.mockReturnValue({ is_job_description: true, script, notes });
  const pages = [
    '<h3>Welcome</h3><ul><li><p>Hello</p></li></ul>',
    '<h3>The night shift</h3><ul><li><p>Which one?</p></li><li><p>How long?</p></li></ul>',
  ];
  const categories = [{ name: 'Experience', prompt: '<p>Which shifts have they led?</p>' }];
  expect(await typeFromJob(models, lines)).toMatchObject({ script: { pages }, noteTemplate: { categories } });
  write.mockReturnValue({ is_job_description: false, script: [], notes: [] });
  expect(await typeFromJob(models, lines)).toBeUndefined();

  const plain = await typeFromJob({ settings: {} }, lines);
  expect(plain?.script?.pages.length).toBeGreaterThan(2);
  for (const answer of ['Ask them about the job.', REFUSED]) {
    write.mockImplementation(() => (typeof answer === 'string' ? answer : answer()));
    expect(await typeFromJob(models, lines)).toEqual(plain);
  }
});
