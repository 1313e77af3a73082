import { Chip, Tooltip } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useMemo } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { MemberAvatar } from '../../members/member-avatar.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatDate } from '../../ui/dates.ts';
import { PhoneNumbers } from '../../ui/phone-number.tsx';
import type { Column } from '../../ui/tables/long-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import { getPersonName, type Person } from '../persons.ts';
import { TypeChips } from '../type-chips.tsx';

const NONE = <AppIcon icon="bi:dash-lg" aria-label="None" style={{ opacity: 0.4 }} />;

function ShortList({ entries = [], shown }: { entries: Person['emails']; shown: number }) {
  if (entries.length === 0) return NONE;
  const values = entries.map(({ value }) => value);
  const others = values.slice(shown);
  return (
    <div className="line">
      <span className="text">
        <PhoneNumbers values={values.slice(0, shown)} />
      </span>
      {others.length > 0 && (
        <Tooltip title={<PhoneNumbers values={others} />}>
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

/** Columns of the table of people. The narrower the window, the fewer addresses, phone numbers and types a cell names. */
export function usePersonColumns(teamId: string): Column<Person>[] {
  const isWide = useResponsive('up', 'md');
  const shownContacts = useResponsive('up', 'xl') ? 2 : 1;
  const hasRoomForTypes = useMediaQuery('(min-width: 1400px)', { noSsr: true });
  const shownTypes = hasRoomForTypes ? Number.POSITIVE_INFINITY : isWide ? 1 : 2;
  return useMemo(() => {
    const linkTo = ({ $id }: Person) => ({ to: appRoutes.person(teamId, $id), state: { isFromList: true } });
    return [
      {
        label: 'Name',
        width: 'minmax(0, 38fr)',
        cell: (person) => {
          const { firstName = '', lastName = '', emails } = person;
          const name = getPersonName(person);
          // A last name of several words counts by its first, as in lists by name.
          const initials = [firstName, lastName].map((part) => [...part.trim()][0]).join(' ');
          return (
            <div className="lead">
              <MemberAvatar name={initials} colorKey={firstName + lastName} />
              <div>
                <div className="text">
                  <Link {...linkTo(person)} className={name ? 'name' : 'name unknown'}>
                    {name || 'Unknown'}
                  </Link>
                </div>
                <ShortList entries={emails} shown={shownContacts} />
              </div>
            </div>
          );
        },
      },
      {
        label: 'Phone',
        width: 'minmax(0, 24fr)',
        from: 'md',
        cell: ({ phoneNumbers }) => <ShortList entries={phoneNumbers} shown={shownContacts} />,
      },
      {
        label: 'Last Update',
        width: '170px',
        from: 'md',
        cell: ({ $updatedAt }) => (
          <div className="line">
            <AppIcon icon="mdi:calendar-month-outline" fontSize="small" />
            {formatDate($updatedAt)}
          </div>
        ),
      },
      {
        label: 'Record Type',
        width: isWide ? 'minmax(0, 22fr)' : '260px',
        from: 'sm',
        cell: ({ tags }) => <ShortTypes types={tags} shown={shownTypes} />,
      },
      {
        label: 'Open',
        isLabelHidden: true,
        width: '72px',
        align: 'right',
        cell: (person) => (
          <Link {...linkTo(person)} className="open" tabIndex={-1} aria-label="Open person record">
            <AppIcon icon="ri:arrow-right-s-line" fontSize="large" />
          </Link>
        ),
      },
    ];
  }, [teamId, isWide, shownContacts, shownTypes]);
}
