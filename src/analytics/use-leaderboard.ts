import { useMemo, useState } from 'react';
import { useLocalStorage } from '../ui/local-storage.ts';
import type { AnalyticsMember } from './analytics.ts';
import {
  additionalCells,
  type ColumnId,
  getComparator,
  type LeaderboardColumn,
  type SortOrder,
  toLeaderboardRow,
} from './leaderboard-rows.ts';

const ROWS_PER_PAGE = 100;

/** Sorted rows of the leaderboard, and the columns that were added. */
export function useLeaderboard(members: AnalyticsMember[]) {
  const [order, setOrder] = useState<SortOrder>('asc');
  const [orderBy, setOrderBy] = useState<ColumnId>('name');
  const [stored, setStored] = useLocalStorage<LeaderboardColumn[]>(
    'analytics.leaderboard.additionalColumns',
    [],
  );
  const visibleRows = useMemo(
    () => members.map(toLeaderboardRow).toSorted(getComparator(order, orderBy)).slice(0, ROWS_PER_PAGE),
    [members, order, orderBy],
  );
  // The browser's storage may hold anything.
  const additionalColumns = [stored]
    .flat()
    .flatMap((column) => additionalCells.filter(({ id }) => id === column?.id));
  return {
    visibleRows,
    isCut: visibleRows.length < members.length,
    order,
    orderBy,
    additionalColumns,
    sortBy: (column: ColumnId) => {
      setOrder(orderBy === column && order === 'asc' ? 'desc' : 'asc');
      setOrderBy(column);
    },
    toggleColumn: (column: LeaderboardColumn) => {
      const others = additionalColumns.filter((other) => other !== column);
      setStored(others.length < additionalColumns.length ? others : [...others, column]);
    },
  };
}

export type LeaderboardState = ReturnType<typeof useLeaderboard>;
