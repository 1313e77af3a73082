import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { isRefusedForGood } from '../../core/api/errors.ts';
import { atLogout } from '../../core/logout.ts';
import { finishMeeting } from '../../meetings/meetings.ts';
import { finishNotes } from '../../notes/typed-notes.ts';
import { Logger } from '../../ui/logger.ts';
import { showNotice } from '../../ui/notices.ts';
import { getSessionStorage, setSessionStorage } from '../../ui/session-storage.ts';
import { useActiveCallSource } from './active-source.ts';
import { endMeeting, readAgain, useIsEnding } from './end-meeting.ts';
import type { HeldMeeting } from './meeting-sources.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import { isSessionOver } from './microphone/upload-errors.ts';

/** Pause between two tries to end a meeting. */
const PAUSE_MS = 5000;

/** Place of the id of a meeting that its member wants to end. It outlives a reload. */
const UNENDED = 'unended-meeting';

/** Whether a meeting couldn't be ended yet. */
export const isUnended = (meetingId: string) => getSessionStorage(UNENDED, '') === meetingId;

const mayPass = (error: unknown) => !isRefusedForGood(error) || isSessionOver(error);

/** Gives up ending the last meeting that couldn't be ended. */
let giveUp = () => {};
atLogout(() => giveUp());

// Whoever connects another source goes on with the meeting.
useActiveCallSource.subscribe(({ meetingId }) => {
  if (meetingId && isUnended(meetingId)) giveUp();
});

/** Ends a meeting for its member. Where that fails, it is tried again and again, and the member told. */
export async function endForGood(meeting: HeldMeeting, finish: () => Promise<void>): Promise<void> {
  const { meetingId } = meeting;
  try {
    await endMeeting(meeting, finish);
  } catch (error) {
    if (mayPass(error) && !isUnended(meetingId)) keepEnding(meeting);
    throw error;
  }
  if (isUnended(meetingId)) giveUp();
}

/** Tries to end a meeting until it has ended: its open page alone would keep it alive for ever. */
export function keepEnding(meeting: HeldMeeting): void {
  const { teamId, meetingId, showAlert } = meeting;
  giveUp();
  setSessionStorage(UNENDED, meetingId);
  const finish = () => finishMeeting({ teamId, meetingId });
  const finishAloud = () =>
    finish().catch((error) => {
      showAlert(formatErrorMessage(error), 'error');
      throw error;
    });
  const closeNotice = showNotice({
    message: 'Your meeting has not ended yet. Noterra keeps trying.',
    severity: 'warning',
    action: {
      label: 'End Recording',
      onClick: () => void endForGood(meeting, finishAloud).catch(Logger.error),
    },
  });

  let isOver = false;
  let timer: ReturnType<typeof setTimeout>;
  giveUp = () => {
    isOver = true;
    clearTimeout(timer);
    closeNotice();
    setSessionStorage(UNENDED, undefined);
    giveUp = () => {};
  };
  /** Nobody is told of a try that fails, and nothing moves on the page. */
  const tryAgain = async () => {
    try {
      await uploadOf(teamId, meetingId).finish();
      await finishNotes(meetingId);
      if (isOver || useIsEnding.getState()[meetingId]) return planNext();
      await finish();
      readAgain(meeting);
    } catch (error) {
      Logger.info('The meeting can’t be ended yet:', error);
      if (mayPass(error)) return planNext();
    }
    if (!isOver) giveUp();
  };
  const planNext = () => {
    if (!isOver) timer = setTimeout(tryAgain, PAUSE_MS);
  };
  planNext();
}
