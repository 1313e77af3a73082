import type { Meeting } from '../../src/meetings/meetings.ts';
import { attachmentFile } from '../meetings/attachments.ts';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import { wishOf } from '../preferences/member-preferences.ts';
import {
  discardedRecordings,
  recordingFolder,
  recordings,
  refuseDiscarded,
} from '../recordings/recordings.ts';
import { newId } from '../server/ids.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';

/** Neither a recording that began late nor one that was brought along makes a meeting shorter than it was. */
const lengthOf = ({ startTime, endTime, duration }: Meeting): number =>
  Math.max(duration ?? 0, (Date.parse(endTime) - Date.parse(startTime)) / 1000 || 0);

function isTooShort(store: Store, meeting: Meeting): boolean {
  const shortest = wishOf(store, meeting, 'shortMeetingDuration');
  return shortest !== null && lengthOf(meeting) < shortest;
}

/**
 * Ends the work on a meeting that its owner finds too short to keep, and says whether it did. Nothing is written or
 * sent; the meeting is deleted as by hand. Should somebody restore it, it gets all that it lacks.
 */
export async function dropShortMeeting(service: Service, meeting: Meeting): Promise<boolean> {
  const { store } = service;
  if (!isTooShort(store, meeting)) return false;
  await discardRecording(service, meeting);
  store.transaction(() => {
    writeLater(store, meeting.$id, 'summarize');
    store.update(meetings, meeting.$id, { status: 'completed', deletionId: meeting.deletionId ?? newId() });
  });
  return true;
}

/** Sound that arrives after the rest was discarded goes the same way, and who sent it hears of that. */
export async function refuseLateSound({ store, files }: Service, meetingId: string): Promise<void> {
  if (store.get(discardedRecordings, meetingId)) await files.removeFolder(recordingFolder(meetingId));
  refuseDiscarded(store, meetingId);
}

/** Removes all sound and pictures of a meeting whose owner keeps none; what was made of them stays. */
export async function discardRecording({ store, files }: Service, meeting: Meeting): Promise<void> {
  const { $id } = meeting;
  const recording = store.get(recordings, $id);
  // It may still have to be heard.
  if (store.get(dueTexts, $id)?.from === 'transcrpt') return;
  if (!recording || !wishOf(store, meeting, 'discardAudioRecording')) return;
  // First of all, so that nothing is added meanwhile.
  store.save(discardedRecordings, $id, {});
  const others = (recording.others ?? []).map((other) => other.$id);
  await files.removeFolder(recordingFolder($id));
  for (const other of others) await files.remove(attachmentFile($id, other));
  store.transaction(() => {
    store.remove(recordings, $id);
    store.update(meetings, $id, ({ documents }) => ({
      documents: documents.filter((document) => !others.includes(document.$id)),
    }));
  });
}
