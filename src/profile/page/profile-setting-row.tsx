import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import { HelpSign } from '../../ui/form/field-label.tsx';

interface Props {
  icon: IconName;
  label: string;
  /** Explanation behind the help sign, with the address of an article if there is one. */
  help?: { message: string; article?: string };
  /** The setting's value or description. */
  children?: ReactNode;
  /** Button or switch at the end of the row. */
  control?: ReactNode;
}

export function ProfileSettingRow({ icon, label, help, children, control }: Props) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1.5, px: { sm: 1 }, py: 1.5 }}>
      <AppIcon icon={icon} fontSize="xlarge" sx={{ display: { xs: 'none', sm: 'block' } }} />
      <Stack direction="row" sx={{ flex: 1, flexWrap: 'wrap', alignItems: 'center', gap: 1.5, minWidth: 0 }}>
        <Box sx={{ flex: '1 1 180px', minWidth: 0, overflowWrap: 'anywhere' }}>
          <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5 }}>
            <Typography component="h3" sx={{ fontWeight: 600 }}>
              {label}
            </Typography>
            {help && <HelpSign tooltipTitle={label} message={help.message} onNext={help.article} />}
          </Stack>
          <Typography component="div" variant="body2" sx={{ color: 'text.secondary' }}>
            {children}
          </Typography>
        </Box>
        {control}
      </Stack>
    </Stack>
  );
}
