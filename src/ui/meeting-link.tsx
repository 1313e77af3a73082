import Link from '@mui/material/Link';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { Link as RouterLink } from 'react-router';

export const NOT_THE_OWNER = 'You are not the owner of this meeting';

interface MeetingAddress {
  teamId: string;
  meetingId: string;
  meetingStatus: string;
}

/** A meeting that was not held yet opens its live page, every other its review. */
export function getMeetingPath({ teamId, meetingId, meetingStatus }: MeetingAddress): string {
  const livePage = `/app/teams/${teamId}/meetings/${meetingId}`;
  return meetingStatus === 'created' ? livePage : `${livePage}/history`;
}

interface Props extends MeetingAddress {
  meetingName: string;
  meetingOwnerId: string;
  /** The signed-in member. */
  accountId: string | undefined;
  /** The service made the name up. */
  isDescriptionGenerated: boolean;
}

/** A meeting's name, which opens it. Meetings to come open only for their owner. */
export function MeetingLinkWithTooltip(props: Props) {
  const { meetingName, meetingStatus, meetingOwnerId, accountId, isDescriptionGenerated } = props;
  const look = { fontWeight: 600, fontStyle: isDescriptionGenerated ? 'italic' : undefined };
  if (meetingStatus === 'created' && meetingOwnerId !== accountId) {
    return (
      <Tooltip title={NOT_THE_OWNER} placement="top">
        <Typography noWrap component="span" sx={look}>
          {meetingName}
        </Typography>
      </Tooltip>
    );
  }
  return (
    <Link
      component={RouterLink}
      to={getMeetingPath(props)}
      color="inherit"
      underline="hover"
      noWrap
      sx={look}
    >
      {meetingName}
    </Link>
  );
}
