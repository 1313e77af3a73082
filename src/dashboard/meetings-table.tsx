import Card from '@mui/material/Card';
import { styled } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useWindowVirtualizer } from '@tanstack/react-virtual';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { Meeting } from '../capture/meetings.ts';
import { useAccountContext } from '../core/account.tsx';
import { useAlertContext } from '../core/alerts.tsx';
import noMeetings from '../ui/pictures/no-meetings.svg';
import { useResponsive } from '../ui/use-responsive.ts';
import { MEETING_TABLE_ROW_LIMIT } from './dashboard-store.ts';
import { MeetingTableFilters } from './filter-bar.tsx';
import { MeetingRow, PlaceholderRow, ROW_HEIGHT } from './meeting-row.tsx';

const Table = styled('table')(({ theme }) => ({
  width: '100%',
  tableLayout: 'fixed',
  borderCollapse: 'collapse',
  '& th': {
    height: theme.spacing(5),
    padding: theme.spacing(0, 2),
    textAlign: 'left',
    borderBlock: `1px solid ${theme.palette.divider}`,
    color: theme.palette.text.secondary,
    ...theme.typography.body2,
    fontWeight: 600,
  },
  '& th:first-of-type': { paddingLeft: theme.spacing(3) },
}));

interface HeadCell {
  label: string;
  width: string;
}

const DETAILS = { label: 'Meeting Details' };
const WIDE_HEAD: HeadCell[] = [
  { ...DETAILS, width: '30%' },
  { label: 'Tags', width: '10%' },
  { label: 'Duration', width: '20%' },
  { label: 'Participants', width: '30%' },
  { label: '', width: '10%' },
];
const NARROW_HEAD: HeadCell[] = [
  { ...DETAILS, width: '80%' },
  { label: '', width: '20%' },
];

/** Further pages are asked for this many rows before the end comes into view. */
const ROWS_AHEAD = 10;

interface Props {
  meetings: Meeting[];
  /** How many meetings match, read or not. */
  total: number;
  /** Nothing was read yet for the current filters. */
  isLoading: boolean;
  hasNextPage: boolean;
  isFetchingNextPage: boolean;
  handleFetchNextPage: () => void;
}

/** The team's meetings below their filters, page after page as the member scrolls. */
export function MeetingsTable(props: Props) {
  const { meetings, total, isLoading } = props;
  const isWide = useResponsive('up', 'md');
  const isEmpty = !isLoading && meetings.length === 0;
  return (
    <Card square elevation={0} sx={{ containerType: 'inline-size' }}>
      <MeetingTableFilters isLoading={isLoading} />
      {isEmpty ? (
        <NoMeetings />
      ) : (
        <Table aria-label="Meetings" aria-rowcount={total + 1} aria-busy={isLoading}>
          <thead>
            <tr>
              {(isWide ? WIDE_HEAD : NARROW_HEAD).map(({ label, width }) => (
                <th key={label} scope="col" style={{ width }}>
                  {label}
                </th>
              ))}
            </tr>
          </thead>
          {isLoading ? (
            <tbody>
              {Array.from({ length: MEETING_TABLE_ROW_LIMIT }, (_, index) => (
                <PlaceholderRow key={index} isWide={isWide} />
              ))}
            </tbody>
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
  isFetchingNextPage,
  handleFetchNextPage,
  isWide,
}: Props & { isWide: boolean }) {
  const { account } = useAccountContext();
  const body = useRef<HTMLTableSectionElement>(null);
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    setTop((body.current?.getBoundingClientRect().top ?? 0) + window.scrollY);
  }, []);

  const count = meetings.length + (hasNextPage ? 1 : 0);
  const virtualizer = useWindowVirtualizer({
    count,
    estimateSize: () => ROW_HEIGHT,
    overscan: 8,
    scrollMargin: top,
  });
  const rows = virtualizer.getVirtualItems();
  const before = (rows[0]?.start ?? top) - top;
  const after = virtualizer.getTotalSize() - ((rows.at(-1)?.end ?? top) - top);

  const lastVisible = virtualizer.range?.endIndex ?? 0;
  const wantsMore = hasNextPage && !isFetchingNextPage && lastVisible >= meetings.length - ROWS_AHEAD;
  useEffect(() => {
    if (wantsMore) handleFetchNextPage();
  }, [wantsMore, handleFetchNextPage]);

  return (
    <tbody ref={body}>
      {before > 0 && <tr aria-hidden style={{ height: before }} />}
      {rows.map(({ index }) => {
        const meeting = meetings[index];
        return meeting ? (
          <MeetingRow
            key={meeting.$id}
            meeting={meeting}
            accountId={account?.$id}
            rowIndex={index + 2}
            isWide={isWide}
          />
        ) : (
          <PlaceholderRow key="next" isWide={isWide} />
        );
      })}
      {after > 0 && <tr aria-hidden style={{ height: after }} />}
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
  return <tr ref={row} aria-hidden style={{ height: 1 }} />;
}

function NoMeetings() {
  return (
    <>
      <img src={noMeetings} alt="" style={{ display: 'block', width: '100%' }} />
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
