import { Button, Skeleton, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import type { RowAction } from '../ui/menus/row-menu.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import {
  AddTeamMemberDialog,
  DeleteTeamMemberDialog,
  EditMemberRoleDialog,
  EditMemberStatusDialog,
} from './member-dialogs.tsx';
import { getMemberRoleLabel, isOwnerRole, type Role, useRoles } from './roles.ts';
import { type TeamMember, useTeamMembers } from './team-members.ts';
import { TeamMembersTable } from './team-members-table.tsx';

const DIALOGS = {
  role: EditMemberRoleDialog,
  status: EditMemberStatusDialog,
  removal: DeleteTeamMemberDialog,
};

/** Reason why a member's role can't be given to them again. */
const MORE_RIGHTS = "This member's role has rights that yours lacks. Please ask a team admin.";

const NO_ROLES: Role[] = [];
const NO_MEMBERS: TeamMember[] = [];

export function TeamMembersTab() {
  const { teamId = '' } = useParams();
  const { hasScope } = usePermissions();
  // Colleagues change the list too.
  const members = useTeamMembers(teamId, { refetchOnMount: 'always', refetchOnWindowFocus: 'always' });
  const roles = useRoles(teamId);
  const [isInviting, setIsInviting] = useState(false);
  const [opened, setOpened] = useState<{ dialog: keyof typeof DIALOGS; member: TeamMember }>();
  const MemberDialog = opened && DIALOGS[opened.dialog];
  const mayChange = useMayChange(roles.data ?? NO_ROLES);
  const canEdit = hasScope('members.edit_team');

  const actionsFor = (member: TeamMember): RowAction[] => {
    if (!canEdit || !mayChange(member)) return [];
    const open = (dialog: keyof typeof DIALOGS) => () => setOpened({ dialog, member });
    const role = roles.data?.find(({ $id }) => $id === member.roleId);
    const refusal = role?.scopes.every(hasScope) === false ? MORE_RIGHTS : undefined;
    const status = { icon: 'material-symbols:manage-accounts-outline', onClick: open('status') } as const;
    const actions: RowAction[] = [
      { label: 'Edit', icon: 'mdi:pencil-outline', refusal, onClick: open('role') },
      member.inactive
        ? { label: 'Resume Access', refusal, ...status }
        : { label: 'Suspend Account', ...status },
    ];
    if (!hasScope('members.delete_team')) return actions;
    const removal = { icon: 'mdi:delete-outline', onClick: open('removal'), danger: true } as const;
    return [...actions, { label: 'Remove Member', ...removal }];
  };

  return (
    <>
      <PanelHead title="Team Members">
        <ReadOnlyTooltip readOnly={!canEdit}>
          <Button
            variant="contained"
            size="small"
            disabled={!canEdit}
            startIcon={<AppIcon icon="mdi:account-plus-outline" />}
            onClick={() => setIsInviting(true)}
          >
            Invite Member
          </Button>
        </ReadOnlyTooltip>
      </PanelHead>
      {members.isLoadingError || roles.isLoadingError ? (
        <NotLoaded
          message="The team members couldn't be loaded."
          onRetry={() => {
            if (members.isLoadingError) members.refetch();
            if (roles.isLoadingError) roles.refetch();
          }}
        />
      ) : (
        <>
          <Counts members={members.data?.memberships} total={members.data?.total} roles={roles.data} />
          <TeamMembersTable
            members={members.data?.memberships ?? NO_MEMBERS}
            roles={roles.data ?? NO_ROLES}
            isLoading={members.isPending || roles.isPending}
            actionsFor={actionsFor}
          />
        </>
      )}
      {isInviting && <AddTeamMemberDialog teamId={teamId} onClose={() => setIsInviting(false)} />}
      {MemberDialog && (
        <MemberDialog teamId={teamId} member={opened.member} onClose={() => setOpened(undefined)} />
      )}
    </>
  );
}

/**
 * Whether the signed-in member may change another's membership. Nobody may change their own, and only owners
 * may change an owner's, so that a team always keeps one.
 */
function useMayChange(roles: Role[]) {
  const { isOwner } = usePermissions();
  const { account } = useAccountContext();
  const ownerRoles = roles.filter(isOwnerRole).map(({ $id }) => $id);
  return ({ accountId, roleId }: TeamMember) =>
    accountId !== account?.$id && (isOwner || !ownerRoles.includes(roleId));
}

interface CountsProps {
  /** The team's members; undefined while loading. */
  members: TeamMember[] | undefined;
  total: number | undefined;
  roles: Role[] | undefined;
}

function Counts({ members, total, roles }: CountsProps) {
  const isAdmin = ({ roleId }: TeamMember) => getMemberRoleLabel(roleId, roles ?? NO_ROLES) === 'Admin';
  const admins = roles && members?.filter(isAdmin).length;
  const counts = [
    [admins, admins === 1 ? 'Admin' : 'Admins'],
    [total, 'Team Members'],
  ] as const;
  return (
    <Stack direction="row" sx={{ gap: 4 }}>
      {counts.map(([count, label]) => (
        <div key={label}>
          <Typography variant="h2" component="p">
            {count ?? <Skeleton width={32} />}
          </Typography>
          <Typography variant="body2" color="textSecondary">
            {label}
          </Typography>
        </div>
      ))}
    </Stack>
  );
}
