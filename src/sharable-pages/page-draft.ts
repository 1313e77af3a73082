import { isLayoutId, type LayoutId } from '../sharing/page-tables.ts';
import { datasourceKey, type NewSharablePage, type SharablePageRecord } from '../sharing/sharable-pages.ts';
import type { PageItem } from './page-items.ts';

/** A page while it is composed. */
export interface PageDraft {
  title: string;
  description: string;
  layoutId: LayoutId;
  items: PageItem[];
  /** The titles that items were given, by their keys. Whatever comes back to the page has its own again. */
  nicknames: Record<string, string | undefined>;
  /** The other meetings whose snippets and documents are offered. */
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

/** The page's items, each with the title that it was given. */
export const namedItems = ({ items, nicknames }: PageDraft): PageItem[] =>
  items.map((item) => ({ ...item, nickname: nicknames[datasourceKey(item)] }));

export function draftOf(page: SharablePageRecord, items: PageItem[], referenceMeetingId: string): PageDraft {
  const { title, description, layoutId } = page;
  const meetingIds = [...new Set(items.map(({ meetingId }) => meetingId))];
  return {
    title,
    description,
    layoutId: isLayoutId(layoutId) ? layoutId : EMPTY_DRAFT.layoutId,
    items,
    nicknames: Object.fromEntries(items.map((item) => [datasourceKey(item), item.nickname])),
    meetingIds: meetingIds.filter((id) => id !== referenceMeetingId),
  };
}

/** Puts an item at the end, or takes it off. */
export function toggleItem(items: PageItem[], item: PageItem): PageItem[] {
  const others = items.filter((each) => datasourceKey(each) !== datasourceKey(item));
  return others.length < items.length ? others : [...items, item];
}

/** Offers another meeting's things, or takes them off the page with it. */
export function toggleMeeting({ items, meetingIds, ...draft }: PageDraft, meetingId: string): PageDraft {
  return meetingIds.includes(meetingId)
    ? {
        ...draft,
        meetingIds: meetingIds.filter((id) => id !== meetingId),
        items: items.filter((item) => item.meetingId !== meetingId),
      }
    : { ...draft, meetingIds: [...meetingIds, meetingId], items };
}

/** Has an item trade places with its neighbour; the first and the last are neighbours too. */
export function moveItem(items: PageItem[], index: number, by: 1 | -1): PageItem[] {
  const other = (index + by + items.length) % items.length;
  return items.with(index, items[other]!).with(other, items[index]!);
}

/** What is stored of it. */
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
