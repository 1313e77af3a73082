import { Box, Button, Stack } from '@mui/material';
import { useState } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import type { PersonField } from '../field-types.ts';
import { BulkActionsBar } from './bulk-actions-bar.tsx';
import { FieldsListTable } from './fields-list-table.tsx';
import { type FieldFlag, removeFields, switchFlags, useSetFields } from './person-fields.ts';

interface Props {
  title: string;
  teamId: string;
  fields: PersonField[];
  onEdit: (field: PersonField) => void;
  onLeave: () => void;
}

/** Table for switching or deleting several fields at once. */
export function ManagedFields({ title, teamId, fields, onEdit, onLeave }: Props) {
  const [selectedKeys, setSelectedKeys] = useState<string[]>([]);
  const [flags, setFlags] = useState<FieldFlag[]>([]);
  const [isDeleteDialogOpen, setIsDeleteDialogOpen] = useState(false);
  const { mutate, isPending } = useSetFields(teamId, 'Failed to save changes');
  // Another owner may have deleted some of the selected fields meanwhile.
  const selected = fields.filter(({ key }) => selectedKeys.includes(key));

  const handleSave = () =>
    mutate(
      { change: switchFlags(selected, flags), success: 'Changes saved successfully' },
      { onSuccess: onLeave },
    );
  return (
    <>
      <PanelHead title={title}>
        {/* Grouped, so that narrow windows move all buttons below the title together. */}
        <Stack direction="row" sx={{ gap: 1, ml: 'auto' }}>
          <Button variant="outlined" color="grey" size="small" onClick={onLeave}>
            Cancel
          </Button>
          {selected.length > 0 && (
            <Button
              variant="outlined"
              color="error"
              size="small"
              startIcon={<AppIcon icon="mdi:delete-outline" />}
              onClick={() => setIsDeleteDialogOpen(true)}
            >
              Delete
            </Button>
          )}
          <LoadingButton
            variant="contained"
            size="small"
            loading={isPending}
            disabled={selected.length === 0 || flags.length === 0 || isPending}
            onClick={handleSave}
          >
            Save
          </LoadingButton>
        </Stack>
      </PanelHead>
      <FieldsListTable
        fields={fields}
        onEdit={onEdit}
        selection={[selected.map(({ key }) => key), setSelectedKeys]}
      />
      {/* Room to scroll the last rows out from under the bar. */}
      {selected.length > 0 && <Box sx={{ height: 120 }} />}
      <BulkActionsBar selectedCount={selected.length} flags={flags} onChange={setFlags} onCancel={onLeave} />
      {isDeleteDialogOpen && (
        <DeleteFieldsDialog
          teamId={teamId}
          selected={selected}
          onClose={() => setIsDeleteDialogOpen(false)}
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
  const handleDeleteConfirm = () =>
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
      onSubmit={handleDeleteConfirm}
    >
      Removing these field will delete it from all future records. You can recreate it at any time.
    </DialogFrame>
  );
}
