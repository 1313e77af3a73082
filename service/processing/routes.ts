import { paths } from '../../src/core/api/paths.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { type MeetingCall, meetingOf } from '../meetings/meeting-access.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { recordingName, recordings } from '../recordings/recordings.ts';
import { member, post, type Route } from '../server/routing.ts';
import { addLateSound, startProcessing } from './processing.ts';

/**
 * Ends the meeting. A repeated request, as after a lost answer, finds it ended and succeeds; by the same request
 * a page says that the rest of a recording has come, and hears once it can be played.
 */
async function endMeeting(call: MeetingCall): Promise<void> {
  const { $id } = meetingOf(call, 'edit');
  const known = call.store.get(recordings, $id)?.uploaded ?? 0;
  const isNewUpload = (await call.files.size(recordingName($id, 'upload'))) !== known;
  if (isNewUpload) await checkUpload(call, $id);
  // Another member may have ended it meanwhile.
  if (isLive(meetingOf(call, 'edit'))) startProcessing(call, $id);
  else await addLateSound(call, $id);
}

export const processingRoutes: Route[] = [post(paths.v1.teams.meetings.finishMeeting, member, endMeeting)];
