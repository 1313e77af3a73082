import type { ReactNode } from 'react';
import { DialogFrame } from './dialog-frame.tsx';

interface Props {
  open?: boolean;
  title: ReactNode;
  onClose: () => void;
  /** Called on "Confirm"; the dialog closes at once, without waiting for it. */
  onConfirm: () => void;
  danger?: boolean;
  children: ReactNode;
}

/** Dialog that asks before an action that can't be undone. */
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
