import { Box, Button, CircularProgress, Typography } from '@mui/material';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { recordMicrophone } from '../audio/record-microphone.ts';
import { findMicrophoneProblem } from '../audio/streams.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime } from '../ui/dates.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { Logger } from '../ui/logger.ts';
import { useIsShown } from '../ui/use-is-shown.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { GreetingPlayer } from './greeting-player.tsx';
import { type GreetingOwner, useSetVoicemailGreeting } from './voicemail-greetings.ts';
import { blobToWav } from './wav.ts';

const MAX_RECORDING_TIME = 30;

/** Starts to record; the returned function stops and gives the greeting. */
async function startRecording(): Promise<() => Promise<File>> {
  const end = await recordMicrophone();
  return async () => new File([await blobToWav(await end())], 'voicemail.wav', { type: 'audio/wav' });
}

type Stage = { name: 'idle' } | { name: 'recording' | 'converting' } | { name: 'preview'; file: File };

interface Props {
  owner: GreetingOwner;
  onClose: () => void;
}

/** Dialog that records the member's greeting, plays it back and stores it. */
export function RecordVoicemailGreeting({ owner, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const { mutate, errorText } = useSetVoicemailGreeting();
  const [stage, setStage] = useState<Stage>({ name: 'idle' });
  const finishRecording = useRef<() => Promise<File>>(undefined);
  const isShown = useIsShown();

  const finish = async () => {
    const end = finishRecording.current;
    finishRecording.current = undefined;
    if (!end) return;
    setStage({ name: 'converting' });
    try {
      setStage({ name: 'preview', file: await end() });
    } catch (error) {
      Logger.error('The greeting could not be read:', error);
      showAlert('Your recording could not be read. Please try again.', 'error');
      setStage({ name: 'idle' });
    }
  };
  const start = useOneAtATime(async () => {
    const problem = await findMicrophoneProblem();
    if (problem) return showAlert(problem, 'error');
    try {
      const end = await startRecording();
      // The dialog may have been closed while the microphone was being opened.
      if (!isShown()) return void end().catch(() => {});
      finishRecording.current = end;
      setStage({ name: 'recording' });
    } catch (error) {
      Logger.error('The microphone could not be opened:', error);
      showAlert('Your microphone could not be opened. Please try again.', 'error');
    }
  });
  useEffect(
    () => () => {
      // Ends the recording, which closes the microphone.
      finishRecording.current?.().catch(() => {});
    },
    [],
  );

  const file = stage.name === 'preview' ? stage.file : undefined;
  return (
    <DialogFrame
      title="Set Voicemail Greeting"
      onClose={onClose}
      submitLabel={file && 'Save'}
      onSubmit={() => file && mutate({ ...owner, file }, { onSuccess: onClose })}
      error={file && errorText}
      aside={
        file && (
          <Button size="small" color="grey" onClick={() => setStage({ name: 'idle' })}>
            Retry
          </Button>
        )
      }
    >
      <Typography sx={{ mb: 2, color: 'text.secondary' }}>
        Record a short voicemail greeting (max 30 seconds). This message will play for callers when you're
        unable to answer your Noterra number.
      </Typography>
      {file ? (
        <GreetingPlayer file={file} />
      ) : (
        <Box sx={{ display: 'flex', justifyContent: 'center', gap: 1, py: 2 }}>
          {stage.name === 'idle' && (
            <Button variant="contained" startIcon={<AppIcon icon="mdi:microphone" />} onClick={start}>
              Start Recording
            </Button>
          )}
          {stage.name === 'recording' && <FinishButton onFinish={finish} />}
          {stage.name === 'converting' && <CircularProgress aria-label="Loading" />}
          <Button variant="outlined" color="grey" onClick={onClose}>
            Cancel
          </Button>
        </Box>
      )}
    </DialogFrame>
  );
}

/** Button with the recorded time; it finishes by itself after `MAX_RECORDING_TIME`. */
function FinishButton({ onFinish }: { onFinish: () => void }) {
  const [seconds, setSeconds] = useState(0);
  const count = useEffectEvent(() => {
    setSeconds(seconds + 1);
    if (seconds + 1 >= MAX_RECORDING_TIME) onFinish();
  });
  useEffect(() => {
    const timer = setInterval(count, 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Button
      variant="contained"
      color="error"
      startIcon={<AppIcon icon="material-symbols:fiber-manual-record" />}
      onClick={onFinish}
    >
      Finish Recording ({formatTime(seconds)})
    </Button>
  );
}
