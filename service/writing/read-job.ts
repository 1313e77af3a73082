import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { cleanTitle, findTitle, titleIn } from './find-job-title.ts';
import { splitSentences } from './html.ts';
import { LONGEST_HEADING, type Part, partOf } from './job-headings.ts';
import { BEGINS_WITH_TASK, kindOf, MUST_HAVE, tasksIn, tellsTask, wordsIn } from './job-tasks.ts';
import { readGoodbye, readGreeting } from './letter-frame.ts';
import { type Line, MOST_LINES } from './read-document.ts';

/** What a job description says that an interview can ask about. */
interface Job {
  title: string;
  tasks: string[];
  requirements: string[];
}

/** Longest task or requirement, in characters. */
const LONGEST_LINE = 250;

const tidy = (texts: string[]) =>
  texts
    .map((text) =>
      capitalizeFirstLetter(
        text
          .replace(/^and /i, '')
          .replace(/[.;,]$/, '')
          .trim(),
      ),
    )
    .filter(
      (text, index, all) =>
        /\p{L}{2}/u.test(text) && text.length <= LONGEST_LINE && all.indexOf(text) === index,
    );

/** Text under a heading, in a list or not. */
interface Text {
  text: string;
  isItem: boolean;
}

interface Section {
  heading: string;
  texts: Text[];
  /** Whether it goes on behind a labelled line, and may be over. */
  isRest?: boolean;
}

const LABEL = /^([^:|]{2,60}?)(?::| [–-])\s+(\S.*)$/s;
/** Parts of a text that stands behind a label: sentences, or else what commas part. */
function textsBehind(label: string, words: string): Text[] {
  const sentences = splitSentences(words);
  const isSentence = sentences.length > 1 || tellsTask(words);
  const pieces = isSentence ? sentences : words.split(/, (?:and )?|; /);
  const isList = pieces.length > 2 && pieces.every((piece) => wordsIn(piece) <= LONGEST_HEADING);
  return (isList || partOf(label) === undefined ? pieces : sentences).map((text) => ({
    text,
    isItem: isList,
  }));
}

/** Whether a line without any mark of a heading stands above others like one. */
function isLikeHeading({ text, isItem, isApart }: Line, next: Line | undefined): boolean {
  const couldBe =
    !isItem && /^\p{Lu}/u.test(text) && !/[.,;|]/.test(text) && !LABEL.test(text) && !titleIn(text);
  if (!couldBe || wordsIn(text) > LONGEST_HEADING) return false;
  return partOf(text) !== undefined || (isApart === true && next?.isApart === false && !kindOf(text, true));
}

/** Heads of columns that tell more of the first. */
const HEAD = /^(?:%|assess\w*|description|details?|how|share|time|weight\w*)\b/i;

/** Reads the rows of a table, whose first may name what stands in its columns. */
class Table {
  #columns: (Part | undefined)[] = [];

  /** A new section, or what a row adds to the last one. */
  read(cells: string[]): Section | Text[] {
    const parts = cells.map(partOf);
    const isOnJob = parts[0] === 'tasks' || parts[0] === 'requirements';
    const isHead = isOnJob && cells.every((cell, column) => parts[column] || HEAD.test(cell));
    const known = this.#columns.filter(Boolean).length;
    // The head of the first column may be missing, and a row is shorter where one of its cells had several lines.
    const isWider = known > 1 && cells.length === this.#columns.length + 1;
    const isOdd = !isHead && (isWider || (known > 0 && cells.length < this.#columns.length));
    const isNew = !isOdd && this.#columns.length !== cells.length;
    if (isHead || (isOnJob && isNew)) {
      this.#columns = parts;
      return { heading: cells[0]!, texts: [] };
    }
    if (isNew) {
      const [label = '', ...others] = cells;
      return { heading: label, texts: textsBehind(label, others.join(', ')) };
    }
    const told = cells.filter((cell, column) => cell && (isOdd || known === 1 || this.#columns[column]));
    // Of "Reception | Welcome patients", the second tells the task, and of "Two years in payroll | E", the first.
    const tasks = this.#columns.includes('tasks') ? told.filter((cell) => BEGINS_WITH_TASK.test(cell)) : [];
    const behind = known > 1 ? told.slice(1).filter((cell) => /\p{L}{3}/u.test(cell)) : [];
    const [texts = []] = [tasks, behind, told.slice(0, 1)].filter(({ length }) => length > 0);
    return texts.map((text) => ({ text, isItem: true }));
  }
}

function sectionsOf(lines: Line[]): Section[] {
  const sections: Section[] = [{ heading: '', texts: [] }];
  let table = new Table();
  for (const [index, line] of lines.entries()) {
    const { text, isItem, isHeading } = line;
    const cells = text.split(/\s*\|\s*/).filter((cell, column) => cell || column > 0);
    if (cells.length > 1) {
      const row = table.read(cells);
      if ('heading' in row) sections.push(row);
      else sections.at(-1)!.texts.push(...row);
      continue;
    }
    if (isHeading || isLikeHeading(line, lines[index + 1])) {
      sections.push({ heading: text, texts: [] });
      table = new Table();
      continue;
    }
    const { heading } = sections.at(-1)!;
    // Lines without full stops below a heading are a list, whose bullets got lost.
    const isLine = isItem || (heading !== '' && !/[.!?]$/.test(text));
    for (const sentence of isLine && !LABEL.test(text) ? [text] : splitSentences(text)) {
      const [, label = '', words = ''] = (!isItem && LABEL.exec(sentence)) || [];
      if (label && wordsIn(label) <= LONGEST_HEADING && !titleIn(sentence))
        sections.push({ heading: label, texts: textsBehind(label, words) });
      else sections.at(-1)!.texts.push({ text: sentence, isItem: isLine });
    }
    if (sections.at(-1)!.heading !== heading) sections.push({ heading, texts: [], isRest: true });
  }
  return sections;
}

const count = (kinds: (Part | undefined)[], kind: Part) => kinds.filter((one) => one === kind).length;

/** What people get, where no heading says so. */
const BENEFIT =
  /\b(?:allowance|annual leave|bonus|company car|discounts?|free|gym|health insurance|lunch|paid|parental leave|pension|perks?|remote work|share options|stock options|tickets?|time off|vacation|work from home)\b/i;

/** Headings under which some list tasks, and others what they ask for. */
const MEANS_EITHER = /^(?:about you|education|experience|knowledge|skills|you)\b/i;

/** Sorts the texts of a section: by its heading, or else by what most of them tell, or each by its own words. */
function sortSection({ heading, texts, isRest }: Section): [Text, Part | undefined][] {
  const isKnown = partOf(heading) !== undefined;
  const kinds = texts.map(({ text, isItem }) =>
    !isKnown && isItem && BENEFIT.test(text) ? 'others' : kindOf(text, isItem),
  );
  const [tasks, requirements] = [count(kinds, 'tasks'), count(kinds, 'requirements')];
  const isList = texts.some(({ isItem }) => isItem);
  const known = MEANS_EITHER.test(heading) && tasks > 0 && requirements === 0 ? 'tasks' : partOf(heading);
  const isUnclear = tasks === requirements || count(kinds, 'others') > Math.max(tasks, requirements);
  const most =
    heading && isList && !isUnclear ? (tasks > requirements ? 'tasks' : 'requirements') : undefined;
  return texts.map((text, index) => {
    const kind = kinds[index];
    if (known === 'others' || kind === 'others') return [text, 'others'];
    // "You should be able to improvise" may stand below the tasks.
    return [text, text.isItem ? (known ?? most ?? kind) : (kind ?? (isList || isRest ? undefined : known))];
  });
}

/** Line of a mail's head, with its words. */
const MAIL_HEAD = /^(?:from|sent|to|cc|date|subject|betreff|von|an): (.*)$/i;
const FORWARDED = /^(?:(?:re|fwd?|aw|wg|jd|job (?:description|spec)\w*(?: for)?(?: the)?)\b[:\s–-]*)*/i;

/** Document without the words of whoever has sent it, and the subjects of its mails. */
function withoutMail(lines: Line[]): { lines: Line[]; subjects: string[] } {
  const subjects: string[] = [];
  const kept: Line[] = [];
  let isSigned = false;
  for (const line of lines) {
    const [, words] = MAIL_HEAD.exec(line.text) ?? [];
    if (/^(?:subject|betreff)/i.test(line.text) && words) subjects.push(words.replace(FORWARDED, ''));
    // What follows a signature begins with a heading, a list or a sentence.
    isSigned &&= !line.isHeading && !line.isItem && !/[.!?]$/.test(line.text);
    const isGoodbye = readGoodbye(line.text) !== undefined;
    if (words === undefined && !isSigned && !isGoodbye && !readGreeting(line.text)) kept.push(line);
    isSigned ||= isGoodbye;
  }
  return { lines: kept, subjects };
}

const YEARS = /\b(?:19|20)\d\d ?[–—-] ?(?:(?:19|20)\d\d|current|now|present|today)\b/i;
const OF_CV = /^(?:career|education|employment(?: history)?|(?:professional |work )?experience)$/i;
/** Whether a document tells what somebody has done, and not what is to be done. */
const isAboutSomebody = (lines: Line[]) =>
  lines.some(({ text }) => /^(?:name|notice period|salary expectations?): /i.test(text)) ||
  (lines.some(({ text }) => YEARS.test(text)) && lines.some(({ text }) => OF_CV.test(text)));

/** Reads a job description, whoever wrote it and wherever its tasks stand. What isn't clear is left out. */
export function readJob(document: Line[]): Job {
  if (document.length > MOST_LINES || isAboutSomebody(document))
    return { title: '', tasks: [], requirements: [] };
  const { lines, subjects } = withoutMail(document);
  const title = findTitle(lines, subjects);
  const isTitle = ({ text, isItem }: Line) => !isItem && title !== '' && cleanTitle(text) === title;
  const sorted = sectionsOf(lines.filter((line) => !isTitle(line))).flatMap(sortSection);
  const textsOf = (part: Part) => sorted.filter(([, kind]) => kind === part).map(([text]) => text);
  const tasks = textsOf('tasks').flatMap(({ text, isItem }) => (isItem ? [text] : tasksIn(text)));
  return {
    title,
    // A single word is a small heading that nothing marks.
    tasks: tidy(tasks).filter((text) => wordsIn(text) > 1),
    requirements: tidy(textsOf('requirements').map(({ text }) => text.replace(MUST_HAVE, ''))),
  };
}
