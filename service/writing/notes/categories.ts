/*
 * Builds a blank note from a name and prompt. The name doubles as $id, so notes of the same name
 * share one.
 */
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';

export type Category = Pick<MeetingNote, '$id' | 'name' | 'prompt' | 'detailLevel'>;

/** Note on which nothing is written yet. */
export const emptyNote = ({ name, prompt }: Pick<MeetingNote, 'name' | 'prompt'>): MeetingNote => ({
  ...EMPTY_CATEGORY,
  $id: name,
  name,
  prompt,
  manualNote: null,
  combinedNote: null,
});
