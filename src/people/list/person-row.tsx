import { Chip, Tooltip } from '@mui/material';
import { memo } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { MemberAvatar } from '../../members/member-avatar.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatDate } from '../../ui/dates.ts';
import { PhoneNumbers } from '../../ui/phone-number.tsx';
import { ROW_HEIGHT } from '../../ui/tables/long-table.tsx';
import { getPersonName, type Person } from '../persons.ts';
import { TypeChips } from '../type-chips.tsx';

/** Columns for which the window has room. */
export interface Columns {
  hasTypes: boolean;
  hasDetails: boolean;
  /** Most addresses, phone numbers and types in a cell; further ones are only counted. */
  shownContacts: number;
  shownTypes: number;
}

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

interface RowProps extends Columns {
  teamId: string;
  person: Person;
  /** Position in the whole list. */
  index: number;
}

export const PersonRow = memo(function PersonRow({ teamId, person, index, ...columns }: RowProps) {
  const { $id, firstName = '', lastName = '', emails, phoneNumbers, tags, $updatedAt } = person;
  const name = getPersonName(person);
  // A last name of several words counts by its first, as in lists by name.
  const initials = [firstName, lastName].map((part) => [...part.trim()][0]).join(' ');
  const link = { to: appRoutes.person(teamId, $id), state: { isFromList: true } };
  return (
    <tr aria-rowindex={index + 2} style={{ top: index * ROW_HEIGHT }}>
      <td>
        <div className="lead">
          <MemberAvatar name={initials} colorKey={firstName + lastName} />
          <div>
            <div className="text">
              <Link {...link} className={name ? 'name' : 'name unknown'}>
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
              {formatDate($updatedAt)}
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
        <Link {...link} className="open" tabIndex={-1} aria-label="Open person record">
          <AppIcon icon="ri:arrow-right-s-line" fontSize="large" />
        </Link>
      </td>
    </tr>
  );
});
