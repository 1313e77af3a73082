import { Box, IconButton, Slider, Stack, TextField, Typography } from '@mui/material';
import { useEffect, useState } from 'react';
import { useMediaSource } from '../media/address-renewal.ts';
import { MediaProvider, useMediaContext, usePlayerState } from '../media/media-context.tsx';
import type { MeetingIds } from '../meetings/meeting.ts';
import type { RecordingMedia } from '../meetings/recordings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime } from '../ui/dates.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { CreateSnippetDialog } from './create-snippet-dialog.tsx';
import { moveEnd, parseTime, type Stretch } from './stretch.ts';

interface Props {
  meeting: MeetingIds;
  media: RecordingMedia;
  /** Called when the recording's address can't be read. */
  onUnreadable: () => void;
  onClose: () => void;
}

/** Dialog to cut a stretch of the recording. It starts at the position of the page's player. */
export function CropMediaDialog(props: Props) {
  const page = useMediaContext();
  const [start] = useState(() => page.state.getState().timeProgress);
  return (
    <MediaProvider>
      <CropDialog {...props} start={start} />
    </MediaProvider>
  );
}

function CropDialog({ meeting, media, onUnreadable, start, onClose }: Props & { start: number }) {
  const player = useMediaContext();
  const source = useMediaSource(media.url, onUnreadable);
  const length = usePlayerState(({ duration }) => duration);
  const [chosen, setChosen] = useState<Stretch>();
  const [isNaming, setIsNaming] = useState(false);
  // With the player at the end of the recording, the whole recording is offered.
  const stretch = chosen ?? { start: start < length ? start : 0, end: length };
  const isReady = length > 0;

  useEffect(() => player.seek(start), [player, start]);

  return (
    <DialogFrame
      title="Snippet"
      onClose={onClose}
      width={492}
      dividers
      submitLabel="Create a Snippet"
      canSubmit={isReady}
      onSubmit={() => setIsNaming(true)}
    >
      <Stack sx={{ gap: 2 }}>
        {media.type === 'video' ? (
          <video
            key={source.crossOrigin}
            {...source}
            ref={player.attach}
            playsInline
            style={{ width: '100%', maxHeight: 400, objectFit: 'cover', borderRadius: 8 }}
          />
        ) : (
          <audio key={source.crossOrigin} {...source} ref={player.attach} />
        )}
        <StretchSlider stretch={stretch} length={length} onChange={setChosen} />
        <PlayButton stretch={stretch} isReady={isReady} />
        <Stack direction="row" sx={{ gap: 2 }}>
          {(['start', 'end'] as const).map((side) => (
            <TimeField
              key={side}
              label={side === 'start' ? 'Start Time' : 'End Time'}
              value={stretch[side]}
              disabled={!isReady}
              onChange={(to) => setChosen(moveEnd(stretch, side, to, length))}
            />
          ))}
        </Stack>
      </Stack>
      {isNaming && (
        <CreateSnippetDialog meeting={meeting} stretch={stretch} mediaType={media.type} onClose={onClose} />
      )}
    </DialogFrame>
  );
}

interface SliderProps {
  stretch: Stretch;
  length: number;
  onChange: (stretch: Stretch) => void;
}

/** Slider with the two ends of the stretch, and with the position while it plays. */
function StretchSlider({ stretch: { start, end }, length, onChange }: SliderProps) {
  const player = useMediaContext();
  const isPlaying = usePlayerState((state) => state.isPlaying);
  const position = usePlayerState(({ timeProgress }) => timeProgress);
  const between = Math.min(Math.max(position, start), end);

  const move = (values: number[]) => {
    const [first = 0, last = 0] = [values[0], values.at(-1)];
    if (first === last) return;
    onChange({ start: first, end: last });
    const wanted = isPlaying ? values[1]! : first;
    if (wanted !== (isPlaying ? between : start)) player.seek(wanted);
  };
  const labelled = isPlaying ? [1] : [...(start > 0 ? [0] : []), ...(end < length ? [1] : [])];
  return (
    // Room for the labels, which stand above the slider and reach beyond its ends.
    <Box sx={{ px: 2, pt: 4 }}>
      <Slider
        value={isPlaying ? [start, between, end] : [start, end]}
        min={0}
        max={length}
        disabled={length === 0}
        onChange={(_, values) => move(values as number[])}
        valueLabelDisplay="on"
        valueLabelFormat={(time, index) => (labelled.includes(index) ? formatTime(time) : '')}
        getAriaLabel={(index) => (index === 0 ? 'Start' : isPlaying && index === 1 ? 'Position' : 'End')}
        getAriaValueText={formatTime}
        sx={{
          py: 1,
          '& .MuiSlider-valueLabel:has(.MuiSlider-valueLabelLabel:empty)': { display: 'none' },
          ...(isPlaying && {
            '& .MuiSlider-thumb[data-index="1"]': {
              width: 8,
              height: 24,
              borderRadius: 0,
              bgcolor: 'secondary.main',
            },
          }),
        }}
      />
      <Stack direction="row" sx={{ justifyContent: 'space-between', mx: -1 }}>
        {[0, length].map((time, index) => (
          <Typography key={index === 0 ? 'start' : 'end'} variant="caption" color="textSecondary">
            {formatTime(time)}
          </Typography>
        ))}
      </Stack>
    </Box>
  );
}

function PlayButton({ stretch: { start, end }, isReady }: { stretch: Stretch; isReady: boolean }) {
  const player = useMediaContext();
  const isPlaying = usePlayerState((state) => state.isPlaying);
  const position = usePlayerState(({ timeProgress }) => timeProgress);

  useEffect(() => {
    if (!isPlaying || position < end) return;
    player.pause();
    player.seek(start);
  }, [player, isPlaying, position, start, end]);

  const toggle = () => {
    if (!isPlaying && (position < start || position >= end)) player.seek(start);
    player.toggle();
  };
  return (
    <IconButton
      aria-label={isPlaying ? 'Pause' : 'Play'}
      disabled={!isReady}
      onClick={toggle}
      sx={{
        alignSelf: 'center',
        bgcolor: 'primary.main',
        color: 'primary.contrastText',
        '&:hover': { bgcolor: 'primary.dark' },
      }}
    >
      <AppIcon icon={isPlaying ? 'material-symbols:pause' : 'material-symbols:play-arrow'} />
    </IconButton>
  );
}

interface TimeFieldProps {
  label: string;
  value: number;
  disabled: boolean;
  onChange: (seconds: number) => void;
}

/** Text field for a time. Each valid time counts at once, and is tidied when the field is left. */
function TimeField({ label, value, disabled, onChange }: TimeFieldProps) {
  const [typed, setTyped] = useState<string>();
  return (
    <TextField
      fullWidth
      size="small"
      label={label}
      disabled={disabled}
      value={typed ?? formatTime(value)}
      onChange={({ target }) => {
        setTyped(target.value);
        const seconds = parseTime(target.value);
        if (seconds !== undefined) onChange(seconds);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
