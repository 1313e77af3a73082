import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { getIllustration } from '../../ui/illustrations.ts';

/** Picture and text in place of a part of the library that is still empty. */
export function LibraryIntro({ text, children }: { text: string; children: ReactNode }) {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, py: { xs: 2, md: 6 }, textAlign: 'center' }}>
      <Box component="img" alt="" src={getIllustration('no-files')} sx={{ maxWidth: '100%' }} />
      <Typography color="textSecondary" sx={{ maxWidth: 480 }}>
        {text}
      </Typography>
      {children}
    </Stack>
  );
}
