import { getAccessToken } from '../../core/session.ts';
import { askToSignInAgain } from '../../core/sign-in-again.ts';
import { finishNotes, formatNotesError } from '../../notes/typed-notes.ts';
import type { HeldMeeting } from './held-meeting.ts';
import { formatEndError, isSessionOver } from './microphone/upload-errors.ts';

/**
 * Takes a step towards the end of a meeting, and once more after a new sign-in if the session was over. Rejects after a
 * logout, whatever has become of the step: the next one would be taken in somebody else's session.
 */
export async function whileSignedIn({ session }: HeldMeeting, step: () => Promise<void>): Promise<void> {
  const take = async () => {
    session.throwIfAborted();
    await step().finally(() => session.throwIfAborted());
  };
  try {
    await take();
  } catch (error) {
    if (!isSessionOver(error)) throw error;
    await askToSignInAgain(getAccessToken());
    await take();
  }
}

/** Settles once all that was recorded and typed here has arrived. Rejects, once the member was told, if it can't now. */
export async function sendRest(held: HeldMeeting): Promise<void> {
  const { upload, meetingId, showAlert } = held;
  await whileSignedIn(held, () => upload.finish()).catch((error) => {
    showAlert(formatEndError(error, upload.isOnlyHere), 'error');
    throw error;
  });
  await whileSignedIn(held, () => finishNotes(meetingId)).catch((error) => {
    showAlert(formatNotesError(error), 'error');
    throw error;
  });
}
