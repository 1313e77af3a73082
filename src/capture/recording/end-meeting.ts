import { create } from 'zustand';
import { queryClient } from '../../core/query-client.ts';
import { getAccessToken } from '../../core/session.ts';
import { askToSignInAgain } from '../../core/sign-in-again.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { meetingKeys } from '../../meetings/meeting-details.ts';
import { finishNotes, formatNotesError } from '../../notes/typed-notes.ts';
import { Logger } from '../../ui/logger.ts';
import { disconnect, release, useActiveCallSource } from './active-source.ts';
import type { HeldMeeting } from './meeting-sources.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import { formatEndError, isSessionOver } from './microphone/upload-errors.ts';

/** Whether a meeting, by its id, is being ended in this window. Nothing is connected to it any more then. */
export const useIsEnding = create<Record<string, boolean>>()(() => ({}));

/** Ends what feeds a meeting from this window, and keeps the next page from recording by itself. */
export async function disconnectSource(meetingId: string): Promise<void> {
  store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
  if (useActiveCallSource.getState().meetingId === meetingId) await disconnect();
}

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
async function sendRest({ teamId, meetingId, showAlert }: HeldMeeting): Promise<void> {
  await whileSignedIn(() => uploadOf(teamId, meetingId).finish()).catch((error) => {
    showAlert(formatEndError(error), 'error');
    throw error;
  });
  await whileSignedIn(() => finishNotes(meetingId)).catch((error) => {
    showAlert(formatNotesError(error), 'error');
    throw error;
  });
}

/** Has the page of a meeting that has ended, and the lists, say so. */
export function readAgain(meeting: HeldMeeting): void {
  for (const queryKey of meetingKeys(meeting)) void queryClient.invalidateQueries({ queryKey });
}

/**
 * Ends a meeting once nothing of it is left here; `finish` asks the service for it. Rejects when it goes on, once the
 * member was told.
 */
export async function endMeeting(meeting: HeldMeeting, finish: () => Promise<void>): Promise<void> {
  const { meetingId } = meeting;
  useIsEnding.setState({ [meetingId]: true });
  try {
    await disconnectSource(meetingId);
    await sendRest(meeting);
    await whileSignedIn(finish);
  } finally {
    useIsEnding.setState({ [meetingId]: false });
  }
  readAgain(meeting);
}

/**
 * Brings what was recorded and typed here to a meeting that another member has ended. Returns whether all has arrived;
 * otherwise the member was told, and "End Recording" tries it again.
 */
export async function followEnd(meeting: HeldMeeting): Promise<boolean> {
  const { teamId, meetingId } = meeting;
  useIsEnding.setState({ [meetingId]: true });
  try {
    const { source, meetingId: fed } = useActiveCallSource.getState();
    if (source === 'local') await disconnectSource(meetingId);
    // A phone call goes on: people are still talking. Bots and conference calls have ended with the meeting.
    else if (source !== 'phone' && fed === meetingId) release();
    await uploadOf(teamId, meetingId).keepSending();
    await sendRest(meeting);
    return true;
  } catch (error) {
    Logger.error('The meeting has ended, but something of it is still here:', error);
    return false;
  } finally {
    useIsEnding.setState({ [meetingId]: false });
  }
}
