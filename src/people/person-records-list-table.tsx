import Chip from '@mui/material/Chip';
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import useMediaQuery from '@mui/material/useMediaQuery';
import { memo } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { MemberAvatar } from '../members/member-avatar.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { getPaddedDate } from '../ui/dates.ts';
import { EndlessRows, type ListProgress } from '../ui/endless-rows.tsx';
import { LongTable, PlaceholderRows, ROW_HEIGHT } from '../ui/long-table.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { getPersonName, PERSONS_PAGE_LIMIT, type Person } from './persons.ts';
import { TypeChips } from './type-chips.tsx';

const Table = styled(LongTable)(({ theme }) => ({
  '--columns': 'minmax(0, 1fr) 72px',
  [theme.breakpoints.up('sm')]: { '--columns': 'minmax(0, 1fr) 260px 72px' },
  [theme.breakpoints.up('md')]: { '--columns': 'minmax(0, 38fr) minmax(0, 24fr) 170px minmax(0, 22fr) 72px' },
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
  /** How many match, read or not. */
  total: number;
  /** What is shown was found for the filters before. */
  isOutdated: boolean;
}

/** The persons that match, page after page as the member scrolls. */
export function PersonRecordsListTable({ teamId, personsList, total, isOutdated, ...progress }: Props) {
  const columns = useColumns();
  const { hasTypes, hasDetails } = columns;
  const head = ['Name', hasDetails && 'Phone', hasDetails && 'Last Update', hasTypes && 'Record Type'];
  const placeholderWidths = [...head.filter(Boolean).map(() => '60%'), 24];
  return (
    <Table
      aria-label="People"
      aria-rowcount={total + 1}
      aria-busy={progress.isLoading || isOutdated}
      sx={{ opacity: isOutdated ? 0.5 : 1 }}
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

interface Columns {
  hasTypes: boolean;
  hasDetails: boolean;
  /** How many addresses, numbers and types there is room for; of more, their number is told. */
  shownContacts: number;
  shownTypes: number;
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

const NONE = <AppIcon icon="bi:dash-lg" aria-label="None" style={{ opacity: 0.4 }} />;

function ShortList({ entries = [], shown }: { entries: Person['emails']; shown: number }) {
  if (entries.length === 0) return NONE;
  const values = entries.map(({ value }) => value);
  const others = values.slice(shown);
  return (
    <div className="line">
      <span className="text">{values.slice(0, shown).join(', ')}</span>
      {others.length > 0 && (
        <Tooltip title={others.join(', ')}>
          <Chip size="small" label={`+${others.length}`} />
        </Tooltip>
      )}
    </div>
  );
}

function ShortTypes({ types = [], shown }: { types: Person['tags']; shown: number }) {
  if (types.length === 0) return NONE;
  return (
    <div className="line">
      <TypeChips types={types.slice(0, shown)} />
      {types.length > shown && <Chip size="small" label={`+${types.length - shown}`} />}
    </div>
  );
}

interface RowProps extends Columns {
  teamId: string;
  person: Person;
  /** Its place in the whole list. */
  index: number;
}

const PersonRow = memo(function PersonRow({ teamId, person, index, ...columns }: RowProps) {
  const { $id, firstName = '', lastName = '', emails, phoneNumbers, tags, $updatedAt } = person;
  const name = getPersonName(person);
  const address = appRoutes.person(teamId, $id);
  return (
    <tr aria-rowindex={index + 2} style={{ top: index * ROW_HEIGHT }}>
      <td>
        <div className="lead">
          <MemberAvatar name={name} colorKey={firstName + lastName} />
          <div>
            <div className="text">
              <Link to={address} className={name ? 'name' : 'name unknown'}>
                {name || 'Unknown'}
              </Link>
            </div>
            <ShortList entries={emails} shown={columns.shownContacts} />
          </div>
        </div>
      </td>
      {columns.hasDetails && (
        <>
          <td>
            <ShortList entries={phoneNumbers} shown={columns.shownContacts} />
          </td>
          <td>
            <div className="line">
              <AppIcon icon="mdi:calendar-month-outline" fontSize="small" />
              {getPaddedDate($updatedAt)}
            </div>
          </td>
        </>
      )}
      {columns.hasTypes && (
        <td>
          <ShortTypes types={tags} shown={columns.shownTypes} />
        </td>
      )}
      <td>
        <Link to={address} className="open" aria-label="Open person record">
          <AppIcon icon="ri:arrow-right-s-line" fontSize="large" />
        </Link>
      </td>
    </tr>
  );
});
