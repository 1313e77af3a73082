import { array, boolean, number, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { sendMail } from '../mail.ts';
import { meetingOf } from '../meeting-access.ts';
import { meetingContents, meetings, recordings } from '../meetings.ts';
import { BULLETS, PARAGRAPH, plainText, restyle, rewrite } from '../note-styles.ts';
import { pushNotes } from '../notes-push.ts';
import { Refusal } from '../refusal.ts';
import { type Call, del, get, member, patch, post, type Route, self } from '../routing.ts';
import { kind } from '../store.ts';

const teamPaths = paths.v1.teams;
const meetingPaths = teamPaths.meetings;

/** Longer than anybody works with one meeting's page. */
const RECORDING_ADDRESS_MS = 12 * 3_600_000;

function recordingAddress(call: Call<typeof meetingPaths.recordings.getRecordingUrl>) {
  const { $id } = meetingOf(call, 'view');
  const recording = call.store.get(recordings, $id);
  if (!recording) throw new Refusal(404, 'recording_not_found');
  // A player doesn't mind the name; a browser that opens the address saves the recording under it.
  const download = recording.contentType.startsWith('video/') ? 'audio.mp4' : 'audio.mp3';
  return call.files.address(recording.name, 'read', { lifetimeMs: RECORDING_ADDRESS_MS, download });
}

type NoteCall = Call<'{teamId}/{meetingId}'>;

function changeNotes(call: NoteCall, change: (notes: MeetingNote[]) => MeetingNote[]): void {
  call.store.update(meetingContents, meetingOf(call, 'edit').$id, ({ meetingNotes }) => ({
    meetingNotes: change(meetingNotes ?? []),
  }));
}

/** What a member typed by hand alone keeps its form. */
const styled = (note: MeetingNote): MeetingNote =>
  note.manualOnly ? note : { ...note, combinedNote: restyle(note.combinedNote ?? '', note.detailLevel) };

async function changeDetailLevel(call: Call<typeof meetingPaths.functions.changeNoteDetailLevel>) {
  const { detailLevel } = await call.body(
    object({ detailLevel: number().oneOf([BULLETS, PARAGRAPH]).required() }),
  );
  changeNotes(call, (notes) => notes.map((note) => styled({ ...note, detailLevel })));
}

async function updateCategory(call: Call<typeof meetingPaths.noteCategories.updateNoteCategory>) {
  const { noteCategory } = await call.body(
    object({
      noteCategory: object({
        name: string().trim().required(),
        prompt: string().default(''),
        detailLevel: number().min(-1).max(1).required(),
        manualOnly: boolean().required(),
        externalFieldIds: array(string().required()).default([]),
      }).required(),
    }),
  );
  const isChanged = ({ $id }: MeetingNote) => $id === call.params.noteCategoryId;
  changeNotes(call, (notes) => {
    if (!notes.some(isChanged)) throw new Refusal(404, 'note_not_found');
    return notes.map((note) => (isChanged(note) ? styled({ ...note, ...noteCategory }) : note));
  });
}

async function rewriteNotes(call: Call<typeof meetingPaths.noteCategories.regenerateExistingNoteCategories>) {
  meetingOf(call, 'edit');
  const { noteCategories, prompt } = await call.body(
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

function mailNotes(call: Call<typeof meetingPaths.notes.emailNote>) {
  const meeting = meetingOf(call, 'edit');
  if (meeting.private) throw new Refusal(403, 'forbidden');
  const notes = call.store.get(meetingContents, meeting.$id)?.meetingNotes ?? [];
  const written = notes.filter(({ combinedNote }) => combinedNote);
  sendMail(call.store, {
    to: call.caller.account.email,
    subject: `Notes: ${meeting.description}`,
    text: written.map(({ name, combinedNote }) => `${name}\n${plainText(combinedNote ?? '')}`).join('\n\n'),
  });
}

export const feedback = kind<{
  accountId: string;
  teamId: string;
  meetingId: string;
  value: 'GOOD' | 'NEUTRAL' | 'BAD';
  sources: string[];
  justification: string;
  contactMe: boolean;
}>('feedback');

async function keepFeedback(call: Call<typeof teamPaths.members.postFeedback>) {
  const { accountId, teamId } = call.params;
  const given = await call.body(
    object({
      meetingId: string().required(),
      value: string()
        .oneOf(['GOOD', 'NEUTRAL', 'BAD'] as const)
        .required(),
      sources: array(string().required()).default([]),
      justification: string().max(500).default(''),
      contactMe: boolean().default(false),
    }),
  );
  const { $id } = meetingOf({ ...call, params: { teamId, meetingId: given.meetingId } }, 'view');
  call.store.transaction(() => {
    call.store.insert(feedback, { accountId, teamId, ...given });
    call.store.update(meetings, $id, ({ tags }) => ({ tags: [...new Set([...tags, 'feedbackSubmitted'])] }));
  });
}

/** What is heard, corrected and passed on after a meeting. */
export const reviewRoutes: Route[] = [
  get(meetingPaths.recordings.getRecordingUrl, member, recordingAddress),
  post(meetingPaths.functions.changeNoteDetailLevel, member, changeDetailLevel),
  post(meetingPaths.functions.pushDealNotes, member, (call) =>
    pushNotes(call.store, meetingOf(call, 'edit').$id),
  ),
  post(meetingPaths.notes.emailNote, member, mailNotes),
  post(meetingPaths.noteCategories.regenerateExistingNoteCategories, member, rewriteNotes),
  patch(meetingPaths.noteCategories.updateNoteCategory, member, updateCategory),
  del(meetingPaths.noteCategories.deleteNoteCategory, member, (call) => {
    meetingOf(call, 'delete');
    changeNotes(call, (notes) => notes.filter(({ $id }) => $id !== call.params.noteCategoryId));
  }),
  post(teamPaths.members.postFeedback, self, keepFeedback),
];
