import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import type { NoteCategoryTemplate } from '../meeting-types/note-category.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { detailsKeys, getMeetingDetails, type MeetingNote } from '../meetings/meeting-details.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { joinChanges } from '../ui/typed-text/join-changes.ts';
import type { NoteDrafts } from './note-drafts.ts';

const { functions, notes, noteCategories } = endpoints.v1.teams.meetings;

interface NoteTexts {
  /** The note's id. */
  meetingNoteId: string;
  /** HTML; a text that is left out stays as it is. */
  manualNote?: string;
  combinedNote?: string;
  /**
   * The earlier texts that the member edited. If the stored text is another by now, the service merges it
   * with the new one; without a basis it overwrites.
   */
  basis?: string[];
}

export interface SavedNote extends MeetingNote {
  /** Whether a colleague has changed the same words meanwhile, so that both versions stand in the text. */
  isDisputed?: boolean;
}

/** Stores a note's texts. Returns the note as it is stored afterwards, if the service tells it. */
export async function updateMeetingNote({
  teamId,
  meetingId,
  meetingNoteId,
  ...texts
}: MeetingIds & NoteTexts): Promise<SavedNote | undefined> {
  const path = notes.updateNote(teamId, meetingId, meetingNoteId);
  return (await instance.post(path, texts)).data?.data;
}

export async function createNoteCategory({
  teamId,
  meetingId,
  noteCategory,
}: MeetingIds & { noteCategory: NoteCategoryTemplate }) {
  const path = noteCategories.createNoteCategory(teamId, meetingId);
  return (await instance.post(path, { noteCategory })).data;
}

/** Lets the service rewrite all notes of a meeting in another style. */
async function changeNoteDetailLevel({
  teamId,
  meetingId,
  detailLevel,
}: MeetingIds & { detailLevel: number }): Promise<void> {
  await instance.post(functions.changeNoteDetailLevel(teamId, meetingId), { detailLevel });
}

/** Sends the saved notes to the meeting's record in the connected system. */
export async function pushDealNotes({ teamId, meetingId }: MeetingIds): Promise<void> {
  await instance.post(functions.pushDealNotes(teamId, meetingId));
}

/** Says that notes stay here until their first line is deleted, as an earlier version has marked some; empty without such notes. */
export const tellWaiting = (meetingNotes: MeetingNote[] | null | undefined): string =>
  meetingNotes?.some(({ combinedNote }) => combinedNote?.includes('until you delete this line:'))
    ? 'Notes whose first line says so stay here until you delete that line.'
    : '';

/** E-mails the saved notes to the signed-in member. */
async function emailMeetingNote({ teamId, meetingId }: MeetingIds): Promise<void> {
  await instance.post(notes.emailNote(teamId, meetingId));
}

interface CategoryIds extends MeetingIds {
  /** The note's id. */
  noteCategoryId: string;
}

async function deleteNoteCategory({ teamId, meetingId, noteCategoryId }: CategoryIds): Promise<void> {
  await instance.delete(noteCategories.deleteNoteCategory(teamId, meetingId, noteCategoryId));
}

const templateOf = ({ name, prompt, detailLevel, manualOnly, externalFieldIds }: MeetingNote) => ({
  name,
  prompt: prompt ?? '',
  detailLevel,
  manualOnly,
  externalFieldIds,
});

interface CategoryChange extends MeetingIds {
  /** The category as it was when editing began. */
  opened: MeetingNote;
  noteCategory: NoteCategoryTemplate;
}

/**
 * Changes a category. The service stores it as a whole, so it is read again just before: a colleague may have
 * changed other fields.
 */
async function updateNoteCategory(
  { opened, noteCategory, ...ids }: CategoryChange,
  refusal?: ChangedMeanwhile,
): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { data } = await getMeetingDetails(ids);
    const now = data.meetingNotes?.find(({ $id }) => $id === opened.$id) ?? opened;
    const joined = joinChanges(templateOf(opened), noteCategory, templateOf(now), refusal);
    const path = noteCategories.updateNoteCategory(ids.teamId, ids.meetingId, opened.$id);
    await instance.patch(path, { noteCategory: joined }, unlessOvertaken);
  });
}

export interface NoteText {
  name: string;
  /** The note's text as HTML. */
  note: string;
}

/** Lets the service rewrite notes according to a prompt. Nothing is saved. */
async function regenerateExistingNoteCategories({
  teamId,
  meetingId,
  ...request
}: MeetingIds & { noteCategories: NoteText[]; prompt: string }) {
  const path = noteCategories.regenerateExistingNoteCategories(teamId, meetingId);
  return (await instance.post(path, request)).data;
}

export const useCreateNoteCategory = (success = 'Category added successfully') =>
  useChange(createNoteCategory, { success, refresh: detailsKeys });

export const useChangeNoteDetailLevel = () =>
  useChange(changeNoteDetailLevel, { success: 'Note detail level changed', refresh: detailsKeys });

/** Deletes a category, with the drafts typed into its note. */
export const useDeleteNoteCategory = (drafts: NoteDrafts) =>
  useChange(
    async (category: CategoryIds) => {
      await deleteNoteCategory(category);
      drafts.drop(category.noteCategoryId);
    },
    { success: 'Category deleted successfully', refresh: detailsKeys },
  );

export const useUpdateNoteCategory = () =>
  useChange(updateNoteCategory, { success: 'Successfully updated', refresh: detailsKeys });

export const useEmailMeetingNote = () =>
  useChange(emailMeetingNote, { success: 'Notes emailed successfully' });

/** Rewrites notes. Failures are left to the calling dialog to report. */
export const useRegenerateExistingNoteCategories = () =>
  useChange(regenerateExistingNoteCategories, { showsError: true });
