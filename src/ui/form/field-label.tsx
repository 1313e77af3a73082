import { Box, Typography } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ComponentProps, ReactNode } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { CustomizedToolTip } from '../customized-tooltip.tsx';

type Help = Omit<ComponentProps<typeof CustomizedToolTip>, 'children'>;

/** Help icon with an explanation; it works with the mouse, by touch and with the keyboard. */
export function HelpSign(help: Help) {
  return (
    <CustomizedToolTip opensByTap {...help}>
      <AppIcon
        icon="mdi:information-outline"
        fontSize="small"
        aria-label="Help"
        tabIndex={0}
        // A larger area for touch.
        sx={{ boxSizing: 'content-box', p: 0.5, m: -0.5, color: 'text.secondary' }}
      />
    </CustomizedToolTip>
  );
}

interface Props {
  /** The field's id; absent for rich-text fields, which have their own label. */
  htmlFor?: string;
  required?: boolean;
  help?: Help;
  sx?: SxProps<Theme>;
  children: ReactNode;
}

/** Label above a field. */
export function FieldLabel({ htmlFor, required = false, help, sx, children }: Props) {
  return (
    <Box
      sx={[{ display: 'flex', alignItems: 'center', gap: 0.75, mb: 1 }, ...(Array.isArray(sx) ? sx : [sx])]}
    >
      <Typography component={htmlFor ? 'label' : 'span'} htmlFor={htmlFor} sx={{ fontWeight: 600 }}>
        {children}
        {required && (
          <Box component="span" aria-hidden sx={{ color: 'error.main' }}>
            {' *'}
          </Box>
        )}
      </Typography>
      {help && <HelpSign {...help} />}
    </Box>
  );
}
