import { Box } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { LOWEST_WINDOWS } from '../../ui/low-window.ts';

const BANNER_COLORS = {
  info: { background: 'info.main', text: 'info.contrastText' },
  success: { background: 'success.dark', text: 'success.contrastText' },
  warning: { background: 'warning.light', text: 'text.primary' },
  error: { background: 'error.main', text: 'error.contrastText' },
  primary: { background: 'purpleBase.10', text: 'common.white' },
};

interface Props {
  color?: keyof typeof BANNER_COLORS;
  sx?: SxProps<Theme>;
  children: ReactNode;
}

/** A strip across the window that stays while the page scrolls. */
export function Banner({ color = 'info', sx, children }: Props) {
  const { background, text } = BANNER_COLORS[color];
  return (
    <Box
      sx={[
        { position: 'fixed', left: 0, right: 0, zIndex: 30, p: 1, bgcolor: background, color: text },
        { [LOWEST_WINDOWS]: { position: 'absolute' } },
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    >
      {children}
    </Box>
  );
}
