import { paths } from '../../src/core/api/paths.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { type MeetingCall, mayEdit } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { recordingName, recordings } from '../recordings/recordings.ts';
import { post, type Route } from '../server/routing.ts';
import { addLateSound, startProcessing } from './processing.ts';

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
  else await addLateSound(call, $id);
}

export const processingRoutes: Route[] = [post(paths.v1.teams.meetings.finishMeeting, mayEdit, endMeeting)];
