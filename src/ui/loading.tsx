import { Box, CircularProgress } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';

/** Turns in the middle of its place until there is something to show. */
export const Loading = ({ size, sx = {} }: { size?: number; sx?: SxProps<Theme> }) => (
  <Box sx={[{ display: 'grid', placeItems: 'center' }, ...(Array.isArray(sx) ? sx : [sx])]}>
    <CircularProgress size={size} aria-label="Loading" />
  </Box>
);
