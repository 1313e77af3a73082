import { styled } from '@mui/material/styles';
import { type CSSProperties, type MouseEvent, memo, useCallback, useEffect, useMemo, useRef } from 'react';
import type { TranscriptSegment } from '../meetings/meeting-details.ts';
import { scrollBehavior } from '../ui/less-motion.ts';
import { glide } from './glide.ts';
import { useMediaContext, usePlayerState } from './media-context.tsx';
import { cutAtTerm, formatStart, mapSeconds, UNCLEAR } from './transcript.ts';

const HOUR_MS = 3_600_000;

/**
 * Lines of one block. Blocks out of view aren't laid out, but can be found, marked and read aloud like the others. The
 * browser keeps an eye on each, so that as many as there are lines make scrolling slow.
 */
const BLOCK_LENGTH = 25;
const GUESSED_LINE_HEIGHT = 68;

interface Props {
  segments: TranscriptSegment[];
  searchTerm: string;
  /** Index of the segment at which the search stands. */
  match?: number;
}

/** The lines on the page, all blocks' together. */
const linesOf = (list: Element | null) => list?.getElementsByTagName('li') ?? [];

/** Part of the list that the window shows, from the list's upper edge on. */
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
  /** Whether the recording went on before the list was there or while its tab was hidden. */
  const isBehind = useRef(current !== undefined);
  const glideUnderWay = useRef<{ row: Element; end: () => void }>(undefined);

  const scrollTo = useCallback((row: Element, below: number) => {
    glideUnderWay.current?.end();
    if (!list.current) return;
    const onEnd = (hasArrived: boolean) => {
      glideUnderWay.current = undefined;
      // The list may reach below the window. A reader who has left it altogether is not brought back.
      if (hasArrived && visiblePart(list.current)) {
        row.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
      }
    };
    glideUnderWay.current = { row, end: glide(list.current, row, below, onEnd) };
  }, []);

  const follow = useCallback(() => {
    const row = linesOf(list.current)[heard.current ?? -1];
    if (!row || !isFollowing.current) return;
    const visible = visiblePart(list.current);
    const { top, bottom, height } = row.getBoundingClientRect();
    if (!visible) scrollTo(row, 0);
    else if (top < visible.top || bottom > visible.bottom) {
      scrollTo(row, Math.max(0, (visible.bottom - visible.top - height) / 4));
    }
  }, [scrollTo]);

  useEffect(() => {
    const row = linesOf(list.current)[match ?? -1];
    if (!row) return;
    scrollTo(row, 0);
  }, [match, scrollTo]);

  useEffect(() => {
    if (current === undefined || current === heard.current) return;
    const frame = list.current?.getBoundingClientRect();
    const last = linesOf(list.current)[heard.current ?? current];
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

/** The lines share one style sheet: a long meeting has thousands, and a style for each takes seconds. */
const Lines = styled('div')(({ theme }) => ({
  position: 'relative',
  overflowY: 'auto',
  // In one column the player's controls stay in view above the whole list.
  maxHeight: 'min(100vh - 235px, max(240px, 100vh - 440px))',
  [theme.breakpoints.up('lg')]: { maxHeight: 'calc(100vh - 235px)' },
  borderTop: `1px solid ${theme.palette.divider}`,
  '&::-webkit-scrollbar': { width: 8 },
  // Paper has room for all lines.
  '@media print': { maxHeight: 'none', overflow: 'visible', '& ul': { contentVisibility: 'visible' } },
  '& ul': {
    margin: 0,
    padding: 0,
    listStyle: 'none',
    contentVisibility: 'auto',
  },
  '& li': {
    display: 'flex',
    gap: theme.spacing(2),
    padding: theme.spacing(1.5, 0.5),
    borderBottom: `1px solid ${theme.palette.divider}`,
    cursor: 'pointer',
    '&:hover': { backgroundColor: theme.palette.elevation[2] },
  },
  // Looks like a small chip.
  '& button': {
    flexShrink: 0,
    width: 'var(--time-width)',
    height: 24,
    padding: 0,
    border: '1px solid transparent',
    borderRadius: 100,
    backgroundColor: theme.palette.elevation[4],
    color: theme.palette.greyBase[40],
    font: 'inherit',
    fontSize: theme.typography.pxToRem(12),
    fontWeight: 600,
    fontVariantNumeric: 'tabular-nums',
    letterSpacing: 'inherit',
    cursor: 'pointer',
    '&:hover': { backgroundColor: theme.palette.greyBase[90] },
  },
  '& [aria-current] button': {
    borderColor: theme.palette.primary.main,
    backgroundColor: theme.palette.purpleBase[96],
    color: theme.palette.primary.dark,
  },
  '& strong': { display: 'block', fontWeight: 600 },
  '& p': { margin: 0, color: theme.palette.text.secondary },
  '& p:has(mark)': { color: theme.palette.text.primary },
  '& mark': { backgroundColor: theme.palette.brand.light, color: 'inherit' },
}));

export function TranscriptList({ segments, searchTerm, match }: Props) {
  const player = useMediaContext();
  const seconds = useMemo(() => mapSeconds(segments), [segments]);
  const current = usePlayerState(({ timeProgress }) => seconds.get(timeProgress));
  const list = useScrolling(match, current);
  const seek = ({ target, currentTarget }: MouseEvent<HTMLElement>) => {
    const pressed = target as Element;
    // Marking words to copy them must not move the recording.
    if (!pressed.closest('button') && !getSelection()?.isCollapsed) return;
    const segment = segments[[...linesOf(currentTarget)].indexOf(pressed.closest('li')!)];
    if (segment) player.seek(Math.floor(segment.start / 1000));
  };
  const blocks = useMemo(() => toBlocks(segments), [segments]);
  return (
    <Lines
      ref={list}
      role="list"
      aria-label="Transcript"
      onClick={seek}
      style={{ '--time-width': (segments.at(-1)?.start ?? 0) < HOUR_MS ? '52px' : '70px' } as CSSProperties}
    >
      {blocks.map((block, index) => {
        const within = (line: number | undefined) =>
          line !== undefined && Math.floor(line / BLOCK_LENGTH) === index ? line % BLOCK_LENGTH : undefined;
        const matchWithin = within(match);
        return (
          <TranscriptBlock
            key={index}
            segments={block}
            current={within(current)}
            match={matchWithin}
            searchTerm={matchWithin === undefined ? '' : searchTerm}
          />
        );
      })}
    </Lines>
  );
}

const toBlocks = (segments: TranscriptSegment[]) =>
  Array.from({ length: Math.ceil(segments.length / BLOCK_LENGTH) }, (_, index) =>
    segments.slice(index * BLOCK_LENGTH, (index + 1) * BLOCK_LENGTH),
  );

/** Lines that are drawn together. For a screen reader, they belong to the one list of all. */
const TranscriptBlock = memo(function TranscriptBlock({
  segments,
  current,
  match,
  searchTerm,
}: Props & { current?: number }) {
  return (
    <ul role="none" style={{ containIntrinsicSize: `auto ${segments.length * GUESSED_LINE_HEIGHT}px` }}>
      {segments.map((segment, index) => (
        <TranscriptItem
          key={index}
          item={segment}
          active={index === current}
          highlightText={index === match ? searchTerm : ''}
        />
      ))}
    </ul>
  );
});

interface ItemProps {
  item: TranscriptSegment;
  /** Whether the recording is at this segment. */
  active: boolean;
  highlightText: string;
}

const TranscriptItem = memo(function TranscriptItem({ item, active, highlightText }: ItemProps) {
  return (
    // biome-ignore lint/a11y/noRedundantRoles: its block is no list of its own, which would take its role away
    <li role="listitem" aria-current={active || undefined}>
      <button type="button" aria-label={`Go to ${formatStart(item.start)}`}>
        {formatStart(item.start)}
      </button>
      <div>
        {item.speaker && <strong>{item.speaker}</strong>}
        <p>
          {highlightText
            ? cutAtTerm(item.text, highlightText).map((piece, index) =>
                index % 2 ? <mark key={index}>{piece}</mark> : piece,
              )
            : item.text}
          {item.isUnclear && <em> ({UNCLEAR})</em>}
        </p>
      </div>
    </li>
  );
});
