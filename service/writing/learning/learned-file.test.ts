import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { readMannerExamples } from '../../speakers/learn.ts';
import { MANNERS_FILE } from '../../speakers/manners.ts';
import { readJobExamples } from '../meeting-types/learn-jobs.ts';
import { JOBS_FILE } from '../meeting-types/sort-job.ts';
import { readValueExamples } from '../values/learn-values.ts';
import { VALUES_FILE } from '../values/read-values.ts';
import { isStale } from './learned-file.ts';

/** Files that hold what was learned, with the script that renews each. */
const LEARNED: [learner: string, file: URL, readExamples: () => unknown[] | Promise<unknown[]>][] = [
  ['service/writing/values/learn-values.ts', VALUES_FILE, readValueExamples],
  ['service/writing/meeting-types/learn-jobs.ts', JOBS_FILE, readJobExamples],
  ['service/speakers/learn.ts', MANNERS_FILE, readMannerExamples],
];

test.each(LEARNED)(
  '%s has learned from the examples as they are now',
  async (learner, file, readExamples) => {
    const name = path.relative('', fileURLToPath(file));
    expect(
      isStale(file, await readExamples()),
      `${name} is older than its examples, or than the way in which they are read. Run: npx node ${learner}`,
    ).toBe(false);
  },
);
