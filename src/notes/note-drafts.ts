import { notifyManager } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { ApiResponse } from '../core/api/client.ts';
import { isNotFound, isRefused } from '../core/api/errors.ts';
import { queryClient } from '../core/query-client.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import {
  getMeetingDetails,
  type MeetingDetails,
  type MeetingNote,
  meetingDetailsQuery,
} from '../meetings/meeting-details.ts';
import { isLive } from '../meetings/meeting-states.ts';
import { hasText } from '../ui/text.ts';
import { type Draft, draftStoreOf, hasDrafts, listDraftStores, otherWindows } from './draft-store.ts';
import { createNoteCategory, type SavedNote, updateMeetingNote } from './notes.ts';

/** The text of a note that is edited: the one typed during the meeting, or the one shown after it. */
type TextKind = 'manualNote' | 'combinedNote';

/** Name under which a member's drafts are kept. Another name would lose those of earlier versions. */
const storeName = (accountId: string, { teamId, meetingId }: MeetingIds, kind: TextKind) =>
  kind === 'manualNote'
    ? `typed-notes-${accountId}-${teamId}-${meetingId}`
    : `note-drafts-${accountId}-${meetingId}`;

/** The meetings in which a member has typed notes that are not saved yet. */
export function listTypedNotes(accountId: string): MeetingIds[] {
  const start = storeName(accountId, { teamId: '', meetingId: '' }, 'manualNote').slice(0, -1);
  return listDraftStores()
    .filter((name) => name.startsWith(start))
    .map((name) => {
      const [teamId = '', meetingId = ''] = name.slice(start.length).split('-');
      return { teamId, meetingId };
    });
}

// A note that another window has saved still has its earlier text here.
otherWindows.addEventListener('message', ({ data: [, draft] }) => {
  const [details] = meetingDetailsQuery('', '').queryKey;
  if (!draft) void queryClient.invalidateQueries({ queryKey: [details] });
});

const MOST_UNANSWERED = 2;

/** The texts that one member has typed into a meeting's notes and that the service doesn't have yet. */
export class NoteDrafts {
  readonly store: ReturnType<typeof draftStoreOf>;
  readonly #ids: MeetingIds;
  readonly #kind: TextKind;
  #isDisputed = false;

  constructor(accountId: string, ids: MeetingIds, kind: TextKind) {
    this.store = draftStoreOf(storeName(accountId, ids, kind));
    this.#ids = ids;
    this.#kind = kind;
  }

  get isEmpty(): boolean {
    return !hasDrafts(this.store.getState());
  }

  get texts(): string[] {
    return Object.values(this.store.getState().notes).map((draft) => draft[this.#kind] ?? '');
  }

  /** A note's text as the member sees it: the draft's or, without one, the stored one. */
  textOf(note: MeetingNote): string {
    return (this.store.getState().notes[note.$id] ?? note)[this.#kind] ?? '';
  }

  /** Keeps a note's new text until it is sent. Later drafts of the note have the same basis as the first. */
  keep(note: MeetingNote, text: string): void {
    this.store.setState(({ notes, successors }) => {
      const $id = successors[note.$id] ?? note.$id;
      const basis = notes[$id] ? notes[$id].basis : [note[this.#kind] ?? ''];
      return { notes: { ...notes, [$id]: { ...note, $id, [this.#kind]: text, basis } } };
    });
  }

  /**
   * Whether a note that was sent since the last call has both versions of some words now, because a colleague had
   * changed the same ones.
   */
  takeDispute(): boolean {
    const isDisputed = this.#isDisputed;
    this.#isDisputed = false;
    return isDisputed;
  }

  /** Forgets a note's draft. */
  drop(noteId: string): void {
    this.store.setState(({ notes: { [noteId]: _, ...others } }) => ({ notes: others }));
  }

  /** Forgets all drafts, in every window. */
  dropAll = (): void => this.store.setState({ notes: {} });

  /** Sends all drafts as they stand. Tries each of them, and rejects if one failed. */
  async send(): Promise<void> {
    const drafts = Object.values(this.store.getState().notes);
    const results = await Promise.allSettled(drafts.map((draft) => this.#save(draft)));
    const failure = results.find((result) => result.status === 'rejected');
    if (failure) throw failure.reason;
  }

  /** Saves a draft and forgets it, unless more was typed meanwhile. */
  async #save(draft: Draft): Promise<void> {
    const kind = this.#kind;
    let sent = draft;
    let saved: SavedNote;
    try {
      saved = await this.#post(draft);
    } catch (error) {
      if (!isNotFound(error)) {
        // A refused text has not arrived.
        if (!isRefused(error)) this.#rememberUnanswered(draft);
        throw error;
      }
      if (!hasText(draft[kind] ?? '')) return this.#dropSaved(draft);
      sent = await this.#moveToNewNote(draft);
      saved = await this.#post(sent);
    }
    const { queryKey } = meetingDetailsQuery(this.#ids.teamId, this.#ids.meetingId);
    queryClient.setQueryData(queryKey, (before) => before && withSaved(before, saved, kind));
    const meeting = queryClient.getQueryData(queryKey)?.data.meeting;
    // After the meeting, the service adds the typed text to the note that it has written.
    const isLate = kind === 'manualNote' && meeting !== undefined && !isLive(meeting);
    if (isLate || queryClient.isFetching({ queryKey })) {
      // A read that began earlier would bring the old text back, and a page's first one is not ended by the next.
      await queryClient.cancelQueries({ queryKey });
      void queryClient.invalidateQueries({ queryKey });
    }
    // Without its draft the editor shows the stored text, so the page must hear of the new one first.
    await new Promise<void>((resolve) => notifyManager.schedule(resolve));
    this.#dropSaved(sent);
    this.#isDisputed ||= saved.isDisputed ?? false;
  }

  /** Sends a draft's text. Returns the note as the service has it now. */
  async #post(draft: Draft): Promise<SavedNote> {
    const text = draft[this.#kind] ?? '';
    const request = { ...this.#ids, meetingNoteId: draft.$id, [this.#kind]: text, basis: draft.basis };
    return (await updateMeetingNote(request)) ?? draft;
  }

  /** Adds a text that got no answer to the draft's basis, since it may have arrived all the same. */
  #rememberUnanswered(sent: Draft): void {
    const text = sent[this.#kind] ?? '';
    this.store.setState(({ notes }) => {
      const draft = notes[sent.$id];
      if (!draft?.basis?.length || draft.basis.length > MOST_UNANSWERED || draft.basis.includes(text))
        return {};
      return { notes: { ...notes, [sent.$id]: { ...draft, basis: [...draft.basis, text] } } };
    });
  }

  /** Forgets a saved draft. If more was typed meanwhile, the draft stays, now based on the saved text. */
  #dropSaved(saved: Draft): void {
    const text = saved[this.#kind] ?? '';
    const draft = this.store.getState().notes[saved.$id];
    if (draft && (draft[this.#kind] ?? '') !== text) {
      this.store.setState(({ notes }) => ({ notes: { ...notes, [saved.$id]: { ...draft, basis: [text] } } }));
    } else {
      this.drop(saved.$id);
    }
  }

  /**
   * Moves the draft of a deleted note, since a colleague who deletes a category or changes the meeting's type must
   * not delete what is being typed. It goes to an empty note of the same name or, without one, brings the category
   * back. Returns the draft as it is to be sent there.
   */
  async #moveToNewNote(deleted: Draft): Promise<Draft> {
    const { $id, manualNote, combinedNote, basis: _, ...noteCategory } = deleted;
    const details = await getMeetingDetails(this.#ids);
    const drafts = this.store.getState().notes;
    const isFree = (note: MeetingNote) => !hasText(note[this.#kind] ?? '') && !drafts[note.$id];
    const sameName = details.data.meetingNotes?.filter(({ name }) => name === noteCategory.name);
    const note = sameName?.find(isFree) ?? (await createNoteCategory({ ...this.#ids, noteCategory })).data;
    const basis = [note[this.#kind] ?? ''];
    this.store.setState(({ notes: { [$id]: draft, ...others }, successors }) => ({
      notes: draft ? { ...others, [note.$id]: { ...draft, $id: note.$id, basis } } : others,
      successors: { ...successors, [$id]: note.$id },
    }));
    const { queryKey } = meetingDetailsQuery(this.#ids.teamId, this.#ids.meetingId);
    queryClient.setQueryData(queryKey, details);
    return { ...note, manualNote, combinedNote, basis };
  }
}

/** The meeting's details as the service has them once it has saved a note. */
function withSaved({ data }: ApiResponse<MeetingDetails>, saved: MeetingNote, kind: TextKind) {
  const notes = data.meetingNotes ?? [];
  const isKnown = notes.some(({ $id }) => $id === saved.$id);
  const { externalContactId, private: isPrivate } = data.meeting;
  const isPushDue = Boolean(externalContactId) && !isPrivate;
  return {
    data: {
      ...data,
      meetingNotes: isKnown
        ? notes.map((note) => (note.$id === saved.$id ? { ...note, [kind]: saved[kind] } : note))
        : [...notes, saved],
      isPushDue: kind === 'combinedNote' ? isPushDue : data.isPushDue,
    },
  };
}

/** A note's text as the member sees it. */
export const useNoteText = (drafts: NoteDrafts, note: MeetingNote) =>
  useStore(drafts.store, () => drafts.textOf(note));

export const useHasDraft = (drafts: NoteDrafts, note: MeetingNote) =>
  useStore(drafts.store, ({ notes }) => note.$id in notes);

export const useHasDrafts = (drafts: NoteDrafts) => useStore(drafts.store, hasDrafts);

/** The stored notes, and those that a colleague has deleted while the member was typing into them. */
export function useShownNotes(stored: MeetingNote[], drafts: NoteDrafts): MeetingNote[] {
  const deleted = useStore(
    drafts.store,
    useShallow(({ notes }) =>
      Object.values(notes).filter((draft) => !stored.some(({ $id }) => $id === draft.$id)),
    ),
  );
  return [...stored, ...deleted];
}
