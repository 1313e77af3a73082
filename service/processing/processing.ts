import { setTimeout as wait } from 'node:timers/promises';
import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import {
  dueTexts,
  retryRefused,
  WRITING_STATUSES,
  type WritingStatus,
  writeLater,
} from '../meetings/due-texts.ts';
import { currentSource } from '../meetings/feeding-sources.ts';
import { meetings } from '../meetings/meetings.ts';
import { sendDueNotes } from '../meetings/notes-push.ts';
import { setPersonsMet } from '../meetings/persons-met.ts';
import { mailFirstNotes } from '../notes/notes.ts';
import { recordings } from '../recordings/recordings.ts';
import { isStorageAway, onceStorageAnswers } from '../server/files.ts';
import type { Service } from '../server/routing.ts';
import { announceMeeting, tellOnceWritten } from '../webhooks/webhooks.ts';
import { ModelFailure, type Models } from '../writing/model-server.ts';
import { LATE_TRANSCRIPT, REFUSED_TRANSCRIPT } from '../writing/passages.ts';
import { fillPersonFields } from './fill-person-fields.ts';
import { discardOnceHeard, inTurn, isRecordingWhole, keepRecording } from './keep-recording.ts';
import { LateWriter } from './late-writer.ts';
import { dropShortMeeting, restoreLongMeeting } from './short-meetings.ts';
import { writeNotes } from './write-notes.ts';
import { writeTranscript } from './write-transcript.ts';

/** A meeting spends this long in each state, so that people and tests can see it pass. */
const STATE_MS = 500;

/** Nobody waits longer for the page of a meeting because a model takes its time over one of its texts. */
const LONGEST_WAIT_MS = 5 * 60_000;

type Processing = Service & Models;
type Work = (service: Processing, meeting: Meeting) => Promise<void>;

/** What is done in a state. All of it can be done again, for a service that stopped in between. */
const WORK: Partial<Record<MeetingStatus, Work>> = {
  pending: (service, meeting) => inTurn(meeting.$id, () => keepRecording(service, meeting)),
  transcrpt: (service, { $id }) => writeTranscript(service, $id),
  summarize: async (service, meeting) => {
    if (await writeNotes(service, meeting)) mailFirstNotes(service.store, meeting);
  },
  'doc-gen': async (service, meeting) => {
    await writeFirstDocuments(service, meeting);
    sendDueNotes(service.store, meeting.$id);
    await fillPersonFields(service, meeting);
    await inTurn(meeting.$id, () => discardOnceHeard(service, meeting));
  },
};

/** Does the work of a state as well as it goes without a model. `notice` stands in the transcript's place. */
function workByRules(service: Service, meeting: Meeting, status: MeetingStatus, notice: string) {
  const settings = { ...service.settings, speechModel: undefined, languageModel: undefined };
  const plain = { ...service, settings };
  return status === 'transcrpt'
    ? writeTranscript(plain, meeting.$id, notice)
    : WORK[status]?.(plain, meeting);
}

const isWriting = (status: MeetingStatus): status is WritingStatus =>
  WRITING_STATUSES.some((one) => one === status);

/** Does the work of a meeting's state. What a model can't write now, it is asked for again later. */
async function doWork(service: Service, meeting: Meeting): Promise<void> {
  const { store } = service;
  const { $id, status } = meeting;
  // What is made from a text that is still due would have to be made again.
  if (isWriting(status) && store.get(dueTexts, $id)?.isOnlyNew === false) {
    return workByRules(service, meeting, status, LATE_TRANSCRIPT);
  }
  try {
    await WORK[status]?.({ ...service, deadline: Date.now() + LONGEST_WAIT_MS }, meeting);
  } catch (error) {
    if (!isWriting(status) || isStorageAway(error)) throw error;
    if (!(error instanceof ModelFailure)) console.error(`A text of meeting ${$id} can't be written:`, error);
    writeLater(store, $id, status);
    await workByRules(service, meeting, status, LATE_TRANSCRIPT);
  }
}

/** Writes the first of the texts that a completed meeting still lacks. Fails when a model gives none. */
async function writeDueText(service: Service, meetingId: string, byRules = false): Promise<void> {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!due || !meeting) return;
  if (byRules) await workByRules(service, meeting, due.from, REFUSED_TRANSCRIPT);
  else if (due.isOnlyNew) await writeNotes(service, meeting, true);
  else await WORK[due.from]?.(service, meeting);
  store.transaction(() => {
    const { from, $updatedAt } = store.get(dueTexts, meetingId) ?? due;
    // Something may have become due meanwhile.
    if (from !== due.from || $updatedAt !== due.$updatedAt) return;
    const next = due.isOnlyNew ? undefined : WRITING_STATUSES[WRITING_STATUSES.indexOf(from) + 1];
    if (next) store.update(dueTexts, meetingId, { from: next, refusals: 0, notBefore: 0 });
    else store.remove(dueTexts, meetingId);
  });
  tellOnceWritten(store, meetingId);
}

/** Leaves a meeting as it is whose next text a model refuses; without a transcript, its notes can still be written. */
async function giveUp(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!due || !meeting) return;
  if (due.from === 'transcrpt') return writeDueText(service, meetingId, true);
  const rest = due.isOnlyNew ? [] : WRITING_STATUSES.slice(WRITING_STATUSES.indexOf(due.from));
  for (const status of rest) await workByRules(service, meeting, status, REFUSED_TRANSCRIPT);
  store.update(dueTexts, meetingId, { isGivenUp: true });
  tellOnceWritten(store, meetingId);
}

/**
 * Begins to write what completed meetings lack, now and later. Transcripts, which take long, are heard beside the other
 * texts. Gives a function that ends it.
 */
export function startLateWriters(service: Service): () => void {
  const writers = ([['transcrpt'], ['summarize', 'doc-gen']] as const).map(
    (texts) =>
      new LateWriter({
        store: service.store,
        texts,
        write: (meetingId) => writeDueText(service, meetingId),
        giveUp: (meetingId) => giveUp(service, meetingId),
      }),
  );
  retryRefused(service.store);
  for (const writer of writers) writer.start();
  return () => {
    for (const writer of writers) writer.stop();
  };
}

async function passStates(service: Service, meetingId: string): Promise<void> {
  for (;;) {
    const meeting = service.store.get(meetings, meetingId);
    const state = meeting ? PROCESSING_STATUSES.indexOf(meeting.status) : -1;
    if (!meeting || state < 0) return;
    // Once it is restored, its texts are written, and then it is told of.
    if (meeting.status === 'summarize' && (await dropShortMeeting(service, meeting))) {
      return announceMeeting(service.store, meetingId);
    }
    await doWork(service, meeting);
    await wait(STATE_MS, undefined, { ref: false });
    service.store.update(meetings, meetingId, { status: PROCESSING_STATUSES[state + 1] ?? 'completed' });
    if (!PROCESSING_STATUSES[state + 1]) announceMeeting(service.store, meetingId);
  }
}

/** Meetings that are taken through their states. */
const underWay = new Set<string>();

async function completeOrFail(service: Service, meetingId: string): Promise<void> {
  try {
    await onceStorageAnswers(() => passStates(service, meetingId));
  } catch (error) {
    console.error(`Meeting ${meetingId} can't be processed:`, error);
    service.store.update(meetings, meetingId, { status: 'failed' });
  }
}

function processMeeting(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  underWay.add(meetingId);
  completeOrFail(service, meetingId)
    .catch(console.error)
    .finally(() => underWay.delete(meetingId));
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
  setPersonsMet(store, meetingId);
  processMeeting(service, meetingId);
}

/**
 * Makes the recording of an ended meeting anew when sound has arrived since, from a page that was offline or
 * closed, or when storage has lost its file. Settles once it can be played. Notes and transcript that people have
 * edited stay. Where the rest was discarded, what comes late is heard and then goes the same way.
 */
export async function renewRecording(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  if (await isRecordingWhole(service, meetingId)) return;
  await inTurn(meetingId, async () => {
    const meeting = store.get(meetings, meetingId);
    if (!meeting || (await isRecordingWhole(service, meetingId))) return;
    const before = store.get(recordings, meetingId)?.name;
    // One that seemed never to have been held was, when there is sound of it.
    const isUnprocessed = meeting.status === 'failed' || meeting.status === 'cancelled';
    try {
      await keepRecording(service, meeting);
    } catch (error) {
      // It stays as it is until something comes that can be read.
      if (isUnprocessed && !isStorageAway(error)) return;
      throw error;
    }
    if (isUnprocessed) {
      store.update(meetings, meetingId, { status: 'transcrpt' });
      processMeeting(service, meetingId);
    } else if (store.get(recordings, meetingId)?.name !== before) {
      writeLater(store, meetingId, 'transcrpt');
      restoreLongMeeting(store, meetingId);
    }
  });
}

/** Goes on with the meetings that were being processed when the service last stopped. */
export function resumeProcessing(service: Service): void {
  for (const status of PROCESSING_STATUSES) {
    for (const { $id } of service.store.find(meetings, { status })) processMeeting(service, $id);
  }
}
