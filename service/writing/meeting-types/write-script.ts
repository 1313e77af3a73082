import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asksForAny, type LeftOut, readLeftOut } from '../reading/leave-out.ts';
import { readRequest } from '../reading/read-request.ts';
import { namedTopics } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import {
  ANY_SKILLS,
  CONVERSATIONS,
  INTERVIEW,
  LEADERSHIP,
  type Section,
  SKILLS,
  toScript,
} from './conversations.ts';
import { namedJob } from './named-job.ts';

const thread = besideTalk<typeof import('./write-script.ts')>(new URL(import.meta.url));

/** Whom a talk is with, or for what, which is no topic of its own. */
const NO_TOPIC =
  /\b(?:candidates?|clients?|compan(?:y|ies)|customers?|looking for|jobs?|managers?|needs?|positions?|roles?|search|vacanc(?:y|ies))\b/i;

/** Keeps the given number of questions, from every section as long as there are enough. */
function limit(sections: Section[], count: number): Section[] {
  const kept = sections.map(() => 0);
  let left = count;
  for (let round = 0; left > 0 && sections.some(({ lines }) => lines.length > round); round++) {
    for (const [index, { lines }] of sections.entries()) {
      if (left === 0 || lines.length <= round) continue;
      kept[index]!++;
      left--;
    }
  }
  return sections.map(({ heading, lines }, index) => ({ heading, lines: lines.slice(0, kept[index]) }));
}

/** Questions on a line of work, which the last words of a job's name tell: a mobile crane operator writes no software. */
function skillsFor(job: string): string[] {
  const line = job.split(' ').slice(-2).join(' ');
  const lines = SKILLS.find(({ words }) => words.test(line))?.lines ?? ANY_SKILLS;
  return LEADERSHIP.words.test(job) ? [...lines, ...LEADERSHIP.lines] : lines;
}

const topicSection = (topic: string, isInterview: boolean): Section => ({
  heading: capitalizeFirstLetter(topic),
  lines: isInterview
    ? [
        `What is your experience with ${topic}? Ask for an example.`,
        `What would you do differently about ${topic} today?`,
      ]
    : [`What can you tell me about ${topic}? Ask for an example.`],
});

/** Sections without what is to be left out, which is taken out of their headings, too. */
const leaveOutOf = (sections: Section[], left: LeftOut): Section[] =>
  sections.flatMap(({ heading, lines }) => {
    const parts = heading.split(' and ').filter((part) => !asksForAny(left, part));
    const rest = lines.filter((line) => !asksForAny(left, line));
    return parts.length > 0 ? [{ heading: parts.join(' and '), lines: rest }] : [];
  });

/** Puts a script together from what recruiters talk about; undefined when the prompt names no conversation. */
export function composeScript(prompt: string): string | undefined {
  const { wanted, excluded, most, isBeyondRules, language } = readRequest(prompt);
  const named = namedJob(wanted);
  const conversation =
    CONVERSATIONS.find(({ words }) => words.test(wanted)) ??
    (named && /^\W*\S+(?: \S+){0,3}\W*$/.test(wanted) ? CONVERSATIONS.at(-1) : undefined);
  const left = readLeftOut(excluded);
  if (!conversation || isBeyondRules || language || left.unknown.length > 0) return undefined;

  const isInterview = conversation.sections === INTERVIEW;
  const besideJob = named ? `${wanted.slice(0, named.start)}.${wanted.slice(named.end)}` : wanted;
  const topics = namedTopics(besideJob).filter(
    (topic) => !NO_TOPIC.test(topic) && !conversation.words.test(topic),
  );
  const sections = conversation.sections.map(({ heading, lines }) => ({
    heading,
    lines: heading === 'Skills' ? skillsFor(named?.job ?? '') : lines,
  }));
  // Topics that the prompt names come before the talk about money and next steps.
  sections.splice(-2, 0, ...topics.map((topic) => topicSection(topic, isInterview)));
  const allowed = excluded.length > 0 ? leaveOutOf(sections, left) : sections;

  const count = most.questions ?? most.lines;
  const questions = allowed.map(({ heading, lines }) => ({
    heading,
    lines: lines.filter((line) => count === undefined || line.includes('?')),
  }));
  const hasHeadings = !/\b(?:without|no) (?:headings|sections|titles)\b/i.test(prompt);
  return toScript(count === undefined ? allowed : limit(questions, count), named?.job, hasHeadings);
}

const TASK = `You write the script from which a recruiter holds a conversation: short headings, and under each a list of
what to ask or say, in its order. It fits on one page. The recruiter tells you which conversation it is.`;

/** Writes a page of a script (HTML). Undefined when the prompt names no conversation. */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  return models.settings.languageModel
    ? await askForHtml(models, TASK, prompt)
    : thread.composeScript(prompt);
}
