import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { ServiceError } from '../core/api/errors.ts';
import { handOverPendingEdits, hasPendingEdits } from '../ui/pending-edits.ts';

interface NoteAddress {
  teamId: string;
  meetingId: string;
  /** The note's id. */
  meetingNoteId: string;
}

/** HTML; a text that is left out stays as it is. */
export interface NoteTexts {
  manualNote?: string;
  combinedNote?: string;
}

export async function updateMeetingNote({
  teamId,
  meetingId,
  meetingNoteId,
  ...texts
}: NoteAddress & NoteTexts): Promise<void> {
  await instance.post(endpoints.v1.teams.meetings.notes.updateNote(teamId, meetingId, meetingNoteId), texts);
}

interface Unsaved extends NoteAddress {
  manualNote: string;
}

/** The latest text of each note that the service doesn't have yet, and the saves under way. */
const unsaved = new Map<string, Unsaved>();
const saving = new Map<string, Promise<void>>();

/** A text that was typed on this page and is not saved yet. */
export const getUnsavedText = (meetingNoteId: string) => unsaved.get(meetingNoteId)?.manualNote;

const isRefused = (error: unknown) =>
  error instanceof ServiceError && error.status !== undefined && error.status < 500;

async function saveLatest(meetingNoteId: string): Promise<void> {
  for (let note = unsaved.get(meetingNoteId); note; note = unsaved.get(meetingNoteId)) {
    try {
      await updateMeetingNote(note);
    } catch (error) {
      // Asking again can't help, as when a colleague has removed the category.
      if (isRefused(error) && unsaved.get(meetingNoteId) === note) unsaved.delete(meetingNoteId);
      throw error;
    }
    if (unsaved.get(meetingNoteId) === note) unsaved.delete(meetingNoteId);
  }
}

/** One save of a note runs at a time; texts typed meanwhile follow as one, the latest. */
function save(meetingNoteId: string): Promise<void> {
  const running =
    saving.get(meetingNoteId) ?? saveLatest(meetingNoteId).finally(() => saving.delete(meetingNoteId));
  saving.set(meetingNoteId, running);
  return running;
}

/** Saves what was typed for a note. When it fails, the text is kept and saved with the next one. */
export function saveTypedNote(note: Unsaved): Promise<void> {
  unsaved.set(note.meetingNoteId, note);
  return save(note.meetingNoteId);
}

/** Settles once every word typed for the meeting is saved. Fails when one can't be saved now. */
export async function finishNotes(meetingId: string): Promise<void> {
  handOverPendingEdits();
  const notes = [...unsaved.values()].filter((note) => note.meetingId === meetingId);
  await Promise.all(notes.map(({ meetingNoteId }) => save(meetingNoteId)));
}

globalThis.addEventListener?.('beforeunload', (event) => {
  if (!hasPendingEdits() && unsaved.size === 0) return;
  handOverPendingEdits();
  event.preventDefault();
});

// Words that were typed while the network was away are saved as soon as it is back.
globalThis.addEventListener?.('online', () => {
  for (const meetingNoteId of unsaved.keys()) save(meetingNoteId).catch(() => {});
});
