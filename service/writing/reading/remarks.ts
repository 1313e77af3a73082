import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { isChat, LEAST_WORTH_OF_CHAT, type Sorted, sortTalk } from '../sorting/sort-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { isOneVoice, partTalk, REFERS } from './exchanges.ts';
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

/** What one person says in one go. */
interface Turn extends Pick<Spoken, 'speaker' | 'text'> {
  isQuestion: boolean;
}

/** Question with its answer, or what somebody tells unasked: whole, but for small talk. */
export interface Remark extends Omit<Spoken, 'line'>, Pick<Sorted, 'shares' | 'worth'> {
  /** Places of its first and last sentence in the talk. */
  span: [number, number];
  /** Places of its first and last line in the transcript. */
  lines: [number, number];
  turns: Turn[];
  /** How much any of its sentences is about each subject. `shares` tells what it is about as a whole. */
  mentions: number[];
  /** What was asked, and of what else than questions it consists: `text`. */
  question: string;
  /** Telling words of all of it. */
  words: Set<string>;
}

/** Limit for one sentence, in characters. Longer ones lack their punctuation, and are no quotes or values. */
export const LONGEST_SENTENCE = 600;
const SMALL_TALK = subjectAt('Small talk');
/** Whether a sentence tells hardly anything, whatever it is about. */
const isIdle = ({ shares, worth }: Sorted): boolean =>
  shares[SMALL_TALK]! > 0.5 && worth[0] < LEAST_WORTH_OF_CHAT;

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
  const certainty = certaintyOf(sorted);
  const remarks = findRemarks(sentences, sorted, certainty);
  return { remarks, questions, certainty, unclear, sentences };
}

/** Fewest words of a question that says what it is about. */
const SHORTEST_QUESTION = 4;

const findQuestions = (sentences: Spoken[], sorted: Sorted[]): Remark[] =>
  sentences.flatMap((sentence, place) => {
    const isTelling =
      sentence.text.split(' ').length >= SHORTEST_QUESTION && sorted[place]!.shares[SMALL_TALK]! < 0.5;
    return sentence.text.endsWith('?') && isTelling ? toRemark(sentences, sorted, [place]) : [];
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

/** How much a question tells of what an exchange is about, beside an answer that is worth 1. */
const WEIGHT_OF_QUESTION = 1;

/** What some sentences say together. */
function toRemark(sentences: Spoken[], sorted: Sorted[], places: number[]): Remark {
  const turns: Turn[] = [];
  for (const [at, place] of places.entries()) {
    const sentence = sentences[place]!;
    const before = sentences[places[at - 1] ?? -1];
    const { isQuestion } = sorted[place]!;
    const last = turns.at(-1);
    // Where nobody is named, a question and what follows it are two people's.
    const isSame =
      before && isOneVoice(before, sentence) && (sentence.speaker !== '' || !last?.isQuestion || isQuestion);
    // "They ask for two days. Is that fine?" is a question where it begins, and tells something later.
    const asks = last && (turns.length === 1 ? last.isQuestion || isQuestion : last.isQuestion && isQuestion);
    if (last && isSame) Object.assign(last, { text: `${last.text} ${sentence.text}`, isQuestion: asks });
    else turns.push({ speaker: sentence.speaker, text: sentence.text, isQuestion });
  }
  // Nobody has answered it.
  if (turns.length === 1) turns[0]!.isQuestion = false;
  const told = places.filter((place) => !sorted[place]!.isQuestion);
  const main = (told.length > 0 ? told : places).toSorted(
    (a, b) => worthOf(sorted[b]!) - worthOf(sorted[a]!),
  );
  const { speaker, isTeam } = sentences[main[0]!]!;
  // What was asked tells what its answer is about, too.
  const weightOf = (place: number) =>
    sorted[place]!.isQuestion ? WEIGHT_OF_QUESTION : (worthOf(sorted[place]!) + 0.01) ** 2;
  const sum = places.reduce((all, place) => all + weightOf(place), 0);
  const textOf = (some: number[]) => some.map((place) => sentences[place]!.text).join(' ');
  return {
    speaker,
    isTeam,
    span: [places[0]!, places.at(-1)!],
    lines: [sentences[places[0]!]!.line, sentences[places.at(-1)!]!.line],
    turns,
    question: textOf(places.filter((place) => sorted[place]!.isQuestion)),
    text: textOf(told.length > 0 ? told : places),
    words: tellingWords(textOf(places)),
    mentions: sorted[0]!.shares.map((_, subject) =>
      Math.max(...main.map((place) => sorted[place]!.shares[subject]!)),
    ),
    shares: sorted[0]!.shares.map((_, subject) =>
      places.reduce((all, place) => all + (sorted[place]!.shares[subject]! * weightOf(place)) / sum, 0),
    ),
    worth: [0, 1, 2].map((at) =>
      Math.max(...main.map((place) => sorted[place]!.worth[at]!)),
    ) as Sorted['worth'],
  };
}

/** Share of its subject from which on an answer is understood without its question. */
const CLEAR = 0.8;
/** Somebody or something that does or is something, without which an answer is no sentence of its own. */
const IS_SENTENCE =
  /\b(?:are|had|has|have|he|i|is|my|our|she|there|they|was|we|were)\b|\p{L}['’](?:m|re|s|ve)\b/iu;

/** Somebody whom only the question may name: "How do you want to go on with Yusuf?" "I'd like him to come for a trial day." */
const [NAMES_SOMEBODY, SOMEBODY] = [/\p{L} \p{Lu}\p{Ll}/u, /\b(?:he|her|him|she)\b/i];

/** Whether an answer tells by itself what it does beside its question: "I run payroll", but not "Four weeks." */
function isClear({ shares, question }: Remark, answer: Spoken): boolean {
  const [start = ''] = answer.text.split(/[,.;:!?]/);
  if (!IS_SENTENCE.test(start) || REFERS.test(start)) return false;
  if (NAMES_SOMEBODY.test(question) && SOMEBODY.test(answer.text)) return false;
  const subject = shares.indexOf(Math.max(...shares));
  const [alone] = sortTalk([answer]);
  return alone!.shares[subject]! > CLEAR && alone!.worth[0] > CLEAR;
}

/** Certainty of a talk below which its small talk isn't told surely, and most words of what surely only reacts. */
const [LEAST_SURE, LONGEST_REACTION] = [0.65, 6];

/** Exchanges without the small talk around them. */
function findRemarks(sentences: Spoken[], sorted: Sorted[], certainty: number): Remark[] {
  const isAllMeant = isMessage(sentences);
  return partTalk(sentences, sorted, isAllMeant).flatMap(([first, last]) => {
    const all = Array.from({ length: last - first + 1 }, (_, at) => first + at);
    if (isAllMeant) return toRemark(sentences, sorted, all);
    // Small talk at either end goes, but not the "Yes" to a question. What stands between is needed to understand the rest.
    const isNeeded = (place: number) =>
      !isIdle(sorted[place]!) ||
      (place > first && sorted[place - 1]!.isQuestion && !isIdle(sorted[place - 1]!));
    // What is small talk in an interview may matter in a talk of another kind.
    const mayMatter = (place: number) =>
      certainty < LEAST_SURE && sentences[place]!.text.split(' ').length > LONGEST_REACTION;
    let from = all.findIndex(isNeeded);
    if (from < 0) return [];
    // Nobody's beginning is cut off either, but for "Okay, great."
    while (from > 0) {
      const [before, next] = [all[from - 1]!, all[from]!];
      if (!isOneVoice(sentences[before]!, sentences[next]!)) break;
      if (isChat(sorted[before]!) && !mayMatter(before)) break;
      from--;
    }
    // What was asked belongs to its answer: "You're on the metro extension, right?" "Yes, package three."
    if (from > 0 && sorted[all[from - 1]!]!.isQuestion) from--;
    let to = all.findLastIndex((place) => isNeeded(place) || mayMatter(place));
    // Nobody is cut short: "I have never done that. But yes, I'd find it exciting."
    const { speaker } = sentences[all[to]!]!;
    while (speaker && sentences[all[to + 1] ?? -1]?.speaker === speaker) to++;
    const told = all.slice(from, to + 1);
    // Nobody has answered it.
    while (told.length > 1 && sorted[told.at(-1)!]!.isQuestion) told.pop();
    const isTold = told.some(
      (place) =>
        !sorted[place]!.isQuestion &&
        sorted[place]!.worth[0] > LEAST_WORTH_OF_CHAT &&
        sentences[place]!.text !== UNCLEAR,
    );
    if (!isTold) return [];
    const answer = told.findIndex((place) => !sorted[place]!.isQuestion);
    const isLed = answer > 0 && !isOneVoice(sentences[told[answer - 1]!]!, sentences[told[answer]!]!);
    const whole = toRemark(sentences, sorted, told);
    if (!isLed || !isClear(whole, sentences[told[answer]!]!)) return whole;
    return { ...whole, turns: whole.turns.slice(1) };
  });
}

/** How much a remark is worth in a note. */
export const worthOf = ({ worth }: Pick<Remark, 'worth'>): number => worth[1] + worth[2];

/** Least probability with which a remark is worth a place in a note, and how much of it has to be about what that asks for. */
export const [LEAST_WORTH, LEAST_FIT] = [0.15, 0.4] as const;

/** How much of a remark is about any of some subjects, up to 1. */
export const shareOf = ({ shares }: Pick<Remark, 'shares'>, subjects: Iterable<number>): number =>
  [...subjects].reduce((sum, subject) => sum + shares[subject]!, 0);

/** The remarks that tell most on some subjects, in the order in which they were made. */
export const bestOnSubjects = (remarks: Remark[], subjects: Set<number>, most: number): Remark[] =>
  remarks
    .filter((remark) => shareOf(remark, subjects) > 0.5)
    .sort((a, b) => worthOf(b) - worthOf(a))
    .slice(0, most)
    .sort((a, b) => a.span[0] - b.span[0]);

/** Words of some remarks together. */
export const lengthOf = (remarks: { text: string }[]) =>
  remarks.reduce((sum, { text }) => sum + text.split(' ').length, 0);

/** The remarks that are worth most, as many as have room. */
export function chooseBest(remarks: Remark[], mostWords: number): Remark[] {
  let room = mostWords;
  return remarks
    .toSorted((a, b) => worthOf(b) - worthOf(a))
    .filter(({ turns }) => {
      room -= lengthOf(turns);
      return room >= 0;
    });
}
