import {
  Box,
  IconButton,
  Skeleton,
  Stack,
  TableCell,
  TableRow,
  type TableRowProps,
  Tooltip,
  Typography,
} from '@mui/material';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { MeetingLinkWithTooltip } from '../../meetings/meeting-link.tsx';
import { MeetingStatusChips } from '../../meetings/meeting-status-chips.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatDate, getTimeOfDay } from '../../ui/dates.ts';
import { NULL_DISPLAY_VALUE } from '../../ui/text.ts';

const PLACEHOLDERS = 5;

interface RowProps {
  meeting: Meeting;
  /** Name of the meeting's owner; undefined for somebody who has left the team. */
  owner: string | undefined;
  /** Content before the meeting's name; without it the space stays empty. */
  lead?: ReactNode;
  isNested?: boolean;
}

interface Column {
  label: string;
  width: string | Record<string, string>;
  /** The narrowest window that shows the column. */
  from?: 'sm' | 'md';
  Cell: (row: RowProps) => ReactNode;
}

/** Columns of the table of a person's meetings: its head, its rows and its placeholders are made from them. */
const COLUMNS: Column[] = [
  { label: 'Meeting Details', width: { xs: '85%', sm: '65%', md: '50%' }, Cell: Details },
  {
    label: 'Duration',
    width: '20%',
    from: 'md',
    Cell: ({ meeting }) => (
      <MeetingStatusChips
        meetingStatus={meeting.status}
        duration={meeting.duration}
        activeSource={meeting.activeSource}
        neverHeld={meeting.neverHeld}
      />
    ),
  },
  {
    label: 'Owner',
    width: '20%',
    from: 'sm',
    Cell: ({ owner }) =>
      owner ?? (
        <Box component="span" sx={{ color: 'text.disabled' }}>
          {NULL_DISPLAY_VALUE}
        </Box>
      ),
  },
  {
    label: '',
    width: { xs: '15%', md: '10%' },
    Cell: ({ meeting: { teamId, $id, description } }) => (
      <IconButton
        component={Link}
        to={appRoutes.meetingHistory(teamId, $id)}
        aria-label={`Open ${description}`}
      >
        <AppIcon icon="ri:arrow-right-s-line" />
      </IconButton>
    ),
  },
];

export const COLUMN_COUNT = COLUMNS.length;

/** Row with a cell for each column for which the window has room. */
const CellsRow = ({ cell, ...props }: { cell: (column: Column) => ReactNode } & TableRowProps) => (
  <TableRow {...props}>
    {COLUMNS.map((column) => (
      <TableCell
        key={column.label}
        align={column.label ? 'left' : 'right'}
        sx={{ width: column.width, display: column.from && { xs: 'none', [column.from]: 'table-cell' } }}
      >
        {cell(column)}
      </TableCell>
    ))}
  </TableRow>
);

export const HeadRow = () => (
  <CellsRow sx={{ '& th': { color: 'text.secondary', fontWeight: 600 } }} cell={({ label }) => label} />
);

export const MeetingRow = (row: RowProps) => (
  <CellsRow sx={row.isNested ? { bgcolor: '#F2ECE6' } : undefined} cell={({ Cell }) => <Cell {...row} />} />
);

function Details({ meeting, lead, isNested = false }: RowProps) {
  const { account } = useAccountContext();
  const { $id, teamId, description, startTime, deletionId } = meeting;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
      <Box sx={{ width: isNested ? 56 : 32, flexShrink: 0 }}>{lead}</Box>
      <Box sx={{ minWidth: 0 }}>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
          <MeetingLinkWithTooltip
            teamId={teamId}
            meetingId={$id}
            meetingStatus={meeting.status}
            meetingName={description}
            meetingOwnerId={meeting.accountId}
            accountId={account?.$id}
            isDescriptionGenerated={meeting.isDescriptionGenerated}
          />
          {deletionId && (
            <Tooltip title="This meeting is scheduled for deletion">
              <Box
                role="img"
                aria-label="This meeting is scheduled for deletion"
                sx={{ width: 8, height: 8, flexShrink: 0, borderRadius: '50%', bgcolor: 'error.light' }}
              />
            </Tooltip>
          )}
        </Stack>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {formatDate(startTime)} • {getTimeOfDay(startTime)}
        </Typography>
      </Box>
    </Stack>
  );
}

export const PlaceholderRows = () =>
  Array.from({ length: PLACEHOLDERS }, (_, index) => (
    <CellsRow
      key={index}
      aria-hidden
      cell={({ label }) => (
        <Skeleton animation={false} width={label ? '70%' : 24} sx={{ my: 1, ml: label ? 0 : 'auto' }} />
      )}
    />
  ));
