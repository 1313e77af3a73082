import { setTimeout as wait } from 'node:timers/promises';
import { PROCESSING_STATUSES } from '../src/capture/meeting-states.ts';
import type { Meeting, MeetingStatus } from '../src/capture/meetings.ts';
import { meetingContents, meetings, recordings } from './meetings.ts';
import { restyle } from './note-styles.ts';
import { sendDueNotes } from './notes-push.ts';
import { finishRecording } from './recordings.ts';
import type { Service } from './routing.ts';

/** A meeting spends this long in each state, so that people and tests can see it pass. */
const STATE_MS = 500;

type Work = (service: Service, meeting: Meeting) => Promise<void> | void;

async function keepRecording(service: Service, { $id }: Meeting): Promise<void> {
  const recording = await finishRecording(service, $id);
  if (!recording) return;
  const { store } = service;
  store.transaction(() => {
    store.remove(recordings, $id);
    store.insert(recordings, { $id, ...recording });
    store.update(meetings, $id, { duration: Math.round(recording.duration) });
  });
}

/** Nothing here recognises speech; the transcript says so in its place. */
function writeTranscript({ store }: Service, { $id }: Meeting): void {
  const recording = store.get(recordings, $id);
  if (!recording) return;
  store.update(meetingContents, $id, ({ speechData }) => ({
    speechData: speechData ?? [
      {
        speaker: 'Noterra',
        text: 'This recording has no transcript: the service on this computer does not recognise speech.',
        start: 0,
        end: Math.round(recording.duration * 1000),
      },
    ],
  }));
}

/** Each category's note begins as what was typed under it, in the category's style. */
function writeNotes({ store }: Service, { $id }: Meeting): void {
  store.update(meetingContents, $id, ({ meetingNotes }) => ({
    meetingNotes:
      meetingNotes?.map((note) => {
        const typed = note.manualNote ?? '';
        const combinedNote = note.manualOnly ? typed : restyle(typed, note.detailLevel);
        return { ...note, combinedNote: note.combinedNote ?? combinedNote };
      }) ?? null,
  }));
}

/** What is done in a state. All of it can be done again, for a service that stopped in between. */
const WORK: Partial<Record<MeetingStatus, Work>> = {
  pending: keepRecording,
  transcrpt: writeTranscript,
  summarize: writeNotes,
  'doc-gen': ({ store }, { $id }) => sendDueNotes(store, $id),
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

const underWay = new Set<string>();

function processMeeting(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  underWay.add(meetingId);
  passStates(service, meetingId)
    .catch((error) => {
      console.error(`Meeting ${meetingId} can't be processed:`, error);
      service.store.update(meetings, meetingId, { status: 'failed' });
    })
    .catch(console.error)
    .finally(() => underWay.delete(meetingId));
}

/**
 * Takes a meeting whose capture has ended through its states until it is completed or failed. Answers at
 * once. A second call while the work goes on changes nothing.
 */
export function startProcessing(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  const endTime = new Date().toISOString();
  service.store.update(meetings, meetingId, { status: 'pending', activeSource: null, endTime });
  processMeeting(service, meetingId);
}

/** Goes on with the meetings that were being processed when the service last stopped. */
export function resumeProcessing(service: Service): void {
  for (const status of PROCESSING_STATUSES) {
    for (const { $id } of service.store.find(meetings, { status })) processMeeting(service, $id);
  }
}
