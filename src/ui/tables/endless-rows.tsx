import { type ReactNode, useEffect, useRef } from 'react';
import { useAlertContext } from '../alerts.tsx';
import { LoadingButton } from '../loading-button.tsx';
import { PlaceholderRow, ROW_HEIGHT, useRowsInView } from './long-table.tsx';

/** Further pages are asked for this many rows before the end comes into view. */
const ROWS_AHEAD = 10;
/** Stand at the end of the list for the page to come. */
const PLACEHOLDERS = 15;

/** How far a list has been read. */
export interface ListProgress {
  /** Nothing was read yet for the current filters. */
  isLoading: boolean;
  /** Present while nothing is known of the list because its first read failed. */
  onRetry?: () => void;
  hasNextPage: boolean;
  /** The last try to read the next page failed. */
  hasNextPageFailed: boolean;
  /** A page is being read, the next one or those on screen once more. */
  isFetching: boolean;
  handleFetchNextPage: () => void;
}

interface Props<Row> extends Omit<ListProgress, 'isLoading' | 'onRetry'> {
  rows: readonly Row[];
  renderRow: (row: Row, index: number) => ReactNode;
  placeholderWidths: (number | string)[];
  /** What the rows are, as in "The next meetings couldn't be loaded". */
  subject: string;
  /** Told when the end of a list of more rows than this comes into view. */
  endText: string;
  pageSize: number;
}

/** The rows of a long table that is read page by page. Only those near the window exist. */
export function EndlessRows<Row>({
  rows,
  renderRow,
  placeholderWidths,
  subject,
  endText,
  pageSize,
  hasNextPage,
  hasNextPageFailed,
  isFetching,
  handleFetchNextPage,
}: Props<Row>) {
  const rowsAtEnd = hasNextPageFailed ? 1 : PLACEHOLDERS;
  const count = rows.length + (hasNextPage ? rowsAtEnd : 0);
  const { bodyProps, indexes, lastVisible } = useRowsInView(count);
  const isEndNear = lastVisible >= rows.length - ROWS_AHEAD;
  // After a failure the member decides when to try again.
  const wantsMore = isEndNear && hasNextPage && !isFetching && !hasNextPageFailed;
  useEffect(() => {
    if (wantsMore) handleFetchNextPage();
  }, [wantsMore, handleFetchNextPage]);

  const renderNext = (index: number) =>
    hasNextPageFailed ? (
      <tr key={index} style={{ top: index * ROW_HEIGHT, gridTemplateColumns: '100%' }}>
        <td style={{ textAlign: 'center' }}>
          The next {subject} couldn't be loaded.{' '}
          <LoadingButton size="small" loading={isFetching} onClick={handleFetchNextPage}>
            Try again
          </LoadingButton>
        </td>
      </tr>
    ) : (
      <PlaceholderRow key={index} index={index} widths={placeholderWidths} />
    );
  return (
    <tbody {...bodyProps}>
      {indexes.map((index) => {
        const row = rows[index];
        return row === undefined ? renderNext(index) : renderRow(row, index);
      })}
      {!hasNextPage && rows.length > pageSize && <EndOfList text={endText} />}
    </tbody>
  );
}

/** Says so each time the end of a long list comes into view. */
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
