import { findCall, hangUp, isTalking, type OngoingCall, type OutboundCall, useCalls } from './calls.ts';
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

/** Selects a meeting's call in this window. Of several, it is the one that the member talks on. */
export const callOf = (meetingId: string) => (calls: readonly OngoingCall[]) =>
  calls.findLast((call) => call.meetingId === meetingId);

/** Selects the call on which the member talks while another meeting is open. */
export const callBeside = (meetingId: string) => (calls: readonly OngoingCall[]) =>
  calls.findLast((call) => isTalking(call) && call.meetingId !== meetingId);

/** Connects the handlers to a meeting's call, if one is going on in this window. */
export function followCall(meetingId: string, events: CallEvents): HangUp | undefined {
  const call = callOf(meetingId)(useCalls.getState());
  return call && follow(call.id, events);
}
