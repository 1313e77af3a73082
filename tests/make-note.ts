import type { MeetingNote } from '../src/meetings/meeting-details.ts';

/** An empty note of a meeting; the id is its name unless told. */
export const makeNote = (name: string, more: Partial<MeetingNote> = {}): MeetingNote => ({
  $id: name,
  name,
  manualNote: null,
  combinedNote: null,
  prompt: '',
  detailLevel: 1,
  manualOnly: false,
  externalFieldIds: [],
  ...more,
});
