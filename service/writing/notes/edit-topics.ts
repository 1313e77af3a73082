import { type ChildNode, isText, Text } from 'domhandler';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { changeSentences, plainText, toHtml } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { hideNames } from '../reading/hide-names.ts';
import { isVague, type LeftOut, readLeftOut, tellsOfLeft } from '../reading/leave-out.ts';
import { NEVER_WRITTEN } from '../reading/left-out-topics.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { toldSubject } from '../sorting/read-talk.ts';
import { namedSubjects, subjectAt } from '../sorting/subjects.ts';
import { chooseLines, leadsOn, partGoodbye, type TextLine } from './text-lines.ts';

/** Words for all names of a text. Whose "his name" or "the company" is, no text tells for certain. */
const ALL_NAMES = /^names$|anonym|identif/i;

/** Names that a text doesn't have beside what they mean, as in "by 15 January", or that mean one value among several. */
const VALUES =
  /^(?:(?:budget|city|date|deadline|fee|figure|number|place|price|time|town)s?|(?:current|desired|expected|old|present) (?:pay|rate|salary|wage))$/i;

/** What the names of topics stand for in a text. Undefined where that isn't certain. */
export function readTopics(topics: string[]): LeftOut | undefined {
  const left = readLeftOut(topics);
  if (left.isAnonymous && !topics.every((topic) => ALL_NAMES.test(topic))) return undefined;
  for (const topic of topics) {
    const [word, ...others] = tellingWords(topic);
    const isUnknown = left.unknown.includes(topic);
    // "The signature" is a part of the text, which doesn't tell of one.
    if (
      VALUES.test(topic) ||
      NEVER_WRITTEN.test(topic) ||
      (isUnknown && (isVague(topic) || !word || others.length > 0))
    )
      return undefined;
    // "Boss", and "holidays", which are also meant where only that word tells of them.
    if (word && others.length === 0 && !left.isAnonymous) left.things.add(word);
  }
  return left;
}

/** Whether a heading such as "Salary" says that all below it is on a topic. "Salary and notice" doesn't. */
const isHeadingOf = ({ subjects }: LeftOut, heading: string): boolean =>
  [...namedSubjects(heading)].some((subject) => subjects.has(subject));

/** Lines on a topic that is to stay alone: those under its name or, where it has none, all that tell of it. */
export function linesOnTopic(left: LeftOut, lines: TextLine[]): TextLine[] {
  // "Languages" are skills, but not all of them.
  const own = lines.filter(({ lead }) => [...tellingWords(lead)].some((word) => left.things.has(word)));
  const named = own.length > 0 ? own : lines.filter(({ lead }) => isHeadingOf(left, lead));
  return named.length > 0 ? named : lines.filter(({ text }) => tellsOfLeft(left, text));
}

const NEXT_STEPS = subjectAt('Next steps');
/** Share of a subject with which words go with it. */
const LEAST_SHARE = 0.35;
const isOn = (left: LeftOut, text: string): boolean => tellsOfLeft(left, text, LEAST_SHARE);

/** Words of those who write to somebody. */
const IS_LETTER = /\b(?:our|us|we|you|your)\b/i;

const withoutAmounts = (text: string): string =>
  findAmounts(text).reduceRight((rest, { start, end }) => rest.slice(0, start) + rest.slice(end), text);

/**
 * What a sentence tells beside a topic. Undefined where the two can't be parted: what is left of a sentence is often none, or says
 * something else. Only what people jot down, as in "married, lives in Leeds", has parts that stand alone.
 */
function withoutTopic(words: ChildNode[], left: LeftOut): ChildNode[] | undefined {
  const text = plainText(words);
  if (leadsOn(text) || !isOn(left, text)) return words;
  // Nobody said half of what is quoted.
  if (/[“”"]/.test(text)) return [];
  const isLetter = IS_LETTER.test(text);
  const rest = text.split(/[,;]\s+(?:(?:and|but) )?|\s+(?:and|but|plus)\s+/).filter((part) => {
    // "Earns 62k, 70 would be nice"
    if (!isOn(left, part)) return findAmounts(part).length === 0 || toldSubject(part) !== undefined;
    // "We offer you the role of Transport Manager at £52,000" is more than what it names.
    return isLetter && (/\p{Ll} (?!I\b)\p{Lu}/u.test(part) || !isOn(left, withoutAmounts(part)));
  });
  if (rest.length === 0) return [];
  const isJotted = !isLetter && !/[.!?]$/.test(text) && words.length === 1 && isText(words[0]!);
  return isJotted ? [new Text(capitalizeFirstLetter(rest.join(', ')))] : undefined;
}

/** Text (HTML) without what it tells of a topic, or without names. Undefined where that can't be parted from the rest. */
export function leaveOutTopic(html: string, left: LeftOut): string | undefined {
  if (left.isAnonymous) {
    const note = { ...EMPTY_CATEGORY, $id: '', name: '', manualNote: null, combinedNote: html };
    return hideNames({ meetingNotes: [note], speechData: null, teamNames: [] }).meetingNotes[0]!.combinedNote;
  }
  let isPlain = true;
  const strip = (text: string) =>
    changeSentences(text, (words, { name }) => {
      const rest = withoutTopic(words, left);
      // The heading of a section goes with it.
      if (/^h\d$/.test(name) && !rest?.length) return words;
      isPlain &&= rest !== undefined;
      return rest ?? words;
    });
  const rest = chooseLines(html, (lines) =>
    lines.filter(({ nodes, lead, text }) => {
      if (!isHeadingOf(left, lead)) {
        const isLeft = plainText(strip(toHtml(nodes))) !== '';
        // What was agreed on stands, though it names the topic: "Send her the salary range".
        isPlain &&= isLeft || (toldSubject(text) !== NEXT_STEPS && !namedSubjects(lead).has(NEXT_STEPS));
        return isLeft;
      }
      // "Salary and Notice" has more than pay below it, as "Pay: 44k, four weeks notice" has behind it.
      const isAll = !text.startsWith(lead) && [...namedSubjects(lead)].every((one) => left.subjects.has(one));
      const told = isAll ? [] : text.split(/[,;] /).map(toldSubject);
      isPlain &&= told.every((subject) => subject === undefined || left.subjects.has(subject));
      return false;
    }),
  );
  const [above, goodbye] = partGoodbye(rest);
  const stripped = strip(above) + goodbye;
  return isPlain ? stripped : undefined;
}
