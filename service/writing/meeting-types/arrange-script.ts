import { OPENING, type Section } from './conversations.ts';
import { findTopic, ownSection, sectionOn, type Topic } from './script-topics.ts';
import type { Wishes } from './script-wishes.ts';

/** How a script is to be put together. */
interface Plan extends Omit<Wishes, 'rest' | 'isUnread'> {
  /** Whether it is for an interview, for which there is more to ask. */
  isInterview: boolean;
  /** How many questions it has, or how many at most. */
  count?: number;
  isMost: boolean;
  /** Whether it is to be short, however long that is. */
  isShort: boolean;
  /** Its most words. */
  words?: number;
}

/** Section that a prompt asks for, or one that the conversation usually has. */
type Placed = Section & {
  isAsked?: boolean;
  /** Whether the prompt tells how many questions it has. */
  isCounted?: boolean;
};

/** Time that a question takes with its answer. */
const MINUTES_PER_QUESTION = 2.5;
/** Questions of a short script. */
const FEW_QUESTIONS = 7;
/** Longest conversation for which there is enough to ask. */
const LONGEST_CALL = 90;
/** What else to ask about where an interview is to have more questions than usual. */
const MORE_TOPICS = ['strengths', 'weaknesses', 'management', 'team'];

const isQuestion = (line: string) => line.includes('?');
const questionsOf = ({ lines }: Section) => lines.filter(isQuestion);
const countQuestions = (sections: Section[]) => sections.flatMap(questionsOf).length;
const fitting = (minutes: number) => Math.max(1, Math.floor(minutes / MINUTES_PER_QUESTION));

/**
 * Keeps the given number of questions: first one of each section, those that are asked for before all others, and then rather
 * of the last, since nobody hangs up without having asked for the start date.
 */
function limit(sections: Placed[], count: number): Placed[] {
  const places = [...sections.keys()];
  const byNeed = places.toSorted((a, b) => Number(!!sections[b]!.isAsked) - Number(!!sections[a]!.isAsked));
  const turns = [byNeed, places.toReversed()];
  const rounds = Math.max(0, ...sections.map((section) => questionsOf(section).length));
  const kept = Array.from({ length: rounds }, (_, round) =>
    turns[Math.min(round, 1)]!.flatMap((place) => questionsOf(sections[place]!)[round] ?? []),
  );
  const counted = sections.filter(({ isCounted }) => isCounted).flatMap(questionsOf);
  const others = kept.flat().filter((line) => !counted.includes(line));
  const questions = new Set([...counted, ...others.slice(0, Math.max(0, count - counted.length))]);
  return sections.map((section) => ({
    ...section,
    lines: section.lines.filter((line) => !isQuestion(line) || questions.has(line)),
  }));
}

/** Sections without what others hold, also in their headings: of "Salary and Notice", "Notice" may stay. */
function without(sections: Placed[], others: Section[]): Placed[] {
  const told = new Set(others.flatMap(({ lines }) => lines));
  return sections.map((section) => {
    const lines = section.lines.filter((line) => !told.has(line));
    const parts = section.heading.split(' and ');
    const rest = parts.filter((part) => !others.some(({ heading }) => heading.startsWith(part)));
    const isSame = lines.length === section.lines.length;
    return {
      ...section,
      lines,
      heading: isSame ? section.heading : rest.join(' and ') || 'Further Questions',
    };
  });
}

/** Sections of which none repeats what stands in one before it. */
function distinct(sections: Placed[], before: Placed[] = []): Placed[] {
  const all = [...before];
  for (const section of sections) all.push(...without([section], all));
  return all.slice(before.length);
}

/** Sections with whatever else can be asked on what they are about. */
const extend = (sections: Placed[]): Placed[] =>
  sections.map((section) => {
    const topics = section.heading.split(' and ').flatMap((name) => findTopic(name) ?? []);
    const lines = [...section.lines, ...topics.flatMap((topic) => topic.lines)].filter(isQuestion);
    return { ...section, lines: [...new Set(lines)] };
  });

/** Sections on the topics that alone are asked for. Undefined where there aren't as many questions on them. */
function arrangeOnly({ only, isInterview }: Plan, sections: Section[]): Placed[] | undefined {
  const all: Placed[] = [];
  for (const { topics, questions, minutes } of only) {
    const own = distinct(
      topics.map((topic) => sectionOn(topic, sections, isInterview)),
      all,
    );
    if (questions && countQuestions(own) < questions) return undefined;
    const count = questions ?? (minutes && fitting(minutes));
    const time = minutes ? ` (${minutes} minutes)` : '';
    const some = count ? limit(own, count) : own;
    all.push(...some.map((section) => ({ ...section, heading: section.heading + time, isAsked: true })));
  }
  return all;
}

/** Sections in the order that was asked for. What is no question, such as a greeting, stays at the start and the end. */
function order({ first, last, focus, also, isInterview }: Plan, sections: Section[]): Placed[] {
  const make = (topic: Topic, most?: number): Placed => {
    const own = ownSection(topic, sections);
    const { heading, lines } = own.lines.length > 0 ? own : sectionOn(topic, sections, isInterview);
    return { heading, lines: lines.slice(0, most), isAsked: true };
  };
  const [start, end] = [first, last].map((list) => distinct(list.map((topic) => make(topic)))) as [
    Placed[],
    Placed[],
  ];
  const dwelt = focus.map((topic) => ({ ...sectionOn(topic, sections, isInterview), isAsked: true }));
  const besides = also
    .filter((topic) => topic.questions || ownSection(topic, sections).lines.length === 0)
    .map(({ questions, ...topic }): Placed => {
      if (!questions) return make(topic, isInterview ? 2 : 1);
      const { heading, lines } = sectionOn(topic, sections, isInterview);
      return { heading, lines: lines.filter(isQuestion).slice(0, questions), isAsked: true, isCounted: true };
    });
  const others = without(sections, [...start, ...end, ...dwelt, ...besides]);
  const usual = dwelt.length > 0 ? others.map((section) => limit([section], 1)[0]!) : others;
  // Topics that the prompt names come before the talk about money and next steps.
  const middle = [...usual.slice(0, -2), ...dwelt, ...besides, ...usual.slice(-2)];
  if (start.length > 0) {
    const { heading, lines } = middle.shift()!;
    const hints = lines.slice(0, Math.max(0, [...lines, '?'].findIndex(isQuestion)));
    const rest = { heading, lines: lines.slice(hints.length) };
    middle.unshift({ heading: 'Welcome', lines: hints }, ...start, rest);
  }
  if (end.length > 0) {
    const { heading, lines } = middle.pop()!;
    const hints = lines.slice(lines.findLastIndex(isQuestion) + 1);
    const rest = { heading, lines: lines.slice(0, lines.length - hints.length) };
    middle.push(rest, ...end, { heading: 'Goodbye', lines: hints });
  }
  return middle;
}

/** As many questions as a prompt wants, under each heading or in all. Undefined where there aren't as many. */
function countOut(sections: Placed[], { each, count, isMost, isShort, minutes, isInterview, only }: Plan) {
  if (each) {
    const asked = extend(sections).filter(({ lines }) => lines.length > 0);
    return asked.some(({ lines }) => lines.length < each)
      ? undefined
      : asked.map((section) => limit([section], each)[0]!);
  }
  const asked = sections.filter(({ isAsked }) => isAsked).length;
  if (!count && !minutes && isShort) return limit(sections, Math.max(asked, FEW_QUESTIONS));
  if (!count) return minutes ? limit(sections, Math.max(asked, fitting(minutes))) : sections;
  if (count < asked) return undefined;
  const questions = sections.map((section) => ({ ...section, lines: questionsOf(section) }));
  if (isMost || countQuestions(questions) >= count) return limit(questions, count);
  if (!isInterview || only.length > 0) return undefined;
  const more = extend(questions);
  const others = MORE_TOPICS.map((name) => sectionOn(findTopic(name)!, [], true));
  const all = [...more.slice(0, -2), ...without(others, more), ...more.slice(-2)];
  return countQuestions(all) < count ? undefined : limit(all, count);
}

/** Sections of which those with the same heading are one. */
const joinAlike = (sections: Placed[]): Placed[] =>
  [...Map.groupBy(sections, ({ heading }) => heading).values()].map((alike) => ({
    ...alike[0]!,
    lines: alike.flatMap(({ lines }) => lines),
  }));

const countWords = (sections: Section[]) =>
  sections
    .flatMap(({ heading, lines }) => (lines.length > 0 ? [heading, ...lines] : []))
    .join(' ')
    .split(' ').length;

/** Puts the sections of a conversation together as a prompt wants them. Undefined where that can't be done. */
export function arrange(sections: Section[], plan: Plan): Section[] | undefined {
  const { only, minutes, words } = plan;
  if (minutes && minutes > LONGEST_CALL) return undefined;
  const ordered = only.length > 0 ? arrangeOnly(plan, sections) : order(plan, sections);
  const isShort = ({ questions = 0, ...topic }: Plan['also'][number]) =>
    countQuestions([sectionOn(topic, sections, plan.isInterview)]) < questions;
  if (plan.also.some(isShort)) return undefined;
  const counted = ordered && countOut(joinAlike(ordered), plan);
  const timed = counted?.map((section) => ({
    ...section,
    lines: section.lines.map((line) =>
      minutes && line === OPENING
        ? line.replace('say how long the call takes', `say that the call takes ${minutes} minutes`)
        : line,
    ),
  }));
  if (!timed || !words) return timed;
  const total = countQuestions(timed);
  return Array.from({ length: total }, (_, fewer) => limit(timed, total - fewer)).find(
    (some) => countWords(some) <= words,
  );
}
