import { CircularProgress, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect, useState } from 'react';
import type { Meeting } from '../../meetings/meeting.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { useFocusAmongButtons } from '../../ui/focus-among-buttons.ts';
import { Logger } from '../../ui/logger.ts';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { BottomBar } from './bottom-bar.tsx';
import { CallNotices } from './call-notices.tsx';
import { useHeldMeetings, useShownBar } from './held-state.ts';
import { recordsByItself } from './prefer-local-recording.ts';
import { ConnectSources } from './sources/connect-sources.tsx';
import { ConnectedSource, ConnectingButton } from './sources/connected-source.tsx';
import { useQuestionDuringCall } from './sources/use-question-during-call.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';
import { useQuestionBesideRecording } from './use-question-beside-recording.tsx';
import { useSinglePress } from './use-single-press.ts';

interface Props {
  call: MeetingCallState;
  meeting: Meeting;
  /** Address of the video meeting, or an empty text. */
  botUrl: string;
}

/** Bar that connects a source to the meeting, controls it, and ends the recording. */
export function CallControl({ call, meeting, botUrl }: Props) {
  const [opensByDefault, setOpensByDefault] = useState(true);
  const { callStatus, callSource } = call;
  const isCutOff = callStatus === 'cut-off' && (callSource === 'phone' || !recordsByItself());
  /** Last called number, offered first for the next call. */
  const [calledNumber, setCalledNumber] = useState('');
  /** Address to which a bot was last sent. It may not have arrived there. */
  const [sentUrl, setSentUrl] = useState('');
  const upload = useHeldMeetings((meetings) => meetings[meeting.$id]?.file);
  useEffect(() => {
    useShownBar.setState({ isShown: true });
    return () => useShownBar.setState({ isShown: false });
  }, []);

  const rememberCall = (phoneNumber: string) => {
    setCalledNumber(phoneNumber);
    // The form of the latest source opens again after its end.
    setSentUrl('');
  };

  const singlePress = useSinglePress();
  const { askDuringCall, dialog } = useQuestionDuringCall(meeting.$id);
  const { askBeside, besideQuestion } = useQuestionBesideRecording(call.talking);
  const record = singlePress(() => askDuringCall(() => askBeside(call.handleConnectLocal)));
  const disconnect = singlePress(() => {
    setOpensByDefault(false);
    void call.disconnectAudioSource();
  });
  // An upload shows its own progress until the end.
  const isEnding = callStatus === 'ending' && !upload;
  const end = () => {
    setOpensByDefault(false);
    // The member was told why it failed.
    call.handleFinishMeeting().catch(Logger.error);
  };
  return (
    <BottomBar notice={<CallNotices call={call} meeting={meeting} isCutOff={isCutOff} onGoOn={record} />}>
      <Stack
        {...useFocusAmongButtons()}
        direction="row"
        sx={{
          gap: { xs: 0.5, sm: 1 },
          minWidth: 0,
          overflow: 'hidden',
          p: 0.5,
          m: -0.5,
          // The last one would be cut off.
          '@media (max-width: 343.95px)': { '& .MuiButton-outlined-icon': { width: 37, minWidth: 37 } },
        }}
      >
        {isEnding ? (
          <Typography role="status" sx={{ px: 1, py: 1, color: 'text.secondary' }}>
            The meeting is being ended…
          </Typography>
        ) : callStatus === 'connecting' ? (
          <ConnectingButton onGiveUp={disconnect} />
        ) : callStatus === 'connected' ? (
          <ConnectedSource call={call} meetingId={meeting.$id} onDisconnect={disconnect} />
        ) : (
          <ConnectSources
            call={call}
            meeting={meeting}
            botUrl={sentUrl || botUrl}
            onSendBot={setSentUrl}
            opensByDefault={opensByDefault}
            isCutOff={isCutOff}
            calledNumber={calledNumber}
            onCall={rememberCall}
            upload={upload}
            onRecord={record}
            askDuringCall={askDuringCall}
          />
        )}
      </Stack>
      {dialog}
      {besideQuestion}
      <EndRecording isEnding={isEnding} disabled={upload !== undefined} onEnd={end} />
    </BottomBar>
  );
}

interface EndProps {
  isEnding: boolean;
  disabled: boolean;
  onEnd: () => void;
}

function EndRecording({ isEnding, disabled, onEnd }: EndProps) {
  const isCompact = useMediaQuery((theme) => theme.breakpoints.down('md'), { noSsr: true });
  const icon = isEnding ? (
    <CircularProgress size={16} color="inherit" aria-label="Loading" />
  ) : (
    <AppIcon icon="ic:outline-meeting-room" />
  );
  const button = { color: 'error', disabled: disabled || isEnding, onClick: onEnd } as const;
  return isCompact ? (
    <SteadyButton {...button} variant="contained-icon" aria-label="End Recording">
      {icon}
    </SteadyButton>
  ) : (
    <SteadyButton {...button} variant="contained" startIcon={icon} sx={{ flexShrink: 0 }}>
      End Recording
    </SteadyButton>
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
