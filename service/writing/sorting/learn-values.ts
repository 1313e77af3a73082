import { findMentions } from '../mentions.ts';
import { composeTalks } from './compose-talks.ts';
import { saveValueWeights } from './knowledge.ts';
import { readMarked } from './marked.ts';
import { type Spoken, tracesOfMentions } from './read-values.ts';
import { readValueTalks, sentencesOf, type Teller } from './value-talks.ts';
import { isMentionOf, ROLES, type Values } from './values.ts';
import { learnWeights, type WeighedExample } from './weights.ts';

// Learns which amounts and times are values of fields, from the marked talks in `talks` and `values`, which takes half a
// minute: `npx node service/writing/sorting/learn-values.ts`. Then `npx node service/writing/measure-values.ts` tells how many are
// found in talks that aren't among them.

interface Taught {
  isClient: boolean;
  sentences: Spoken[];
  values: Values;
}

function toExamples({ isClient, sentences, values }: Taught): WeighedExample[] {
  const mentions = findMentions(sentences.map(({ text }) => text));
  const traces = tracesOfMentions(sentences, mentions, isClient);
  return mentions.map((mention, place) => ({
    traces: traces[place]!,
    wanted: ROLES.map((role) => values[role]?.some((value) => isMentionOf(mention, role, value)) ?? false),
  }));
}

const folder = (name: string) => new URL(`./${name}/`, import.meta.url);

/** Talks as they are heard: with speakers told apart, and without. */
const TELLERS: Teller[] = ['nobody', 'names'];

/** Talks that are put together from phrases. */
const COMPOSED = 900;

const marked = readMarked(folder('talks'))
  .filter(({ side }) => side !== 'reference')
  .map(({ side, sentences, values }) => ({
    isClient: side === 'client',
    sentences: sentences.map(({ line, text }) => ({ line, text, speaker: '', isTeam: false })),
    values,
  }));
const others = [...readValueTalks(folder('values')), ...composeTalks(COMPOSED)].flatMap((talk) =>
  TELLERS.map((teller) => ({ ...talk, sentences: sentencesOf(talk, teller) })),
);
saveValueWeights(learnWeights([...marked, ...others].flatMap(toExamples), 3));
