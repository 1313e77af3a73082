import { Box, Typography } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';

export const PANEL_COLORS = {
  primary: { background: 'primary.lightest', title: 'primary.dark' },
  secondary: { background: 'secondary.light', title: 'secondary.main' },
  info: { background: 'info.light', title: 'info.dark' },
  success: { background: 'success.light', title: 'success.dark' },
  warning: { background: 'warning.light', title: 'goldBase.10' },
  error: { background: 'error.light', title: 'error.dark' },
  grey: { background: 'grey.lightest', title: 'grey.dark' },
};

interface Props {
  title?: ReactNode;
  color?: keyof typeof PANEL_COLORS;
  sx?: SxProps<Theme>;
  children?: ReactNode;
}

/** A coloured notice. */
export function ContentPanel({ title, color = 'primary', sx, children }: Props) {
  const colors = PANEL_COLORS[color];
  return (
    <Box
      sx={[{ px: 3, py: 2, borderRadius: 1, bgcolor: colors.background }, ...(Array.isArray(sx) ? sx : [sx])]}
    >
      {title && (
        <Typography component="div" sx={{ mb: 0.5, fontWeight: 600, color: colors.title }}>
          {title}
        </Typography>
      )}
      {children}
    </Box>
  );
}
