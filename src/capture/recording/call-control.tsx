import { Box, Button, CircularProgress, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isMeetingGone } from '../../core/api/errors.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { useRestoreMeeting } from '../../meetings/meeting-details.ts';
import { LATE_SOUND, useLateSound } from '../../telephony/late-sound.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { Logger } from '../../ui/logger.ts';
import { BottomBar } from './bottom-bar.tsx';
import { useGetActiveSource } from './meeting-sources.ts';
import { holdRecorder } from './microphone/recorder-lock.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import { recordsByItself } from './prefer-local-recording.ts';
import { ConnectSources } from './sources/connect-sources.tsx';
import { ConnectedSource, ConnectingButton } from './sources/connected-source.tsx';
import { useQuestionDuringCall } from './sources/use-question-during-call.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';
import { type Press, useSinglePress } from './use-single-press.ts';

const Notice = ({ children }: { children: ReactNode }) => (
  <Typography
    component="div"
    variant="body2"
    sx={{ px: 2, py: 1, textAlign: 'center', bgcolor: 'info.light', borderTop: 1, borderColor: 'divider' }}
  >
    {children}
  </Typography>
);

/** Notice that sound is kept on this computer, while it can't be sent. */
function UploadTrouble({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { trouble } = useStore(uploadOf(teamId, $id).state);
  const isCallLate = useLateSound();
  const shown = trouble ?? (isCallLate && LATE_SOUND);
  return shown && <Notice>{shown}</Notice>;
}

/** Notice that the recording has ended with its page, with the offer to go on. */
function CutOffRecording({ meetingId, onGoOn }: { meetingId: string; onGoOn: (press: Press) => void }) {
  const [hasEnded, setHasEnded] = useState(false);
  useEffect(() => {
    // A copy of a tab seems to be reloaded, too, but the tab itself goes on recording.
    holdRecorder(meetingId).then((letGo) => {
      letGo();
      setHasEnded(true);
    }, Logger.info);
  }, [meetingId]);
  return (
    hasEnded && (
      <Notice>
        The recording ended when the page was left. What was recorded until then is kept.
        <Button size="small" onClick={onGoOn} sx={{ ml: 1 }}>
          Go On Recording
        </Button>
      </Notice>
    )
  );
}

/** Notice that a reload has ended the phone call, once the service knows of none. */
function CutOffCall({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { data: source } = useGetActiveSource(teamId, $id, { enabled: true });
  return (
    source !== undefined &&
    !source?.sourceId && (
      <Notice>The call ended when the page was reloaded. What was recorded until then is kept.</Notice>
    )
  );
}

/** Notice that the meeting was deleted while it is held, with the offer to restore it. */
function DeletedMeeting({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { mutate, isPending } = useRestoreMeeting();
  return (
    <Notice>
      This meeting was deleted. Restore it to keep what is recorded and typed.
      <Button
        size="small"
        disabled={isPending}
        onClick={() => mutate({ teamId, meetingId: $id })}
        sx={{ ml: 1 }}
      >
        Restore
      </Button>
    </Notice>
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
  const { callStatus, callSource } = call;
  const cutOff = callStatus === 'cut-off' && callSource;
  const isCutOff = cutOff === 'phone' || (cutOff === 'local' && !recordsByItself());
  /** Last called number, offered first for the next call. */
  const [calledNumber, setCalledNumber] = useState('');
  /** Address to which a bot was last sent. It may not have arrived there. */
  const [sentUrl, setSentUrl] = useState('');
  const [upload, setUpload] = useState<{ progress: number }>();

  const rememberCall = (phoneNumber: string) => {
    setCalledNumber(phoneNumber);
    // The form of the latest source opens again after its end.
    setSentUrl('');
  };

  const singlePress = useSinglePress();
  const { askDuringCall, dialog } = useQuestionDuringCall(meeting.$id);
  const record = singlePress(() => askDuringCall(call.handleConnectLocal));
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
  const isEnding = callStatus === 'ending' && !upload;
  const end = () => {
    setOpensByDefault(false);
    // The member was told why it failed.
    call.handleFinishMeeting().catch(Logger.error);
  };
  return (
    <BottomBar
      notice={
        <Box role="status" sx={{ position: 'absolute', left: 0, right: 0, bottom: '100%' }}>
          <UploadTrouble meeting={meeting} />
          {isMeetingGone(call.detailsError) ? (
            <Notice>
              This meeting was deleted. What is recorded and typed now stays on this computer until a
              colleague restores it.
            </Notice>
          ) : (
            meeting.deletionId && <DeletedMeeting meeting={meeting} />
          )}
          {call.hasLostAccess && callSource === 'phone' && (
            <Notice>
              You no longer have access to this team. Your call goes on until you hang up, but what you type
              now isn't kept.
            </Notice>
          )}
          {cutOff === 'phone' && <CutOffCall meeting={meeting} />}
          {isCutOff && cutOff === 'local' && <CutOffRecording meetingId={meeting.$id} onGoOn={record} />}
        </Box>
      }
    >
      <Stack
        direction="row"
        sx={{ gap: { xs: 0.5, sm: 1 }, minWidth: 0, overflow: 'hidden', p: 0.5, m: -0.5 }}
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
            onUpload={uploadAndFinish}
            onRecord={record}
            askDuringCall={askDuringCall}
          />
        )}
      </Stack>
      {dialog}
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
