import Box from '@mui/material/Box';
import { type CSSProperties, useCallback, useRef } from 'react';
import { useMediaContext } from './media-context.tsx';
import { showSpectrum } from './spectrum.ts';

/** Sound, drawn as a live spectrum. */
export function WaveformPlayer({ media, style }: { media: string; style?: CSSProperties }) {
  const player = useMediaContext();
  const canvas = useRef<HTMLCanvasElement>(null);
  const attach = useCallback(
    (element: HTMLAudioElement | null) => {
      const release = player.attach(element);
      const endSpectrum = canvas.current && element ? showSpectrum(canvas.current, element) : undefined;
      return () => {
        release?.();
        endSpectrum?.();
      };
    },
    [player],
  );
  return (
    <Box sx={{ bgcolor: 'elevationDark.1', borderRadius: 1, overflow: 'hidden', height: 165 }} style={style}>
      <Box
        component="canvas"
        ref={canvas}
        role="img"
        aria-label="Sound spectrum"
        sx={{ display: 'block', width: 1, height: 1 }}
      />
      {/* Only sound that is fetched without credentials may be analysed. */}
      {/* biome-ignore lint/a11y/useMediaCaption: the transcript beside it carries the words */}
      <audio ref={attach} src={media} crossOrigin="anonymous" preload="auto" />
    </Box>
  );
}
