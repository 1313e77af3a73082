import { Stack } from '@mui/material';
import { ContentPanel } from '../ui/content-panel.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { SvgError } from '../ui/svg-error.tsx';

export const regenerateDialogMetadata = {
  allDocuments: {
    title: 'Regenerate All',
    warning:
      'This will replace all Follow-up materials with new ones based on the transcript and uploaded files. Any manual edits will be lost.',
  },
  document: {
    title: 'Regenerate',
    warning:
      'Regenerating this follow-up material will override all of its existing content. Any content or formatting added manually might be lost. .',
  },
};

interface Props {
  metadata: { title: string; warning: string };
  /** How far the texts are that the service is writing. */
  progress?: string;
  onClose: () => void;
  /** The dialog stays open until this has settled. */
  onRegenerate: () => Promise<unknown>;
}

/** Dialog that asks before the service writes over what members have changed. */
export function RegenerateDialog({ metadata, progress, onClose, onRegenerate }: Props) {
  return (
    <DialogFrame
      title={metadata.title}
      onClose={onClose}
      submitLabel={progress ? <span style={{ textTransform: 'none' }}>{progress}</span> : 'Regenerate'}
      onSubmit={onRegenerate}
    >
      <ContentPanel color="error">
        <Stack direction="row" sx={{ alignItems: 'center', gap: 2 }}>
          <SvgError width={40} height={40} style={{ flexShrink: 0 }} />
          {metadata.warning}
        </Stack>
      </ContentPanel>
    </DialogFrame>
  );
}
