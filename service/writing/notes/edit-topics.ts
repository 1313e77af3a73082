import { type ChildNode, isText, Text } from 'domhandler';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { plainText, toHtml } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { hideNames } from '../reading/hide-names.ts';
import { changeSentences, isVague, type LeftOut, readLeftOut, tellsOfLeft } from '../reading/leave-out.ts';
import { isTopic } from '../reading/left-out-topics.ts';
import { readRequest } from '../reading/read-request.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory, toldSubject } from '../sorting/read-talk.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { chooseLines, type TextLine } from './text-lines.ts';

/** Words around the name of a topic: "the bit about his health", "what she said on pay". */
const AROUND_NAME =
  /^(?:(?:anybody|anyone|him|them|the client) )?(?:(?:the|any|all|every|everything|anything|whatever|what|his|her|their|whole|entire) )*(?:(?:bits?|info|information|mentions?|paragraph|parts?|remarks?|section|stuff|talk|thing|bullets?|lines?|points?|sentences?)(?: that| which)? )?(?:(?:he|she|they|we|i|was|is|['’]s|has|have|had|said|says|to do|do) )*(?:about|concern(?:s|ing)|of|on|regarding|mention(?:s|ing)|relat(?:es|ed|ing) to|with) /i;

/** Least probability with which words stand for a subject that they don't name. */
const CLEARLY = 0.9;

/** What a name stands for in a text. Undefined where that isn't certain. */
export function readTopic(name: string): LeftOut | undefined {
  const { excluded: names, wanted } = readRequest(`Leave out ${name.replace(AROUND_NAME, '')}`);
  const left = readLeftOut(names);
  for (const one of names) {
    const isUnknown = left.unknown.includes(one);
    if (isUnknown && isVague(one)) return undefined;
    const [word, ...others] = tellingWords(one);
    // "Boss", and "holidays", which are also meant where only that word tells of them.
    if (word && others.length === 0 && !left.isAnonymous) left.things.add(word);
    else if (isUnknown) {
      // "What she can do"
      const clear = readCategory(one).subjects.flatMap((chance, subject) =>
        chance > CLEARLY ? [subject] : [],
      );
      if (clear.length !== 1) return undefined;
      left.subjects.add(clear[0]!);
    }
  }
  const isAny = left.isAnonymous || left.subjects.size + left.said.length + left.things.size > 0;
  return isAny && !/\p{L}/u.test(wanted) ? left : undefined;
}

/** Whether a heading such as "Salary" says that all below it is on a topic. "Salary and notice" doesn't. */
const isHeadingOf = ({ subjects, said, things }: LeftOut, heading: string): boolean =>
  [...namedSubjects(heading)].some((subject) => subjects.has(subject)) ||
  (!/,|&|\/|\band\b/i.test(heading) &&
    (said.some((words) => words.test(heading)) ||
      [...tellingWords(heading)].some((word) => things.has(word))));

/** Tells which lines are on a topic that is to stay or to move. What belongs to it counts, too. */
export function readWanted(name: string): ((line: Pick<TextLine, 'text' | 'lead'>) => boolean) | undefined {
  const left = readTopic(name);
  if (!left || left.isAnonymous) return undefined;
  const topic = name.replace(AROUND_NAME, '');
  const subjects = new Set([...left.subjects, ...(isTopic(topic) ? askedSubjects(topic) : [])]);
  return ({ text, lead }) => isHeadingOf(left, lead) || tellsOfLeft({ ...left, subjects }, text);
}

/** Share of a subject with which words go with it. */
const LEAST_SHARE = 0.35;
const isOn = (left: LeftOut, text: string): boolean => tellsOfLeft(left, text, LEAST_SHARE);

/** What is left of a sentence without its parts on a topic. Quoted words are left out as a whole, since nobody said half of them. */
function withoutParts(words: ChildNode[], left: LeftOut): ChildNode[] {
  const text = plainText(words);
  if (!isOn(left, text)) return words;
  const [only, ...others] = words;
  if (!only || !isText(only) || others.length > 0 || /[“”"]/.test(text)) return [];
  const parts = text.split(/[,;]\s+(?:(?:and|but) )?|\s+and\s+|\s+but\s+(?=\S+ \S)/i);
  // "Earns 62k, 70 would be nice"
  const isMore = (part: string) =>
    /\d\d/.test(part) && findAmounts(part).length > 0 && toldSubject(part) === undefined;
  const kept = parts.filter((part) => !isOn(left, part) && !isMore(part));
  if (kept.length === 0) return [];
  const rest = kept.join(', ').replace(/[.!?]$/, '');
  return [new Text(rest.charAt(0).toUpperCase() + rest.slice(1) + (/[.!?]$/.exec(text)?.[0] ?? ''))];
}

export function leaveOutTopic(html: string, left: LeftOut): string {
  if (left.isAnonymous) {
    const note = { ...EMPTY_CATEGORY, $id: '', name: '', manualNote: null, combinedNote: html };
    const [hidden] = hideNames({ meetingNotes: [note], speechData: null, teamNames: [] }).meetingNotes;
    return hidden!.combinedNote ?? '';
  }
  let isUnderTopic = false;
  const strip = (text: string) =>
    changeSentences(text, (words, { name }) => {
      if (/^h\d$/.test(name)) isUnderTopic = isHeadingOf(left, plainText(words));
      return isUnderTopic ? [] : withoutParts(words, left);
    });
  const rest = chooseLines(html, (lines) => lines.filter(({ nodes }) => plainText(strip(toHtml(nodes)))));
  return strip(rest);
}
