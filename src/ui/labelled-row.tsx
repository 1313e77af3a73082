import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';

/** Label with a control or a value beside it. All such rows have the same columns, on phones too. */
export const LabelledRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 1 }}>
    <Typography variant="body2" sx={{ fontWeight: 600, overflowWrap: 'anywhere' }}>
      {label}
    </Typography>
    <Box sx={{ flexShrink: 0, width: 'min(68%, 100% - 126px)' }}>{children}</Box>
  </Stack>
);
