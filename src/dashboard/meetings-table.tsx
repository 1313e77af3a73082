import { Card, Typography } from '@mui/material';
import { styled } from '@mui/material/styles';
import type { Meeting } from '../meetings/meeting.ts';
import { getIllustration } from '../ui/illustrations.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { EndlessRows, type ListProgress } from '../ui/tables/endless-rows.tsx';
import { LongTable, PlaceholderRows, useShownColumns } from '../ui/tables/long-table.tsx';
import { MEETING_TABLE_ROW_LIMIT } from './dashboard-store.ts';
import { getCellStyles, useMeetingColumns } from './meeting-columns.tsx';
import { MeetingTableFilters } from './meeting-table-filters.tsx';

const Table = styled(LongTable)(({ theme }) => ({ '& tbody': getCellStyles(theme) }));

interface Props extends ListProgress {
  meetings: Meeting[];
  /** Number of all matching meetings, read or not. */
  total: number;
}

/** Table of the team's meetings below its filters; more are read as the member scrolls. */
export function MeetingsTable(props: Props) {
  const { meetings, total, isLoading, onRetry } = props;
  const columns = useShownColumns(useMeetingColumns());
  const isEmpty = !isLoading && meetings.length === 0;
  return (
    <Card>
      <MeetingTableFilters isLoading={isLoading} />
      {onRetry && <NotLoaded message="The meetings couldn't be loaded." onRetry={onRetry} />}
      {isEmpty && !onRetry && <NoMeetings />}
      {!isEmpty && (
        <Table aria-label="Meetings" aria-rowcount={total + 1} aria-busy={isLoading} columns={columns}>
          {isLoading ? (
            <PlaceholderRows count={MEETING_TABLE_ROW_LIMIT} columns={columns} />
          ) : (
            <EndlessRows
              {...props}
              rows={meetings}
              columns={columns}
              subject="meetings"
              endText="No more meetings."
              pageSize={MEETING_TABLE_ROW_LIMIT}
            />
          )}
        </Table>
      )}
    </Card>
  );
}

function NoMeetings() {
  return (
    <>
      <img src={getIllustration('no-meetings')} alt="" style={{ display: 'block', width: '100%' }} />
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
