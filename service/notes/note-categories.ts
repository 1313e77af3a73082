import { array, boolean, number, object, string } from 'yup';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { type MeetingCall, meetingOf } from '../meetings/meeting-access.ts';
import { newId } from '../server/ids.ts';
import type { Call } from '../server/routing.ts';
import { changeNote, changeNotes, styled } from './notes.ts';

const aCategory = object({
  name: string().trim().required(),
  prompt: string().default(''),
  detailLevel: number().min(-1).max(1).required(),
  manualOnly: boolean().default(false),
  externalFieldIds: array(string().required()).default([]),
});

/** Adds a category with an empty note to the meeting. */
export async function createCategory(call: MeetingCall): Promise<MeetingNote> {
  const { $id } = meetingOf(call, 'edit');
  const { noteCategory } = await call.body(object({ noteCategory: aCategory.required() }));
  const note: MeetingNote = { $id: newId(), manualNote: null, combinedNote: null, ...noteCategory };
  changeNotes(call, $id, (notes) => [...notes, note]);
  return note;
}

type CategoryCall = Call<'{teamId}/{meetingId}/{noteCategoryId}'>;

export async function updateCategory(call: CategoryCall): Promise<void> {
  const { $id } = meetingOf(call, 'edit');
  // Without this mark a note that was typed by hand alone would be restyled.
  const changed = aCategory.shape({ manualOnly: boolean().required() });
  const { noteCategory } = await call.body(object({ noteCategory: changed.required() }));
  changeNote(call, $id, call.params.noteCategoryId, (note) => styled({ ...note, ...noteCategory }));
}

export function deleteCategory(call: CategoryCall): void {
  const { $id } = meetingOf(call, 'delete');
  changeNotes(call, $id, (notes) => notes.filter((note) => note.$id !== call.params.noteCategoryId));
}
