import { Button, type ButtonProps, CircularProgress, Menu, MenuItem } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import type { CallerIdNumber } from '../telephony/caller-ids.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { LatePhoneNumber } from '../ui/late-phone-number.tsx';

interface ConferenceMenuProps {
  isLoading: boolean;
  phoneNumbers: CallerIdNumber[];
  onStart: (phoneNumberId: string) => void;
  disabled?: boolean;
}

/** Menu of the member's own numbers, of which one is called into a conference. */
export function ConferenceMenu({ isLoading, phoneNumbers, onStart, disabled = false }: ConferenceMenuProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('md'));
  const spinner = isLoading && <CircularProgress size={16} />;
  const phone = <AppIcon icon="mdi:cellphone-link" />;
  const open = Boolean(anchor);
  const button: ButtonProps = {
    id: 'conference-button',
    size: 'small',
    disabled: isLoading || disabled,
    'aria-haspopup': 'menu',
    'aria-expanded': open,
    'aria-controls': open ? 'conference-menu' : undefined,
    onClick: ({ currentTarget }) => setAnchor(currentTarget),
  };

  return (
    <>
      {isWide ? (
        <Button
          {...button}
          variant="outlined"
          startIcon={phone}
          endIcon={spinner || <AppIcon icon="mdi:chevron-down" />}
        >
          Conference Me
        </Button>
      ) : (
        <Button {...button} variant="outlined-icon" aria-label="Conference Me">
          {spinner || phone}
        </Button>
      )}
      <Menu
        id="conference-menu"
        anchorEl={anchor}
        open={open}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ list: { 'aria-labelledby': 'conference-button' } }}
      >
        {phoneNumbers.map(({ $id, value, extension }) => (
          <MenuItem
            key={$id}
            onClick={() => {
              setAnchor(null);
              onStart($id);
            }}
          >
            <span>
              <LatePhoneNumber value={value} />
              {extension && `, ${extension}`}
            </span>
          </MenuItem>
        ))}
        {phoneNumbers.length === 0 && (
          <MenuItem disabled sx={{ justifyContent: 'center' }}>
            No phone numbers
          </MenuItem>
        )}
      </Menu>
    </>
  );
}
