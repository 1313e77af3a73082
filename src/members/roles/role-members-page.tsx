import { yupResolver } from '@hookform/resolvers/yup';
import { Box, Button, Typography } from '@mui/material';
import { useState } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { useNavigate, useParams } from 'react-router';
import { object } from 'yup';
import { appRoutes } from '../../core/app-routes.ts';
import { PageSpinner } from '../../core/guards.tsx';
import { useAlertContext } from '../../ui/alerts.tsx';
import { ErrorBox } from '../../ui/error-box.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { useUnsavedText } from '../../ui/typed-text/use-unsaved-text.ts';
import { inviteeListRules } from '../invitee-rules.ts';
import { type Role, useRoles } from '../roles.ts';
import { type TeamMember, useTeamMembers } from '../team-members.ts';
import { type Leftovers, useFillRole } from './fill-role.ts';
import { InvitePanel, newInvitee } from './invite-panel.tsx';
import { NoRole } from './no-role.tsx';
import { useOpenedRole } from './opened-role.ts';
import { RoleMembers } from './role-members.tsx';

/** The page that shows a role's members and gives the role to others. */
export function RoleMembersPage() {
  const { teamId = '', roleId } = useParams();
  const roles = useRoles(teamId);
  const members = useTeamMembers(teamId);
  const { role } = useOpenedRole(roles.data, roleId);
  const failed = [roles, members].filter(({ isLoadingError }) => isLoadingError);
  if (failed.length > 0) {
    const retry = () => failed.forEach(({ refetch }) => void refetch());
    return <NotLoaded message="The role's members couldn't be loaded." onRetry={retry} />;
  }
  if (!roles.data || !members.data) return <PageSpinner />;
  if (!role) return <NoRole teamId={teamId} />;
  return (
    <RoleMembersForm
      key={role.$id}
      teamId={teamId}
      role={role}
      roles={roles.data}
      team={members.data.memberships}
    />
  );
}

const MAX_INVITEES = 10;

interface FormProps {
  teamId: string;
  role: Role;
  roles: Role[];
  team: TeamMember[];
}

function RoleMembersForm({ teamId, role, roles, team }: FormProps) {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const { mutate, isPending } = useFillRole();
  const [chosenIds, setChosenIds] = useState<string[]>([]);
  const [left, setLeft] = useState<Leftovers>();
  const methods = useForm({
    resolver: yupResolver(object({ invitees: inviteeListRules(team) })),
    defaultValues: { invitees: [newInvitee()] },
  });
  const invitees = useWatch({ control: methods.control, name: 'invitees' });
  const isUnsaved = chosenIds.length > 0 || invitees.some(({ name, email }) => name || email);
  useUnsavedText(isUnsaved);
  const openRoles = () => navigate(appRoutes.settings.roles(teamId));

  const finish = (leftovers: Leftovers) => {
    if (leftovers.members.size === 0 && !leftovers.invitation) {
      showAlert('Role saved successfully', 'success');
      openRoles();
      return;
    }
    setLeft(leftovers);
    setChosenIds([...leftovers.members.keys()]);
    if (!leftovers.invitation) methods.reset({ invitees: [newInvitee()] });
    showAlert('Not everything could be saved. What is left is still here.', 'error');
  };
  const save = (values: { invitees: { name: string; email: string }[] }) =>
    mutate(
      {
        teamId,
        roleId: role.$id,
        accountIds: chosenIds,
        invitees: values.invitees.filter(({ email }) => email),
      },
      { onSuccess: finish },
    );

  return (
    <FormProvider methods={methods} onSubmit={save}>
      <PanelHead isSticky title={role.name}>
        <Button variant="outlined" color="grey" size="small" disabled={isPending} onClick={openRoles}>
          {isUnsaved ? 'Cancel' : 'Back'}
        </Button>
        <LoadingButton
          type="submit"
          variant="contained"
          size="small"
          loading={isPending}
          disabled={isPending}
        >
          Save
        </LoadingButton>
      </PanelHead>
      {role.status === 'draft' && (
        <Typography sx={{ mt: 2 }}>
          This role is a draft. Once you save it here, with or without members, it can be given to people.
        </Typography>
      )}
      {/* Blocked while saving, since text typed then would be lost. */}
      <Box inert={isPending} sx={{ mt: 3 }}>
        <InvitePanel maxInvitees={MAX_INVITEES} />
        {left?.invitation && <ErrorBox privacyErrorCode={left.invitation} />}
        {/* The list comes last because it can be long. */}
        <RoleMembers
          role={role}
          roles={roles}
          team={team}
          chosenIds={chosenIds}
          setChosenIds={setChosenIds}
          reasons={left?.members}
        />
      </Box>
    </FormProvider>
  );
}
