import { Tooltip } from '@mui/material';
import type { CSSObject, Theme } from '@mui/material/styles';
import { memo } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { MeetingLinkWithTooltip, NOT_THE_OWNER } from '../meetings/meeting-link.tsx';
import { MeetingStatusChips } from '../meetings/meeting-status-chips.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLongDateTime, getShortDateTime } from '../ui/dates.ts';
import { ROW_HEIGHT } from '../ui/tables/long-table.tsx';
import { MeetingTags } from './meeting-tags.tsx';

/** Styles of all rows, set once for the table: while it scrolls there is no time for a style sheet per element. */
export const getRowStyles = (theme: Theme): CSSObject => ({
  '& > td:last-of-type': { textAlign: 'right' },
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

interface Props {
  meeting: Meeting;
  /** Id of the signed-in member. */
  accountId: string | undefined;
  /** Position in the whole list. */
  index: number;
  isWide: boolean;
}

export const MeetingRow = memo(function MeetingRow({ meeting, accountId, index, isWide }: Props) {
  const formatTime = isWide ? getLongDateTime : getShortDateTime;
  return (
    <tr className="meeting" aria-rowindex={index + 2} style={{ top: index * ROW_HEIGHT }}>
      <td>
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
      </td>
      {isWide && (
        <>
          <td>
            <MeetingTags {...meeting} />
          </td>
          <td>
            <MeetingStatusChips
              meetingStatus={meeting.status}
              duration={meeting.duration}
              activeSource={meeting.activeSource}
              neverHeld={meeting.neverHeld}
            />
          </td>
          <td>
            <Participants names={meeting.participants} />
          </td>
        </>
      )}
      <td>
        <OpenButton meeting={meeting} isOwn={meeting.accountId === accountId} />
      </td>
    </tr>
  );
});

export const placeholderWidths = (isWide: boolean) =>
  isWide ? ['70%', '60%', '50%', '80%', 24] : ['70%', 24];
