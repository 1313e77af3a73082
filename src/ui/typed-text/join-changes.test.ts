import { expect, it } from 'vitest';
import type { ChangedMeanwhile } from './changed-meanwhile.ts';
import { joinChanges } from './join-changes.ts';

const named = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((entry) => ({ name: entry[0], text: entry.slice(1) }));
const asText = (entries: { name?: string; text: string }[]) =>
  entries.map(({ name, text }) => name + text).join(' ');

it.each([
  ['changes of different entries', 'a b c', 'a1 b c', 'a b c2', 'a1 b c2'],
  ['a new name beside a change', 'a b', 'x b', 'a b2', 'x b2'],
  ['additions', 'a b', 'a b x', 'y a b', 'y a x b'],
  ['the same addition', 'a', 'a x', 'a x', 'a x'],
  ['a deletion beside a change', 'a b c', 'a c', 'a b c2', 'a c2'],
  ['a deletion of what the other has changed', 'a b', 'a', 'a b2', 'a b2'],
  ['deletions', 'a b c', 'a b', 'b c', 'b'],
  ['one order beside a change', 'a b c', 'c a b', 'a b2 c', 'c a b2'],
  ['a change beside the other order', 'a b c', 'a b1 c', 'c a b', 'c a b1'],
  ['entries of one name', 'a1 a2', 'a1 a3', 'a1 a2 x', 'a1 a3 x'],
])('joins %s', (_, before, mine, theirs, expected) => {
  const joined = joinChanges(named(before), named(mine), named(theirs));
  expect(asText(joined)).toBe(expected);
});

it.each([
  ['has changed', 'a b', 'a1 b', 'a2 b3', 'a1 b3'],
  ['has added', 'a', 'a x1', 'x2 a', 'x1 a'],
])('refuses once to replace what a colleague %s', (_, before, mine, theirs, expected) => {
  const join = (refusal?: ChangedMeanwhile, stored = theirs) =>
    joinChanges(named(before), named(mine), named(stored), refusal);
  let refusal: ChangedMeanwhile | undefined;
  try {
    join();
  } catch (error) {
    refusal = error as ChangedMeanwhile;
  }
  expect(refusal?.message).toBe('same_changed');
  expect(asText(join(refusal))).toBe(expected);
  // Another change since then was never mentioned to the member.
  expect(() => join(refusal, `${theirs}4`)).toThrow('same_changed');
});

it('joins records field by field', () => {
  const before = { name: 'Sourcer', rights: { view: true, edit: true, delete: true } };
  const mine = { ...before, name: 'Sourcers' };
  const theirs = { ...before, rights: { view: true, edit: true, delete: false } };
  expect(joinChanges(before, mine, theirs)).toEqual({ ...theirs, name: 'Sourcers' });
});
