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
      sx={{
        gap: 2,
        px: { xs: 0, md: 2 },
        py: { xs: 0, md: 0.5 },
        alignItems: 'center',
        borderRadius: 1,
        bgcolor: 'info.light',
      }}
    >
      {/* A narrow window has room for the button alone. */}
      <Typography noWrap sx={{ display: { xs: 'none', md: 'block' } }}>
        Update Available
      </Typography>
      {/* A restart would end the recording or the call. */}
      <Button
        size="small"
        variant="outlined"
        color="info"
        disabled={isWorkOngoing}
        onClick={() => desktopBridge?.restart()}
        sx={{ lineHeight: 1.2, width: { xs: 'min-content', sm: 'auto' }, px: { xs: 0.5, sm: 1.5 } }}
      >
        Restart Now
      </Button>
    </Stack>
  );
}
