import { expect, test } from 'vitest';
import { withFreshPages } from './list-refresh.ts';

interface Row {
  $id: string;
  state?: string;
}
const page = (ids: string, next: string | null, state?: string) => ({
  data: { rows: [...ids].map(($id): Row => ({ $id, state })), next },
});
const list = { pages: [page('abc', '3'), page('def', '6'), page('ghi', null)], pageParams: [{}, {}, {}] };
const shown = (fresh: [number, ReturnType<typeof page>][]) =>
  withFreshPages(list, 'rows', new Map(fresh))?.pages.map(({ data }) =>
    data.rows.map(({ $id, state = '' }) => $id + state).join(' '),
  );

test('fresh pages take their places in a long list, and no row between them is lost', () => {
  expect(shown([[0, page('abc', '3', '!')]])).toEqual(['a! b! c!', 'd e f', 'g h i']);
  // New rows stand first, and have pushed "b" and "c" off the page.
  expect(shown([[0, page('xya', '3', '!')]])).toEqual(['x! y! a! b c', 'd e f', 'g h i']);
  // "b" is gone, so the page reaches further; the row is the same on both pages.
  expect(shown([[0, page('acd', '4', '!')]])).toEqual(['a! c! d!', 'd! e f', 'g h i']);
  expect(shown([[2, page('ghi', null, '!')]])).toEqual(['a b c', 'd e f', 'g! h! i!']);
  expect(withFreshPages(list, 'rows', new Map([[0, page('abc', 'new')]]))?.pages[0]?.data.next).toBe('3');
  // More has come than the page holds, so nobody knows what stands between.
  expect(shown([[0, page('xyz', '3')]])).toBeUndefined();
});
