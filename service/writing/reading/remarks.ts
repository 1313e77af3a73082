import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { findCorrections } from '../amounts/mentions.ts';
import { type Sorted, sortTalk } from '../sorting/sort-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { speechOf, type TeamTexts } from './passages.ts';
import { tellingWords } from './telling-words.ts';

/** Sentence of a talk, and who says it. */
export interface Spoken {
  /** Place of its line in the transcript. */
  line: number;
  /** Empty where speakers are not told apart. */
  speaker: string;
  isTeam: boolean;
  text: string;
}

/** Parts of a sentence that recognisers run together, as some write small letters only: "And your notice? 4 weeks." */
export const partSpoken = (text: string): string[] => text.split(/(?<=\p{L}{2}[.?!]) (?=[\p{Ll}\d])/u);

/** Sentence that somebody said, and usually no question. */
export interface Remark extends Omit<Spoken, 'line'>, Pick<Sorted, 'shares' | 'worth'> {
  /** Place of its sentence in the talk. */
  place: number;
  /** Places of its first and last sentence, which differ where somebody corrects themselves. */
  span: [number, number];
  /** The same of the answer to which it belongs. Its other sentences often decide what this one means: "I don't know yet." */
  answer: [number, number];
  /** Words with which it is quoted. */
  length: number;
  /** Places of its first and last line in the transcript, from its question on. */
  lines: [number, number];
  /** Question that it answers. */
  question: string;
  /** Shares of the subjects in that question. */
  asked?: number[];
  /** Telling words of the question and the answer. */
  words: Set<string>;
}

/** Limit for one sentence, in characters. Longer ones lack their punctuation, and are no quotes or values. */
export const LONGEST_SENTENCE = 600;
/** Limit for one quote, in words. */
export const LONGEST_QUOTE = 40;
const SMALL_TALK = subjectAt('Small talk');
/** Least worth of what is no chat, whatever it is about. */
const LEAST_WORTH_OF_CHAT = 0.2;
/** Whether a sentence is surely "Got that", "Good morning" and the like. */
export const isChat = ({ shares, worth }: Pick<Sorted, 'shares' | 'worth'>): boolean =>
  shares[SMALL_TALK]! > 0.9 && worth[0] < LEAST_WORTH_OF_CHAT;

/** Most sentences of a message, as one voice leaves it on a voicemail. Each of them is meant, questions and all. */
const LONGEST_MESSAGE = 12;
const isMessage = (sentences: Spoken[]) =>
  sentences.length <= LONGEST_MESSAGE &&
  new Set(sentences.map(({ speaker, line }) => speaker || line)).size === 1;

/** Lines of a talk. One that breaks off within a sentence goes on in the next. */
function linesOf(meeting: TeamTexts): Spoken[] {
  const lines: Spoken[] = [];
  for (const [line, { speaker, text }] of speechOf(meeting).entries()) {
    const last = lines.at(-1);
    // A recogniser that writes no full stops gives no sentences to be joined.
    const goesOn =
      /^\p{Ll}[^.?!]*[.?!]/u.test(text) && last?.speaker === speaker && !/[.?!…]$/.test(last.text);
    if (last && goesOn && last.text.length + text.length < LONGEST_SENTENCE) last.text += ` ${text}`;
    else lines.push({ line, speaker, isTeam: meeting.teamNames.includes(speaker), text: text.trim() });
  }
  return lines;
}

/** Question whose answer was only guessed, or could not be made out at all. */
interface Unclear extends Pick<Remark, 'question' | 'shares' | 'text'> {
  /** Time of the answer. */
  start: number;
}

interface Talk {
  /** What was said, without questions and small talk. Where speakers are not told apart, all count as guests. */
  remarks: Remark[];
  /** Questions on what matters: neither "How are you?" nor "Sorry?" */
  questions: Remark[];
  /** How surely the subjects of the talk are told, up to 1. Where it is of an unknown kind, each could be several. */
  certainty: number;
  unclear: Unclear[];
  /** All that was said, questions included. */
  sentences: Spoken[];
}

/** The talk that was sorted last, since all notes of a meeting are made of the same. */
let last: (Talk & { text: string }) | undefined;

export function readRemarks(meeting: TeamTexts): Talk {
  const text = JSON.stringify([meeting.teamNames, meeting.speechData]);
  if (last?.text !== text) last = { text, ...sortRemarks(meeting) };
  return last;
}

export const spokenSentences = (meeting: TeamTexts): Spoken[] =>
  linesOf(meeting).flatMap(({ text: all, ...line }) =>
    splitSentences(all)
      .map((sentence) => sentence.trim())
      .filter((text) => text && text.length <= LONGEST_SENTENCE)
      .map((text) => ({ ...line, text })),
  );

/** Fewest sentences by which a talk's kind can be told. */
const FEWEST_SENTENCES = 8;

/** How much likelier the best subject of each sentence is than small talk, for which the unknown is taken. */
function certaintyOf(sorted: Sorted[]): number {
  const telling = sorted.filter(({ worth, isQuestion }) => isQuestion || worth[0] > LEAST_WORTH_OF_CHAT);
  if (telling.length < FEWEST_SENTENCES) return 1;
  const leads = telling.map(({ shares }) => {
    const others = shares.filter((_, subject) => subject !== SMALL_TALK);
    return Math.max(...others) - shares[SMALL_TALK]!;
  });
  return leads.reduce((sum, lead) => sum + lead, 0) / leads.length;
}

function sortRemarks(meeting: TeamTexts): Talk {
  const sentences = spokenSentences(meeting);
  const sorted = sortTalk(sentences);
  const unclear = findUnclear(meeting, sentences, sorted);
  const questions = findQuestions(sentences, sorted);
  const remarks = findRemarks(sentences, sorted);
  return { remarks, questions, certainty: certaintyOf(sorted), unclear, sentences };
}

/** Fewest words of a question that says what it is about. */
const SHORTEST_QUESTION = 4;

const findQuestions = (sentences: Spoken[], sorted: Sorted[]): Remark[] =>
  sentences.flatMap(({ line, ...sentence }, place) => {
    const { shares, worth } = sorted[place]!;
    const isTelling = sentence.text.split(' ').length >= SHORTEST_QUESTION && shares[SMALL_TALK]! < 0.5;
    if (!sentence.text.endsWith('?') || !isTelling) return [];
    const words = tellingWords(sentence.text);
    const span: Remark['span'] = [place, place];
    const at = { place, span, answer: span, length: 0, lines: [line, line] satisfies Remark['lines'] };
    return [{ ...sentence, ...at, question: '', words, shares, worth }];
  });

/** Questions to which nothing but unclear words were said before the next one. */
function findUnclear(meeting: TeamTexts, sentences: Spoken[], sorted: Sorted[]): Unclear[] {
  const lines = speechOf(meeting);
  return sentences.flatMap(({ text: question }, place) => {
    const answer = sentences[place + 1];
    if (!question.endsWith('?') || !answer?.text.includes(UNCLEAR)) return [];
    const { start } = lines[answer.line]!;
    return [{ question, text: '', shares: sorted[place]!.shares, start }];
  });
}

/** Whether two sentences are surely one person's. */
const isOneVoice = (one: Spoken, other: Spoken) =>
  one.line === other.line || (one.speaker !== '' && one.speaker === other.speaker);

/** Last sentences of corrections by the places of their first ones, where one person says all of it in one go. */
function correctionsIn(sentences: Spoken[]): Map<number, number> {
  const ends = new Map<number, number>();
  for (const [first, last] of findCorrections(sentences.map(({ text }) => text))) {
    const isOwn = sentences.slice(first, last + 1).every((one) => isOneVoice(one, sentences[first]!));
    if (isOwn) ends.set(first, Math.max(last, ends.get(first) ?? 0));
  }
  return ends;
}

function findRemarks(sentences: Spoken[], sorted: Sorted[]): Remark[] {
  const corrections = correctionsIn(sentences);
  let toldUntil = -1;
  const isAllMeant = isMessage(sentences);
  let asked: (Spoken & Pick<Sorted, 'shares'> & { answerLine?: number }) | undefined;
  /** Place of the first sentence that one person says in one go, or after a question. */
  let first = 0;
  return sentences.flatMap((sentence, place) => {
    const { shares, worth, ...own } = sorted[place]!;
    const { line, speaker, isTeam, text } = sentence;
    const isQuestion =
      !isAllMeant && (own.isQuestion || (text.endsWith('?') && worth[0] < LEAST_WORTH_OF_CHAT));
    // An answer is somebody else's, and ends with its line, as the next one may be anybody's.
    if (asked && !isQuestion && !(speaker && asked.speaker === speaker)) asked.answerLine ??= line;
    const answered = asked?.answerLine === line ? asked : undefined;
    if (isQuestion) asked = { ...sentence, shares };
    if (isQuestion || sentences[place - 1]?.line !== line) first = isQuestion ? place + 1 : place;
    if (isQuestion || place <= toldUntil || (!isAllMeant && isChat(sorted[place]!))) return [];
    // Half of a correction would say what nobody means.
    toldUntil = corrections.get(place) ?? place;
    const whole = sentences.slice(place, toldUntil + 1).map((one) => one.text);
    const question = answered?.text ?? '';
    const lines: Remark['lines'] = [answered?.line ?? line, line];
    const words = tellingWords(`${question} ${text}`);
    let start = place;
    while (start > first && (question || SPEAKS_OF_LAST.test(sentences[start]!.text))) start--;
    let last = toldUntil;
    while (question && sentences[last + 1]?.line === line && !sorted[last + 1]!.isQuestion) last++;
    return {
      place,
      span: [place, toldUntil],
      answer: [start, last],
      length: Math.min(LONGEST_QUOTE, lengthOf(sentences.slice(start, last + 1))),
      lines,
      speaker,
      isTeam,
      text: whole.join(' '),
      question,
      asked: answered?.shares,
      words,
      shares,
      worth,
    };
  });
}

/** Beginning of a sentence that speaks of whom or what the one before it names. */
const SPEAKS_OF_LAST = /^(?:(?:and|but|so|then),? )?(?:he|her|his|it|its|she|their|they|this)\b/i;

/** How much a remark is worth in a note. */
export const worthOf = ({ worth }: Pick<Remark, 'worth'>): number => worth[1] + worth[2];

/** Least probability with which a remark is worth a place in a note, and how much of it has to be about what that asks for. */
export const [LEAST_WORTH, LEAST_FIT] = [0.15, 0.5] as const;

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

/** Words of some remarks together. */
export const lengthOf = (remarks: { text: string }[]) =>
  remarks.reduce((sum, { text }) => sum + text.split(' ').length, 0);

/** The remarks that are worth most, as many as have room. */
export function chooseBest(remarks: Remark[], mostWords: number): Remark[] {
  let room = mostWords;
  const answers = new Set<number>();
  return remarks
    .toSorted((a, b) => worthOf(b) - worthOf(a))
    .filter(({ answer: [, end], length }) => {
      // Of the same answer, all is quoted together.
      room -= answers.has(end) ? 0 : length;
      answers.add(end);
      return room >= 0;
    });
}
