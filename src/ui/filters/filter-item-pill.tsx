import { Button, type ButtonProps, Chip, Divider } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon } from '../app-icon.tsx';

type Props = Omit<ButtonProps, 'value'> & {
  label?: ReactNode;
  /** Content of the small chip; a number above 0 gets a plus sign. */
  value?: number | string;
  /** The filter's value for screen readers, read after the `aria-label`; by default the chip's value. */
  spokenValue?: string;
  hideEndIcon?: boolean;
  isMenuOpen?: boolean;
};

/** Pill that opens a filter's menu. */
export function FilterItemPill({
  label,
  value,
  spokenValue = value === undefined ? undefined : String(value),
  'aria-label': name,
  startIcon,
  hideEndIcon,
  isMenuOpen,
  sx,
  ...props
}: Props) {
  const hasValue = value !== undefined;
  return (
    <Button
      variant="outlined"
      color="grey"
      size="small"
      disableRipple
      aria-haspopup="menu"
      aria-expanded={isMenuOpen}
      aria-label={name && spokenValue ? `${name}: ${spokenValue}` : name}
      {...props}
      startIcon={startIcon}
      sx={[
        {
          minHeight: 28,
          minWidth: 0,
          borderRadius: 100,
          py: 0,
          pr: hideEndIcon && label ? '12px' : '7px',
          pl: '12px',
          typography: 'body2',
          fontWeight: 600,
          textTransform: 'none',
          whiteSpace: 'nowrap',
          '@media (max-width: 1539.95px)': { pl: hasValue ? '12px' : '7px' },
          '@media (max-width: 1729.95px)': { '& .MuiButton-startIcon': { mr: 0 } },
        },
        isMenuOpen
          ? { borderColor: 'greyBase.60', boxShadow: 1, bgcolor: 'background.default' }
          : { borderColor: 'greyBase.90', boxShadow: 'none', bgcolor: 'background.paper' },
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    >
      {label}
      {hasValue && (
        <>
          <Divider orientation="vertical" flexItem sx={{ mx: 0.75, my: 0.75 }} />
          <Chip
            variant="outlined"
            label={typeof value === 'number' && value !== 0 ? `+${value}` : value}
            sx={{ height: 16, px: 0, cursor: 'inherit', '& .MuiChip-label': { px: 0.75 } }}
          />
        </>
      )}
      {!hideEndIcon && <AppIcon icon="mdi:arrow-drop-down" fontSize="small" sx={{ ml: label ? 0.25 : 0 }} />}
    </Button>
  );
}
