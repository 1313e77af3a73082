import { Box, CircularProgress } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';

/** Spinner in the middle of its place. */
export const Loading = ({ size, sx = {} }: { size?: number; sx?: SxProps<Theme> }) => (
  <Box sx={[{ display: 'grid', placeItems: 'center' }, ...(Array.isArray(sx) ? sx : [sx])]}>
    <CircularProgress size={size} aria-label="Loading" />
  </Box>
);
