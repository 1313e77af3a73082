import { Button, DialogActions, DialogContent, DialogTitle } from '@mui/material';
import { type ReactNode, useId } from 'react';
import { StyledDialog } from './styled-dialog.tsx';

interface Props {
  onKeep: () => void;
  onDiscard: () => void;
  className?: string;
  /** What else there is to know before the answer. */
  children?: ReactNode;
}

/** Question before a dialog is closed in which something was typed. */
export function DiscardQuestion({ onKeep, onDiscard, className, children }: Props) {
  const titleId = useId();
  return (
    <StyledDialog
      open
      onClose={onKeep}
      className={className}
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { width: 400 } }}
    >
      <DialogTitle id={titleId}>Discard your changes?</DialogTitle>
      <DialogContent>What you typed or chose here is not saved yet. {children}</DialogContent>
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
