import { isIdle, type Sentence, type Sorted } from '../sorting/sort-talk.ts';

/** A talk as it was said, and as it is read. */
export interface Talk {
  sentences: Sentence[];
  sorted: Sorted[];
}

// A note quotes whole stretches of a talk. Which sentences it should hold is learned (`learn-picks.ts`); what is torn from the others
// by a hair is taken back here.

/** What a stretch less costs: as much as a sentence that is told from the others by this much, as a logarithm of chances. */
const COST = 1;
/** How much rather a sentence is taken than left out: who reads a note misses what isn't there more than they mind a line. */
const RATHER = 0.8;
/** How much less a sentence that tells nothing decides where a stretch begins and ends. */
const WEIGHT_OF_IDLE = 0.3;
/** Chance from which on a sentence stays with the one before. */
const TIED = 0.6;
/** Chance below which what tells nothing is left out within a stretch. */
const LEAST_OF_IDLE = 0.3;
/** Most sentences of an answer that are taken because its question was. */
const LONGEST_ANSWER = 5;

/** Which sentences lie in the likeliest stretches. */
function findStretches(chances: number[], sorted: Sorted[]): boolean[] {
  const scores = chances.map((chance, place) => {
    const score = Math.log((chance + 1e-4) / (1 - chance + 1e-4)) + RATHER;
    return isIdle(sorted[place]!) ? score * WEIGHT_OF_IDLE : score;
  });
  let [out, held] = [0, -COST];
  /** For each sentence, whether it comes from another state if it is left out, and if it is held. */
  const changes = scores.map((score) => {
    const [leaves, enters] = [held - COST > out, out - COST > held];
    [out, held] = [leaves ? held - COST : out, (enters ? out - COST : held) + score];
    return { leaves, enters };
  });
  let isHeld = held > out;
  return changes
    .toReversed()
    .map(({ leaves, enters }) => {
      const own = isHeld;
      if (isHeld ? enters : leaves) isHeld = !isHeld;
      return own;
    })
    .toReversed();
}

/** Where the answer to a question ends: with the turn of whoever speaks after its asker, or before the next question. */
function endOfAnswer(asked: number, { sentences, sorted }: Talk): number {
  const { speaker, line } = sentences[asked]!;
  const isAskers = (place: number) =>
    speaker ? sentences[place]!.speaker === speaker : sentences[place]!.line === line && place === asked;
  let end = asked + 1;
  while (end < sentences.length && isAskers(end)) end++;
  const first = end;
  const isAnswerers = (place: number) =>
    speaker
      ? sentences[place]!.speaker === sentences[first]!.speaker
      : sentences[place]!.line === sentences[first]!.line;
  const isAnswer = (place: number) =>
    place < Math.min(sentences.length, first + LONGEST_ANSWER) &&
    (place === first || (isAnswerers(place) && !sorted[place]!.isQuestion));
  while (isAnswer(end)) end++;
  return end;
}

/** Places of the sentences that a note should hold, in stretches that are quoted whole but for what tells nothing. */
export function toStretches(chances: number[], talk: Talk): number[][] {
  const { sorted } = talk;
  const isHeld = findStretches(chances, sorted);
  // Nobody would understand what a stretch begins with.
  for (let place = isHeld.length - 1; place > 0; place--)
    if (isHeld[place] && sorted[place]!.tie > TIED) isHeld[place - 1] = true;
  // A question stands with its answer.
  for (const [place, { isQuestion }] of sorted.entries())
    if (isHeld[place] && isQuestion) isHeld.fill(true, place, endOfAnswer(place, talk));
  const stretches: number[][] = [];
  for (const [place, isIn] of isHeld.entries()) {
    if (!isIn) continue;
    if (!isHeld[place - 1]) stretches.push([]);
    const isNeeded = isHeld[place + 1] && sorted[place + 1]!.tie > TIED;
    const isAnswer = sorted[place - 1]?.isQuestion === true && isHeld[place - 1];
    const isEnd = !isHeld[place + 1] || !isHeld[place - 1];
    const isWanted = isAnswer || isNeeded || (chances[place]! > LEAST_OF_IDLE && !isEnd);
    if (!isIdle(sorted[place]!) || isWanted) stretches.at(-1)!.push(place);
  }
  return stretches.filter(({ length }) => length > 0);
}

/** Words from which on a line ends where it can, and where it must. */
const [LONG, LONGEST] = [30, 300];

/** A stretch in lines, each of which begins with a question, or with what can be understood by itself. */
export function toLines(places: number[], { sentences, sorted }: Talk): number[][] {
  const lines: number[][] = [];
  let words = 0;
  let asker: string | undefined;
  for (const place of places) {
    const { isQuestion, tie } = sorted[place]!;
    const { speaker } = sentences[place]!;
    // Who asks back goes on to something else.
    const isBack = asker !== undefined && speaker !== asker;
    const isOpen = isQuestion && tie < TIED && (words > LONG || isBack);
    if (isQuestion) asker = speaker;
    if (lines.length === 0 || isOpen || words > LONGEST) {
      lines.push([]);
      words = 0;
    }
    lines.at(-1)!.push(place);
    words += sentences[place]!.text.split(' ').length;
  }
  return lines;
}
