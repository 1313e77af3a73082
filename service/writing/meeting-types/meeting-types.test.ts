import { expect, test } from 'vitest';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { makePdf } from '../../../tests/make-pdf.ts';
import { plainText } from '../../texts/html.ts';
import { readDocument } from '../../texts/read-document.ts';
import { templateFromDocument } from '../documents/template-from-document.ts';
import { writeTemplate } from '../documents/write-template.ts';
import { readJob } from './read-job.ts';
import { typeFromJob } from './type-from-job.ts';
import { writeScript } from './write-script.ts';

const headingsOf = (html = '') => [...html.matchAll(/<h\d>(.*?)<\/h\d>/g)].map(([, heading]) => heading);

/** No model is set. */
const RULES = { settings: {} };

test('a script asks what the prompt’s conversation is about', async () => {
  const script = await writeScript(RULES, 'A script for a software engineer interview with headings');
  expect(headingsOf(script)).toEqual([
    'Welcome',
    'Background',
    'Skills',
    'Motivation',
    'Terms',
    'Next Steps',
  ]);
  expect(script).toContain('the software engineer position');
  expect(script).toContain('languages and tools');

  const nurses = await writeScript(RULES, 'A phone screen for nurses covering night shifts and certificates');
  expect(nurses).toContain('the nurse position');
  expect(headingsOf(nurses)).toEqual(expect.arrayContaining(['Night shifts', 'Certificates']));
  const short = plainText(
    (await writeScript(RULES, 'Five questions for a reference check, without headings'))!,
  );
  expect(short.match(/\?$/gm)).toHaveLength(5);
  expect(short).not.toContain('Opening');
  expect(short).not.toContain('position');
});

test.each([
  ['First call with a new client about their hiring needs', 'The Position'],
  ['Meeting with a company that wants to hire nurses', 'The Position'],
  ['First talk with a hospital that needs radiographers', 'The Position'],
  ['Call to win a new client', 'Opening'],
  ['Feedback call with the client after the interviews', 'Candidates'],
  ['Interview a candidate for our client', 'Welcome'],
  ['Interview for a client services manager', 'Welcome'],
])('a script is for the person who is spoken with: %s', async (prompt, heading) =>
  expect(headingsOf(await writeScript(RULES, prompt))[0]).toBe(heading),
);

test('a template has what was asked for by name', async () => {
  const template = await writeTemplate(RULES, 'Candidate submittal including languages & <hobbies>');
  expect(headingsOf(template)).toEqual(expect.arrayContaining(['Languages', '&lt;hobbies&gt;']));
  expect(template).toContain('[Languages]');
});

const fromText = async (text: string) => {
  const found = await readDocument(new TextEncoder().encode(text));
  return 'lines' in found ? templateFromDocument(RULES, found.lines) : found.problem;
};

test.each([
  [
    'Dear Ada,\n\nit was good to meet you, Ada. Adam liked you, too. [My impression] You ask for $120,000.\n\nKind regards,\nOlivia Hart',
    '<p>Dear [First name],</p><p>it was good to meet you, [First name]. [My impression]</p><p>Kind regards,</p><p>[My name]</p>',
  ],
  [
    'Ada Byron\nLocation: London\n\nExperience\n- Python\n- SQL',
    '<h2>[Name]</h2><p>Location: [Location]</p><h3>Experience</h3><p>[Experience]</p>',
  ],
  [
    'Summary: Ada Byron\n\nAda is a programmer with ten years at Analytical Engines.\n\nWhy Ada wants to move\nNo engine was built.\n\nSalary: £90,000\nPresented by Olivia Hart, Harbour Talent',
    '<h2>Summary: [Name]</h2><p>[Summary of the candidate]</p><h3>Why the candidate wants to move</h3><p>[Why the candidate wants to move]</p><p>Salary: [Salary]</p><p>Presented by [My name]</p>',
  ],
  [
    'ADA BYRON\nProgrammer\nada@mail.example\n\nEXPERIENCE\nProgrammer, Analytical Engines\n- Wrote the first program\n- Ten notes\nTranslator, Taylor Press\n- One paper',
    '<h2>[Name]</h2><p>[Summary of the candidate]</p><h3>EXPERIENCE</h3><p>[EXPERIENCE]</p>',
  ],
  [
    "Dear Tom,\n\nI'd like to introduce Ada Byron for your programming position. Ada wrote the first program. She has ten years of experience. Shall I arrange a call with her?\n\nBest regards,\nOlivia Hart",
    "<p>Dear [First name of the client],</p><p>I'd like to introduce [Name of the candidate] for your [Name of the position] position. [Summary of the candidate] Shall I arrange a call with them?</p><p>Best regards,</p><p>[My name]</p>",
  ],
  [
    `14 Park Row, Leeds\n\nDear Mr Okonkwo,\n\nOffer of employment: Payroll Manager\n
Following your interview on 5 March, I am delighted to offer you the position of Payroll Manager at Dunmore Textiles. Your salary will be £52,000 per annum, and you will have 27 days of holiday. As you have a notice period of three months, you will start on Monday 15 June.\n
Please sign and return this letter by 20 March. If you have any questions, please call me on 0113 496 0000.\n
Yours sincerely,\nOlivia Hart\nSenior Consultant`,
    '<p>Dear [Name],</p><p>Offer of employment: [Name of the position]</p><p>Following your interview on [Date], I am delighted to offer you the position of [Name of the position] at [Person, company or place]. [Terms and conditions of the offer]</p><p>Please sign and return this letter by [Deadline]. If you have any questions, please call me on [My phone number].</p><p>Yours sincerely,</p><p>[My name]</p>',
  ],
  [
    `Subject: Interview - Sales Manager\n\nHi Will,\n\nWill you be free? I'm pleased to confirm your interview with Brightwater Foods:\n
Date: Tuesday, April 14\nLocation: 1200 Lakeview Drive\n\nPlease bring:\n- a photo ID\n- the garden plans\n\nThanks! Liv x\n\nFrom: Will Ames\nHi Liv, my wife is thrilled.`,
    "<p>Interview - [Name of the position]</p><p>Hi [First name],</p><p>Will you be free? I'm pleased to confirm your interview with [Person, company or place]</p><p>Date: [Date of the interview]</p><p>Location: [Location of the interview]</p><p>Please bring: [Documents]</p><p>Thanks!</p><p>[My name]</p>",
  ],
  [
    'Dear Kofi,\n\nthe manager was ill, so everything has moved back a week. They are still keen, and so am I. Good luck at the dentist!\n\nBest,\nOlivia',
    undefined,
  ],
  [
    // An offer with a condition isn't told without it.
    'Dear Dr Demir\n\nI am very pleased to offer you the above post, subject to a medical questionnaire from Leeds.\n\nProfessor Tarrant enjoyed your talk on peat.\n\nI look forward to meeting you in September.\n\nYours sincerely\nJanet Ormerod (Mrs)',
    '<p>Dear [Name]</p><p>[Terms and conditions of the offer]</p><p>[Your own words]</p><p>I look forward to meeting you on [Date and time].</p><p>Yours sincerely</p><p>[My name]</p>',
  ],
  [
    'Dear Mr Abernathy,\n\nI put forward two candidates for your vacancy. Hannah Quill looks after 140 buildings. Theo already lives in Hexham.\n\nWould you like to meet either of them?\n\nKind regards,\nMalcolm Reid',
    '<p>Dear [Name of the client],</p><p>[Summary of the candidate]</p><p>Would you like to meet either of them?</p><p>Kind regards,</p><p>[My name]</p>',
  ],
  [
    // Neither the reader's traits nor why somebody else was chosen.
    'Dear Mr Castellanos,\n\nThank you for coming to Porto. The panel liked your calm manner. We have decided to move forward with a candidate who speaks Dutch. If you’d like feedback, drop me a line.\n\nBest wishes,\nMaggie',
    '<p>Dear [Name],</p><p>Thank you for coming to [Person, company or place]. [Decision] If you’d like feedback, drop me a line.</p><p>Best wishes,</p><p>[My name]</p>',
  ],
  [
    // Only whole sentences stay or go, and each place has a gap of its own.
    'Hi Tomasz,\n\nThanks again for coming in yesterday, and sorry about the broken lift!\n\nWe’ve gone with another applicant, as she had more experience with SAP. I’d like to keep your details on file. Is that OK with you?\n\nGood luck on Sunday with the half marathon. Good luck on Sunday!\n\nAll the best,\nJenna',
    '<p>Hi [First name],</p><p>[Your own words]</p><p>[Decision] I’d like to keep your details on file. Is that OK with you?</p><p>[Your own words]</p><p>All the best,</p><p>[My name]</p>',
  ],
  [
    'Dear Dr Aas,\n\nRohan Pereira has applied to us as a cook and has named you as a referee. Could you answer these questions within ten days?\n\n- Would you employ him again?\n- How did you work together?\n- Is it true that he left over a soup?\n\nYours sincerely,\nLim Siew Hoon',
    '<p>Dear [Name],</p><p>[Name of the candidate] has applied for a position and named you as a referee.</p><p>Could you answer these questions by [Deadline]?</p><ul><li><p>Would you employ them again?</p></li><li><p>How did you work together?</p></li><li><p>[Your own words]</p></li></ul><p>Yours sincerely,</p><p>[My name]</p>',
  ],
  [
    'Hi Tom,\n\nthanks for the call today. Here is a short recap:\n- you need two welders\n- the budget is 45k each\n\nBest,\nOlivia',
    '<p>Hi [First name],</p><p>thanks for the call on [Date].</p><p>Here is a short recap: [Summary of the conversation]</p><p>Best,</p><p>[My name]</p>',
  ],
  [
    // A heading that names a company or a person is no heading for the next one.
    'Candidate Profile\nWill Hope\n\nSkills at Taylor Press:\n- Looms\nWhy Will wants to move:\n- The noise\nSalary: £90,000\nLanguages: French',
    '<h2>Candidate Profile</h2><p>[Summary of the candidate]</p><h3>Why the candidate wants to move</h3><p>[Why the candidate wants to move]</p><p>Salary: [Salary]</p><p>Languages: [Languages]</p>',
  ],
  [
    // Without a goodbye, a letter ends with a name, and an older message is none of its own.
    'Hi Tom,\n\nthank you for your time. Tomorrow, I will send you the contract. On Friday, I will call you.\n\nLiv\n\nOn Monday, 4 May 2026, Tom wrote\nHi Liv, I hope you are well. Please call me.',
    '<p>Hi [First name],</p><p>thank you for your time. On [Date and time], I will send you the contract. On [Date and time], I will call you.</p><p>[My name]</p>',
  ],
  [
    // A name that is a word, too, and a recap in sentences.
    'Dear Ms Bell,\n\nthank you for the call. You need two welders in Hull by May. Ms Bell, please call me if anything is wrong.\n\nBest,\nOlivia',
    '<p>Dear [Name],</p><p>thank you for the call. [Summary of the conversation] [Name], please call me if anything is wrong.</p><p>Best,</p><p>[My name]</p>',
  ],
  [
    'Dear Ada, thank you for your time on 12 May 2025.',
    '<p>Dear [First name], thank you for your time on [Date].</p>',
  ],
  [
    'Dear Ada,\n\nwe fell out with Kai.\n\nThe dog was ill.\n\nPlease call me.\n\nBest,\nLiv',
    '<p>Dear [First name],</p><p>[Your own words]</p><p>Please call me.</p><p>Best,</p><p>[My name]</p>',
  ],
  ['Bread, milk', undefined],
  ['', 'unknown'],
  ['a'.repeat(100_001), 'long'],
  // None of the patterns may take much longer for a text that almost fits.
  ['a1,'.repeat(33_000), undefined],
  ['1 @'.repeat(33_000), undefined],
  ['['.repeat(99_999), undefined],
  [`Dear Ada,\n\n${'1 @'.repeat(33_000)}`, undefined],
  [`Dear Ada,\n\n${'has applied '.repeat(8000)}`, undefined],
])('document %# becomes a template, if it can', async (text, template) =>
  expect(await fromText(text)).toBe(template),
);

const SHOES = {
  title: 'Shoe Designer',
  tasks: ['Draw shoes', 'Visit factories in Porto'],
  requirements: ['Experience with leather', 'Good Portuguese'],
};
test.each([
  [
    'lists under headings, with a job after its lead',
    `We are looking for a\n\nShoe Designer (m/f/d)\n\nAbout us\nWe make shoes.\n\nYour mission
      - You draw shoes\n- You visit factories in Porto\n\nWhat you bring\n- Experience with leather\n- Good Portuguese
      \nWhat you get\n- Experience days\n- A degree of freedom`,
  ],
  [
    'text copied from a page',
    `Lisbon Shoes\nJob title: Shoe Designer\nReports to: Ana\n\nResponsibilities\n\nYou draw shoes
      You visit factories in Porto\n\nEssential\n\nExperience with leather\n\nDesirable\n\nGood Portuguese\n\nBenefits\n\nShoes`,
  ],
  [
    'sentences',
    `Join us as a Shoe Designer!\n\nWhat you'll do: you draw shoes. You visit factories in Porto
      What you'll need: experience with leather. Good Portuguese\nWhat you'll get: 20 years of shoes.`,
  ],
  [
    'an ad that names the job within a sentence',
    `We are looking for a passionate Shoe Designer to join our studio in Lisbon!\n\nYour mission\n- You draw shoes
      - You visit factories in Porto\n\nWhat you bring\n- Experience with leather\n- Good Portuguese`,
  ],
  [
    'a forwarded mail',
    `From: Ana Costa\nSubject: FW: Shoe Designer\n\nHi Liv,\n\nsee below, we need somebody by June.\n\nCheers\nAna Costa\nFactory Manager
      \n-----Original Message-----\nFrom: Head Office\n
Our client, a maker of shoes, is looking for a Shoe Designer. Reporting to the Factory Manager, you will draw shoes, and visit factories in Porto. You must have experience with leather. You need good Portuguese.\n
Closing date: 1 June. To apply, send your CV to Ana.`,
  ],
  [
    'lists under playful headings',
    `Lisbon Shoes\n\nThe gig: Shoe Designer\n\nWhat's on your plate\n- Draw shoes\n- Visit factories in Porto
      \nYour superpowers\n- Experience with leather\n- Good Portuguese\n\nThe good stuff\n- 30 days off\n- A dog in the office`,
  ],
  [
    'tables',
    `Job title | Shoe Designer\nReports to | Factory Manager\nTask | Share of time\nDraw shoes | 80 %\nVisit factories in Porto | 20 %
Criteria | Essential | Desirable | Assessed by\nMaterials | Experience with leather | - | Interview\nLanguages | - | Good Portuguese | Test`,
  ],
  [
    'a PDF with bold headings, and bullets that are no letters',
    makePdf(
      ...['Lisbon Shoes - Careers', 'Shoe Designer'].map((text, isBold) => ({ text, isBold: isBold > 0 })),
      { text: 'We make shoes for people who walk a lot, and who care about what they' },
      { text: 'Walk in.' },
      { text: 'Drawing', isBold: true },
      ...['You draw shoes', 'You visit factories in Porto'].map((text) => ({ text, x: 90 })),
      { text: 'Your profile', isBold: true },
      ...['Experience with leather', 'Good Portuguese'].map((text) => ({ text, x: 90 })),
      { text: "What's in it for you?", isBold: true },
      ...['Experience with shoes', 'Shoes'].map((text) => ({ text, x: 90 })),
    ),
  ],
])('a job’s title, tasks and requirements are found in %s', async (_, text) => {
  const found = await readDocument(new TextEncoder().encode(text));
  const type = 'lines' in found ? await typeFromJob(RULES, found.lines) : undefined;
  const categories = type?.noteTemplate?.categories ?? [];
  const [summary, requirements, tasks] = categories.map(({ prompt }) => plainText(prompt ?? ''));
  const itemsOf = (prompt = '') =>
    [...prompt.matchAll(/• (?:You )?(.+)/g)].map(([, item = '']) => capitalizeFirstLetter(item));
  expect(summary).toContain(`“${SHOES.title}”`);
  expect({ ...SHOES, tasks: itemsOf(tasks), requirements: itemsOf(requirements) }).toEqual(SHOES);
});

test.each([
  [
    'plain short lines',
    `Cook wanted\nwe are a small bistro in Leeds with 40 seats\nyou cook lunch and dinner for our guests
you order the food and check the deliveries\nyou have worked as a cook for three years\nwe offer 30k`,
    {
      title: 'Cook',
      tasks: ['You cook lunch and dinner for our guests', 'You order the food and check the deliveries'],
      requirements: ['You have worked as a cook for three years'],
    },
  ],
  [
    'numbered requirements that begin with a number',
    'Quality Inspector\n\nYour tasks:\n1. Inspect castings\n2. Write test reports\n\nYour profile:\n1. Good English\n2. 5 years of experience\n3. 2 languages',
    {
      title: 'Quality Inspector',
      tasks: ['Inspect castings', 'Write test reports'],
      requirements: ['Good English', '5 years of experience', '2 languages'],
    },
  ],
  [
    'the few lines of a short job',
    'Data Analyst\nTasks:\n- Write reports\n- Mentor two juniors\nRequirements:\n- 3 years of SQL',
    {
      title: 'Data Analyst',
      tasks: ['Write reports', 'Mentor two juniors'],
      requirements: ['3 years of SQL'],
    },
  ],
])('%s are sorted one by one', async (_, text, job) => {
  const found = await readDocument(new TextEncoder().encode(text));
  expect('lines' in found && (await readJob(found.lines))).toEqual(job);
});

test.each([
  'Ada Byron\nProgrammer\n\nExperience\nProgrammer, Analytical Engines, 2015 - today\n- Managed a team\n\nSkills\nPython',
  'Dear Ada,\n\nwe were impressed by your experience. Unfortunately, the team needs more knowledge of looms.\n\nBest,\nLiv',
  'Invoice 2231\nPlacement fee: £11,440\nPlease pay within 14 days.',
])('document %# is no job description', async (text) => {
  const found = await readDocument(new TextEncoder().encode(text));
  expect('lines' in found && (await typeFromJob(RULES, found.lines))).toBeUndefined();
});
