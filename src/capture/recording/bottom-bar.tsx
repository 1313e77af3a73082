import { Paper, Stack } from '@mui/material';
import type { ReactNode } from 'react';

/** Strip along the window's bottom edge. A notice stands above it, so that it moves no button. */
export function BottomBar({ notice, children }: { notice?: ReactNode; children: ReactNode }) {
  return (
    <Paper
      elevation={8}
      square
      component="section"
      aria-label="Recording"
      sx={{ position: 'fixed', left: 0, right: 0, bottom: 0, zIndex: 'appBar' }}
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
