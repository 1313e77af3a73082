/*
 * Draws the controls for a phone call and hands each press to `phoneCalls`. Whether the call is
 * muted or recorded comes from the store, out of the Telnyx or the Twilio slice. Those two buttons
 * keep no state of their own: a press asks for the opposite of the stored value, and they look
 * different only once the store has changed. The dial pad keeps its digits and its popover to
 * itself, and sends each tone as its key is pressed.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Popover from '@mui/material/Popover';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useAppSelector } from '../../core/store.ts';
import { phoneCalls } from '../../telephony/phone-calls.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { CloseButton } from '../../ui/close-button.tsx';
import { isTelnyxCallActive } from './phone-call-state.ts';
import { BarButton } from './source-popover.tsx';

/** The character a key sends, what stands on it, and the letters below. */
const dialerButtons = [
  ['1'],
  ['2', '2', 'ABC'],
  ['3', '3', 'DEF'],
  ['4', '4', 'GHI'],
  ['5', '5', 'JKL'],
  ['6', '6', 'MNO'],
  ['7', '7', 'PQRS'],
  ['8', '8', 'TUV'],
  ['9', '9', 'WXYZ'],
  ['*', '✶'],
  ['0'],
  ['#'],
] as const;

/** What can be done during a phone call: touch tones, muting, and recording it or not. */
export function PhoneControls() {
  // Returns one of the slices as it is, not a new object, so the result changes only with that
  // slice or with the choice. A status of 'ringing' picks Telnyx; null or an ended call picks
  // Twilio.
  const { muted, recording } = useAppSelector(({ telnyx, twilio }) =>
    isTelnyxCallActive(telnyx.callStatus) ? telnyx : twilio,
  );
  return (
    <>
      <PhoneDialPad />
      <BarButton
        isCompact
        icon={<AppIcon icon={muted ? 'material-symbols:mic-off-outline' : 'material-symbols:mic-outline'} />}
        label={muted ? 'Muted' : 'Recording'}
        aria-pressed={muted}
        onClick={() => phoneCalls.mute(!muted)}
      />
      <BarButton
        isCompact
        color={recording ? 'error' : 'grey'}
        icon={
          <AppIcon
            icon={recording ? 'material-symbols:pause-circle' : 'material-symbols:fiber-manual-record'}
          />
        }
        label={recording ? 'Paused' : 'Recording'}
        onClick={() => phoneCalls.record(!recording)}
      />
    </>
  );
}

/**
 * Its state lives outside the popover, so the digits are still there when the pad is closed and
 * opened again during a call.
 */
function PhoneDialPad() {
  // Both whether the pad is open and where: null closes it, an element opens it above that button.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [digits, setDigits] = useState('');
  const press = (digit: string) => {
    // Builds on the latest value, so that two quick presses before a redraw both count: '1' and
    // '2' give '12'.
    setDigits((before) => before + digit);
    // Sends the new digit alone, since those before it have already gone out.
    phoneCalls.sendDigits(digit);
  };
  return (
    <>
      <BarButton
        isCompact
        icon={<AppIcon icon="mdi:dialpad" />}
        label="Dial Pad"
        aria-haspopup="dialog"
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      />
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        marginThreshold={32}
        anchorOrigin={{ vertical: 'top', horizontal: 'left' }}
        transformOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        slotProps={{ paper: { role: 'dialog', 'aria-label': 'Dial Pad', sx: { p: 1.5, maxWidth: 262 } } }}
      >
        <Box sx={{ textAlign: 'right' }}>
          <CloseButton size="small" onClick={() => setAnchor(null)} />
        </Box>
        <TextField
          fullWidth
          size="small"
          value={digits}
          slotProps={{
            htmlInput: {
              readOnly: true,
              'aria-label': 'Entered digits',
              style: { textAlign: 'center', fontWeight: 700 },
            },
          }}
        />
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 0.5, mt: 1 }}>
          {dialerButtons.map(([digit, shown = digit, letters]) => (
            <Button
              key={digit}
              color="grey"
              aria-label={digit}
              onClick={() => press(digit)}
              sx={{ flexDirection: 'column', height: 56, minWidth: 0 }}
            >
              <Typography component="span" sx={{ fontWeight: 700 }}>
                {shown}
              </Typography>
              <Typography component="span" variant="subtitle2" sx={{ minHeight: digit === '1' ? 18 : 14 }}>
                {letters}
              </Typography>
            </Button>
          ))}
        </Box>
      </Popover>
    </>
  );
}
