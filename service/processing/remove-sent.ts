import { meetings } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { expectSound, findSettled, removeSent } from '../recordings/sent-sound.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { isRecordingWhole } from './keep-recording.ts';
import { forgetSounds } from './known-sound.ts';

/** Meetings at which it looks at once. */
const MOST_AT_ONCE = 100;

let isUnderWay = false;

/**
 * Removes the sound, as it was sent, of meetings of which no more will come, unless that still goes on. Where a recording
 * lacks some of it, or isn't finished, it stays for another month.
 */
export async function removeAllSent(service: Service): Promise<void> {
  if (isUnderWay) return;
  isUnderWay = true;
  const { store, files } = service;
  try {
    for (const meetingId of findSettled(store, MOST_AT_ONCE)) {
      await inTurn(meetingId, async () => {
        const isCompleted = store.get(meetings, meetingId)?.status === 'completed';
        const { name = '' } = store.get(recordings, meetingId) ?? {};
        const isHeld = isCompleted && name && (await files.size(name)) > 0;
        if (isHeld && (await isRecordingWhole(service, meetingId))) {
          await removeSent(service, meetingId);
          forgetSounds(store, meetingId);
        } else expectSound(store, meetingId);
      });
    }
  } finally {
    isUnderWay = false;
  }
}
