import { type ChildNode, isText, Text } from 'domhandler';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { plainText, toHtml } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { hideNames } from '../reading/hide-names.ts';
import { changeSentences, isVague, type LeftOut, readLeftOut, tellsOfLeft } from '../reading/leave-out.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { toldSubject } from '../sorting/read-talk.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { chooseLines, leadsOn, type TextLine } from './text-lines.ts';

/** What the names of topics stand for in a text. Undefined where that isn't certain. */
export function readTopics(topics: string[]): LeftOut | undefined {
  const left = readLeftOut(topics);
  for (const topic of topics) {
    const [word, ...others] = tellingWords(topic);
    const isUnknown = left.unknown.includes(topic);
    if (isUnknown && (isVague(topic) || !word || others.length > 0)) return undefined;
    // "Boss", and "holidays", which are also meant where only that word tells of them.
    if (word && others.length === 0 && !left.isAnonymous) left.things.add(word);
  }
  return left;
}

/** Whether a heading such as "Salary" says that all below it is on a topic. "Salary and notice" doesn't. */
const isHeadingOf = ({ subjects }: LeftOut, heading: string): boolean =>
  [...namedSubjects(heading)].some((subject) => subjects.has(subject));

/** Whether a line is on a topic that is to stay alone. */
export const isOnTopic = (left: LeftOut, { text, lead }: TextLine): boolean =>
  isHeadingOf(left, lead) || tellsOfLeft(left, text);

/** Share of a subject with which words go with it. */
const LEAST_SHARE = 0.35;
const isOn = (left: LeftOut, text: string): boolean => tellsOfLeft(left, text, LEAST_SHARE);

/** What is left of a sentence without its parts on a topic. Quoted words are left out as a whole, since nobody said half of them. */
function withoutParts(words: ChildNode[], left: LeftOut): ChildNode[] {
  const text = plainText(words);
  if (leadsOn(text) || !isOn(left, text)) return words;
  const [only, ...others] = words;
  if (!only || !isText(only) || others.length > 0 || /[“”"]/.test(text)) return [];
  const parts = text.split(/([,;]\s+(?:(?:and|but) )?|\s+and\s+|\s+but\s+(?=\S+ \S))/i);
  // "Earns 62k, 70 would be nice"
  const isMore = (part: string) =>
    /\d\d/.test(part) && findAmounts(part).length > 0 && toldSubject(part) === undefined;
  const rest = parts.reduce((kept, part, place) => {
    if (place % 2 === 1 || isOn(left, part) || isMore(part)) return kept;
    return kept + (kept && parts[place - 1]) + part;
  }, '');
  if (!rest) return [];
  const end = /[.!?]$/.exec(text)?.[0] ?? '';
  return [new Text(capitalizeFirstLetter(rest.replace(/[.!?]$/, '')) + end)];
}

/** Text (HTML) without what it tells of a topic, or without names. */
export function leaveOutTopic(html: string, left: LeftOut): string {
  const strip = (text: string) => changeSentences(text, (words) => withoutParts(words, left));
  const rest = chooseLines(html, (lines) =>
    lines.filter(({ nodes, lead }) => !isHeadingOf(left, lead) && plainText(strip(toHtml(nodes)))),
  );
  const stripped = strip(rest);
  if (!left.isAnonymous) return stripped;
  const note = { ...EMPTY_CATEGORY, $id: '', name: '', manualNote: null, combinedNote: stripped };
  const [hidden] = hideNames({ meetingNotes: [note], speechData: null, teamNames: [] }).meetingNotes;
  return hidden!.combinedNote ?? '';
}
