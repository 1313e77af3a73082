import { Fade, type ModalProps, Modal as MuiModal, Paper } from '@mui/material';
import type { ReactNode } from 'react';

type Props = Omit<ModalProps, 'children' | 'onClose'> & {
  /** The title and the text carry this id with "-modal-title" and "-modal-description" behind it. */
  id: string;
  children: ReactNode;
  onClose?: () => void;
};

/** A dialog that a click beside it never closes. */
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
            // It takes the focus when it opens, but there is nothing to do with it.
            outline: 0,
          }}
        >
          {children}
        </Paper>
      </Fade>
    </MuiModal>
  );
}
