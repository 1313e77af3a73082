/*
 * Turns marked job descriptions, other documents and lists of phrases into examples, learns
 * weights from them and writes the weights down. Phrases come first, as the headings learned from
 * them go into `readPieces`, which cuts the texts into the pieces that become examples.
 * `readLessons` gathers all this for two users: `readJobExamples` hands it out as one flat list,
 * and the script at the end learns and counts mistakes part by part before it learns from all
 * texts. Weights travel as a tuple of headings, pieces, documents and titles, and are taken out by
 * position.
 */
import { readFileSync } from 'node:fs';
import { type Line, readDocument } from '../../texts/read-document.ts';
import { writeWeights } from '../learning/learned-file.ts';
import { makeRandom } from '../learning/random.ts';
import { tracesIn } from '../learning/traces.ts';
import { learnWeights, type WeighedExample } from '../learning/weights.ts';
import { makeTracer, type Piece, readPieces } from './job-pieces.ts';
import { chooseTitle, findTitles } from './job-title.ts';
import { isHeadingFor, JOBS_FILE, type JobWeights, sortJob, tracesOfAll } from './sort-job.ts';

// Learns what job descriptions say of tasks and requirements, from the marked ones in `jobs`, which takes seconds:
// `npx node service/writing/meeting-types/learn-jobs.ts`. It also shows what is sorted wrongly in each part of them by what was
// learned from the others.

type Kind = 'task' | 'requirement' | undefined;
interface Marked {
  title: string;
  lines: Line[];
  kindOf: (text: string) => Kind;
}

const read = (name: string) => readFileSync(new URL(`./jobs/${name}.txt`, import.meta.url), 'utf8');

/**
 * The words after a mark are only looked at, not consumed, so another mark within these 24
 * characters is still found. They end before a tab, a bar or a line break.
 */
const MARK = /<([tr])>(?=([^\t|\n]{3,24}))/g;
async function readMarked(text: string): Promise<Marked> {
  const [title = '', ...rest] = text.split('\n');
  const marked = rest.join('\n');
  // Marks are taken out before reading, so that examples have the same form as real documents. The
  // words after each mark have to find its piece again.
  const found = await readDocument(new TextEncoder().encode(marked.replace(/<[tr]>/g, '')));
  // Where a second mark follows closely, "draw shoes, <r>know" is cut back to "draw shoes".
  const marks = [...marked.matchAll(MARK)].map(([, kind, words = '']) => ({
    kind: kind === 't' ? ('task' as const) : ('requirement' as const),
    start: words.replace(/,? *<.*/, '').trim(),
  }));
  return {
    title,
    lines: 'lines' in found ? found.lines : [],
    // A start of up to 24 characters may end within a word, so a piece only has to begin with it.
    // The other case is a start such as "Draw shoes," whose piece has lost the comma. If several
    // marks fit, the first in the text counts.
    kindOf: (words) => marks.find(({ start }) => words.startsWith(start) || start === `${words},`)?.kind,
  };
}
/**
 * Texts begin at lines with "===", and what precedes the first of them is dropped. "=== Cook"
 * leaves "Cook" as the first line, which `readMarked` takes as the title.
 */
const readAll = (name: string) =>
  Promise.all(
    read(name)
      .split(/^=== ?/m)
      .slice(1)
      .map(readMarked),
  );

const tracesOf = await makeTracer();
/**
 * Two answers are learned at once, the task first, and readers of the weights count on that order.
 * A piece without a mark wants neither and serves as a counterexample.
 */
const toExample = (piece: Piece, kind: Kind): WeighedExample => ({
  traces: tracesOf(piece),
  wanted: [kind === 'task', kind === 'requirement'],
});

const ROUNDS = 6;

/** Headings and texts of each kind, by themselves and put together at random. */
function readPhrases() {
  const phrases = read('phrases')
    .split(/^# /m)
    .slice(1)
    .map((part) => {
      const [name, ...lines] = part.trim().split('\n');
      const headings = lines.filter((line) => line.startsWith('> ')).map((line) => line.slice(2));
      const kind: Kind = name === 'tasks' ? 'task' : name === 'requirements' ? 'requirement' : undefined;
      return { kind, headings, texts: lines.filter((line) => !line.startsWith('> ')) };
    });
  const random = makeRandom(1);
  const choose = <T>(all: T[]) => all[Math.floor(random() * all.length)]!;
  const composed = Array.from({ length: ROUNDS }, () => phrases)
    .flat()
    .flatMap(({ kind, headings, texts }) =>
      texts.map((text) => {
        // About 20 % of the texts get no heading, 48 % (0.8 × 0.6) have it above them and 32 %
        // (0.8 × 0.4) as a label. It is never both.
        const above = random() < 0.8 ? choose(headings) : '';
        const isLabel = random() < 0.4;
        // A text that begins with a pronoun is always a sentence. For others "item" stands twice
        // in the list, so it comes up in half of the cases.
        const as = /^(?:He|I|It|She|The|They|We|You) /.test(text)
          ? 'sentence'
          : choose(['cell', 'item', 'item', 'sentence'] as const);
        return toExample(
          { text, kind: as, heading: isLabel ? '' : above, label: isLabel ? above : '', group: '' },
          kind,
        );
      }),
    );
  // What stands in few examples isn't learned, so each of these headings counts several times.
  const headings = Array.from({ length: 3 }, () => phrases)
    .flat()
    .flatMap((one) => [
      ...one.headings.map((text) => ({ traces: tracesIn(text), wanted: [true] })),
      ...one.texts.map((text) => ({ traces: tracesIn(text), wanted: [false] })),
    ]);
  return { composed, headings };
}

/**
 * Case is ignored because `cleanTitle` changes it: "SHOE DESIGNER" becomes "Shoe Designer".
 */
const isSame = (title: string, other: string) => title.toLowerCase() === other.toLowerCase();

/** All that is learned: from phrases, and then from texts, whose pieces are found by the headings that were learned. */
async function readLessons() {
  const { composed, headings: phrases } = readPhrases();
  const headings = learnWeights(phrases, 3);
  const jobs = await readAll('jobs');
  const others = await readAll('others');
  const texts = [...jobs, ...others].map((text, index) => {
    // Holds only as long as the jobs come first in the joined list.
    const isJob = index < jobs.length;
    return {
      ...text,
      isJob,
      pieces: readPieces(text.lines, isHeadingFor(headings)).map((piece) =>
        toExample(piece, text.kindOf(piece.text)),
      ),
      document: { traces: tracesOfAll(text.lines), wanted: [isJob] },
      titles: isJob
        ? findTitles(text.lines).map(({ title, traces }) => ({ traces, wanted: [isSame(title, text.title)] }))
        : [],
    };
  });
  return { phrases, headings, composed, texts };
}

/** All examples, as they are learned. */
export async function readJobExamples(): Promise<WeighedExample[]> {
  // `wanted` has two values for pieces and one for headings, documents and titles.
  const { phrases, composed, texts } = await readLessons();
  return [
    ...phrases,
    ...composed,
    ...texts.flatMap((text) => [...text.pieces, text.document, ...text.titles]),
  ];
}

if (import.meta.main) {
  const { headings, composed, texts: all } = await readLessons();
  const learnFrom = (texts: typeof all, times: number): JobWeights => {
    const learn = (examples: WeighedExample[]) => learnWeights(examples, times);
    const pieces = learn([...composed, ...texts.flatMap((text) => text.pieces)]);
    const documents = learn(texts.map(({ document }) => document));
    return [headings, pieces, documents, learn(texts.flatMap(({ titles }) => titles))];
  };

  const PARTS = 8;
  const counts = { right: 0, wrong: 0, missing: 0, refused: 0, 'taken for a job': 0, 'wrong title': 0 };
  for (let part = 0; part < PARTS; part++) {
    // Text 0, 8, 16 and so on are tested in part 0, with weights that were learned without them.
    const weights = learnFrom(
      all.filter((_, index) => index % PARTS !== part),
      1,
    );
    for (const { title, lines, kindOf, isJob } of all.filter((_, index) => index % PARTS === part)) {
      const sorted = await sortJob(lines, weights);
      // A single task or requirement isn't enough for a document to count as a job description.
      const isTaken = (sorted ?? []).filter(({ tells }) => tells).length > 1;
      if (isJob !== isTaken) {
        counts[isJob ? 'refused' : 'taken for a job']++;
        console.log(`${isJob ? 'refused' : 'taken for a job'}: ${title || lines[0]?.text}`);
      }
      if (!isJob) continue;
      const found = chooseTitle(lines, weights[3]);
      if (!isSame(found, title)) {
        counts['wrong title']++;
        console.log(`${title}: titled “${found}”`);
      }
      for (const { text, tells, heading, label } of sorted ?? []) {
        const kind = kindOf(text);
        // A task told as a requirement counts twice, as wrong and as missing. An unmarked piece
        // that is told is only wrong, and a marked one that isn't told is only missing. Where
        // `sortJob` returns nothing, no piece is counted.
        if (tells && tells === kind) counts.right++;
        else if (tells) counts.wrong++;
        if (kind && tells !== kind) counts.missing++;
        if (tells !== kind)
          console.log(`${title}: ${tells ?? '-'} for ${kind ?? '-'}: [${heading} | ${label}] ${text}`);
      }
    }
  }
  console.log(counts);
  writeWeights(JOBS_FILE, learnFrom(all, 3), await readJobExamples());
}
