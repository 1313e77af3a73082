import { persist } from 'zustand/middleware';
import { createStore } from 'zustand/vanilla';
import type { MeetingNote } from '../dashboard/meeting-details.ts';
import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';

type Notes = Record<string, MeetingNote>;

export interface Drafts {
  /** Notes whose text is not saved yet, by id. Whole, since a colleague may delete their category. */
  notes: Notes;
}

/**
 * What a member typed into a meeting's notes and has not saved. It outlives the page and the session, for
 * this member alone. What is saved and what the linked record has, the service knows.
 */
export function createNoteDrafts(accountId: string, meetingId: string) {
  return createStore<Drafts>()(
    persist((): Drafts => ({ notes: {} }), {
      name: `note-drafts-${accountId}-${meetingId}`,
      storage: {
        getItem: (name) => ({ state: { notes: getLocalStorage<Notes>(name, {}) } }),
        setItem: (name, { state: { notes } }) =>
          setLocalStorage(name, Object.keys(notes).length > 0 ? notes : undefined),
        removeItem: (name) => setLocalStorage(name, undefined),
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

/** A note's text as its editor shows it. */
export const currentText = ({ notes }: Drafts, note: MeetingNote) =>
  (notes[note.$id] ?? note).combinedNote ?? '';

export function editNote(drafts: NoteDrafts, note: MeetingNote, combinedNote: string): void {
  drafts.setState(({ notes }) => ({ notes: { ...notes, [note.$id]: { ...note, combinedNote } } }));
}

/** Forgets a draft; with a text, only if it is still the latest: words typed meanwhile stay. */
export function dropDraft(drafts: NoteDrafts, noteId: string, saved?: string | null): void {
  drafts.setState(({ notes: { [noteId]: draft, ...others } }) =>
    draft && (saved === undefined || draft.combinedNote === saved) ? { notes: others } : {},
  );
}

/** Gives a draft to the note that takes the place of a deleted one. */
export function moveDraft(drafts: NoteDrafts, noteId: string, newId: string): void {
  drafts.setState(({ notes: { [noteId]: draft, ...others } }) =>
    draft ? { notes: { ...others, [newId]: { ...draft, $id: newId } } } : {},
  );
}
