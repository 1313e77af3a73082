import { DialogFrame } from '../ui/dialog-frame.tsx';
import { ErrorBox } from '../ui/error-box.tsx';

interface Props {
  onClose: () => void;
  onClearChat: () => void;
}

export const ClearChatDialog = ({ onClose, onClearChat }: Props) => (
  <DialogFrame
    title="Clear the Chat "
    onClose={onClose}
    dividers
    danger
    submitLabel="Clear Chat"
    onSubmit={() => {
      onClearChat();
      onClose();
    }}
  >
    <ErrorBox privacyErrorCode="This will delete everything from this chat. AI won't retain your questions, instructions, or past messages. You'll be starting fresh." />
  </DialogFrame>
);
