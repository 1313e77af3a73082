import { ConfirmDialog } from '../ui/confirm-dialog.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';

const QUESTIONS = {
  deleteCategory: {
    title: 'Delete Category',
    color: 'error',
    text: 'Are you sure you want to delete this category? This action cannot be undone.',
  },
  changeDetailLevel: {
    title: 'Change Detail Level',
    color: 'warning',
    text: 'Are you sure you want to change the detail level? Any manual notes added after the call may be lost if you change the detail level.',
  },
} as const;

interface Props {
  question: keyof typeof QUESTIONS;
  onClose: () => void;
  onConfirm: () => void;
}

export function NotesConfirmDialog({ question, onClose, onConfirm }: Props) {
  const { title, color, text } = QUESTIONS[question];
  return (
    <ConfirmDialog title={title} onClose={onClose} onConfirm={onConfirm}>
      <ContentPanel color={color} title="Attention!">
        {text}
      </ContentPanel>
    </ConfirmDialog>
  );
}
