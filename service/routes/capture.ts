import { array, boolean, number, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { hasVisibleText } from '../../src/ui/text.ts';
import { newId } from '../ids.ts';
import { mayWithMeeting, meetingOf } from '../meeting-access.ts';
import { contentsOfType, typesFor } from '../meeting-types.ts';
import { makeMeeting, meetingContents, meetings, recordings } from '../meetings.ts';
import { addLateWords } from '../note-styles.ts';
import { addLateSound, startProcessing } from '../processing.ts';
import { attachmentFile, checkUpload, recordingName } from '../recordings.ts';
import { Refusal } from '../refusal.ts';
import { type Call, del, get, may, member, patch, post, type Route } from '../routing.ts';
import { noteLinksFor, storedContactId } from '../tracking-system.ts';

const teamPaths = paths.v1.teams;
const meetingPaths = teamPaths.meetings;

const aMeetingName = string()
  .trim()
  .required()
  .test('visible', 'A name is missing', (name) => hasVisibleText(name ?? ''));

const isOffered = ({ status, disabled }: Pick<MeetingType, 'status' | 'disabled'>) =>
  status === 'published' && !disabled;

async function createMeeting({ store, caller, params, body }: Call<typeof teamPaths.createMeeting>) {
  const { teamId } = params;
  const given = await body(
    object({
      meetingTypeId: string().nullable(),
      description: aMeetingName,
      participants: array(string().required()).default([]),
      phoneNumbers: array(string().required()).default([]),
      externalContactId: string(),
    }),
  );
  const types = typesFor(store, caller, teamId).filter(isOffered);
  const usualType = types.find((type) => type.default);
  // An empty type is the wish for "General"; without one, the team's usual type is taken.
  const meetingTypeId = given.meetingTypeId === undefined ? usualType?.$id : given.meetingTypeId;
  if (meetingTypeId && !types.some(({ $id }) => $id === meetingTypeId)) {
    throw new Refusal(404, 'meeting_type_not_found');
  }
  const contactId = given.externalContactId && storedContactId(given.externalContactId);
  const owner = { teamId, accountId: caller.account.$id, name: caller.account.name ?? '' };
  const meeting = makeMeeting(store, owner, {
    meeting: {
      description: given.description,
      meetingTypeId: meetingTypeId || null,
      participants: given.participants,
      emails: given.participants,
      phoneNumbers: given.phoneNumbers,
      externalContactId: contactId || null,
    },
    contents: {
      ...contentsOfType(store, meetingTypeId ?? null),
      noteLinks: contactId ? noteLinksFor(store, teamId) : [],
    },
  });
  return { meeting };
}

const SUGGESTED_MS = 30 * 60_000;
const SCHEDULED_TAGS = ['google_calendar', 'microsoft_outlook', 'autoJoin'];

/** Scheduled meetings close to the given time, so that a member joins one instead of making it twice. */
function suggestMeetings({
  store,
  caller,
  params,
  query,
}: Call<typeof meetingPaths.functions.getSuggestedMeetings>) {
  const now = Date.parse(query.get('currentTime') ?? '') || Date.now();
  const name = query.get('meetingName')?.trim().toLowerCase();
  const isNamed = (meeting: Meeting) => Number(name === meeting.description.trim().toLowerCase());
  const isScheduled = ({ tags }: Meeting) => tags.some((tag) => SCHEDULED_TAGS.includes(tag));
  return {
    suggestedMeetings: store
      .find(meetings, { teamId: params.teamId })
      .filter(isScheduled)
      .filter(({ status, deletionId }) => !deletionId && ['created', 'completed'].includes(status))
      .filter(({ startTime }) => Math.abs(Date.parse(startTime) - now) <= SUGGESTED_MS)
      .filter((meeting) => mayWithMeeting(caller, 'edit', meeting))
      .sort((a, b) => isNamed(b) - isNamed(a) || a.startTime.localeCompare(b.startTime)),
  };
}

/** The meeting type that a meeting's name speaks of. */
function detectType({
  store,
  caller,
  params,
  query,
}: Call<typeof teamPaths.meetingTypes.getSuggestedMeetingType>) {
  const name = query.get('meetingName')?.toLowerCase() ?? '';
  const types = typesFor(store, caller, params.teamId).filter(isOffered);
  return { meetingType: types.find((type) => name.includes(type.name.toLowerCase())) };
}

/** Changes one note; a field that is not sent stays as it is. */
async function updateNote(call: Call<typeof meetingPaths.notes.updateNote>) {
  const meeting = meetingOf(call, 'edit');
  const { $id } = meeting;
  const changes = await call.body(object({ manualNote: string(), combinedNote: string() }));
  const isChanged = (note: MeetingNote) => note.$id === call.params.meetingNoteId;
  const change = (note: MeetingNote): MeetingNote => {
    const isLate = !isLive(meeting) && changes.manualNote !== undefined;
    const combinedNote = isLate ? addLateWords(note, changes.manualNote ?? '') : note.combinedNote;
    return { ...note, combinedNote, ...changes };
  };
  call.store.update(meetingContents, $id, ({ meetingNotes }) => {
    if (!meetingNotes?.some(isChanged)) throw new Refusal(404, 'note_not_found');
    return { meetingNotes: meetingNotes.map((note) => (isChanged(note) ? change(note) : note)) };
  });
}

async function createNoteCategory(call: Call<typeof meetingPaths.noteCategories.createNoteCategory>) {
  const { $id } = meetingOf(call, 'edit');
  const { noteCategory } = await call.body(
    object({
      noteCategory: object({
        name: string().trim().required(),
        prompt: string().default(''),
        detailLevel: number().min(-1).max(1).required(),
        manualOnly: boolean().default(false),
        externalFieldIds: array(string().required()).default([]),
      }).required(),
    }),
  );
  const note: MeetingNote = { $id: newId(), manualNote: null, combinedNote: null, ...noteCategory };
  call.store.update(meetingContents, $id, ({ meetingNotes }) => ({
    meetingNotes: [...(meetingNotes ?? []), note],
  }));
  return note;
}

const MOST_ATTACHMENTS = 5;
const LARGEST_ATTACHMENT = 25 * 1024 * 1024;

async function addAttachment(call: Call<typeof meetingPaths.uploadContext>) {
  const { $id } = meetingOf(call, 'edit');
  const form = await call.request.formData().catch(() => undefined);
  const file = form?.get('file');
  if (!(file instanceof File)) throw new Refusal(400, 'validation_error', 'A file is missing');
  if (file.size > LARGEST_ATTACHMENT) throw new Refusal(413, 'file_too_large');
  const attachment = {
    $id: newId(),
    filename: String(form?.get('filename') ?? file.name),
    filetype: file.type || 'application/octet-stream',
    uploadedBy: call.caller.account.$id,
    $createdAt: new Date().toISOString(),
  };
  const name = attachmentFile($id, attachment.$id);
  await call.files.write(name, new Uint8Array(await file.arrayBuffer()), attachment.filetype);
  try {
    call.store.update(meetings, $id, ({ documents }) => {
      if (documents.length >= MOST_ATTACHMENTS) throw new Refusal(409, 'too_many_attachments');
      return { documents: [...documents, attachment] };
    });
  } catch (error) {
    await call.files.remove(name);
    throw error;
  }
}

function attachmentOf(call: Call<typeof meetingPaths.getAttachment>, action: 'view' | 'edit') {
  const meeting = meetingOf(call, action);
  const attachment = meeting.documents.find(({ $id }) => $id === call.params.attachmentId);
  if (!attachment) throw new Refusal(404, 'attachment_not_found');
  return { ...attachment, file: attachmentFile(meeting.$id, attachment.$id), meetingId: meeting.$id };
}

async function readAttachment(call: Call<typeof meetingPaths.getAttachment>) {
  const { file, filename } = attachmentOf(call, 'view');
  return new Response(new Uint8Array(await call.files.read(file)), {
    headers: {
      'Content-Type': 'application/octet-stream',
      'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(filename)}`,
    },
  });
}

async function deleteAttachment(call: Call<typeof meetingPaths.deleteAttachment>) {
  const { $id, file, meetingId } = attachmentOf(call, 'edit');
  call.store.update(meetings, meetingId, ({ documents }) => ({
    documents: documents.filter((attachment) => attachment.$id !== $id),
  }));
  await call.files.remove(file);
}

async function renameMeeting(call: Call<typeof meetingPaths.updateMeetingName>) {
  const { $id } = meetingOf(call, 'edit');
  const { name } = await call.body(object({ name: aMeetingName.max(130) }));
  call.store.update(meetings, $id, { description: name, isDescriptionGenerated: false });
}

/**
 * Ends the meeting. A repeated request, as after a lost answer, finds it ended and succeeds; by the same request
 * a page says that the rest of a recording has come, and hears once it can be played.
 */
async function endMeeting(call: Call<typeof meetingPaths.finishMeeting>) {
  const { $id } = meetingOf(call, 'edit');
  const known = call.store.get(recordings, $id)?.uploaded ?? 0;
  const isNewUpload = (await call.files.size(recordingName($id, 'upload'))) !== known;
  if (isNewUpload) await checkUpload(call, $id);
  // Another member may have ended it meanwhile.
  if (isLive(meetingOf(call, 'edit'))) startProcessing(call, $id);
  else await addLateSound(call, $id);
}

/** From a meeting's creation to its end, with everything that its members write and add meanwhile. */
export const captureRoutes: Route[] = [
  post(teamPaths.createMeeting, may('meetings.edit'), createMeeting),
  get(meetingPaths.functions.getSuggestedMeetings, member, suggestMeetings),
  get(teamPaths.meetingTypes.getSuggestedMeetingType, member, detectType),
  get(meetingPaths.status.getStatus, member, (call) => meetingOf(call, 'view').status),
  post(meetingPaths.finishMeeting, member, endMeeting),
  patch(meetingPaths.updateMeetingName, member, renameMeeting),
  post(meetingPaths.notes.updateNote, member, updateNote),
  post(meetingPaths.noteCategories.createNoteCategory, member, createNoteCategory),
  post(meetingPaths.uploadContext, member, addAttachment),
  get(meetingPaths.getAttachment, member, readAttachment),
  del(meetingPaths.deleteAttachment, member, deleteAttachment),
];
