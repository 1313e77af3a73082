import { paths } from '../../src/core/api/paths.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { begunUploads } from '../meetings/feeding-sources.ts';
import { anInterruption, presserOf, refuseUntold } from '../meetings/interruptions.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { playingAddress, recordingName, recordings } from '../recordings/recordings.ts';
import { Refusal } from '../server/refusal.ts';
import { get, post, type Sends } from '../server/routing.ts';
import { renewRecording, startProcessing } from './processing.ts';

/**
 * Ends the meeting. A repeated request, as after a lost answer, finds it ended and succeeds; by the same request
 * a page says that the rest of a recording has come, and hears once it can be played.
 */
async function endMeeting(context: MeetingContext & Sends<typeof anInterruption>): Promise<void> {
  const { interrupts } = await context.body(anInterruption);
  const { $id } = context.meeting;
  const size = await context.files.size(recordingName($id, 'upload'));
  // An empty file has the size of a missing one.
  if (size === 0 || size !== context.store.get(recordings, $id)?.uploaded) await checkUpload(context, $id);
  // Another member may have ended it meanwhile.
  const meeting = context.store.get(meetings, $id);
  if (meeting && isLive(meeting)) {
    refuseUntold(context, meeting, interrupts);
    context.store.remove(begunUploads, $id);
    startProcessing(context, $id, undefined, presserOf(context));
  } else await renewRecording(context, $id);
}

/**
 * Address from which a player reads the recording. A file that storage has lost is made again. Late sound, from a page
 * that never got to report it, joins the recording for the next time: nobody waits for that.
 */
async function playRecording(context: MeetingContext): Promise<string> {
  const { store, files, meeting } = context;
  const isLost = async () => {
    const recording = store.get(recordings, meeting.$id);
    return recording !== undefined && !(await files.exists(recording.name));
  };
  if (await isLost()) {
    await renewRecording(context, meeting.$id);
    if (await isLost()) throw new Refusal(404, 'recording_lost');
  } else if (store.get(recordings, meeting.$id)) {
    renewRecording(context, meeting.$id).catch(console.error);
  }
  return playingAddress(context);
}

/** Access to end a live meeting, and to report the rest of an ended one's recording, which playing it adds too. */
const mayEnd: typeof mayView = (context) => {
  const found = mayView(context);
  return isLive(found.meeting) ? mayEdit(context) : found;
};

const { finishMeeting, recordings: recordingPaths } = paths.v1.teams.meetings;

export const processingRoutes = [
  post(finishMeeting, mayEnd, endMeeting),
  get(recordingPaths.getRecordingUrl, mayView, playRecording),
];
