import type { ShowAlert } from '../../ui/alerts.tsx';
import { useHeldMeetings } from './held-state.ts';
import { resumeUploads } from './microphone/recording-upload.ts';

/** Ends the meetings that couldn't be ended. */
async function resumeHeld(showAlert: ShowAlert): Promise<void> {
  const states = Object.values(useHeldMeetings.getState());
  if (states.length === 0) return;
  // Few pages need this code.
  const { heldMeeting } = await import('./held-meeting.ts');
  for (const state of states) heldMeeting(state, showAlert).resume();
}

/** Goes on with what earlier pages have left here: ends of meetings, and sound that wasn't sent. */
export async function resumeMeetings(showAlert: ShowAlert): Promise<void> {
  await Promise.all([resumeHeld(showAlert), resumeUploads(showAlert)]);
}
