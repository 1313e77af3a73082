import type { UseInfiniteQueryResult } from '@tanstack/react-query';
import { useCallback } from 'react';
import type { ListProgress } from '../../ui/tables/endless-rows.tsx';

/** Request for one page of a list. */
export interface PageRequest {
  cursor?: string;
  limit?: number;
}

/** Number of records in the largest page, which still comes at once. */
const LARGEST_PAGE = 500;

/**
 * Request for the page after those with `count` records; undefined when there is none. Each page is as long as all
 * before it, so that reading a long list again takes a few requests only.
 */
export const nextPageRequest = (cursor: string | null | undefined, count: number): PageRequest | undefined =>
  cursor ? { cursor, limit: Math.min(count, LARGEST_PAGE) } : undefined;

const MINUTE_MS = 60_000;

/**
 * Options for long lists. One that is opened again shows at once all that was read of it, and is read again behind
 * that; `useListRefresh` follows what others do.
 */
export const LIST_READS = {
  refetchOnMount: 'always',
  staleTime: 5 * MINUTE_MS,
  gcTime: 30 * MINUTE_MS,
} as const;

/** Joins pages into one list. A record that moved between two reads can be on two of them; it is listed once. */
export const joinPages = <Listed extends { $id: string }>(pages: Listed[][]): Listed[] => [
  ...new Map(pages.flat().map((listed) => [listed.$id, listed])).values(),
];

/** State of a long list for its table: how far it has been read, and how to go on. */
export function useListProgress(list: UseInfiniteQueryResult): ListProgress {
  const { fetchNextPage } = list;
  const handleFetchNextPage = useCallback(() => {
    // A periodic re-read of the whole list must not be cut short by the next page.
    fetchNextPage({ cancelRefetch: false });
  }, [fetchNextPage]);
  return {
    isLoading: list.isPending,
    onRetry: list.isLoadingError ? list.refetch : undefined,
    hasNextPage: list.hasNextPage,
    hasNextPageFailed: list.isFetchNextPageError,
    isFetching: list.isFetching,
    handleFetchNextPage,
  };
}
