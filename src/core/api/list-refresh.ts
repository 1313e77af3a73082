import { type InfiniteData, type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query';
import type { PageRequest } from './paged-lists.ts';

/** Times between two reads of what is on screen, and of what is changing. */
export const SLOWLY_MS = 5 * 60_000;
export const SOON_MS = 5000;

interface Listed {
  $id: string;
}

/** Page of a list, which holds its records under a name of its own. */
interface ListPage<Name extends string, Row extends Listed> {
  data: Record<Name, Row[]> & { next?: string | null };
}

type ReadList<Page> = InfiniteData<Page, PageRequest>;

/**
 * Puts newly read pages into a list, by their places. Rows that new ones have pushed off a page stay behind them.
 * Undefined when more has come than a page holds.
 */
export function withFreshPages<Name extends string, Row extends Listed>(
  list: ReadList<ListPage<Name, Row>>,
  name: Name,
  fresh: Map<number, ListPage<Name, Row>>,
): ReadList<ListPage<Name, Row>> | undefined {
  const rowsOf = ({ data }: ListPage<Name, Row>): Row[] => data[name];
  const changed = new Map([...fresh.values()].flatMap(rowsOf).map((row) => [row.$id, row]));
  let isTorn = false;
  const pages = list.pages.map((page, index) => {
    const held = rowsOf(page).map((row) => changed.get(row.$id) ?? row);
    const freshPage = fresh.get(index);
    if (!freshPage) return { ...page, data: { ...page.data, [name]: held } };
    const ids = new Set(rowsOf(freshPage).map(({ $id }) => $id));
    const lastKnown = held.findLastIndex(({ $id }) => ids.has($id));
    isTorn ||= lastKnown < 0;
    const rows = [...rowsOf(freshPage), ...held.slice(lastKnown + 1)];
    return { ...page, data: { ...freshPage.data, [name]: rows, next: page.data.next } };
  });
  return isTorn ? undefined : { ...list, pages };
}

interface Options<Name extends string, Row extends Listed> {
  queryKey: QueryKey;
  readPage: (request: PageRequest) => Promise<ListPage<Name, Row>>;
  /** Pages that were read; absent before the first one is there. */
  list: ReadList<ListPage<Name, Row>> | undefined;
  /** Whether a row will soon change by itself. */
  isChanging?: (row: Row) => boolean;
}

/**
 * Keeps a list on screen up to date. Of a long one only the first page, and those with rows that are changing, are
 * read again.
 */
export function useListRefresh<Name extends string, Row extends Listed>(
  name: Name,
  { queryKey, readPage, list, isChanging = () => false }: Options<Name, Row>,
): void {
  const queryClient = useQueryClient();
  const readList = () => queryClient.getQueryData<ReadList<ListPage<Name, Row>>>(queryKey);
  const isPageChanging = ({ data }: ListPage<Name, Row>) => data[name].some(isChanging);

  /** Whether the next page failed. Newer rows would hide that, and have it asked for again. */
  const isWaitingForRetry = () => {
    const { status, fetchMeta } = queryClient.getQueryState(queryKey) ?? {};
    return status === 'error' && fetchMeta?.fetchMore?.direction === 'forward';
  };

  const refresh = async () => {
    if (queryClient.isFetching({ queryKey, exact: true }) || isWaitingForRetry()) return null;
    const { pages = [], pageParams = [] } = readList() ?? {};
    const wanted = [...pages.keys()].filter((index) => index === 0 || isPageChanging(pages[index]!));
    if (wanted.length < pages.length) {
      const fresh = await Promise.all(
        wanted.map(async (index) => [index, await readPage(pageParams[index]!)] as const),
      );
      const current = readList();
      const next = current && withFreshPages(current, name, new Map(fresh));
      if (next) {
        queryClient.setQueryData(queryKey, next);
        return null;
      }
    }
    await queryClient.refetchQueries({ queryKey, exact: true });
    return null;
  };

  const isAnyChanging = () => readList()?.pages.some(isPageChanging) ?? false;
  useQuery({
    // The key changes with the first page, from which the time is counted.
    queryKey: ['list-refresh', ...queryKey, list !== undefined],
    queryFn: refresh,
    enabled: list !== undefined,
    initialData: null,
    initialDataUpdatedAt: () => queryClient.getQueryState(queryKey)?.dataUpdatedAt,
    staleTime: SOON_MS,
    gcTime: 0,
    // Asked after each read, since rows may also come to rest without a change.
    refetchInterval: () => (isAnyChanging() ? SOON_MS : SLOWLY_MS),
    refetchIntervalInBackground: !isAnyChanging(),
    refetchOnWindowFocus: true,
  });
}
