import { object } from 'yup';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { aNoteCategory } from '../meeting-types/note-category.ts';
import { writeNewNotes } from '../meetings/due-texts.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { isOwnText, nameOfNote, promptOf, rememberOwnTexts } from '../meetings/own-texts.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { newId } from '../server/ids.ts';
import type { Sends } from '../server/routing.ts';
import { plainText } from '../texts/tasks.ts';
import { writeNote } from '../writing/tasks.ts';
import { changeNotes, keepOwn, rewriteNote, styled } from './notes.ts';

const aCategory = object({ noteCategory: aNoteCategory.required() });

/** Adds a category to the meeting. After the meeting's end its note is written: soon by a model, or else at once. */
export async function createCategory(
  context: MeetingContext & Sends<typeof aCategory>,
): Promise<MeetingNote> {
  const { store, settings, meeting, body } = context;
  const { noteCategory } = await body(aCategory);
  const note: MeetingNote = { $id: newId(), manualNote: null, combinedNote: null, ...noteCategory };
  if (!isLive(meeting) && !settings.languageModel) {
    const text = await writeNote(context, note, teamTextsOf(store, meeting));
    note.combinedNote = text;
    rememberOwnTexts(store, meeting.$id, [[nameOfNote(note), text]]);
  }
  changeNotes(store, meeting.$id, (notes) => [...notes, note]);
  if (!isLive(meeting) && settings.languageModel) writeNewNotes(store, meeting.$id);
  return note;
}

type CategoryContext = MeetingContext<'{noteCategoryId}'>;

export async function updateCategory(context: CategoryContext & Sends<typeof aCategory>): Promise<void> {
  const { store, meeting, params, body } = context;
  const { noteCategory } = await body(aCategory);
  await rewriteNote(store, meeting.$id, params.noteCategoryId, async (note) => {
    const after = { ...note, ...noteCategory };
    const isAnother = note.manualOnly || (await plainText(note.prompt)) !== (await plainText(after.prompt));
    // Plain rules know less than the members who changed a note.
    const mayWrite =
      context.settings.languageModel ||
      isOwnText(store, meeting.$id, nameOfNote(note), note.combinedNote ?? '');
    if (mayWrite && !isLive(meeting) && !after.manualOnly && isAnother) {
      const combinedNote = await writeNote(context, after, teamTextsOf(store, meeting));
      rememberOwnTexts(store, meeting.$id, [promptOf(after)]);
      return keepOwn(store, meeting.$id, note, { ...after, combinedNote });
    }
    if (after.detailLevel === note.detailLevel) return after;
    return keepOwn(store, meeting.$id, note, await styled(context, after));
  });
}

export function deleteCategory({ store, meeting, params }: CategoryContext): void {
  changeNotes(store, meeting.$id, (notes) => notes.filter((note) => note.$id !== params.noteCategoryId));
}
