import { isLayoutId, type LayoutId } from '../sharing/page-tables.ts';
import { datasourceKey, type NewSharablePage, type SharablePageRecord } from '../sharing/sharable-pages.ts';
import type { PageItem } from './page-items.ts';

/** A page that is being edited. */
export interface PageDraft {
  title: string;
  description: string;
  layoutId: LayoutId;
  items: PageItem[];
  /** Titles given to items, by the item's key. They are kept for items that are taken off and put back. */
  nicknames: Record<string, string | undefined>;
  /** Other meetings whose snippets and documents are offered. */
  meetingIds: string[];
}

export const EMPTY_DRAFT: PageDraft = {
  title: '',
  description: '',
  layoutId: 'stacked',
  items: [],
  nicknames: {},
  meetingIds: [],
};

/** The page's items with the titles that they were given. */
export const namedItems = ({ items, nicknames }: PageDraft): PageItem[] =>
  items.map((item) => ({ ...item, nickname: nicknames[datasourceKey(item)] }));

export function draftOf(page: SharablePageRecord, items: PageItem[], referenceMeetingId: string): PageDraft {
  const { title, description, layoutId } = page;
  const seen = items.filter(({ isHidden }) => !isHidden);
  const meetingIds = [...new Set(seen.map(({ meetingId }) => meetingId))];
  return {
    title,
    description,
    layoutId: isLayoutId(layoutId) ? layoutId : EMPTY_DRAFT.layoutId,
    items,
    nicknames: Object.fromEntries(items.map((item) => [datasourceKey(item), item.nickname])),
    meetingIds: meetingIds.filter((id) => id !== referenceMeetingId),
  };
}

/** Adds an item at the end, or removes it. */
export function toggleItem(items: PageItem[], item: PageItem): PageItem[] {
  const others = items.filter((each) => datasourceKey(each) !== datasourceKey(item));
  return others.length < items.length ? others : [...items, item];
}

/** Offers another meeting's items, or stops offering them and removes them from the page. */
export function toggleMeeting({ items, meetingIds, ...draft }: PageDraft, meetingId: string): PageDraft {
  return meetingIds.includes(meetingId)
    ? {
        ...draft,
        meetingIds: meetingIds.filter((id) => id !== meetingId),
        items: items.filter((item) => item.meetingId !== meetingId),
      }
    : { ...draft, meetingIds: [...meetingIds, meetingId], items };
}

/** Swaps an item with its neighbour. The first and the last item count as neighbours. */
export function moveItem(items: PageItem[], index: number, by: 1 | -1): PageItem[] {
  const other = (index + by + items.length) % items.length;
  return items.with(index, items[other]!).with(other, items[index]!);
}

/** The page as it is stored. */
export function toPage(draft: PageDraft): NewSharablePage {
  const { title, description, layoutId } = draft;
  const items = namedItems(draft);
  return {
    title: title || 'Untitled Page',
    description,
    layoutId,
    meetingIds: [...new Set(items.map(({ meetingId }) => meetingId))],
    datasources: items.map(({ meetingId, type, sourceId, nickname }) => ({
      meetingId,
      type,
      sourceId,
      nickname,
    })),
  };
}
