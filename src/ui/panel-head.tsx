import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** The title of a part of a page, with what can be done there at its right. */
export function PanelHead({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1, minHeight: 40, mb: 2 }}>
      <Typography variant="h3" component="h2" sx={{ mr: 'auto' }}>
        {title}
      </Typography>
      {children}
    </Stack>
  );
}
