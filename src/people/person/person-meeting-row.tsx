import { Box, IconButton, Skeleton, Stack, TableCell, TableRow, Tooltip, Typography } from '@mui/material';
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

const FROM_SM = { display: { xs: 'none', sm: 'table-cell' } };
const FROM_MD = { display: { xs: 'none', md: 'table-cell' } };

export const COLUMNS = [
  { label: 'Meeting Details', sx: { width: { xs: '85%', sm: '65%', md: '50%' } } },
  { label: 'Duration', sx: { width: '20%', ...FROM_MD } },
  { label: 'Owner', sx: { width: '20%', ...FROM_SM } },
  { label: '', sx: { width: { xs: '15%', md: '10%' } } },
];

interface RowProps {
  meeting: Meeting;
  /** Name of the meeting's owner; undefined for somebody who has left the team. */
  owner: string | undefined;
  /** Content before the meeting's name; without it the space stays empty. */
  lead?: ReactNode;
  isNested?: boolean;
}

export function MeetingRow({ meeting, owner, lead, isNested = false }: RowProps) {
  const { account } = useAccountContext();
  const { $id, teamId, description, startTime, deletionId } = meeting;
  return (
    <TableRow sx={isNested ? { bgcolor: '#F2ECE6' } : undefined}>
      <TableCell>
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
      </TableCell>
      <TableCell sx={FROM_MD}>
        <MeetingStatusChips
          meetingStatus={meeting.status}
          duration={meeting.duration}
          activeSource={meeting.activeSource}
          neverHeld={meeting.neverHeld}
        />
      </TableCell>
      <TableCell sx={FROM_SM}>
        {owner ?? (
          <Box component="span" sx={{ color: 'text.disabled' }}>
            {NULL_DISPLAY_VALUE}
          </Box>
        )}
      </TableCell>
      <TableCell align="right">
        <IconButton
          component={Link}
          to={appRoutes.meetingHistory(teamId, $id)}
          aria-label={`Open ${description}`}
        >
          <AppIcon icon="ri:arrow-right-s-line" />
        </IconButton>
      </TableCell>
    </TableRow>
  );
}

export const PlaceholderRows = () =>
  Array.from({ length: PLACEHOLDERS }, (_, index) => (
    <TableRow key={index} aria-hidden>
      {COLUMNS.map(({ label, sx }) => (
        <TableCell key={label} sx={{ ...sx, width: undefined }}>
          <Skeleton animation={false} width={label ? '70%' : 24} sx={{ my: 1, ml: label ? 0 : 'auto' }} />
        </TableCell>
      ))}
    </TableRow>
  ));
