import { Box, Paper, Stack, Typography } from '@mui/material';
import { memo, type RefObject } from 'react';
import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { type NoteDrafts, useHasDraft, useNoteText } from '../notes/note-drafts.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { Editor, type EditorAccess } from '../ui/editor/editor.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';

export type NoteAction = 'edit' | 'copy' | 'update' | 'delete';

interface Props {
  note: MeetingNote;
  drafts: NoteDrafts;
  editor: RefObject<EditorAccess | null>;
  readOnly: boolean;
  canDelete: boolean;
  onAction: (action: NoteAction, note: MeetingNote) => void;
}

/** The note of one category, edited in place. */
export const NoteCategory = memo(function NoteCategory(props: Props) {
  const { note, drafts, editor, readOnly } = props;
  const text = useNoteText(drafts, note);
  return (
    <Paper
      component="section"
      variant="outlined"
      aria-label={note.name}
      sx={{
        p: 2,
        '& .note-buttons': { opacity: 0 },
        '&:hover .note-buttons, &:focus-within .note-buttons': { opacity: 1 },
        '@media (hover: none)': { '& .note-buttons': { opacity: 1 } },
      }}
    >
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center', mb: 1, minHeight: 36 }}>
        <Typography variant="h4" component="h3" sx={{ flexGrow: 1, overflowWrap: 'anywhere' }}>
          {note.name}
        </Typography>
        <NoteButtons {...props} />
      </Stack>
      <Editor
        label={note.name}
        content={text}
        // A dialog beside the note changes its draft too.
        isInserted={useHasDraft(drafts, note)}
        onChange={(typed) => drafts.keep(note, typed)}
        reference={editor}
        disabled={readOnly}
      />
    </Paper>
  );
});

function NoteButtons({ note, readOnly, canDelete, onAction }: Props) {
  return (
    <Box className="note-buttons" sx={{ display: 'flex', flexShrink: 0 }}>
      <IconButtonTooltip
        title={readOnly ? PERMISSION_TOOLTIP : ''}
        aria-label="Edit with AI"
        size="small"
        disabled={readOnly}
        onClick={() => onAction('edit', note)}
      >
        <AppIcon icon="ic:twotone-edit-note" />
      </IconButtonTooltip>
      <IconButtonTooltip
        title="Copy Note to the clipboard"
        size="small"
        onClick={() => onAction('copy', note)}
      >
        <AppIcon icon="material-symbols:copy-all-outline" />
      </IconButtonTooltip>
      {note.name !== 'General' && (
        <IconButtonTooltip
          title={readOnly ? PERMISSION_TOOLTIP : 'Update Note'}
          aria-label="Update Note"
          size="small"
          disabled={readOnly}
          onClick={() => onAction('update', note)}
        >
          <AppIcon icon="mdi:pencil-outline" />
        </IconButtonTooltip>
      )}
      {canDelete && (
        <IconButtonTooltip
          title="Delete note"
          size="small"
          color="error"
          onClick={() => onAction('delete', note)}
        >
          <AppIcon icon="mdi:delete-outline" />
        </IconButtonTooltip>
      )}
    </Box>
  );
}
