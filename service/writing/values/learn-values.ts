import { findMentions } from '../amounts/mentions.ts';
import { isMentionOf, isReadAs, ROLES, type Values } from '../amounts/values.ts';
import { learnWeights, type WeighedExample, weigh } from '../learning/weights.ts';
import type { Spoken } from '../reading/talk-sentences.ts';
import { readMarked } from '../sorting/marked.ts';
import { composeTalks } from './compose-talks.ts';
import { saveValueWeights, tracesAmong, tracesOfMentions } from './read-values.ts';
import { readValueTalks, sentencesOf, type Teller } from './value-talks.ts';

// Learns which amounts and times are values of fields, from the talks in `talks` and the marked ones in
// `../sorting/talks`, which takes a minute: `npx node service/writing/values/learn-values.ts`. Then
// `npx node service/writing/values/measure-values.ts` tells how many are found in talks that aren't among them.

interface Taught {
  isClient: boolean;
  /** Country of the guest's phone number, where it is known. */
  country?: string;
  sentences: Spoken[];
  values: Values;
}

interface Example extends WeighedExample {
  /** Place of its talk among all. */
  talk: number;
}

function toExamples({ isClient, country, sentences, values }: Taught, talk: number) {
  const mentions = findMentions(
    sentences.map(({ text }) => text),
    country ? [country] : [],
  );
  const traces = tracesOfMentions(sentences, mentions, isClient);
  const examples = mentions.map(
    (mention, place): Example => ({
      talk,
      traces: traces[place]!,
      wanted: ROLES.map((role) => values[role]?.some((value) => isMentionOf(mention, role, value)) ?? false),
    }),
  );
  // Amounts that were misread are not to be proposed, though their words are like those of others.
  const isRight = mentions.map((mention) =>
    ROLES.map(
      (role) =>
        values[role]?.some(
          (value) => isMentionOf(mention, role, value) && (!country || isReadAs(mention, role, value)),
        ) ?? false,
    ),
  );
  return { mentions, examples, isRight };
}

/** Talks as they are heard: with speakers told apart, and without. */
const TELLERS: Teller[] = ['nobody', 'names'];

/** Parts of the talks, each of which is judged by what was learned from the others. */
const PARTS = 4;

/** Talks that are put together from phrases. */
const COMPOSED = 900;

/** All talks, each with its place, which it shares with the same talk as others hear it. */
function readTaught(): [taught: Taught, place: number][] {
  const marked = readMarked(new URL('../sorting/talks/', import.meta.url))
    .filter(({ side }) => side !== 'reference')
    .map(({ side, sentences, values }) => ({
      isClient: side === 'client',
      sentences: sentences.map(({ line, text }) => ({ line, text, speaker: '', isTeam: false })),
      values,
    }));
  const others = [...readValueTalks(new URL('./talks/', import.meta.url)), ...composeTalks(COMPOSED)];
  return [
    ...marked.map((talk, place): [Taught, number] => [talk, place]),
    ...others.flatMap((talk, place) =>
      TELLERS.map((teller): [Taught, number] => [{ ...talk, sentences: sentencesOf(talk, teller) }, place]),
    ),
  ];
}

/** Of how many talks one is read to know whether they are still read in the same way. All of them take ten seconds. */
const READ_AGAIN = 20;

/** All talks, some of them as they are learned. */
export const readValueExamples = () =>
  readTaught().map(([talk, place], index) => (index % READ_AGAIN === 0 ? toExamples(talk, place) : talk));

if (import.meta.main) {
  const talks = readTaught().map(([talk, place]) => toExamples(talk, place));
  const examples = talks.flatMap((talk) => talk.examples);

  // How sure the first look is in talks from which it has learned tells nothing, so each part is judged by the others.
  const parts = Array.from({ length: PARTS }, (_, part) =>
    learnWeights(
      examples.filter(({ talk }) => talk % PARTS !== part),
      1,
    ),
  );
  const among = talks.flatMap(({ mentions, examples: own, isRight }) => {
    const chances = own.map(({ talk, traces }) => weigh(parts[talk % PARTS]!, traces));
    const traces = tracesAmong(
      mentions,
      own.map((example) => example.traces),
      chances,
    );
    return traces.map((found, place) => ({ traces: found, wanted: isRight[place]! }));
  });
  saveValueWeights({ alone: learnWeights(examples, 3), among: learnWeights(among, 3) }, readValueExamples());
}
