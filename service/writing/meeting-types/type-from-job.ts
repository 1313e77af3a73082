import {
  LONGEST_CATEGORY_NAME,
  LONGEST_NOTE_PROMPT,
  PARAGRAPH,
} from '../../../src/meeting-types/note-category.ts';
import { LONGEST_PAGE } from '../../../src/meeting-types/type-rules.ts';
import { aRecord, aText, listOf } from '../../models/answer-form.ts';
import { askForParts, unlessRefused } from '../../models/ask-model.ts';
import { cleanText } from '../../models/clean-text.ts';
import type { Models } from '../../models/model-server.ts';
import { saysNo, textOf } from '../../models/take-answer.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { type Line, textOf as textOfLines } from '../../texts/read-document.ts';
import { writeTemplate } from '../documents/write-template.ts';
import type { Section } from '../ready-texts.ts';
import { readJob } from './read-job.ts';
import { INTERVIEW, toScript } from './ready-scripts.ts';
import { noteCategory, type TypeParts } from './type-parts.ts';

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

const askHow = (task: string, index: number) => `${task}: ${TASK_QUESTIONS[index % TASK_QUESTIONS.length]}`;
const askAbout = (requirement: string) =>
  `${requirement}: ${QUESTIONS.find(([words]) => words.test(requirement))![1]}`;

const submittal = async () => {
  const value = (await writeTemplate({ settings: {} }, 'Candidate submittal'))!;
  return [{ name: 'Candidate Submittal', value, upload: false, email: false }];
};

/** Type that asks about the tasks and requirements one by one. */
async function byRules(lines: Line[]): Promise<TypeParts | undefined> {
  const { title, ...job } = await readJob(lines);
  const tasks = job.tasks.slice(0, MOST_LINES);
  const requirements = job.requirements.slice(0, MOST_LINES);
  if (tasks.length + requirements.length < LEAST_LINES) return undefined;

  const [welcome, background, , motivation, salary, nextSteps] = INTERVIEW;
  const pages: Section[][] = [
    [welcome!, background!],
    [{ heading: 'Requirements', lines: requirements.map(askAbout) }],
    [{ heading: 'Tasks', lines: tasks.map(askHow) }],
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

const TASK = `After reading the job description in <job>, prepare the recruiter for interviews with candidates for that job: with a script
in four to six parts, about the background, the tasks and requirements of this job, the motivation, salary and notice, and the next
steps; and with three to six notes, under which is written down afterwards what matters for this job.`;

const FORM = {
  is_job_description: { type: 'boolean' as const, description: 'whether <job> is one' },
  script: listOf(aRecord({ heading: aText(), questions: listOf(aText()) })),
  notes: listOf(aRecord({ title: aText(), what_to_tell_about_the_candidate: aText() })),
};

/** Records in a list that a model wrote, with the texts under these names. */
const recordsIn = (list: unknown, ...names: string[]): string[][] =>
  [list].flat().flatMap((one) => {
    const texts = names.map((name) => textOf(Object(one)[name]) ?? '');
    return texts.every(Boolean) ? [texts] : [];
  });

/** Type that a model writes; the plain rules make what it leaves out. */
async function byModel(models: Models, lines: Line[], plain?: TypeParts): Promise<TypeParts | undefined> {
  const written = await askForParts(models, TASK, { job: textOfLines(lines) }, FORM);
  if (saysNo(written.is_job_description)) return undefined;
  const pages = recordsIn(written.script, 'heading', 'questions')
    .map(([heading = '', questions = '']) => `<h3>${escapeHtml(heading)}</h3>${cleanText(questions)}`)
    .filter((page) => page.length <= LONGEST_PAGE);
  const categories = recordsIn(written.notes, 'title', 'what_to_tell_about_the_candidate')
    .map(([title = '', prompt = '']) => noteCategory(title, cleanText(prompt)))
    .filter(
      ({ name, prompt }) => name.length <= LONGEST_CATEGORY_NAME && prompt.length <= LONGEST_NOTE_PROMPT,
    );
  const script = pages.length > 0 ? { pages } : plain?.script;
  const noteTemplate = categories.length > 0 ? { categories, email: false } : plain?.noteTemplate;
  if (!script || !noteTemplate) return undefined;
  return { script, noteTemplate, documentTemplates: await submittal() };
}

/**
 * Type for interviews about a job's tasks and requirements. Undefined for a text that names none. Where a model can't write it,
 * plain rules do; one that is away is told, since whoever waits can try again.
 */
export async function typeFromJob(models: Models, lines: Line[]): Promise<TypeParts | undefined> {
  const plain = await byRules(lines);
  if (!models.settings.languageModel) return plain;
  return unlessRefused(byModel(models, lines, plain), () => plain);
}
