import { Button, type ButtonProps, CircularProgress } from '@mui/material';
import { AppIcon } from '../app-icon.tsx';
import { OverflowSpan } from '../overflow-span.tsx';

interface Props extends Pick<ButtonProps, 'disabled' | 'onClick'> {
  /** Name of the choice for screen readers. */
  label: string;
  isOpen: boolean;
  saving?: boolean;
  children: string;
}

/** Button that shows the chosen option and opens the menu. */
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
    // Not `disabled` while saving, since that would take away the keyboard's focus.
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
