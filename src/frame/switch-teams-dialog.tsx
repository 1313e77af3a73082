import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';

interface SwitchTeamsDialogProps {
  open: boolean;
  handleClose: () => void;
  handleTeamChange: () => void;
}

/** Asks before a switch of team takes the member away from the current page. */
export function SwitchTeamsDialog({ open, handleClose, handleTeamChange }: SwitchTeamsDialogProps) {
  return (
    <StyledDialog open={open} onClose={handleClose} aria-labelledby="switch-team-title">
      <DialogTitle id="switch-team-title" variant="h2">
        Switch Team
      </DialogTitle>
      <IconButton aria-label="close" onClick={handleClose} sx={{ position: 'absolute', top: 16, right: 16 }}>
        <AppIcon icon="mdi:close" />
      </IconButton>
      <Divider sx={{ mt: 2 }} />
      <DialogContent>
        <ContentPanel color="warning" title="Attention!">
          Do you really want to switch the team?
        </ContentPanel>
      </DialogContent>
      <Divider sx={{ mb: 2 }} />
      <DialogActions>
        <Button size="small" variant="outlined" color="grey" onClick={handleClose}>
          Cancel
        </Button>
        <Button size="small" variant="contained" onClick={handleTeamChange}>
          Confirm
        </Button>
      </DialogActions>
    </StyledDialog>
  );
}
