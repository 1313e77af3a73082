import DialogTitle from '@mui/material/DialogTitle';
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
    <ConfirmDialog open onClose={onClose} onConfirm={onConfirm}>
      <DialogTitle>{title}</DialogTitle>
      <ContentPanel color={color} title="Attention!" sx={{ mx: 3, mb: 3 }}>
        {text}
      </ContentPanel>
    </ConfirmDialog>
  );
}
