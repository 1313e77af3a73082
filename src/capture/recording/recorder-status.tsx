import { Chip, Tooltip } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect, useRef, useState } from 'react';
import { useCalls } from '../../telephony/calls.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatTime } from '../../ui/dates.ts';
import { useHeldMeetings } from './held-state.ts';

interface StatusProps {
  meetingId: string;
  isRecording: boolean;
  /** Whether the meeting's bot waits to be let in. */
  isBotWaiting: boolean;
}

/** Chip that says whether the meeting is being recorded. On phones it is a dot with a tooltip. */
export function RecorderStatus({ meetingId, isRecording, isBotWaiting }: StatusProps) {
  const hasText = useMediaQuery((theme) => theme.breakpoints.up('sm'), { noSsr: true });
  const pause = useHeldMeetings((meetings) => meetings[meetingId]?.pause);
  const isSilent = useHeldMeetings((meetings) => meetings[meetingId]?.isSilent);
  const trouble = pause ? 'Paused' : isSilent && 'No Sound';
  const text = trouble || (isRecording ? 'Recording' : isBotWaiting ? 'Bot Waiting' : 'Not Recording');
  const pulse = isRecording && !trouble ? 'recording 1.5s ease-in-out infinite' : undefined;
  return (
    <Tooltip title={pause ?? (hasText ? '' : text)}>
      <Chip
        size="small"
        variant="outlined"
        color={trouble ? 'warning' : isRecording ? 'error' : 'default'}
        role="status"
        aria-label={text}
        icon={<AppIcon icon="material-symbols:fiber-manual-record" fontSize="xsmall" />}
        label={text}
        sx={{
          '& .MuiChip-label': { animation: pulse },
          '@media (prefers-reduced-motion: reduce)': { '& > *': { animation: 'none !important' } },
          '@keyframes recording': { '0%, 100%': { opacity: 0.2 }, '50%': { opacity: 1 } },
          // Round, since a longer one would look like a switch.
          ...(!hasText && {
            width: 24,
            '& .MuiChip-label': { display: 'none' },
            '& .MuiChip-icon.MuiChip-icon': { m: 0, animation: pulse },
          }),
        }}
      />
    </Tooltip>
  );
}

/** Recorded time since the page was opened, or since the start of a call that was going on already. */
export function ElapsedTime({ meetingId, isRecording }: { meetingId: string; isRecording: boolean }) {
  const elapsed = useRef(0);
  const [seconds, setSeconds] = useState(() => {
    const { callStartTime } = callOf(meetingId)(useCalls.getState()) ?? {};
    elapsed.current = callStartTime ? Date.now() - callStartTime : 0;
    return Math.floor(elapsed.current / 1000);
  });
  useEffect(() => {
    if (!isRecording) return;
    let last = performance.now();
    const count = () => {
      const now = performance.now();
      elapsed.current += now - last;
      last = now;
      setSeconds(Math.floor(elapsed.current / 1000));
    };
    const timer = setInterval(count, 1000);
    return () => {
      clearInterval(timer);
      count();
    };
  }, [isRecording]);
  return (
    <Chip
      size="small"
      role="timer"
      aria-label="Recorded time"
      icon={<AppIcon icon="mdi:clock-outline" fontSize="xsmall" />}
      label={formatTime(seconds)}
      sx={{ fontVariantNumeric: 'tabular-nums' }}
    />
  );
}
