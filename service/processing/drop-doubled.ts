import { setTimeout as wait } from 'node:timers/promises';
import { meetings } from '../meetings/meetings.ts';
import { dropSent, expectSound, findDoubled } from '../recordings/sent-sound.ts';
import { isStorageAway } from '../server/files.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { isRecordingWhole } from './keep-recording.ts';

/** Pause after each meeting, since nobody waits for this, and number of meetings for which one look is enough. */
const [PAUSE_MS, MOST_AT_ONCE] = [5000, 100];

/** Has one meeting's sound stored once. Where its recording lacks some of it, or can't be read, that is left for later. */
async function dropOf(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  try {
    const isSettled = store.get(meetings, meetingId)?.status === 'completed';
    if (isSettled && (await isRecordingWhole(service, meetingId))) await dropSent(service, meetingId);
    else expectSound(store, meetingId);
  } catch (error) {
    if (isStorageAway(error)) throw error;
    console.error(`The sound of meeting ${meetingId} is still stored twice:`, error);
    expectSound(store, meetingId);
  }
}

let isUnderWay = false;

/** Begins to drop what was sent of sound that finished recordings hold, one after the other, unless that still goes on. */
export async function dropDoubled(service: Service, pauseMs = PAUSE_MS): Promise<void> {
  if (isUnderWay) return;
  isUnderWay = true;
  try {
    for (const meetingId of findDoubled(service.store, MOST_AT_ONCE)) {
      await inTurn(meetingId, () => dropOf(service, meetingId));
      await wait(pauseMs, undefined, { ref: false });
    }
  } catch (error) {
    if (!isStorageAway(error)) throw error;
    // On a full disk, each try would read whole recordings for nothing.
    await wait(pauseMs * 12, undefined, { ref: false });
  } finally {
    isUnderWay = false;
  }
}
