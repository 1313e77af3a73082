import {
  Card,
  Skeleton,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableContainer,
  TableHead,
  TableRow,
  TableSortLabel,
  Tooltip,
  Typography,
} from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { ReactNode } from 'react';
import { formatValueToLocaleString } from '../ui/numbers.ts';
import { AdditionalColumnsPopover } from './additional-columns-popover.tsx';
import { buildCsvFilename, buildLeaderboardCsvRows } from './csv.ts';
import { CsvDownloadButton } from './csv-download-button.tsx';
import {
  type ColumnId,
  headCells,
  type LeaderboardColumn,
  type LeaderboardRow,
  type SortOrder,
  withAdditionalColumns,
} from './leaderboard-rows.ts';
import type { LeaderboardState } from './use-leaderboard.ts';

interface Props {
  leaderboard: LeaderboardState;
  teamName: string | undefined;
}

/** Table that ranks members by how much they talk. */
export function Leaderboard({ leaderboard, teamName }: Props) {
  const { visibleRows, isCut, additionalColumns, toggleColumn, sortBy, ...sorting } = leaderboard;
  const columns = withAdditionalColumns(additionalColumns);
  return (
    <LeaderboardFrame
      title={
        <>
          <Typography variant="h3" component="h2">
            Leaderboard
          </Typography>
          <AdditionalColumnsPopover checkedColumns={additionalColumns} onColumnToggle={toggleColumn} />
          <CsvDownloadButton
            data={buildLeaderboardCsvRows(visibleRows, additionalColumns)}
            filename={`${buildCsvFilename(teamName, 'Leaderboard')}.csv`}
          />
        </>
      }
    >
      {visibleRows.length === 0 ? (
        <Typography color="textSecondary" sx={{ p: 4, textAlign: 'center' }}>
          No available data to show
        </Typography>
      ) : (
        <LeaderboardTable>
          <EnhancedTableHead columns={columns} {...sorting} onRequestSort={sortBy} />
          <TableBody>
            {visibleRows.map((row) => (
              <TableRow key={row.accountId} hover>
                {columns.map(({ id }) => (
                  <TableCell key={id} sx={CELL}>
                    {formatCell(row, id)}
                  </TableCell>
                ))}
              </TableRow>
            ))}
          </TableBody>
        </LeaderboardTable>
      )}
      {isCut && (
        <Typography variant="body2" color="textSecondary" sx={{ p: 2 }}>
          Only the first {visibleRows.length} members in this order are shown and exported.
        </Typography>
      )}
    </LeaderboardFrame>
  );
}

/** Style of a cell. A long name is cut where the headings of the other columns need the room. */
const CELL = { maxWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' };

function formatCell(row: LeaderboardRow, id: ColumnId): ReactNode {
  if (id === 'name') {
    return (
      <b title={row.name} style={{ fontWeight: 600 }}>
        {row.name}
      </b>
    );
  }
  if (id === 'phoneInbound' || id === 'phoneOutbound') return row[id];
  const value = formatValueToLocaleString(row[id]);
  return id === 'avgCallDuration' ? `${value} min` : value;
}

export const LeaderboardSkeleton = () => (
  <LeaderboardFrame title={<Skeleton width={160} height={30} />}>
    <LeaderboardTable>
      <EnhancedTableHead columns={headCells} order="asc" orderBy="name" />
      <TableRowsLoader rowsNum={20} />
    </LeaderboardTable>
  </LeaderboardFrame>
);

const TableRowsLoader = ({ rowsNum }: { rowsNum: number }) => (
  <TableBody>
    {Array.from({ length: rowsNum }, (_, row) => (
      <TableRow key={row}>
        {headCells.map(({ id }) => (
          <TableCell key={id}>
            <Skeleton animation={false} />
          </TableCell>
        ))}
      </TableRow>
    ))}
  </TableBody>
);

const LeaderboardFrame = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <Card component="section" sx={{ minWidth: 0 }}>
    <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5, p: 2 }}>
      {title}
    </Stack>
    {children}
  </Card>
);

/** Table as wide as its columns need, in a box of its own that scrolls. */
const LeaderboardTable = ({ children }: { children: ReactNode }) => (
  <TableContainer>
    <Table
      size="small"
      aria-label="Leaderboard"
      sx={{
        minWidth: 640,
        '& th, & td': { px: 2 },
        // Paper is narrower, and doesn't scroll.
        '@media print': { minWidth: 0, '& th, & td': { px: 1 }, '& th span': { whiteSpace: 'normal' } },
      }}
    >
      {children}
    </Table>
  </TableContainer>
);

interface HeadProps {
  columns: LeaderboardColumn[];
  order: SortOrder;
  orderBy: ColumnId;
  onRequestSort?: (id: ColumnId) => void;
}

function EnhancedTableHead({ columns, order, orderBy, onRequestSort }: HeadProps) {
  const hasRoom = useMediaQuery('(min-width: 744px)', { noSsr: true });
  return (
    <TableHead>
      <TableRow>
        {columns.map(({ id, label, align }) => {
          const isSorted = id === orderBy;
          return (
            <TableCell
              key={id}
              align={align}
              sortDirection={isSorted && order}
              sx={id === 'name' ? { width: '40%', minWidth: 160 } : { width: '15%' }}
            >
              <TableSortLabel
                active={isSorted}
                direction={isSorted ? order : 'asc'}
                onClick={() => onRequestSort?.(id)}
              >
                <Tooltip title={hasRoom ? '' : label} placement="bottom" enterDelay={300}>
                  <Typography
                    component="span"
                    variant="body2"
                    noWrap
                    sx={{ fontWeight: 600, width: hasRoom ? undefined : 60 }}
                  >
                    {label}
                  </Typography>
                </Tooltip>
              </TableSortLabel>
            </TableCell>
          );
        })}
      </TableRow>
    </TableHead>
  );
}
