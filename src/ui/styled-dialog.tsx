import { Dialog } from '@mui/material';
import { styled } from '@mui/material/styles';

/** What stands above the dialog, which leaves more to it where the window is low. */
const ABOVE = '--above-dialog';

/** The most that a dialog's own content can be high. What is left below takes a message that appears later. */
export const CONTENT_HEIGHT = `calc(100dvh - var(${ABOVE}) - 88px)`;

/** Stands near the top of the window, so that it does not jump when its content grows. */
export const StyledDialog = styled(Dialog)({
  [ABOVE]: '96px',
  '@media (max-height: 600px)': { [ABOVE]: '16px' },
  '& .MuiDialog-container': { alignItems: 'flex-start' },
  '& .MuiDialogContent-root': { paddingBlock: 16 },
  // Content that scrolls ends clear of the buttons.
  '& .MuiDialogContent-root:has(+ .MuiDialogActions-root)': { paddingBottom: 4 },
  '& .MuiDialogActions-root': { paddingTop: 12 },
  '& .MuiDialogTitle-root:has(~ .MuiDialogContent-dividers)': { paddingBottom: 16 },
  '& .MuiDialogContent-dividers:has(+ .MuiDialogActions-root)': { paddingBottom: 16 },
  '& .MuiDialogContent-dividers + .MuiDialogActions-root': { paddingTop: 16 },
  '& .MuiDialog-paper': {
    marginTop: `var(${ABOVE})`,
    maxHeight: `calc(100% - var(${ABOVE}) - 16px)`,
    width: 600,
    maxWidth: 'calc(100% - 32px)',
  },
});
