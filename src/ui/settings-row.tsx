import { Box, Typography } from '@mui/material';
import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { AppIcon, type IconName } from './app-icon.tsx';
import { HelpSign } from './form/field-label.tsx';

interface Props {
  /** Name of an icon, or a picture of the same size. */
  icon: IconName | ReactElement;
  title: string;
  /** Further explanation behind a help icon. */
  help?: ComponentProps<typeof HelpSign>;
  /** Text below the title; line breaks are kept. */
  description?: ReactNode;
  /** Control at the right; on phones it is below the text, unless `isControlSmall`. */
  control?: ReactNode;
  isControlSmall?: boolean;
  /** Content below, in the row's full width. */
  children?: ReactNode;
}

/** Row of a `SettingsSection` with one setting and its control. */
export function SettingsRow({
  icon,
  title,
  help,
  description,
  control,
  isControlSmall = false,
  children,
}: Props) {
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: '24px minmax(0, 1fr) auto',
        columnGap: 2,
        rowGap: 1.5,
        py: 2,
        '&:first-of-type': { pt: 0 },
        '&:last-of-type': { pb: 0 },
        '&:not(:last-of-type)': { borderBottom: 1, borderColor: 'divider' },
      }}
    >
      {typeof icon === 'string' ? (
        <AppIcon icon={icon} fontSize="large" sx={{ color: 'text.secondary' }} />
      ) : (
        icon
      )}
      <Box sx={{ gridColumn: isControlSmall ? '2' : { xs: '2 / -1', sm: '2' } }}>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.75, minHeight: 24 }}>
          <Typography component="h3" sx={{ fontWeight: 600 }}>
            {title}
          </Typography>
          {help && <HelpSign {...help} />}
        </Box>
        {description && (
          <Typography
            variant="body2"
            component="div"
            sx={{ maxWidth: 640, color: 'text.secondary', overflowWrap: 'anywhere', whiteSpace: 'pre-line' }}
          >
            {description}
          </Typography>
        )}
      </Box>
      {control && (
        <Box
          sx={{
            gridColumn: isControlSmall ? '3' : { xs: '2 / -1', sm: '3' },
            display: 'flex',
            flexWrap: 'wrap',
            alignContent: 'center',
            alignItems: 'center',
            justifyContent: { sm: 'flex-end' },
            gap: 1.5,
            // Leaves the text enough room beside several controls.
            maxWidth: { sm: 290, lg: 'none' },
          }}
        >
          {control}
        </Box>
      )}
      {children && <Box sx={{ gridColumn: '2 / -1', minWidth: 0 }}>{children}</Box>}
    </Box>
  );
}
