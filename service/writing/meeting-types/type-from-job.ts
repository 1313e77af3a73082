import { type Element, isTag } from 'domhandler';
import {
  LONGEST_CATEGORY_NAME,
  LONGEST_NOTE_PROMPT,
  PARAGRAPH,
} from '../../../src/meeting-types/note-category.ts';
import { LONGEST_PAGE } from '../../../src/meeting-types/type-rules.ts';
import { askForHtmlIfAny } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { asList, blocksOf, escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { type Line, textOf } from '../../texts/read-document.ts';
import { writeTemplate } from '../documents/write-template.ts';
import type { Section } from '../ready-texts.ts';
import { readJob } from './read-job.ts';
import { INTERVIEW, toScript } from './ready-scripts.ts';
import { noteCategory, type TypeContents } from './type-contents.ts';

/** Fewest tasks and requirements by which a job is known, and most of either that an interview can ask about. */
const [LEAST_LINES, MOST_LINES] = [2, 8];

/** Questions about a requirement, by its subject. */
const QUESTIONS: [RegExp, string][] = [
  [/\byears?\b/i, 'Where have you done this, and for how long?'],
  [
    /\b(?:fluent|english|german|french|spanish|dutch|italian|languages?)\b/i,
    'How well do you speak it, and when did you last work in it?',
  ],
  [/\b(?:degree|diploma|certificat\w+|licen[cs]e\w*)\b/i, 'Which one do you hold, and since when?'],
  [/(?:)/, 'Tell me about a time when you needed this.'],
];

/** Questions about a task. They take turns, so that nobody asks the same five times in a row. */
const TASK_QUESTIONS = [
  'When did you last do something like this, and how did it go?',
  'How would you begin with this?',
  'What could go wrong here, and what would you do about it?',
];

const askAbout = (requirement: string) =>
  `${requirement}: ${QUESTIONS.find(([words]) => words.test(requirement))![1]}`;

const submittal = async () => {
  const value = (await writeTemplate({ settings: {} }, 'Candidate submittal'))!;
  return [{ name: 'Candidate Submittal', value, upload: false, email: false }];
};

/** Type that asks about the tasks and requirements one by one. */
async function byRules(lines: Line[]): Promise<TypeContents | undefined> {
  const { title, ...job } = await readJob(lines);
  const tasks = job.tasks.slice(0, MOST_LINES);
  const requirements = job.requirements.slice(0, MOST_LINES);
  if (tasks.length + requirements.length < LEAST_LINES) return undefined;

  const [welcome, background, , motivation, salary, nextSteps] = INTERVIEW;
  const pages: Section[][] = [
    [welcome!, background!],
    [{ heading: 'Requirements', lines: requirements.map(askAbout) }],
    [
      {
        heading: 'Tasks',
        lines: tasks.map((task, index) => `${task}: ${TASK_QUESTIONS[index % TASK_QUESTIONS.length]}`),
      },
    ],
    [motivation!, salary!, nextSteps!],
  ];
  const list = (texts: string[]) => asList(texts.map(escapeHtml));
  const categories = [
    noteCategory(
      'Summary',
      `<p>Summarize who the candidate is and whether they fit the position${title && ` “${escapeHtml(title)}”`}.</p>`,
      PARAGRAPH,
    ),
    requirements.length > 0 &&
      noteCategory(
        'Requirements',
        `<p>Which of these requirements does the candidate meet, and what was said about them?</p>${list(requirements)}`,
      ),
    tasks.length > 0 &&
      noteCategory(
        'Experience with the Tasks',
        `<p>What has the candidate done that is like these tasks?</p>${list(tasks)}`,
      ),
    noteCategory('Motivation', '<p>Why is the candidate looking, and what must the next position have?</p>'),
    noteCategory(
      'Salary and Notice',
      '<p>What does the candidate earn and expect, and when could they start?</p>',
    ),
  ];
  return {
    script: { pages: pages.map((sections) => toScript(sections, title)).filter(Boolean) },
    noteTemplate: { categories: categories.filter((category) => category !== false), email: false },
    documentTemplates: await submittal(),
  };
}

const SCRIPT = `Write the script from which a recruiter interviews candidates for the job in <job>, in four to six parts: about the
background, the tasks and requirements of this job, the motivation, salary and notice, and the next steps. Begin each part with
its heading, such as “## Salary and notice”, and list under it what to ask.`;
const NOTES = `After an interview for the job in <job>, notes are written under three to six titles. Write each title as a heading,
such as “## Experience”, and under it one or two sentences that say what the note is to tell about the candidate, with what this
job asks for.`;
const NO_JOB = 'When <job> is no job description, write a single hyphen.';

interface Part {
  heading: string;
  text: string;
}

const [isHeading, isList] = [/^h\d$/, /^[ou]l$/].map(
  (names) => (block?: Element) => block !== undefined && names.test(block.name),
) as [(block?: Element) => boolean, (block?: Element) => boolean];

/** Heading that is none by its element, as many models write them: bold words, or a line above a list. */
function readHeading({ name, children }: Element, next?: Element): { heading: string; rest: string } {
  const [first, ...others] = children;
  const text = plainText(children);
  if (name === 'p' && first && isTag(first) && first.name === 'strong') {
    const rest = toHtml(others).replace(/^(?:<br>|[\s:–-])+/, '');
    return { heading: plainText([first]), rest: rest && `<p>${rest}</p>` };
  }
  return { heading: name === 'p' && isList(next) && !/[.!?]$/.test(text) ? text : '', rest: '' };
}

/** Parts of a text: each heading with the blocks under it. */
function partsOf(html: string): Part[] {
  const all = blocksOf(parseHtml(html));
  const hasHeadings = all.filter(isHeading).length > 1;
  const blocks = all.flatMap((block) => {
    const items = isList(block) ? block.children.filter(isTag).map(({ children }) => blocksOf(children)) : [];
    // Each part may be an entry of one list.
    const areParts =
      items.length > 0 && items.every(([first, next]) => first && readHeading(first, next).heading);
    return areParts && !hasHeadings ? items.flat() : [block];
  });
  const parts: Part[] = [];
  for (const [place, block] of blocks.entries()) {
    const { heading, rest } = isHeading(block)
      ? { heading: plainText([block]), rest: '' }
      : readHeading(block, hasHeadings ? undefined : blocks[place + 1]);
    const isPart = heading && (isHeading(block) || !hasHeadings);
    // "Part 2: Experience" is the second anyway.
    const name = heading.replace(/^(?:(?:note|part|section|title) )?\d+[.:)]? +(?=\p{L})|:$/giu, '');
    if (isPart) parts.push({ heading: name, text: rest });
    else if (parts.length > 0) parts.at(-1)!.text += toHtml(block);
  }
  return parts.filter(({ text }) => text);
}

/** Title that says nothing of its note. */
const NO_TITLE = /^(?:note|part|section|title)? ?\d+$/i;

/** Type that a model writes; the plain rules make what it leaves out. */
async function byModel(
  models: Models,
  lines: Line[],
  plain?: TypeContents,
): Promise<TypeContents | undefined> {
  const ask = async (task: string) =>
    partsOf((await askForHtmlIfAny(models, `${task} ${NO_JOB}`, { job: textOf(lines) })) ?? '');
  const pages = (await ask(SCRIPT))
    .map(({ heading, text }) => `<h3>${escapeHtml(heading)}</h3>${text}`)
    .filter((page) => page.length <= LONGEST_PAGE);
  const categories = (await ask(NOTES))
    .filter(
      ({ heading, text }) =>
        !NO_TITLE.test(heading) &&
        heading.length <= LONGEST_CATEGORY_NAME &&
        text.length <= LONGEST_NOTE_PROMPT,
    )
    .map(({ heading, text }) => noteCategory(heading, text));
  const script = pages.length > 0 ? { pages } : plain?.script;
  const noteTemplate = categories.length > 0 ? { categories, email: false } : plain?.noteTemplate;
  if (!script || !noteTemplate) return undefined;
  return { script, noteTemplate, documentTemplates: await submittal() };
}

/** Type for interviews about a job's tasks and requirements. Undefined for a text that names none. */
export async function typeFromJob(models: Models, lines: Line[]): Promise<TypeContents | undefined> {
  const plain = await byRules(lines);
  if (!models.settings.languageModel) return plain;
  try {
    return await byModel(models, lines, plain);
  } catch (error) {
    if (error instanceof ModelFailure && plain) return plain;
    throw error;
  }
}
