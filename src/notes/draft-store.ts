import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';
import { guardPage, whileNeeded } from '../ui/typed-text/page-guard.ts';

/** A note with a text that is not saved yet. */
export interface Draft extends MeetingNote {
  /**
   * Texts, one of which the service has now: the one that the member began to edit, then those that were sent
   * without an answer.
   */
  basis?: string[];
}

interface Drafts {
  /** Drafts by the note's id. They hold the whole note, since a colleague may delete its category. */
  notes: Record<string, Draft>;
  /** Ids of the notes that replace deleted ones, by the deleted one's id. */
  successors: Record<string, string>;
}

/**
 * Drafts of one member and meeting. They are the same in all windows, and outlive the page, the session and a
 * crash of the browser.
 */
type DraftStore = StoreApi<Drafts>;

/** Key of a draft in the browser's database; the store's name tells the member and the meeting. */
type Key = [storeName: string, noteId: string];

interface Schema extends DBSchema {
  drafts: { key: Key; value: Draft };
}

const stores = new Map<string, DraftStore>();
/** Tells the other windows of each draft that is kept or, once it was saved, dropped. */
export const otherWindows = new BroadcastChannel('note-drafts');

let opened: Promise<IDBPDatabase<Schema>> | undefined;

/** Opens the browser's database, also again after the browser has closed it, as it does on a full disk. */
function openDatabase(): Promise<IDBPDatabase<Schema>> {
  const forget = () => {
    opened = undefined;
  };
  const open = async () =>
    openDB<Schema>('notes', 1, {
      upgrade: (created) => void created.createObjectStore('drafts'),
      terminated: forget,
    });
  if (!opened) {
    opened = open();
    opened.catch(forget);
  }
  return opened;
}

/** Latest changes that the database doesn't have yet, by the drafts' keys. */
const waiting = new Map<string, [key: Key, draft: Draft | undefined]>();
let hasRoom = true;

/** Whether all that was typed outlives the window. Where the browser has no room for it, the window alone has it. */
export const areDraftsKept = (): boolean => hasRoom || ![...waiting.values()].some(([, draft]) => draft);

/** Has closing the window ask first. */
const keepPage = whileNeeded(guardPage);

/** Passes a change of a draft on to the other windows and the browser's database, with those that had no room before. */
async function passOn(key: Key, draft: Draft | undefined): Promise<void> {
  otherWindows.postMessage([key, draft]);
  waiting.set(key.join(), [key, draft]);
  const changes = [...waiting];
  try {
    const change = (await openDatabase()).transaction('drafts', 'readwrite', { durability: 'strict' });
    for (const [, [one, text]] of changes)
      void (text ? change.store.put(text, one) : change.store.delete(one));
    // Committed at once, since the page may be closing.
    change.commit();
    await change.done;
    for (const [id, kept] of changes) if (waiting.get(id) === kept) waiting.delete(id);
    hasRoom = true;
  } catch (error) {
    Logger.warn('A typed note is kept in this window only:', error);
    hasRoom = false;
  }
  keepPage(!areDraftsKept());
}

/** Whether the current change comes from another window or the database, so that it isn't passed on again. */
let isTakingOver = false;

/** The drafts that are kept under a name. */
export function draftStoreOf(name: string): DraftStore {
  const known = stores.get(name);
  if (known) return known;
  const store = createStore<Drafts>(() => ({ notes: {}, successors: {} }));
  store.subscribe(({ notes }, { notes: before }) => {
    if (isTakingOver) return;
    for (const noteId of new Set([...Object.keys(before), ...Object.keys(notes)])) {
      if (notes[noteId] !== before[noteId]) void passOn([name, noteId], notes[noteId]);
    }
  });
  stores.set(name, store);
  return store;
}

function takeOver([name, noteId]: Key, draft: Draft | undefined): void {
  isTakingOver = true;
  draftStoreOf(name).setState(({ notes: { [noteId]: _, ...others } }) => ({
    // Earlier versions kept a single text as the basis.
    notes: draft ? { ...others, [noteId]: { ...draft, basis: [draft.basis ?? []].flat() } } : others,
  }));
  isTakingOver = false;
}

otherWindows.onmessage = ({ data: [key, draft] }: MessageEvent<[Key, Draft | undefined]>) =>
  takeOver(key, draft);

/** Whether this page has a draft of the note, which is then later than any kept one. */
const isKnown = ([name, noteId]: Key) => Boolean(stores.get(name)?.getState().notes[noteId]);

async function readKept(): Promise<void> {
  try {
    const { store } = (await openDatabase()).transaction('drafts');
    const [keys, drafts] = await Promise.all([store.getAllKeys(), store.getAll()]);
    for (const [index, key] of keys.entries()) if (!isKnown(key)) takeOver(key, drafts[index]);
    await takeOverOlder();
  } catch (error) {
    Logger.warn('Typed notes are kept in memory only:', error);
  }
}

/** Takes over drafts of earlier versions, which kept them in the local storage under the store's name. */
async function takeOverOlder(): Promise<void> {
  for (const name of Object.keys(localStorage).filter((key) => /^(?:typed-notes|note-drafts)-/.test(key))) {
    for (const draft of Object.values(getLocalStorage<Record<string, Draft>>(name, {}))) {
      const key: Key = [name, draft.$id];
      if (isKnown(key)) continue;
      takeOver(key, draft);
      await passOn(key, draft);
    }
    if (areDraftsKept()) localStorage.removeItem(name);
  }
}

/** Settles once the drafts of earlier pages are there, however long the browser's database takes. */
export const allDraftsRead = readKept();

const LONGEST_READING_MS = 2000;

/**
 * Settles once the drafts of earlier pages are there, or after two seconds if the browser's database doesn't
 * answer. Screens with notes wait for it before they open. A top-level await here would do that for them, but
 * makes the build split all other scripts into tiny files.
 */
export const draftsRead = Promise.race([
  allDraftsRead,
  new Promise<void>((resolve) => setTimeout(resolve, LONGEST_READING_MS)),
]);

/** Names of the stores that hold drafts. */
export const listDraftStores = (): string[] =>
  [...stores].filter(([, store]) => hasDrafts(store.getState())).map(([name]) => name);

export const hasDrafts = ({ notes }: Drafts) => Object.keys(notes).length > 0;
