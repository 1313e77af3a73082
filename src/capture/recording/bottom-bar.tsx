import { Paper, Stack } from '@mui/material';
import type { ReactNode } from 'react';
import { SCROLLS_AWAY_WHEN_LOW } from '../../ui/low-window.ts';

interface Props {
  /** Stands above the strip, so that it moves no button. */
  notice?: ReactNode;
  /** Whether it's needed so little that it scrolls away in the lowest windows. */
  canScrollAway?: boolean;
  children: ReactNode;
}

/** Strip along the window's bottom edge. */
export function BottomBar({ notice, canScrollAway = false, children }: Props) {
  return (
    <Paper
      elevation={8}
      square
      component="section"
      aria-label="Recording"
      sx={{
        position: 'fixed',
        left: 0,
        right: 0,
        bottom: 0,
        zIndex: 'appBar',
        ...(canScrollAway && SCROLLS_AWAY_WHEN_LOW),
      }}
    >
      {notice}
      <Stack
        direction="row"
        sx={{
          alignItems: 'center',
          justifyContent: 'space-between',
          gap: 1,
          maxWidth: 'xl',
          mx: 'auto',
          px: { xs: 1.5, md: 3 },
          py: 1.5,
        }}
      >
        {children}
      </Stack>
    </Paper>
  );
}
