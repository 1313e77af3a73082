import { paths } from '../../src/core/api/paths.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { type MeetingCall, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { playingAddress, recordingName, recordings } from '../recordings/recordings.ts';
import { Refusal } from '../server/refusal.ts';
import { get, post, type Route } from '../server/routing.ts';
import { renewRecording, startProcessing } from './processing.ts';

/**
 * Ends the meeting. A repeated request, as after a lost answer, finds it ended and succeeds; by the same request
 * a page says that the rest of a recording has come, and hears once it can be played.
 */
async function endMeeting(call: MeetingCall): Promise<void> {
  const { $id } = call.meeting;
  const known = call.store.get(recordings, $id)?.uploaded ?? 0;
  const isNewUpload = (await call.files.size(recordingName($id, 'upload'))) !== known;
  if (isNewUpload) await checkUpload(call, $id);
  // Another member may have ended it meanwhile.
  const meeting = call.store.get(meetings, $id);
  if (meeting && isLive(meeting)) startProcessing(call, $id);
  else await renewRecording(call, $id);
}

/**
 * The address from which a player reads the recording. A file that storage has lost is made again. Sound that came later
 * than the end, of a page that never got to say so, joins it for the next time: nobody waits for that.
 */
async function playRecording(call: MeetingCall): Promise<string> {
  const { store, files, meeting } = call;
  const isLost = async () => {
    const recording = store.get(recordings, meeting.$id);
    return recording !== undefined && !(await files.exists(recording.name));
  };
  if (await isLost()) {
    await renewRecording(call, meeting.$id);
    if (await isLost()) throw new Refusal(404, 'recording_lost');
  } else if (store.get(recordings, meeting.$id)) {
    renewRecording(call, meeting.$id).catch(console.error);
  }
  return playingAddress(call);
}

const { finishMeeting, recordings: recordingPaths } = paths.v1.teams.meetings;

export const processingRoutes: Route[] = [
  post(finishMeeting, mayEdit, endMeeting),
  get(recordingPaths.getRecordingUrl, mayView, playRecording),
];
