import type { Meeting } from '../../src/meetings/meeting.ts';
import { writeLater } from '../meetings/due-texts.ts';
import { heldCall, recordersElsewhere, secondsRecorded } from '../meetings/feeding-sources.ts';
import { meetings } from '../meetings/meetings.ts';
import { finishRecording } from '../recordings/finish-recording.ts';
import {
  discardedRecordings,
  type FinishedRecording,
  recordings,
  showsPicture,
} from '../recordings/recordings.ts';
import { bringTalk } from '../recordings/sample-talk.ts';
import { compareSent, expectSound } from '../recordings/sent-sound.ts';
import { addTags } from '../recordings/sources.ts';
import { fileEnding } from '../server/files.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { discardRecording, keepsNoRecording } from './discard-recording.ts';

/** Tags for the sources of a recording. Of an upload, or of sound that came late, only the file tells. */
function sourceTags(store: Store, meetingId: string, recording: FinishedRecording): string[] {
  const { appended, recorded, uploaded } = recording;
  if (!appended && !recorded && !uploaded) return [];
  // Calls and the microphones beside them have left their tags already.
  const isLocal = (appended || recorded) && !heldCall(store, meetingId);
  return [
    ...(isLocal ? ['local'] : []),
    ...(uploaded ? ['upload'] : []),
    showsPicture(recording) ? 'video' : 'audio',
  ];
}

/** Length of what was heard and discarded before. Lengths are rounded, hence the second more. */
function secondsBefore(store: Store, $id: string): number | undefined {
  const discarded = store.get(discardedRecordings, $id);
  return discarded && (store.get(recordings, $id)?.follows ?? Math.floor(discarded.seconds) + 1);
}

/** Makes the file that people play, from all sound that has arrived of a meeting. */
export async function keepRecording(service: Service, meeting: Meeting): Promise<void> {
  const { store } = service;
  const { $id, accountId } = meeting;
  const follows = secondsBefore(store, $id);
  const isToStay = store.get(recordings, $id)?.isToStay;
  const isTalkDue = follows === undefined && recordersElsewhere(store, $id).length > 0;
  // Seconds of its calls, which may have been recorded only in part.
  const known = follows === undefined && !meeting.hasSampleTalk ? meeting.duration : 0;
  const recording =
    (await finishRecording(service, $id, known)) ?? (isTalkDue && (await bringTalk(service, $id)));
  if (!recording) return;
  // Players leave out a second that is not whole. A sample talk says nothing about the meeting's length.
  const duration = recording.isSample
    ? secondsRecorded(store, meeting)
    : Math.max(known, Math.floor((follows ?? 0) + recording.duration));
  const others = (recording.others ?? []).map((other, index) => ({
    $id: other.$id,
    filename: `Recording ${index + 2}${fileEnding(other.contentType)}`,
    filetype: other.contentType,
    uploadedBy: accountId,
    $createdAt: new Date().toISOString(),
  }));
  store.transaction(() => {
    store.remove(recordings, $id);
    store.insert(recordings, { $id, ...recording, follows, isToStay });
    expectSound(store, $id);
    store.update(meetings, $id, ({ documents, tags, hasSampleTalk }) => ({
      duration,
      // Lines of a sample that was discarded still stand in the transcript.
      hasSampleTalk: recording.isSample ?? (follows !== undefined && hasSampleTalk),
      tags: addTags(tags, ...sourceTags(store, $id, recording)),
      documents: [...documents.filter((one) => !others.some((other) => other.$id === one.$id)), ...others],
    }));
  });
}

/** Whether a meeting's recording is there and holds all sound that has arrived. It does where none of that is stored any more. */
export async function isRecordingWhole(service: Service, meetingId: string): Promise<boolean> {
  const recording = service.store.get(recordings, meetingId);
  if (recording && !(await service.files.exists(recording.name))) return false;
  return (await compareSent(service, meetingId)).every(
    ({ arrived, used }) => arrived === used || arrived === 0,
  );
}

/**
 * Discards a recording that its owner doesn't want to keep; any other stays for good. Sound that has arrived since it was
 * made is heard first.
 */
export async function discardOnceHeard(service: Service, meeting: Meeting): Promise<void> {
  const { store } = service;
  if (!keepsNoRecording(store, meeting)) {
    store.update(recordings, meeting.$id, { isToStay: true });
    return;
  }
  if (await discardRecording(service, meeting)) return;
  await keepRecording(service, meeting);
  writeLater(store, meeting.$id, 'transcrpt');
}
