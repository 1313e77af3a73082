import { findMentions } from '../amounts/mentions.ts';
import { isMentionOf, ROLES, type Values } from '../amounts/values.ts';
import { learnWeights, type WeighedExample } from '../learning/weights.ts';
import type { Spoken } from '../reading/talk-sentences.ts';
import { readMarked } from '../sorting/marked.ts';
import { composeTalks } from './compose-talks.ts';
import { saveValueWeights, tracesOfMentions } from './read-values.ts';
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

function toExamples({ isClient, country, sentences, values }: Taught): WeighedExample[] {
  const mentions = findMentions(
    sentences.map(({ text }) => text),
    country ? [country] : [],
  );
  const traces = tracesOfMentions(sentences, mentions, isClient);
  return mentions.map((mention, place) => ({
    traces: traces[place]!,
    wanted: ROLES.map((role) => values[role]?.some((value) => isMentionOf(mention, role, value)) ?? false),
  }));
}

/** Talks as they are heard: with speakers told apart, and without. */
const TELLERS: Teller[] = ['nothing', 'names'];

/** Talks that are put together from phrases. */
const COMPOSED = 900;

function readTaught(): Taught[] {
  const marked = readMarked(new URL('../sorting/talks/', import.meta.url))
    .filter(({ side }) => side !== 'reference')
    .map(({ side, sentences, values }) => ({
      isClient: side === 'client',
      sentences: sentences.map(({ line, text }) => ({ line, text, speaker: '', isTeam: false })),
      values,
    }));
  const others = [...readValueTalks(new URL('./talks/', import.meta.url)), ...composeTalks(COMPOSED)];
  return [
    ...marked,
    ...others.flatMap((talk) => TELLERS.map((teller) => ({ ...talk, sentences: sentencesOf(talk, teller) }))),
  ];
}

/** Of how many talks one is read to know whether they are still read in the same way. All of them take ten seconds. */
const READ_AGAIN = 20;

/** All talks, some of them as they are learned. */
export const readValueExamples = () =>
  readTaught().map((talk, index) => (index % READ_AGAIN === 0 ? toExamples(talk) : talk));

if (import.meta.main)
  saveValueWeights(learnWeights(readTaught().flatMap(toExamples), 3), readValueExamples());
