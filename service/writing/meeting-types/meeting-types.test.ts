/*
 * Sends whole documents through `readDocument` and then through `typeFromJob` or `readJob`, as
 * plain text or as a PDF. The first table writes one and the same job in many layouts and expects
 * the same result from each of them, read back from the prompts of the note template. The second
 * compares what `readJob` returns word for word, and the third holds documents from which no
 * meeting type may come.
 */
import { expect, test } from 'vitest';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { makePdf } from '../../../tests/make-pdf.ts';
import { plainText } from '../../texts/html.ts';
import { readDocument } from '../../texts/read-document.ts';
import { readJob } from './read-job.ts';
import { typeFromJob } from './type-from-job.ts';

/** No model is set. */
const RULES = { settings: {} };

/**
 * What every layout below has to yield. Items stand here without "You" and with a capital, which
 * is the form that `itemsOf` brings them into.
 */
const SHOES = {
  title: 'Shoe Designer',
  tasks: ['Draw shoes', 'Visit factories in Porto'],
  requirements: ['Experience with leather', 'Good Portuguese'],
};
// Several layouts hold bait under their benefits: "Experience days", "A degree of freedom" and
// "Experience with shoes" sound like requirements, and would show up as extra items if headings
// were ignored.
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
  // The categories are told apart by their position alone, so a new order in the template breaks
  // this test even if the job is read correctly.
  const [summary, requirements, tasks] = categories.map(({ prompt }) => plainText(prompt ?? ''));
  // Takes the rest of each line behind a bullet. "• You draw shoes" and "• Draw shoes" both become
  // "Draw shoes", so layouts may differ in how they address the reader.
  const itemsOf = (prompt = '') =>
    [...prompt.matchAll(/• (?:You )?(.+)/g)].map(([, item = '']) => capitalizeFirstLetter(item));
  // The title is checked only here, in its curly quotes.
  expect(summary).toContain(`“${SHOES.title}”`);
  // `SHOES` is spread to fill in the title, so this compares just the two lists, including their
  // order. A missing category gives an empty list and fails.
  expect({ ...SHOES, tasks: itemsOf(tasks), requirements: itemsOf(requirements) }).toEqual(SHOES);
});

// Nothing is evened out here, so "You cook lunch" keeps its "You". Numbers of a list must go while
// those of the content stay: "2. 5 years of experience" is expected as "5 years of experience".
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
  // A document that can't be read gives `false`, which equals no job and fails.
  expect('lines' in found && (await readJob(found.lines))).toEqual(job);
});

// These share words with job descriptions without being any: a CV names a job and experience, a
// letter speaks of experience and knowledge, and an invoice mentions a placement.
test.each([
  'Ada Byron\nProgrammer\n\nExperience\nProgrammer, Analytical Engines, 2015 - today\n- Managed a team\n\nSkills\nPython',
  'Dear Ada,\n\nwe were impressed by your experience. Unfortunately, the team needs more knowledge of looms.\n\nBest,\nLiv',
  'Invoice 2231\nPlacement fee: £11,440\nPlease pay within 14 days.',
])('document %# is no job description', async (text) => {
  const found = await readDocument(new TextEncoder().encode(text));
  // `undefined` must come from `typeFromJob` itself. An unread document gives `false` and doesn't
  // pass as one that was turned down.
  expect('lines' in found && (await typeFromJob(RULES, found.lines))).toBeUndefined();
});
