import { Box } from '@mui/material';
import { type CSSProperties, useCallback, useRef } from 'react';
import type { useMediaSource } from './address-renewal.ts';
import { useMediaContext } from './media-context.tsx';
import { showSpectrum } from './spectrum.ts';

interface Props {
  source: ReturnType<typeof useMediaSource>;
  style?: CSSProperties;
  preload: 'auto' | 'none';
}

/** Player for sound, drawn as a live spectrum where the storage lets this page analyse it. */
export function WaveformPlayer({ source, style, preload }: Props) {
  const player = useMediaContext();
  const canvas = useRef<HTMLCanvasElement>(null);
  const isOpen = source.crossOrigin !== undefined;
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
      <audio {...source} ref={attach} preload={preload} />
    </Box>
  );
}
