import { Box, CircularProgress, Paper, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';

/** The card on which a meeting is started. */
export function StartCard({ children }: { children: ReactNode }) {
  return (
    <Paper
      variant="outlined"
      sx={{
        display: 'flex',
        flexDirection: 'column',
        gap: 2,
        width: '100%',
        maxWidth: 600,
        minHeight: 400,
        mx: 'auto',
        mt: 6,
        p: { xs: 2, sm: 4 },
        '@media (max-width: 491.95px)': { maxWidth: '100%' },
      }}
    >
      {children}
    </Paper>
  );
}

export function StartSpinner() {
  return (
    <StartCard>
      <Box sx={{ flexGrow: 1, display: 'grid', placeItems: 'center' }}>
        <CircularProgress aria-label="Starting the meeting" />
      </Box>
    </StartCard>
  );
}

/** Dots for the steps, with a wide one for the step that is shown. */
export function StepsIndicator({ step, count }: { step: number; count: number }) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 0.75 }}>
      <Typography variant="subtitle1" sx={{ mr: 0.5, color: 'text.secondary' }}>
        {step}/{count}
      </Typography>
      {Array.from({ length: count }, (_, index) => (
        <Box
          key={index}
          sx={{
            width: index + 1 === step ? 32 : 8,
            height: 8,
            borderRadius: 4,
            bgcolor: index + 1 === step ? 'primary.main' : 'greyBase.80',
          }}
        />
      ))}
    </Stack>
  );
}
