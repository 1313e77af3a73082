import {
  Avatar,
  Badge,
  Box,
  CircularProgress,
  IconButton,
  Skeleton,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableRow,
  Tooltip,
  Typography,
} from '@mui/material';
import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { formatDuration } from '../meetings/meeting-status-chips.tsx';
import { type CallerIdNumber, useCallerId } from '../telephony/caller-ids.ts';
import { useCalls } from '../telephony/calls.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getShortDateTime } from '../ui/dates.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { getIllustration } from '../ui/illustrations.ts';
import { getAvatarColors, getInitials } from '../ui/initials.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { formatPhoneNumber } from '../ui/phone-numbers.ts';
import { type CallRow, kindOf } from './call-types.ts';
import { isOnOwnCall, useStartCall } from './use-start-call.ts';

const FROM_SM = { xs: 'none', sm: 'table-cell' };
const FROM_MD = { xs: 'none', md: 'table-cell' };

const headCells = [
  { label: 'Call Details' },
  { label: 'Date & Time', width: { xs: 220, lg: '20%' }, display: FROM_SM },
  { label: 'Duration', width: { xs: 120, lg: '20%' }, display: FROM_MD },
  { label: '', width: { xs: 112, lg: '10%' } },
];

const PLACEHOLDERS = 8;

interface Props {
  teamId?: string;
  /** Absent while loading. */
  calls?: CallRow[];
  areNamesLoading: boolean;
  /** Present when the first read failed, so that there is nothing to show. */
  onRetry?: () => void;
}

export function CallLogsTable({ teamId, calls, areNamesLoading, onRetry }: Props) {
  if (onRetry) return <NotLoaded message="Error Fetching Call Logs" onRetry={onRetry} />;
  if (calls?.length === 0) return <NoCalls />;
  return (
    <Table aria-label="Calls" aria-busy={!calls} sx={{ tableLayout: 'fixed' }}>
      <TableHead>
        <TableRow>
          {headCells.map(({ label, width, display }) => (
            <TableCell key={label} sx={{ width, display }}>
              {label}
            </TableCell>
          ))}
        </TableRow>
      </TableHead>
      <TableBody>
        {calls && teamId && <CallLogRows teamId={teamId} calls={calls} areNamesLoading={areNamesLoading} />}
        {!calls && Array.from({ length: PLACEHOLDERS }, (_, index) => <RowSkeleton key={index} />)}
      </TableBody>
    </Table>
  );
}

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

function RowSkeleton() {
  return (
    <TableRow>
      <TableCell>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 2 }}>
          <Skeleton variant="circular" width={40} height={40} />
          <Box>
            <Skeleton width={120} />
            <Skeleton width={80} />
          </Box>
        </Stack>
      </TableCell>
      <TableCell sx={{ display: FROM_SM }}>
        <Skeleton width={120} />
      </TableCell>
      <TableCell sx={{ display: FROM_MD }}>
        <Skeleton width={60} />
      </TableCell>
      <TableCell />
    </TableRow>
  );
}

interface RowsProps {
  teamId: string;
  calls: CallRow[];
  areNamesLoading: boolean;
}

function CallLogRows({ teamId, calls, areNamesLoading }: RowsProps) {
  const { data: callerId } = useCallerId(teamId);
  const startCall = useStartCall(teamId);
  const [calledRow, setCalledRow] = useState<string>();
  const isCalling = useCalls(isOnOwnCall);
  const ownNumber = callerId?.phoneNumbers[0];

  const callBack = async ({ id, phoneNumber }: CallRow, from: CallerIdNumber) => {
    if (!phoneNumber) return;
    setCalledRow(id);
    await startCall(from, phoneNumber);
    setCalledRow(undefined);
  };
  return calls.map((call) => (
    <CallLogRow
      key={call.id}
      call={call}
      isNameLoading={areNamesLoading && Boolean(call.personId)}
      isBeingCalled={call.id === calledRow}
      canCall={!isCalling && calledRow === undefined}
      onCallBack={ownNumber && (() => callBack(call, ownNumber))}
    />
  ));
}

interface RowProps {
  call: CallRow;
  isNameLoading: boolean;
  isBeingCalled: boolean;
  canCall: boolean;
  /** Absent for members without a number to call from. */
  onCallBack?: () => void;
}

function CallLogRow({ call, isNameLoading, isBeingCalled, canCall, onCallBack }: RowProps) {
  const { teamId, callTime, duration, meetingId } = call;
  return (
    <TableRow hover>
      <TableCell>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 2 }}>
          {isNameLoading ? <CircularProgress size={16} aria-label="Loading" /> : <CallAvatar call={call} />}
          <Party call={call} />
        </Stack>
      </TableCell>
      <TableCell sx={{ display: FROM_SM }}>{getShortDateTime(callTime)}</TableCell>
      <TableCell sx={{ display: FROM_MD }}>{duration === null ? '—' : formatDuration(duration)}</TableCell>
      <TableCell align="right" sx={{ whiteSpace: 'nowrap' }}>
        {onCallBack && (
          <IconButtonTooltip title="Call back" disabled={!canCall} onClick={onCallBack}>
            {isBeingCalled ? (
              <CircularProgress size={16} aria-label="Loading" />
            ) : (
              <AppIcon icon="ic:outline-phone" />
            )}
          </IconButtonTooltip>
        )}
        {meetingId && duration !== null ? (
          <IconButton
            component={Link}
            to={appRoutes.meetingHistory(teamId, meetingId)}
            aria-label="Open meeting"
          >
            <AppIcon icon="ri:arrow-right-s-line" />
          </IconButton>
        ) : (
          <Box component="span" sx={{ display: 'inline-block', width: 36 }} />
        )}
      </TableCell>
    </TableRow>
  );
}

/** Picture of the other party, with the kind of call as its badge. */
function CallAvatar({ call }: { call: CallRow }) {
  const { label, icon, color, background } = kindOf(call);
  const colors = getAvatarColors(call.name);
  return (
    <Badge
      overlap="circular"
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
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
        <Avatar sx={{ bgcolor: colors.bgColor, color: colors.color }}>{getInitials(call.name)}</Avatar>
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
  const number = formatPhoneNumber(phoneNumber);
  const hasName = name && !isNumber(name);
  const text = (
    <>
      <Typography noWrap sx={{ fontWeight: 600 }}>
        {hasName ? name : number}
      </Typography>
      {hasName && (
        <Typography noWrap variant="body2" sx={{ color: 'text.secondary' }}>
          {number}
        </Typography>
      )}
    </>
  );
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
