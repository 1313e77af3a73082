import { changeSentences, plainText } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { CURRENCY_NAME } from '../amounts/name-currency.ts';
import { readCategory, sortTalk } from '../sorting/read-talk.ts';
import { namedSubjects, subjectAt } from '../sorting/subjects.ts';
import { hideNames } from './hide-names.ts';
import { NEVER_WRITTEN, TOPICS } from './left-out-topics.ts';
import type { TeamTexts } from './passages.ts';
import { thingsIn } from './read-question.ts';
import { keepSentences, sentencesOfTalk } from './talk-sentences.ts';
import { tellingWords } from './telling-words.ts';

/** What is to be left out: subjects, words of those who speak of it, and things by their names. */
interface LeftOut {
  subjects: Set<number>;
  said: RegExp[];
  things: Set<string>;
  isAnonymous: boolean;
  /** What these rules can't tell from the rest, as it was named. */
  unknown: string[];
}

const SALARY = subjectAt('Salary');
/** Share of a subject with which a sentence may tell of it. What is to be left out is better missed than told. */
const LEAST_SHARE = 0.2;
/** Words of those who name amounts that nobody earns. */
const OTHER_MONEY =
  /\b(?:budgets?|contracts?|deals?|invoic\w+|margin|million|profit|quota|revenue|sales|sav(?:e|ed|es|ings?)|sold|stock|turnover|worth)\b/i;

/** Words of those who name their own pay, however short: "She's making two thirty five." */
const PAID =
  /\b(?:get(?:s|ting)?|earn\w*|mak(?:e|es|ing)|paid|pay\w*|take home|(?:am|are|is|was|['’](?:m|re|s)) (?:at|on))\b/i;
/** What follows an amount of other things, as in "forty thousand hours". */
const COUNTED = new RegExp(`^ (?!${CURRENCY_NAME}\\b)\\p{L}{3,}s\\b`, 'u');

/** Whether a text may name what somebody is paid. */
const namesPay = (text: string) =>
  !OTHER_MONEY.test(text) &&
  findAmounts(text).some(({ isSure, end }) => (isSure || PAID.test(text)) && !COUNTED.test(text.slice(end)));

/** Words of those who describe what is to be left out instead of naming it. */
const DESCRIBES =
  /\b(?:he|how|i|it|she|that|them|these|they|this|those|too|we|what|when|where|which|who|whose|why|you)\b|(?:\S+ ){4}\S/i;

const VAGUE =
  /\b(?:awkward|bad|boring|confidential|critical|criticism|delicate|embarrassing|inappropriate|negative|ordinary|positive|problematic|sensitive|unfavou?rable|unhelpful|unprofessional|weak|wrong)\b/i;

/** Whether people would leave out different things by a name, such as "anything negative". */
const isVague = (name: string): boolean => VAGUE.test(name);

/** How each thing is known that is to be left out. */
export function readLeftOut(names: string[]): LeftOut {
  const topics = new Map(names.map((name) => [name, TOPICS.filter((topic) => topic.names.test(name))]));
  const found = [...topics.values()].flat();
  const others = names.filter((name) => topics.get(name)!.length === 0 && !NEVER_WRITTEN.test(name));
  const unnamed = others.filter((name) => namedSubjects(name).size === 0);
  const thingsOf = (name: string) =>
    DESCRIBES.test(name) || isVague(name) ? [] : [...thingsIn(name).keys()];
  return {
    subjects: new Set([
      ...found.flatMap(({ subjects = [] }) => subjects.map(subjectAt)),
      ...others.flatMap((name) => [...namedSubjects(name)]),
    ]),
    said: found.flatMap(({ said }) => said ?? []),
    things: new Set(unnamed.flatMap(thingsOf)),
    isAnonymous: found.some(({ isNames }) => isNames),
    unknown: unnamed.filter((name) => thingsOf(name).length === 0),
  };
}

const tellsOf = ({ subjects, said, things }: LeftOut, text: string, shares: number[] = []) =>
  [...subjects].some((subject) => shares[subject]! > LEAST_SHARE) ||
  said.some((words) => words.test(text)) ||
  (subjects.has(SALARY) && namesPay(text)) ||
  (things.size > 0 && [...tellingWords(text)].some((word) => things.has(word)));

/** Which lines of a document tell of what is to be left out. */
function tellsOfAny(left: LeftOut, lines: string[]): boolean[] {
  const sorted = sortTalk(lines.map((text, line) => ({ line, text })));
  return lines.map((text, place) => tellsOf(left, text, sorted[place]!.shares));
}

/** Whether a title, a question or a line of a template asks for what is to be left out. */
export function asksForAny(left: LeftOut, text: string): boolean {
  const { subjects } = readCategory(text);
  return (
    [...left.subjects].some((subject) => subjects[subject]! > 0.5) ||
    tellsOf({ ...left, subjects: new Set() }, text)
  );
}

/** Beginning of a sentence that goes on with the one before. */
const GOES_ON =
  /^(?:(?:and|but|so|well|yeah|yes|no|actually|though),? )*(?:because|he|it|she|so|that|these|they|this|those|which)\b/i;

/** Talk without what is to be left out: neither the questions on it, nor what follows from the answers. */
function withoutSaid(speechData: TeamTexts['speechData'], left: LeftOut): TeamTexts['speechData'] {
  const lines = speechData ?? [];
  const sentences = sentencesOfTalk(lines);
  const sorted = sortTalk(sentences);
  const isLeft = sentences.map(({ text }, place) => tellsOf(left, text, sorted[place]!.shares));
  let question: number | undefined;
  for (const [place, { line, text }] of sentences.entries()) {
    if (sorted[place]!.isQuestion) {
      question = place;
      continue;
    }
    const isAnswer = question !== undefined && line <= sentences[question]!.line + 1;
    if (isAnswer && isLeft[question!]) isLeft[place] = true;
    if (sentences[place - 1]?.line === line && isLeft[place - 1] && GOES_ON.test(text)) isLeft[place] = true;
    // Else the question would get the next answer.
    if (isLeft[place] && question === place - 1) isLeft[question] = true;
  }
  return keepSentences(lines, sentences, (place) => !isLeft[place]);
}

/** Text (HTML) without the sentences that tell of what is to be left out. */
const withoutWritten = (html: string, left: LeftOut, title = ''): string =>
  changeSentences(html, (words) => {
    const text = plainText(words);
    const [sorted] = sortTalk([{ line: 0, text }]);
    return tellsOf(left, `${title}: ${text}`, sorted!.shares) ? [] : words;
  });

/** Meeting without what a prompt leaves out, in its talk as in its notes. */
export function leaveOut<Texts extends TeamTexts>(meeting: Texts, names: string[]): Texts {
  const left = readLeftOut(names);
  const isAnyTopic = left.subjects.size + left.said.length + left.things.size > 0;
  const rest = isAnyTopic
    ? {
        ...meeting,
        speechData: withoutSaid(meeting.speechData, left),
        meetingNotes: (meeting.meetingNotes ?? []).map((note) => ({
          ...note,
          combinedNote: note.combinedNote && withoutWritten(note.combinedNote, left, note.name),
        })),
        attached: meeting.attached?.map((document) => {
          const isLeft = tellsOfAny(
            left,
            document.lines.map(({ text }) => text),
          );
          return { ...document, lines: document.lines.filter((_, place) => !isLeft[place]) };
        }),
      }
    : meeting;
  return left.isAnonymous ? hideNames(rest) : rest;
}
