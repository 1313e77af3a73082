import { Button, Typography } from '@mui/material';
import { useState } from 'react';
import { CanAccess, ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import {
  useBulkArchiveMeetingTypes,
  useBulkDeleteMeetingTypes,
  useReorderMeetingTypes,
} from '../meeting-type-changes.ts';
import type { MeetingType } from '../meeting-types.ts';
import type { TypeManagement } from './use-type-management.ts';

interface Props {
  teamId: string;
  scope: MeetingType['scope'];
  management: TypeManagement;
  /** Called once the new order is stored. */
  onReordered: () => void;
}

/** The buttons that archive, delete or reorder the managed types. */
export function ManageControls({ teamId, scope, management, onReordered }: Props) {
  const { hasScope } = usePermissions();
  const archive = useBulkArchiveMeetingTypes();
  const remove = useBulkDeleteMeetingTypes();
  const reorder = useReorderMeetingTypes();
  const [isAsking, setIsAsking] = useState(false);

  const { selectedIds: meetingTypeIds, order, end, dropOrder } = management;
  const count = meetingTypeIds.length;
  const isBusy = archive.isPending || remove.isPending || reorder.isPending;
  const canEditTeam = hasScope('meeting-types.edit_team');

  const save = () => {
    if (!order) return end({ keepsTicks: true });
    const onSuccess = () => {
      dropOrder();
      end({ keepsTicks: true });
      onReordered();
    };
    void reorder.mutate({ teamId, scope, meetingTypeIds: order }, { onSuccess });
  };
  return (
    <>
      {/* It has its room from the start, so that the first tick moves no button. */}
      <Typography
        variant="body2"
        sx={{ minWidth: 80, textAlign: 'right', visibility: count > 0 ? undefined : 'hidden' }}
      >
        {count} selected
      </Typography>
      <Button size="small" variant="outlined" color="grey" disabled={isBusy} onClick={() => end()}>
        Cancel
      </Button>
      <ReadOnlyTooltip readOnly={!canEditTeam}>
        <LoadingButton
          size="small"
          variant="outlined"
          color="grey"
          startIcon={<AppIcon icon="mdi:archive-outline" />}
          disabled={!canEditTeam || count === 0 || isBusy}
          loading={archive.isPending}
          onClick={() => archive.mutate({ teamId, meetingTypeIds }, { onSuccess: () => end() })}
        >
          Archive
        </LoadingButton>
      </ReadOnlyTooltip>
      <CanAccess scope="meeting-types.delete_team">
        <LoadingButton
          size="small"
          variant="outlined"
          color="error"
          startIcon={<AppIcon icon="mdi:delete-outline" />}
          disabled={count === 0 || isBusy}
          loading={remove.isPending}
          onClick={() => setIsAsking(true)}
        >
          Delete
        </LoadingButton>
      </CanAccess>
      <LoadingButton
        size="small"
        variant="contained"
        disabled={isBusy}
        loading={reorder.isPending}
        onClick={save}
      >
        Save
      </LoadingButton>
      {isAsking && (
        <ConfirmDialog
          danger
          title="Delete Meeting Types"
          onClose={() => setIsAsking(false)}
          onConfirm={() => remove.mutate({ teamId, meetingTypeIds }, { onSuccess: () => end() })}
        >
          <Typography color="textSecondary">
            Are you sure you want to delete {count} meeting {count === 1 ? 'type' : 'types'}? This action
            cannot be undone.
          </Typography>
        </ConfirmDialog>
      )}
    </>
  );
}
