import { Box, Button, Chip, LinearProgress, MenuItem, Select, Stack, Typography } from '@mui/material';
import { useEffect, useId, useState, useSyncExternalStore } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime } from '../ui/dates.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { useLocalStorage } from '../ui/local-storage.ts';
import { LevelBar } from './level-bar.tsx';
import { MicrophoneTest } from './microphone-test.ts';
import { findMicrophoneProblem, INPUT_DEVICE_KEY, OUTPUT_DEVICE_KEY } from './streams.ts';

async function readNamedDevices(): Promise<MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ label }) => label.trim() !== '');
}

/**
 * Audio devices that have a name; undefined while the member is being asked. Browsers tell the names only to pages that
 * have opened the microphone, so it is opened once.
 */
function useAudioDevices(): MediaDeviceInfo[] | undefined {
  const [devices, setDevices] = useState<MediaDeviceInfo[]>();
  useEffect(() => {
    const read = async () => setDevices(await readNamedDevices());
    const readFirst = async () => {
      if ((await readNamedDevices()).length === 0) await findMicrophoneProblem();
      await read();
    };
    void readFirst();
    navigator.mediaDevices.addEventListener('devicechange', read);
    return () => navigator.mediaDevices.removeEventListener('devicechange', read);
  }, []);
  return devices;
}

interface Props {
  open: boolean;
  onClose: () => void;
}

/** Dialog to choose the microphone and the speaker, and to hear both. */
export function AudioDevicesSettingsDialog({ open, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const [test] = useState(() => new MicrophoneTest((text) => showAlert(text, 'error')));
  const close = () => {
    test.cancel();
    onClose();
  };
  useEffect(() => () => test.cancel(), [test]);
  return (
    <DialogFrame open={open} title="Audio Device Settings" onClose={close}>
      <DeviceSettings test={test} onCancel={close} />
    </DialogFrame>
  );
}

function DeviceSettings({ test, onCancel }: { test: MicrophoneTest; onCancel: () => void }) {
  const devices = useAudioDevices();
  const inputs = devices?.filter(({ kind }) => kind === 'audioinput') ?? [];
  const outputs = devices?.filter(({ kind }) => kind === 'audiooutput') ?? [];
  return (
    <Box sx={{ display: 'grid', gap: 2 }}>
      <DeviceSelect label="Microphone" storageKey={INPUT_DEVICE_KEY} devices={inputs} />
      <DeviceSelect label="Speaker" storageKey={OUTPUT_DEVICE_KEY} devices={outputs} />
      <TestArea test={test} onCancel={onCancel} />
      {devices && inputs.length === 0 && outputs.length === 0 && (
        <Typography variant="body2" sx={{ color: 'error.dark' }}>
          Microphone or Audio permissions have not been provided. Noterra requires both permissions to
          function optimally.
        </Typography>
      )}
    </Box>
  );
}

interface DeviceSelectProps {
  label: string;
  storageKey: string;
  devices: MediaDeviceInfo[];
}

function DeviceSelect({ label, storageKey, devices }: DeviceSelectProps) {
  const labelId = useId();
  const [chosenId, choose] = useLocalStorage(storageKey, 'default');
  // Only Chromium lists the system's choice as a device.
  const hasDefault = devices.length === 0 || devices.some(({ deviceId }) => deviceId === 'default');
  const options = hasDefault ? devices : [{ deviceId: 'default', label: 'Default' }, ...devices];
  const isPresent = options.some(({ deviceId }) => deviceId === chosenId);
  return (
    <Box>
      <Typography id={labelId} sx={{ fontWeight: 600, mb: 0.5 }}>
        {label}
      </Typography>
      <Select
        fullWidth
        labelId={labelId}
        value={isPresent ? chosenId : (options[0]?.deviceId ?? '')}
        onChange={({ target }) => choose(target.value)}
      >
        {options.map((device) => (
          <MenuItem key={device.deviceId} value={device.deviceId}>
            {device.label}
          </MenuItem>
        ))}
      </Select>
    </Box>
  );
}

function TestArea({ test, onCancel }: { test: MicrophoneTest; onCancel: () => void }) {
  const { stage, secondsLeft } = useSyncExternalStore(test.subscribe, () => test.state);
  if (stage === 'idle') {
    return (
      <Button variant="outlined" onClick={test.start}>
        Test Microphone and Speaker
      </Button>
    );
  }
  const isRecording = stage === 'recording';
  const total = MicrophoneTest.SECONDS;
  return (
    <Stack sx={{ gap: 1.5, p: 2, border: 1, borderColor: 'divider', borderRadius: 1 }}>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="h4" component="h3">
          {isRecording ? 'Say Something...' : 'Playing audio...'}
        </Typography>
        {isRecording && (
          <Chip size="small" label={`${formatTime(total - secondsLeft)}/${formatTime(total)}`} />
        )}
      </Stack>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        <AppIcon icon={isRecording ? 'mdi:microphone' : 'mdi:volume-high'} />
        <Box sx={{ flexGrow: 1 }}>
          {isRecording ? (
            <LevelBar level={test.level} width={'100%'} />
          ) : (
            <LinearProgress aria-label="Playing" />
          )}
        </Box>
      </Stack>
      <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
        <Button variant="outlined" color="grey" size="small" onClick={onCancel}>
          Cancel
        </Button>
        <Button variant="contained" size="small" onClick={isRecording ? test.finishRecording : test.cancel}>
          {isRecording ? "I'm done speaking" : 'End Test'}
        </Button>
      </Stack>
    </Stack>
  );
}
