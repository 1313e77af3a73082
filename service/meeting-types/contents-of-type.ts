import { isDeepStrictEqual } from 'node:util';
import { EMPTY_CATEGORY, type NoteCategoryTemplate } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote, MeetingScript } from '../../src/meetings/meeting-details.ts';
import { hasText } from '../../src/ui/text.ts';
import { newId } from '../server/ids.ts';
import type { Store } from '../server/store.ts';
import { saysNothing } from '../writing/reading/empty-notes.ts';
import { meetingTypes } from './meeting-types.ts';

const GENERAL_CATEGORY = { ...EMPTY_CATEGORY, name: 'General' };

/** What a meeting has of its types, and what its members have made of it. */
export interface TypeContents {
  meetingScript: MeetingScript | null;
  meetingNotes: MeetingNote[];
  /** The note categories as the types gave them. The members have changed whatever differs in the meeting's notes. */
  givenCategories: NoteCategoryTemplate[];
}

interface Before extends Partial<Pick<TypeContents, 'meetingNotes' | 'givenCategories'>> {
  noteStyle?: number;
  /** Whether a note is still as the service wrote it. */
  isOwn?: (note: MeetingNote) => boolean;
}

const isNamed = (name: string) => (one: NoteCategoryTemplate) => one.name === name;

/** Parts of a note's category that members have changed. All of a category that they have added is theirs. */
function changesOf(note: MeetingNote, given?: NoteCategoryTemplate): Partial<NoteCategoryTemplate> {
  const { name, prompt, detailLevel, manualOnly, externalFieldIds } = note;
  const category = { name, prompt, detailLevel, manualOnly, externalFieldIds };
  const changed = Object.entries(category).filter(
    ([part, value]) => !isDeepStrictEqual(value, given?.[part as keyof NoteCategoryTemplate]),
  );
  return Object.fromEntries(changed);
}

const isWritten = ({ manualNote, combinedNote }: MeetingNote) =>
  hasText(manualNote ?? '') || (hasText(combinedNote ?? '') && !saysNothing(combinedNote));

/**
 * Script and note categories that a meeting gets from its type. What members have added, changed, removed or written
 * under an earlier type stays as they left it; the rest of that type goes, and with it what the service wrote.
 */
export function contentsOfType(
  store: Store,
  meetingTypeId: string | null,
  { meetingNotes: notes = [], givenCategories: given = notes, noteStyle, isOwn = () => false }: Before = {},
): TypeContents {
  const type = meetingTypeId ? store.get(meetingTypes, meetingTypeId) : undefined;
  const categories = type?.noteTemplate?.categories.length
    ? type.noteTemplate.categories
    : [GENERAL_CATEGORY];
  const others = [...notes];
  const meetingNotes = categories.flatMap((category): MeetingNote[] => {
    const before = given.find(isNamed(category.name));
    const place = others.findIndex(isNamed(category.name));
    if (place >= 0) {
      const [note] = others.splice(place, 1) as [MeetingNote];
      // The new prompt may find what the earlier one didn't.
      const combinedNote = saysNothing(note.combinedNote) ? null : note.combinedNote;
      return [{ ...note, ...category, ...changesOf(note, before), combinedNote }];
    }
    // Members have removed or renamed it.
    if (before) return [];
    const detailLevel = noteStyle ?? category.detailLevel;
    return [{ $id: newId(), manualNote: null, combinedNote: null, ...category, detailLevel }];
  });
  const isKept = (note: MeetingNote) => {
    const { detailLevel: _, ...changes } = changesOf(note, given.find(isNamed(note.name)));
    return isWritten(note) || Object.keys(changes).length > 0;
  };
  const left = others.map((note) => (isOwn(note) ? { ...note, combinedNote: note.manualNote } : note));
  const gone = left.filter((note) => !isKept(note));
  const isOver = ({ name }: NoteCategoryTemplate) => [...categories, ...gone].some(isNamed(name));
  return {
    meetingScript: type?.script?.pages.length ? { pages: type.script.pages } : null,
    meetingNotes: [...meetingNotes, ...left.filter(isKept)],
    givenCategories: [...categories, ...given.filter((category) => !isOver(category))],
  };
}
