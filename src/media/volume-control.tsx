import { Slider } from '@mui/material';
import { useState } from 'react';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { useMediaContext, usePlayerState } from './media-context.tsx';

function getVolumeIcon(volume: number): IconName {
  if (volume === 0) return 'material-symbols:volume-off';
  return volume < 50 ? 'material-symbols:volume-down' : 'material-symbols:volume-up';
}

/** Button that opens the volume slider beside it. */
export function VolumeControl() {
  const player = useMediaContext();
  const volume = usePlayerState((state) => state.volume);
  const [open, setOpen] = useState(false);
  return (
    <>
      <IconButtonTooltip
        title="Adjust volume"
        size="small"
        color="grey"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <AppIcon icon={getVolumeIcon(volume)} />
      </IconButtonTooltip>
      {open && (
        <Slider
          size="small"
          aria-label="Volume"
          value={volume}
          onChange={(_, value) => player.setVolume(value)}
          sx={{ width: 'auto', minWidth: 60, mx: 1 }}
        />
      )}
    </>
  );
}
