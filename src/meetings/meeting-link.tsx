import { Tooltip } from '@mui/material';
import { type CSSObject, styled, type Theme } from '@mui/material/styles';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { TWO_LINES } from '../ui/tables/two-lines.ts';

export const NOT_THE_OWNER = 'You are not the owner of this meeting';

interface MeetingAddress {
  teamId: string;
  meetingId: string;
  meetingStatus: string;
}

/** Address of a meeting: the live page before it was held, afterwards its review. */
function getMeetingPath({ teamId, meetingId, meetingStatus }: MeetingAddress): string {
  const open = meetingStatus === 'created' ? appRoutes.meeting : appRoutes.meetingHistory;
  return open(teamId, meetingId);
}

interface Props extends MeetingAddress {
  meetingName: string;
  meetingOwnerId: string;
  /** The signed-in member's account. */
  accountId: string | undefined;
  /** Whether the service made the name up. */
  isDescriptionGenerated: boolean;
}

const nameStyle = ({ breakpoints }: Theme): CSSObject => ({
  fontWeight: 600,
  color: 'inherit',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  // The person's name mostly stands last.
  [breakpoints.down('md')]: TWO_LINES,
});

const NameText = styled('span')(({ theme }) => nameStyle(theme));
const NameLink = styled(Link)(({ theme }) => ({
  ...nameStyle(theme),
  '&:not(:hover)': { textDecoration: 'none' },
}));

/** A meeting's name as a link to it. Only the owner can open a meeting that was not held yet. */
export function MeetingLinkWithTooltip(props: Props) {
  const { meetingName, meetingStatus, meetingOwnerId, accountId, isDescriptionGenerated } = props;
  const fontStyle = isDescriptionGenerated ? 'italic' : undefined;
  if (meetingStatus === 'created' && meetingOwnerId !== accountId) {
    return (
      <Tooltip title={NOT_THE_OWNER} describeChild placement="top">
        <NameText style={{ fontStyle }}>{meetingName}</NameText>
      </Tooltip>
    );
  }
  return (
    <NameLink to={getMeetingPath(props)} style={{ fontStyle }}>
      {meetingName}
    </NameLink>
  );
}
