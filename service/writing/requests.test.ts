import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from '../texts/html.ts';
import { answerQuestion } from './chat/answer-question.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { writeTemplate } from './documents/write-template.ts';
import { writeScript } from './meeting-types/write-script.ts';
import { rewrite } from './notes/rewrite.ts';
import { UNSORTED } from './notes/unsorted.ts';
import { writeNote } from './notes/write-note.ts';
import { ownText } from './reading/kept-parts.ts';
import { readRequest } from './reading/read-request.ts';

/** No model is set. */
const RULES = { settings: {} };

test.each([
  ['Summarize them. Leave out salary and health.', ['salary', 'health'], {}],
  ['Three or four short bullets, no names and no pay', ['names', 'pay'], { lines: 4 }],
  ['Don’t mention their family, but list the skills', ['family'], {}],
  ['Keep the current employer out of it', ['current employer'], {}],
  ['An anonymous profile in 50 words', ['names'], { words: 50 }],
  ['Could you skip the small talk?', ['small talk'], {}],
  ['No need for the money part, we did that', ['money'], {}],
  ['A CV with his name and employer blacked out', ['name', 'employer'], {}],
  ['It goes to the client, so his current pay must not be in it', ['current pay'], {}],
  ['Everything but the salary, please', ['salary'], {}],
  ['Unless they ask, leave out his health', ['health'], {}],
  // None of these leaves anything out.
  ['What can they do without help, and what is not their job?', [], {}],
  ['If no salary was mentioned, write “open”', [], {}],
  ['Don’t mention the salary if it wasn’t discussed', [], {}],
  ['No more than two lines for each job', [], {}],
])('reads what a prompt leaves out, and how much it wants: %s', (prompt, excluded, most) =>
  expect(readRequest(prompt)).toMatchObject({ excluded, most }),
);

const TALK = {
  meetingNotes: [],
  teamNames: ['Eva Winter'],
  speechData: `Eva Winter: What do you do at the moment?
Ada Byron: I'm a payroll manager at Dunmore Textiles, I lead four people.
Eva Winter: Why are you looking around?
Ada Byron: Dunmore is moving payroll to Poland. And I had an operation on my back in May. It took three months to heal.
Eva Winter: What would you want to earn?
Ada Byron: Seventy thousand euros. Well, sixty eight would do.
Eva Winter: And your notice period?
Ada Byron: It's three months.`
    .split('\n')
    .map((line, index) => {
      const [speaker = '', text = ''] = line.split(': ');
      return { speaker, text, start: index * 9000, end: index * 9000 + 8000 };
    }),
};
const write = async (prompt: string) =>
  writeNote(RULES, makeNote('Summary', { prompt, detailLevel: BULLETS }), TALK);

test.each([
  [
    'Leave out salary and health.',
    /payroll manager at Dunmore.+Poland.+three months/s,
    /operation|heal|sixty|seventy/i,
  ],
  ['Anonymous, please', /payroll manager at ….+“… is moving payroll to Poland/s, /Ada|Byron|Dunmore/],
  ['Two bullets without the notice period', /^[^•]+• [^•]+• [^•]+$/, /three months\./],
  ['Without the notice period', /payroll manager.+Seventy/s, /It's three months\./],
])('a note follows its prompt: %s', async (prompt, holds, lacks) => {
  const text = plainText(await write(prompt));
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

test('a handover sums the talk up', async () => {
  const prompt =
    'Handover for Priya, she takes over my clients. What is their pay, and which terms must she know?';
  expect(await write(prompt)).toBe(await write(''));
});

test.each([
  'Write an email to the candidate about the next steps',
  'Summarize the call in Spanish',
  'Rate her from 1 to 10',
  'Sum it up. Leave out what she would not want her boss to know.',
])('a note that only a language model can write says so, and goes nowhere: %s', async (prompt) => {
  const note = await write(prompt);
  expect(plainText(note)).toMatch(/language model.+README/);
  expect(ownText(makeNote('Summary', { combinedNote: note }))).toBe('');
});

test.each([
  [
    'Interview with a truck driver for our Denver depot',
    /truck driver position/,
    /Denver|experience with truck/,
  ],
  ['Nurse interview without questions about salary', /nurse position.+Terms\n.+start/s, /salary/i],
  ['Interview a pianist', /pianist position.+tools and methods/s, /closing|books/],
  ['Call to tell a candidate that she didn’t get the job', /The Decision/, /proud|salary/i],
  ['Phone screen, six questions, nothing about other talks', /^(?:\D+\?){6}\D*$/, /other talks/],
])('a script follows its prompt: %s', async (prompt, holds, lacks) => {
  const text = plainText((await writeScript(RULES, prompt))!);
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

test.each([
  ['Call with a candidate who ghosted us', 'ghosted', /Opening/, /salary|proud/i],
  ['Interview with a waiter in Spanish', 'Spanish', /waiter position/, /client/],
  [
    'Reference check for a nurse, same as last time',
    'same as last time',
    /Would you hire them again/,
    /nurse/,
  ],
  ['Interview a cook, only yes/no questions', 'only yes/no questions', /cook position/, /yes/],
  ['Interview a cook and finish on a positive note', 'positive note', /Next Steps/, /positive/],
  ['Interview a cook for two hours', 'two hours', /how long the call takes/, /hours/],
  ['Interview a cook about soups and pregnancy', 'pregnancy', /Soups/, /pregnan/i],
  ['Reference check with 30 questions', '30 questions', /Would you hire them again/, /30/],
])('a script names what isn’t in it: %s', async (prompt, missing, holds, lacks) => {
  const [line, ...rest] = plainText((await writeScript(RULES, prompt))!).split('\n');
  expect(line).toBe(`[Noterra didn’t know what to do with “${missing}”. Please add it, or delete this line]`);
  expect(rest.join('\n')).toMatch(holds);
  expect(rest.join('\n')).not.toMatch(lacks);
});

test('a call is for what its prompt tells', async () => {
  const script = await writeScript(RULES, 'Call to apologise to a candidate for the delay');
  expect(plainText(script!)).toMatch(/^Opening\n.+\n• Apologise to a candidate for the delay\.\nOpen Points/);
});

test('a prompt that names no conversation makes no script', async () =>
  expect(await writeScript(RULES, 'A poem about recruiting')).toBeUndefined());

test.each([
  [
    'Summarize the candidate in two bullets, without salary and health',
    /^\*\*Summary\*\*\n\n- [^\n]+\n- [^\n]+$/,
    /sixty|operation/,
  ],
  ['Why does she want to leave? Leave out names.', /moving payroll/, /Dunmore|Ada/],
  ['Write an email to the candidate', /language model/, /payroll/],
  ['Draft a rejection for Ada', /language model/, /payroll/],
  ['Summarize it for my boss in one bullet', /^\*\*Summary\*\*\n\n- [^\n]+$/, /Nothing/],
  ['Isn’t there a pony?', /mentions “pony”\.$/, /Isn/],
  ['Summarize it, but leave out what he should not know', /“what he should not know”/, /payroll/],
])('the chat follows its prompt: %s', async (question, holds, lacks) => {
  const text = await answerQuestion(RULES, TALK, { question, history: [] });
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

const FACTS = {
  ...TALK,
  hostName: 'Eva Winter',
  startTime: '2026-03-05T12:00:00Z',
  contactName: 'Ada Byron (Dunmore Textiles)',
  guestName: 'Ada Byron',
  contactType: 'candidate' as const,
};
const fill = async (prompt: string) =>
  plainText(await fillTemplate(RULES, (await writeTemplate(RULES, prompt))!, FACTS));

test.each([
  ['Recap email to the candidate', /^Hi Ada,.+We spoke about.+Eva Winter$/s, /“/],
  [
    'Anonymous profile, no names and no salary',
    /^Candidate\n“I'm a payroll manager at ….+three months/is,
    /Ada|Dunmore|sixty|seventy|68|70|Salary/,
  ],
  [
    'Reminder to the client to send their feedback',
    /of the client\].+reminder to send your feedback\./s,
    /Ada/,
  ],
  ['Candidate submittal without health', /^Ada Byron\n/, /operation|heal/],
])('a document follows its prompt, also once it is filled: %s', async (prompt, holds, lacks) => {
  const text = await fill(prompt);
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

test.each([
  [
    'Candidate submittal, only skills and salary',
    /^\[Name of the candidate\]\nSkills\n\[Skills\]\nSalary\n\[Salary expectation\]$/,
  ],
  [
    'Rejection after an interview, and don’t give a reason',
    /^(?!.*\[(?:Missing|Strengths)).+other candidates\./s,
  ],
  [
    'Notes after interviews with drivers: licence, routes and accidents',
    /conversation\]\nLicence\n.+\nRoutes\n.+\nAccidents\n/,
  ],
])('a template is made as its prompt says: %s', async (prompt, text) =>
  expect(plainText((await writeTemplate(RULES, prompt))!)).toMatch(text),
);

test.each([
  ['GDPR consent mail', 'GDPR consent mail', /^Hi \[.+\],\n\[Your own words\]\nKind regards/],
  ['Offer letter in French', 'French', /Agreed salary/],
  ['Candidate summary in our house style', 'house style', /\[Experience\]/],
  ['Profile, no more than 150 words', 'no more than 150 words', /\[Experience\]/],
  [
    'Rejection letter, no reasons that could get us sued',
    'no reasons that could get us sued',
    /other candidates/,
  ],
  ['Follow-up mail, same as always but mention the bonus', 'same as always', /Bonus: \[Bonus\]/],
])('a template names what isn’t in it: %s', async (prompt, missing, holds) => {
  const line = `[Noterra didn’t know what to do with “${missing}”. Please add it, or delete this line]`;
  const template = (await writeTemplate(RULES, prompt))!;
  expect(plainText(template).split('\n')[0]).toBe(line);
  expect(plainText(template.replace(/^<p>.*?<\/p>/, ''))).toMatch(holds);
  expect(plainText(await fillTemplate(RULES, template, FACTS)).split('\n')[0]).toBe(line);
});

test.each([
  ['Message to the client that the candidate withdrew', /\nThe candidate withdrew\.\nKind regards/],
  ['Confirm our fee to the client', /^Hi \[First name of the client\],(?!.*interview).*\nFee: \[Fee\]/s],
  ['Profile without name and salary', /^Candidate\n(?!.*Salary)/s],
  ['Job ad for a cook, don’t name the company', /^Cook\n(?!.*About)/s],
  ['Job ad, including first aid and pay', /\nFirst aid\n\[First aid\]\n.*\[Salary range\](?!.*Pay)/s],
  [
    'Email to a candidate who turned down our offer',
    /“turned down our offer”.*\n[^\n]+\n\[Your own words\]\nKind/,
  ],
  ['Email refusing a candidate’s request for a raise', /^(?!.*Could you).*\n\[Your own words\]\nKind/s],
  ['Candidate profile, we’ve covered salary already', /“covered salary already”(?!.*\nSalary\n)/s],
  ['Letter with the first shift, the supervisor and pay', /\nFirst shift.+\nSupervisor.+\nPay/s],
  ['Newsletter for our clients', /“Newsletter”.*\nHi [^\n]+\n\[Your own words\]\nKind/],
  [
    'Congratulate a candidate on the first day',
    /^Hi [^\n]+\n\[Congratulate a candidate on the first day\]\nKind/,
  ],
  ['Email to a candidate to apologise', /^Hi [^\n]+\n\[Apologise\]\nKind regards/],
  ['Short summary', /\[Summary of the conversation\]/],
  ['Minutes of the meeting', /^Conversation on \[Date\]\n/],
  ['Absage an eine Bewerberin', /other candidates/],
  ['Write a mail that I can send to every candidate', /^(?!.*I can send)/s],
  [
    'Progress report to the chair of the board: feedback',
    /“Progress report to the chair.*\nHi [^\n]+\nFeedback: /,
  ],
  [
    'Feedback mail to a subcontractor',
    /“Feedback mail to a subcontractor”.*\nHi [^\n]+\n\[Your own words\]\nKind/,
  ],
  ['Follow-up after no reply', /“no reply”.*\nHi [^\n]+\n\[Your own words\]\nKind/],
  ['Summary of the salary survey', /“salary survey”.*\n\[Title\]\n/],
  ['Post that we are hiring backend engineers', /\nBackend engineer\n.+What You Will Do/s],
  ['Rejection for a cook', /interest in the cook position\./],
  ['Interview invitation with a panel of three', /\[Date of the interview\].+\nPanel of three\n/s],
  ['Minutes with who does what, and by when', /\nBy when\n\[By when\]/],
  ['Mail to a hotel that still hasn’t paid', /“still hasn’t paid”.*\nHi [^\n]+\n\[Your own words\]/],
  ['Mail to a candidate: your contract is attached', /\nYour contract is attached\.\n/],
  ['Email to ask the candidate for references', /Could you please give me your references\?/],
  ['follow up to a candidate who didn’t show up', /\n\[Your own words\]\n/],
  ['Short summary of the candidate for the hiring manager', /^\[Name of the candidate\]/],
])('a template holds what its prompt names: %s', async (prompt, holds) =>
  expect(plainText((await writeTemplate(RULES, prompt))!)).toMatch(holds),
);

test.each(['Placement contract', 'Absage an Bewerber, mit Feedback und einem Dank'])(
  'no template is better than another one, or than half of one: %s',
  async (prompt) => expect(await writeTemplate(RULES, prompt)).toBeUndefined(),
);

test.each([
  ['Remove the salary', '<p>Leads four people. Waits.</p><ul><li><p>Sells pens.</p></li></ul>'],
  [
    'Leave out all names and make it bullets',
    '<ul><li><p>Leads four people.</p></li><li><p>Earns 62k.</p></li><li><p>… waits.</p></li><li><p>Sells pens.</p></li></ul>',
  ],
  // Nobody would leave out what somebody earns for a greeting.
  ['One bullet, please', '<ul><li><p>Earns 62k.</p></li></ul>', '<p>Good morning. Earns 62k. Dan waits.</p>'],
])('a text is edited as its prompt says: %s', async (prompt, expected, own?: string) => {
  const text = own ?? '<p>Leads four people. Earns 62k. Dan waits.</p><ul><li><p>Sells pens.</p></li></ul>';
  expect((await rewrite(RULES, [text], prompt))[0]!.replace('Dan waits', 'Waits')).toBe(expected);
  await expect(rewrite(RULES, [text], `${prompt}, and nothing negative`)).rejects.toThrow(
    'prompt_not_followed',
  );
});

const TYPED = [
  'Payroll manager at Dunmore Textiles, leads four people',
  'Earns 62k, 70 would be nice',
  'Notice: three months',
  'Married, two kids, lives in Leeds',
  'Knows Excel',
  'Had a back operation in May',
];
test.each([
  ['take the salary out', [0, 2, 3, 4, 5]],
  ['Could you drop the bit about her health, please?', [0, 1, 2, 3, 4]],
  ['leave out anything private', [0, 1, 2, 'Lives in Leeds', 4]],
  ['get rid of the first two bullets', [2, 3, 4, 5]],
  ['only salary and notice', [1, 2]],
  ['lose the last line, then max 4 bullets', [0, 1, 2, 3]],
  ['Thanks! Now leave out the salary, but keep the notice period', [0, 2, 3, 4, 5]],
  ['just the salary', [1]],
  // Where it would stand is a guess.
  ['salary first', undefined],
  ['remove everything but the skills', undefined],
  ['max 2 bullets, without the salary', [0, 2]],
  [
    'Add that he can’t start without a visa, and a car',
    [0, 1, 2, 3, 4, 5, 'He can’t start without a visa, and a car.'],
  ],
  ['add that he likes tea and remove the salary', undefined],
  ['It’s 64k, not 62k. And just one bullet about her salary', undefined],
  ['make it shorter but friendlier', undefined],
  ['two bullets, and no allergies', undefined],
])('typed facts stay that nobody meant: %s', async (prompt, expected) => {
  const toText = (lines: string[]) => `<ul>${lines.map((line) => `<li><p>${line}</p></li>`).join('')}</ul>`;
  const edited = rewrite(RULES, [toText(TYPED)], prompt);
  if (!expected) await expect(edited).rejects.toThrow(/prompt_(?:not_followed|changed_nothing)/);
  else
    expect(await edited).toEqual([
      toText(expected.map((line) => (typeof line === 'number' ? TYPED[line]! : line))),
    ]);
});

const OFFER = `<p>Dear Tomasz,</p><p>We at Halden Logistics would like to offer you the role of Transport Manager at £52,000 a year. We pay for your licence and a phone. Please decide by 15 January.</p><p>Kind regards,<br>Martha Keane<br>Halden Logistics</p>`;
test.each([
  ['don’t mention Halden Logistics', /Halden Logistics/g, '…'],
  ['no names', /Tomasz|Halden Logistics|Martha Keane/g, '…'],
  ['the pay is £54,000, not £52,000', /52/, '54'],
  ['add that we have a canteen', /(?<=January\.)/, '</p><p>We have a canteen.'],
  // Whose name it is, or what is left of a sentence, isn't certain.
  ['take the salary out'],
  ['leave out the phone'],
  ['don’t name the company'],
  ['leave out his name'],
  ['leave out the licence'],
  ['remove the deadline'],
  ['remove the second bullet'],
  ['leave out the role'],
  ['leave out the parking'],
  ['remove the signature'],
])('a letter still says what nobody meant: %s', async (prompt, gone?: RegExp, instead = '') => {
  const edited = rewrite(RULES, [OFFER], prompt);
  if (gone) expect(await edited).toEqual([OFFER.replace(gone, instead)]);
  else await expect(edited).rejects.toThrow(/prompt_(?:not_followed|changed_nothing)/);
});

test('a name before a line tells what it is about', async () => {
  const lines = ['<p>Strengths: calm. Knows every route.</p>', '<p>Concerns: has never led people.</p>'];
  const edit = (prompt: string, html = lines.join('')) => rewrite(RULES, [html], prompt);
  expect(await edit('only keep the strengths')).toEqual([lines[0]]);
  expect(await edit('remove the strengths')).toEqual([lines[1]]);
  const section = (heading: string) =>
    `<h3>${heading}</h3><ul><li><p>Earns 44k.</p></li><li><p>Four weeks notice.</p></li></ul>`;
  expect(await edit('delete the salary section', lines[0] + section('Salary'))).toEqual([lines[0]]);
  const needs = ['Must haves', 'Nice to have'].map(
    (heading) => `<h3>${heading}</h3><ul><li><p>Speaks Dutch</p></li></ul>`,
  );
  expect(await edit('drop the nice-to-haves', needs.join(''))).toEqual([needs[0]]);
  expect(await edit('keep only the must haves', needs.join(''))).toEqual([needs[0]]);
  const notice = '<h3>Notice</h3><ul><li><p>Four weeks notice.</p></li></ul>';
  expect(await edit('no salary', section('Salary and Notice'))).toEqual([notice]);
  const steps = '<p><strong>Next steps</strong></p><ul><li><p>Ask about the bonus</p></li></ul>';
  expect(await edit('only the next steps', `<p><b>Offer</b></p><p>A van.</p>${steps}`)).toEqual([steps]);
  await expect(edit('no salary', '<p>Pay: 44k, four weeks notice</p>')).rejects.toThrow('not_followed');
  for (const text of [steps, '<p>We liked you, but we pay no bonus.</p>'])
    await expect(edit('no bonus', text)).rejects.toThrow('not_followed');
  await expect(edit('no salary', 'Typed without markup. ')).rejects.toThrow('changed_nothing');
});

test('a topic stays alone in another form, and what is added stands apart from quotes and above a goodbye', async () => {
  const edit = (html: string, prompt: string) => rewrite(RULES, [html], prompt);
  const quotes = '<p>In the words of Ada:</p><ul><li><p>“I earn 62k.”</p></li><li><p>“Hello.”</p></li></ul>';
  expect(await edit(quotes, 'keep only the salary, as a numbered list')).toEqual([
    '<p>In the words of Ada:</p><ol><li><p>“I earn 62k.”</p></li></ol>',
  ]);
  await expect(edit(quotes, 'keep only the visa as a numbered list')).rejects.toThrow('changed_nothing');
  expect(await edit(quotes, 'Please add that she has a dog')).toEqual([`${quotes}<p>She has a dog.</p>`]);
  const letter = ['<p>Dear Ada,</p><p>It was good to meet you.</p>', '<p>Kind regards,</p><p>Eva</p>'];
  expect(await edit(letter.join(''), 'Add: We’ll call on Monday')).toEqual([
    letter.join('<p>We’ll call on Monday.</p>'),
  ]);
});

test('an edit shortens what was quoted before what was typed, and a topic takes its heading along', async () => {
  const quotes =
    '<p>In the words of Ada:</p><ul><li><p>“I earn 62k.”</p></li><li><p>“Hello there.”</p></li></ul>';
  const typed = '<p>Calm. Asks good questions.</p>';
  expect(await rewrite(RULES, [typed + quotes], 'shorter')).toEqual([
    typed + quotes.replace('<li><p>“Hello there.”</p></li>', ''),
  ]);
  const letter = '<p>Dear Ada,</p><p>It was good to meet you.</p><h2>Salary</h2><p>68,000, plus a car.</p>';
  expect(await rewrite(RULES, [letter], 'without the salary')).toEqual([letter.replace(/<h2>.*/, '')]);
  // Whose words they are still stands above them.
  await expect(rewrite(RULES, [quotes], 'skip the small talk')).resolves.toEqual([
    quotes.replace('<li><p>“Hello there.”</p></li>', ''),
  ]);
});

const talkOf = (lines: string) =>
  lines.split('\n').map((line, index) => {
    const [speaker = '', text = ''] = line.trim().split(': ');
    return { speaker, text, start: index * 60_000, end: index * 60_000 + 9000 };
  });

test('a profile quotes nobody where neither the speakers nor the kind of talk are known', async () => {
  const profile = async (speaker: string, combinedNote: string) => {
    const speechData = talkOf(`Speaker 1: What do you do?
      ${speaker}: I have led a team of nine bakers for six years.`);
    const note = makeNote('Summary', { combinedNote });
    const facts = {
      speechData,
      meetingNotes: [note],
      teamNames: [],
      hostName: 'Eva',
      startTime: '2026-03-05',
    };
    return plainText(await fillTemplate(RULES, '<p>[Experience]</p>', { ...facts, guestName: 'Ada' }));
  };
  expect(await profile('Speaker 2', '<p>Bakes.</p>')).toMatch(/nine bakers/);
  expect(await profile('Speaker 2', UNSORTED)).toBe('[Experience]');
  expect(await profile('Ada', UNSORTED)).toMatch(/nine bakers/);
});
