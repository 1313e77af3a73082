import { Box, Button, InputAdornment, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate, useParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { PageSpinner } from '../../core/guards.tsx';
import { SCOPE_CATEGORIES } from '../../core/scope-catalogue.ts';
import { LONGEST_ROLE_NAME } from '../../core/text-limits.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { joinChanges } from '../../ui/typed-text/join-changes.ts';
import { useUnsavedText } from '../../ui/typed-text/use-unsaved-text.ts';
import { type Role, useCreateRole, useRoles, useUpdateRole } from '../roles.ts';
import { NoRole } from './no-role.tsx';
import { useOpenedRole } from './opened-role.ts';
import { NEW_ROLE } from './roles-tab.tsx';
import { ScopeCategoryAccordion } from './scope-category-accordion.tsx';
import { buildScopeDefaults, type ScopeRecord, scopeRecordToArray } from './scope-record.ts';

const NEW: Pick<Role, 'name' | 'scopes'> = { name: 'Untitled 01', scopes: ['meetings.view'] };

/** The page on which a role is created, changed or, if predefined, only viewed. */
export function EditRolePage() {
  const { teamId = '', roleId } = useParams();
  const { data: roles, isLoadingError, refetch } = useRoles(teamId);
  const { role, isDeleted } = useOpenedRole(roles, roleId);
  if (roleId === NEW_ROLE) return <RoleForm key={NEW_ROLE} teamId={teamId} />;
  if (isLoadingError) return <NotLoaded message="The role couldn't be loaded." onRetry={refetch} />;
  if (!roles) return <PageSpinner />;
  if (!role) return <NoRole teamId={teamId} />;
  // Keyed by id, so that a reload of the role doesn't discard changes in the form. Saving a deleted one makes it anew.
  return <RoleForm key={role.$id} teamId={teamId} role={isDeleted ? undefined : role} />;
}

interface RoleFormValues {
  name: string;
  scopes: ScopeRecord;
}

const toFormValues = ({ name, scopes }: Pick<Role, 'name' | 'scopes'>): RoleFormValues => ({
  name,
  scopes: buildScopeDefaults(scopes),
});

const toContent = ({ name, scopes }: RoleFormValues) => ({ name, scopes: scopeRecordToArray(scopes) });

function RoleForm({ teamId, role }: { teamId: string; role?: Role }) {
  const navigate = useNavigate();
  const create = useCreateRole();
  const update = useUpdateRole();
  const isSaving = create.isPending || update.isPending;
  const isSystemRole = role?.type === 'predefined';
  const [opened] = useState(() => toFormValues(role ?? NEW));
  const methods = useForm<RoleFormValues>({ defaultValues: opened });
  const { name, scopes } = methods.watch();
  useUnsavedText(methods.formState.isDirty);
  const isComplete = name.trim() !== '' && scopeRecordToArray(scopes).length > 0;

  const save = (values: RoleFormValues) => {
    if (isSystemRole || !isComplete) return;
    const openMembers = (roleId: string) => navigate(appRoutes.settings.roleMembers(teamId, roleId));
    if (!role) {
      const open = ({ $id }: Role) => {
        // Replaces the address, so that "Back" doesn't return to the form for a new role.
        navigate(appRoutes.settings.role(teamId, $id), { replace: true });
        openMembers($id);
      };
      return create.mutate(
        { teamId, ...toContent(values), description: '', status: 'draft' },
        { onSuccess: open },
      );
    }
    return update.mutate(
      {
        teamId,
        roleId: role.$id,
        change: (now, refusal) => toContent(joinChanges(opened, values, toFormValues(now), refusal)),
      },
      { onSuccess: () => openMembers(role.$id) },
    );
  };

  return (
    <FormProvider methods={methods} onSubmit={save}>
      <PanelHead isSticky title={isSystemRole ? 'View Role' : role ? 'Edit Role' : 'Add a Role'}>
        <Button
          variant="outlined"
          color="grey"
          size="small"
          disabled={isSaving}
          onClick={() => navigate(appRoutes.settings.roles(teamId))}
        >
          {isSystemRole ? 'Back' : 'Discard'}
        </Button>
        {!isSystemRole && (
          <LoadingButton
            type="submit"
            variant="contained"
            size="small"
            loading={isSaving}
            disabled={isSaving || !isComplete}
          >
            Next
          </LoadingButton>
        )}
      </PanelHead>
      {/* Blocked while saving, since what is changed then would be lost. */}
      <Box inert={isSaving} sx={{ my: 3, maxWidth: 550 }}>
        {isSystemRole ? (
          <Typography variant="h2" component="h3">
            {role.name}
          </Typography>
        ) : (
          <RoleNameField />
        )}
      </Box>
      <Stack inert={isSaving} sx={{ maxWidth: 580, gap: 1.5 }}>
        {SCOPE_CATEGORIES.map((category, index) => (
          <ScopeCategoryAccordion
            key={category.key}
            category={category}
            defaultExpanded={index === 0}
            disabled={isSystemRole}
          />
        ))}
      </Stack>
    </FormProvider>
  );
}

/** Name field that looks like a heading until the pointer is over it. */
function RoleNameField() {
  return (
    <RHFTextField
      name="name"
      placeholder="Role Name"
      slotProps={{
        htmlInput: { 'aria-label': 'Role Name', maxLength: LONGEST_ROLE_NAME },
        input: {
          endAdornment: (
            <InputAdornment position="end">
              <AppIcon icon="mdi:pencil-outline" />
            </InputAdornment>
          ),
        },
      }}
      sx={{
        '& .MuiInputBase-root': { ml: -1.5, pl: 1.5, typography: 'h2' },
        '& .MuiInputBase-input': { p: 0.5 },
        // Touch screens have no hover, so there the field always looks like one.
        '@media (hover: hover)': {
          '& .MuiInputBase-root:not(:hover):not(.Mui-focused)': {
            bgcolor: 'transparent',
            borderColor: 'transparent',
            '& .MuiInputAdornment-root': { opacity: 0 },
          },
        },
      }}
    />
  );
}
