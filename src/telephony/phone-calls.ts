import type { CallerIdNumber } from '../core/caller-ids.ts';

export interface OutboundCall {
  teamId: string;
  meetingId: string;
  /** The number to call from; its calling system carries the call. */
  callerId: CallerIdNumber;
  phoneNumber: string;
  recordFromStart: boolean;
}

/** What a call tells while it lasts. */
export interface CallEvents {
  onRinging: () => void;
  /** Answered, or the far end sends sound already. */
  onConnected: () => void;
  /** Hung up by either side, cancelled or failed. */
  onEnded: () => void;
  /** The input level, from 0 to 100. */
  onLevel: (level: number) => void;
}

type HangUp = () => Promise<void>;

/** A call that can't be placed, with the sentence that says why. */
export class CallNotPossible extends Error {}

/** The phone calls of this window, whichever system carries them. */
export interface PhoneCalls {
  place: (call: OutboundCall, events: CallEvents) => Promise<HangUp>;
  /** Whether a call of this window feeds the meeting. */
  isOngoing: (meetingId: string) => boolean;
  /** Takes over the meeting's ongoing call. */
  follow: (meetingId: string, events: CallEvents) => HangUp | undefined;
  mute: (isMuted: boolean) => void;
  record: (isRecorded: boolean) => void;
  sendDigits: (digits: string) => void;
}

const none: PhoneCalls = {
  place: async () => {
    throw new CallNotPossible('Phone calls are not available here.');
  },
  isOngoing: () => false,
  follow: () => undefined,
  mute: () => {},
  record: () => {},
  sendDigits: () => {},
};

/** What the meeting screens call with; the calling systems take their place here when they are ready. */
export let phoneCalls = none;

/** Whether a calling system is there at all; without one, no screen pushes people towards a call. */
export const canPlaceCalls = () => phoneCalls !== none;

export function providePhoneCalls(calls: PhoneCalls): void {
  phoneCalls = calls;
}
