import { findMicrophoneProblem } from '../../audio/streams.ts';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { queryClient } from '../../core/query-client.ts';
import type { MeetingIds } from '../../meetings/meeting.ts';
import { disconnectActiveSource } from '../../meetings/meetings.ts';
import { readPreference } from '../../preferences/member-preferences.ts';
import { refreshCallerIds } from '../../telephony/caller-ids.ts';
import { formatCallProblem, type OutboundCall, useCalls } from '../../telephony/calls.ts';
import { type CallEvents, followCall, placeCall } from '../../telephony/phone-calls.ts';
import { Logger } from '../../ui/logger.ts';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import { type Attempt, adopt, connect } from './active-source.ts';
import type { CallSource, HeldMeeting } from './meeting-sources.ts';
import { sourceLevel } from './source-level.ts';

/** Connects a source that the service runs, so that it goes on without this window. */
export async function connectInService(
  source: CallSource,
  { teamId, meetingId, showAlert }: HeldMeeting,
  attach: () => Promise<void>,
): Promise<void> {
  try {
    await connect(source, teamId, meetingId, async ({ setStatus }) => {
      await attach();
      setStatus('connected');
      return () => disconnectActiveSource(teamId, meetingId);
    });
  } catch (error) {
    Logger.error(error);
    showAlert(formatErrorMessage(error, (error as Error).message), 'error');
  }
}

const callEvents = ({ isGivenUp, setStatus, onEnded }: Attempt): CallEvents => ({
  onConnected: () => setStatus('connected'),
  onEnded,
  onLevel: (level) => {
    if (!isGivenUp()) sourceLevel.report(level);
  },
});

/** Places a phone call into a meeting. Returns whether it came to a call; a failure is told to the member. */
export async function callPhone(
  { teamId, meetingId, showAlert }: HeldMeeting,
  call: Pick<OutboundCall, 'accountId' | 'callerId' | 'phoneNumber'>,
): Promise<boolean> {
  const { accountId, phoneNumber } = call;
  const problem = await findMicrophoneProblem();
  if (problem) {
    showAlert(problem, 'error');
    return false;
  }
  try {
    await connect('phone', teamId, meetingId, async (attempt) => {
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

/** Takes over a source that was feeding the meeting before its page was opened. */
export const takeOver = (source: CallSource, { teamId, meetingId }: MeetingIds) =>
  adopt(source, teamId, meetingId, (attempt) => {
    const follow = () => (source === 'phone' ? followCall(meetingId, callEvents(attempt)) : undefined);
    let hangUp = follow();
    // The window learns the meeting of an accepted call only after some seconds.
    const unsubscribe = useCalls.subscribe(() => {
      if (!attempt.isGivenUp()) hangUp ??= follow();
      if (attempt.isGivenUp() || hangUp) unsubscribe();
    });
    return () => hangUp?.() ?? disconnectActiveSource(teamId, meetingId);
  });
