import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { isChat, isIdle, LEAST_WORTH_OF_CHAT, type Sorted, sortTalk } from '../sorting/sort-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { isOneVoice, partTalk } from './exchanges.ts';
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
export interface Turn extends Pick<Spoken, 'speaker' | 'text'> {
  isQuestion: boolean;
}

/** Question with its answer, or what somebody tells unasked: whole, but for small talk. */
export interface Remark extends Omit<Spoken, 'line'>, Pick<Sorted, 'shares' | 'worth'> {
  /** Places of its first and last sentence in the talk. */
  span: [number, number];
  /** Places of its first and last line in the transcript. */
  lines: [number, number];
  turns: Turn[];
  /** Whether its answer can be understood without the question. */
  isClear: boolean;
  /** How probable it is that a candidate's profile mustn't tell any of it to a client. */
  secrecy: number;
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
interface Unclear {
  /** Place of the question among all sentences. */
  place: number;
  /** Time of the answer. */
  start: number;
}

export interface Talk {
  /** What was said, without questions and small talk. Where speakers are not told apart, all count as guests. */
  remarks: Remark[];
  /** Questions on what matters: neither "How are you?" nor "Sorry?" */
  questions: Remark[];
  /** How surely the subjects of the talk are told, up to 1. Where it is of an unknown kind, each could be several. */
  certainty: number;
  unclear: Unclear[];
  /** Whether it is a message, each sentence of which is meant. */
  isMessage: boolean;
  /** All that was said, questions included, and how it is read. */
  sentences: Spoken[];
  sorted: Sorted[];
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

/** Fewest words of a question that says what it is about. */
const SHORTEST_QUESTION = 4;

/** How surely people ask on subjects that are known. Those of other talks have questions of their own. */
function certaintyOf(sentences: Spoken[], sorted: Sorted[]): number {
  const asked = sorted.filter(
    ({ isQuestion }, place) => isQuestion && sentences[place]!.text.split(' ').length >= SHORTEST_QUESTION,
  );
  if (asked.length === 0) return 1;
  const sure = asked.map(({ shares }) => Math.max(...shares.toSpliced(SMALL_TALK, 1)));
  return sure.reduce((sum, share) => sum + share, 0) / sure.length;
}

function sortRemarks(meeting: TeamTexts): Talk {
  const sentences = spokenSentences(meeting);
  const sorted = sortTalk(sentences);
  const unclear = findUnclear(meeting, sentences);
  const questions = findQuestions(sentences, sorted);
  const certainty = certaintyOf(sentences, sorted);
  const remarks = findRemarks(sentences, sorted, certainty);
  return {
    remarks,
    questions,
    certainty,
    unclear,
    isMessage: isMessage(sentences),
    sentences,
    sorted,
  };
}

const findQuestions = (sentences: Spoken[], sorted: Sorted[]): Remark[] =>
  sentences.flatMap((sentence, place) => {
    const isTelling =
      sentence.text.split(' ').length >= SHORTEST_QUESTION && sorted[place]!.shares[SMALL_TALK]! < 0.5;
    return sentence.text.endsWith('?') && isTelling ? toRemark(sentences, sorted, [place]) : [];
  });

/** Questions to which nothing but unclear words were said before the next one. */
function findUnclear(meeting: TeamTexts, sentences: Spoken[]): Unclear[] {
  const lines = speechOf(meeting);
  return sentences.flatMap(({ text: question }, place) => {
    const answer = sentences[place + 1];
    if (!question.endsWith('?') || !answer?.text.includes(UNCLEAR)) return [];
    const { start } = lines[answer.line]!;
    return [{ place, start }];
  });
}

/** How much a question tells of what an exchange is about, beside an answer that is worth 1. */
const WEIGHT_OF_QUESTION = 1;

/** Least worth of a sentence that tells something by itself, and doesn't only lead to a question. */
const TELLING = 0.5;

/** Some sentences of a talk by who says them. */
function turnsOf(sentences: Spoken[], sorted: Sorted[], places: number[]): Turn[] {
  const isQuestion = (place: number) => sorted[place]!.isQuestion;
  const turns: number[][] = [];
  for (const place of places) {
    const last = turns.at(-1);
    const before = last?.at(-1);
    // Where nobody is named, a question and what follows it are two people's.
    const isSame =
      before !== undefined &&
      isOneVoice(sentences[before]!, sentences[place]!) &&
      (sentences[place]!.speaker !== '' || !isQuestion(before) || isQuestion(place));
    if (isSame) last!.push(place);
    else turns.push([place]);
  }
  return turns.map((own, at) => {
    // "I've got your CV here" leads to a question, while "I'll ring him tomorrow. Anything else?" tells something.
    const isTelling = own.some(
      (place) => !isQuestion(place) && (at > 0 || sorted[place]!.worth[0] > TELLING),
    );
    return {
      speaker: sentences[own[0]!]!.speaker,
      text: own.map((place) => sentences[place]!.text).join(' '),
      // Nobody has answered the only one.
      isQuestion: turns.length > 1 && own.some(isQuestion) && !isTelling,
    };
  });
}

/** Chance of a tie below which an answer is surely understood without its question. */
const LEAST_TIED = 0.2;

/** What some sentences say together. */
export function toRemark(sentences: Spoken[], sorted: Sorted[], places: number[]): Remark {
  const told = places.filter((place) => !sorted[place]!.isQuestion);
  const main = (told.length > 0 ? told : places).toSorted(
    (a, b) => worthOf(sorted[b]!) - worthOf(sorted[a]!),
  );
  // What a recruiter adds to their own question tells nothing of them.
  const byGuest = main.find((place) => !sentences[place]!.isTeam && sorted[place]!.worth[0] > TELLING);
  const { speaker, isTeam } = sentences[byGuest ?? main[0]!]!;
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
    turns: turnsOf(sentences, sorted, places),
    isClear: told.length > 0 && sorted[told[0]!]!.tie < LEAST_TIED,
    secrecy: Math.max(...places.map((place) => sorted[place]!.secrecy)),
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

/** Certainty of a talk below which its small talk isn't told surely. */
const LEAST_SURE = 0.65;

/** Exchanges without the small talk around them. */
function findRemarks(sentences: Spoken[], sorted: Sorted[], certainty: number): Remark[] {
  // What is small talk in an interview may matter in a talk of another kind, but for "Great."
  const mayMatter = (place: number) => certainty < LEAST_SURE && sentences[place]!.text.includes(' ');
  /** Whether a sentence answers what matters, were it only by "Yes." */
  const answers = (place: number) => sorted[place - 1]?.isQuestion && !isIdle(sorted[place - 1]!);
  const isMadeOut = (place: number) => sentences[place]!.text !== UNCLEAR;
  const isNeeded = (place: number) =>
    answers(place) || (isMadeOut(place) && (!isIdle(sorted[place]!) || mayMatter(place)));

  /** An exchange without small talk at either end. What stands between is needed to understand the rest: "Don't write that down." */
  function withoutChat(all: number[]): number[] {
    let from = all.findIndex(isNeeded);
    if (from < 0) return [];
    // Nobody's beginning is cut off either, but for "Okay, great."
    const isBegun = () => isOneVoice(sentences[all[from - 1]!]!, sentences[all[from]!]!);
    while (from > 0 && isBegun() && !isChat(sorted[all[from - 1]!]!)) from--;
    // What was asked belongs to its answer: "You're on the metro extension, right?" "Yes, package three."
    if (from > 0 && sorted[all[from - 1]!]!.isQuestion) from--;
    let to = all.findLastIndex(isNeeded);
    // Nobody is cut short: "I have never done that. But yes, I'd find it exciting."
    const { speaker } = sentences[all[to]!]!;
    while (speaker && sentences[all[to + 1] ?? -1]?.speaker === speaker) to++;
    // Nobody has answered it, whatever its asker added: "How long would you stay? They'll want to know."
    const isAnswer = (place: number, asked: number) =>
      !sorted[place]!.isQuestion &&
      (sorted[place]!.worth[0] > TELLING || !isOneVoice(sentences[place]!, sentences[asked]!));
    for (let at = to; at > from; at--) {
      const asked = all[at]!;
      const isOpen =
        sorted[asked]!.isQuestion && !all.slice(at, to + 1).some((place) => isAnswer(place, asked));
      if (isOpen) to = at - 1;
    }
    return all.slice(from, to + 1);
  }

  const tells = (place: number) =>
    !sorted[place]!.isQuestion && sorted[place]!.worth[0] > LEAST_WORTH_OF_CHAT && isMadeOut(place);
  if (isMessage(sentences)) return [toRemark(sentences, sorted, [...sentences.keys()])];
  return partTalk(sentences, sorted).flatMap((all) => {
    const told = withoutChat(all);
    return told.some(tells) ? [toRemark(sentences, sorted, told)] : [];
  });
}

/** How much a remark is worth in a note. */
export const worthOf = ({ worth }: Pick<Remark, 'worth'>): number => worth[1] + worth[2];

/** How much of a remark is about any of some subjects, up to 1. */
export const shareOf = ({ shares }: Pick<Remark, 'shares'>, subjects: Iterable<number>): number =>
  [...subjects].reduce((sum, subject) => sum + shares[subject]!, 0);

const inOrder = (a: Remark, b: Remark) => a.span[0] - b.span[0];

/** The remarks that tell most on some subjects, in the order in which they were made. */
export const bestOnSubjects = (remarks: Remark[], subjects: Set<number>, most: number): Remark[] =>
  remarks
    .filter((remark) => shareOf(remark, subjects) > 0.5)
    .sort((a, b) => worthOf(b) - worthOf(a))
    .slice(0, most)
    .sort(inOrder);

/** Words of some remarks together. */
export const lengthOf = (remarks: { text: string }[]) =>
  remarks.reduce((sum, { text }) => sum + text.split(' ').length, 0);

/** The remarks that are worth most, as many as have room, in the order in which they were made. */
export function chooseBest(remarks: Remark[], mostWords: number): Remark[] {
  let room = mostWords;
  return remarks
    .toSorted((a, b) => worthOf(b) - worthOf(a))
    .filter(({ turns }) => {
      const length = lengthOf(turns);
      if (length > room) return false;
      room -= length;
      return true;
    })
    .sort(inOrder);
}
