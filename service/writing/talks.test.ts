/*
 * Holds the notes written for the sample talks to bounds, on facts missing or misplaced and on
 * length.
 */
import { expect, test } from 'vitest';
import { measure, readTalks, writeLines } from './measure-notes.ts';

const talks = readTalks();

test('notes hold what was said, where it belongs', async () => {
  const all = await Promise.all(talks.map(({ talk }) => measure(talk)));
  const [missing, misplaced] = [all.flatMap((one) => one.missing), all.flatMap((one) => one.misplaced)];
  const facts = talks.flatMap(({ talk }) => talk.facts);
  const lines = all.flatMap((one) => one.lines);
  // Shares are taken over all talks together, so one talk can make up for another: of 100 facts,
  // 14 may be missing, but not 16.
  expect(1 - missing.length / facts.length, `Missing: ${missing.join(', ')}`).toBeGreaterThan(0.85);
  expect(misplaced.length / lines.length, JSON.stringify(misplaced, null, 2)).toBeLessThan(0.1);
});

test('an hour of talk gives notes that are read in a minute or so', async () => {
  const said = talks.flatMap(({ talk }) => talk.lines);
  const { categories } = talks.find(({ talk }) => talk.categories[0]?.name === 'Summary')!.talk;
  // Every line comes twice, to reach the length of a long talk.
  const lines = await writeLines({ categories, lines: [...said, ...said] });
  const words = lines.flatMap(({ line }) => line.split(' '));
  expect(words.length).toBeGreaterThan(150);
  expect(words.length).toBeLessThan(400);
});
