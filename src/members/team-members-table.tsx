import { Box } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { getShortDate } from '../ui/dates.ts';
import { type RowAction, RowMenu } from '../ui/menus/row-menu.tsx';
import { type Column, DataTable, LeadCell } from '../ui/tables/data-table.tsx';
import { MemberAvatar } from './member-avatar.tsx';
import { NoMembers } from './no-members.tsx';
import type { Role } from './roles.ts';
import type { TeamMember } from './team-members.ts';
import { TeamMembersTableFilters } from './team-members-table-filters.tsx';
import { useMemberFilters } from './use-member-filters.ts';

interface Props {
  members: TeamMember[];
  roles: Role[];
  isLoading: boolean;
  /** Actions in a member's menu; an empty list leaves the menu out. */
  actionsFor: (member: TeamMember) => RowAction[];
}

export function TeamMembersTable({ members, roles, isLoading, actionsFor }: Props) {
  const { shown, filters } = useMemberFilters(members, roles);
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
          <Box component="span" sx={{ color: 'error.dark' }}>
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
      <TeamMembersTableFilters {...filters} />
      {isLoading || shown.length > 0 ? (
        <DataTable
          label="Team Members"
          columns={columns}
          rows={isLoading ? undefined : shown}
          getKey={({ accountId }) => accountId}
          placeholders={50}
        />
      ) : (
        <NoMembers searchQuery={filters.searchQuery} />
      )}
    </>
  );
}
