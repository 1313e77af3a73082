import { AvatarGroup, Box, Button, Chip, Skeleton, Typography } from '@mui/material';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getShortDate } from '../../ui/dates.ts';
import { type RowAction, RowMenu } from '../../ui/menus/row-menu.tsx';
import { type Column, DataTable, LeadCell } from '../../ui/tables/data-table.tsx';
import { MemberAvatar } from '../member-avatar.tsx';
import { type Role, useCloneRole, useRoleMembers } from '../roles.ts';

interface Props {
  teamId: string;
  /** The team's roles; undefined while loading. */
  roles: Role[] | undefined;
  onDeleteRole: (role: Role) => void;
}

export function RolesTable({ teamId, roles, onDeleteRole }: Props) {
  const columns: Column<Role>[] = [
    {
      label: 'Name and Description',
      width: 'minmax(0, 40fr)',
      cell: (role) => (
        <LeadCell picture={<RoleAvatar type={role.type} />} name={role.name} text={role.description} />
      ),
    },
    { label: 'Type', width: 'minmax(100px, 12fr)', from: 'sm', cell: (role) => <RoleType role={role} /> },
    {
      label: 'Made by',
      width: 'minmax(100px, 16fr)',
      from: 'sm',
      cell: ({ type, createdBy }) => (type === 'predefined' ? 'Noterra' : (createdBy?.name ?? '—')),
    },
    {
      label: 'Last Updated on',
      width: 'minmax(156px, 16fr)',
      from: 'md',
      cell: ({ $updatedAt }) => getShortDate($updatedAt) || '—',
    },
    {
      label: 'Members',
      width: 'minmax(140px, 16fr)',
      from: 'lg',
      align: 'right',
      cell: ({ $id }) => <RoleMembersCell teamId={teamId} roleId={$id} />,
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: '64px',
      align: 'center',
      cell: (role) => <RoleActionsMenu teamId={teamId} role={role} onDelete={() => onDeleteRole(role)} />,
    },
  ];
  if (roles?.length === 0) {
    return (
      <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary' }}>
        No roles found.
        <br />
        Create a role to get started.
      </Typography>
    );
  }
  return <DataTable label="Roles" columns={columns} rows={roles} getKey={({ $id }) => $id} />;
}

const ROLE_AVATAR_COLORS = {
  predefined: { bgcolor: '#EBF3FF', color: '#0068F5' },
  custom: { bgcolor: '#F7EDFD', color: '#A330E4' },
};

function RoleAvatar({ type }: Pick<Role, 'type'>) {
  const isPredefined = type === 'predefined';
  return (
    <Box
      sx={{
        display: 'grid',
        placeItems: 'center',
        width: 36,
        height: 36,
        borderRadius: '50%',
        ...ROLE_AVATAR_COLORS[isPredefined ? 'predefined' : 'custom'],
      }}
    >
      <AppIcon icon={isPredefined ? 'mdi:shield-account-outline' : 'mdi:wrench-outline'} />
    </Box>
  );
}

function RoleType({ role: { type, status } }: { role: Role }) {
  if (type === 'predefined') return 'Standard';
  return status === 'draft' ? <Chip size="small" variant="outlined" label="Draft" /> : 'Custom';
}

const SHOWN_MEMBERS = 4;

function RoleMembersCell({ teamId, roleId }: { teamId: string; roleId: string }) {
  const { data: members, isPending, isLoadingError, refetch } = useRoleMembers(teamId, roleId);
  if (isPending) return <Skeleton variant="rounded" width={96} height={24} sx={{ ml: 'auto' }} />;
  if (isLoadingError) {
    return (
      <Button size="small" title="The members couldn't be loaded." onClick={() => refetch()}>
        Try again
      </Button>
    );
  }
  if (members.length === 0) return '—';
  return (
    <AvatarGroup
      max={SHOWN_MEMBERS}
      total={members.length}
      spacing={5}
      slotProps={{ surplus: { sx: { width: 24, height: 24, fontSize: 10, color: 'text.primary' } } }}
      // The group is drawn from right to left, so its start is on the right.
      sx={{ justifyContent: 'flex-start', alignItems: 'center' }}
    >
      {members.slice(0, SHOWN_MEMBERS).map(({ $id, name }) => (
        <MemberAvatar key={$id} name={name} size={24} />
      ))}
    </AvatarGroup>
  );
}

interface RoleActionsMenuProps {
  teamId: string;
  role: Role;
  onDelete: () => void;
}

function RoleActionsMenu({ teamId, role, onDelete }: RoleActionsMenuProps) {
  const navigate = useNavigate();
  const { mutate: clone } = useCloneRole();
  const { $id: roleId, name, type } = role;
  const isSystemRole = type === 'predefined';
  const edit = () => navigate(appRoutes.settings.role(teamId, roleId), { state: { roleName: 'Edit Role' } });

  const actions: RowAction[] = [
    isSystemRole
      ? { label: 'View', icon: 'mdi:eye-outline', onClick: edit }
      : { label: 'Edit', icon: 'mdi:pencil-outline', onClick: edit },
    {
      label: 'Add Members',
      icon: 'mdi:account-multiple-plus-outline',
      onClick: () => navigate(appRoutes.settings.roleMembers(teamId, roleId)),
    },
    { label: 'Duplicate', icon: 'mdi:content-copy', onClick: () => clone({ teamId, roleId }) },
  ];
  if (!isSystemRole) {
    actions.push({ label: 'Delete Role', icon: 'mdi:delete-outline', onClick: onDelete, danger: true });
  }
  return <RowMenu label={name} actions={actions} />;
}
