import { EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote, MeetingScript } from '../../src/meetings/meeting-details.ts';
import { newId } from '../server/ids.ts';
import type { Store } from '../server/store.ts';
import { meetingTypes } from './meeting-types.ts';

const GENERAL_CATEGORY = { ...EMPTY_CATEGORY, name: 'General' };

/**
 * Script and note categories that a meeting gets from its type. Notes keep their text where the new type has
 * the same category. Other notes with text follow after these.
 */
export function contentsOfType(
  store: Store,
  meetingTypeId: string | null,
  notes: MeetingNote[] = [],
): { meetingScript: MeetingScript | null; meetingNotes: MeetingNote[] } {
  const type = meetingTypeId ? store.get(meetingTypes, meetingTypeId) : undefined;
  const categories = type?.noteTemplate?.categories.length
    ? type.noteTemplate.categories
    : [GENERAL_CATEGORY];
  const others = [...notes];
  const meetingNotes = categories.map((category): MeetingNote => {
    const place = others.findIndex((note) => note.name === category.name);
    const [before] = place < 0 ? [] : others.splice(place, 1);
    return { $id: newId(), manualNote: null, combinedNote: null, ...before, ...category };
  });
  const written = others.filter((note) => note.manualNote || note.combinedNote);
  return {
    meetingScript: type?.script?.pages.length ? { pages: type.script.pages } : null,
    meetingNotes: [...meetingNotes, ...written],
  };
}
