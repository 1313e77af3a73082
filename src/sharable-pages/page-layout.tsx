import { Box, Typography } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { Fragment, type ReactNode } from 'react';
import type { LayoutId } from '../sharing/page-tables.ts';

interface Cell<Item> {
  /** Width in columns of 12, by the window's width. In windows below "sm" every cell takes the full width. */
  width: { sm: number; md?: number; lg?: number };
  items: { item: Item; index: number }[];
  /** Whether the cell starts a new row. */
  isFirst?: boolean;
  /** Whether the cell is too narrow for the buttons that skip some seconds. */
  isNarrow?: boolean;
}

type Numbered<Item> = Cell<Item>['items'];

/** Groups of three: a wide cell beside a narrow one with two items. Every second group is mirrored. */
function toFeature<Item>(items: Numbered<Item>, splitFrom: 'md' | 'lg'): Cell<Item>[] {
  const wide = { sm: 6, [splitFrom]: 7 };
  const narrow = { sm: 6, [splitFrom]: 5 };
  const cells: Cell<Item>[] = [];
  for (let start = 0; start < items.length; start += 3) {
    const group = items.slice(start, start + 3);
    if (start % 2 === 0) {
      cells.push({ width: wide, items: group.slice(0, 1), isFirst: true });
      cells.push({ width: narrow, items: group.slice(1), isNarrow: true });
    } else {
      cells.push({ width: narrow, items: group.slice(0, 2), isNarrow: true, isFirst: true });
      cells.push({ width: wide, items: group.slice(2) });
    }
  }
  return cells.filter(({ items }) => items.length > 0);
}

/** Groups of five: a row of three equal cells, then a row of two. */
const toMixed = <Item,>(items: Numbered<Item>): Cell<Item>[] =>
  items.map((each, index) => {
    const place = index % 5;
    const isNarrow = place < 3;
    return { width: { sm: isNarrow ? 4 : 6 }, items: [each], isNarrow, isFirst: place === 0 || place === 3 };
  });

type Arrange = <Item>(items: Numbered<Item>, splitFrom: 'md' | 'lg') => Cell<Item>[];

const LAYOUTS: Record<LayoutId, Arrange> = {
  stacked: (items) => items.map((each) => ({ width: { sm: 12 }, items: [each] })),
  uniform: (items) => items.map((each) => ({ width: { sm: 6 }, items: [each] })),
  feature: toFeature,
  mixed: toMixed,
};

/** A page's items in the cells of its layout; none for an unknown layout. */
export const arrange = <Item,>(
  layoutId: LayoutId,
  all: Item[],
  splitFrom: 'md' | 'lg' = 'md',
): Cell<Item>[] =>
  LAYOUTS[layoutId]?.(
    all.map((item, index) => ({ item, index })),
    splitFrom,
  ) ?? [];

/** CSS grid columns of a cell, by the window's width. */
function toColumns({ width, isFirst }: Cell<unknown>): Record<string, string> {
  const start = isFirst ? '1 / ' : '';
  return Object.fromEntries(
    Object.entries(width).map(([from, columns]) => [from, `${start}span ${columns}`]),
  );
}

interface Props<Item> {
  layoutId: LayoutId;
  items: Item[];
  /** Smallest window in which "feature" has wide and narrow cells. */
  splitFrom?: 'md' | 'lg';
  keyOf: (item: Item) => string;
  renderItem: (item: Item, index: number, isNarrow: boolean) => ReactNode;
  sx?: SxProps<Theme>;
}

/** A page's items in their layout; on phones one below the other. */
export function PageLayout<Item>({ layoutId, items, splitFrom, keyOf, renderItem, sx }: Props<Item>) {
  return (
    <Box
      sx={[
        { display: 'grid', gridTemplateColumns: { sm: 'repeat(12, 1fr)' }, gap: 5, alignItems: 'start' },
        layoutId === 'mixed' && { columnGap: 2 },
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    >
      {arrange(layoutId, items, splitFrom).map((cell) => (
        <Box
          key={keyOf(cell.items[0]!.item)}
          sx={{
            minWidth: 0,
            display: 'grid',
            gap: 5,
            gridColumn: toColumns(cell),
          }}
        >
          {cell.items.map(({ item, index }) => (
            <Fragment key={keyOf(item)}>{renderItem(item, index, cell.isNarrow ?? false)}</Fragment>
          ))}
        </Box>
      ))}
    </Box>
  );
}

interface HeadingProps {
  title: string;
  description: string;
  layoutId: LayoutId;
}

export function PageHeading({ title, description, layoutId }: HeadingProps) {
  return (
    <Box sx={{ textAlign: layoutId === 'stacked' ? 'center' : 'left', overflowWrap: 'anywhere' }}>
      <Typography variant="h1">{title}</Typography>
      {description && (
        <Typography sx={{ mt: 1, color: 'text.secondary', whiteSpace: 'pre-line' }}>{description}</Typography>
      )}
    </Box>
  );
}
