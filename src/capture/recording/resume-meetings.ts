import type { ShowAlert } from '../../ui/alerts.tsx';
import { heldMeeting } from './held-meeting.ts';
import { useHeldMeetings } from './held-state.ts';
import { resumeUploads } from './microphone/recording-upload.ts';

/**
 * Goes on with what earlier pages have left here: a recording that a reload has interrupted, sound that wasn't sent, and
 * meetings that couldn't be ended.
 */
export async function resumeMeetings(showAlert: ShowAlert): Promise<void> {
  for (const state of Object.values(useHeldMeetings.getState())) {
    const held = heldMeeting(state, showAlert);
    // Few pages need the code that records.
    if (held.isInterrupted) void (await import('./record-meeting.ts')).recordMeeting(held, true);
    else held.resume();
  }
  await resumeUploads(showAlert);
}
