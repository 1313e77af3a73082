import { readFileSync } from 'node:fs';
import { splitSentences } from '../../texts/html.ts';
import { writeWeights } from '../learning/learned-file.ts';
import { makeRandom } from '../learning/random.ts';
import { learnWeights, type WeighedExample, type Weights } from '../learning/weights.ts';
import { readMarked } from '../sorting/marked.ts';
import { readValueTalks } from '../values/marked-talks.ts';
import { AT_ONCE, partsIn, tracesOf, WAYS_FILE, wordsIn } from './find-requests.ts';

// Learns how people ask not to write something down, which takes less than a minute: `npx node service/writing/unwritten/learn.ts`.
//
// In `ways.txt`, "+" stands before what asks for it or promises it, and "-" before what only sounds like it. "(this|that)" is one
// of several words, and "{TOPIC}" one of those that stand behind "TOPIC =". What else people say comes from the marked talks.

/** How often a line is learned that stands for many sentences, and one that stands for itself. */
const [MANY, FEW] = [30, 3];

interface Way {
  text: string;
  isRequest: boolean;
}

/** Sentences that the lines of `ways.txt` stand for, some of each. */
function readWays(): Way[] {
  const random = makeRandom();
  const choose = (choices: string[]) => choices[Math.floor(random() * choices.length)]!;
  const lines = readFileSync(new URL('./ways.txt', import.meta.url), 'utf8')
    .split('\n')
    .filter(Boolean);
  const lists = new Map(
    lines.flatMap((line): [string, string[]][] => {
      const [, name, choices] = /^([A-Z]+) = (.*)$/.exec(line) ?? [];
      return name ? [[name, choices!.split(' | ')]] : [];
    }),
  );
  const speak = (line: string): string => {
    const text = line
      .replace(/\{([A-Z]+)\}/g, (_, name) => choose(lists.get(name)!))
      .replace(/\(([^(){}]*)\)/g, (_, choices) => choose(choices.split('|')));
    return text === line ? line.replace(/\s+/g, ' ').replace(/ (?=[.,?'])/g, '') : speak(text);
  };
  return lines
    .filter((line) => /^[+-]/.test(line))
    .flatMap((line) =>
      Array.from({ length: /[({]/.test(line) ? MANY : FEW }, () => ({
        text: speak(line.slice(1)).replace(/^[ ,]+/, ''),
        isRequest: line.startsWith('+'),
      })),
    );
}

const toExample = (words: string[], isRequest: boolean): WeighedExample => ({
  traces: tracesOf(words),
  wanted: [isRequest],
});

/** Requests, and what only sounds like them. */
export const readWayExamples = (): WeighedExample[] =>
  readWays().flatMap(({ text, isRequest }) =>
    isRequest ? [toExample(wordsIn(text), true)] : partsIn(text).map((words) => toExample(words, false)),
  );

/** What people say in the marked talks, as far as nobody asks for it. */
function readOthers(requests: Set<string>): string[] {
  const marked = readMarked(new URL('../sorting/talks/', import.meta.url));
  const values = readValueTalks(new URL('../values/talks/', import.meta.url));
  const texts = new Set([
    ...marked.flatMap(({ sentences }) => sentences.map(({ text }) => text)),
    ...values.flatMap(({ lines }) => lines.flatMap(({ text }) => splitSentences(text))),
  ]);
  return [...texts].filter((text) => !requests.has(text));
}

/** Share of the short requests that are learned once more within a longer sentence, as people mostly say them. */
const WITHIN = 0.5;
const LINKS = [',', 'and', 'but', 'so', 'because'];

/** Requests with other words before and after them, as many as are weighed at once. */
function surround(requests: string[], others: string[]): WeighedExample[] {
  const random = makeRandom();
  const choose = <One>(all: One[]): One => all[Math.floor(random() * all.length)]!;
  return requests.flatMap((text) => {
    const words = wordsIn(text);
    const room = AT_ONCE - words.length - 1;
    if (room < 1 || random() > WITHIN) return [];
    const before = Math.floor(random() * (room + 1));
    const first = before > 0 ? [...wordsIn(choose(others)).slice(-before), choose(LINKS)] : [];
    return [toExample([...first, ...words, ...wordsIn(choose(others))].slice(0, AT_ONCE), true)];
  });
}

/** Least weight of a trace that is worth keeping. Most are of words that speak neither for a request nor against it. */
const LEAST = 0.4;

function prune({ outputs, places, values }: Weights): Weights {
  const kept = [...places].filter(([, place]) => Math.abs(values[place]!) >= LEAST);
  return {
    outputs,
    places: new Map(kept.map(([trace], index) => [trace, index + 1])),
    values: Float32Array.of(values[0]!, ...kept.map(([, place]) => values[place]!)),
  };
}

if (import.meta.main) {
  const examples = readWayExamples();
  const requests = readWays().flatMap(({ text, isRequest }) => (isRequest ? [text] : []));
  const others = readOthers(new Set(requests));
  const said = others.flatMap(partsIn).map((words) => toExample(words, false));
  const learned = learnWeights([...examples, ...said, ...surround(requests, others)], 3);
  writeWeights(WAYS_FILE, [prune(learned)], examples);
}
