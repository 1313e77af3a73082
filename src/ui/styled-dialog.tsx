import { Dialog } from '@mui/material';
import { styled } from '@mui/material/styles';
import { VISIBLE_HEIGHT } from './visible-height.ts';

/** CSS variable with the space above a dialog, which is smaller in low windows. */
const ABOVE = '--above-dialog';

/** CSS variable with the space below, in which a message may appear later. Low windows have none to spare. */
const BELOW = '--below-dialog';

/** Greatest height of a dialog's content. */
export const CONTENT_HEIGHT = `calc(${VISIBLE_HEIGHT} - var(${ABOVE}) - var(${BELOW}))`;

const shadowAt = (edge: 'top' | 'bottom') =>
  `radial-gradient(farthest-side at ${edge}, rgba(0, 0, 0, 0.25), transparent) ${edge} / 100% 12px`;

/** Dialog near the top of the window, so that it doesn't move when its content grows. */
export const StyledDialog = styled(Dialog)({
  [ABOVE]: '96px',
  [BELOW]: '88px',
  '@media (max-height: 800px)': { [BELOW]: '16px' },
  '@media (max-width: 600px), (max-height: 600px)': { [ABOVE]: '16px', [BELOW]: '16px' },
  '& .MuiDialog-container': { alignItems: 'flex-start', maxHeight: VISIBLE_HEIGHT },
  '& .MuiDialogContent-root': {
    paddingBlock: 16,
    // A shadow at each edge behind which there is more. It is covered by what scrolls along with the content.
    background: `linear-gradient(#fff, #fff) top / 100% 16px local, linear-gradient(#fff, #fff) bottom / 100% 16px local,
      ${shadowAt('top')}, ${shadowAt('bottom')}`,
    backgroundRepeat: 'no-repeat',
  },
  // A gap between scrolling content and the buttons. The last field's message reaches 8 px into the padding.
  '& .MuiDialogContent-root:has(+ .MuiDialogActions-root)': { paddingBottom: 8 },
  '& .MuiDialogActions-root': { paddingTop: 8 },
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
