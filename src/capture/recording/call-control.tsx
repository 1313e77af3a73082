import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Paper from '@mui/material/Paper';
import Skeleton from '@mui/material/Skeleton';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type ReactNode, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { AudioDevicesSettingsDialog } from '../../audio/audio-devices-settings-dialog.tsx';
import { useAccountContext } from '../../core/account.tsx';
import type { Meeting } from '../../meetings/meetings.ts';
import { type CallerIdNumber, useCallerId } from '../../telephony/caller-ids.ts';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { Logger } from '../../ui/logger.ts';
import { ConnectBotCallPopover } from './connect-bot-popover.tsx';
import { ConnectConferencePopover } from './connect-conference-popover.tsx';
import { ConnectPhoneCallPopover } from './connect-phone-popover.tsx';
import { PhoneControls } from './phone-controls.tsx';
import { uploadOf } from './recording-upload.ts';
import { BarButton } from './source-popover.tsx';
import { UploadRecordingPopover } from './upload-recording-popover.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';

/** The strip along the window's bottom edge. A notice stands above it and moves nothing. */
export function BottomBar({ notice, children }: { notice?: ReactNode; children: ReactNode }) {
  return (
    <Paper
      elevation={8}
      square
      component="section"
      aria-label="Recording"
      sx={{ position: 'fixed', left: 0, right: 0, bottom: 0, zIndex: 'appBar' }}
    >
      {notice}
      <Stack
        direction="row"
        sx={{
          alignItems: 'center',
          justifyContent: 'space-between',
          gap: 1,
          maxWidth: 'xl',
          mx: 'auto',
          px: { xs: 1.5, md: 3 },
          py: 1.5,
        }}
      >
        {children}
      </Stack>
    </Paper>
  );
}

/** Says that sound is kept on this computer, for as long as it can't be sent. */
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

const DOUBLE_PRESS_MS = 500;

/** What a click tells of itself; the browser counts those that follow each other quickly in one place. */
type Press = Pick<MouseEvent, 'timeStamp' | 'detail'>;

/**
 * Wraps what the buttons that take each other's place do. The second half of a double press meets the next
 * button, and would undo what the first one did.
 */
function useSinglePress() {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  return (action: () => unknown) =>
    ({ timeStamp, detail }: Press) => {
      const isRepeated = detail > 1 || timeStamp - lastPress.current < DOUBLE_PRESS_MS;
      lastPress.current = timeStamp;
      if (!isRepeated) void action();
    };
}

interface Props {
  call: MeetingCallState;
  meeting: Meeting;
  /** The video meeting's address, or the empty text. */
  botUrl: string;
}

/** Connects a source to the meeting, controls it, and ends the recording. */
export function CallControl({ call, meeting, botUrl }: Props) {
  const [opensByDefault, setOpensByDefault] = useState(true);
  /** Offered first when the next call is placed. */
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

interface ConnectProps extends Props {
  opensByDefault: boolean;
  calledNumber: string;
  onCall: (phoneNumber: string) => void;
  upload?: { progress: number };
  onUpload: (file: File, signal: AbortSignal) => Promise<void>;
  onRecord: (press: Press) => void;
}

function ConnectSources({
  call,
  meeting,
  botUrl,
  opensByDefault,
  calledNumber,
  onCall,
  upload,
  onUpload,
  onRecord,
}: ConnectProps) {
  const { account } = useAccountContext();
  const { data: callerId } = useCallerId(meeting.teamId);
  const [areSettingsOpen, setAreSettingsOpen] = useState(false);
  const isCompact = useMediaQuery('(max-width: 1061.95px)', { noSsr: true });
  const ownNumbers = callerId?.phoneNumbers.filter(({ type }) => type === 'callerId') ?? [];

  const callPhone = (from: CallerIdNumber, phoneNumber: string) => {
    onCall(phoneNumber);
    void call.handleConnectPhone(from, phoneNumber);
  };
  return (
    <>
      {/* An upload ends the meeting. Whoever wants to record instead cancels it first. */}
      <Stack direction="row" inert={upload !== undefined} sx={{ gap: 1, opacity: upload ? 0.5 : 1 }}>
        <BarButton
          icon={<AppIcon icon="fluent:mic-link-24-regular" />}
          label="Record with Microphone"
          isCompact={isCompact}
          onClick={onRecord}
        />
        <ConnectBotCallPopover
          isCompact={isCompact}
          defaultValue={botUrl}
          defaultOpen={opensByDefault}
          onConnect={call.handleConnectBot}
        />
        <ConnectPhoneCallPopover
          meetingId={meeting.$id}
          isCompact={isCompact}
          phoneNumbers={[calledNumber, ...meeting.phoneNumbers].filter((number) => number !== '')}
          callerId={callerId}
          defaultRegion={account?.prefs.defaultRegion}
          defaultBotUrl={botUrl}
          defaultOpen={opensByDefault}
          onConnect={callPhone}
        />
        {ownNumbers.length > 0 && (
          <ConnectConferencePopover phoneNumbers={ownNumbers} onConnect={call.handleConnectConference} />
        )}
      </Stack>
      <UploadRecordingPopover
        isLoading={upload !== undefined}
        progress={upload?.progress ?? 0}
        handleData={onUpload}
      />
      <BarButton
        isCompact
        icon={<AppIcon icon="mdi:dots-vertical" />}
        label="Audio Device Settings"
        onClick={() => setAreSettingsOpen(true)}
      />
      <AudioDevicesSettingsDialog open={areSettingsOpen} onClose={() => setAreSettingsOpen(false)} />
    </>
  );
}

function ConnectingButton({ onGiveUp }: { onGiveUp: (press: Press) => void }) {
  const isCompact = useMediaQuery((theme) => theme.breakpoints.down('md'), { noSsr: true });
  return (
    <BarButton
      icon={<CircularProgress size={16} color="inherit" aria-hidden />}
      label="Connecting"
      isCompact={isCompact}
      onClick={onGiveUp}
    />
  );
}

const DISCONNECT: Record<string, { label: string; icon: IconName }> = {
  local: { label: 'Disconnect Microphone', icon: 'fluent:mic-link-24-regular' },
  bots: { label: 'Disconnect Meeting Bot', icon: 'fluent:bot-add-24-regular' },
  phone: { label: 'Disconnect Phone', icon: 'ic:outline-call-end' },
  conference: { label: 'Disconnect Conference', icon: 'ic:outline-call-end' },
};

function ConnectedSource({
  call,
  meetingId,
  onDisconnect,
}: {
  call: MeetingCallState;
  meetingId: string;
  onDisconnect: (press: Press) => void;
}) {
  const { callSource, botStatus, isBotStatusChanging } = call;
  const isCompact = useMediaQuery((theme) => theme.breakpoints.down('sm'), { noSsr: true });
  const disconnect = DISCONNECT[callSource ?? ''];
  if (!disconnect) return null;
  const isPaused = botStatus === 'paused';
  return (
    <>
      <BarButton
        color="error"
        icon={<AppIcon icon={disconnect.icon} />}
        label={disconnect.label}
        isCompact={isCompact}
        onClick={onDisconnect}
      />
      {callSource === 'phone' && <PhoneControls meetingId={meetingId} />}
      {callSource === 'bots' && (isPaused || botStatus === 'recording') && (
        <LoadingButton
          variant="outlined"
          color="grey"
          loading={isBotStatusChanging}
          disabled={isBotStatusChanging}
          startIcon={<AppIcon icon={isPaused ? 'material-symbols:resume' : 'material-symbols:pause'} />}
          onClick={isPaused ? call.handleResumeBotRecording : call.handlePauseBotRecording}
          sx={{ flexShrink: 0 }}
        >
          {isPaused ? 'Resume Bot Recording' : 'Pause Bot Recording'}
        </LoadingButton>
      )}
    </>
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

/** Stands in the bar's place while the meeting is being read. */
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
