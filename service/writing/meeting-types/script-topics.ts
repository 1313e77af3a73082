/*
 * Turns one topic named in a prompt into a section of a script. A topic that is itself a question
 * is passed on as such; in an interview, a known subject brings its ready questions; anything else
 * gets a single line built from its name. sectionOn doesn't apply mayAsk itself, so topics have to
 * be filtered before they reach it.
 */
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { IS_DIRECT, isQuestion, type Topic } from '../reading/topics.ts';
import { type Section, sections } from '../sections.ts';
import { readCategory } from '../sorting/read-talk.ts';
import { type Label, namedSubjects, subjectAt } from '../sorting/subjects.ts';

/** What candidates are asked on a subject that a prompt names. */
const QUESTIONS = sections(`
  # Other talks
  Which other talks are you in?
  By when do you have to decide?
  # Salary
  Which salary do you expect?
  What do you earn today, and what comes on top of it?
  # Availability
  When could you start?
  # Notice period
  When could you start?
  How long is your notice period, and could it be shorter?
  # Motivation
  Why are you looking for something new?
  Why does this position interest you?
  # Strengths
  What do you do better than others?
  What do colleagues ask you for help with?
  # Weaknesses
  What do you find hard in your work?
  What have others criticised, and what did you change?`);
const SKILLS = subjectAt('Skills');

/** What nobody may be asked, whatever a prompt says. */
const PRIVATE =
  /\b(?:ages?|children|disabilit\w+|famil\w+|(?<!mental )health(?! (?:and|care|insurance))|husband|kids|married|nationality|politic\w*|pregnan\w*|relig\w*|wife)\b/i;

/**
 * One word and a unit, so "30 minutes" matches, but so does "working hours"; that is why mayAsk
 * still lets a name through if it has a subject.
 */
const IS_TIME = /^\S+ (?:hours?|minutes?)$/i;

/** Whether a script may have a topic. */
export const mayAsk = (name: string): boolean =>
  !PRIVATE.test(name) && (!IS_TIME.test(name) || namedSubjects(name).size > 0);

/**
 * The capitalised first words are those that sectionOn writes, so "Ask about parking." counts
 * without a question mark. New wording there has to be matched here.
 */
export const asks = (line: string): boolean => line.includes('?') || /^(?:Ask|Talk) /.test(line);

/** Section on a topic. Of what isn't known for sure, any question could miss what is meant. */
export function sectionOn({ name }: Topic, isInterview: boolean, isAsked: boolean): Section {
  if (isQuestion(name))
    return { heading: 'Questions', lines: [IS_DIRECT.test(name) ? `Ask: ${name}?` : `Ask ${name}.`] };
  const heading = capitalizeFirstLetter(name);
  const subjects = namedSubjects(name);
  // The first match in the order of QUESTIONS wins: a name with both Salary and Notice period as
  // subjects gets the salary questions.
  const known = QUESTIONS.find((one) => subjects.has(subjectAt(one.heading as Label)));
  // The heading keeps the prompt's own words, while the lines are the very array held in
  // QUESTIONS, so changing them in place would alter later scripts.
  if (isInterview && known) return { heading, lines: known.lines };
  // Outside interviews the name isn't scored at all, and a score of exactly 0.7 is not enough.
  const isSkill = isInterview && readCategory(name).subjects[SKILLS]! > 0.7;
  return {
    heading,
    lines: [
      isSkill
        ? `What is your experience with ${name}? Ask for an example.`
        : `${isAsked ? 'Ask' : 'Talk'} about ${name}.`,
    ],
  };
}
