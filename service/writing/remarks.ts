import { splitSentences } from './html.ts';
import { speechOf, type TeamTexts } from './passages.ts';
import { sortTalk } from './sort-talk.ts';
import { tellingWords } from './telling-words.ts';

/** What somebody said in one go on one matter: a sentence, with the short ones that belong to it. */
export interface Remark {
  /** Places of its first and last sentence in the talk. */
  place: number;
  end: number;
  /** Places of its first and last line in the transcript, from its question on. */
  lines: [number, number];
  /** Name of the speaker; empty where speakers are not told apart. */
  speaker: string;
  isTeam: boolean;
  text: string;
  /** Question that it answers directly. */
  question: string;
  /** Number of remarks between it and the last question. */
  distance: number;
  /** Telling words of the question and the answer. */
  words: Set<string>;
  /** How much it says: its telling words, and figures twice. */
  weight: number;
  /** Shares of the subjects that it may be about. */
  shares: number[];
  /** How probable it is small talk, up to 1. */
  smallTalk: number;
  /** Share of its likeliest subject when it is taken alone. */
  own: number;
}

/** Limit for one sentence, in characters. Longer ones lack their punctuation, and are no quotes. */
const LONGEST_SENTENCE = 600;
/** Least weight of a sentence that is no direct answer. Those below are "Got that" and the like. */
const LEAST_WEIGHT = 2;
/** Most weight of an answer that says little without the next sentence, as in "Two rounds. First me, then the team." */
const SHORT_ANSWER = 4;
/** Words of sentences that are one answer. */
const LONGEST_ANSWER = 30;
const MOST_WEIGHT = 12;

const ASKING = '(?:are|can|could|did|do|does|have|is|was|were|will|would)';
/** Questions, also those that a recogniser took for statements, and requests to tell something. */
const QUESTION = new RegExp(
  [
    '\\?$',
    // "What do you make" asks wherever it stands, unlike "what you make".
    `\\b(?:how|what|when|where|who|why)(?: \\w+){0,2} ${ASKING} (?:he|it|she|that|the|they|you|your)\\b`,
    `^(?:(?:and|but|now|oh|okay|so|then|well),? )*${ASKING} (?:he|it|she|that|the|they|you|your)\\b`,
    `^(?:(?:and|but|can you|could you|just|maybe|now|oh|okay|please|right|so|then|well),? )*(?:describe\\b|let(?:['’]s| me)\\b|(?:give|paint|run|take|talk|tell|walk) (?:me|us)\\b)`,
  ].join('|'),
  'i',
);

const FIGURE =
  /\b(?:\d[\d.,]*|(?:twen|thir|for|fif|six|seven|eigh|nine)ty|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|\w+teen|hundred|thousand|million|percent|(?:mon|tues|wednes|thurs|fri|satur|sun)days?|january|february|march|april|june|july|august|september|october|november|december|weeks?|months?|years?|hours?|minutes|tomorrow)\b/gi;

/** How much a text says. */
const weigh = (text: string): number =>
  Math.min(tellingWords(text).size + (text.match(FIGURE)?.length ?? 0), MOST_WEIGHT);

export const countWords = (text: string) => text.split(/\s+/).length;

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

const mainOf = (shares: number[]) => shares.indexOf(Math.max(...shares));

/** Whether a sentence belongs to the answer before it: that one says little alone, or both are short and on one subject. */
const isOneAnswer = (answer: Remark, { text, shares }: Pick<Remark, 'text' | 'shares'>) =>
  answer.weight <= SHORT_ANSWER ||
  (mainOf(answer.shares) === mainOf(shares) && countWords(`${answer.text} ${text}`) <= LONGEST_ANSWER);

/** The talk that was sorted last, since all notes of a meeting are made of the same. */
let last: { talk: string; remarks: Remark[] } | undefined;

/** What was said in a talk, without questions and small talk. Where speakers are not told apart, all count as guests. */
export function remarksOf(meeting: TeamTexts): Remark[] {
  const talk = JSON.stringify([meeting.teamNames, meeting.speechData]);
  if (last?.talk !== talk) last = { talk, remarks: findRemarks(meeting) };
  return last.remarks;
}

function findRemarks(meeting: TeamTexts): Remark[] {
  const sentences = linesOf(meeting).flatMap(({ text: all, ...line }) =>
    splitSentences(all)
      .map((sentence) => sentence.trim())
      .filter((text) => text && text.length <= LONGEST_SENTENCE)
      .map((text) => ({ ...line, text, isQuestion: QUESTION.test(text) })),
  );
  const sorted = sortTalk(sentences);
  const remarks: Remark[] = [];
  let asked: Said | undefined;
  let open: Remark | undefined;
  let distance = 0;
  let chat = 0;
  for (const [place, { line, speaker, text, isQuestion }] of sentences.entries()) {
    const { shares, smallTalk, own } = sorted[place]!;
    if (isQuestion) {
      asked = smallTalk > 0.6 ? undefined : { line, speaker, text };
      chat = smallTalk;
      open = undefined;
      continue;
    }
    if (speaker && asked?.speaker === speaker) asked = undefined;
    const weight = weigh(text);
    const isMore = open?.question && open.speaker === speaker && isOneAnswer(open, { text, shares });
    // A short answer is as much small talk as its question.
    const isChat = asked && weight <= LEAST_WEIGHT && Math.max(chat, smallTalk) > 0.5;
    const isEmpty = !asked && !isMore && weight < LEAST_WEIGHT;
    if (isChat || isEmpty || smallTalk > (asked ? 0.9 : 0.7)) {
      open = undefined;
      continue;
    }
    if (open && isMore) {
      open.text += ` ${text}`;
      open.words = tellingWords(`${open.question} ${open.text}`);
      open.end = place;
      open.smallTalk = Math.min(open.smallTalk, smallTalk);
      open.lines[1] = line;
      open.weight = Math.min(open.weight + weight, MOST_WEIGHT);
    } else {
      const isTeam = meeting.teamNames.includes(speaker);
      const question = asked?.text ?? '';
      distance = asked ? 0 : distance + 1;
      const lines: Remark['lines'] = [asked?.line ?? line, line];
      const words = tellingWords(`${question} ${text}`);
      open = {
        place,
        end: place,
        lines,
        speaker,
        isTeam,
        text,
        question,
        distance,
        words,
        weight,
        shares,
        smallTalk,
        own,
      };
      remarks.push(open);
    }
    asked = undefined;
  }
  return remarks;
}

/**
 * How much a remark is worth in a note. What answers a question comes first, then what is said soon after, and last what
 * has nothing to do with any subject but is merely full of figures.
 */
export function worthOf({ weight, smallTalk, distance, own }: Remark): number {
  const nearness = 1 + 2 / (distance + 1);
  const certainty = distance === 0 ? 1 : Math.min(own + 0.2, 1);
  return (Math.min(weight, 6) + 2) * (1 - smallTalk) * nearness * certainty;
}

/** The remarks that tell most on a subject, in the order in which they were made. */
export const bestOnSubject = (remarks: Remark[], subject: number, most: number): Remark[] =>
  remarks
    .filter(({ shares }) => shares[subject]! > 0.5)
    .sort((a, b) => worthOf(b) - worthOf(a))
    .slice(0, most)
    .sort((a, b) => a.place - b.place);
