import { notifyManager } from '@tanstack/react-query';
import type { ApiResponse } from '../core/api/client.ts';
import { ServiceError } from '../core/api/errors.ts';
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
import {
  type Draft,
  dropSaved,
  moveDraft,
  type NoteDrafts,
  rememberUnanswered,
  type TextKind,
} from './note-drafts.ts';
import { createNoteCategory, updateMeetingNote } from './notes.ts';

/** The details as the service has them once it has saved a note. */
function withSaved({ data }: ApiResponse<MeetingDetails>, saved: MeetingNote, kind: TextKind) {
  const notes = data.meetingNotes ?? [];
  const isKnown = notes.some(({ $id }) => $id === saved.$id);
  const isPushDue = Boolean(data.meeting.externalContactId) && !data.meeting.private;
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

/**
 * A colleague has deleted the category or changed the meeting's type, but not the words that were typed here.
 * They go to the category of the same name that came since, or bring the old one back.
 */
async function findNewPlace(
  ids: MeetingIds,
  drafts: NoteDrafts,
  { $id, manualNote, combinedNote, basis, ...noteCategory }: Draft,
  kind: TextKind,
): Promise<Draft> {
  const details = await getMeetingDetails(ids);
  const isFree = (note: MeetingNote) => !hasText(note[kind] ?? '') && !drafts.getState().notes[note.$id];
  const sameName = details.data.meetingNotes?.filter(({ name }) => name === noteCategory.name);
  const place = sameName?.find(isFree) ?? (await createNoteCategory({ ...ids, noteCategory })).data;
  moveDraft(drafts, $id, place, kind);
  queryClient.setQueryData(meetingDetailsQuery(ids.teamId, ids.meetingId).queryKey, details);
  return { ...place, manualNote, combinedNote, basis: [place[kind] ?? ''] };
}

/** Saves a note's text as it stands in its draft, which is forgotten unless more was typed meanwhile. */
export async function saveDraft(
  ids: MeetingIds,
  drafts: NoteDrafts,
  draft: Draft,
  kind: TextKind,
): Promise<void> {
  const send = async (note: Draft) => {
    const text = note[kind] ?? '';
    const answer = await updateMeetingNote({
      ...ids,
      meetingNoteId: note.$id,
      [kind]: text,
      basis: note.basis,
    });
    return answer ?? note;
  };
  let sent = draft;
  let saved: MeetingNote;
  try {
    saved = await send(draft);
  } catch (error) {
    if (!(error instanceof ServiceError && error.status === 404)) {
      rememberUnanswered(drafts, draft.$id, draft[kind] ?? '');
      throw error;
    }
    if (!hasText(draft[kind] ?? '')) return dropSaved(drafts, draft, kind);
    sent = await findNewPlace(ids, drafts, draft, kind);
    saved = await send(sent);
  }
  const { queryKey } = meetingDetailsQuery(ids.teamId, ids.meetingId);
  queryClient.setQueryData(queryKey, (before) => before && withSaved(before, saved, kind));
  const meeting = queryClient.getQueryData(queryKey)?.data.meeting;
  // After the meeting, the service adds what was typed to the note that it has written.
  const isLate = kind === 'manualNote' && meeting !== undefined && !isLive(meeting);
  if (isLate || queryClient.isFetching({ queryKey })) {
    // A read that began earlier would bring the old text back, and a page's first one is not ended by the next.
    await queryClient.cancelQueries({ queryKey });
    void queryClient.invalidateQueries({ queryKey });
  }
  // Without its draft the editor shows the stored text, so the page has to hear of the new one first.
  await new Promise<void>((resolve) => notifyManager.schedule(resolve));
  dropSaved(drafts, sent, kind);
}
