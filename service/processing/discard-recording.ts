import type { Meeting } from '../../src/meetings/meeting.ts';
import { attachmentFile } from '../meetings/attached-documents.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { discardedRecordings, recordingFolder, recordings } from '../recordings/recordings.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { wasSaid } from '../writing/passages.ts';

/** Whether a meeting's recording goes once its texts are written. */
export const keepsNoRecording = (store: Store, meeting: Meeting): boolean =>
  store.get(discardedRecordings, meeting.$id) !== undefined ||
  (!store.get(recordings, meeting.$id)?.isToStay && preferenceOf(store, meeting, 'discardAudioRecording'));

/** Whether the transcript is only a notice. The sound is then the sole record and must stay. */
const isUnheard = (store: Store, meetingId: string): boolean =>
  store.get(meetingContents, meetingId)?.speechData?.some((line) => !wasSaid(line)) ?? false;

/** Removes the recording of a meeting whose owner keeps none. Notes and transcript stay. */
export async function discardRecording({ store, files }: Service, meeting: Meeting): Promise<void> {
  const { $id } = meeting;
  const recording = store.get(recordings, $id);
  // The transcript may still have to be made from it.
  if (store.get(dueTexts, $id)?.from === 'transcrpt' || isUnheard(store, $id)) return;
  if (!recording || !keepsNoRecording(store, meeting)) return;
  // Marked before the files go, so that nothing is added meanwhile.
  store.save(discardedRecordings, $id, { seconds: (recording.follows ?? 0) + recording.duration });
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
