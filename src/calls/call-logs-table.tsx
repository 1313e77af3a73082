/*
 * Draws the call log as a table, or in its place a notice with a retry or an empty state.
 * CallLogsTable chooses among the three, then builds its columns anew on each render from the
 * screen's width and the call-back button. That button's renderer comes from a hook called once
 * for the table, so the rows share one idea of which call is being started. The remaining cells
 * are drawn from the row alone, which already holds the other party's number, person and name.
 */
import { Avatar, Badge, Box, CircularProgress, IconButton, Stack, Tooltip, Typography } from '@mui/material';
import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { usePermissions } from '../core/permissions.tsx';
import { formatDuration } from '../meetings/meeting-status-chips.tsx';
import { MemberAvatar } from '../members/member-avatar.tsx';
import { type CallerIdNumber, useCallerId } from '../telephony/caller-ids.ts';
import { useCalls } from '../telephony/calls.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getShortDateTime } from '../ui/dates.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { getIllustration } from '../ui/illustrations.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { formatPhoneNumber } from '../ui/phone-numbers.ts';
import { type Column, DataTable } from '../ui/tables/data-table.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { type CallRow, kindOf } from './call-types.ts';
import { isOnCall, ON_CALL, useStartCall } from './use-start-call.ts';

interface Props {
  teamId?: string;
  /** Absent while loading. */
  calls?: CallRow[];
  areNamesLoading: boolean;
  /** Present when the first read failed, so that there is nothing to show. */
  onRetry?: () => void;
}

/**
 * The empty teamId stands for no selected team. Both hooks run before the early returns, since
 * React needs the same hooks in the same order on each render.
 */
export function CallLogsTable({ teamId = '', calls, areNamesLoading, onRetry }: Props) {
  const isWide = useResponsive('up', 'lg');
  const callBackButton = useCallBackButton(teamId);
  // A failed read comes before the empty state, and its sign is the callback itself, not a
  // separate flag.
  if (onRetry) return <NotLoaded message="Error Fetching Call Logs" onRetry={onRetry} />;
  // While the log loads, calls is undefined, so this comparison is false and the table below is
  // drawn without rows. Only a list that is there and has no entries counts as empty.
  if (calls?.length === 0) return <NoCalls />;
  const columns: Column<CallRow>[] = [
    {
      label: 'Call Details',
      width: 'minmax(0, 1fr)',
      // Only a row with a person waits for names. A call without one has no name to come, so its
      // picture shows at once.
      cell: (call) => (
        // The picture's badge reaches below it, where the cell would cut it.
        <Stack direction="row" sx={{ alignItems: 'center', gap: 2, py: 1 }}>
          {areNamesLoading && call.personId ? (
            <CircularProgress size={16} aria-label="Loading" />
          ) : (
            <CallAvatar call={call} />
          )}
          <Party call={call} />
        </Stack>
      ),
    },
    {
      label: 'Date & Time',
      width: isWide ? '20%' : '220px',
      from: 'sm',
      cell: ({ callTime }) => getShortDateTime(callTime),
    },
    {
      label: 'Duration',
      width: isWide ? '20%' : '120px',
      from: 'md',
      // Compared with null, not tested for truth, so that a call of 0 seconds is still formatted
      // and only one without a duration gets the dash.
      cell: ({ duration }) => (duration === null ? '—' : formatDuration(duration)),
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: isWide ? '10%' : '112px',
      align: 'right',
      cell: (call) => (
        <>
          {callBackButton(call)}
          <MeetingLink call={call} />
        </>
      ),
    },
  ];
  return <DataTable label="Calls" columns={columns} rows={calls} getKey={({ id }) => id} placeholders={8} />;
}

/**
 * Stands both for a log without calls and for filters that match none, as the table gets the
 * filtered rows and can't tell the two apart.
 */
function NoCalls() {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, p: 4, bgcolor: 'greyBase.98' }}>
      <img src={getIllustration('empty-table')} alt="" height={120} />
      <Typography sx={{ textAlign: 'center', color: 'text.secondary' }}>
        There are no matching calls to show. <br />
        Start a new call to get started or change the filters.
      </Typography>
    </Stack>
  );
}

/** Renderer of a row's button to call back, for members who may hold meetings and have a number to call from. */
function useCallBackButton(teamId: string) {
  const { data: callerId } = useCallerId(teamId);
  const startCall = useStartCall(teamId);
  // Id of the row whose call is being started. It puts the spinner in that row and disables the
  // buttons of the others too.
  const [calledRow, setCalledRow] = useState<string>();
  const isCalling = useCalls(isOnCall);
  const { hasScope } = usePermissions();
  // Undefined without the scope, while the numbers load, or when there are none; in each case no
  // button is drawn. The table offers no choice of number, so the first one is used.
  const ownNumber = hasScope('meetings.edit') ? callerId?.phoneNumbers[0] : undefined;

  const callBack = async ({ id, phoneNumber }: CallRow, from: CallerIdNumber) => {
    // Set before the wait, because startCall first checks the microphone and creates a meeting,
    // and a second click in that time would start another call. The result isn't needed here,
    // since startCall tells the member of a failure.
    setCalledRow(id);
    await startCall(from, phoneNumber);
    setCalledRow(undefined);
  };
  // createData writes a missing number as '', for which React draws nothing, just as for
  // undefined.
  return (call: CallRow) =>
    // Whoever withholds the number can't be called back.
    ownNumber &&
    call.phoneNumber && (
      <IconButtonTooltip
        title={isCalling ? ON_CALL : 'Call back'}
        aria-label="Call back"
        disabled={isCalling || calledRow !== undefined}
        onClick={() => callBack(call, ownNumber)}
      >
        {call.id === calledRow ? (
          <CircularProgress size={16} aria-label="Loading" />
        ) : (
          <AppIcon icon="ic:outline-phone" />
        )}
      </IconButtonTooltip>
    );
}

function MeetingLink({ call: { teamId, meetingId, duration } }: { call: CallRow }) {
  // The column is aligned to the right, so the empty box takes the place of the link; without it,
  // the call-back button would move to the edge in rows that have no meeting or no duration.
  if (!meetingId || duration === null)
    return <Box component="span" sx={{ display: 'inline-block', width: 36 }} />;
  return (
    <IconButton component={Link} to={appRoutes.meetingHistory(teamId, meetingId)} aria-label="Open meeting">
      <AppIcon icon="ri:arrow-right-s-line" />
    </IconButton>
  );
}

/** Picture of the other party, with the kind of call as its badge. */
function CallAvatar({ call }: { call: CallRow }) {
  const { label, icon, color, background } = kindOf(call);
  // The selector repeats the badge's class to outweigh the library's own rule for its position,
  // which has one class less.
  return (
    <Badge
      overlap="circular"
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      // Beside the letters.
      sx={{ '& .MuiBadge-badge.MuiBadge-badge': { right: '5%', bottom: '5%' } }}
      badgeContent={
        <Tooltip title={label}>
          <Box
            role="img"
            aria-label={label}
            sx={{ display: 'grid', p: 0.25, borderRadius: '50%', color, bgcolor: background }}
          >
            <AppIcon icon={icon} width={16} height={16} />
          </Box>
        </Tooltip>
      }
    >
      {call.name ? (
        <MemberAvatar name={call.name} />
      ) : (
        <Avatar>
          <AppIcon icon="mdi:account" />
        </Avatar>
      )}
    </Badge>
  );
}

/** Whether a name is only a phone number, as for some persons. */
const isNumber = (name: string) => /^\+.{9}/.test(name);

function Party({ call: { teamId, phoneNumber, personId, name } }: { call: CallRow }) {
  // A missing number gets words in its place, so a caller who is known but withholds the number
  // shows as the name above "Unknown number".
  const number = formatPhoneNumber(phoneNumber) || 'Unknown number';
  // A name such as "+16175550100" counts as a number, so the formatted number is shown once
  // instead of twice. An absent or empty name has the same effect.
  const hasName = name && !isNumber(name);
  const text = (
    <>
      <Typography noWrap sx={{ color: 'text.primary', fontWeight: 600 }}>
        {hasName ? name : number}
      </Typography>
      {hasName && (
        <Typography noWrap variant="body2" sx={{ color: 'text.secondary' }}>
          {number}
        </Typography>
      )}
    </>
  );
  // The zero minimum width lets the box shrink inside the row's flex layout, without which a long
  // name would widen it instead of being cut off.
  if (!personId) return <Box sx={{ minWidth: 0 }}>{text}</Box>;
  return (
    <Box
      component={Link}
      to={appRoutes.person(teamId, personId)}
      sx={{
        minWidth: 0,
        color: 'inherit',
        textDecoration: 'none',
        '&:hover': { textDecoration: 'underline' },
      }}
    >
      {text}
    </Box>
  );
}
