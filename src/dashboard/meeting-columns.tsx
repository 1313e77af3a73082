import { Tooltip } from '@mui/material';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useMemo } from 'react';
import { Link } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { MeetingLinkWithTooltip, NOT_THE_OWNER } from '../meetings/meeting-link.tsx';
import { MeetingStatusChips } from '../meetings/meeting-status-chips.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLongDateTime, getShortDateTime } from '../ui/dates.ts';
import type { Column } from '../ui/tables/long-table.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { MeetingTags } from './meeting-tags.tsx';

/** Styles of all cells, set once for the table: while it scrolls there is no time for a style sheet per element. */
export const getCellStyles = (theme: Theme): CSSObject => ({
  '& .line': { display: 'flex', alignItems: 'center', gap: 4, whiteSpace: 'nowrap', overflow: 'hidden' },
  '& .time': { overflow: 'hidden', textOverflow: 'ellipsis' },
  // The ring around a focused name needs room within the line, which cuts off what stands out.
  '& .name': { gap: 8, margin: -4, padding: 4, color: theme.palette.text.primary },
  '& .deleted': {
    width: 8,
    height: 8,
    flexShrink: 0,
    borderRadius: '50%',
    backgroundColor: theme.palette.error.light,
  },
  '& .participants': {
    display: '-webkit-box',
    WebkitLineClamp: 2,
    WebkitBoxOrient: 'vertical',
    overflow: 'hidden',
    overflowWrap: 'anywhere',
    whiteSpace: 'normal',
  },
  '& .others': {
    padding: '0 8px',
    borderRadius: 100,
    backgroundColor: theme.palette.greyBase[96],
    color: theme.palette.text.tertiary,
    fontWeight: 600,
  },
  '& .open': {
    display: 'inline-flex',
    padding: 8,
    border: 0,
    backgroundColor: 'transparent',
    borderRadius: '50%',
    color: theme.palette.grey.main,
    '&:hover': { backgroundColor: theme.palette.greyBase[96] },
    '&[aria-disabled]': { opacity: theme.palette.action.disabledOpacity, backgroundColor: 'transparent' },
  },
});

const SHOWN_PARTICIPANTS = 2;

function Participants({ names }: { names: string[] }) {
  const others = names.slice(SHOWN_PARTICIPANTS);
  return (
    <div className="line">
      <span className="participants">{names.slice(0, SHOWN_PARTICIPANTS).join(', ')}</span>
      {others.length > 0 && (
        <Tooltip title={others.join(', ')}>
          <span className="others">+{others.length}</span>
        </Tooltip>
      )}
    </div>
  );
}

function OpenButton({ meeting, isOwn }: { meeting: Meeting; isOwn: boolean }) {
  const { teamId, $id, status, description } = meeting;
  const icon = <AppIcon icon="ri:arrow-right-s-line" fontSize="large" />;
  const label = `Open ${description}`;
  if (status === 'created' && !isOwn) {
    return (
      <Tooltip title={NOT_THE_OWNER} describeChild placement="top">
        <button type="button" className="open" aria-disabled aria-label={label}>
          {icon}
        </button>
      </Tooltip>
    );
  }
  const open = status === 'created' ? appRoutes.meeting : appRoutes.meetingHistorySingular;
  return (
    // The name leads there too: one stop for the keys is enough in a list of hundreds.
    <Link className="open" to={open(teamId, $id)} tabIndex={-1} aria-label={label}>
      {icon}
    </Link>
  );
}

/** Columns of the table of meetings. */
export function useMeetingColumns(): Column<Meeting>[] {
  const { account } = useAccountContext();
  const accountId = account?.$id;
  const isWide = useResponsive('up', 'md');
  return useMemo(
    () => [
      {
        label: 'Meeting Details',
        width: 'minmax(0, 30fr)',
        cell: (meeting) => <Details meeting={meeting} accountId={accountId} isWide={isWide} />,
      },
      {
        label: 'Tags',
        width: 'minmax(0, 10fr)',
        from: 'md',
        cell: (meeting) => <MeetingTags {...meeting} />,
      },
      {
        label: 'Duration',
        width: 'minmax(0, 20fr)',
        from: 'md',
        cell: ({ status, duration, activeSource, neverHeld }) => (
          <MeetingStatusChips
            meetingStatus={status}
            duration={duration}
            activeSource={activeSource}
            neverHeld={neverHeld}
          />
        ),
      },
      {
        label: 'Participants',
        width: 'minmax(0, 30fr)',
        from: 'md',
        cell: ({ participants }) => <Participants names={participants} />,
      },
      {
        label: 'Open',
        isLabelHidden: true,
        width: '80px',
        align: 'right',
        cell: (meeting) => <OpenButton meeting={meeting} isOwn={meeting.accountId === accountId} />,
      },
    ],
    [accountId, isWide],
  );
}

interface DetailsProps {
  meeting: Meeting;
  /** Id of the signed-in member. */
  accountId: string | undefined;
  isWide: boolean;
}

function Details({ meeting, accountId, isWide }: DetailsProps) {
  const formatTime = isWide ? getLongDateTime : getShortDateTime;
  return (
    <>
      <div className="line name">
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
            <span className="deleted" role="img" aria-label="This meeting is scheduled for deletion" />
          </Tooltip>
        )}
      </div>
      <div className="line">
        <AppIcon icon="mdi:clock-time-four-outline" fontSize="xsmall" />
        <span className="time">{formatTime(meeting.startTime || meeting.$createdAt)}</span>
      </div>
    </>
  );
}
