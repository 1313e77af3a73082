import { type DBSchema, openDB } from 'idb';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';

/** Which of a note's texts is written: the one typed during the meeting, or the one shown after it. */
export type TextKind = 'manualNote' | 'combinedNote';

/** A note with a text that is not saved yet. */
export interface Draft extends MeetingNote {
  /**
   * In whose place the text is typed: the one that the service had first, then those that were sent without an
   * answer, any of which it may have by now.
   */
  basis?: string[];
}

export interface Drafts {
  /** Notes whose text is not saved yet, by id. Whole, since a colleague may delete their category. */
  notes: Record<string, Draft>;
  /** The notes that took the place of deleted ones, by the deleted one's id. */
  successors: Record<string, string>;
}

/**
 * What a member typed into a meeting's notes and has not saved. It outlives the page, the session and a browser
 * that dies, and is the same in all windows. What is saved, the service knows.
 */
export type NoteDrafts = StoreApi<Drafts>;

/** A draft's place, which tells for which member and meeting it is, and its note. */
type Key = [place: string, noteId: string];

interface Schema extends DBSchema {
  drafts: { key: Key; value: Draft };
}

const places = new Map<string, NoteDrafts>();
const otherWindows = new BroadcastChannel('note-drafts');

async function openDatabase() {
  return openDB<Schema>('notes', 1, { upgrade: (created) => void created.createObjectStore('drafts') });
}

const database = openDatabase();

async function keep(key: Key, draft: Draft | undefined): Promise<void> {
  otherWindows.postMessage([key, draft]);
  try {
    const change = (await database).transaction('drafts', 'readwrite', { durability: 'strict' });
    void (draft ? change.store.put(draft, key) : change.store.delete(key));
    // The page may be closing; nothing more is waited for.
    change.commit();
    await change.done;
  } catch (error) {
    Logger.warn('A typed note is kept in memory only:', error);
  }
}

/** Another window or page has kept the draft already. */
let isTakingOver = false;

/** The drafts of one member and meeting, by a name of their own. */
export function noteDraftsOf(place: string): NoteDrafts {
  const known = places.get(place);
  if (known) return known;
  const drafts = createStore<Drafts>(() => ({ notes: {}, successors: {} }));
  drafts.subscribe(({ notes }, { notes: before }) => {
    if (isTakingOver) return;
    for (const noteId of new Set([...Object.keys(before), ...Object.keys(notes)])) {
      if (notes[noteId] !== before[noteId]) void keep([place, noteId], notes[noteId]);
    }
  });
  places.set(place, drafts);
  return drafts;
}

function takeOver([place, noteId]: Key, draft: Draft | undefined): void {
  isTakingOver = true;
  noteDraftsOf(place).setState(({ notes: { [noteId]: _, ...others } }) => ({
    // Earlier versions kept a single text as the basis.
    notes: draft ? { ...others, [noteId]: { ...draft, basis: [draft.basis ?? []].flat() } } : others,
  }));
  isTakingOver = false;
}

otherWindows.onmessage = ({ data: [key, draft] }: MessageEvent<[Key, Draft | undefined]>) =>
  takeOver(key, draft);

/** Whether there is a draft already, which is a later one than any that was kept. */
const isKnown = ([place, noteId]: Key) => Boolean(places.get(place)?.getState().notes[noteId]);

async function readKept(): Promise<void> {
  try {
    const { store } = (await database).transaction('drafts');
    const [keys, drafts] = await Promise.all([store.getAllKeys(), store.getAll()]);
    for (const [index, key] of keys.entries()) if (!isKnown(key)) takeOver(key, drafts[index]);
    await takeOverOlder();
  } catch (error) {
    Logger.warn('Typed notes are kept in memory only:', error);
  }
}

/** Earlier versions kept the drafts of each place in the local storage, under its name. */
async function takeOverOlder(): Promise<void> {
  for (const place of Object.keys(localStorage).filter((key) => /^(?:typed-notes|note-drafts)-/.test(key))) {
    for (const draft of Object.values(getLocalStorage<Record<string, Draft>>(place, {}))) {
      const key: Key = [place, draft.$id];
      if (isKnown(key)) continue;
      takeOver(key, draft);
      await keep(key, draft);
    }
    localStorage.removeItem(place);
  }
}

const LONGEST_READING_MS = 2000;

/**
 * Settles once the drafts of earlier pages are there, unless the browser's database doesn't answer. Whoever shows
 * notes waits for it first; were the module itself to wait, all others would be loaded in tiny pieces.
 */
export const draftsRead = Promise.race([
  readKept(),
  new Promise<void>((resolve) => setTimeout(resolve, LONGEST_READING_MS)),
]);

/** Where there are drafts. */
export const listDraftPlaces = (): string[] =>
  [...places].filter(([, drafts]) => hasDrafts(drafts.getState())).map(([place]) => place);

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

/** Keeps the text that a shown note has now. What its first draft is based on, the later ones are too. */
export function editNote(drafts: NoteDrafts, note: MeetingNote, kind: TextKind, text: string): void {
  drafts.setState(({ notes, successors }) => {
    const $id = successors[note.$id] ?? note.$id;
    const basis = notes[$id] ? notes[$id].basis : [note[kind] ?? ''];
    return { notes: { ...notes, [$id]: { ...note, $id, [kind]: text, basis } } };
  });
}

const MOST_UNANSWERED = 2;

/** Remembers a text that was sent without an answer. It may have arrived all the same. */
export function rememberUnanswered(drafts: NoteDrafts, noteId: string, text: string): void {
  drafts.setState(({ notes }) => {
    const draft = notes[noteId];
    if (!draft?.basis?.length || draft.basis.length > MOST_UNANSWERED || draft.basis.includes(text))
      return {};
    return { notes: { ...notes, [noteId]: { ...draft, basis: [...draft.basis, text] } } };
  });
}

/** Forgets a draft. */
export function dropDraft(drafts: NoteDrafts, noteId: string): void {
  drafts.setState(({ notes: { [noteId]: _, ...others } }) => ({ notes: others }));
}

/** Forgets a draft as it was saved. Words typed meanwhile stay, and take the place of the saved ones. */
export function dropSaved(drafts: NoteDrafts, saved: Draft, kind: TextKind): void {
  const text = saved[kind] ?? '';
  const draft = drafts.getState().notes[saved.$id];
  if (draft && (draft[kind] ?? '') !== text) {
    drafts.setState(({ notes }) => ({ notes: { ...notes, [saved.$id]: { ...draft, basis: [text] } } }));
  } else {
    dropDraft(drafts, saved.$id);
  }
}

/** Gives a draft to the note that takes the place of a deleted one, and what is typed there later. */
export function moveDraft(drafts: NoteDrafts, noteId: string, to: MeetingNote, kind: TextKind): void {
  drafts.setState(({ notes: { [noteId]: draft, ...others }, successors }) => ({
    notes: draft ? { ...others, [to.$id]: { ...draft, $id: to.$id, basis: [to[kind] ?? ''] } } : others,
    successors: { ...successors, [noteId]: to.$id },
  }));
}
