import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import type { Topic } from '../reading/topics.ts';
import { OPENING, type Section } from './conversations.ts';
import { asks, sectionOn } from './script-topics.ts';
import { skillsFor } from './skills.ts';

/** How a script is to be put together. */
interface Plan {
  sections: Section[];
  topics: Topic[];
  /** Whether it has nothing but its topics. */
  isOnlyTopics: boolean;
  isInterview: boolean;
  /** Whether it is there to ask somebody, and not to agree on something. */
  isAsked: boolean;
  /** Whether a line is to be left out. */
  isLeft: (line: string) => boolean;
  isSectionLeft: (heading: string) => boolean;
  length: { minutes?: number; most: number };
  job?: string;
  /** What the conversation is for, in the words of its prompt. */
  deed?: string;
}

export const countQuestions = (sections: Section[]): number =>
  sections.flatMap(({ lines }) => lines.filter(asks)).length;

/** Section that a prompt asks for, or one that the conversation usually has. */
type Placed = Section & { isAsked?: boolean };

/** Takes the last question of the longest section away, until there are no more than some. What is asked for goes last. */
function limit(sections: Placed[], most: number): Section[] {
  const left = sections.map((section) => ({ ...section, lines: [...section.lines] }));
  for (let count = countQuestions(left); count > most; count--) {
    const usual = left.filter((section) => !section.isAsked && countQuestions([section]) > 0);
    const [longest] = (usual.length > 0 ? usual : left).toSorted(
      (one, other) => countQuestions([other]) - countQuestions([one]),
    );
    longest!.lines.splice(longest!.lines.findLastIndex(asks), 1);
  }
  return left;
}

/** Usual sections, with the questions on a job, and what the conversation is for. */
function usualOf({ sections, job = '', deed, length: { minutes } }: Plan): Section[] {
  const opening = minutes
    ? OPENING.replace('how long the call takes', `that the call takes ${minutes} minutes`)
    : OPENING;
  return sections.map(({ heading, lines }, place) => {
    if (heading === 'Skills') return { heading, lines: skillsFor(job) };
    if (deed && place === 0) return { heading, lines: [opening, `${capitalizeFirstLetter(deed)}.`] };
    return { heading, lines: lines.map((line) => (line === OPENING ? opening : line)) };
  });
}

/** Puts a script together: after its opening it has what its prompt names, and then what such conversations usually have. */
export function arrange(plan: Plan): Section[] {
  const usual = usualOf(plan);
  const isSame = (one: Section, other: Section) => one.heading.toLowerCase() === other.heading.toLowerCase();
  const asked: (Placed & Topic)[] = [];
  for (const topic of plan.topics) {
    const section = sectionOn(topic, plan.isInterview, plan.isAsked);
    const own = usual.find((one) => isSame(one, section)) ?? section;
    const before = asked.find((one) => isSame(one, section));
    if (before) before.lines.push(...section.lines);
    else asked.push({ ...topic, ...section, lines: [...own.lines], isAsked: true });
  }
  const told = new Set(asked.flatMap(({ lines }) => lines));
  const [first, ...others] = usual
    .filter(({ heading }) => !plan.isSectionLeft(heading))
    .map(({ heading, lines }) => ({
      heading,
      lines: lines.filter((line) => !told.has(line) && !plan.isLeft(line)),
    }));
  const [start, end] = [asked.filter(({ isLast }) => !isLast), asked.filter(({ isLast }) => isLast)];
  const all = plan.isOnlyTopics
    ? [...start, ...end]
    : [first!, ...start, ...others.slice(0, -1), ...end, ...others.slice(-1)];
  return limit(all, plan.length.most);
}
