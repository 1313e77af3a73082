import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useResponsive } from '../ui/use-responsive.ts';

/** Two columns in wide windows; otherwise only the left one. */
export function Columns({ left, right }: { left: ReactNode; right: ReactNode }) {
  const isWide = useResponsive('up', 'lg');
  // Keeps the recording in view while the notes are read and corrected.
  const beside = { position: 'sticky', top: 88, maxHeight: 'calc(100vh - 88px)', overflowY: 'auto' };
  return (
    <Box
      sx={(theme) => ({
        display: 'grid',
        gridTemplateColumns: { lg: '5fr 7fr' },
        gap: 3,
        alignItems: 'start',
        // The right column is narrow here, and none of its six tabs may be out of sight.
        [theme.breakpoints.between('lg', 1450)]: {
          '& .MuiTab-root': { px: 1, minWidth: 0, fontSize: 13, letterSpacing: 0 },
        },
      })}
    >
      <Box sx={{ minWidth: 0, ...(isWide && beside) }}>{left}</Box>
      {isWide && <Box sx={{ minWidth: 0 }}>{right}</Box>}
    </Box>
  );
}
