import { setTimeout as wait } from 'node:timers/promises';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { PROCESSING_STATUSES } from '../../src/meetings/meeting-states.ts';
import { writeLater } from '../meetings/due-texts.ts';
import { currentSource } from '../meetings/feeding-sources.ts';
import { meetingList, meetings } from '../meetings/meetings.ts';
import { setPersonsMet } from '../meetings/persons-met.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { recordings } from '../recordings/recordings.ts';
import { currentAsker } from '../server/beside.ts';
import { isDiskFull, onceThereIsRoom } from '../server/disk-full.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { type Condition, isOneOf } from '../server/store.ts';
import { Turns } from '../server/turns.ts';
import { announceMeeting } from './announce-meeting.ts';
import { hearRest } from './hear-live-meetings.ts';
import { isRecordingWhole, keepRecording } from './keep-recording.ts';
import { dropShortMeeting, restoreLongMeeting } from './short-meetings.ts';
import { isWriting, LONGEST_WAIT_MS, writeTexts } from './write-texts.ts';

/** Time for which a meeting is pending at least, so that people and tests can see that its recording is worked on. */
const PENDING_MS = 500;

/** Writes the recording of a meeting, and has the rest of it heard meanwhile. */
async function keepPending(service: Service, meeting: Meeting): Promise<void> {
  const hasBeenSeen = wait(PENDING_MS, undefined, { ref: false });
  hearRest(meeting.$id);
  await inTurn(meeting.$id, () => keepRecording(service, meeting));
  await hasBeenSeen;
}

/** Most meetings of a member whose texts are written at once. They are in memory meanwhile. */
const MOST_AT_ONCE = 10;

const turns = new Turns<{ accountId: string | undefined; begin: () => void }>();

function beginNext(): void {
  const next = turns.find((_, underWay) => underWay < MOST_AT_ONCE);
  if (!next) return;
  turns.begin(next);
  next.begin();
}

/** Writes texts once few enough others of the same owner are being written. */
async function writeInTurn(write: () => Promise<void>): Promise<void> {
  const accountId = currentAsker();
  await new Promise<void>((begin) => {
    turns.wait({ accountId, begin });
    beginNext();
  });
  try {
    await write();
  } finally {
    turns.end(accountId);
    beginNext();
  }
}

async function passStates(service: Service, meetingId: string): Promise<void> {
  let deadline: number | undefined;
  for (;;) {
    const meeting = service.store.get(meetings, meetingId);
    const state = meeting ? PROCESSING_STATUSES.indexOf(meeting.status) : -1;
    if (!meeting || state < 0) return;
    // A restored meeting gets its texts then, and webhooks tell of it then.
    if (meeting.status === 'summarize' && (await dropShortMeeting(service, meeting))) {
      return announceMeeting(service, meetingId);
    }
    if (meeting.status === 'pending') await keepPending(service, meeting);
    else if (isWriting(meeting.status)) {
      const { status } = meeting;
      await writeInTurn(() => {
        deadline ??= Date.now() + LONGEST_WAIT_MS;
        // Its members may have changed it while it waited.
        return writeTexts(service, service.store.get(meetings, meetingId) ?? meeting, status, deadline);
      });
    }
    const next = PROCESSING_STATUSES[state + 1] ?? 'completed';
    service.store.transaction(() => {
      service.store.update(meetings, meetingId, { status: next });
      // What fails is tried again each second.
      if (next === 'completed') announceMeeting(service, meetingId).catch(console.error);
    });
  }
}

/** Meetings that are taken through their states. */
const underWay = new Set<string>();

async function completeOrFail(service: Service, meetingId: string): Promise<void> {
  try {
    await onceThereIsRoom(() => passStates(service, meetingId));
  } catch (error) {
    console.error(`Meeting ${meetingId} can't be processed:`, error);
    service.store.update(meetings, meetingId, { status: 'failed' });
  }
}

function processMeeting(service: Service, meetingId: string): void {
  if (underWay.has(meetingId)) return;
  underWay.add(meetingId);
  workForOwner(service.store, meetingId, () => completeOrFail(service, meetingId))
    .catch(console.error)
    .finally(() => underWay.delete(meetingId));
}

/**
 * Takes a meeting whose capture has ended through its states until it is completed or failed. Answers at
 * once. A second call while the work goes on changes nothing. `endedBy` is absent where the meeting has ended by itself.
 */
export function startProcessing(
  service: Service,
  meetingId: string,
  endTime = new Date().toISOString(),
  endedBy?: Meeting['endedBy'],
): void {
  if (underWay.has(meetingId)) return;
  const { store } = service;
  store.transaction(() => {
    store.update(meetings, meetingId, (meeting) => {
      currentSource(store, meeting);
      // A meeting that was planned for later has been held now, also without a recording.
      const [startTime] = [meeting.startTime, endTime].sort();
      return {
        status: 'pending' as const,
        activeSource: null,
        startTime,
        endTime,
        wasLeft: !endedBy,
        endedBy,
      };
    });
    setPersonsMet(store, meetingId);
  });
  processMeeting(service, meetingId);
}

/**
 * Makes the recording of an ended meeting anew when sound has arrived since, from a page that was offline or
 * closed, or when storage has lost its file. Settles once it can be played. Notes and transcript that people have
 * edited stay. Where the recording was discarded, late sound is heard and then discarded too.
 */
export async function renewRecording(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  if (await isRecordingWhole(service, meetingId)) return;
  await inTurn(meetingId, async () => {
    const meeting = store.get(meetings, meetingId);
    if (!meeting || (await isRecordingWhole(service, meetingId))) return;
    const before = store.get(recordings, meetingId)?.name;
    // Sound proves that a meeting was held, even if it seemed to have failed or was cancelled.
    const isUnprocessed = meeting.status === 'failed' || meeting.status === 'cancelled';
    try {
      await keepRecording(service, meeting);
    } catch (error) {
      // The meeting stays as it is until sound comes that can be read.
      if (isUnprocessed && !isDiskFull(error)) return;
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
  const isUnfinished: Condition = [isOneOf('status'), JSON.stringify(PROCESSING_STATUSES)];
  const unfinished = service.store.findPage(meetingList, [isUnfinished], { orderBy: 'startTime', limit: -1 });
  for (const { $id } of unfinished) processMeeting(service, $id);
}
