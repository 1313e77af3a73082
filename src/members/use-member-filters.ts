import { useMemo, useState } from 'react';
import { withoutFullChoice } from '../ui/select-option.ts';
import { searchMembers, sortMembers } from './find-members.ts';
import { getMemberRoleLabel, type Role } from './roles.ts';
import type { TeamMember } from './team-members.ts';
import type { MemberSortOrder } from './team-members-table-filters.tsx';

/** Searches, sorts and filters members by role. Gives those to show, and what the bar of filters works with. */
export function useMemberFilters(members: TeamMember[], roles: Role[]) {
  const [searchQuery, onSearchChange] = useState('');
  const [chosenRoles, setChosenRoles] = useState<string[]>([]);
  const [sortOrder, onSortOrderChange] = useState<MemberSortOrder>('nameAsc');

  const availableRoles = useMemo(
    () => [...new Set(members.map(({ roleId }) => getMemberRoleLabel(roleId, roles)))].sort(),
    [members, roles],
  );
  // A role that nobody has any more hides nobody.
  const selectedRoles = availableRoles.filter((role) => chosenRoles.includes(role));
  const sorted = useMemo(() => sortMembers(members, sortOrder), [members, sortOrder]);
  const shown = searchMembers(sorted, searchQuery).filter(
    ({ roleId }) => selectedRoles.length === 0 || selectedRoles.includes(getMemberRoleLabel(roleId, roles)),
  );
  return {
    shown,
    filters: {
      searchQuery,
      onSearchChange,
      availableRoles,
      selectedRoles: selectedRoles.length > 0 ? selectedRoles : availableRoles,
      onRolesChange: (chosen: string[]) => setChosenRoles(withoutFullChoice(chosen, availableRoles)),
      sortOrder,
      onSortOrderChange,
    },
  };
}
