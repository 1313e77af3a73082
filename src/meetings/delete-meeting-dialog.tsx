import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { type FormEvent, useId } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { getLongDateTime } from '../ui/dates.ts';
import { StyledDialog } from '../ui/styled-dialog.tsx';

interface Props {
  open: boolean;
  meetingDescription: string;
  meetingStartTime: string;
  handleClose: () => void;
  handleDeleteMeeting: () => void;
  /** The meeting is being deleted. */
  deleting?: boolean;
}

/** Asks before a meeting is deleted; whoever opens it deletes. */
export function DeleteMeetingDialog({
  open,
  meetingDescription,
  meetingStartTime,
  handleClose,
  handleDeleteMeeting,
  deleting = false,
}: Props) {
  const titleId = useId();
  const submit = (event: FormEvent) => {
    event.preventDefault();
    event.stopPropagation();
    handleDeleteMeeting();
  };
  return (
    <StyledDialog
      open={open}
      onClose={handleClose}
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { minWidth: { xs: 300, md: 492 } } }}
    >
      <form onSubmit={submit}>
        <DialogTitle id={titleId}>Delete Meeting</DialogTitle>
        <IconButton
          aria-label="close"
          onClick={handleClose}
          sx={{ position: 'absolute', right: 12, top: 12 }}
        >
          <AppIcon icon="mdi:close" />
        </IconButton>
        <DialogContent sx={{ display: 'grid', gap: 2 }}>
          <Typography sx={{ color: 'text.secondary' }}>
            Deleting the meeting will permanently remove it from Noterra.
          </Typography>
          <ContentPanel color="error" title="Attention!">
            This action cannot be undone.
          </ContentPanel>
          <Divider />
          <Box>
            <Typography sx={{ fontWeight: 600, overflowWrap: 'anywhere' }}>{meetingDescription}</Typography>
            <Typography sx={{ color: 'text.secondary' }}>{getLongDateTime(meetingStartTime)}</Typography>
          </Box>
        </DialogContent>
        <DialogActions>
          <Button variant="outlined" color="grey" size="small" onClick={handleClose}>
            Cancel
          </Button>
          <Button type="submit" variant="contained" color="error" size="small" disabled={deleting}>
            Confirm Delete
          </Button>
        </DialogActions>
      </form>
    </StyledDialog>
  );
}
