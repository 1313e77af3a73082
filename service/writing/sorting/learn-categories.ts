import { learnNetwork, type NetworkExample } from '../learning/learn-network.ts';
import { writeNetworks } from '../learning/learned-file.ts';
import { makeRandom } from '../learning/random.ts';
import { showEffect } from '../learning/show-effect.ts';
import { CATEGORIES_FILE } from './knowledge.ts';
import { type MarkedTalk, OVERVIEW, readMarked } from './marked.ts';
import { toProbability, trailOfCategory } from './sort-talk.ts';
import { SUBJECTS } from './subjects.ts';

// Learns which subjects the titles and prompts of notes ask for, from the marked categories in `categories` and in the talks:
// `npx node service/writing/sorting/learn-categories.ts`.

/** What a category may ask for, in the order in which the network puts it out. */
const ASKED = [...SUBJECTS.map(({ label }) => label), OVERVIEW];

interface Example extends Pick<NetworkExample, 'trails'> {
  wanted: boolean[];
}

/** A category teaches twice: as one of its side's talks, and as a question that anybody could ask. */
const toExamples = ({ side, categories }: MarkedTalk): Example[] =>
  categories.flatMap(({ name, prompt, about }) =>
    [side, undefined].map((known) => ({
      trails: [trailOfCategory(name, prompt, known)],
      wanted: ASKED.map((label) => about.includes(label)),
    })),
  );

/** All categories, as they are learned. */
export const readCategoryExamples = (): Example[] =>
  ['categories', 'talks'].flatMap((name) =>
    readMarked(new URL(`./${name}/`, import.meta.url)).flatMap(toExamples),
  );

if (import.meta.main)
  await showEffect(new URL('../notes/measure-notes.ts', import.meta.url), () => {
    const examples = readCategoryExamples();
    const all = examples.map(({ trails, wanted }) => ({
      trails,
      errorsOf: (outputs: Float32Array) =>
        outputs.map((output, place) => toProbability(output) - Number(wanted[place])),
    }));
    const plan = { outputs: ASKED.length, hidden: 64, rounds: 5 };
    const network = learnNetwork(all, plan, makeRandom(Number(process.argv[2] ?? 1)));
    writeNetworks(CATEGORIES_FILE, [network], examples);
  });
