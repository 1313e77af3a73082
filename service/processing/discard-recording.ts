import type { Meeting } from '../../src/meetings/meeting.ts';
import { attachmentFile } from '../meetings/attachments.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { discardedRecordings, recordingFolder, recordings } from '../recordings/recordings.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { wasSaid } from '../writing/passages.ts';

/** Whether nothing that is recorded of a meeting is to stay, once it was worked on. */
export const keepsNoRecording = (store: Store, meeting: Meeting): boolean =>
  store.get(discardedRecordings, meeting.$id) !== undefined ||
  (!store.get(recordings, meeting.$id)?.isToStay && preferenceOf(store, meeting, 'discardAudioRecording'));

/** A notice stands for what nobody has heard. Without its sound it would be lost. */
const isUnheard = (store: Store, meetingId: string): boolean =>
  store.get(meetingContents, meetingId)?.speechData?.some((line) => !wasSaid(line)) ?? false;

/** Removes all sound and pictures of a meeting whose owner keeps none; what was made of them stays. */
export async function discardRecording({ store, files }: Service, meeting: Meeting): Promise<void> {
  const { $id } = meeting;
  const recording = store.get(recordings, $id);
  // It may still have to be heard.
  if (store.get(dueTexts, $id)?.from === 'transcrpt' || isUnheard(store, $id)) return;
  if (!recording || !keepsNoRecording(store, meeting)) return;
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
