import { array, number, object, string } from 'yup';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { MeetingCall } from '../meetings/meeting-access.ts';
import { meetingContents } from '../meetings/meetings.ts';
import { sendMail } from '../server/mail.ts';
import { Refusal } from '../server/refusal.ts';
import type { Store } from '../server/store.ts';
import { addLateWords, BULLETS, PARAGRAPH, plainText, restyle, rewrite } from './note-styles.ts';

/** Changes a meeting's notes as they are stored by now. */
export function changeNotes(
  store: Store,
  meetingId: string,
  change: (notes: MeetingNote[]) => MeetingNote[],
): void {
  store.update(meetingContents, meetingId, ({ meetingNotes }) => ({
    meetingNotes: change(meetingNotes ?? []),
  }));
}

/** Changes the one note with this id. */
export function changeNote(
  store: Store,
  meetingId: string,
  noteId: string,
  change: (note: MeetingNote) => MeetingNote,
): void {
  changeNotes(store, meetingId, (notes) => {
    if (!notes.some(({ $id }) => $id === noteId)) throw new Refusal(404, 'note_not_found');
    return notes.map((note) => (note.$id === noteId ? change(note) : note));
  });
}

/** Changes the text of one note; a field that is not sent stays as it is. */
export async function updateNote({
  store,
  meeting,
  params,
  body,
}: MeetingCall<'{meetingNoteId}'>): Promise<void> {
  const changes = await body(object({ manualNote: string(), combinedNote: string() }));
  changeNote(store, meeting.$id, params.meetingNoteId, (note) => {
    const isLate = !isLive(meeting) && changes.manualNote !== undefined;
    const combinedNote = isLate ? addLateWords(note, changes.manualNote ?? '') : note.combinedNote;
    return { ...note, combinedNote, ...changes };
  });
}

/** Gives a note the style of its detail level. What a member typed by hand alone keeps its form. */
export const styled = (note: MeetingNote): MeetingNote =>
  note.manualOnly ? note : { ...note, combinedNote: restyle(note.combinedNote ?? '', note.detailLevel) };

export async function changeDetailLevel({ store, meeting, body }: MeetingCall): Promise<void> {
  const { detailLevel } = await body(
    object({ detailLevel: number().oneOf([BULLETS, PARAGRAPH]).required() }),
  );
  changeNotes(store, meeting.$id, (notes) => notes.map((note) => styled({ ...note, detailLevel })));
}

/** Answers with the given notes rewritten; a member decides whether they are stored. */
export async function rewriteNotes({ body }: MeetingCall): Promise<{ name: string; note: string }[]> {
  const { noteCategories, prompt } = await body(
    object({
      noteCategories: array(
        object({ name: string().defined(), note: string().defined() }).required(),
      ).required(),
      prompt: string().trim().required().max(255),
    }),
  );
  return noteCategories.map(({ name, note }) => {
    const rewritten = rewrite(note, prompt);
    if (rewritten === undefined) throw new Refusal(422, 'prompt_not_understood');
    return { name, note: rewritten };
  });
}

/** Sends the written notes to the caller. */
export function mailNotes({ store, caller, meeting }: MeetingCall): void {
  if (meeting.private) throw new Refusal(403, 'forbidden');
  const notes = store.get(meetingContents, meeting.$id)?.meetingNotes ?? [];
  const written = notes.filter(({ combinedNote }) => combinedNote);
  sendMail(store, {
    to: caller.account.email,
    subject: `Notes: ${meeting.description}`,
    text: written.map(({ name, combinedNote }) => `${name}\n${plainText(combinedNote ?? '')}`).join('\n\n'),
  });
}
