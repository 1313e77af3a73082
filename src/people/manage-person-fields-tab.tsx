import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useParams } from 'react-router';
import { AppIcon } from '../ui/app-icon.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { AddFieldDialog } from './add-field-dialog.tsx';
import { BulkActionsBar } from './bulk-actions-bar.tsx';
import { AddCustomFieldDialogFromScratchDialog, EditCustomFieldDialog } from './custom-field-dialogs.tsx';
import type { PersonField } from './field-types.ts';
import { FieldsListTable } from './fields-list-table.tsx';
import {
  type FieldFlag,
  removeFields,
  switchFlags,
  useFields,
  usePreConfiguredFields,
  useSetFields,
} from './person-fields.ts';

const NO_FIELDS: PersonField[] = [];

/** The fields of its own that the team keeps on its persons. */
export function ManagePersonFieldsTab() {
  const { teamId = '' } = useParams();
  const { data: fields, isLoadingError, refetch } = useFields(teamId);
  const [isManageMode, setIsManageMode] = useState(false);
  const [edited, setEdited] = useState<PersonField>();

  if (isLoadingError) return <NotLoaded message="The fields couldn't be loaded." onRetry={refetch} />;
  return (
    <>
      {isManageMode && fields ? (
        <ManagedFields
          teamId={teamId}
          fields={fields}
          onEdit={setEdited}
          onLeave={() => setIsManageMode(false)}
        />
      ) : (
        <>
          <PanelHead title={TITLE}>
            <ManageButton disabled={!fields} onClick={() => setIsManageMode(true)} />
            <AddButton teamId={teamId} fields={fields} />
          </PanelHead>
          <FieldsListTable fields={fields} onEdit={setEdited} />
        </>
      )}
      {edited && (
        <EditCustomFieldDialog teamId={teamId} field={edited} onClose={() => setEdited(undefined)} />
      )}
    </>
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

/** Offers what the service suggests first, and then the form for a field of any kind. */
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

interface ManagedFieldsProps {
  teamId: string;
  fields: PersonField[];
  onEdit: (field: PersonField) => void;
  onLeave: () => void;
}

/** Several fields are chosen here, to be switched or deleted at once. */
function ManagedFields({ teamId, fields, onEdit, onLeave }: ManagedFieldsProps) {
  const [selectedKeys, setSelectedKeys] = useState<string[]>([]);
  const [flags, setFlags] = useState<FieldFlag[]>([]);
  const [isDeleting, setIsDeleting] = useState(false);
  const { mutate, isPending } = useSetFields(teamId, 'Failed to save changes');
  // Another owner may have deleted some of them since.
  const selected = fields.filter(({ key }) => selectedKeys.includes(key));

  const save = () =>
    mutate(
      { change: switchFlags(selected, flags), success: 'Changes saved successfully' },
      { onSuccess: onLeave },
    );
  return (
    <>
      <PanelHead title={TITLE}>
        <Button variant="outlined" color="grey" size="small" onClick={onLeave}>
          Cancel
        </Button>
        {selected.length > 0 && (
          <Button
            variant="outlined"
            color="error"
            size="small"
            startIcon={<AppIcon icon="mdi:delete-outline" />}
            onClick={() => setIsDeleting(true)}
          >
            Delete
          </Button>
        )}
        <LoadingButton
          variant="contained"
          size="small"
          loading={isPending}
          disabled={selected.length === 0 || flags.length === 0 || isPending}
          onClick={save}
        >
          Save
        </LoadingButton>
      </PanelHead>
      <FieldsListTable
        fields={fields}
        onEdit={onEdit}
        selection={[selected.map(({ key }) => key), setSelectedKeys]}
      />
      {/* The last rows can be scrolled out from under the bar. */}
      {selected.length > 0 && <Box sx={{ height: 120 }} />}
      <BulkActionsBar selectedCount={selected.length} flags={flags} onChange={setFlags} onCancel={onLeave} />
      {isDeleting && (
        <DeleteFieldsDialog
          teamId={teamId}
          selected={selected}
          onClose={() => setIsDeleting(false)}
          onDeleted={onLeave}
        />
      )}
    </>
  );
}

interface DeleteProps {
  teamId: string;
  selected: PersonField[];
  onClose: () => void;
  onDeleted: () => void;
}

function DeleteFieldsDialog({ teamId, selected, onClose, onDeleted }: DeleteProps) {
  const { mutate } = useSetFields(teamId, 'Failed to delete fields');
  const count = selected.length;
  const remove = () =>
    mutate(
      {
        change: removeFields(selected.map(({ key }) => key)),
        success: `${count} field(s) deleted successfully`,
      },
      { onSuccess: onDeleted, onSettled: onClose },
    );
  return (
    <DialogFrame
      title="Delete Selected Fields"
      onClose={onClose}
      danger
      submitLabel={`Delete ${count} Field${count > 1 ? 's' : ''}`}
      onSubmit={remove}
    >
      Removing these field will delete it from all future records. You can recreate it at any time.
    </DialogFrame>
  );
}
