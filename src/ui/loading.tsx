import { Box, CircularProgress, Typography } from '@mui/material';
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
