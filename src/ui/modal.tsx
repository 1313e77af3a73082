import { Fade, type ModalProps, Modal as MuiModal, Paper } from '@mui/material';
import type { ReactNode } from 'react';

type Props = Omit<ModalProps, 'children' | 'onClose'> & {
  /** Prefix for the ids of the title ("-modal-title") and the text ("-modal-description"). */
  id: string;
  children: ReactNode;
  onClose?: () => void;
};

/** Dialog that doesn't close by a click beside it. */
export function Modal({ id, open, onClose, children, ...props }: Props) {
  return (
    <MuiModal
      closeAfterTransition
      slotProps={{ backdrop: { timeout: 500 } }}
      {...props}
      open={open}
      onClose={(_, reason) => reason !== 'backdropClick' && onClose?.()}
    >
      <Fade in={open}>
        <Paper
          role="dialog"
          aria-modal
          aria-labelledby={`${id}-modal-title`}
          aria-describedby={`${id}-modal-description`}
          sx={{
            position: 'absolute',
            top: '40%',
            left: '50%',
            transform: 'translate(-50%, -40%)',
            width: 650,
            maxWidth: 'calc(100% - 32px)',
            maxHeight: 'calc(100% - 32px)',
            overflow: 'auto',
            p: 3,
            borderRadius: 0.5,
            // No focus ring: the dialog itself gets the focus when it opens.
            outline: 0,
          }}
        >
          {children}
        </Paper>
      </Fade>
    </MuiModal>
  );
}
