import type { CallerIdNumber } from './caller-ids.ts';
import { findCall, hangUp, type OngoingCall, useCalls } from './calls.ts';
import { placeTelnyxCall } from './telnyx-calls.ts';
import { placeTwilioCall } from './twilio-calls.ts';

export interface OutboundCall {
  accountId: string;
  teamId: string;
  /** The meeting into which the call is recorded. */
  meetingId: string;
  /** The number to call from; its calling system carries the call. */
  callerId: CallerIdNumber;
  phoneNumber: string;
  recordFromStart: boolean;
}

/** What a call tells while it lasts. */
export interface CallEvents {
  /** Answered, or the far end sends sound already. */
  onConnected: () => void;
  /** Hung up by either side, cancelled or failed, and the meeting is free for another source. */
  onEnded: (how: Awaited<OngoingCall['over']>) => void;
  /** The input level, from 0 to 100. */
  onLevel: (level: number) => void;
}

type HangUp = () => Promise<void>;

function follow(id: string, { onConnected, onEnded, onLevel }: CallEvents): HangUp {
  const call = findCall(id);
  // It failed at once.
  if (!call) {
    onEnded('unanswered');
    return async () => {};
  }
  if (call.isConnected) onConnected();
  const unsubscribe = useCalls.subscribe((_, before) => {
    if (findCall(id)?.isConnected && !before.find((other) => other.id === id)?.isConnected) onConnected();
  });
  call.line.reportLevel?.(onLevel);
  void call.over.then((how) => {
    unsubscribe();
    onEnded(how);
  });
  return () => hangUp(call);
}

/** Places a call; the calling number tells through which system. Gives what hangs it up. */
export async function placeCall(call: OutboundCall, events: CallEvents): Promise<HangUp> {
  const place = call.callerId.voipSystem === 'telnyx' ? placeTelnyxCall : placeTwilioCall;
  return follow(await place(call), events);
}

export const isCallOf =
  (wanted: string) =>
  ({ meetingId }: OngoingCall): boolean =>
    meetingId === wanted;

/** Takes over the ongoing call of a meeting, if there is one in this window. */
export function followCall(meetingId: string, events: CallEvents): HangUp | undefined {
  const call = useCalls.getState().find(isCallOf(meetingId));
  return call && follow(call.id, events);
}
