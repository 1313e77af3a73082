import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import IconButton from '@mui/material/IconButton';
import Skeleton from '@mui/material/Skeleton';
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { Link } from 'react-router';
import type { Meeting } from '../capture/meetings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLongDateTime } from '../ui/dates.ts';
import { MeetingLinkWithTooltip, NOT_THE_OWNER } from '../ui/meeting-link.tsx';
import { MeetingStatusChips } from '../ui/meeting-status-chips.tsx';
import { MeetingTags } from './meeting-tags.tsx';

/** Every row is as high, whatever it shows: placeholders give way to meetings without a jump. */
export const ROW_HEIGHT = 72;

const Row = styled('tr')(({ theme }) => ({
  height: ROW_HEIGHT,
  '& > td': {
    height: ROW_HEIGHT,
    padding: theme.spacing(0, 2),
    overflow: 'hidden',
    borderBottom: `1px solid ${theme.palette.divider}`,
  },
  '& > td:first-of-type': { paddingLeft: theme.spacing(3) },
}));

const SHOWN_PARTICIPANTS = 2;

function Participants({ names }: { names: string[] }) {
  const others = names.slice(SHOWN_PARTICIPANTS);
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <Typography
        variant="body2"
        sx={{
          color: 'text.secondary',
          display: '-webkit-box',
          WebkitLineClamp: 2,
          WebkitBoxOrient: 'vertical',
          overflow: 'hidden',
          overflowWrap: 'anywhere',
        }}
      >
        {names.slice(0, SHOWN_PARTICIPANTS).join(', ')}
      </Typography>
      {others.length > 0 && (
        <Tooltip title={others.join(', ')}>
          <Chip size="small" label={`+${others.length}`} />
        </Tooltip>
      )}
    </Box>
  );
}

function OpenButton({ meeting, isOwn }: { meeting: Meeting; isOwn: boolean }) {
  const { teamId, $id, status, description } = meeting;
  const icon = <AppIcon icon="ri:arrow-right-s-line" fontSize="large" />;
  if (status === 'created' && !isOwn) {
    return (
      <Tooltip title={NOT_THE_OWNER} placement="top">
        <span>
          <IconButton disabled aria-label={`Open ${description}`}>
            {icon}
          </IconButton>
        </span>
      </Tooltip>
    );
  }
  const path =
    status === 'created'
      ? `/app/teams/${teamId}/meetings/${$id}`
      : `/app/team/${teamId}/meetings/${$id}/history`;
  return (
    <IconButton component={Link} to={path} aria-label={`Open ${description}`}>
      {icon}
    </IconButton>
  );
}

interface Props {
  meeting: Meeting;
  /** The signed-in member. */
  accountId: string | undefined;
  /** Its place in the whole list, for those who hear the table. */
  rowIndex: number;
  isWide: boolean;
}

export const MeetingRow = memo(function MeetingRow({ meeting, accountId, rowIndex, isWide }: Props) {
  return (
    <Row aria-rowindex={rowIndex}>
      <td>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
          <MeetingLinkWithTooltip
            teamId={meeting.teamId}
            meetingId={meeting.$id}
            meetingStatus={meeting.status}
            meetingName={meeting.description}
            meetingOwnerId={meeting.accountId}
            accountId={accountId}
            isDescriptionGenerated={meeting.isDescriptionGenerated}
          />
          {meeting.deletionId && (
            <Tooltip title="This meeting is scheduled for deletion">
              <Box
                role="img"
                aria-label="This meeting is scheduled for deletion"
                sx={{ width: 8, height: 8, flexShrink: 0, borderRadius: '50%', bgcolor: 'error.light' }}
              />
            </Tooltip>
          )}
        </Box>
        <Typography
          variant="body2"
          noWrap
          sx={{ display: 'flex', alignItems: 'center', gap: 0.5, color: 'text.secondary' }}
        >
          <AppIcon icon="mdi:clock-time-four-outline" fontSize="xsmall" />
          {getLongDateTime(meeting.startTime || meeting.$createdAt)}
        </Typography>
      </td>
      {isWide && (
        <>
          <td>
            <MeetingTags tags={meeting.tags} status={meeting.status} private={meeting.private} />
          </td>
          <td>
            <MeetingStatusChips
              meetingStatus={meeting.status}
              duration={meeting.duration}
              activeSource={meeting.activeSource}
            />
          </td>
          <td>
            <Participants names={meeting.participants} />
          </td>
        </>
      )}
      <td style={{ textAlign: 'right' }}>
        <OpenButton meeting={meeting} isOwn={meeting.accountId === accountId} />
      </td>
    </Row>
  );
});

const PLACEHOLDER_WIDTHS = ['70%', '60%', '50%', '80%', 24];

export function PlaceholderRow({ isWide }: { isWide: boolean }) {
  const widths = isWide ? PLACEHOLDER_WIDTHS : ['70%', 24];
  return (
    <Row aria-hidden>
      {widths.map((width, index) => (
        <td key={index}>
          <Skeleton animation={false} width={width} sx={{ ml: width === 24 ? 'auto' : 0 }} />
        </td>
      ))}
    </Row>
  );
}
