import { Menu, MenuItem } from '@mui/material';
import { useState } from 'react';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { useMediaContext, usePlayerState } from './media-context.tsx';

const PLAYBACK_SPEEDS = [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2].map((rate) => ({
  label: `${rate}x`,
  rate,
}));

export function PlaybackSpeedPopover() {
  const player = useMediaContext();
  const current = usePlayerState(({ rate }) => rate);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const choose = (rate: number) => {
    player.setRate(rate);
    setAnchor(null);
  };
  return (
    <>
      <IconButtonTooltip
        title="Playback speed control"
        aria-label={`Playback speed control: ${current}x`}
        size="small"
        aria-haspopup="menu"
        onClick={(event) => setAnchor(event.currentTarget)}
        sx={{ fontSize: 14, fontWeight: 600, color: 'text.secondary', minWidth: 34 }}
      >
        {current}x
      </IconButtonTooltip>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
        transformOrigin={{ vertical: 'top', horizontal: 'center' }}
      >
        {PLAYBACK_SPEEDS.map(({ label, rate }) => (
          <MenuItem key={rate} selected={rate === current} onClick={() => choose(rate)}>
            {rate === 1 ? 'Default' : label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
