import { readFileSync, writeFileSync } from 'node:fs';
import { readNetworks, writeNetworks } from '../learning/learned-file.ts';
import type { Learned } from '../learning/network.ts';
import { SUBJECTS } from './subjects.ts';

/** What was learned from marked talks and categories. */
interface Knowledge {
  talks: Learned;
  categories: Learned;
}

const FILE = new URL('./learned.bin', import.meta.url);

/** The subjects as they were learned, one a line. What was learned knows them by their places alone. */
const LABELS = new URL('./learned-subjects.txt', import.meta.url);
const labelsNow = () => SUBJECTS.map(({ label }) => `${label}\n`).join('');

export function saveKnowledge({ talks, categories }: Knowledge, examples: unknown[]): void {
  writeNetworks(FILE, [talks, categories], examples);
  writeFileSync(LABELS, labelsNow());
}

let knowledge: Knowledge | undefined;

/** What was learned. It is read once it is needed. */
export function readKnowledge(): Knowledge {
  if (!knowledge) {
    if (readFileSync(LABELS, 'utf8') !== labelsNow()) {
      throw new Error(
        'The subjects have changed since they were learned: run `npx node service/writing/sorting/learn.ts`.',
      );
    }
    const [talks, categories] = readNetworks(FILE);
    knowledge = { talks: talks!, categories: categories! };
  }
  return knowledge;
}
