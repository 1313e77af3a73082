import { Button, DialogActions, DialogContent, DialogTitle } from '@mui/material';
import { useId } from 'react';
import { StyledDialog } from './styled-dialog.tsx';

interface Props {
  onKeep: () => void;
  onDiscard: () => void;
}

/** Question before a dialog is closed in which something was typed. */
export function DiscardQuestion({ onKeep, onDiscard }: Props) {
  const titleId = useId();
  return (
    <StyledDialog
      open
      onClose={onKeep}
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { width: 400 } }}
    >
      <DialogTitle id={titleId}>Discard your changes?</DialogTitle>
      <DialogContent>What you typed here is not saved yet.</DialogContent>
      <DialogActions>
        <Button size="small" variant="outlined" color="grey" autoFocus onClick={onKeep}>
          Keep Editing
        </Button>
        <Button size="small" variant="contained" color="error" onClick={onDiscard}>
          Discard
        </Button>
      </DialogActions>
    </StyledDialog>
  );
}
