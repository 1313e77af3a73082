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
    .filter((text, index, all) => text.length <= LONGEST_LINE && all.indexOf(text) === index);

/** Words before what somebody will do: "Reporting to the owner, you will". */
const WILL = /^(?:[^.;]{0,100}, )?(?:[^\s,]+ ){0,3}?\S+(?:['’]ll| will) (?:also )?(?!be )/i;
/** Words before what somebody must have. */
const MUST_HAVE = /^(?:applicants|candidates|you) (?:must have|need) (?!to )/i;

/** Tasks of a sentence: "You'll order the fish, run the pass and train two chefs" names three. */
function tasksIn(sentence: string, isTask: (text: string) => boolean): string[] {
  const words = sentence.replace(WILL, '');
  if (words === sentence) return [sentence];
  const tasks: string[] = [];
  for (const part of words.split(/(?=, )|(?<!,)(?= and )/)) {
    const [last = '', own] = [tasks.pop(), part.replace(/^,? (?:and )?/, '')];
    // "Cut, colour and style hair" is one task, and so is "order linen and stock".
    const areTwo = [own, last].every((one) => wordsIn(one) > 1 && isTask(one));
    tasks.push(...(areTwo ? [last, own] : [last + part]));
  }
  return tasks;
}

/** Reads a job description, whoever wrote it and wherever its tasks stand. What isn't clear is left out. */
export async function readJob(lines: Line[]): Promise<Job> {
  const weights = readJobWeights();
  const [, pieces, , titles] = weights;
  const sorted = lines.length > MOST_LINES ? undefined : await sortJob(lines, weights);
  if (!sorted) return { title: '', tasks: [], requirements: [] };
  const title = chooseTitle(lines, titles);
  const tracesOf = await makeTracer();
  const isTask = (text: string) =>
    weigh(pieces, tracesOf({ text, kind: 'item', heading: '', label: '', group: '' }))[0]! > 0.5;
  const told = sorted.filter(({ text }) => cleanTitle(text) !== title);
  return {
    title,
    tasks: tidy(told.filter(({ tells }) => tells === 'task').flatMap(({ text }) => tasksIn(text, isTask))),
    requirements: tidy(
      told.filter(({ tells }) => tells === 'requirement').map(({ text }) => text.replace(MUST_HAVE, '')),
    ),
  };
}
