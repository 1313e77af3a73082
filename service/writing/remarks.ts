import { splitSentences } from './html.ts';
import { speechOf, type TeamTexts } from './passages.ts';
import { type Sorted, sortTalk } from './sorting/read-talk.ts';
import type { Spoken } from './sorting/read-values.ts';
import { subjectAt } from './sorting/subjects.ts';
import { tellingWords } from './telling-words.ts';

/** Sentence that somebody said, and that is no question. */
export interface Remark extends Pick<Sorted, 'shares' | 'worth'> {
  /** Place of its sentence in the talk. */
  place: number;
  /** Places of its first and last line in the transcript, from its question on. */
  lines: [number, number];
  /** Name of the speaker; empty where speakers are not told apart. */
  speaker: string;
  isTeam: boolean;
  text: string;
  /** Question that it answers. */
  question: string;
  /** Telling words of the question and the answer. */
  words: Set<string>;
}

/** Limit for one sentence, in characters. Longer ones lack their punctuation, and are no quotes. */
const LONGEST_SENTENCE = 600;
const SMALL_TALK = subjectAt('Small talk');
/** What has a greater share of small talk than this, and is less worth, is "Got that" and the like. */
const [MOST_SMALL_TALK, LEAST_WORTH] = [0.4, 0.2];
/** Most sentences of somebody who only tries a recording, and says what they want to see. */
const [LONGEST_TRY, MOST_SMALL_TALK_OF_TRY] = [6, 0.9];

interface Said {
  /** Place of its line in the transcript. */
  line: number;
  speaker: string;
  text: string;
}

/** Lines of a talk. One that breaks off within a sentence goes on in the next. */
function linesOf(meeting: TeamTexts): Said[] {
  const lines: Said[] = [];
  for (const [line, { speaker, text }] of speechOf(meeting).entries()) {
    const last = lines.at(-1);
    // A recogniser that writes no full stops gives no sentences to be joined.
    const goesOn =
      /^\p{Ll}[^.?!]*[.?!]/u.test(text) && last?.speaker === speaker && !/[.?!…]$/.test(last.text);
    if (last && goesOn && last.text.length + text.length < LONGEST_SENTENCE) last.text += ` ${text}`;
    else lines.push({ line, speaker, text: text.trim() });
  }
  return lines;
}

/** The talk that was sorted last, since all notes of a meeting are made of the same. */
let last: { talk: string; remarks: Remark[] } | undefined;

/** What was said in a talk, without questions and small talk. Where speakers are not told apart, all count as guests. */
export function remarksOf(meeting: TeamTexts): Remark[] {
  const talk = JSON.stringify([meeting.teamNames, meeting.speechData]);
  if (last?.talk !== talk) last = { talk, remarks: findRemarks(meeting) };
  return last.remarks;
}

/** All that was said in a talk, questions included. */
export const sentencesOf = (meeting: TeamTexts): Spoken[] =>
  linesOf(meeting).flatMap(({ text: all, ...line }) =>
    splitSentences(all)
      .map((sentence) => sentence.trim())
      .filter((text) => text && text.length <= LONGEST_SENTENCE)
      .map((text) => ({ ...line, isTeam: meeting.teamNames.includes(line.speaker), text })),
  );

function findRemarks(meeting: TeamTexts): Remark[] {
  const sentences = sentencesOf(meeting);
  const sorted = sortTalk(sentences);
  const mostSmallTalk = sentences.length > LONGEST_TRY ? MOST_SMALL_TALK : MOST_SMALL_TALK_OF_TRY;
  let asked: (Said & { answerLine?: number }) | undefined;
  return sentences.flatMap((sentence, place) => {
    const { shares, worth, isQuestion } = sorted[place]!;
    const { line, speaker, isTeam, text } = sentence;
    // An answer ends with its line, as the next one may be somebody else's.
    if (asked && !isQuestion) asked.answerLine ??= line;
    const isAnswer = asked?.answerLine === line && !(speaker && asked.speaker === speaker);
    const answered = isAnswer ? asked : undefined;
    if (isQuestion) asked = { ...sentence };
    const isChat = shares[SMALL_TALK]! > mostSmallTalk && worth[0] < LEAST_WORTH;
    if (isQuestion || isChat) return [];
    const question = answered?.text ?? '';
    const lines: Remark['lines'] = [answered?.line ?? line, line];
    const words = tellingWords(`${question} ${text}`);
    return {
      place,
      lines,
      speaker,
      isTeam,
      text,
      question,
      words,
      shares,
      worth,
    };
  });
}

/** How much a remark is worth in a note. */
export const worthOf = ({ worth }: Pick<Remark, 'worth'>): number => worth[1] + worth[2];

/** How much of a remark is about any of some subjects, up to 1. */
export const shareOf = ({ shares }: Pick<Remark, 'shares'>, subjects: Iterable<number>): number =>
  [...subjects].reduce((sum, subject) => sum + shares[subject]!, 0);

/** The remarks that tell most on some subjects, in the order in which they were made. */
export const bestOnSubjects = (remarks: Remark[], subjects: Set<number>, most: number): Remark[] =>
  remarks
    .filter((remark) => shareOf(remark, subjects) > 0.5)
    .sort((a, b) => worthOf(b) - worthOf(a))
    .slice(0, most)
    .sort((a, b) => a.place - b.place);
