import { Box, CircularProgress, Portal, Typography } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';

/** Spinner in the middle of its place. */
export const Loading = ({ size, sx = {} }: { size?: number; sx?: SxProps<Theme> }) => (
  <Box sx={[{ display: 'grid', placeItems: 'center' }, ...(Array.isArray(sx) ? sx : [sx])]}>
    <CircularProgress size={size} aria-label="Loading" />
  </Box>
);

/** Text in the middle of a window that shows nothing else yet. */
export const WaitingWindow = ({ children }: { children: ReactNode }) => (
  <Box sx={{ display: 'grid', placeItems: 'center', height: '100vh' }}>
    <Typography color="textSecondary">{children}</Typography>
  </Box>
);

/** Progress bar at the top of the window, for code that is being loaded. */
export const WaitingBar = ({ delay = 0 }: { delay?: number }) => (
  <Portal>
    <Box
      sx={{
        position: 'fixed',
        inset: '0 0 auto',
        zIndex: 'tooltip',
        height: 4,
        bgcolor: 'primary.main',
        transformOrigin: 'left',
        '@keyframes advance': { from: { transform: 'scaleX(0)' }, to: { transform: 'scaleX(0.95)' } },
        animation: `advance 10s cubic-bezier(0, 0.5, 0.3, 1) ${delay}ms both`,
      }}
    />
  </Portal>
);
