import { execFileSync } from 'node:child_process';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { readMannerExamples } from '../service/speakers/learn.ts';
import { MANNERS_FILE } from '../service/speakers/manners.ts';
import { isStale } from '../service/writing/learning/learned-file.ts';
import { readJobExamples } from '../service/writing/meeting-types/learn-jobs.ts';
import { JOBS_FILE } from '../service/writing/meeting-types/sort-job.ts';
import { readPickExamples } from '../service/writing/picking/learn-picks.ts';
import { PICKS_FILE } from '../service/writing/picking/pick.ts';
import { CATEGORIES_FILE, TALKS_FILE } from '../service/writing/sorting/knowledge.ts';
import { readTalkExamples } from '../service/writing/sorting/learn.ts';
import { readCategoryExamples } from '../service/writing/sorting/learn-categories.ts';
import { readValueExamples } from '../service/writing/values/learn.ts';
import { VALUES_FILE } from '../service/writing/values/weigh-mentions.ts';

// `npm run learn` learns anew whatever is older than the examples from which it was learned.

/** Files that hold what was learned, with the script that renews each, and all from which it learns. */
const LEARNED: [learner: string, file: URL, readExamples: () => unknown[] | Promise<unknown[]>][] = [
  ['service/writing/sorting/learn.ts', TALKS_FILE, readTalkExamples],
  ['service/writing/sorting/learn-categories.ts', CATEGORIES_FILE, readCategoryExamples],
  ['service/writing/picking/learn-picks.ts', PICKS_FILE, readPickExamples],
  ['service/writing/values/learn.ts', VALUES_FILE, readValueExamples],
  ['service/writing/meeting-types/learn-jobs.ts', JOBS_FILE, readJobExamples],
  ['service/speakers/learn.ts', MANNERS_FILE, readMannerExamples],
];

/** Files that are older than their examples, or than the way in which these are read, with what renews each. */
export async function findStale(): Promise<{ file: string; learner: string }[]> {
  const stale = [];
  for (const [learner, url, readExamples] of LEARNED)
    if (isStale(url, await readExamples()))
      stale.push({ file: path.relative('', fileURLToPath(url)), learner });
  return stale;
}

if (import.meta.main) {
  const stale = await findStale();
  if (stale.length === 0) console.log('All that was learned is as new as its examples.');
  for (const { file, learner } of stale) {
    console.log(`\n── ${learner} renews ${file}`);
    execFileSync(process.execPath, [learner], { stdio: 'inherit' });
  }
}
