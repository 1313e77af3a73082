import { type MemoryNetwork, readWithMemory, type WordTrail } from '../learning/memory-network.ts';
import { read, type Trail } from '../learning/network.ts';
import { tracesIn } from '../learning/traces.ts';
import { wordsIn } from '../learning/word-vectors.ts';
import { readCategoryNetwork, readTalkNetwork } from './knowledge.ts';
import { type Side, SUBJECTS, subjectAt, withKin } from './subjects.ts';

/** What the network of talks puts out: how well each subject suits, and then more, by its place behind them. */
export const TALK_OUTPUTS = SUBJECTS.length + 6;
export const [ANY_WORTH, MUCH_WORTH, MOST_WORTH, QUESTION, TIE, PRIVATE] = [0, 1, 2, 3, 4, 5].map(
  (at) => SUBJECTS.length + at,
) as [number, number, number, number, number, number];

/** Sentence of a talk, with the place of its line in the transcript. */
export interface Sentence {
  line: number;
  text: string;
  /** Empty where voices are not told apart. */
  speaker?: string;
  isTeam?: boolean;
}

/** Places from the start and the end, and lengths in fours of words, that are told apart. */
const [FURTHEST, LONGEST] = [5, 6];
/** Most sentences of an excerpt, in which people neither greet each other nor part. */
const LONGEST_EXCERPT = 10;

export function trailsOfTalk(sentences: Sentence[]): WordTrail[] {
  const isTeamKnown = sentences.some(({ isTeam }) => isTeam);
  return sentences.map(({ line, text, speaker, isTeam }, index) => {
    const traces = [...tracesIn(text), `length ${Math.min(Math.floor(text.split(' ').length / 4), LONGEST)}`];
    const before = sentences[index - 1];
    if (line !== before?.line) traces.push('new line');
    if (speaker && before) traces.push(speaker === before.speaker ? 'same voice' : 'other voice');
    if (speaker && isTeamKnown) traces.push(isTeam ? 'by the team' : 'by a guest');
    if (sentences.length > LONGEST_EXCERPT) {
      traces.push(`start ${Math.min(index, FURTHEST)}`);
      traces.push(`end ${Math.min(sentences.length - 1 - index, FURTHEST)}`);
    }
    return { traces, words: wordsIn(text) };
  });
}

/** Limit for reading a title or a prompt, in characters. */
const LONGEST_TITLE = 2000;

/** Traces of a category, or of a question. In talks of another side, the same words ask for other things. */
export function trailOfCategory(name: string, prompt: string, side?: Side): Trail {
  const [title, text] = [name, prompt].map((part) => part.slice(0, LONGEST_TITLE)) as [string, string];
  const all = tracesIn(`${title} ${text}`);
  const ofSide = side ? [`side: ${side}`, ...all.map((trace) => `${side}: ${trace}`)] : [];
  return { traces: [...tracesIn(title, 'title: '), ...tracesIn(text, 'prompt: '), ...all, ...ofSide] };
}

/** Probability that stands for what a network puts out. */
export const toProbability = (output: number) => 1 / (1 + Math.exp(-output));

/** Shares of the subjects, together 1. */
export function toShares(outputs: Float32Array): number[] {
  const own = [...outputs.subarray(0, SUBJECTS.length)];
  const most = Math.max(...own);
  const powers = own.map((output) => Math.exp(output - most));
  const sum = powers.reduce((all, power) => all + power, 0);
  return powers.map((power) => power / sum);
}

/** Words without which nothing is a question, not even where a recogniser left out the mark. */
const ASKS =
  /\?$|\b(?:how|what|when|where|which|who|why|describe|give|let|run|take|talk|tell|walk)\b|(?:^|[,;] |\b(?:and|but|or|so) )(?:are|can|could|did|do|does|had|has|have|is|was|were|will|would) (?:he|it|she|that|the|there|they|this|you|your)\b/i;

export interface Sorted {
  /** Share of each subject, in the order of `SUBJECTS`; together 1. */
  shares: number[];
  /** How probable it is that a note may hold the sentence, that it should, and that nobody would leave it out. */
  worth: [some: number, much: number, most: number];
  isQuestion: boolean;
  /** How probable it is that nobody understands the sentence as it was meant without the one before. */
  tie: number;
  /** How probable it is that a candidate's profile mustn't tell it to a client. */
  secrecy: number;
}

const SMALL_TALK = subjectAt('Small talk');
/** Least worth of what is no chat, whatever it is about. */
export const LEAST_WORTH_OF_CHAT = 0.2;
/** Whether a sentence is surely "Got that", "Good morning" and the like. */
export const isChat = ({ shares, worth }: Pick<Sorted, 'shares' | 'worth'>): boolean =>
  shares[SMALL_TALK]! > 0.9 && worth[0] < LEAST_WORTH_OF_CHAT;

/** Whether a sentence tells hardly anything, whatever it is about. */
export const isIdle = ({ shares, worth }: Sorted): boolean =>
  shares[SMALL_TALK]! > 0.5 && worth[0] < LEAST_WORTH_OF_CHAT;

/** Tells of each sentence of a talk what it is about, and how much a note needs it. */
export const sortTalk = (sentences: Sentence[]): Sorted[] => sortBy(readTalkNetwork(), sentences);

/** The same, as a network has learned it. */
export function sortBy(network: MemoryNetwork, sentences: Sentence[]): Sorted[] {
  const outputs = readWithMemory(network, trailsOfTalk(sentences));
  return sentences.map(({ text }, index) => {
    const own = outputs.subarray(index * TALK_OUTPUTS, (index + 1) * TALK_OUTPUTS);
    const chance = (place: number) => toProbability(own[place]!);
    return {
      shares: toShares(own),
      worth: [chance(ANY_WORTH), chance(MUCH_WORTH), chance(MOST_WORTH)],
      isQuestion: chance(QUESTION) > 0.5 && ASKS.test(text),
      tie: chance(TIE),
      secrecy: chance(PRIVATE),
    };
  });
}

/** What a title with its prompt asks for: how probable each subject is, and how probable that all of the talk is meant. */
export function readCategory(
  name: string,
  prompt = '',
  side?: Side,
): { subjects: number[]; overview: number } {
  const chances = [...read(readCategoryNetwork(), [trailOfCategory(name, prompt, side)])].map(toProbability);
  return { subjects: chances.slice(0, SUBJECTS.length), overview: chances[SUBJECTS.length]! };
}

/** Subjects that a title or a question asks for, and those that tell of them, each with how much it counts. */
export function askedSubjects(text: string): Map<number, number> {
  const { subjects } = readCategory(text);
  const likeliest = Math.max(...subjects);
  const isAsked = (chance: number) => chance > 0.5 || (chance === likeliest && chance > 0.25);
  const asked = subjects.flatMap((chance, place) => (isAsked(chance) ? [place] : []));
  return withKin(asked);
}
