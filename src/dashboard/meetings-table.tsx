import Card from '@mui/material/Card';
import { styled } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useEffect, useRef } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { NO_MEETINGS_PICTURE } from '../core/no-team.tsx';
import type { Meeting } from '../meetings/meetings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { LongTable, PlaceholderRow, PlaceholderRows, useRowsInView } from '../ui/long-table.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { MEETING_TABLE_ROW_LIMIT } from './dashboard-store.ts';
import { MeetingTableFilters } from './filter-bar.tsx';
import { FailedRow, getRowStyles, MeetingRow, placeholderWidths } from './meeting-row.tsx';

const Table = styled(LongTable)(({ theme }) => ({
  '--columns': '80% 20%',
  [theme.breakpoints.up('md')]: { '--columns': '30% 10% 20% 30% 10%' },
  '& .meeting': getRowStyles(theme),
}));

const NARROW_HEAD = ['Meeting Details', ''];
const WIDE_HEAD = ['Meeting Details', 'Tags', 'Duration', 'Participants', ''];

/** Further pages are asked for this many rows before the end comes into view. */
const ROWS_AHEAD = 10;
/** Stand at the end of the list for the page to come. */
const PLACEHOLDERS = 15;

interface Props {
  meetings: Meeting[];
  /** How many meetings match, read or not. */
  total: number;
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

/** The team's meetings below their filters, page after page as the member scrolls. */
export function MeetingsTable(props: Props) {
  const { meetings, total, isLoading, onRetry } = props;
  const isWide = useResponsive('up', 'md');
  const isEmpty = !isLoading && meetings.length === 0;
  return (
    <Card square elevation={0}>
      <MeetingTableFilters isLoading={isLoading} />
      {onRetry && <NotLoaded message="The meetings couldn't be loaded." onRetry={onRetry} />}
      {isEmpty && !onRetry && <NoMeetings />}
      {!isEmpty && (
        <Table aria-label="Meetings" aria-rowcount={total + 1} aria-busy={isLoading}>
          <thead>
            <tr>
              {(isWide ? WIDE_HEAD : NARROW_HEAD).map((label) => (
                <th key={label} scope="col">
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          {isLoading ? (
            <PlaceholderRows count={MEETING_TABLE_ROW_LIMIT} widths={placeholderWidths(isWide)} />
          ) : (
            <MeetingRows {...props} isWide={isWide} />
          )}
        </Table>
      )}
    </Card>
  );
}

/** Only the rows near the window exist, so that thousands of them scroll as easily as a few. */
function MeetingRows({
  meetings,
  hasNextPage,
  hasNextPageFailed,
  isFetching,
  handleFetchNextPage,
  isWide,
}: Props & { isWide: boolean }) {
  const { account } = useAccountContext();
  const rowsAtEnd = hasNextPageFailed ? 1 : PLACEHOLDERS;
  const count = meetings.length + (hasNextPage ? rowsAtEnd : 0);
  const { bodyProps, indexes, lastVisible } = useRowsInView(count);
  const isEndNear = lastVisible >= meetings.length - ROWS_AHEAD;
  // After a failure the member decides when to try again.
  const wantsMore = isEndNear && hasNextPage && !isFetching && !hasNextPageFailed;
  useEffect(() => {
    if (wantsMore) handleFetchNextPage();
  }, [wantsMore, handleFetchNextPage]);

  return (
    <tbody {...bodyProps}>
      {indexes.map((index) => {
        const meeting = meetings[index];
        if (!meeting && hasNextPageFailed) {
          return (
            <FailedRow key={index} index={index} isRetrying={isFetching} onRetry={handleFetchNextPage} />
          );
        }
        if (!meeting) return <PlaceholderRow key={index} index={index} widths={placeholderWidths(isWide)} />;
        return (
          <MeetingRow
            key={meeting.$id}
            index={index}
            meeting={meeting}
            accountId={account?.$id}
            isWide={isWide}
          />
        );
      })}
      {!hasNextPage && meetings.length > MEETING_TABLE_ROW_LIMIT && <EndOfList />}
    </tbody>
  );
}

/** Says so each time the end of a long list comes into view. */
function EndOfList() {
  const { showAlert } = useAlertContext();
  const row = useRef<HTMLTableRowElement>(null);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) showAlert('No more meetings.', 'info');
    });
    observer.observe(row.current!);
    return () => observer.disconnect();
  }, [showAlert]);
  return <tr ref={row} aria-hidden style={{ position: 'absolute', bottom: 0, height: 1, width: 1 }} />;
}

function NoMeetings() {
  return (
    <>
      <img src={NO_MEETINGS_PICTURE} alt="" style={{ display: 'block', width: '100%' }} />
      <Typography
        sx={{
          p: 3,
          textAlign: 'center',
          color: 'text.secondary',
          bgcolor: 'greyBase.98',
          whiteSpace: 'pre-line',
        }}
      >
        {
          'There are no meetings matching to show. \nCreate a new meeting to get started or change the filters.'
        }
      </Typography>
    </>
  );
}
