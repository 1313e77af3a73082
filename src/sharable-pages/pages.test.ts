/*
 * Checks the plain functions behind the submittal editor without rendering anything: how a layout
 * spreads items over cells, how items are moved and toggled, and how a stored page is matched
 * against its meetings. Small builders make the input, and most results are compared as whole
 * lists, so their order counts too.
 */
import { expect, it } from 'vitest';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import type { LayoutId } from '../sharing/page-tables.ts';
import { datasourceKey, type SharablePageRecord } from '../sharing/sharable-pages.ts';
import { EMPTY_DRAFT, moveItem, toggleItem, toPage } from './page-draft.ts';
import { matchItems, type PageItem } from './page-items.ts';
import { arrange } from './page-layout.tsx';

const LETTERS = ['a', 'b', 'c', 'd', 'e', 'f'];

/** The cells from left to right, with their widths in the widest windows. */
const cellsOf = (layout: string, count: number) =>
  arrange(layout as LayoutId, LETTERS.slice(0, count)).map(
    ({ width, items }) => `${items.map(({ item }) => item).join('')}${width.md ?? width.sm}`,
  );

// Each expected string is a cell's letters followed by its columns out of 12. With four "feature"
// items the second group is mirrored and holds only "d", so the narrow cell comes first and the
// empty wide one is dropped.
it.each([
  ['feature', 1, ['a7']],
  ['feature', 4, ['a7', 'bc5', 'd5']],
  ['feature', 5, ['a7', 'bc5', 'de5']],
  ['feature', 6, ['a7', 'bc5', 'de5', 'f7']],
  ['mixed', 6, ['a4', 'b4', 'c4', 'd6', 'e6', 'f4']],
  ['uniform', 3, ['a6', 'b6', 'c6']],
  ['round', 3, []],
])('arranges the layout "%s" with %i items', (layout, count, cells) => {
  expect(cellsOf(layout, count)).toEqual(cells);
});

const itemOf = (sourceId: string, meetingId = 'm'): PageItem => ({
  meetingId,
  type: 'document',
  sourceId,
  title: sourceId,
});

it('has an item trade places with its neighbour, around the ends', () => {
  const items = LETTERS.slice(0, 3).map((name) => itemOf(name));
  const moved = (index: number, by: 1 | -1) => moveItem(items, index, by).map(({ title }) => title);
  expect([moved(0, -1), moved(2, 1), moved(1, -1), moved(1, 1)]).toEqual([
    ['c', 'b', 'a'],
    ['c', 'b', 'a'],
    ['b', 'a', 'c'],
    ['a', 'c', 'b'],
  ]);
  // A lone item wraps around to itself, so the list stays equal.
  expect(moveItem([itemOf('a')], 0, 1)).toEqual([itemOf('a')]);
  // The same source in another meeting is a different item and joins the three; the one in the
  // next line matches in both and is taken out.
  expect(toggleItem(items, itemOf('a', 'other'))).toHaveLength(4);
  expect(toggleItem(items, itemOf('a'))).toHaveLength(2);
});

it('gives an item that comes back to the page the title that it had', () => {
  const named = {
    ...EMPTY_DRAFT,
    items: [itemOf('a'), itemOf('b')],
    nicknames: { [datasourceKey(itemOf('a'))]: 'Her plans' },
  };
  const without = { ...named, items: toggleItem(named.items, itemOf('a')) };
  // The item returns at the end, after "b", yet finds its title, because toggling changes only the
  // items and nicknames are stored by key, not by place.
  const again = toPage({ ...without, items: toggleItem(without.items, itemOf('a')) });
  expect(again.datasources.map(({ sourceId, nickname }) => [sourceId, nickname])).toEqual([
    ['b', undefined],
    ['a', 'Her plans'],
  ]);
});

it('finds what a page holds again, and tells what is gone', () => {
  const meetingWith = ($id: string, more: object = {}) =>
    ({
      meeting: { $id, recordingSnippets: [], ...more },
      documents: [{ name: 'Profile' }],
    }) as unknown as MeetingDetails;
  const source = (meetingId: string, sourceId = 'Profile') => ({
    $id: meetingId,
    meetingId,
    type: 'document' as const,
    sourceId,
    nickname: `${sourceId} of ${meetingId}`,
  });
  const page = { datasources: [source('b'), source('a'), source('c'), source('a', 'Offer')] };
  // The order differs from the page's, to show that results follow the page. The item of "c"
  // counts as missing because that meeting is private, though the document exists there.
  const meetings = [meetingWith('a'), meetingWith('b'), meetingWith('c', { private: true })];
  const { items, missing } = matchItems(page as SharablePageRecord, meetings);
  expect(items.map(({ nickname }) => nickname)).toEqual(['Profile of b', 'Profile of a']);
  expect(missing.map(({ nickname }) => nickname)).toEqual(['Profile of c', 'Offer of a']);
});
