import { Button, Switch, Typography } from '@mui/material';
import { useState } from 'react';
import { AudioDevicesSettingsDialog } from '../../audio/audio-devices-settings-dialog.tsx';
import {
  getPreferLocalRecording,
  setPreferLocalRecording,
} from '../../capture/recording/prefer-local-recording.ts';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import { ProfileSettingRow } from './profile-setting-row.tsx';
import { VoiceBiometricsDialog } from './voice-biometrics-dialog.tsx';

const VOICE_HELP = {
  message:
    'Voice biometrics are used to help identify who you are for some call types, including in-person and phone calls. It may be helpful to record your voice biometrics occasionally if you notice accuracy issues.',
  article: knowldgeHubUrls.voiceBioMetrics,
};
const LOCAL_RECORDING_HELP = {
  message:
    'Always join with local recording, this option is for clients who primarily do in-person meetings, do not use meeting bots, or phone calls and do use headphones.',
  article: knowldgeHubUrls.localRecording,
};

/** Settings for the audio devices and the recording of the member's meetings. */
export function CallPreferences() {
  const [dialog, setDialog] = useState<'devices' | 'voice'>();
  const [isLocalRecordingPreferred, setIsLocalRecordingPreferred] = useState(getPreferLocalRecording);
  const close = () => setDialog(undefined);
  return (
    <>
      <ProfileSettingRow
        icon="fluent:headphones-sound-wave-24-filled"
        label="Manage Audio Devices"
        control={
          <Button size="small" onClick={() => setDialog('devices')}>
            Manage
          </Button>
        }
      >
        Select and test the audio devices Noterra will use during calls.
      </ProfileSettingRow>
      <ProfileSettingRow
        icon="material-symbols:settings-voice-outline"
        label="Record voice biometrics"
        help={VOICE_HELP}
        control={
          <Button size="small" variant="outlined" color="grey" onClick={() => setDialog('voice')}>
            Record
          </Button>
        }
      >
        Voice biometrics help Noterra detect who is speaking for locally recorded or in person calls. Not
        applicable for video or phone calls.
      </ProfileSettingRow>
      <ProfileSettingRow
        icon="mdi:computer"
        label="Always use local recording"
        help={LOCAL_RECORDING_HELP}
        control={
          <Switch
            checked={isLocalRecordingPreferred}
            slotProps={{ input: { 'aria-label': 'Always use local recording' } }}
            onChange={(_, isPreferred) => {
              setIsLocalRecordingPreferred(isPreferred);
              setPreferLocalRecording(isPreferred);
            }}
          />
        }
      >
        Always start the call with local recording activated
      </ProfileSettingRow>
      <Typography variant="caption" component="p" sx={{ px: { sm: 1 }, pt: 1.5, color: 'text.secondary' }}>
        Changes to bots may not be immediately reflected. To ensure bots respect new changes, please reconnect
        your calendar integration from the Team Settings.
      </Typography>
      <AudioDevicesSettingsDialog open={dialog === 'devices'} onClose={close} />
      {dialog === 'voice' && <VoiceBiometricsDialog onClose={close} />}
    </>
  );
}
