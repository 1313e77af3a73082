/*
 * Makes the contents of a meeting type, which are a script, note categories and a document
 * template, from the lines of a job description. With a language model, the parts of its answers
 * become pages and categories. Without one, lines are sorted under their headings into tasks and
 * requirements, and each of these gets a question in a script built around the sections of
 * `INTERVIEW`. Neither way stands in for the other: a model that fails makes the whole call fail,
 * and a text without usable parts gives undefined.
 */
import {
  LONGEST_CATEGORY_NAME,
  LONGEST_NOTE_PROMPT,
  PARAGRAPH,
} from '../../src/meeting-types/note-category.ts';
import { LONGEST_PAGE } from '../../src/meeting-types/type-rules.ts';
import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askForHtmlIfAny } from './ask-model.ts';
import { INTERVIEW, type Section, toScript } from './conversations.ts';
import { asList, blocksOf, escapeHtml, parseHtml, plainText, splitSentences, toHtml } from './html.ts';
import { JOB_TITLE } from './job-titles.ts';
import type { Models } from './model-server.ts';
import { type Line, textOf } from './read-document.ts';
import { noteCategory, type TypeContents } from './type-contents.ts';
import { writeTemplate } from './write-template.ts';

/**
 * Limits for the rules: eight tasks and eight requirements, each read from a line of up to 250
 * characters.
 */
const [MOST_LINES, LONGEST_LINE] = [8, 250];

/** What a part of a job description tells, by its heading. The first that fits counts. */
const PARTS: [part: 'tasks' | 'requirements' | 'others', heading: RegExp][] = [
  [
    'tasks',
    /^(?:\S+ ){0,3}(?:accountabilities|duties|responsibilities|tasks)\b|^(?:about )?(?:the|this|your) (?:job|mission|position|role|work)$|^(?:job|position|role) (?:description|overview|purpose|summary)$|^purpose of|day.to.day|^a day\b|^what you(?:['’]ll| will)?(?: be)? do|^(?:in this (?:position|role),? )?you(?:['’]ll| will)(?: be)?\b(?! get\b)|^how you/i,
  ],
  [
    'requirements',
    /^(?:\S+ ){0,3}(?:attributes|competenc(?:ies|y)|criteria|must.haves?|qualifications?|requirements?|person spec\w*)\b|^(?:core|essential|key|required|soft|technical|your) skills|^skills\b|^(?:desirable|desired|essentials?|(?:good|nice) to have|preferred|required)\b|^we(?:['’]re| are) looking for (?:people|somebody|someone)\b|^what (?:we['’]re looking for|we are looking for|we (?:ask|expect|look for|need|want)|you(?:['’]ll| will| should)? (?:bring|have|know|need))|^who (?:we['’]re|we are) looking for|^who you are|^(?:about )?you$|^you(?: are| bring| have| need| should|['’]re)\b|^your (?:background|experience|profile|strengths)|^(?:our|the) ideal|^(?:candidate )?profile$|^(?:education|experience|knowledge)(?:,| and| &|$)/i,
  ],
  [
    'others',
    /^(?:\S+ ){0,2}(?:benefits|compensation|offer|package|perks|remuneration|salary)\b|^(?:about|apply|application|conditions|contact|equal|how to|interested|life at|location|next steps|our|we(?!(?: are|['’]re) hiring)|what happens|what['’]s in it|what you(?:['’]ll| will)? get|who we are|why|working (?:at|for|hours))\b/i,
  ],
];
/** Most words of a heading that isn't marked as one. */
const LONGEST_HEADING = 8;
/**
 * Longer lines are taken for sentences, as many patterns look only at the first words. The order
 * of `PARTS` decides between two that fit: "About the role" is found under tasks, though "about"
 * also begins a heading of the others, which "About us" reaches.
 */
const partOf = (heading: string) =>
  heading.split(' ').length > LONGEST_HEADING
    ? undefined
    : PARTS.find(([, words]) => words.test(heading))?.[0];

/** Words by which a line without a heading is known as a requirement. */
const REQUIRED =
  /\b(?:experience|knowledge|degree|fluent|familiar|certificat\w+|licen[cs]e|ability to|years|you (?:must|need|should))\b/i;

/** What stands before a job's title. */
const TITLE_LABEL = /^(?:job title|position|role|title|vacancy|job description)\s*[:–-]\s*/i;
/**
 * The front is greedy, so the last of these words within reach counts, and articles behind it go
 * too. This pattern is used with `test` on one line after another, so it must stay without the `g`
 * flag, which would carry a position over to the next line.
 */
const TITLE_LEAD =
  /^.{0,60}\b(?:hiring|join (?:our team|us)|looking for|seeking|wanted)\b(?: (?:a|an|as|for|our|the|your next)\b)*(?:\s*[:–-])?\s*/i;
/** Words around a title in a sentence, as in "We're looking for a friendly Dental Nurse to join our practice". */
const AROUND_TITLE = /^(?:\p{Ll}[\p{L}-]*,? )+(?=\p{Lu})| (?:(?:at|for|in) our|to|who)\b.*$/gu;
/** Signs of other lines: addresses, facts with their names, sentences, and several facts in a row. */
const NO_TITLE = /@|https?:|^[^:]{1,30}:|[.?,;]$|[·|•]|^(?:about|for|job description|our|vacancy|we)\b/i;
/** Genders and working hours behind a title. */
const TITLE_ENDS = /\s*\((?:(?:[dfhmwx]|all genders)(?:[/|, ]+[dfhmwx])*|[\d –-]+%)\)/gi;
/**
 * In characters, and in lines from the top of the document.
 */
const [LONGEST_TITLE, MOST_LINES_BEFORE_TITLE] = [80, 8];

/**
 * What the rules read from a description. The title is an empty string when no line could be one,
 * and either list can be empty.
 */
interface Job {
  title: string;
  tasks: string[];
  requirements: string[];
}

/** Title of a job: the line that says so, or else the first with the most signs of one. */
function findTitle(lines: Line[]): string {
  const found = lines.slice(0, MOST_LINES_BEFORE_TITLE).flatMap(({ text, isHeading, isItem }) => {
    // Labels and endings go before the checks below, since `NO_TITLE` turns away short words with
    // a colon: "Position: Dental Nurse (m/f/d)" is judged as "Dental Nurse".
    const words = text.replace(TITLE_LABEL, '').replace(TITLE_LEAD, '').replace(TITLE_ENDS, '');
    const inSentence = TITLE_LEAD.test(text) ? words.replace(AROUND_TITLE, '') : words;
    // The narrower cut counts only while a known job title is still in it; otherwise it may have
    // cut the title itself.
    const title = (JOB_TITLE.test(inSentence) ? inSentence : words).replace(/!$/, '').trim();
    const couldBe = /^\p{Lu}/u.test(title) && title.length > 2 && title.length <= LONGEST_TITLE;
    // `partOf` turns away headings such as "Requirements", which look like titles in all other
    // ways.
    if (!couldBe || isItem || NO_TITLE.test(title) || partOf(title)) return [];
    // A line without any sign stays in the running, and wins when nothing better is found.
    const signs = [isHeading, TITLE_LEAD.test(text), JOB_TITLE.test(title)].filter(Boolean).length;
    return [{ title, signs: TITLE_LABEL.test(text) ? Number.POSITIVE_INFINITY : signs }];
  });
  // Equal counts are compared first because two labelled lines would give Infinity minus Infinity,
  // which is NaN. The sort is stable, so the earlier of two equals wins.
  return (
    found.sort((one, other) => (one.signs === other.signs ? 0 : other.signs - one.signs))[0]?.title ?? ''
  );
}

/** Lines under their headings, also where these are only known by their words, or stand in the same line. */
function findParts(lines: Line[]): { heading: string; texts: string[] }[] {
  // Takes the lines before the first heading, and makes sure that `parts.at(-1)` exists from the
  // start.
  const parts = [{ heading: '', texts: [] as string[] }];
  for (const { text, isHeading, isItem } of lines) {
    // A label needs words behind its colon. "Requirements: Good English." opens a part with its
    // text at once, while a bare "Requirements:" is left to the next check, which takes it as a
    // heading.
    const [, label = '', words = ''] = (!isItem && /^([^:]{3,60}):\s+(.+)$/s.exec(text)) || [];
    if (partOf(label)) parts.push({ heading: label, texts: splitSentences(words) });
    else if (isHeading || (!isItem && !/[.,;]$/.test(text) && partOf(text)))
      parts.push({ heading: text, texts: [] });
    else if (isItem) parts.at(-1)!.texts.push(text);
    // Facts such as "Reports to: the CEO" are no tasks.
    else if (!label || partOf(parts.at(-1)!.heading) !== 'tasks')
      parts.at(-1)!.texts.push(...splitSentences(text));
  }
  // Parts without texts stay, because `readJob` carries the meaning of their headings on to the
  // smaller headings below.
  return parts;
}

/**
 * Sorts the texts by their headings, then falls back on weaker signs where tasks, or both lists,
 * stay empty.
 */
function readJob(lines: Line[]): Job {
  const found = { tasks: [], requirements: [], others: [], unnamed: [] } as Record<string, string[]>;
  let part: ReturnType<typeof partOf>;
  for (const { heading, texts } of findParts(lines)) {
    // Smaller headings, such as "Terminal", part the tasks or the requirements.
    part = partOf(heading) ?? part;
    // Until a known heading comes, texts under an unknown one are kept as unnamed, for the
    // fallback below. Those without a heading go to the others, which are not read again.
    found[part ?? (heading ? 'unnamed' : 'others')]!.push(...texts);
  }
  let { tasks = [], requirements = [], unnamed = [] } = found;
  // Requirements were found but no tasks, so short lines under unknown headings, ahead of the
  // first known one, pass for tasks. A full stop marks them as prose.
  if (tasks.length === 0 && requirements.length > 0)
    tasks = unnamed.filter((text) => !text.endsWith('.') && !TITLE_LEAD.test(text));
  // No heading helped at all, so every sentence of the document is tried by its words.
  if (tasks.length + requirements.length === 0)
    requirements = lines.flatMap(({ text }) => splitSentences(text)).filter((text) => REQUIRED.test(text));
  // Lines that are too long are dropped, not cut. The last full stop goes because a colon and a
  // question may follow.
  const tidy = (texts: string[]) =>
    texts
      .filter((text) => text.length <= LONGEST_LINE)
      .map((text) => capitalizeFirstLetter(text.replace(/\.$/, '')));
  return {
    title: findTitle(lines),
    // A single word is a small heading that nothing marks.
    tasks: tidy(tasks).filter((text) => text.includes(' ')),
    requirements: tidy(requirements),
  };
}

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

/**
 * The last pattern matches any text, so `find` has a result as long as that entry stays, and it
 * must stay last. "Three years of fluent German" is asked about the years, which come first.
 */
const askAbout = (requirement: string) =>
  `${requirement}: ${QUESTIONS.find(([words]) => words.test(requirement))![1]}`;

/**
 * Both ways of making a type store their template under this name, with upload and email off.
 */
const asSubmittal = (value: string) => ({ name: 'Candidate Submittal', value, upload: false, email: false });

/** Type that asks about the tasks and requirements one by one. */
async function byRules(lines: Line[]): Promise<TypeContents | undefined> {
  const { title, ...job } = readJob(lines);
  const tasks = job.tasks.slice(0, MOST_LINES);
  const requirements = job.requirements.slice(0, MOST_LINES);
  // Motivation and salary alone would fit any job, so there is no type without a task or a
  // requirement.
  if (tasks.length + requirements.length === 0) return undefined;

  // Sections are picked by position, so a new order in `INTERVIEW` changes this script. The third
  // is skipped, and the pages on requirements and tasks stand in its place.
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
  // Lines are plain text and the prompts are HTML, so signs such as an ampersand must be escaped
  // first.
  const list = (texts: string[]) => asList(texts.map(escapeHtml));
  // An empty list leaves `false` in its place, which is filtered out below. An empty title adds
  // nothing to the summary's sentence, whereas undefined would be printed as a word.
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
  // Empty settings keep the template free of a language model too. Pages for which `toScript`
  // gives an empty string are left out.
  return {
    script: { pages: pages.map((sections) => toScript(sections, title)).filter(Boolean) },
    noteTemplate: { categories: categories.filter((category) => category !== false), email: false },
    documentTemplates: [asSubmittal((await writeTemplate({ settings: {} }, 'Candidate submittal'))!)],
  };
}

/**
 * The answer is split at its headings by `partsOf`, so the request for headings must stay.
 */
const SCRIPT = `You write the script from which a recruiter interviews candidates for the job in <job>. Write four to six parts,
each with a heading and, as a list, the questions to ask: about the background, the tasks and requirements of this job,
the motivation, salary and notice, and the next steps.`;
/**
 * Each heading becomes the name of a note category, and the sentences under it become its prompt.
 */
const NOTES = `After an interview for the job in <job>, notes are written under three to six titles. Write each title as a heading,
and under it one or two sentences that say what the note is to tell about the candidate, with what this job asks for.`;
/**
 * A hyphen has no heading, so it yields no parts, and `byModel` ends with undefined.
 */
const NO_JOB = 'When <job> is no job description, answer with a single hyphen.';

/**
 * The heading is plain text, which must be escaped before it goes back into HTML; the text is HTML
 * already.
 */
interface Part {
  heading: string;
  text: string;
}

/** Parts of a text: each heading with the blocks under it. */
function partsOf(html: string): Part[] {
  // Blocks ahead of the first heading are dropped, such as a sentence with which a model opens its
  // answer.
  const parts: Part[] = [];
  for (const block of blocksOf(parseHtml(html))) {
    if (/^h\d$/.test(block.name)) parts.push({ heading: plainText([block]), text: '' });
    else if (parts.length > 0) parts.at(-1)!.text += toHtml(block);
  }
  // A heading directly followed by another has no text and goes, as a title above the whole script
  // would.
  return parts.filter(({ heading, text }) => heading && text);
}

async function byModel(models: Models, lines: Line[]): Promise<TypeContents | undefined> {
  const ask = async (task: string) =>
    partsOf((await askForHtmlIfAny(models, `${task} ${NO_JOB}`, { job: textOf(lines) })) ?? '');
  // All three are asked at once to save time, so a template is requested even for a text that
  // turns out to be no job. One failure rejects them all.
  const [script, notes, template] = await Promise.all([
    ask(SCRIPT),
    ask(NOTES),
    writeTemplate(models, 'A candidate submittal for the client'),
  ]);
  // The limit counts the tags and the escaped heading as well. A page beyond it is left out whole,
  // since cutting could split a tag.
  const pages = script
    .map(({ heading, text }) => `<h3>${escapeHtml(heading)}</h3>${text}`)
    .filter((page) => page.length <= LONGEST_PAGE);
  const categories = notes
    .filter(
      ({ heading, text }) => heading.length <= LONGEST_CATEGORY_NAME && text.length <= LONGEST_NOTE_PROMPT,
    )
    .map(({ heading, text }) => noteCategory(heading, text));
  // A type needs all three, so one that lacks pages, categories or a template is given up rather
  // than returned in part.
  if (pages.length === 0 || categories.length === 0 || !template) return undefined;
  return {
    script: { pages },
    noteTemplate: { categories, email: false },
    documentTemplates: [asSubmittal(template)],
  };
}

/** Type for interviews about a job's tasks and requirements. Undefined for a text that names none. */
export const typeFromJob = (models: Models, lines: Line[]): Promise<TypeContents | undefined> =>
  models.settings.languageModel ? byModel(models, lines) : byRules(lines);
