import LinearProgress from '@mui/material/LinearProgress';
import { useSyncExternalStore } from 'react';
import type { AudioLevel } from '../core/audio/level.ts';

/** Shows how loud a microphone is. Only the bar itself is drawn again when that changes. */
export function LevelBar({ level, width = 60 }: { level: AudioLevel; width?: number | string }) {
  const value = useSyncExternalStore(level.subscribe, () => Math.round(level.value));
  return (
    <LinearProgress
      variant="determinate"
      value={value}
      aria-label="Microphone level"
      sx={{ width, height: 6, borderRadius: 3, '& .MuiLinearProgress-bar': { transition: 'none' } }}
    />
  );
}
