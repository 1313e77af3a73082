import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { splitSentences } from '../../texts/html.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import { readWeights } from '../learning/learned-file.ts';
import { type Weights, weigh } from '../learning/weights.ts';
import { keepSentences, partSpoken, type TalkSentence } from '../reading/talk-sentences.ts';

// Who asks not to write something down, as in "Could you leave that off?", or promises it. Nothing here decides what is meant:
// somebody looks at what was written before it goes anywhere. How people ask was learned from `ways.txt` by `learn.ts`.

export const WAYS_FILE = new URL('./learned.bin', import.meta.url);

/** Words that mean much the same where somebody asks for it. */
const ALIKE = new Map(
  Object.entries({
    TEXT: 'book books computer crm cv database document documentation documents email feedback file files form log minutes note notebook notepad notes paper papers paperwork profile protocol record recording records report reports spreadsheet summary system tape transcript writing',
    WRITE:
      'add added adding document documented documenting enter entered entering include included including jot jotted jotting logged logging mention mentioned mentioning minuted noted noting pop put putting quote quoted quoting recorded register registered save saved saving scribble scribbling stick type typed typing write writes written wrote',
    OMIT: 'bin cross cut delete deleted ditch drop edit erase erased keep keeping kept leave leaving left lose omit omitted redact remove removed rub scrap scratch scrub skip strike take wipe',
    NOT: 'never no nobody none not nothing without',
    THAT: 'any bit detail it one part piece stuff that these thing this those',
    TELL: 'forward pass repeat say share spread tell',
    US: 'myself ourselves us yourself',
  }).flatMap(([kind, words]) => words.split(' ').map((word): [string, string] => [word, kind])),
);

/** Words of a text and its signs, with short forms written out, also where a recogniser writes them without signs. */
export const wordsIn = (text: string): string[] =>
  text
    .toLowerCase()
    .replace(/[’‘]/g, "'")
    .replace(
      /\b(ca|wo|do|does|did|is|are|was|were|have|has|had|would|could|should|must|need|ai)n'?t\b/g,
      '$1 not',
    )
    .replace(/\bcannot\b/g, 'can not')
    .match(/[a-z']+|\d+|[,?]/g) ?? [];

/** Words beside each other and near each other. */
const neighboursIn = (words: string[]): string[] => [
  ...words.flatMap((word, at) => [
    word,
    `${words[at - 1] ?? '^'} ${word}`,
    ...(at > 1 ? [`${words[at - 2]} … ${word}`, words.slice(at - 2, at + 1).join(' ')] : []),
    ...(at > 2 ? [`${words[at - 3]} … … ${word}`] : []),
  ]),
  `${words.at(-1)} $`,
];

export const tracesOf = (words: string[]): string[] => [
  ...new Set([...neighboursIn(words), ...neighboursIn(words.map((word) => ALIKE.get(word) ?? word))]),
];

/** Number of words that are weighed at once, and from one time to the next: a request is often part of a long sentence. */
export const AT_ONCE = 12;
const STEP = 4;

/** Words of a text, as many as are weighed at once. */
export function partsIn(text: string): string[][] {
  const words = wordsIn(text);
  const count = Math.max(0, Math.ceil((words.length - AT_ONCE) / STEP)) + 1;
  return Array.from({ length: count }, (_, part) => words.slice(part * STEP, part * STEP + AT_ONCE));
}

let known: Weights | undefined;

/** Least probability of a request, and of one that is left out. */
const [LEAST, SURE] = [0.6, 0.85];

/** Whether somebody asks with these words not to write something down, or promises it. */
function isRequest(text: string, least = LEAST): boolean {
  known ??= readWeights(WAYS_FILE)[0]!;
  return partsIn(text).some((words) => weigh(known!, tracesOf(words))[0]! > least);
}

/** Words without any sign that were said in one breath are parted, so that not all of them are left out. */
const LONGEST_BREATH = 20;
const partBreath = (text: string): string[] =>
  /[.,;?!]/.test(text.slice(0, -1)) || text.split(' ').length <= LONGEST_BREATH
    ? [text]
    : text.split(/ (?=(?:and|anyway|but|okay|so|then|yeah) )/i);

const breathsOf = (lines: TranscriptSegment[]): TalkSentence[] =>
  lines.flatMap((segment, line) =>
    wasSaid(segment)
      ? splitSentences(segment.text)
          .flatMap(partSpoken)
          .flatMap(partBreath)
          .map((text) => ({ line, text }))
      : [],
  );

/** Whether somebody asks in a talk not to write something down. */
export const holdsRequest = (lines: TranscriptSegment[]): boolean =>
  breathsOf(lines).some(({ text }) => isRequest(text));

interface Parted {
  /** Talk and guessed lines, without the sentences that surely ask for it: these often tell what it is. */
  speechData: TranscriptSegment[];
  guesses: TranscriptSegment[];
  /** Lines in which somebody asks for it. */
  asked: TranscriptSegment[];
}

/** Parts the requests not to write something down from a talk, and from its lines that were only guessed. */
export function partRequests(lines: TranscriptSegment[], guesses: TranscriptSegment[] = []): Parted {
  const breaths = breathsOf(lines);
  const asking = breaths.filter(({ text }) => isRequest(text));
  const sure = new Set(asking.filter(({ text }) => isRequest(text, SURE)));
  const guessed = new Set(guesses.filter((line) => holdsRequest([line])));
  return {
    speechData: sure.size > 0 ? keepSentences(lines, breaths, (place) => !sure.has(breaths[place]!)) : lines,
    guesses: guesses.filter((line) => !guessed.has(line)),
    asked: [...new Set(asking.map(({ line }) => lines[line]!)), ...guessed].sort((a, b) => a.start - b.start),
  };
}
