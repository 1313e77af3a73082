import { expect, test } from 'vitest';
import type { Salary } from '../../src/fields/fields.ts';
import { BULLETS, PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { asList, letterText, plainText, readableText } from '../texts/html.ts';
import { answerQuestion } from './chat/answer-question.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { inStyle } from './notes/restyle.ts';
import { rewrite } from './notes/rewrite.ts';
import { writeNote } from './notes/write-note.ts';
import { NOTHING_FOUND } from './reading/empty-notes.ts';
import { keepMark, keptHere, ownText } from './reading/kept-parts.ts';
import { proposeValues } from './values/propose-values.ts';

/** No model is set. */
const RULES = { settings: {} };

test.each([
  ['<p>Knows Python. Leads four.</p>', '<ul><li><p>Knows Python.</p></li><li><p>Leads four.</p></li></ul>'],
  ['<p>One</p><p></p><p>Two</p>', '<ul><li><p>One</p></li><li><p>Two</p></li></ul>'],
  [
    '<p><strong>Notice. Four</strong> weeks</p>',
    '<ul><li><p><strong>Notice. Four</strong> weeks</p></li></ul>',
  ],
  ['<h2>Pay</h2><ul><li><p>170k</p></li></ul>', '<h2>Pay</h2><ul><li><p>170k</p></li></ul>'],
  ['typed without markup', '<ul><li><p>typed without markup</p></li></ul>'],
  ['', ''],
])('%j becomes bullets', (html, expected) => expect(inStyle(html, BULLETS)).toBe(expected));

test('lists, also nested ones, become sentences; tables stay', () => {
  const table = '<table><tbody><tr><td><p>a</p></td></tr></tbody></table>';
  const list = '<ul><li><p>Python</p><ul><li><p>Spark!</p></li></ul></li><li><p>SQL</p></li></ul>';
  expect(inStyle(list + table, PARAGRAPH)).toBe(`<p>Python. Spark! SQL.</p>${table}`);
  expect(inStyle(list, -1)).toBe(list);
});

test('quotes have the same words in each style', () => {
  const long = 'I look after the beds. '.repeat(100).trim();
  const lines = ['“Notice?” “Two months”', `“What do you do?” Dr. Ann Osei: “${long}”`];
  const quotes = asList(lines);
  expect(inStyle(inStyle(quotes, PARAGRAPH), BULLETS)).toBe(quotes);
});

test('a long text whose tags are left open is changed within a minute and a half', async () => {
  for (const opened of ['<ul><li>', '<p>', '<b>A.</b> ', '<']) {
    const text = opened.repeat(180_000 / opened.length);
    for (const style of [BULLETS, PARAGRAPH]) inStyle(text, style);
    for (const prompt of ['replace a with b', 'make it shorter', 'remove the car'])
      await rewrite(RULES, [text], prompt).catch(() => {});
  }
}, 90_000);

test('a question with more words than the talk has its answer within a minute and a half', async () => {
  const words = (count: number) => Array.from({ length: count }, (_, index) => `word${index}`).join(' ');
  const said = Array.from({ length: 5000 }, (): [string, string] => ['Dan', words(20)]);
  const asked = { question: words(100_000), history: [] };
  expect(await answerQuestion(RULES, meeting({}, ...said), asked)).toContain('word19');
}, 90_000);

test('mails have the words as they were written, without markup', () => {
  const html =
    '<p>Wants <strong>170k</strong>, <em>not</em> less.</p><ul><li><p>Four&nbsp;weeks</p></li><li><p>R&amp;D</p></li></ul>';
  const table = '<table><tbody><tr><th><p>Pay</p></th><td>170k</td></tr></tbody></table>';
  expect(plainText(html + table)).toBe('Wants 170k, not less.\n• Four weeks\n• R&D\nPay\n170k');
  expect(plainText('<p>Knows <constructor>C++</constructor></p>')).toBe('Knows C++');
  expect(letterText(`<h2>Offer</h2>${html}<p></p><p>Yours,<br>Eva</p>`)).toBe(
    'Offer\n\nWants 170k, not less.\n\n• Four weeks\n• R&D\n\nYours,\nEva',
  );
  const steps = '<ol><li><p>Call</p><ul><li><p>Dan</p></li></ul></li><li><p>Wait</p></li></ol>';
  expect(readableText(steps + table)).toBe('1. Call\n  • Dan\n2. Wait\nPay | 170k');
});

const meeting = (notes: Record<string, string>, ...speech: [speaker: string, text: string][]) => ({
  meetingNotes: Object.entries(notes).map(([name, combinedNote]) => makeNote(name, { combinedNote })),
  speechData: speech.map(([speaker, text], index) => ({ speaker, text, start: index * 65_000, end: 0 })),
  teamNames: ['Eva', 'Marc'],
});

/** Screening of Dan by Eva, with a colleague. */
const screening = (notes: Record<string, string> = {}) =>
  meeting(
    notes,
    ['Eva', 'Hi Dan. What do you do today?'],
    ['Dan', 'I run R&D. I lead four people.'],
    ['Eva', 'Thanks. Why are you looking around?'],
    ['Dan', 'The road map is frozen. How large is your team?'],
    ['Marc', 'I lead nine people.'],
    ['Eva', 'Which salary do you expect?'],
    ['Dan', 'I would say that I earn 155 thousand now. I would need 170.'],
    ['Eva', 'And your notice period?'],
    ['Dan', 'Four weeks.'],
    ['Eva', 'Are you talking to anybody else?'],
    ['Dan', 'Yes. I have a second interview next Thursday.'],
    ['Eva', 'I will send your profile to the client today.'],
  );

test.each([
  ['Experience', '', '“What do you do today?” “I run R&D. I lead four people.”'],
  [
    'Salary and Notice',
    '',
    '“Which salary do you expect?” “I would say that I earn 155 thousand now. I would need 170.” “And your notice period?” “Four weeks.”',
  ],
  ['Reasons', '', '“Why are you looking around?” “The road map is frozen.”'],
  ['Frozen things', '', '“Why are you looking around?” “The road map is frozen.”'],
])('fills the note “%s” with what the candidate said about it', async (name, prompt, text) => {
  const note = makeNote(name, { prompt, detailLevel: BULLETS });
  expect(plainText(await writeNote(RULES, note, screening()))).toBe(`In the words of Dan:\n• ${text}`);
});

test('a note says that nothing was found; typed words come before the heard ones, and no transcript gives no note', async () => {
  const [hobbies, typed] = [makeNote('Hobbies'), makeNote('Notice', { manualNote: '<p>4 weeks</p>' })];
  expect(await writeNote(RULES, hobbies, screening())).toBe(NOTHING_FOUND);
  expect(plainText(await writeNote(RULES, typed, screening()))).toBe(
    '4 weeks\nIn the words of Dan:\n“And your notice period?” “Four weeks.”',
  );
  expect(await writeNote(RULES, hobbies, meeting({}))).toBe('');
  const summary = await writeNote(RULES, makeNote('Summary'), screening());
  expect(plainText(summary)).toMatch(/Dan: “I run R&D.+Dan: .+170.+Eva: “I will send/s);
});

test.each([
  [
    'two notes that ask for the same',
    ['Pay', 'Compensation'],
    ['What do you earn?', 'Ninety thousand.'],
    [/Ninety/, /Ninety/],
  ],
  [
    'what somebody says who only tries it',
    ['Notice Period', 'Salary'],
    ['I have four weeks notice. I earn 90 thousand.'],
    [/four weeks/, /^(?!.*weeks).*90/s],
  ],
  [
    'musts and wishes',
    ['Must haves', 'Nice to haves'],
    [
      'What must they bring?',
      'They need a forklift licence.',
      'And what would be a bonus?',
      'Some Spanish would be nice.',
    ],
    [/licence/, /Spanish/],
  ],
  [
    'what somebody could do better, where no note has that name',
    ['Experience', 'Concerns'],
    [
      'What do you do today?',
      'I run the packing hall of a bakery, with forty people on two shifts.',
      'How long have you been there?',
      'Nine years, and before that I was a shift lead at a dairy in Hull.',
      'And what are your weaknesses?',
      'Delegating. I do half of the reports myself, at night.',
    ],
    [/packing hall/, /^(?!Noterra).*weaknesses\?” “Delegating/s],
  ],
  [
    'a thing within a subject that another note has',
    ['Strengths', 'Safety'],
    [
      'What was he like to work with?',
      'He had forty men on the site by seven.',
      'What about safety on the site?',
      'He sent somebody home who had no harness.',
    ],
    [/forty men/, /harness/],
  ],
  [
    'a thing that was only mentioned',
    ['Pay', 'Parking'],
    ['What do you pay?', 'Ninety thousand, and there is a parking space.', 'And when?', 'In May.'],
    [/Ninety/, /parking/],
  ],
  [
    'a thing of which nobody spoke',
    ['Company car', 'Uniform'],
    ['What do you earn?', 'Ninety thousand.'],
    [/^Noterra found nothing/, /^Noterra found nothing/],
  ],
  [
    'a name with its title',
    ['Hiring process'],
    ['How do you choose people?', 'There are two interviews, one of them with Mr. Drablowski.'],
    [/with Mr\. Drablowski\./],
  ],
])('each note has its part: %s', async (_, names, said, texts) => {
  const meetingNotes = names.map((name) => makeNote(name, { $id: name }));
  const talk = { ...meeting({}, ...said.map((text): [string, string] => ['', text])), meetingNotes };
  const notes = await Promise.all(meetingNotes.map((note) => writeNote(RULES, note, talk)));
  for (const [place, text] of texts.entries()) expect(plainText(notes[place]!)).toMatch(text);
});

test.each([
  ['Remote Work', 'How often do they have to be there?', /^In the words of Speaker 2:.+two days a week/s],
  [
    'Questions the candidate asked',
    '',
    /^In the words of Speaker 2:\n“How large.+pay for the exam\?”(?!.*(?:looking|How are))/s,
  ],
])('a note that is added has what others have, too: %s', async (name, prompt, text) => {
  const talk = meeting(
    {},
    ['Eva', 'What do you do, and why are you looking?'],
    ['Speaker 2', 'How are you? I run payroll for a chain of garden centres.'],
    ['Speaker 2', "They want everybody back in the office. I'd like to work from home at least three days."],
    ['Eva', 'How many days would you go to the office?'],
    ['Speaker 2', 'I could be in the office two days a week.'],
    ['Eva', 'Anything that you want to ask?'],
    ['Speaker 2', 'How large is the team there? And would they pay for the exam?'],
  );
  const usual = ['Summary', 'Experience', 'Motivation', 'Location'].map((title) =>
    makeNote(title, { $id: title }),
  );
  const added = makeNote(name, { $id: 'added', prompt });
  const written = await writeNote(RULES, added, { ...talk, meetingNotes: [...usual, added] });
  expect(plainText(written)).toMatch(text);
});

test('a talk of another kind is not sorted: its first note has all, and the others point there', async () => {
  const talk = meeting(
    {},
    ['Eva', 'So, when did you first think about leaving us?'],
    ['Dan', 'In spring, when they merged the two desks. Nobody had asked me.'],
    ['Eva', 'What would you change tomorrow?'],
    ['Dan', 'The booking system, it crashes every afternoon. And new people get no induction at all.'],
    ['Eva', 'How was it with your manager?'],
    ['Dan', "Denise is fair. But she's never there, I had two talks with her in three years."],
    ['Eva', 'And would you come back?'],
    ['Dan', 'If there were two of us on the desk, maybe.'],
    ['Eva', "I'll send you the certificate by the end of next week."],
    ['Dan', 'My keys and the badge are with the porter.'],
  );
  const notes = [
    makeNote('Why they go', { $id: '1', detailLevel: BULLETS }),
    makeNote('Looking back', { $id: '2' }),
    makeNote('Next steps', { $id: '3' }),
    makeNote('Goodbye', { $id: '4', manualNote: '<p>Cake</p>' }),
  ];
  const written = await Promise.all(
    notes.map((note) => writeNote(RULES, note, { ...talk, meetingNotes: notes })),
  );
  const [first, second, steps, typed] = written.map(plainText);
  expect(first).toMatch(
    /^Not sorted.+merged.+crashes.+“And would you come back\?” Dan: “If there.+Eva: “I'll/s,
  );
  expect(second).toBe('What was said stands under “Why they go”, in the order of the talk.');
  expect(ownText(makeNote('Looking back', { combinedNote: written[1] }))).toBe('');
  expect(steps).toMatch(/certificate.+\nThe rest stands under “Why they go”/s);
  expect(typed).toBe('Cake');

  // A referee's words would be taken for the candidate's.
  const speechData = talk.speechData.map((line) => ({ ...line, speaker: 'Speaker 2' }));
  const alone = { ...talk, speechData, meetingNotes: notes, isGuestAbsent: true };
  expect(plainText(await writeNote(RULES, notes[0]!, alone))).toMatch(
    /^Not sorted.+:\nIn the words of Speaker 2, in a talk about the candidate:\n/,
  );
});

test.each([
  'I don’t know yet. In Lille the colleague has fifty five thousand.',
  'I don’t know yet. We opened two more shops in the north this spring, and one of them has already moved to a larger place. The manager there has hired six students for the summer, which nobody had planned. In Lille the colleague has a salary of fifty five thousand.',
])('no quote takes for an answer what follows it: %s', async (answer) => {
  const talk = meeting({}, ['Eva', 'What will the position pay?'], ['Dan', answer]);
  const text = plainText(await writeNote(RULES, makeNote('Salary'), talk));
  expect(text).not.toMatch(/pay\?” “(?!I don’t know yet)|^“(?!What will)/m);
});

test('a note on the fee tells what the team charges, not only what the client hopes for', async () => {
  const talk = meeting(
    {},
    ['Eva', 'Our fee is eighteen percent.'],
    ['Dan', "I'd hoped for fifteen percent."],
  );
  expect(plainText(await writeNote(RULES, makeNote('Our fee'), talk))).toMatch(
    /Eva: .+eighteen.+Dan: .+fifteen/s,
  );
  const facts = { ...talk, hostName: 'Eva', startTime: '2026-03-05T12:00:00Z' };
  expect(await fillTemplate(RULES, '<p>Fee: [Fee]</p>', facts)).toBe('<p>Fee: [Fee]</p>');
});

test('a sample talk is named in notes, and no document holds any of it', async () => {
  const sample = { ...screening(), isSample: true };
  expect(plainText(await writeNote(RULES, makeNote('Notice'), sample))).toBe(
    'From a sample talk, which stays in Noterra:\n“And your notice period?” Dan: “Four weeks.”',
  );
  const facts = { ...sample, hostName: 'Eva', startTime: '2026-03-05T12:00:00Z' };
  expect(await fillTemplate(RULES, '<p>[Notice]</p>', facts)).toBe('<p>[Notice]</p>');
});

const KEPT = keptHere('“a.pdf”', '<p>Seven hives</p>');
const TO_CHECK =
  '<p>Dan (at 00:27) said, it seems, that something is not to be written down. Please check this note, which stays in Noterra until you delete this line:</p>';
test.each([
  ['an ordinary note', '<p>Old</p>', '<p>New</p>', '<p>New</p>'],
  ['typed words beside a document', `${KEPT}<p>Old</p>`, `${KEPT}<p>New</p>`, '<p>New</p>'],
  ['a document without its mark', `${KEPT}<p>Old</p>`, '<p>Old. Seven hives</p>', ''],
  ['a document beside its mark', KEPT, `${keptHere('“a.pdf”', '')}<p>Seven hives</p>`, ''],
  ['a note of an earlier version that waits', `${TO_CHECK}<p>Earns 62k.</p>`, '<p>62k</p>', ''],
])('a rewritten note lets nothing out that stays here: %s', (_, before, after, own) =>
  expect(ownText(makeNote('Note', { combinedNote: keepMark(before, after) }))).toBe(own),
);

test.each([
  [
    '<h2>[Name of the candidate]</h2><p>For [client name] by [my name]</p>',
    '<h2>Dan</h2><p>For [client name] by Eva</p>',
  ],
  ['<p>[Their <b>experience</b> in two sentences]!</p>', '<p>“I run R&amp;D. I lead four people”!</p>'],
  ['<p>[Their<br>motivation</p><p>so far]</p>', '<p>[Their<br>motivation</p><p>so far]</p>'],
  ['<p><a href="[notice]">a</a> [notice</p>', '<p><a href="[notice]">a</a> [notice</p>'],
  ['<p>[Moon phase] [company] []</p>', '<p>[Moon phase] [company] []</p>'],
  // What somebody earns is theirs to tell, and what was agreed is another matter.
  ['<p>[Salary expectation]. [Agreed salary]</p>', '<p>170,000. [Agreed salary]</p>'],
  ['<p>[Their reason for leaving]</p>', '<p>“Why are you looking around?” “The road map is frozen.”</p>'],
  ['<p>[Notice period and start date]</p>', '<p>Notice period: Four weeks</p>'],
  ['<p>Notice: [notice]. Bound for [notice]</p>', '<p>Notice: Four weeks. Bound for four weeks</p>'],
  // A letter holds its writer's words, and doesn't quote its reader.
  [
    '<p>Dear [first name], [Next steps] [Experience]</p>',
    '<p>Dear Dan, I will send your profile to the client today. [Experience]</p>',
  ],
])('fills the brackets of %s', async (template, text) => {
  const notes = { Experience: '<p>Too slow for us</p>', 'Agreed Salary': '<p>At most 150</p>' };
  const contactType = 'candidate' as const;
  const facts = { ...screening(notes), hostName: 'Eva', startTime: '2026-03-05T12:00:00Z', contactType };
  expect(await fillTemplate(RULES, template, { ...facts, guestName: 'Dan' })).toBe(text);
  const ofAnother = await fillTemplate(RULES, template, { ...facts, guestName: 'Ann Lee' });
  expect(ofAnother).not.toMatch(/R&amp;D|170|weeks|profile/);
});

test.each([
  ['the team', { Eva: 'Speaker 1', Marc: 'Speaker 1' }, ''],
  ['the team, of whom one speaks but once', { Eva: 'Speaker 1', Marc: 'Speaker 3' }, ''],
  ['the guest', { Dan: 'Speaker 2' }, 'In the words of Speaker 2: '],
  ['anybody', { Eva: 'Speaker 1', Dan: 'Speaker 2', Marc: 'Speaker 3' }, 'In the words of Speaker 2: '],
  [
    'anybody, nor are voices told apart',
    { Eva: '', Dan: '', Marc: '' },
    'From the transcript, which names no speaker: ',
  ],
])(
  'where nobody knows %s, documents say whose words they hold',
  async (_, names: Record<string, string>, source) => {
    const { speechData, ...talk } = screening();
    const facts = {
      ...talk,
      speechData: speechData.map((line) => ({ ...line, speaker: names[line.speaker] ?? line.speaker })),
      hostName: 'Eva',
      startTime: '2026-03-05T12:00:00Z',
      guestName: 'Dan',
    };
    const fill = (template: string) => fillTemplate(RULES, template, facts);
    expect(await fill('<p>[Their reason for leaving] [Notice]</p>')).toBe(
      `<p>${source}“Why are you looking around?” “The road map is frozen.” Four weeks</p>`,
    );
    // Where the writer isn't known, the promise may be somebody else's.
    const promised =
      names.Eva === undefined ? 'I will send your profile to the client today.' : '[Next steps]';
    expect(await fill('<p>Dear [first name], [Next steps]</p>')).toBe(`<p>Dear Dan, ${promised}</p>`);
  },
);

test.each([
  ['Earns $155,000 plus 10 percent; would move for 170k', { now: 155_000, wanted: 170_000 }],
  [
    'Expects 150,000 to 165,000. Could start in eight weeks if all goes well',
    { wanted: 150_000, start: 'In eight weeks' },
  ],
  ['I am at one hundred and fifty five thousand now', { now: 155_000 }],
  ["In 2025 she led 12 people. Three months' notice", { notice: 'Three months' }],
  ['Notice period of four weeks', { notice: 'Four weeks' }],
  ['$600 a shift', {}],
  [
    'One hundred and sixty to one hundred and eighty five thousand',
    { low: 160_000, high: 185_000 },
    'contact',
  ],
] as [string, object, 'contact'?][])('proposes values: %s', async (text, expected, side) => {
  const salary = { currency: { enum: ['EUR', 'USD'] }, timeframe: { enum: ['yearly'] } };
  const field = (id: string, description: string, type: 'salary' | 'text' = 'salary') => ({
    id,
    type,
    schema: { description, properties: salary },
  });
  const fields = {
    candidate: [
      field('now', 'Current Salary'),
      field('wanted', 'Desired Salary'),
      field('notice', 'Notice Period', 'text'),
      field('start', 'Available to Start', 'text'),
    ],
    contact: [field('low', 'Pays from'), field('high', 'Pays up to')],
  };
  const { values } = await proposeValues(RULES, fields[side ?? 'candidate'], {
    ...meeting({ Pay: `<p>${text}</p>` }),
    countryOfTyped: 'US',
  });
  const plain = Object.entries(values).map(([id, value]) => [id, (value as Salary).amount ?? value]);
  expect(Object.fromEntries(plain)).toEqual(expected);
});
