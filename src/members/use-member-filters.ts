import { useMemo, useState } from 'react';
import { withoutFullChoice } from '../ui/select-option.ts';
import { searchMembers, sortMembers } from './find-members.ts';
import { getMemberRoleLabel, type Role } from './roles.ts';
import type { TeamMember } from './team-members.ts';
import type { MemberSortOrder } from './team-members-table-filters.tsx';

/** Search, order and role filter of a members' table: the members to show and the props of the filter bar. */
export function useMemberFilters(members: TeamMember[], roles: Role[]) {
  const [searchQuery, onSearchChange] = useState('');
  const [chosenRoles, setChosenRoles] = useState<string[]>([]);
  const [sortOrder, onSortOrderChange] = useState<MemberSortOrder>('nameAsc');

  const availableRoles = useMemo(
    () => [...new Set(members.map(({ roleId }) => getMemberRoleLabel(roleId, roles)))].sort(),
    [members, roles],
  );
  // Ignores a chosen role that no member has any more; it would hide everybody.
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
