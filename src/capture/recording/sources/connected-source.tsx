import { CircularProgress } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { AppIcon, type IconName } from '../../../ui/app-icon.tsx';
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
      aria-busy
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
  // On phones, a bot's buttons and those of a call have no room for all words.
  const isNarrowForBots = useMediaQuery('(max-width: 519.95px)', { noSsr: true });
  const isNarrowForCalls = useMediaQuery('(max-width: 411.95px)', { noSsr: true });
  const disconnect = DISCONNECT[callSource ?? ''];
  if (!disconnect) return null;
  const isPaused = sourceStatus === 'paused';
  return (
    <>
      <BarButton
        color="error"
        icon={<AppIcon icon={disconnect.icon} />}
        label={callSource === 'phone' && isNarrowForCalls ? 'Disconnect' : disconnect.label}
        aria-label={disconnect.label}
        onClick={onDisconnect}
      />
      {callSource === 'phone' && <PhoneControls meetingId={meetingId} />}
      {callSource === 'bots' && (isPaused || sourceStatus === 'recording') && (
        <BarButton
          icon={
            isBotStatusChanging ? (
              <CircularProgress size={16} color="inherit" aria-hidden />
            ) : (
              <AppIcon icon={isPaused ? 'material-symbols:resume' : 'material-symbols:pause'} />
            )
          }
          label={isPaused ? 'Resume Bot Recording' : 'Pause Bot Recording'}
          isCompact={isNarrowForBots}
          disabled={isBotStatusChanging}
          onClick={isPaused ? call.handleResumeBotRecording : call.handlePauseBotRecording}
        />
      )}
    </>
  );
}
