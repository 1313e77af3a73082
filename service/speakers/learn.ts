import { splitSentences } from '../texts/html.ts';
import { tracesIn } from '../writing/learning/traces.ts';
import { learnWeights, type WeighedExample } from '../writing/learning/weights.ts';
import { readMarked } from '../writing/sorting/marked.ts';
import { readValueTalks } from '../writing/values/marked-talks.ts';
import { saveManners } from './manners.ts';

// Learns how recruiters talk, how candidates speak of themselves, and what is said where somebody else is there:
// `npx node service/speakers/learn.ts`, which takes seconds. The talks in `talks` are those in which the others don't help: add
// some to teach it more. They are written like the ones in `../writing/values/talks`, without values, and begin with
// "= candidate", "= client", or "= other" where whoever speaks isn't the person of whom the recruiter knows.

/** How many times as much the own talks count, of which there are few. */
const FEW = 4;

/** Sentence of a talk, whose kind is the first word of its title. */
const exampleOf = (text: string, title: string, isRecruiter: boolean): WeighedExample => ({
  traces: tracesIn(text),
  wanted: [isRecruiter, !isRecruiter && title.startsWith('candidate'), /^(?:other|reference)/.test(title)],
});

const examplesIn = (folder: string): WeighedExample[] =>
  readValueTalks(new URL(folder, import.meta.url)).flatMap(({ title, lines }) =>
    lines
      .filter(({ by }) => by)
      .flatMap(({ by, text }) => splitSentences(text).map((said) => exampleOf(said, title, by === 'R'))),
  );

export function readMannerExamples(): WeighedExample[] {
  const marked = readMarked(new URL('../writing/sorting/talks/', import.meta.url));
  return [
    // Who says what isn't told there, but recruiters ask, and guests say what is worth a note.
    ...marked.flatMap(({ side, sentences }) =>
      sentences
        .filter(({ worth, isQuestion }) => worth > 0 || isQuestion)
        .map(({ text, isQuestion }) => exampleOf(text, side, isQuestion)),
    ),
    ...examplesIn('../writing/values/talks/'),
    ...Array.from({ length: FEW }, () => examplesIn('./talks/')).flat(),
  ];
}

if (import.meta.main) {
  const examples = readMannerExamples();
  saveManners(learnWeights(examples, 1), examples);
}
