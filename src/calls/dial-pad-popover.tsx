/*
 * Draws a round button fixed in the window's corner and, above it, a popover with the dial pad.
 * The pad's code is requested as soon as the pointer enters the button, so that it may be there by
 * the click; a failure of this early request is ignored, because opening the pad asks for it
 * anyway. The clicked element is both the popover's anchor and its open state, so closing means
 * setting it to null.
 */
import { Box, Fab, Popover } from '@mui/material';
import { type ComponentProps, useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { lazyPart } from '../ui/lazy-part.tsx';

/** Loads the dial pad when it is first needed, since it knows the numbers of all countries. */
const loadDialPad = async () => (await import('./dial-pad.tsx')).DialPad;
const DialPad = lazyPart(loadDialPad, 'The dial pad');

/** Dial button in the window's corner. */
export function DialPadPopover(props: Omit<ComponentProps<typeof DialPad>, 'onClose'>) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  return (
    <>
      <Fab
        color="primary"
        aria-label="Open dialer"
        aria-haspopup="dialog"
        onMouseEnter={() => void loadDialPad().catch(() => {})}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
        sx={{ position: 'fixed', right: 24, bottom: 24 }}
      >
        <AppIcon icon="mdi:dialpad" />
      </Fab>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
        transformOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        slotProps={{
          paper: { role: 'dialog', 'aria-label': 'Dial Pad', sx: { mt: -2, p: 2, width: 320 } },
        }}
      >
        <DialPad {...props} onClose={close} waiting={<Box sx={{ height: 415 }} />} />
      </Popover>
    </>
  );
}
