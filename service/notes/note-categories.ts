import { object } from 'yup';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { aNoteCategory } from '../meeting-types/note-category.ts';
import { writeNewNotes } from '../meetings/due-texts.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { meetingContents } from '../meetings/meetings.ts';
import { newId } from '../server/ids.ts';
import { plainText } from '../writing/html.ts';
import { writeNote } from '../writing/write-note.ts';
import { changeNotes, keepOwn, rewriteNote, styled } from './notes.ts';

/** Adds a category to the meeting. When the meeting has ended, a model writes the note soon. */
export async function createCategory({
  store,
  settings,
  meeting,
  body,
}: MeetingContext): Promise<MeetingNote> {
  const { noteCategory } = await body(object({ noteCategory: aNoteCategory.required() }));
  const note: MeetingNote = { $id: newId(), manualNote: null, combinedNote: null, ...noteCategory };
  changeNotes(store, meeting.$id, (notes) => [...notes, note]);
  if (settings.languageModel && !isLive(meeting)) writeNewNotes(store, meeting.$id);
  return note;
}

type CategoryContext = MeetingContext<'{noteCategoryId}'>;

export async function updateCategory(context: CategoryContext): Promise<void> {
  const { store, meeting, params, body } = context;
  const { noteCategory } = await body(object({ noteCategory: aNoteCategory.required() }));
  await rewriteNote(store, meeting.$id, params.noteCategoryId, async (note) => {
    const after = { ...note, ...noteCategory };
    const isAnother = note.manualOnly || plainText(note.prompt) !== plainText(after.prompt);
    if (context.settings.languageModel && !isLive(meeting) && !after.manualOnly && isAnother) {
      const texts = store.get(meetingContents, meeting.$id)!;
      return keepOwn(store, meeting.$id, note, {
        ...after,
        combinedNote: await writeNote(context, after, texts),
      });
    }
    if (after.detailLevel === note.detailLevel) return after;
    return keepOwn(store, meeting.$id, note, await styled(context, after));
  });
}

export function deleteCategory({ store, meeting, params }: CategoryContext): void {
  changeNotes(store, meeting.$id, (notes) => notes.filter((note) => note.$id !== params.noteCategoryId));
}
