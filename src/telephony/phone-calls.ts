import { findCall, hangUp, type OngoingCall, type OutboundCall, useCalls } from './calls.ts';
import { placeTelnyxCall } from './telnyx-calls.ts';
import { placeTwilioCall } from './twilio-calls.ts';

/** Handlers for the events of a call. */
export interface CallEvents {
  /** Called when somebody has answered, or the far end sends sound already. */
  onConnected: () => void;
  /** Called when the call is over for any reason and its meeting is free for another source. */
  onEnded: (how: Awaited<OngoingCall['over']>) => void;
  /** Receives the microphone's level, from 0 to 100. */
  onLevel: (level: number) => void;
}

type HangUp = () => Promise<void>;

function follow(id: string, { onConnected, onEnded, onLevel }: CallEvents): HangUp {
  const call = findCall(id);
  // The call has failed at once.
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

/** Places a call through the calling system of its caller ID. Returns the function that hangs it up. */
export async function placeCall(call: OutboundCall, events: CallEvents): Promise<HangUp> {
  const place = call.callerId.voipSystem === 'telnyx' ? placeTelnyxCall : placeTwilioCall;
  return follow(await place(call), events);
}

export const isCallOf =
  (wanted: string) =>
  ({ meetingId }: OngoingCall): boolean =>
    meetingId === wanted;

/** Connects the handlers to a meeting's call, if one is going on in this window. */
export function followCall(meetingId: string, events: CallEvents): HangUp | undefined {
  const call = useCalls.getState().find(isCallOf(meetingId));
  return call && follow(call.id, events);
}
