import { readFileSync } from 'node:fs';
import { readWeights, writeWeights } from '../learning/learned-file.ts';
import { type WeighedExample, type Weights, weigh } from '../learning/weights.ts';
import { toPlain } from './plain-words.ts';

// What was learned from `wishes.txt` by `learn.ts`. It knows those who ask not to write a thing down by words that no rule foresaw.

export const WISHES_FILE = new URL('./learned.bin', import.meta.url);

/** Groups of words that are told apart by a sentence's length, and how many words each holds. */
const [LONGEST, WORDS_OF_STEP] = [8, 3];

/** Words, pairs and near pairs of a sentence in plain words. */
function tracesOf(plain: string): string[] {
  const words = plain
    .trim()
    .split(' ')
    .map((word) => (/[A-Z]/.test(word) || word.length < 5 ? word : word.replace(/(?:ing|ed|es|s|e)$/, '')));
  const pairs = words.flatMap((word, index) => [
    `${words[index - 1] ?? '^'} ${word}`,
    ...(index > 1 ? [`${words[index - 2]} … ${word}`] : []),
    ...(index > 2 ? [`${words[index - 3]} … … ${word}`] : []),
  ]);
  const length = Math.min(LONGEST, Math.floor(words.length / WORDS_OF_STEP));
  return [...new Set([...words, ...pairs, `${words.at(-1)} $`, `length ${length}`])];
}

/** Marked sentences: "+" stands before those that ask not to write a thing down, or promise it, and "-" before others. */
export const readWishExamples = (): WeighedExample[] =>
  readFileSync(new URL('./wishes.txt', import.meta.url), 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => ({ traces: tracesOf(toPlain(line.slice(2))), wanted: [line.startsWith('+')] }));

export const saveWishes = (weights: Weights, examples: WeighedExample[]): void =>
  writeWeights(WISHES_FILE, [weights], examples);

let known: Weights | undefined;

/** How probable it is that somebody asks with these plain words not to write a thing down. */
export function soundsLikeWish(plain: string): number {
  known ??= readWeights(WISHES_FILE)[0]!;
  return weigh(known, tracesOf(plain))[0]!;
}
