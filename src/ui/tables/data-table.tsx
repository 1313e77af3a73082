import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useResponsive } from '../use-responsive.ts';
import { type DragOrder, dragStyles } from './drag-order.ts';
import { LongTable, PlaceholderRows, ROW_HEIGHT, useIsPrinted, useRowsInView } from './long-table.tsx';

export interface Column<Row> {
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
  /** Content of a cell; text is cut at the column's end. */
  cell: (row: Row) => ReactNode;
}

const Table = styled(LongTable)(({ theme }) => ({
  '& tbody > tr': dragStyles(theme),
  '& tbody > tr[aria-selected=true]': { backgroundColor: theme.palette.purpleBase[98] },
  // Columns need the room more than the blanks between them.
  [theme.breakpoints.down('lg')]: { '& th, & td': { paddingInline: theme.spacing(1) } },
  '& td': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  // A head has room for two lines. One with buttons shows their focus beyond its edge.
  '& th:not(:has(*))': {
    display: 'grid',
    alignContent: 'center',
    minHeight: theme.spacing(5.25),
    overflow: 'hidden',
    lineHeight: theme.spacing(2.5),
    whiteSpace: 'normal',
  },
  '& .center': { textAlign: 'center', padding: 0 },
  '& .right': { textAlign: 'right' },
  '& .lead': { display: 'flex', alignItems: 'center', gap: 12 },
  '& .lead div': { overflow: 'hidden', textOverflow: 'ellipsis' },
  '& .lead .picture': { flex: 'none' },
  '& .lead .name': { color: theme.palette.text.primary, fontWeight: 600 },
}));

interface Props<Row> {
  label: string;
  columns: Column<Row>[];
  /** Undefined while the rows are being read. */
  rows: readonly Row[] | undefined;
  getKey: (row: Row) => string;
  /** Number of placeholder rows until then. */
  placeholders?: number;
  /** Makes the rows draggable. */
  order?: DragOrder;
  isSelected?: (row: Row) => boolean;
}

/** Table for any number of records. Columns without room are left out. */
export function DataTable<Row>({
  label,
  columns,
  rows,
  getKey,
  placeholders = 10,
  order,
  isSelected,
}: Props<Row>) {
  const isOpen = {
    sm: useResponsive('up', 'sm'),
    md: useResponsive('up', 'md'),
    lg: useResponsive('up', 'lg'),
  };
  const shown = columns.filter(({ from }) => !from || isOpen[from]);
  return (
    <Table
      aria-label={label}
      aria-rowcount={rows && rows.length + 1}
      aria-busy={!rows}
      sx={{ '--columns': shown.map(({ width }) => width).join(' ') }}
    >
      <thead>
        <tr>
          {shown.map((column) => (
            <th
              key={column.label}
              scope="col"
              className={column.align}
              aria-label={column.isLabelHidden ? column.label : undefined}
            >
              {!column.isLabelHidden && (column.head ?? column.label)}
            </th>
          ))}
        </tr>
      </thead>
      {rows ? (
        <Rows rows={rows} columns={shown} getKey={getKey} order={order} isSelected={isSelected} />
      ) : (
        <PlaceholderRows
          count={placeholders}
          widths={shown.map(({ isLabelHidden }) => (isLabelHidden ? 24 : '60%'))}
        />
      )}
    </Table>
  );
}

type RowsProps<Row> = Pick<Props<Row>, 'columns' | 'getKey' | 'order' | 'isSelected'> & {
  rows: readonly Row[];
};

function Rows<Row>({ rows, columns, getKey, order, isSelected }: RowsProps<Row>) {
  const { bodyProps, indexes } = useRowsInView(rows.length, useIsPrinted());
  return (
    <tbody {...bodyProps} {...order?.listProps}>
      {indexes.map((index) => {
        const row = rows[index];
        return (
          row && (
            <tr
              key={getKey(row)}
              aria-rowindex={index + 2}
              aria-selected={isSelected?.(row)}
              style={{ top: index * ROW_HEIGHT }}
              {...order?.entryProps(index)}
            >
              {columns.map(({ label, align, cell }) => (
                <td key={label} className={align}>
                  {cell(row)}
                </td>
              ))}
            </tr>
          )
        );
      })}
    </tbody>
  );
}

/** First cell of a row: a picture, the name and a second line. */
export function LeadCell({ picture, name, text }: { picture: ReactNode; name: string; text?: string }) {
  return (
    <div className="lead">
      <div className="picture">{picture}</div>
      <div>
        <div className="name" title={name}>
          {name}
        </div>
        {text && <div title={text}>{text}</div>}
      </div>
    </div>
  );
}
