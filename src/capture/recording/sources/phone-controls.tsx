import { Box, Popover, TextField } from '@mui/material';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { changeCall, talkOn, useCalls } from '../../../telephony/calls.ts';
import { DialKeys } from '../../../telephony/dial-keys.tsx';
import { callOf } from '../../../telephony/phone-calls.ts';
import { useRecordCall } from '../../../telephony/use-record-call.ts';
import { AppIcon } from '../../../ui/app-icon.tsx';
import { CloseButton } from '../../../ui/close-button.tsx';
import { BarButton } from './source-popover.tsx';

/** Buttons for a phone call of this window: touch tones, muting and recording. */
export function PhoneControls({ meetingId }: { meetingId: string }) {
  const call = useCalls(callOf(meetingId));
  const { isSwitching, switchRecording } = useRecordCall();
  const callId = call?.id;
  useEffect(() => {
    if (callId) talkOn(callId);
  }, [callId]);
  if (!call) return null;
  const { id, muted, recording, line } = call;
  return (
    <>
      <PhoneDialPadPopover onPress={line.sendDigits} />
      <BarButton
        isCompact
        icon={<AppIcon icon={muted ? 'material-symbols:mic-off-outline' : 'material-symbols:mic-outline'} />}
        label={muted ? 'Muted' : 'Recording'}
        title={muted ? 'Unmute' : 'Mute'}
        aria-pressed={muted}
        onClick={() => changeCall(id, { muted: !muted })}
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
        title={recording ? 'Pause recording' : 'Record'}
        disabled={isSwitching}
        onClick={() => switchRecording(call)}
      />
    </>
  );
}

function PhoneDialPadPopover({ onPress }: { onPress: (digit: string) => void }) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [digits, setDigits] = useState('');
  const press = (digit: string) => {
    setDigits((before) => before + digit);
    onPress(digit);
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
        slotProps={{
          paper: {
            role: 'dialog',
            'aria-label': 'Dial Pad',
            onKeyDown: ({ key }: KeyboardEvent) => {
              if (/^[\d*#]$/.test(key)) press(key);
            },
            sx: { p: 1.5, maxWidth: 262 },
          },
        }}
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
        <Box sx={{ mt: 1 }}>
          <DialKeys onPress={press} />
        </Box>
      </Popover>
    </>
  );
}
