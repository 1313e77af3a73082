import { Button, type ButtonProps, CircularProgress } from '@mui/material';
import { AppIcon } from '../app-icon.tsx';
import { OverflowSpan } from '../overflow-span.tsx';

interface Props extends Pick<ButtonProps, 'disabled' | 'onClick'> {
  /** What is being chosen, for those who can't see the row's label. */
  label: string;
  isOpen: boolean;
  saving?: boolean;
  children: string;
}

/** Shows what is chosen and opens the menu to choose from. */
export const PickerButton = ({ label, isOpen, saving = false, disabled, onClick, children }: Props) => (
  <Button
    variant="outlined"
    color="grey"
    size="small"
    fullWidth
    aria-label={`${label}: ${children}`}
    aria-haspopup="menu"
    aria-expanded={isOpen}
    disabled={disabled}
    // It keeps the keyboard's focus while a choice is being saved, which "disabled" would take away.
    aria-disabled={saving || undefined}
    onClick={(event) => !saving && onClick?.(event)}
    endIcon={
      saving ? (
        <CircularProgress size={16} color="inherit" aria-label="Saving" />
      ) : (
        <AppIcon icon="mdi:arrow-drop-down" />
      )
    }
    sx={{ justifyContent: 'space-between', textTransform: 'none' }}
  >
    <OverflowSpan>{children}</OverflowSpan>
  </Button>
);
