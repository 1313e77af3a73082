import { getAccessToken } from '../../core/session.ts';
import { askToSignInAgain } from '../../core/sign-in-again.ts';
import { finishNotes, formatNotesError } from '../../notes/typed-notes.ts';
import type { HeldMeeting } from './held-meeting.ts';
import { formatEndError, isSessionOver } from './microphone/upload-errors.ts';

/** Does something, and once more after a new sign-in if the session was over. */
export async function whileSignedIn(send: () => Promise<void>): Promise<void> {
  try {
    await send();
  } catch (error) {
    if (!isSessionOver(error)) throw error;
    await askToSignInAgain(getAccessToken());
    await send();
  }
}

/** Settles once all that was recorded and typed here has arrived. Rejects, once the member was told, if it can't now. */
export async function sendRest({ upload, meetingId, showAlert }: HeldMeeting): Promise<void> {
  await whileSignedIn(() => upload.finish()).catch((error) => {
    showAlert(formatEndError(error), 'error');
    throw error;
  });
  await whileSignedIn(() => finishNotes(meetingId)).catch((error) => {
    showAlert(formatNotesError(error), 'error');
    throw error;
  });
}
