import { createJSONStorage, persist } from 'zustand/middleware';
import { createStore, type StoreApi } from 'zustand/vanilla';

interface Drafts {
  /** HTML by the note's id: what was typed and is not saved yet. */
  texts: Record<string, string>;
  /** Something was typed since the notes were last pushed. */
  isEdited: boolean;
}

export type NoteDrafts = StoreApi<Drafts>;

/** What a member typed into a meeting's notes. It outlives a reload and a visit to another page. */
export function createNoteDrafts(meetingId: string): NoteDrafts {
  const storage = createJSONStorage<Drafts>(() => sessionStorage);
  return createStore<Drafts>()(
    persist((): Drafts => ({ texts: {}, isEdited: false }), { name: `note-drafts-${meetingId}`, storage }),
  );
}

export function editNote(drafts: NoteDrafts, noteId: string, text: string): void {
  drafts.setState(({ texts }) => ({ texts: { ...texts, [noteId]: text }, isEdited: true }));
}

/** Only what was sent counts as saved: words typed meanwhile stay a draft. */
export function markSaved(drafts: NoteDrafts, noteId: string, sent: string): void {
  drafts.setState(({ texts: { [noteId]: latest, ...others } }) => ({
    texts: latest === undefined || latest === sent ? others : { ...others, [noteId]: latest },
  }));
}

/** The service rewrote the notes, so what was pushed before is no longer up to date. */
export function markChanged(drafts: NoteDrafts): void {
  drafts.setState({ isEdited: true });
}

export function markPushed(drafts: NoteDrafts): void {
  drafts.setState(({ texts }) => ({ isEdited: Object.keys(texts).length > 0 }));
}
