import type { ReactNode } from 'react';
import { DialogFrame } from './dialog-frame.tsx';

interface Props {
  open?: boolean;
  title: ReactNode;
  onClose: () => void;
  /** The dialog closes at once; it does not wait for what this starts. */
  onConfirm: () => void;
  danger?: boolean;
  children: ReactNode;
}

/** Asks before something is done that can't be taken back. */
export function ConfirmDialog({ onConfirm, danger, ...frame }: Props) {
  const confirm = () => {
    onConfirm();
    frame.onClose();
  };
  return (
    <DialogFrame
      {...frame}
      width={545}
      dividers
      danger={danger}
      cancelColor={danger ? 'grey' : 'primary'}
      submitLabel="Confirm"
      onSubmit={confirm}
    />
  );
}
