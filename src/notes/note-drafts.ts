import { useStore } from 'zustand';
import { persist } from 'zustand/middleware';
import { useShallow } from 'zustand/react/shallow';
import { createStore } from 'zustand/vanilla';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';

/** A note with a text that is not saved yet. */
export interface Draft extends MeetingNote {
  /** The stored text that the typed one takes the place of. */
  basis?: string;
}

type Notes = Record<string, Draft>;

export interface Drafts {
  /** Notes whose text is not saved yet, by id. Whole, since a colleague may delete their category. */
  notes: Notes;
  /** The notes that took the place of deleted ones, by the deleted one's id. */
  successors: Record<string, string>;
}

/**
 * What a member typed into a meeting's notes and has not saved. It outlives the page and the session. The
 * name tells for which member and meeting it is. What is saved, the service knows.
 */
export function createNoteDrafts(name: string) {
  return createStore<Drafts>()(
    persist((): Drafts => ({ notes: {}, successors: {} }), {
      name,
      partialize: ({ notes }) => ({ notes }),
      storage: {
        getItem: (key) => ({ state: { notes: getLocalStorage<Notes>(key, {}) } }),
        setItem: (key, { state: { notes } }) =>
          setLocalStorage(key, Object.keys(notes).length > 0 ? notes : undefined),
        removeItem: (key) => setLocalStorage(key, undefined),
      },
    }),
  );
}

export type NoteDrafts = ReturnType<typeof createNoteDrafts>;

/** Takes over what the member types on the same meeting in another window. Gives the function that ends it. */
export function followOtherWindows(drafts: NoteDrafts): () => void {
  const follow = ({ key }: StorageEvent) => {
    if (key === drafts.persist.getOptions().name) void drafts.persist.rehydrate();
  };
  window.addEventListener('storage', follow);
  return () => window.removeEventListener('storage', follow);
}

export const hasDrafts = ({ notes }: Drafts) => Object.keys(notes).length > 0;

/** A note as its member sees it. */
export const currentNote = ({ notes }: Drafts, note: MeetingNote) => notes[note.$id] ?? note;

/** A note's text as the editors of the review show it. */
export const currentText = (drafts: Drafts, note: MeetingNote) =>
  currentNote(drafts, note).combinedNote ?? '';

/** The stored notes, and those that a colleague has deleted while there were unsaved words in them. */
export function useShownNotes(stored: MeetingNote[], drafts: NoteDrafts): MeetingNote[] {
  const deleted = useStore(
    drafts,
    useShallow(({ notes }) =>
      Object.values(notes).filter((draft) => !stored.some(({ $id }) => $id === draft.$id)),
    ),
  );
  return [...stored, ...deleted];
}

/** Keeps a note with the text that it has now. What its first draft is based on, the later ones are too. */
export function editNote(drafts: NoteDrafts, note: Draft): void {
  drafts.setState(({ notes, successors }) => {
    const $id = successors[note.$id] ?? note.$id;
    const basis = notes[$id]?.basis ?? note.basis;
    return { notes: { ...notes, [$id]: { ...note, $id, basis } } };
  });
}

/**
 * Forgets a draft; given the saved note, only if its text is still the latest: words typed meanwhile stay, and
 * are based on the saved ones.
 */
export function dropDraft(drafts: NoteDrafts, noteId: string, saved?: MeetingNote): void {
  drafts.setState(({ notes: { [noteId]: draft, ...others } }) => {
    if (!draft) return {};
    const isLatest =
      !saved || (draft.manualNote === saved.manualNote && draft.combinedNote === saved.combinedNote);
    if (isLatest) return { notes: others };
    return { notes: { ...others, [noteId]: { ...draft, basis: saved.manualNote ?? '' } } };
  });
}

/** Gives a draft to the note that takes the place of a deleted one, and what is typed there later. */
export function moveDraft(drafts: NoteDrafts, noteId: string, newId: string): void {
  drafts.setState(({ notes: { [noteId]: draft, ...others }, successors }) => ({
    notes: draft ? { ...others, [newId]: { ...draft, $id: newId } } : others,
    successors: { ...successors, [noteId]: newId },
  }));
}
