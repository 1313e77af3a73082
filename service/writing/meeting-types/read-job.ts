import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { type Line, MOST_LINES } from '../../texts/read-document.ts';
import { weigh } from '../learning/weights.ts';
import { makeTracer, wordsIn } from './job-pieces.ts';
import { chooseTitle, cleanTitle } from './job-title.ts';
import { readJobWeights, sortJob } from './sort-job.ts';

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
    .map((text) => capitalizeFirstLetter(text.replace(/^and |[.;,]$/gi, '').trim()))
    .filter(
      (text, index, all) =>
        /\p{L}{2}/u.test(text) && text.length <= LONGEST_LINE && all.indexOf(text) === index,
    );

/** Words before what somebody will do: "Reporting to the owner, you will". */
const WILL =
  /^(?:[^.;]{0,100}, )?(?:[^\s.,;]+ ){0,6}?[^\s.,;]+(?:['’]ll| will)(?: also| mainly)? (?!(?:be|get|have|join|need)\b)/i;
/** Words before what somebody must have. */
const MUST_HAVE =
  /^(?:you|applicants|candidates|the \w+ (?:applicant|candidate|person))(?: (?:must|should|will))?(?: also)? (?:have|need) (?!(?:been|done|led|run|\w+ed)\b)/i;

/** Tasks of a sentence: "You'll order the fish, run the pass and train two chefs" names three. */
function tasksIn(sentence: string, isTask: (text: string) => boolean): string[] {
  const words = sentence.replace(WILL, '');
  if (words === sentence) return [sentence];
  const tasks: string[] = [];
  for (const part of words.split(/(, (?:and )?| and )/)) {
    const [sign, last] = [tasks.at(-1) ?? '', tasks.at(-2)];
    tasks.push(part);
    // "Cut, colour and style hair" is one task, and so is "order linen and stock".
    if (last === undefined || tasks.length % 2 === 0) continue;
    if (wordsIn(part) < 2 || wordsIn(last) < 2 || !isTask(part) || !isTask(last))
      tasks.splice(-3, 3, last + sign + part);
  }
  return tasks.filter((_, index) => index % 2 === 0);
}

/** Reads a job description, whoever wrote it and wherever its tasks stand. What isn't clear is left out. */
export async function readJob(lines: Line[]): Promise<Job> {
  const weights = readJobWeights();
  const sorted = lines.length > MOST_LINES ? undefined : await sortJob(lines, weights);
  if (!sorted) return { title: '', tasks: [], requirements: [] };
  const title = chooseTitle(lines, weights.titles);
  const tracesOf = await makeTracer();
  const isTask = (text: string) =>
    weigh(weights.pieces, tracesOf({ text, kind: 'item', heading: '', label: '', group: '' }))[0]! > 0.5;
  const told = sorted.filter(({ text }) => cleanTitle(text) !== title);
  return {
    title,
    tasks: tidy(
      told
        .filter(({ tells }) => tells === 'task')
        .flatMap(({ text, kind }) => (kind === 'sentence' ? tasksIn(text, isTask) : [text])),
    ),
    requirements: tidy(
      told.filter(({ tells }) => tells === 'requirement').map(({ text }) => text.replace(MUST_HAVE, '')),
    ),
  };
}
