import { Paper, Stack, Typography } from '@mui/material';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { HtmlContent } from '../ui/html-content.tsx';
import { hasText } from '../ui/text.ts';

const textOf = ({ combinedNote, manualNote }: MeetingNote) => combinedNote || manualNote || '';

/** Notes as they were typed, where they can't be edited. */
export const NoteTexts = ({ notes }: { notes: MeetingNote[] }) => (
  <Stack spacing={2} sx={{ width: 1, maxWidth: 800, mx: 'auto', px: 2, pb: 4 }}>
    {notes
      .filter((note) => hasText(textOf(note)))
      .map((note) => (
        <Paper key={note.$id} component="section" aria-label={note.name} variant="outlined" sx={{ p: 2 }}>
          <Typography variant="h3" component="h2" sx={{ mb: 1 }}>
            {note.name}
          </Typography>
          <HtmlContent html={textOf(note)} />
        </Paper>
      ))}
  </Stack>
);
