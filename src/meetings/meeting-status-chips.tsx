import { Chip, Tooltip } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import type { ActiveSource, Meeting, MeetingStatus } from './meeting.ts';
import { PROCESSING_STATUSES } from './meeting-states.ts';

const PINK = { bgcolor: 'pinkBase.96', color: 'pinkBase.30', borderColor: 'pinkBase.30' };
const CYAN = { bgcolor: 'cyanBase.96', color: 'cyanBase.30', borderColor: 'cyanBase.30' };
const GREY = { bgcolor: 'greyBase.96', color: 'greyBase.40', borderColor: 'grey.main' };

interface StatusChip {
  label: string;
  icon: IconName;
  color: 'warning' | 'info' | 'success' | 'error' | typeof PINK;
  tooltip: string;
}

const IN_MEETING: StatusChip = {
  label: 'Recording',
  icon: 'icon-park-outline:dot',
  color: PINK,
  tooltip: 'Noterra Bot is currently in the meeting and recording.',
};
const IN_CALL: StatusChip = { ...IN_MEETING, tooltip: 'Noterra is currently recording your call' };
const UNRECORDED_CALL: StatusChip = {
  label: 'Not Recording',
  icon: 'ic:outline-phone',
  color: 'warning',
  tooltip: 'This phone call is currently not being recorded.',
};
const READY: StatusChip = {
  label: 'Ready to Join',
  icon: 'jam:alert',
  color: CYAN,
  tooltip: 'Meeting is scheduled but not yet started. No bot or recording is currently connected.',
};

const NEVER_HELD: Record<NonNullable<Meeting['neverHeld']>, StatusChip> = {
  missed: {
    label: 'Missed',
    icon: 'jam:alert',
    color: GREY,
    tooltip: 'Nobody joined this meeting in its time.',
  },
  opened: {
    label: 'Not Started',
    icon: 'jam:alert',
    color: GREY,
    tooltip: 'This meeting was opened, but nothing was recorded.',
  },
  'not uploaded': {
    label: 'Not Uploaded',
    icon: 'jam:alert',
    color: 'warning',
    tooltip: 'The page was closed before the recording was uploaded. Open the meeting to upload it again.',
  },
};

type BotStatus = NonNullable<NonNullable<ActiveSource['options']>['status']>;

const BOT_CHIPS: Record<BotStatus, StatusChip> = {
  recording: IN_MEETING,
  waitingRoom: {
    label: 'Bot Waiting',
    icon: 'fluent:bot-24-regular',
    color: 'warning',
    tooltip: 'Noterra Bot is waiting to join the meeting.',
  },
  connecting: {
    label: 'Connecting',
    icon: 'tabler:dots',
    color: 'info',
    tooltip: 'Noterra bot is connecting to the meeting. Recording will start shortly.',
  },
  paused: {
    label: 'Paused',
    icon: 'fluent:bot-24-regular',
    color: 'warning',
    tooltip: 'Noterra bot is paused and recording has stopped',
  },
};

const PENDING: StatusChip = {
  label: 'Processing',
  icon: 'ic:baseline-sync',
  color: 'success',
  tooltip: 'Noterra is processing your meeting data. They will be ready shortly.',
};
const FAILED: StatusChip = {
  label: 'Failed',
  icon: 'jam:alert',
  color: 'error',
  tooltip: 'Processing failed. No meeting data could be generated.',
};

interface Props {
  meetingStatus: MeetingStatus;
  /** Length of the recording in seconds. */
  duration?: number | null;
  /** Null while no source is attached. */
  activeSource?: ActiveSource | null;
  neverHeld?: Meeting['neverHeld'];
}

export function findStatusChip({ meetingStatus, activeSource, neverHeld }: Props): StatusChip | undefined {
  if (PROCESSING_STATUSES.includes(meetingStatus)) return PENDING;
  if (meetingStatus === 'failed') return FAILED;
  if (meetingStatus !== 'created' || activeSource === undefined) return undefined;
  if (activeSource === null) return neverHeld ? NEVER_HELD[neverHeld] : READY;
  const { type, options } = activeSource;
  if (type === 'bot') return (options?.status && BOT_CHIPS[options.status]) || READY;
  if (type === 'phone' || type === 'telnyx') return options?.status === 'paused' ? UNRECORDED_CALL : IN_CALL;
  return type === 'conference' ? IN_MEETING : undefined;
}

/** A length of time as "42s", "05:07 mins" or "01:05 hours"; a dash for none. */
export function formatDuration(seconds: number): ReactNode {
  if (!seconds) return <AppIcon icon="bi:dash-lg" aria-label="No recording" />;
  if (seconds < 60) return `${Math.round(seconds)}s`;
  const isShort = seconds < 3600;
  const unit = isShort ? 1 : 60;
  const parts = [seconds / (unit * 60), (seconds / unit) % 60];
  const digits = parts.map((part) => String(Math.floor(part)).padStart(2, '0')).join(':');
  return `${digits} ${isShort ? 'mins' : 'hours'}`;
}

/** State of a meeting's recording or, once it is processed, its length. */
export function MeetingStatusChips(props: Props) {
  if (props.meetingStatus === 'completed') return formatDuration(props.duration ?? 0);
  const chip = findStatusChip(props);
  if (!chip) return null;
  const { label, icon, color, tooltip } = chip;
  const named = typeof color === 'string' ? color : undefined;
  return (
    <Tooltip title={tooltip}>
      <Chip
        size="small"
        variant="outlined"
        label={label}
        color={named}
        icon={<AppIcon icon={icon} fontSize="small" sx={{ color: 'inherit' }} />}
        // Same width as the other chips, unless the label needs more room.
        sx={[
          { width: '100%', maxWidth: { xs: 110, xl: 120 }, minWidth: 'max-content' },
          typeof color !== 'string' && color,
        ]}
      />
    </Tooltip>
  );
}
