import { array, boolean, number, object, string } from 'yup';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import type { MeetingCall } from '../meetings/meeting-access.ts';
import { newId } from '../server/ids.ts';
import { changeNotes, rewriteNote, styled } from './notes.ts';

const aCategory = object({
  name: string().trim().required(),
  prompt: string().default(''),
  detailLevel: number().min(-1).max(1).required(),
  manualOnly: boolean().default(false),
  externalFieldIds: array(string().required()).default([]),
});

/** Adds a category with an empty note to the meeting. */
export async function createCategory({ store, meeting, body }: MeetingCall): Promise<MeetingNote> {
  const { noteCategory } = await body(object({ noteCategory: aCategory.required() }));
  const note: MeetingNote = { $id: newId(), manualNote: null, combinedNote: null, ...noteCategory };
  changeNotes(store, meeting.$id, (notes) => [...notes, note]);
  return note;
}

type CategoryCall = MeetingCall<'{noteCategoryId}'>;

export async function updateCategory(call: CategoryCall): Promise<void> {
  const { store, meeting, params, body } = call;
  // Without this mark a note that was typed by hand alone would be restyled.
  const changed = aCategory.shape({ manualOnly: boolean().required() });
  const { noteCategory } = await body(object({ noteCategory: changed.required() }));
  await rewriteNote(store, meeting.$id, params.noteCategoryId, (note) =>
    styled(call, { ...note, ...noteCategory }),
  );
}

export function deleteCategory({ store, meeting, params }: CategoryCall): void {
  changeNotes(store, meeting.$id, (notes) => notes.filter((note) => note.$id !== params.noteCategoryId));
}
