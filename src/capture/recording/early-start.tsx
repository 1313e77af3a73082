import { Button, IconButton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getLongDateTime } from '../../ui/dates.ts';
import { useSessionStorage } from '../../ui/session-storage.ts';
import { useNow } from '../../ui/use-now.ts';
import { BottomBar } from './bottom-bar.tsx';

/** Whether a meeting waits for its planned start, and the function that starts it early. */
export function useEarlyStart(meetingId: string, startTime: string | undefined) {
  const [isStarted, setIsStarted] = useSessionStorage(`meeting-start-early-${meetingId}`, false);
  const start = Date.parse(startTime ?? '');
  const isEarly = useNow([start]) < start && !isStarted;
  return { isEarly, startEarly: () => setIsStarted(true) };
}

/** Bar until the planned start, in place of the call bar. */
export function CallControlEarly({ startTime, onStart }: { startTime: string; onStart: () => void }) {
  const navigate = useNavigate();
  const isNarrow = useMediaQuery((theme) => theme.breakpoints.down('sm'), { noSsr: true });
  const leave = () => navigate(appRoutes.dashboard);
  return (
    <BottomBar canScrollAway>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, minWidth: 0 }}>
        <Typography variant="body2" sx={{ px: 2, py: 1, borderRadius: 1, bgcolor: 'info.light' }}>
          Starts on {getLongDateTime(startTime)}
        </Typography>
        {isNarrow ? (
          <IconButton aria-label="Back to Meetings" onClick={leave} sx={{ order: -1 }}>
            <AppIcon icon="mdi:arrow-left" />
          </IconButton>
        ) : (
          <Button color="grey" onClick={leave} sx={{ flexShrink: 0 }}>
            Back to Meetings
          </Button>
        )}
      </Stack>
      <Button variant="outlined" onClick={onStart} sx={{ flexShrink: 0 }}>
        Start Early
      </Button>
    </BottomBar>
  );
}
