import { Skeleton } from '@mui/material';
import { styled } from '@mui/material/styles';
import { useWindowVirtualizer } from '@tanstack/react-virtual';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

/** Height of every row and placeholder, so that nothing jumps when the rows arrive. */
export const ROW_HEIGHT = 72;

/**
 * Table for any number of rows. Each row has its own layout, so that adding one doesn't move the others, and all share
 * one style sheet, to be fast while scrolling. The variable "--columns" has the columns' widths.
 */
export const LongTable = styled('table')(({ theme }) => ({
  display: 'block',
  '& thead, & tbody': { display: 'block', position: 'relative' },
  '& tr': { display: 'grid', gridTemplateColumns: 'var(--columns)' },
  '& th, & td': {
    minWidth: 0,
    padding: theme.spacing(0, 2),
    '&:first-of-type': { paddingLeft: theme.spacing(3) },
  },
  '& th': {
    lineHeight: theme.spacing(5),
    textAlign: 'left',
    whiteSpace: 'nowrap',
    borderBlock: `1px solid ${theme.palette.divider}`,
    color: theme.palette.text.secondary,
    fontSize: theme.typography.body2.fontSize,
    fontWeight: 600,
  },
  '& tbody > tr': {
    position: 'absolute',
    contain: 'strict',
    width: '100%',
    height: ROW_HEIGHT,
    alignItems: 'center',
    borderBottom: `1px solid ${theme.palette.divider}`,
    color: theme.palette.text.secondary,
    fontSize: theme.typography.body2.fontSize,
    lineHeight: theme.typography.body2.lineHeight,
  },
  // On paper the rows follow one another, so that pages end between them, and have room for what the screen cuts off.
  '@media print': {
    zoom: 0.8,
    '& th, & td': { paddingInline: theme.spacing(1) },
    '& tbody': { height: 'auto !important' },
    '& tbody > tr': {
      position: 'relative',
      top: '0 !important',
      contain: 'none',
      height: 'auto',
      minHeight: ROW_HEIGHT,
      breakInside: 'avoid',
    },
    '& td, & td :not([class*="MuiChip"])': { whiteSpace: 'normal !important', overflowWrap: 'anywhere' },
  },
}));

/** Whether the page is being put on paper, which shows all of it. */
export function useIsPrinted(): boolean {
  const [isPrinted, setIsPrinted] = useState(false);
  useEffect(() => {
    // The browser draws the page right after the event.
    const begin = () => flushSync(() => setIsPrinted(true));
    const end = () => setIsPrinted(false);
    addEventListener('beforeprint', begin);
    addEventListener('afterprint', end);
    return () => {
      removeEventListener('beforeprint', begin);
      removeEventListener('afterprint', end);
    };
  }, []);
  return isPrinted;
}

/** Indexes of the rows near the window; only these need to be rendered, except on paper. */
export function useRowsInView(count: number, isPrinted: boolean) {
  const body = useRef<HTMLTableSectionElement>(null);
  const [top, setTop] = useState(0);
  useLayoutEffect(() => {
    const measure = () => setTop((body.current?.getBoundingClientRect().top ?? 0) + window.scrollY);
    measure();
    // The table moves when something above it changes its height.
    const observer = new ResizeObserver(measure);
    observer.observe(document.body);
    return () => observer.disconnect();
  }, []);
  const virtualizer = useWindowVirtualizer({
    count,
    estimateSize: () => ROW_HEIGHT,
    overscan: 8,
    scrollMargin: top,
    // Starts where the window is once the rows are there; by default it would scroll back to where it was before.
    initialOffset: undefined,
  });
  return {
    bodyProps: { ref: body, style: { height: count * ROW_HEIGHT } },
    indexes: isPrinted
      ? Array.from({ length: count }, (_, index) => index)
      : virtualizer.getVirtualItems().map(({ index }) => index),
    lastVisible: virtualizer.range?.endIndex ?? 0,
  };
}

interface PlaceholderRowProps {
  index: number;
  /** Width of the placeholder in each column. */
  widths: (number | string)[];
}

export function PlaceholderRow({ index, widths }: PlaceholderRowProps) {
  return (
    <tr aria-hidden style={{ top: index * ROW_HEIGHT }}>
      {widths.map((width, column) => (
        <td key={column}>
          <Skeleton animation={false} width={width} sx={{ ml: column === widths.length - 1 ? 'auto' : 0 }} />
        </td>
      ))}
    </tr>
  );
}

/** Placeholders for the rows of a list that is being read. */
export function PlaceholderRows({ count, widths }: Omit<PlaceholderRowProps, 'index'> & { count: number }) {
  return (
    <tbody style={{ height: count * ROW_HEIGHT }}>
      {Array.from({ length: count }, (_, index) => (
        <PlaceholderRow key={index} index={index} widths={widths} />
      ))}
    </tbody>
  );
}
