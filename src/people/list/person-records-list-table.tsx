import { styled } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import { EndlessRows, type ListProgress } from '../../ui/tables/endless-rows.tsx';
import { LongTable, PlaceholderRows } from '../../ui/tables/long-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import { PERSONS_PAGE_LIMIT, type Person } from '../persons.ts';
import { type Columns, PersonRow } from './person-row.tsx';

const Table = styled(LongTable)(({ theme }) => ({
  '& td:last-of-type': { textAlign: 'right' },
  '& .line': { display: 'flex', alignItems: 'center', gap: 4 },
  '& .text': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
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
  const columns = useColumns();
  const { hasTypes, hasDetails } = columns;
  const head = ['Name', hasDetails && 'Phone', hasDetails && 'Last Update', hasTypes && 'Record Type'];
  const widths = [
    ...(hasDetails ? ['minmax(0, 38fr)', 'minmax(0, 24fr)', '170px'] : ['minmax(0, 1fr)']),
    hasTypes && (hasDetails ? 'minmax(0, 22fr)' : '260px'),
    '72px',
  ];
  const placeholderWidths = [...head.filter(Boolean).map(() => '60%'), 24];
  return (
    <Table
      aria-label="People"
      aria-rowcount={total + 1}
      aria-busy={progress.isLoading || isOutdated}
      sx={{ '--columns': widths.filter(Boolean).join(' '), opacity: isOutdated ? 0.5 : 1 }}
    >
      <thead>
        <tr>
          {head.map(
            (label) =>
              label && (
                <th key={label} scope="col">
                  {label}
                </th>
              ),
          )}
          <th aria-label="Open" />
        </tr>
      </thead>
      {progress.isLoading ? (
        <PlaceholderRows count={PERSONS_PAGE_LIMIT} widths={placeholderWidths} />
      ) : (
        <EndlessRows
          {...progress}
          rows={personsList}
          renderRow={(person, index) => (
            <PersonRow key={person.$id} teamId={teamId} person={person} index={index} {...columns} />
          )}
          placeholderWidths={placeholderWidths}
          subject="persons"
          endText="No more person records."
          pageSize={PERSONS_PAGE_LIMIT}
        />
      )}
    </Table>
  );
}

function useColumns(): Columns {
  const hasTypes = useResponsive('up', 'sm');
  const hasDetails = useResponsive('up', 'md');
  const isVeryWide = useResponsive('up', 'xl');
  const hasRoomForTypes = useMediaQuery('(min-width: 1400px)', { noSsr: true });
  return {
    hasTypes,
    hasDetails,
    shownContacts: isVeryWide ? 2 : 1,
    shownTypes: hasRoomForTypes ? Number.POSITIVE_INFINITY : hasDetails ? 1 : 2,
  };
}
