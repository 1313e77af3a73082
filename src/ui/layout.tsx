import { Box, Container } from '@mui/material';
import type { ReactNode } from 'react';

/** Container of pages that fill the window. */
export function Layout({ children }: { children: ReactNode }) {
  return (
    <Container disableGutters maxWidth={false} sx={{ minHeight: { xs: '88vh', md: '85vh' } }}>
      <Box sx={{ mx: 'auto', minWidth: { md: 900 }, maxWidth: 'xl', pr: { xs: 4, md: 0 } }}>{children}</Box>
    </Container>
  );
}
