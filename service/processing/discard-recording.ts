import type { Meeting } from '../../src/meetings/meeting.ts';
import { attachmentFile } from '../meetings/attached-documents.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { discardedRecordings, recordingFolder, recordings } from '../recordings/recordings.ts';
import { compareSent, listSent, sentSounds, withSent } from '../recordings/sent-sound.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { PART_REFUSED, wasSaid } from '../transcripts/notices.ts';
import { forgetSounds } from './known-sound.ts';
import { unheardMeetings } from './unheard.ts';

/** Whether a meeting's recording goes once its texts are written. */
export const keepsNoRecording = (store: Store, meeting: Meeting): boolean =>
  store.get(discardedRecordings, meeting.$id) !== undefined ||
  (!store.get(recordings, meeting.$id)?.isToStay && preferenceOf(store, meeting, 'discardAudioRecording'));

/** Notice in the transcript's place when nothing could hear a recording that its owner doesn't keep. */
const GONE_UNHEARD =
  'This recording has no transcript: nothing here could hear it, and it was discarded after processing, as the meeting’s owner has chosen in the settings.';

/**
 * Removes the recording of a meeting whose owner keeps none, once it was heard or where nothing here can hear it. Notes and
 * transcript stay. Returns false, and removes nothing, where more sound arrives until the last moment.
 */
export async function discardRecording(service: Service, meeting: Meeting): Promise<boolean> {
  const { store, files } = service;
  const { $id } = meeting;
  const recording = store.get(recordings, $id);
  // The transcript may still have to be made from it.
  if (store.get(dueTexts, $id)?.from === 'transcrpt' || store.get(unheardMeetings, $id)?.isPassing)
    return true;
  if (!recording || !keepsNoRecording(store, meeting)) return true;
  const isGone = await withSent($id, async () => {
    const names = (await listSent(files, $id)).map(({ name }) => name);
    return files.whileStill(names, async () => {
      if ((await compareSent(service, $id)).some(({ arrived, used }) => arrived > used)) return false;
      // Marked before the files go, so that nothing is added afterwards.
      store.save(discardedRecordings, $id, { seconds: (recording.follows ?? 0) + recording.duration });
      await files.removeFolder(recordingFolder($id));
      return true;
    });
  });
  if (!isGone) return false;
  const others = (recording.others ?? []).map((other) => other.$id);
  for (const other of others) await files.remove(attachmentFile($id, other));
  store.transaction(() => {
    store.remove(recordings, $id);
    store.remove(sentSounds, $id);
    forgetSounds(store, $id);
    store.remove(unheardMeetings, $id);
    store.update(meetingContents, $id, ({ speechData }) => {
      // What came late may hold no words, as of a call that was held.
      const text = speechData?.some(wasSaid) ? PART_REFUSED : GONE_UNHEARD;
      return { speechData: speechData?.map((line) => (wasSaid(line) ? line : { ...line, text })) ?? null };
    });
    store.update(meetings, $id, ({ documents }) => ({
      documents: documents.filter((document) => !others.includes(document.$id)),
    }));
  });
  return true;
}
