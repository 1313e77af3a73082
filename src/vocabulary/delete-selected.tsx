import { Button, Paper, Slide, Typography } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { CloseButton } from '../ui/close-button.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';

interface BarProps {
  selectedCount: number;
  onDelete: () => void;
  onCancel: () => void;
}

/** Bar near the window's lower edge, shown while entries are selected. */
export const DeleteActionBar = ({ selectedCount, onDelete, onCancel }: BarProps) => (
  <Slide in={selectedCount > 0} direction="up" mountOnEnter unmountOnExit>
    <Paper
      role="group"
      aria-label="Selection"
      elevation={8}
      sx={{
        position: 'fixed',
        zIndex: 4,
        // Centred by its margins: the slide animation needs the transform for itself.
        inset: 'auto 0 24px',
        width: 'fit-content',
        maxWidth: 'calc(100vw - 32px)',
        mx: 'auto',
        display: 'flex',
        alignItems: 'center',
        gap: 2,
        px: 2,
        py: 1,
      }}
    >
      <Typography>{selectedCount} items selected.</Typography>
      <Button
        size="small"
        variant="outlined"
        color="error"
        startIcon={<AppIcon icon="mdi:delete-outline" />}
        onClick={onDelete}
      >
        Delete All
      </Button>
      <CloseButton size="small" onClick={onCancel} />
    </Paper>
  </Slide>
);

interface DialogProps {
  selectedCount: number;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asks before the selected entries are deleted. It closes at once; an alert tells the result. */
export function DeleteConfirmationDialog({ selectedCount, onClose, onConfirm }: DialogProps) {
  const confirm = () => {
    onConfirm();
    onClose();
  };
  return (
    <DialogFrame
      danger
      dividers
      width={545}
      title="Delete Selected Phrases?"
      onClose={onClose}
      submitLabel="Delete"
      onSubmit={confirm}
    >
      <Typography>
        Are you sure you want to delete the {selectedCount} selected{' '}
        {selectedCount === 1 ? 'phrase' : 'phrases'} from your team vocabulary? Once deleted, they cannot be
        recovered.
      </Typography>
    </DialogFrame>
  );
}
