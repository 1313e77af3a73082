import { Box, Button, CircularProgress, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { useStore } from 'zustand';
import type { Meeting } from '../../meetings/meeting.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { Logger } from '../../ui/logger.ts';
import { BottomBar } from './bottom-bar.tsx';
import { uploadOf } from './microphone/recording-upload.ts';
import { ConnectSources } from './sources/connect-sources.tsx';
import { ConnectedSource, ConnectingButton } from './sources/connected-source.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';
import { useSinglePress } from './use-single-press.ts';

/** Notice that sound is kept on this computer, while it can't be sent. */
function UploadTrouble({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { trouble } = useStore(uploadOf(teamId, $id).state);
  return (
    <Box role="status" sx={{ position: 'absolute', left: 0, right: 0, bottom: '100%' }}>
      {trouble && (
        <Typography
          variant="body2"
          sx={{
            px: 2,
            py: 1,
            textAlign: 'center',
            bgcolor: 'info.light',
            borderTop: 1,
            borderColor: 'divider',
          }}
        >
          {trouble}
        </Typography>
      )}
    </Box>
  );
}

interface Props {
  call: MeetingCallState;
  meeting: Meeting;
  /** Address of the video meeting, or an empty text. */
  botUrl: string;
}

/** Bar that connects a source to the meeting, controls it, and ends the recording. */
export function CallControl({ call, meeting, botUrl }: Props) {
  const [opensByDefault, setOpensByDefault] = useState(true);
  /** Last called number, offered first for the next call. */
  const [calledNumber, setCalledNumber] = useState('');
  const [upload, setUpload] = useState<{ progress: number }>();

  const singlePress = useSinglePress();
  const disconnect = singlePress(() => {
    setOpensByDefault(false);
    return call.disconnectAudioSource();
  });
  const uploadAndFinish = async (file: File, signal: AbortSignal) => {
    setUpload({ progress: 0 });
    try {
      await call.uploadSource(file, signal, (progress) => setUpload({ progress }));
      await call.handleFinishMeeting();
    } finally {
      setUpload(undefined);
    }
  };
  // An upload shows its own progress until the end.
  const isEnding = call.isFinishing && !upload;
  const finish = () => {
    setOpensByDefault(false);
    return call.handleFinishMeeting();
  };
  return (
    <BottomBar notice={<UploadTrouble meeting={meeting} />}>
      <Stack direction="row" sx={{ gap: 1, minWidth: 0, overflow: 'hidden', p: 0.5, m: -0.5 }}>
        {isEnding && (
          <Typography role="status" sx={{ px: 1, py: 1, color: 'text.secondary' }}>
            The meeting is being ended…
          </Typography>
        )}
        {call.callStatus === 'inactive' && !isEnding && (
          <ConnectSources
            call={call}
            meeting={meeting}
            botUrl={botUrl}
            opensByDefault={opensByDefault}
            calledNumber={calledNumber}
            onCall={setCalledNumber}
            upload={upload}
            onUpload={uploadAndFinish}
            onRecord={singlePress(call.handleConnectLocal)}
          />
        )}
        {call.callStatus === 'connecting' && <ConnectingButton onGiveUp={disconnect} />}
        {call.callStatus === 'connected' && (
          <ConnectedSource call={call} meetingId={meeting.$id} onDisconnect={disconnect} />
        )}
      </Stack>
      <EndRecording disabled={upload !== undefined} onFinish={finish} />
    </BottomBar>
  );
}

function EndRecording({ disabled, onFinish }: { disabled: boolean; onFinish: () => Promise<void> }) {
  const [isFinishing, setIsFinishing] = useState(false);
  const isCompact = useMediaQuery((theme) => theme.breakpoints.down('md'), { noSsr: true });
  const finish = async () => {
    setIsFinishing(true);
    // The member was told why it failed; the button can be pressed again.
    await onFinish().catch(Logger.error);
    setIsFinishing(false);
  };
  const icon = isFinishing ? (
    <CircularProgress size={16} color="inherit" aria-label="Loading" />
  ) : (
    <AppIcon icon="ic:outline-meeting-room" />
  );
  const button = { color: 'error', disabled: disabled || isFinishing, onClick: finish } as const;
  return isCompact ? (
    <Button {...button} variant="contained-icon" aria-label="End Recording">
      {icon}
    </Button>
  ) : (
    <Button {...button} variant="contained" startIcon={icon} sx={{ flexShrink: 0 }}>
      End Recording
    </Button>
  );
}

/** Placeholder of the bar while the meeting is being read. */
export function CallControlSkeleton() {
  return (
    <BottomBar>
      <Stack direction="row" sx={{ gap: 1, overflow: 'hidden' }}>
        {[120, 120, 120, 40, 40, 40].map((width, index) => (
          <Skeleton
            key={index}
            variant="rounded"
            animation={false}
            width={width}
            height={40}
            sx={{ flexShrink: 0 }}
          />
        ))}
      </Stack>
      <Skeleton variant="rounded" animation={false} width={120} height={40} />
    </BottomBar>
  );
}
