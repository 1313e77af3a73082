import { learnWeights } from '../learning/weights.ts';
import { readWishExamples, saveWishes } from './known-wishes.ts';

// Learns how people ask not to write a thing down, from `wishes.txt`, which takes seconds:
// `npx node service/writing/unwritten/learn.ts`.

/** How many times as much a request counts as one of the many other sentences. */
const FEW = 3;

const examples = readWishExamples();
const requests = examples.filter(({ wanted }) => wanted[0]);
const repeated = Array.from({ length: FEW - 1 }, () => requests).flat();
saveWishes(learnWeights([...examples, ...repeated], 4), examples);
