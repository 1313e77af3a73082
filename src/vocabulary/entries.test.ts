import { expect, it } from 'vitest';
import { knowEntries, removeEntries, replaceEntry, sortEntries } from './entries.ts';

const list = (...terms: string[]) => terms.map((term) => ({ term }));
const terms = (entries: { term: string }[]) => entries.map(({ term }) => term).join('');

it('knows entries by themselves when the list has changed meanwhile', () => {
  const [a, b, , secondA] = knowEntries(list('a', 'b', 'c', 'a'));
  const newer = list('x', 'a', 'c', 'b', 'a');
  expect(terms(removeEntries(newer, [secondA!, b!]))).toBe('xac');
  expect(terms(replaceEntry(newer, secondA!, { term: 'z' }))).toBe('xacbz');
  // Both of two equal entries are deleted, one after the other.
  expect(terms(removeEntries(removeEntries(newer, [a!]), [secondA!]))).toBe('xcb');
  expect(terms(removeEntries(list('x'), [a!]))).toBe('x');
  expect(() => replaceEntry(list('x'), a!, { term: 'z' })).toThrow('entry_changed');
});

it('keeps the order of equal texts, whichever way it sorts', () => {
  const entries = knowEntries([
    { to: 'b', from: 1 },
    { to: 'a', from: 2 },
    { to: 'b', from: 3 },
  ]);
  const sorted = (order: 'asc' | 'desc') =>
    sortEntries(entries, ({ to }) => to, order).map(({ entry }) => entry.from);
  expect([sorted('asc'), sorted('desc')]).toEqual([
    [2, 1, 3],
    [1, 3, 2],
  ]);
});
