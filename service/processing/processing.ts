import { setTimeout as wait } from 'node:timers/promises';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import type { Meeting, MeetingStatus } from '../../src/meetings/meetings.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { notePersons } from '../meetings/note-persons.ts';
import { sendDueNotes } from '../meetings/notes-push.ts';
import { mailFirstNotes, rewriteNotes } from '../notes/notes.ts';
import { finishRecording } from '../recordings/finish-recording.ts';
import { type FinishedRecording, recordingName, recordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk, readTalkTranscript } from '../recordings/sample-talk.ts';
import { currentSource, wasRecordedElsewhere } from '../recordings/sources.ts';
import { isStorageAway } from '../server/files.ts';
import type { Service } from '../server/routing.ts';
import { NO_TRANSCRIPT } from '../writing/passages.ts';
import { writeNote } from '../writing/write-note.ts';

/** A meeting spends this long in each state, so that people and tests can see it pass. */
const STATE_MS = 500;

const STORAGE_PAUSE_MS = 2000;

type Work = (service: Service, meeting: Meeting) => Promise<void> | void;

async function keepRecording(service: Service, { $id, accountId }: Meeting): Promise<void> {
  const { store } = service;
  const talk = wasRecordedElsewhere(store, $id) ? readTalk(BROUGHT_TALK) : undefined;
  const recording = await finishRecording(service, $id, talk);
  if (!recording) return;
  const others = (recording.others ?? []).map((other, index) => ({
    $id: other.$id,
    filename: `Recording ${index + 2}.${other.contentType === 'audio/webm' ? 'webm' : 'm4a'}`,
    filetype: other.contentType,
    uploadedBy: accountId,
    $createdAt: new Date().toISOString(),
  }));
  store.transaction(() => {
    store.remove(recordings, $id);
    store.insert(recordings, { $id, ...recording });
    store.update(meetings, $id, ({ documents }) => ({
      duration: Math.round(recording.duration),
      documents: [...documents.filter((one) => !others.some((other) => other.$id === one.$id)), ...others],
    }));
  });
}

/** Nothing here recognises speech; the transcript says so in its place. That of a sample talk is known. */
function transcriptOf({ duration, talkStart }: FinishedRecording): TranscriptSegment[] {
  const talk = talkStart === undefined ? [] : readTalkTranscript(BROUGHT_TALK);
  const ownSeconds = talkStart ?? duration;
  const shift = Math.round(ownSeconds * 1000);
  return [
    ...(shift > 0 ? [{ speaker: 'Noterra', text: NO_TRANSCRIPT, start: 0, end: shift }] : []),
    ...talk.map((segment) => ({ ...segment, start: segment.start + shift, end: segment.end + shift })),
  ];
}

/** Writes the transcript, unless members have changed it since. */
function writeTranscript({ store }: Service, { $id }: Meeting): void {
  const recording = store.get(recordings, $id);
  if (!recording) return;
  const transcript = transcriptOf(recording);
  const isOurs = ({ speaker, text }: TranscriptSegment) =>
    text === NO_TRANSCRIPT || transcript.some((own) => own.speaker === speaker && own.text === text);
  store.update(meetingContents, $id, ({ speechData }) =>
    speechData?.every(isOurs) === false ? {} : { speechData: transcript },
  );
}

const writeNotes: Work = ({ store }, { $id }) =>
  rewriteNotes(
    store,
    $id,
    async (note) => ({ ...note, combinedNote: await writeNote(note) }),
    ({ combinedNote }) => combinedNote === null,
  );

/** What is done in a state. All of it can be done again, for a service that stopped in between. */
const WORK: Partial<Record<MeetingStatus, Work>> = {
  pending: keepRecording,
  transcrpt: writeTranscript,
  summarize: writeNotes,
  'doc-gen': async ({ store }, meeting) => {
    mailFirstNotes(store, meeting);
    await writeFirstDocuments(store, meeting);
    sendDueNotes(store, meeting.$id);
  },
};

async function passStates(service: Service, meetingId: string): Promise<void> {
  for (;;) {
    const meeting = service.store.get(meetings, meetingId);
    const state = meeting ? PROCESSING_STATUSES.indexOf(meeting.status) : -1;
    if (!meeting || state < 0) return;
    await WORK[meeting.status]?.(service, meeting);
    await wait(STATE_MS, undefined, { ref: false });
    service.store.update(meetings, meetingId, { status: PROCESSING_STATUSES[state + 1] ?? 'completed' });
  }
}

/** The work on each meeting, one at a time. */
const underWay = new Map<string, Promise<void>>();

function work(meetingId: string, task: () => Promise<void>): Promise<void> {
  const done = task().finally(() => underWay.delete(meetingId));
  underWay.set(
    meetingId,
    done.catch(() => {}),
  );
  return done;
}

async function completeOrFail(service: Service, meetingId: string): Promise<void> {
  try {
    await passStates(service, meetingId);
  } catch (error) {
    if (isStorageAway(error)) {
      await wait(STORAGE_PAUSE_MS, undefined, { ref: false });
      return completeOrFail(service, meetingId);
    }
    console.error(`Meeting ${meetingId} can't be processed:`, error);
    service.store.update(meetings, meetingId, { status: 'failed' });
  }
}

function processMeeting(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  work(meetingId, () => completeOrFail(service, meetingId)).catch(console.error);
}

/**
 * Takes a meeting whose capture has ended through its states until it is completed or failed. Answers at
 * once. A second call while the work goes on changes nothing.
 */
export function startProcessing(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  const { store } = service;
  const endTime = new Date().toISOString();
  store.update(meetings, meetingId, (meeting) => {
    currentSource(store, meeting);
    // One that was planned for later has been held now, also without a recording.
    const [startTime] = [meeting.startTime, endTime].sort();
    return { status: 'pending' as const, activeSource: null, startTime, endTime };
  });
  notePersons(store, meetingId);
  processMeeting(service, meetingId);
}

/**
 * Makes the recording of an ended meeting anew when sound has arrived since, from a page that was offline or
 * closed, or when storage has lost its file. Settles once it can be played. Notes and transcript that people have
 * edited stay.
 */
export async function renewRecording(service: Service, meetingId: string): Promise<void> {
  const { files, store } = service;
  const isWhole = async () => {
    const recording = store.get(recordings, meetingId);
    const { appended = 0, uploaded = 0 } = recording ?? {};
    const [local, upload, isThere] = await Promise.all([
      files.size(recordingName(meetingId, 'local')),
      files.size(recordingName(meetingId, 'upload')),
      recording ? files.exists(recording.name) : true,
    ]);
    return isThere && local === appended && upload === uploaded;
  };
  if (await isWhole()) return;
  while (underWay.has(meetingId)) await underWay.get(meetingId);
  await work(meetingId, async () => {
    const meeting = store.get(meetings, meetingId);
    if (!meeting || (await isWhole())) return;
    if (meeting.status === 'failed') {
      store.update(meetings, meetingId, { status: 'pending' });
      return completeOrFail(service, meetingId);
    }
    await keepRecording(service, meeting);
    writeTranscript(service, meeting);
  });
}

/** Goes on with the meetings that were being processed when the service last stopped. */
export function resumeProcessing(service: Service): void {
  for (const status of PROCESSING_STATUSES) {
    for (const { $id } of service.store.find(meetings, { status })) processMeeting(service, $id);
  }
}
