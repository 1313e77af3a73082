import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { memo, useCallback, useEffect, useMemo, useRef } from 'react';
import type { TranscriptSegment } from '../meetings/meeting-details.ts';
import { glide } from './glide.ts';
import { useMediaContext, usePlayerState } from './media-context.tsx';
import { cutAtTerm, formatStart, mapSeconds } from './transcript.ts';

const HOUR_MS = 3_600_000;

interface Props {
  segments: TranscriptSegment[];
  searchTerm: string;
  /** The segment that the search stands at. */
  match?: number;
}

/** What the window shows of the list, from the list's upper edge on. */
function visiblePart(list: Element | null) {
  if (!list) return undefined;
  const { top, bottom } = list.getBoundingClientRect();
  return top < window.innerHeight ? { top, bottom: Math.min(bottom, window.innerHeight) } : undefined;
}

/** Scrolls to the match, and along with the recording unless the reader has scrolled elsewhere. */
function useScrolling(match: number | undefined, current: number | undefined) {
  const list = useRef<HTMLDivElement>(null);
  const heard = useRef(current);
  const isFollowing = useRef(true);
  /** The recording went on before the list was there or while its tab was hidden. */
  const isBehind = useRef(current !== undefined);
  const glideUnderWay = useRef<{ row: Element; end: () => void }>(undefined);

  const scrollTo = useCallback((row: Element, below: number) => {
    glideUnderWay.current?.end();
    if (!list.current) return;
    const onEnd = (hasArrived: boolean) => {
      glideUnderWay.current = undefined;
      // The list reaches below the window. Whoever has left it altogether is not brought back.
      if (hasArrived && visiblePart(list.current)) {
        row.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
      }
    };
    glideUnderWay.current = { row, end: glide(list.current, row, below, onEnd) };
  }, []);

  const follow = useCallback(() => {
    const row = list.current?.children[heard.current ?? -1];
    if (!row || !isFollowing.current) return;
    const visible = visiblePart(list.current);
    const { top, bottom, height } = row.getBoundingClientRect();
    if (!visible) scrollTo(row, 0);
    else if (top < visible.top || bottom > visible.bottom) {
      scrollTo(row, Math.max(0, (visible.bottom - visible.top - height) / 4));
    }
  }, [scrollTo]);

  useEffect(() => {
    const row = list.current?.children[match ?? -1];
    if (!row) return;
    scrollTo(row, 0);
  }, [match, scrollTo]);

  useEffect(() => {
    if (current === undefined || current === heard.current) return;
    const frame = list.current?.getBoundingClientRect();
    const last = list.current?.children[heard.current ?? current];
    heard.current = current;
    isBehind.current = frame?.height === 0;
    if (!frame || !last || isBehind.current) return;
    const { top, bottom } = last.getBoundingClientRect();
    const isInView = bottom > frame.top && top < frame.bottom;
    isFollowing.current = isInView || glideUnderWay.current?.row === last;
    follow();
  }, [current, follow]);

  useEffect(() => {
    const observer = new ResizeObserver(() => {
      if (isBehind.current) follow();
      isBehind.current = false;
    });
    if (list.current) observer.observe(list.current);
    return () => {
      observer.disconnect();
      glideUnderWay.current?.end();
    };
  }, [follow]);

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
        '--time-width': (segments.at(-1)?.start ?? 0) < HOUR_MS ? '52px' : '70px',
        position: 'relative',
        overflowY: 'auto',
        // In one column the player's controls stay in view above the whole list.
        maxHeight: {
          xs: 'min(100vh - 235px, max(240px, 100vh - 440px))',
          lg: 'calc(100vh - 235px)',
        },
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
        sx={{ width: 'var(--time-width)', flexShrink: 0, fontVariantNumeric: 'tabular-nums' }}
      />
      <div>
        {item.speaker && <Typography sx={{ fontWeight: 600 }}>{item.speaker}</Typography>}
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
