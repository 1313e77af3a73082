/*
 * Shows the drafts that a meeting no longer takes and offers them for copying in one go. They come
 * from the object that typedNotesOf shares within the page, and the component subscribes to its
 * store, so it follows each change and renders nothing once no draft has text.
 */
import { Button, Stack, Typography } from '@mui/material';
import { useStore } from 'zustand';
import { useAccountContext } from '../core/account.tsx';
import type { MeetingIds } from '../meetings/meeting.ts';
import { sanitizeRichText, toHtml } from '../ui/clipboard/clipboard.ts';
import { useCopyAndTell } from '../ui/clipboard/copy-and-tell.ts';
import { hasText } from '../ui/text.ts';
import { NoteTexts } from './note-texts.tsx';
import { formatKept, typedNotesOf } from './typed-notes.ts';

/** What the member has typed into a meeting that takes it no longer, to be copied from the page that stands in its place. */
export function UnsavedNotes({ teamId, meetingId }: MeetingIds) {
  const { account } = useAccountContext();
  const { drafts } = typedNotesOf(account?.$id ?? '', teamId, meetingId);
  // The selector hands back the stored object itself; filtering inside it would build a new array
  // on each call, which useStore would take for a change.
  const kept = useStore(drafts.store, ({ notes }) => notes);
  const notes = Object.values(kept).filter(({ manualNote }) => hasText(manualNote ?? ''));
  const copy = useCopyAndTell();
  // This return stands after all hooks, because React needs them called in the same order on every
  // render.
  if (notes.length === 0) return null;
  const html = notes.map(({ name, manualNote }) => `<p><strong>${toHtml(name)}</strong></p>${manualNote}`);
  return (
    <Stack component="section" aria-label="Unsaved notes" sx={{ alignItems: 'center', gap: 2 }}>
      <Typography sx={{ px: 2, textAlign: 'center' }}>
        Notes that could not be saved before {formatKept()}
      </Typography>
      <Button
        variant="contained"
        size="small"
        onClick={() => copy(html.join(''), sanitizeRichText(html.join('')))}
      >
        Copy Notes
      </Button>
      <NoteTexts notes={notes} />
    </Stack>
  );
}
