import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from '../texts/html.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { writeTemplate } from './documents/write-template.ts';
import { writeScript } from './meeting-types/write-script.ts';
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
