import type { Wish, Wishes } from '../reading/read-wishes.ts';
import { OPENING, type Section } from './conversations.ts';
import { findTopic, isQuestion, sectionOn } from './script-topics.ts';

/** How a script is to be put together. */
interface Plan extends Wishes {
  /** Whether it is for an interview, for which there is more to ask. */
  isInterview: boolean;
  /** How many questions it has. */
  count?: number;
  /** Whether it is to be short, however long that is. */
  isShort: boolean;
}

/** Section that a prompt asks for, or one that the conversation usually has. */
type Placed = Section & { isAsked?: boolean };

/** Time that a question takes with its answer. */
const MINUTES_PER_QUESTION = 2.5;
/** Questions of a short script. */
const FEW_QUESTIONS = 7;
/** Longest conversation for which there is enough to ask. */
const LONGEST_CALL = 90;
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
  const questions = new Set(kept.flat().slice(0, count));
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

/** Sections with whatever else can be asked on what they are about. */
const extend = (sections: Placed[]): Placed[] =>
  sections
    .filter((section) => questionsOf(section).length > 0)
    .map((section) => {
      const topics = section.heading.split(' and ').flatMap((name) => findTopic(name) ?? []);
      const more = topics.flatMap((topic) =>
        topic.subjects.size > 0 || section.isAsked ? sectionOn(topic, [], true).lines : [],
      );
      return { ...section, lines: [...new Set([...section.lines, ...more])].filter(isQuestion) };
    });

/** Sections on topics that a prompt names. What one has already is not repeated in the next. */
function make(topics: Wish[], sections: Section[], isInterview: boolean): Placed[] {
  const all: Placed[] = [];
  for (const { name, place, questions, minutes } of topics) {
    const topic = findTopic(name)!;
    const isBeside = place === 'also' && topic.subjects.size > 0;
    const most = questions ?? (isBeside ? (isInterview ? 2 : 1) : undefined);
    const whole = { ...sectionOn(topic, sections, isInterview, most), isAsked: true };
    const [own] = without([whole], all) as [Placed];
    const same = all.find(({ lines }) => lines.some((line) => whole.lines.includes(line)));
    if (own.lines.length === 0 && same && same.heading !== own.heading) {
      same.heading += ` and ${topic.heading.toLowerCase()}`;
      continue;
    }
    const count = questions ?? (minutes && fitting(minutes));
    const [section] = count ? limit([own], count) : [own];
    all.push({ ...section!, heading: section!.heading + (minutes ? ` (${minutes} minutes)` : '') });
  }
  return all;
}

/** Sections in the order that was asked for. What is no question, such as a greeting, stays at the start and the end. */
function order(sections: Section[], { isInterview, ...plan }: Plan): Placed[] {
  const isEnough = ({ name, questions = 0 }: Wish) =>
    countQuestions([sectionOn(findTopic(name)!, sections, isInterview, questions)]) >= questions;
  const topics = plan.topics.map((topic) =>
    isEnough(topic) ? topic : { ...topic, place: 'also' as const, questions: undefined },
  );
  const on = (place: Wish['place']) =>
    make(
      topics.filter((topic) => topic.place === place),
      sections,
      isInterview,
    );
  const [only, start, end, focus, also] = [on('only'), on('first'), on('last'), on('focus'), on('also')];
  if (only.length > 0) return [...start, ...only, ...focus, ...also, ...end];
  const others = without(sections, [...start, ...end, ...focus, ...also]);
  const usual = focus.length > 0 ? others.map((section) => limit([section], 1)[0]!) : others;
  // Topics that the prompt names come before the talk about money and next steps.
  const middle = [...usual.slice(0, -2), ...focus, ...also, ...usual.slice(-2)];
  if (start.length > 0) {
    const { heading, lines } = middle.shift()!;
    const hints = lines.slice(0, Math.max(0, [...lines, '?'].findIndex(isQuestion)));
    middle.unshift({ heading: 'Welcome', lines: hints }, ...start, {
      heading,
      lines: lines.slice(hints.length),
    });
  }
  if (end.length > 0) {
    const { heading, lines } = middle.pop()!;
    const hints = lines.slice(lines.findLastIndex(isQuestion) + 1);
    const rest = { heading, lines: lines.slice(0, lines.length - hints.length) };
    middle.push(rest, ...end, { heading: 'Goodbye', lines: hints });
  }
  return middle;
}

/** As many questions as a prompt wants, under each heading or in all, if there are as many. */
function countOut(sections: Placed[], { each, count, isShort, minutes, isInterview }: Plan): Placed[] {
  if (each) {
    const asked = extend(sections);
    if (asked.every(({ lines }) => lines.length >= each))
      return asked.map((section) => limit([section], each)[0]!);
  }
  if (count) {
    const questions = sections.map((section) => ({ ...section, lines: questionsOf(section) }));
    if (countQuestions(questions) >= count) return limit(questions, count);
    const more = extend(questions);
    if (isInterview && countQuestions(more) >= count) return limit(more, count);
  }
  const asked = sections.filter(({ isAsked }) => isAsked).length;
  if (minutes) return limit(sections, Math.max(asked, fitting(minutes)));
  return isShort ? limit(sections, Math.max(asked, FEW_QUESTIONS)) : sections;
}

/** Sections of which those with the same heading are one. */
const joinAlike = (sections: Placed[]): Placed[] =>
  [...Map.groupBy(sections, ({ heading }) => heading).values()].map((alike) => ({
    ...alike[0]!,
    lines: alike.flatMap(({ lines }) => lines),
  }));

/** Puts the sections of a conversation together as a prompt wants them, as far as that can be done. */
export function arrange(sections: Section[], plan: Plan): Section[] {
  const minutes = plan.minutes && plan.minutes <= LONGEST_CALL ? plan.minutes : undefined;
  return countOut(joinAlike(order(sections, plan)), { ...plan, minutes }).map((section) => ({
    ...section,
    lines: section.lines.map((line) =>
      minutes && line === OPENING
        ? line.replace('say how long the call takes', `say that the call takes ${minutes} minutes`)
        : line,
    ),
  }));
}
