import { findMicrophoneProblem } from '../../audio/streams.ts';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { queryClient } from '../../core/query-client.ts';
import { disconnectActiveSource } from '../../meetings/meetings.ts';
import { readPreference } from '../../preferences/member-preferences.ts';
import { refreshCallerIds } from '../../telephony/caller-ids.ts';
import { formatCallProblem, type OutboundCall, useCalls } from '../../telephony/calls.ts';
import { type CallEvents, followCall, placeCall } from '../../telephony/phone-calls.ts';
import { Logger } from '../../ui/logger.ts';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import type { Attempt, HeldMeeting } from './held-meeting.ts';
import type { CallSource } from './meeting-sources.ts';
import { sourceLevel } from './source-level.ts';

/** Connects a source that the service runs, so that it goes on without this window. */
export async function connectInService(
  source: CallSource,
  held: HeldMeeting,
  attach: () => Promise<void>,
): Promise<void> {
  try {
    await held.connect(source, async ({ onConnected }) => {
      await attach();
      onConnected();
      return () => disconnectActiveSource(held.teamId, held.meetingId);
    });
  } catch (error) {
    Logger.error(error);
    held.showAlert(formatErrorMessage(error, (error as Error).message), 'error');
  }
}

const callEvents = ({ isGivenUp, onConnected, onEnded }: Attempt): CallEvents => ({
  onConnected,
  onEnded,
  onLevel: (level) => {
    if (!isGivenUp()) sourceLevel.report(level);
  },
});

/** Places a phone call into a meeting. Returns whether it came to a call; a failure is told to the member. */
export async function callPhone(
  held: HeldMeeting,
  call: Pick<OutboundCall, 'accountId' | 'callerId' | 'phoneNumber'>,
): Promise<boolean> {
  const { teamId, meetingId, showAlert } = held;
  const { accountId, phoneNumber } = call;
  const problem = await findMicrophoneProblem();
  if (problem) {
    showAlert(problem, 'error');
    return false;
  }
  try {
    await held.connect('phone', async (attempt) => {
      const events = callEvents(attempt);
      const setting = await readPreference(queryClient, 'recordFromStart', { teamId, accountId }).catch(
        () => undefined,
      );
      return placeCall(
        { ...call, teamId, meetingId, recordFromStart: setting === true },
        {
          ...events,
          onEnded: (how) => {
            events.onEnded(how);
            if (how === 'unanswered') showAlert(`${formatPhoneNumber(phoneNumber)} did not answer.`, 'info');
          },
        },
      );
    });
    return true;
  } catch (error) {
    Logger.error(error);
    showAlert(formatCallProblem(error), 'error');
    // The number may have been taken back meanwhile.
    void refreshCallerIds(queryClient, teamId);
    return false;
  }
}

/** Takes over a source that runs already, unless the meeting has one. */
export async function takeOver(source: CallSource, held: HeldMeeting): Promise<void> {
  const { teamId, meetingId } = held;
  if (!held.isFree) return;
  await held.connect(source, async (attempt) => {
    attempt.onConnected();
    const follow = () => (source === 'phone' ? followCall(meetingId, callEvents(attempt)) : undefined);
    let hangUp = follow();
    // The window learns the meeting of an accepted call only after some seconds.
    const unsubscribe = useCalls.subscribe(() => {
      if (!attempt.isGivenUp()) hangUp ??= follow();
      if (attempt.isGivenUp() || hangUp) unsubscribe();
    });
    return () => hangUp?.() ?? disconnectActiveSource(teamId, meetingId);
  });
}
