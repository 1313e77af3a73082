import { store } from '../../core/store.ts';
import { useCalls } from '../../telephony/calls.ts';
import { cutOff, releasePage, useActiveCallSource } from './active-source.ts';
import { takeOver } from './connect-source.ts';
import { useIsEnding } from './end-meeting.ts';
import { getActiveSource, type HeldMeeting, runningSource } from './meeting-sources.ts';
import { getPreferLocalRecording } from './prefer-local-recording.ts';
import { recordMeeting } from './record-meeting.ts';

/** Longest wait for the service before recording begins by itself: a conversation doesn't wait for a slow network. */
const LONGEST_WAIT_MS = 500;

const wait = (milliseconds: number) =>
  new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds, undefined));

/** Whether the member wants meetings to be recorded by the microphone as soon as their page opens. */
export const recordsByItself = (): boolean =>
  store.getState().desktopPreferences.autoStartRecording || getPreferLocalRecording();

/**
 * Takes over what feeds a meeting already. If nothing does and `isWanted` is set, records the microphone. Does nothing
 * once the page is gone or another source is connected.
 */
export async function findSource(
  meeting: HeldMeeting,
  isShown: () => boolean,
  isWanted: boolean,
): Promise<void> {
  const { teamId, meetingId } = meeting;
  const reading = getActiveSource(teamId, meetingId).catch(() => null);
  const running = await (isWanted ? Promise.race([reading, wait(LONGEST_WAIT_MS)]) : reading);
  const isFed = useActiveCallSource.getState().meetingId === meetingId;
  if (!isShown() || isFed || useIsEnding.getState()[meetingId]) return;
  const source = runningSource(running);
  if (source) return takeOver(source, meeting);
  // The microphone isn't taken from somebody on the phone.
  if (isWanted && useCalls.getState().length === 0) await recordMeeting(meeting);
}

/**
 * Ends a recording of this computer when the page of its meeting closes; other sources go on. Returns whether there
 * was one.
 */
export function endWithPage(meetingId: string): boolean {
  const active = useActiveCallSource.getState();
  if (active.meetingId !== meetingId) return false;
  if (active.source !== 'local') {
    releasePage();
    return false;
  }
  cutOff();
  return true;
}
