import { Skeleton } from '@mui/material';
import { styled } from '@mui/material/styles';
import { useWindowVirtualizer } from '@tanstack/react-virtual';
import {
  type ComponentProps,
  memo,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useResponsive } from '../use-responsive.ts';

/** Height of every row and placeholder, so that nothing jumps when the rows arrive. */
export const ROW_HEIGHT = 72;

interface ColumnHead {
  label: string;
  /** Whether only screen readers get the label. */
  isLabelHidden?: boolean;
  /** Content of the column's head instead of the label. */
  head?: ReactNode;
  /** Width as in `grid-template-columns`. */
  width: string;
  /** The narrowest window that shows the column. */
  from?: 'sm' | 'md' | 'lg';
  align?: 'center' | 'right';
}

/** All that a table knows of a column: its head, its cells and its placeholders are made from this. */
export interface Column<Row> extends ColumnHead {
  cell: (row: Row) => ReactNode;
}

/** Columns for which the window has room. */
export function useShownColumns<Shown extends ColumnHead>(columns: readonly Shown[]): Shown[] {
  const sm = useResponsive('up', 'sm');
  const md = useResponsive('up', 'md');
  const lg = useResponsive('up', 'lg');
  return useMemo(() => {
    const isOpen = { sm, md, lg };
    return columns.filter(({ from }) => !from || isOpen[from]);
  }, [columns, sm, md, lg]);
}

const Frame = styled('table')(({ theme }) => ({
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
  '& .center': { textAlign: 'center', padding: 0 },
  '& .right': { textAlign: 'right' },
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

/**
 * Table for any number of rows. Each row has its own layout, so that adding one doesn't move the others, and all share
 * one style sheet, to be fast while scrolling.
 */
export const LongTable = ({
  columns,
  children,
  ...props
}: Omit<ComponentProps<typeof Frame>, 'sx'> & { columns: readonly ColumnHead[] }) => (
  <Frame {...props} sx={{ '--columns': columns.map(({ width }) => width).join(' ') }}>
    <thead>
      <tr>
        {columns.map(({ label, isLabelHidden, head, align }) => (
          <th key={label} scope="col" className={align} aria-label={isLabelHidden ? label : undefined}>
            {!isLabelHidden && (head ?? label)}
          </th>
        ))}
      </tr>
    </thead>
    {children}
  </Frame>
);

interface RowProps<Row> extends Omit<ComponentProps<'tr'>, 'children'> {
  columns: readonly Column<Row>[];
  row: Row;
  /** Position in the whole list. */
  index: number;
}

export const TableRow = <Row,>({ columns, row, index, ...props }: RowProps<Row>) => (
  <tr aria-rowindex={index + 2} style={{ top: index * ROW_HEIGHT }} {...props}>
    <Cells columns={columns} row={row} />
  </tr>
);

/** Cells of a row. They are rendered again only with other columns or another record, which scrolling needs. */
const Cells = memo(({ columns, row }: Pick<RowProps<unknown>, 'columns' | 'row'>) =>
  columns.map(({ label, align, cell }) => (
    <td key={label} className={align}>
      {cell(row)}
    </td>
  )),
) as <Row>(props: Pick<RowProps<Row>, 'columns' | 'row'>) => ReactNode;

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

interface PlaceholderProps {
  columns: readonly ColumnHead[];
  index: number;
}

export const PlaceholderRow = ({ columns, index }: PlaceholderProps) => (
  <tr aria-hidden style={{ top: index * ROW_HEIGHT }}>
    {columns.map(({ label, isLabelHidden, align }) => (
      <td key={label}>
        <Skeleton
          animation={false}
          width={isLabelHidden ? 24 : '60%'}
          sx={{ ml: align === 'right' ? 'auto' : 0 }}
        />
      </td>
    ))}
  </tr>
);

/** Placeholders for the rows of a list that is being read. */
export const PlaceholderRows = ({ count, columns }: Omit<PlaceholderProps, 'index'> & { count: number }) => (
  <tbody style={{ height: count * ROW_HEIGHT }}>
    {Array.from({ length: count }, (_, index) => (
      <PlaceholderRow key={index} index={index} columns={columns} />
    ))}
  </tbody>
);
