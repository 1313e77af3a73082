import { Box } from '@mui/material';
import { type CSSProperties, useCallback, useRef, useState } from 'react';
import { useMediaContext } from './media-context.tsx';
import { showSpectrum } from './spectrum.ts';

interface Props {
  media: string;
  onUnreadable?: () => void;
  style?: CSSProperties;
  preload: 'auto' | 'none';
}

/** Player for sound, drawn as a live spectrum. */
export function WaveformPlayer({ media, onUnreadable, style, preload }: Props) {
  const player = useMediaContext();
  const canvas = useRef<HTMLCanvasElement>(null);
  /**
   * Whether the storage lets this page analyse the sound. Where it doesn't, the sound is loaded anew and plays
   * without a spectrum.
   */
  const [isOpen, setIsOpen] = useState(true);
  const attach = useCallback(
    (element: HTMLAudioElement | null) => {
      const release = player.attach(element);
      const endSpectrum =
        isOpen && canvas.current && element ? showSpectrum(canvas.current, element) : undefined;
      return () => {
        release?.();
        endSpectrum?.();
      };
    },
    [player, isOpen],
  );
  return (
    <Box
      sx={{ bgcolor: 'elevationDark.1', borderRadius: 1, overflow: 'hidden', height: { xs: 110, sm: 165 } }}
      style={style}
    >
      <Box
        component="canvas"
        ref={canvas}
        role="img"
        aria-label="Sound spectrum"
        sx={{ display: 'block', width: 1, height: 1 }}
      />
      {/* biome-ignore lint/a11y/useMediaCaption: the transcript beside it carries the words */}
      <audio
        key={String(isOpen)}
        ref={attach}
        src={media}
        crossOrigin={isOpen ? 'anonymous' : undefined}
        onError={() => (isOpen ? setIsOpen(false) : onUnreadable?.())}
        preload={preload}
      />
    </Box>
  );
}
