import { useEffect, useRef } from 'react';
import { useAlertContext } from '../alerts.tsx';
import { LoadingButton } from '../loading-button.tsx';
import {
  type Column,
  PlaceholderRow,
  ROW_HEIGHT,
  TableRow,
  useIsPrinted,
  useRowsInView,
} from './long-table.tsx';

/** Distance from the end, in rows, at which the next page is read. */
const ROWS_AHEAD = 10;
/** Number of placeholder rows at the end while there are more pages. */
const PLACEHOLDERS = 15;

/** State of a list that is read page by page. */
export interface ListProgress {
  /** Whether nothing was read yet for the current filters. */
  isLoading: boolean;
  /** Reads the list again; present only if its first read failed. */
  onRetry?: () => void;
  hasNextPage: boolean;
  /** Whether the last try to read the next page failed. */
  hasNextPageFailed: boolean;
  /** Whether the next page is being read, or the shown ones again. */
  isFetching: boolean;
  handleFetchNextPage: () => void;
}

interface Props<Row> extends Omit<ListProgress, 'isLoading' | 'onRetry'> {
  rows: readonly Row[];
  columns: readonly Column<Row>[];
  /** Plural name of the rows, as in "The next meetings couldn't be loaded". */
  subject: string;
  /** The alert at the end of the list; lists of one page have none. */
  endText: string;
  pageSize: number;
}

/** Rows of a long table that is read page by page. Only those near the window are rendered. */
export function EndlessRows<Row extends { $id: string }>({
  rows,
  columns,
  subject,
  endText,
  pageSize,
  hasNextPage,
  hasNextPageFailed,
  isFetching,
  handleFetchNextPage,
}: Props<Row>) {
  const isPrinted = useIsPrinted();
  const rowsAtEnd = hasNextPageFailed || isPrinted ? 1 : PLACEHOLDERS;
  const count = rows.length + (hasNextPage ? rowsAtEnd : 0);
  const { bodyProps, indexes, lastVisible } = useRowsInView(count, isPrinted);
  const isEndNear = lastVisible >= rows.length - ROWS_AHEAD;
  // After a failure the member tries again with a button.
  const wantsMore = isEndNear && hasNextPage && !isFetching && !hasNextPageFailed;
  useEffect(() => {
    if (wantsMore) handleFetchNextPage();
  }, [wantsMore, handleFetchNextPage]);

  const renderNext = (index: number) =>
    hasNextPageFailed || isPrinted ? (
      <tr key={index} style={{ top: index * ROW_HEIGHT, gridTemplateColumns: '100%' }}>
        <td style={{ textAlign: 'center' }}>
          {isPrinted ? (
            `There are more ${subject}. To print them too, scroll to the end of the list first.`
          ) : (
            <>
              The next {subject} couldn't be loaded.{' '}
              <LoadingButton size="small" loading={isFetching} onClick={handleFetchNextPage}>
                Try again
              </LoadingButton>
            </>
          )}
        </td>
      </tr>
    ) : (
      <PlaceholderRow key={index} index={index} columns={columns} />
    );
  return (
    <tbody {...bodyProps}>
      {indexes.map((index) => {
        const row = rows[index];
        return row ? <TableRow key={row.$id} columns={columns} row={row} index={index} /> : renderNext(index);
      })}
      {!hasNextPage && rows.length > pageSize && <EndOfList text={endText} />}
    </tbody>
  );
}

/** Shows an alert each time the end of the list comes into view. */
function EndOfList({ text }: { text: string }) {
  const { showAlert } = useAlertContext();
  const row = useRef<HTMLTableRowElement>(null);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) showAlert(text, 'info');
    });
    observer.observe(row.current!);
    return () => observer.disconnect();
  }, [showAlert, text]);
  return <tr ref={row} aria-hidden style={{ position: 'absolute', bottom: 0, height: 1, width: 1 }} />;
}
