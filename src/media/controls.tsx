import { Stack, Typography } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime } from '../ui/dates.ts';
import { downloadFile } from '../ui/downloads.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { useResizeObserver } from '../ui/use-resize-observer.ts';
import { useResponsive } from '../ui/use-responsive.ts';
import { useMediaContext, usePlayerState } from './media-context.tsx';
import { PlaybackSpeedPopover } from './playback-speed-popover.tsx';
import { VolumeControl } from './volume-control.tsx';

const SKIP_SECONDS = 10;
/** Width of the bar up to which volume, time and speed have no room. */
const NARROW_WIDTH = 450;

function SkipButton({ by }: { by: number }) {
  const player = useMediaContext();
  const forward = by > 0;
  return (
    <IconButtonTooltip
      title={`Skip ${forward ? 'forward' : 'backward'} ${Math.abs(by)} seconds`}
      size="small"
      color="grey"
      onClick={() => player.skip(by)}
    >
      <AppIcon icon={forward ? 'material-symbols:forward-10' : 'material-symbols:replay-10'} />
    </IconButtonTooltip>
  );
}

function PlayButton() {
  const player = useMediaContext();
  const isPlaying = usePlayerState((state) => state.isPlaying);
  return (
    <IconButtonTooltip
      title={isPlaying ? 'Pause the recording' : 'Play the recording'}
      size="small"
      color="grey"
      onClick={player.toggle}
    >
      <AppIcon icon={isPlaying ? 'material-symbols:pause' : 'material-symbols:play-arrow'} />
    </IconButtonTooltip>
  );
}

function ElapsedTime() {
  const elapsed = usePlayerState(({ timeProgress }) => formatTime(timeProgress));
  const total = usePlayerState(({ duration }) => formatTime(duration));
  return (
    <Typography variant="body2" sx={{ ml: 0.5, color: 'text.secondary', fontVariantNumeric: 'tabular-nums' }}>
      {elapsed}/{total}
    </Typography>
  );
}

interface Props {
  /** Address of the recording. */
  media: string;
  title?: string;
  isVideo: boolean;
  showPlayBackButton: boolean;
  showDownloadButton: boolean;
  onCrop?: () => void;
  cropRefusal?: string;
}

function CropButton({ onCrop, refusal }: { onCrop: () => void; refusal?: string }) {
  const isPlaying = usePlayerState((state) => state.isPlaying);
  const reason = refusal ?? (isPlaying ? 'Pause audio to open the crop tool' : undefined);
  return (
    <IconButtonTooltip
      title={reason ?? 'Cut a snippet'}
      aria-label="Cut a snippet"
      size="small"
      color="grey"
      disabled={reason !== undefined}
      onClick={onCrop}
    >
      <AppIcon icon="mdi:content-cut" />
    </IconButtonTooltip>
  );
}

export function Controls(props: Props) {
  const { media, title, isVideo, showPlayBackButton, showDownloadButton, onCrop, cropRefusal } = props;
  const player = useMediaContext();
  const { ref, width = 0 } = useResizeObserver<HTMLDivElement>();
  const isWideWindow = useResponsive('up', 'md');
  const isRoomy = isWideWindow && width > NARROW_WIDTH;
  return (
    <Stack ref={ref} direction="row" sx={{ alignItems: 'center', minHeight: 36 }}>
      {showPlayBackButton && <SkipButton by={-SKIP_SECONDS} />}
      <PlayButton />
      {showPlayBackButton && <SkipButton by={SKIP_SECONDS} />}
      {isRoomy && <VolumeControl />}
      {isRoomy && <ElapsedTime />}
      <Stack direction="row" sx={{ ml: 'auto', alignItems: 'center' }}>
        {isWideWindow && onCrop && <CropButton onCrop={onCrop} refusal={cropRefusal} />}
        {isRoomy && <PlaybackSpeedPopover />}
        {isWideWindow && showDownloadButton && (
          <IconButtonTooltip
            title="Download recording"
            size="small"
            color="grey"
            onClick={() => downloadFile(media, title)}
          >
            <AppIcon icon="material-symbols:download" />
          </IconButtonTooltip>
        )}
        {isWideWindow && isVideo && (
          <IconButtonTooltip
            title="Enter full screen"
            size="small"
            color="grey"
            onClick={player.enterFullScreen}
          >
            <AppIcon icon="material-symbols:fullscreen" />
          </IconButtonTooltip>
        )}
      </Stack>
    </Stack>
  );
}
