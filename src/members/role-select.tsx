import { MenuItem } from '@mui/material';
import { usePermissions } from '../core/permissions.tsx';
import { RHFSelect } from '../ui/form/rhf-select.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useRoles } from './roles.ts';

/** Form field for a member's role. Nobody can give rights that they don't have. */
export function RoleSelect({ teamId }: { teamId: string }) {
  const { hasScope } = usePermissions();
  const { data: roles = [], isLoadingError, refetch } = useRoles(teamId);
  if (isLoadingError) return <NotLoaded message="The roles couldn't be loaded." onRetry={refetch} />;
  const offered = roles.filter((role) => role.status !== 'draft' && role.scopes.every(hasScope));
  return (
    <RHFSelect
      name="roleId"
      label="Role"
      placeholderOptions={{
        label: 'Select a role for the team member',
        options: roles.map((role) => ({ label: role.name, value: role.$id })),
      }}
      menuProps={{ slotProps: { paper: { sx: { maxHeight: 320 } } } }}
    >
      {offered.map((role) => (
        <MenuItem key={role.$id} value={role.$id}>
          {role.name}
        </MenuItem>
      ))}
    </RHFSelect>
  );
}
