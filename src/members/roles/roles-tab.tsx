import { Button, Typography } from '@mui/material';
import { useState } from 'react';
import { Link, useParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { type Role, useDeleteRole, useRoles } from '../roles.ts';
import { RolesTable } from './roles-table.tsx';

/** Placeholder for the role's id in the editor's address while a new role is created. */
export const NEW_ROLE = 'new';

export function RolesTab() {
  const { teamId = '' } = useParams();
  const { data: roles, isLoadingError, refetch } = useRoles(teamId, { refetchOnMount: 'always' });
  const [doomed, setDoomed] = useState<Role>();
  return (
    <>
      <PanelHead title="Roles">
        <Button
          component={Link}
          to={appRoutes.settings.role(teamId, NEW_ROLE)}
          state={{ roleName: 'Add a Role' }}
          variant="contained"
          size="small"
          startIcon={<AppIcon icon="mdi:plus" />}
          sx={{ textTransform: 'none' }}
        >
          Create a Role
        </Button>
      </PanelHead>
      {isLoadingError ? (
        <NotLoaded message="The roles couldn't be loaded." onRetry={refetch} />
      ) : (
        <RolesTable teamId={teamId} roles={roles} onDeleteRole={setDoomed} />
      )}
      {doomed && <DeleteRoleDialog teamId={teamId} role={doomed} onClose={() => setDoomed(undefined)} />}
    </>
  );
}

interface DeleteRoleDialogProps {
  teamId: string;
  role: Role;
  onClose: () => void;
}

/** Closes at once; an alert shows the outcome. */
function DeleteRoleDialog({ teamId, role, onClose }: DeleteRoleDialogProps) {
  const { mutate } = useDeleteRole();
  const count = role.members?.length ?? 0;
  return (
    <DialogFrame
      title={`Delete ${role.name}`}
      onClose={onClose}
      submitLabel="Delete Role"
      danger
      onSubmit={() => {
        mutate({ teamId, roleId: role.$id });
        onClose();
      }}
    >
      <Typography>Deleting this role is permanent and can't be undone.</Typography>
      <Typography sx={{ mt: 1 }}>
        {count > 0
          ? `All ${count} member${count === 1 ? '' : 's'} currently in this role will be reassigned to the Viewer role.`
          : 'If you just need to change permissions, you can rename or edit the role instead of deleting it.'}
      </Typography>
    </DialogFrame>
  );
}
