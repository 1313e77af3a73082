import { yupResolver } from '@hookform/resolvers/yup';
import { Stack, TextField, Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { DAYS_TO_RESTORE } from '../core/time-limits.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { inviteeRules } from './invitee-rules.ts';
import { RoleSelect } from './role-select.tsx';
import {
  type TeamMember,
  useDeleteTeamMember,
  useInviteMembers,
  useTeamMembers,
  useUpdateTeamMember,
  useUpdateTeamMemberRole,
} from './team-members.ts';

const roleId = string().required('Role is required');

export function AddTeamMemberDialog({ teamId, onClose }: { teamId: string; onClose: () => void }) {
  const { data } = useTeamMembers(teamId);
  const { mutate } = useInviteMembers();
  const methods = useForm({
    resolver: yupResolver(object({ ...inviteeRules(data?.memberships ?? []), roleId })),
    defaultValues: { name: '', email: '', roleId: '' },
    mode: 'onTouched',
  });
  return (
    <DialogFrame
      title="Invite a Team Member"
      onClose={onClose}
      methods={methods}
      keptAs={`invitation ${teamId}`}
      submitLabel="Invite"
      onSubmit={(invitee) => mutate({ teamId, members: [invitee] }, { onSuccess: onClose })}
    >
      <Stack sx={{ gap: 2 }}>
        <RHFTextField name="name" label="Name" placeholder="Enter member's name" autoFocus />
        <RHFTextField name="email" label="Email" placeholder="Enter member's email" type="email" />
        <RoleSelect teamId={teamId} />
      </Stack>
    </DialogFrame>
  );
}

/**
 * Props of the dialogs below. They close as soon as their change is sent, and an alert shows its outcome.
 * Each has a request of its own, so that a slow one doesn't hold up the next.
 */
interface MemberDialogProps {
  teamId: string;
  member: TeamMember;
  onClose: () => void;
}

export function EditMemberRoleDialog({ teamId, member, onClose }: MemberDialogProps) {
  const { accountId, email } = member;
  const { mutate } = useUpdateTeamMemberRole();
  const methods = useForm({
    resolver: yupResolver(object({ roleId })),
    defaultValues: { roleId: member.roleId },
  });
  return (
    <DialogFrame
      title="Edit Role"
      onClose={onClose}
      methods={methods}
      keptAs={`role ${teamId} ${accountId}`}
      submitLabel="Update"
      onSubmit={(chosen) => {
        mutate({ teamId, accountId, roleId: chosen.roleId });
        onClose();
      }}
    >
      <Stack sx={{ gap: 2.5 }}>
        <TextField label="Email" value={email} disabled fullWidth />
        <RoleSelect teamId={teamId} />
      </Stack>
    </DialogFrame>
  );
}

const MEMBER_STATUS_CONFIG = {
  inactive: {
    title: 'Resume Access',
    description: (email: string) => (
      <>
        Reactivating this account will restore <strong>{email}</strong>'s access to the platform. The team
        member will regain their previous permissions and will be included in billing again.
      </>
    ),
  },
  active: {
    title: 'Suspend Account',
    description: () =>
      "Suspending this account will remove the team member's access to the platform. Their data and activity will remain available to the team, and they will no longer count toward billing. You can reactivate this account at any time.",
  },
};

export function EditMemberStatusDialog({ teamId, member, onClose }: MemberDialogProps) {
  const { accountId, email, inactive } = member;
  const { mutate } = useUpdateTeamMember();
  const { title, description } = MEMBER_STATUS_CONFIG[inactive ? 'inactive' : 'active'];
  return (
    <DialogFrame
      title={title}
      onClose={onClose}
      submitLabel={title}
      danger={!inactive}
      onSubmit={() => {
        mutate({ teamId, accountId, inactive: !inactive });
        onClose();
      }}
    >
      <Typography sx={{ overflowWrap: 'anywhere' }}>{description(email)}</Typography>
    </DialogFrame>
  );
}

export function DeleteTeamMemberDialog({ teamId, member, onClose }: MemberDialogProps) {
  const { accountId, email } = member;
  const { mutate } = useDeleteTeamMember();
  return (
    <DialogFrame
      title="Remove a Team Member"
      onClose={onClose}
      submitLabel="Remove"
      danger
      onSubmit={() => {
        mutate({ teamId, accountId });
        onClose();
      }}
    >
      <Typography sx={{ overflowWrap: 'anywhere' }}>
        Are you sure you want to remove the team member with email address "<strong>{email}</strong>"?
      </Typography>
      <Typography variant="body2" sx={{ mt: 2, color: 'text.secondary' }}>
        Their private meetings, which nobody else can open, are deleted after {DAYS_TO_RESTORE} days, unless
        they come back.
      </Typography>
    </DialogFrame>
  );
}
