import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useMemo, useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { type Column, DataTable, LeadCell } from '../ui/data-table.tsx';
import { getShortDate } from '../ui/dates.ts';
import { type RowAction, RowMenu } from '../ui/row-menu.tsx';
import { withoutFullChoice } from '../ui/select-option.ts';
import { searchMembers, sortMembers } from './find-members.ts';
import { MemberAvatar } from './member-avatar.tsx';
import { getMemberRoleLabel, type Role } from './roles.ts';
import type { TeamMember } from './team-members.ts';
import { type MemberSortOrder, TeamMembersTableFilters } from './team-members-table-filters.tsx';

interface Props {
  members: TeamMember[];
  roles: Role[];
  isLoading: boolean;
  /** What can be done with a member; without any, the row has no menu. */
  actionsFor: (member: TeamMember) => RowAction[];
}

/** The team's members below their search and filters. */
export function TeamMembersTable({ members, roles, isLoading, actionsFor }: Props) {
  const [searchQuery, setSearchQuery] = useState('');
  const [chosenRoles, setChosenRoles] = useState<string[]>([]);
  const [sortOrder, setSortOrder] = useState<MemberSortOrder>('nameAsc');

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

  const columns: Column<TeamMember>[] = [
    {
      label: 'Member Name',
      width: 'minmax(0, 53fr)',
      cell: ({ name, email }) => <LeadCell picture={<MemberAvatar name={name} />} name={name} text={email} />,
    },
    {
      label: 'Role',
      width: 'minmax(120px, 20fr)',
      from: 'sm',
      cell: ({ inactive, roleId }) =>
        inactive ? (
          <Box component="span" sx={{ color: 'error.main' }}>
            Suspended
          </Box>
        ) : (
          <span style={{ textTransform: 'capitalize' }}>
            {roles.find(({ $id }) => $id === roleId)?.name ?? '—'}
          </span>
        ),
    },
    {
      label: 'Since',
      width: 'minmax(168px, 17fr)',
      from: 'md',
      cell: ({ $createdAt }) => (
        <>
          <AppIcon icon="mdi:calendar-month-outline" style={{ verticalAlign: 'bottom', marginRight: 8 }} />
          {getShortDate($createdAt)}
        </>
      ),
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: '64px',
      align: 'center',
      cell: (member) => {
        const actions = actionsFor(member);
        return actions.length > 0 && <RowMenu label={member.name} actions={actions} />;
      },
    },
  ];

  return (
    <>
      <TeamMembersTableFilters
        searchQuery={searchQuery}
        onSearchChange={setSearchQuery}
        availableRoles={availableRoles}
        selectedRoles={selectedRoles.length > 0 ? selectedRoles : availableRoles}
        onRolesChange={(chosen) => setChosenRoles(withoutFullChoice(chosen, availableRoles))}
        sortOrder={sortOrder}
        onSortOrderChange={setSortOrder}
      />
      {isLoading || shown.length > 0 ? (
        <DataTable
          label="Team Members"
          columns={columns}
          rows={isLoading ? undefined : shown}
          getKey={({ accountId }) => accountId}
          placeholders={50}
        />
      ) : (
        <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary', overflowWrap: 'anywhere' }}>
          {searchQuery ? (
            `No team members found matching "${searchQuery}"`
          ) : (
            <>
              There are no team members to show.
              <br />
              Invite a team member to get started.
            </>
          )}
        </Typography>
      )}
    </>
  );
}
