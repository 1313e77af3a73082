import { Box, Slider, Stack } from '@mui/material';
import type { CSSProperties } from 'react';
import { formatTime } from '../ui/dates.ts';
import { useMediaSource } from './address-renewal.ts';
import { Controls } from './controls.tsx';
import { useMediaContext, usePlayerState } from './media-context.tsx';
import { WaveformPlayer } from './waveform-player.tsx';

interface Props {
  /** Address of the recording. */
  media: string;
  mediaType?: 'audio' | 'video';
  /** Name of the recording, which a download gets too. */
  title?: string;
  /** Called when the address can't be played, as once it has expired. With another one the player goes on. */
  onUnreadable?: () => void;
  /** Style of the picture. */
  style?: CSSProperties;
  /** Whether sound is drawn as a spectrum; without it only the controls are seen. */
  showSpectrum?: boolean;
  showProgressBar?: boolean;
  showControls?: boolean;
  showDownloadButton?: boolean;
  /** Cuts something out of the recording; without it no button offers that. */
  onCrop?: () => void;
  /** Reason why nothing can be cut. */
  cropRefusal?: string;
  /** How much the browser loads before anybody has pressed play. */
  preload?: 'auto' | 'none';
  /** Address of the picture that a video shows until then. */
  poster?: string;
  /** Whether there are buttons to skip some seconds. */
  showPlayBackButton?: boolean;
}

/** Player for one recording, which the parts of the surrounding `MediaProvider` share. */
export function MediaPlayer({
  media,
  mediaType,
  title,
  onUnreadable,
  style,
  showSpectrum = true,
  showProgressBar = true,
  showControls = true,
  showDownloadButton = false,
  showPlayBackButton = true,
  onCrop,
  cropRefusal,
  preload = 'auto',
  poster,
}: Props) {
  const player = useMediaContext();
  const isVideo = mediaType === 'video';
  const source = useMediaSource(media, onUnreadable);
  return (
    <Stack spacing={1}>
      {isVideo && (
        <video
          key={source.crossOrigin}
          {...source}
          ref={player.attach}
          preload={preload}
          poster={poster}
          style={{ marginBottom: 13, ...style }}
          playsInline
        />
      )}
      {!isVideo && showSpectrum && (
        <WaveformPlayer key={`${source.src} ${source.crossOrigin}`} {...{ source, style, preload }} />
      )}
      {!isVideo && !showSpectrum && (
        <audio key={source.crossOrigin} {...source} ref={player.attach} preload={preload} />
      )}
      {showProgressBar && <ProgressBar />}
      {showControls && (
        <Controls
          {...{ media, title, isVideo, showPlayBackButton, showDownloadButton, onCrop, cropRefusal }}
        />
      )}
    </Stack>
  );
}

function ProgressBar() {
  const player = useMediaContext();
  const timeProgress = usePlayerState((state) => state.timeProgress);
  const duration = usePlayerState((state) => state.duration);
  return (
    <Box sx={{ px: 1 }}>
      <Slider
        aria-label="Duration"
        min={0}
        max={duration}
        value={timeProgress}
        valueLabelDisplay="auto"
        valueLabelFormat={formatTime}
        getAriaValueText={formatTime}
        onChange={(_, value) => player.seek(value)}
        sx={{
          p: '13px 0',
          '& .MuiSlider-rail, & .MuiSlider-track': { height: 4, borderRadius: 0 },
          '& .MuiSlider-thumb': { width: 16, height: 16 },
        }}
      />
    </Box>
  );
}
