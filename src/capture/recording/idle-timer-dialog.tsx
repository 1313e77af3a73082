import {
  Box,
  Button,
  CircularProgress,
  Dialog,
  DialogActions,
  DialogContent,
  Typography,
} from '@mui/material';
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react';
import { formatTime } from '../../ui/dates.ts';
import { sourceLevel } from './held-state.ts';
import { IdleCountdown } from './idle-countdown.ts';

const WARNING_SECONDS = 120;

interface Props {
  /** How many lines of the talk were heard so far. */
  lines?: number;
  onDisconnect: () => void;
  /** Ends the recording, with the reason for people. */
  onTimeout: (reason: string) => void;
}

/** Question before a recording ends by itself because nobody has spoken for long. */
export function IdleTimerDialog({ lines, onDisconnect, onTimeout }: Props) {
  const titleId = useId();
  const countdown = useRef(new IdleCountdown(performance.now()));
  const [secondsLeft, setSecondsLeft] = useState(IdleCountdown.SECONDS);

  const tick = useEffectEvent(() => {
    const left = countdown.current.tick(performance.now(), sourceLevel.times, lines);
    // The seconds are state only while they show, so that nothing is redrawn before.
    setSecondsLeft(left > WARNING_SECONDS ? IdleCountdown.SECONDS : left);
    if (left > 0) return;
    const minutes = IdleCountdown.SECONDS / 60;
    onTimeout(`The recording has ended, since nobody had spoken for ${minutes} minutes.`);
  });
  useEffect(() => {
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, []);

  const stay = () => {
    countdown.current.stay();
    setSecondsLeft(IdleCountdown.SECONDS);
  };
  return (
    <Dialog open={secondsLeft <= WARNING_SECONDS} aria-labelledby={titleId} maxWidth="xs">
      <DialogContent sx={{ display: 'grid', gap: 2, py: 3, justifyItems: 'center', textAlign: 'center' }}>
        <Box sx={{ position: 'relative', display: 'grid', placeItems: 'center' }}>
          <CircularProgress
            variant="determinate"
            size={96}
            value={Math.min(secondsLeft / WARNING_SECONDS, 1) * 100}
            aria-hidden
          />
          <Typography variant="h3" component="span" role="timer" sx={{ position: 'absolute' }}>
            {formatTime(secondsLeft)}
          </Typography>
        </Box>
        <Typography id={titleId} variant="h2">
          Are you still there?
        </Typography>
        <Typography sx={{ color: 'text.secondary' }}>
          It seems like you have been idle for a while. To avoid being disconnected, please let us know if you
          are still there.
        </Typography>
      </DialogContent>
      <DialogActions sx={{ justifyContent: 'center' }}>
        <Button variant="outlined" color="grey" onClick={onDisconnect}>
          Disconnect
        </Button>
        <Button variant="contained" onClick={stay}>
          Stay connected
        </Button>
      </DialogActions>
    </Dialog>
  );
}
