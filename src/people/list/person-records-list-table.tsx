import { styled } from '@mui/material/styles';
import { EndlessRows, type ListProgress } from '../../ui/tables/endless-rows.tsx';
import { LongTable, PlaceholderRows, useShownColumns } from '../../ui/tables/long-table.tsx';
import { PERSONS_PAGE_LIMIT, type Person } from '../persons.ts';
import { usePersonColumns } from './person-columns.tsx';

const Table = styled(LongTable)(({ theme }) => ({
  '& .line': { display: 'flex', alignItems: 'center', gap: 4 },
  '& .text': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  // Room for the ring around a focused name.
  '& .text:has(> .name)': { margin: -4, padding: 4 },
  '& .lead': { display: 'flex', alignItems: 'center', gap: 12 },
  '& .lead > :last-child': { minWidth: 0 },
  '& .name': { color: theme.palette.text.primary, fontWeight: 600, textDecoration: 'none' },
  '& .unknown': { color: theme.palette.error.main },
  '& .open': { display: 'inline-flex', padding: 8, borderRadius: '50%', color: theme.palette.grey.main },
  '& .open:hover': { backgroundColor: theme.palette.greyBase[96] },
}));

interface Props extends ListProgress {
  teamId: string;
  personsList: Person[];
  /** Number of matching persons, loaded or not. */
  total: number;
  /** Whether the rows still belong to the earlier filters. */
  isOutdated: boolean;
}

/** The matching persons, loaded page by page while the member scrolls. */
export function PersonRecordsListTable({ teamId, personsList, total, isOutdated, ...progress }: Props) {
  const columns = useShownColumns(usePersonColumns(teamId));
  return (
    <Table
      aria-label="People"
      aria-rowcount={total + 1}
      aria-busy={progress.isLoading || isOutdated}
      columns={columns}
      style={{ opacity: isOutdated ? 0.5 : 1 }}
    >
      {progress.isLoading ? (
        <PlaceholderRows count={PERSONS_PAGE_LIMIT} columns={columns} />
      ) : (
        <EndlessRows
          {...progress}
          rows={personsList}
          columns={columns}
          subject="persons"
          endText="No more person records."
          pageSize={PERSONS_PAGE_LIMIT}
        />
      )}
    </Table>
  );
}
