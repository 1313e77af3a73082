import { Button } from '@mui/material';
import { useState } from 'react';
import { useParams } from 'react-router';
import { WithoutModel } from '../../core/without-model.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { useFocusAmongButtons } from '../../ui/focus-among-buttons.ts';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import type { PersonField } from '../field-types.ts';
import { AddFieldDialog } from './add-field-dialog.tsx';
import { AddCustomFieldDialogFromScratchDialog, EditCustomFieldDialog } from './custom-field-dialogs.tsx';
import { FieldsListTable } from './fields-list-table.tsx';
import { ManagedFields } from './managed-fields.tsx';
import { useFields, usePreConfiguredFields } from './person-fields.ts';

const NO_FIELDS: PersonField[] = [];

/** The settings tab for the fields that the team defined for its persons. */
export function ManagePersonFieldsTab() {
  const { teamId = '' } = useParams();
  const { data: fields, isLoadingError, refetch } = useFields(teamId);
  const [isManageMode, setIsManageMode] = useState(false);
  const [fieldToEdit, setFieldToEdit] = useState<PersonField>();
  const focusAmongButtons = useFocusAmongButtons();

  if (isLoadingError) return <NotLoaded message="The fields couldn't be loaded." onRetry={refetch} />;
  return (
    <div {...focusAmongButtons}>
      {isManageMode && fields ? (
        <ManagedFields
          title={TITLE}
          teamId={teamId}
          fields={fields}
          onEdit={setFieldToEdit}
          onLeave={() => setIsManageMode(false)}
        />
      ) : (
        <>
          <PanelHead title={TITLE}>
            <ManageButton disabled={!fields} onClick={() => setIsManageMode(true)} />
            <AddButton teamId={teamId} fields={fields} />
          </PanelHead>
          <WithoutModel>
            Meetings fill those fields that a note names, as in “Desired Position: Editor”.
          </WithoutModel>
          <FieldsListTable fields={fields} onEdit={setFieldToEdit} />
        </>
      )}
      {fieldToEdit && (
        <EditCustomFieldDialog
          teamId={teamId}
          field={fieldToEdit}
          onClose={() => setFieldToEdit(undefined)}
        />
      )}
    </div>
  );
}

const TITLE = 'Manage Person Fields';

function ManageButton(props: { disabled: boolean; onClick: () => void }) {
  const isWide = useResponsive('up', 'sm');
  const icon = <AppIcon icon="mdi:tune-variant" />;
  return (
    <Button
      variant="outlined"
      size="small"
      aria-label="Manage Fields"
      startIcon={isWide && icon}
      {...props}
      sx={{ minWidth: 0, px: { xs: 1, sm: 2 } }}
    >
      {isWide ? 'Manage Fields' : icon}
    </Button>
  );
}

/** Button that first offers the service's suggestions, then the form for a new field. */
function AddButton({ teamId, fields }: { teamId: string; fields: PersonField[] | undefined }) {
  const { data: suggestions = NO_FIELDS } = usePreConfiguredFields(teamId);
  const [opened, setOpened] = useState<'suggestions' | 'scratch'>();
  const close = () => setOpened(undefined);
  return (
    <>
      <Button variant="contained" size="small" disabled={!fields} onClick={() => setOpened('suggestions')}>
        Add
      </Button>
      {opened === 'suggestions' && (
        <AddFieldDialog
          teamId={teamId}
          suggestions={suggestions.filter(({ key }) => !fields?.some((field) => field.key === key))}
          onClose={close}
          onFieldDialogOpen={() => setOpened('scratch')}
        />
      )}
      {opened === 'scratch' && <AddCustomFieldDialogFromScratchDialog teamId={teamId} onClose={close} />}
    </>
  );
}
