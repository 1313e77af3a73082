import { Box, Button, IconButton, Slider, Stack, Typography } from '@mui/material';
import { useEffect, useState } from 'react';
import { MediaProvider, useMediaContext, usePlayerState } from '../media/media-context.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime } from '../ui/dates.ts';

const RATES = [1, 1.5, 2];

/** Player for a greeting that isn't stored yet. */
export function GreetingPlayer({ file }: { file: Blob }) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(file);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return (
    <MediaProvider>
      <Controls address={address} />
    </MediaProvider>
  );
}

function Controls({ address }: { address?: string }) {
  const player = useMediaContext();
  const { isPlaying, timeProgress, duration, volume, rate } = usePlayerState((state) => state);
  const isMuted = volume === 0;
  return (
    <Box>
      {/* biome-ignore lint/a11y/useMediaCaption: a greeting has no transcript */}
      <audio ref={player.attach} src={address} />
      <Slider
        size="small"
        aria-label="Position"
        max={duration}
        value={Math.min(timeProgress, duration)}
        onChange={(_, seconds) => player.seek(seconds)}
      />
      <Stack direction="row" sx={{ justifyContent: 'space-between' }}>
        <Typography variant="body2">{formatTime(timeProgress)}</Typography>
        <Typography variant="body2">-{formatTime(Math.max(0, duration - timeProgress))}</Typography>
      </Stack>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'center', gap: 2 }}>
        <IconButton
          aria-label={isMuted ? 'unmute' : 'mute'}
          onClick={() => player.setVolume(isMuted ? 100 : 0)}
        >
          <AppIcon icon={isMuted ? 'material-symbols:volume-off' : 'material-symbols:volume-up'} />
        </IconButton>
        <IconButton
          aria-label={isPlaying ? 'pause' : 'play'}
          onClick={player.toggle}
          sx={{
            bgcolor: 'primary.main',
            color: 'primary.contrastText',
            borderRadius: '50%',
            '&:hover': { bgcolor: 'primary.dark' },
          }}
        >
          <AppIcon icon={isPlaying ? 'material-symbols:pause' : 'material-symbols:play-arrow'} />
        </IconButton>
        <Button
          size="small"
          color="grey"
          aria-label={`Playback speed: ${rate}x`}
          onClick={() => player.setRate(RATES[(RATES.indexOf(rate) + 1) % RATES.length] ?? 1)}
          sx={{ minWidth: 48 }}
        >
          {rate}x
        </Button>
      </Stack>
    </Box>
  );
}
