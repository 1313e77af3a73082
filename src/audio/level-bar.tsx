import { Box } from '@mui/material';
import { useEffect, useRef } from 'react';
import type { AudioLevel } from './level.ts';

/** Bar that shows how loud a microphone is. The level changes many times a second, so it bypasses React. */
export function LevelBar({ level, width = 60 }: { level: AudioLevel; width?: number | string }) {
  const meter = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const show = () => {
      const value = Math.round(level.value);
      meter.current?.setAttribute('aria-valuenow', String(value));
      meter.current?.style.setProperty('--level', `${value / 100}`);
    };
    show();
    return level.subscribe(show);
  }, [level]);
  return (
    <Box
      ref={meter}
      role="meter"
      aria-label="Microphone level"
      aria-valuemin={0}
      aria-valuemax={100}
      sx={{
        width,
        height: 6,
        borderRadius: 3,
        overflow: 'hidden',
        bgcolor: 'purpleBase.90',
        '&::after': {
          content: '""',
          display: 'block',
          height: '100%',
          bgcolor: 'primary.main',
          transform: 'scaleX(var(--level))',
          transformOrigin: 'left',
        },
      }}
    />
  );
}
