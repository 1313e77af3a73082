import { CircularProgress } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { AppIcon, type IconName } from '../../../ui/app-icon.tsx';
import { LoadingButton } from '../../../ui/loading-button.tsx';
import type { MeetingCallState } from '../use-meeting-call.ts';
import type { Press } from '../use-single-press.ts';
import { PhoneControls } from './phone-controls.tsx';
import { BarButton } from './source-popover.tsx';

export function ConnectingButton({ onGiveUp }: { onGiveUp: (press: Press) => void }) {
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

/** Buttons that disconnect the active source, and control it where it can be controlled. */
export function ConnectedSource({
  call,
  meetingId,
  onDisconnect,
}: {
  call: MeetingCallState;
  meetingId: string;
  onDisconnect: (press: Press) => void;
}) {
  const { callSource, sourceStatus, isBotStatusChanging } = call;
  const isCompact = useMediaQuery((theme) => theme.breakpoints.down('sm'), { noSsr: true });
  const disconnect = DISCONNECT[callSource ?? ''];
  if (!disconnect) return null;
  const isPaused = sourceStatus === 'paused';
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
      {callSource === 'bots' && (isPaused || sourceStatus === 'recording') && (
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
