import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { memo, useCallback, useEffect, useMemo, useRef } from 'react';
import type { TranscriptSegment } from '../dashboard/meeting-details.ts';
import { useMediaContext, usePlayerState } from './media-context.tsx';
import { cutAtTerm, formatStart, mapSeconds } from './transcript.ts';

interface Props {
  segments: TranscriptSegment[];
  searchTerm: string;
  /** The segment that the search stands at. */
  match?: number;
}

function isInView(list: HTMLElement, row: Element | undefined): boolean {
  if (!row) return true;
  const [frame, place] = [list.getBoundingClientRect(), row.getBoundingClientRect()];
  return place.bottom > frame.top && place.top < frame.bottom;
}

/** Scrolls to the match, and along with the recording unless the reader has scrolled elsewhere. */
function useScrolling(match: number | undefined, current: number | undefined) {
  const list = useRef<HTMLDivElement>(null);
  const before = useRef(current);

  useEffect(() => {
    const row = match === undefined ? undefined : list.current?.children[match];
    if (list.current && row instanceof HTMLElement) {
      list.current.scrollTo({ top: row.offsetTop, behavior: 'smooth' });
    }
  }, [match]);

  useEffect(() => {
    if (!list.current || current === undefined || current === before.current) return;
    const follows = isInView(list.current, list.current.children[before.current ?? current]);
    before.current = current;
    const row = list.current.children[current];
    if (!follows || !(row instanceof HTMLElement)) return;
    const { clientHeight, scrollTop } = list.current;
    const isWhole =
      row.offsetTop >= scrollTop && row.offsetTop + row.offsetHeight <= scrollTop + clientHeight;
    if (!isWhole) list.current.scrollTo({ top: row.offsetTop - clientHeight / 4, behavior: 'smooth' });
  }, [current]);

  return list;
}

export function TranscriptList({ segments, searchTerm, match }: Props) {
  const player = useMediaContext();
  const seconds = useMemo(() => mapSeconds(segments), [segments]);
  const current = usePlayerState(({ timeProgress }) => seconds.get(timeProgress));
  const list = useScrolling(match, current);
  const seek = useCallback((start: number) => player.seek(Math.floor(start / 1000)), [player]);
  return (
    <Box
      ref={list}
      role="list"
      aria-label="Transcript"
      sx={{
        position: 'relative',
        overflowY: 'auto',
        maxHeight: 'calc(100vh - 235px)',
        borderTop: 1,
        borderColor: 'divider',
        '&::-webkit-scrollbar': { width: 8 },
      }}
    >
      {segments.map((segment, index) => (
        <TranscriptItem
          key={index}
          item={segment}
          active={index === current}
          highlightText={index === match ? searchTerm : ''}
          onClick={seek}
        />
      ))}
    </Box>
  );
}

interface ItemProps {
  item: TranscriptSegment;
  /** The recording is at this segment. */
  active: boolean;
  highlightText: string;
  onClick: (start: number) => void;
}

const TranscriptItem = memo(function TranscriptItem({ item, active, highlightText, onClick }: ItemProps) {
  const seek = () => {
    // Marking words to copy them is no wish to go there.
    if (getSelection()?.isCollapsed ?? true) onClick(item.start);
  };
  return (
    <Stack
      direction="row"
      spacing={2}
      role="listitem"
      aria-current={active || undefined}
      onClick={seek}
      sx={{
        py: 1.5,
        px: 0.5,
        borderBottom: 1,
        borderColor: 'divider',
        cursor: 'pointer',
        contentVisibility: 'auto',
        containIntrinsicSize: 'auto 68px',
        '&:hover': { bgcolor: 'elevation.2' },
      }}
    >
      <Chip
        size="small"
        onClick={(event) => {
          event.stopPropagation();
          onClick(item.start);
        }}
        label={formatStart(item.start)}
        aria-label={`Go to ${formatStart(item.start)}`}
        variant={active ? 'outlined' : 'filled'}
        color={active ? 'primary' : 'default'}
        sx={{ minWidth: 52, fontVariantNumeric: 'tabular-nums' }}
      />
      <div>
        <Typography sx={{ fontWeight: 600 }}>{item.speaker}</Typography>
        <Typography variant="body2" sx={{ color: highlightText ? 'text.primary' : 'text.secondary' }}>
          {cutAtTerm(item.text, highlightText).map((piece, index) =>
            index % 2 ? (
              <Box key={index} component="mark" sx={{ bgcolor: 'brand.light', color: 'inherit' }}>
                {piece}
              </Box>
            ) : (
              piece
            ),
          )}
        </Typography>
      </div>
    </Stack>
  );
});
