import type { ShowAlert } from '../../ui/alerts.tsx';
import { useHeldMeetings } from './held-state.ts';
import { resumeUploads } from './microphone/recording-upload.ts';

/** Records what a reload has interrupted, and ends what couldn't be ended. */
async function resumeHeld(showAlert: ShowAlert): Promise<void> {
  const states = Object.values(useHeldMeetings.getState());
  if (states.length === 0) return;
  // Few pages need this code.
  const [{ heldMeeting }, { recordMeeting }] = await Promise.all([
    import('./held-meeting.ts'),
    import('./record-meeting.ts'),
  ]);
  for (const state of states) {
    const held = heldMeeting(state, showAlert);
    if (held.isInterrupted) void recordMeeting(held, true);
    else held.resume();
  }
}

/** Goes on with what earlier pages have left here: meetings that were held, and sound that wasn't sent. */
export async function resumeMeetings(showAlert: ShowAlert): Promise<void> {
  await Promise.all([resumeHeld(showAlert), resumeUploads(showAlert)]);
}
