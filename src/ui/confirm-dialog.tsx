import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import Divider from '@mui/material/Divider';
import type { ReactNode } from 'react';
import { StyledDialog } from './styled-dialog.tsx';

interface Props {
  open: boolean;
  onClose: () => void;
  /** The dialog closes at once; it does not wait for what this starts. */
  onConfirm: () => void;
  danger?: boolean;
  children: ReactNode;
}

export function ConfirmDialog({ open, onClose, onConfirm, danger, children }: Props) {
  const confirm = () => {
    onConfirm();
    onClose();
  };
  return (
    <StyledDialog
      open={open}
      onClose={onClose}
      sx={{ '& .MuiDialog-paper': { minWidth: { xs: 300, md: 545 } } }}
    >
      {children}
      <Divider sx={{ my: 2 }} />
      <DialogActions>
        <Button size="small" variant="outlined" color={danger ? 'grey' : 'primary'} onClick={onClose}>
          Cancel
        </Button>
        <Button size="small" variant="contained" color={danger ? 'error' : 'primary'} onClick={confirm}>
          Confirm
        </Button>
      </DialogActions>
    </StyledDialog>
  );
}
