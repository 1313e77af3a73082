import { expect, test } from 'vitest';
import { findStale } from '../../../scripts/learn.ts';

test('all that was learned is as new as its examples, and as the way in which they are read', async () => {
  const stale = await findStale();
  const advice = stale.map(({ file, learner }) => `${file} is older: run \`npx node ${learner}\``);
  expect(advice, 'Or renew all with `npm run learn`').toEqual([]);
});
