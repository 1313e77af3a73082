import { Box, Paper, Typography } from '@mui/material';
import type { ReactNode } from 'react';

interface Props {
  title: ReactNode;
  description?: ReactNode;
  /** Indents the title on narrow windows. */
  padTitle?: boolean;
  children: ReactNode;
}

export function SettingsSection({ title, description, padTitle, children }: Props) {
  return (
    <Box component="section">
      <Typography variant="h4" component="h2" sx={{ pl: padTitle ? { xs: 4, md: 0 } : 0 }}>
        {title}
      </Typography>
      {description && <Typography sx={{ mt: 0.75, color: 'text.secondary' }}>{description}</Typography>}
      <Paper variant="outlined" sx={{ mt: 2, p: 2 }}>
        {children}
      </Paper>
    </Box>
  );
}
