import { CircularProgress, IconButton, Menu, MenuItem, Switch } from '@mui/material';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { DeleteMeetingDialog } from '../../meetings/delete-meeting-dialog.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { useChangeMeetingType, useMeetingAutojoin } from '../../meetings/meeting-details.ts';
import { suggestedMeetingsKey } from '../../meetings/meetings.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getLocalStorage } from '../../ui/local-storage.ts';
import { MeetingTypeSelectDialog } from './meeting-type-select-dialog.tsx';

type Dialog = 'type' | 'delete';

/** Form for a planned meeting's name and type, before it is joined. */
export function ScheduledMeetingPopover({ meeting }: { meeting: Meeting }) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [dialog, setDialog] = useState<Dialog>();
  const queryClient = useQueryClient();
  const autoJoin = useMeetingAutojoin();
  const typeChange = useChangeMeetingType();
  const isJoined = meeting.tags.includes('autoJoin');

  const refresh = () => queryClient.invalidateQueries({ queryKey: suggestedMeetingsKey });
  const open = (next: Dialog) => {
    setAnchor(null);
    setDialog(next);
  };
  const close = () => setDialog(undefined);
  return (
    <>
      <IconButton
        size="small"
        aria-label={`More for ${meeting.description}`}
        aria-haspopup="menu"
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      >
        <AppIcon icon="mdi:dots-vertical" />
      </IconButton>
      <Menu
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { sx: { minWidth: 250 } } }}
      >
        {meeting.meetingUrl && (
          <MenuItem
            role="menuitemcheckbox"
            aria-checked={isJoined}
            disabled={autoJoin.isPending}
            onClick={() => autoJoin.mutate({ ...ids, autoJoinEnabled: !isJoined }, { onSuccess: refresh })}
            sx={{ justifyContent: 'space-between' }}
          >
            Bot Auto Joins
            {autoJoin.isPending ? (
              <CircularProgress size={16} aria-label="Saving" />
            ) : (
              <Switch size="small" checked={isJoined} tabIndex={-1} aria-hidden />
            )}
          </MenuItem>
        )}
        <MenuItem onClick={() => open('type')} sx={{ justifyContent: 'space-between' }}>
          Change Meeting Type
          <AppIcon icon="mdi:chevron-right" />
        </MenuItem>
        {getLocalStorage<boolean>('delete-upcoming-meeting') === true && (
          <MenuItem
            onClick={() => open('delete')}
            sx={{ justifyContent: 'space-between', color: 'error.main' }}
          >
            Delete Meeting
            <AppIcon icon="mdi:delete-outline" />
          </MenuItem>
        )}
      </Menu>
      {dialog === 'type' && (
        <MeetingTypeSelectDialog
          meeting={meeting}
          onClose={close}
          onChange={(meetingTypeId) => typeChange.mutate({ ...ids, meetingTypeId }, { onSuccess: refresh })}
        />
      )}
      {dialog === 'delete' && <DeleteMeetingDialog meeting={meeting} onClose={close} />}
    </>
  );
}
