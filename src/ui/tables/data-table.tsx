import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { type DragOrder, dragStyles } from './drag-order.ts';
import {
  type Column,
  LongTable,
  PlaceholderRows,
  TableRow,
  useIsPrinted,
  useRowsInView,
  useShownColumns,
} from './long-table.tsx';

export type { Column };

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
  const shown = useShownColumns(columns);
  return (
    <Table aria-label={label} aria-rowcount={rows && rows.length + 1} aria-busy={!rows} columns={shown}>
      {rows ? (
        <Rows rows={rows} columns={shown} getKey={getKey} order={order} isSelected={isSelected} />
      ) : (
        <PlaceholderRows count={placeholders} columns={shown} />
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
            <TableRow
              key={getKey(row)}
              columns={columns}
              row={row}
              index={index}
              aria-selected={isSelected?.(row)}
              {...order?.entryProps(index)}
            />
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
