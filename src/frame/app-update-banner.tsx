import { Button, Stack, Typography } from '@mui/material';
import { useSyncExternalStore } from 'react';
import { desktopBridge, hasUpdate, subscribeToUpdateAvailable } from '../core/desktop-bridge.ts';
import { useIsWorkOngoing } from '../core/ongoing-work.ts';

/** Banner that offers to restart the desktop application into a downloaded update. */
export function AppUpdateBanner() {
  const isAvailable = useSyncExternalStore(subscribeToUpdateAvailable, hasUpdate);
  const isWorkOngoing = useIsWorkOngoing();
  if (!isAvailable) return null;
  return (
    <Stack
      direction="row"
      role="status"
      sx={{ gap: 2, px: 2, py: 0.5, alignItems: 'center', borderRadius: 1, bgcolor: 'info.light' }}
    >
      <Typography noWrap>Update Available</Typography>
      {/* A restart would end the recording or the call. */}
      <Button
        size="small"
        variant="outlined"
        color="info"
        disabled={isWorkOngoing}
        onClick={() => desktopBridge?.restart()}
      >
        Restart Now
      </Button>
    </Stack>
  );
}
