import { Dialog } from '@mui/material';
import { styled } from '@mui/material/styles';

/** CSS variable with the space above a dialog, which is smaller in low windows. */
const ABOVE = '--above-dialog';

/** Greatest height of a dialog's content. It leaves room below for a message that appears later. */
export const CONTENT_HEIGHT = `calc(100dvh - var(${ABOVE}) - 88px)`;

/** Dialog near the top of the window, so that it doesn't move when its content grows. */
export const StyledDialog = styled(Dialog)({
  [ABOVE]: '96px',
  '@media (max-height: 600px)': { [ABOVE]: '16px' },
  '& .MuiDialog-container': { alignItems: 'flex-start' },
  '& .MuiDialogContent-root': { paddingBlock: 16 },
  // A gap between scrolling content and the buttons.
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
