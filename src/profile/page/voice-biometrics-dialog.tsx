import { Box, Button, Divider, Stack, Typography } from '@mui/material';
import { useEffect, useEffectEvent, useState } from 'react';
import { LevelBar } from '../../audio/level-bar.tsx';
import { MicrophoneRecording } from '../../audio/record-microphone.ts';
import { findMicrophoneProblem } from '../../audio/streams.ts';
import { GreetingPlayer } from '../../telephony/greeting-player.tsx';
import { blobToWav } from '../../telephony/wav.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { Logger } from '../../ui/logger.ts';
import { useIsShown } from '../../ui/use-is-shown.ts';
import { useStoreVoiceBiometrics } from '../voice-samples.ts';

const PHRASES = [
  'On Monday morning the harbour was quiet, and the only sound came from a small blue boat that carried fresh bread to the island.',
  'By noon the wind had turned, so the captain tied the boat to the pier, poured two cups of tea and waited for the rain.',
];

const LONGEST_SAMPLE_MS = 60_000;

type Stage = 'ready' | 'recording' | 'sending' | 'review' | 'failed';

/** Dialog in which the member reads phrases aloud. Each is stored and can be played back. */
export function VoiceBiometricsDialog({ onClose }: { onClose: () => void }) {
  const [microphone, setMicrophone] = useState<{ problem?: string }>();
  const [index, setIndex] = useState(0);
  const [stage, setStage] = useState<Stage>('ready');
  const [playable, setPlayable] = useState<Blob>();
  const [recording] = useState(() => new MicrophoneRecording());
  const { mutate, errorText } = useStoreVoiceBiometrics();

  const isShown = useIsShown();
  useEffect(() => {
    findMicrophoneProblem().then((problem) => setMicrophone({ problem }));
    return () => recording.cancel();
  }, [recording]);

  const fail = (error: unknown) => {
    Logger.error('The voice sample could not be recorded:', error);
    setStage('failed');
  };
  const start = () => {
    setStage('recording');
    recording.start().catch(fail);
  };
  const finish = async () => {
    try {
      const sound = await recording.finish();
      if (!sound) return;
      setStage('sending');
      // The browser's own recording lacks its length, without which a player shows no position.
      setPlayable(await blobToWav(sound));
      // Nothing is sent if the dialog was closed meanwhile.
      if (!isShown()) return;
      await mutate({ index, sound }, { onSettled: (_, error) => setStage(error ? 'failed' : 'review') });
    } catch (error) {
      fail(error);
    }
  };
  const finishInTime = useEffectEvent(finish);
  useEffect(() => {
    if (stage !== 'recording') return;
    const timer = setTimeout(finishInTime, LONGEST_SAMPLE_MS);
    return () => clearTimeout(timer);
  }, [stage]);

  const retry = () => setStage('ready');
  const goOn = () => {
    setIndex(index + 1);
    retry();
  };

  const phrase = PHRASES[index];
  let content = (
    <Typography align="center" sx={{ py: 3 }}>
      All done!
      <br />
      Come back if you want to retrain your voice again.
    </Typography>
  );
  if (stage === 'failed') {
    content = (
      <Stack sx={{ gap: 3 }}>
        <Typography role="alert" align="center">
          {errorText ?? 'Something went wrong. Please try again'}
        </Typography>
        <Button variant="outlined" color="grey" fullWidth onClick={retry}>
          Retry
        </Button>
      </Stack>
    );
  } else if (stage === 'review') {
    content = (
      <Stack sx={{ gap: 3 }}>
        <Typography align="center">
          Your audio fingerprint was submitted.
          <br />
          Please review and retry if needed.
        </Typography>
        {playable && <GreetingPlayer file={playable} />}
        <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 2 }}>
          <Button variant="outlined" color="grey" onClick={retry}>
            Retry
          </Button>
          <Button variant="contained" onClick={goOn}>
            Next
          </Button>
        </Box>
      </Stack>
    );
  } else if (phrase) {
    const isRecording = stage === 'recording';
    content = (
      <Stack sx={{ gap: 2 }}>
        <Typography>
          Click record and read the sample phrase below to capture your voice biometrics.
        </Typography>
        <Typography sx={{ alignSelf: 'flex-end', fontWeight: 600 }}>
          {index + 1} of {PHRASES.length}
        </Typography>
        <Divider />
        <Typography variant="h3" component="p" align="center" sx={{ py: 1 }}>
          "{phrase}"
        </Typography>
        <Divider />
        <Box sx={{ height: 6 }}>{isRecording && <LevelBar level={recording.level} width="100%" />}</Box>
        <LoadingButton
          variant="contained"
          fullWidth
          color={isRecording ? 'warning' : 'primary'}
          disabled={!microphone || microphone.problem !== undefined || stage === 'sending'}
          loading={stage === 'sending'}
          endIcon={<AppIcon icon="bi:mic-fill" />}
          // Ignores the second press of a double click, which would end the recording at once.
          onClick={({ detail }) => detail < 2 && (isRecording ? finish() : start())}
        >
          {isRecording ? 'Finish Recording' : 'Start Recording'}
        </LoadingButton>
        {microphone?.problem && (
          <Typography role="alert" align="center" sx={{ color: 'error.dark' }}>
            {microphone.problem}
            <br />
            Once that has changed, open this again.
          </Typography>
        )}
        <Button variant="outlined" color="grey" fullWidth onClick={onClose}>
          Cancel
        </Button>
      </Stack>
    );
  }
  return (
    <DialogFrame title="Record Voice Biometrics" width={492} onClose={onClose}>
      {content}
    </DialogFrame>
  );
}
