import { create } from 'zustand';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { atLogout } from '../core/logout.ts';
import { beginWorkHere } from '../core/ongoing-work.ts';
import { queryClient } from '../core/query-client.ts';
import { disconnectActiveSource, refreshMeetingLists } from '../meetings/meetings.ts';
import { Logger } from '../ui/logger.ts';
import type { CallerIdNumber } from './caller-ids.ts';

/** An action on a call that isn't possible; the message tells people why. */
export class CallNotPossible extends Error {}

export const formatCallProblem = (error: unknown) =>
  error instanceof CallNotPossible ? error.message : formatErrorMessage(error);

interface CallState {
  direction: 'INCOMING' | 'OUTGOING';
  /** An incoming call is "ringing" until it is answered, a placed one "connecting" until it rings. */
  callStatus: 'connecting' | 'ringing' | 'in-progress';
  /** Whether the call was answered, or the far end sends sound already. */
  isConnected: boolean;
  /** Start of the shown duration, in milliseconds since 1970. */
  callStartTime?: number;
  from: string;
  to: string;
  callerName?: string;
  teamId?: string;
  meetingId?: string;
  /** Whether the meeting of an accepted call is still being looked up. */
  loadingMeeting: boolean;
  recording: boolean;
  muted: boolean;
  /** Whether nothing comes from the member's microphone, as after a headset was unplugged. */
  isSilent: boolean;
  /** Whether the member has hung up. */
  isHungUp: boolean;
}

/** Control of one call, the same for each calling system. */
export interface Line {
  /** Whether incoming calls must not ring during this one. */
  silencesIncoming?: boolean;
  accept?: () => void;
  /** Ends the call, or refuses it while it rings. */
  hangUp: () => void;
  mute: (isMuted: boolean) => void;
  sendDigits: (digits: string) => void;
  /** Switches the recording in the service on or off. Fails when the service refuses. */
  record: (call: OngoingCall, isRecorded: boolean) => Promise<void>;
  /** Reports the microphone's level, from 0 to 100, until the call ends. */
  reportLevel?: (report: (level: number) => void) => void;
}

/** A phone call of this window, whichever system carries it. */
export interface OngoingCall extends CallState {
  id: string;
  line: Line;
  /** Resolves when the call is over and its meeting is free for another source. */
  over: Promise<CallEnd>;
}

/** A call that a member places into a meeting. */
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

/** A call ends "unanswered" when the called person didn't take it, and the member hasn't hung up before. */
type CallEnd = 'unanswered' | 'ended';

/** What has ended a conversation other than the member's own press. */
export interface ForeignEnd {
  /** Name of the colleague who has hung up. */
  endedBy?: string;
  /** Whether the connection was away at that time. */
  wasAway: boolean;
}

/** The last such end, which the member is told of on any page. */
export const useForeignEnd = create<{ end?: ForeignEnd }>()(() => ({}));

/** The phone calls of this window, on any page. The member talks on the last one. */
export const useCalls = create<readonly OngoingCall[]>()(() => []);

/** Whether incoming calls may ring aloud. On a meeting's live page the recording would hear them. */
export const useRingTone = create<boolean>()(() => true);

const setCalls = (change: (calls: readonly OngoingCall[]) => readonly OngoingCall[]) =>
  useCalls.setState(change, true);

export const findCall = (id: string) => useCalls.getState().find((call) => call.id === id);

export function changeCall(id: string, change: Partial<CallState>): void {
  setCalls((calls) => calls.map((call) => (call.id === id ? { ...call, ...change } : call)));
}

const AT_FIRST = {
  isConnected: false,
  loadingMeeting: false,
  muted: false,
  isSilent: false,
  isHungUp: false,
};

type NewCall = Omit<CallState, 'callStartTime' | keyof typeof AT_FIRST>;

/** Adds a call to the list until `end` is called. */
export function addCall(
  state: NewCall,
  line: Line,
): { id: string; end: (how?: ForeignEnd) => Promise<void> } {
  const { promise: over, resolve } = Promise.withResolvers<CallEnd>();
  const id = crypto.randomUUID();
  setCalls((calls) => [...calls, { ...AT_FIRST, ...state, id, line, over }]);
  const end = async (how: ForeignEnd = { wasAway: false }) => {
    const ended = findCall(id);
    if (!ended) return;
    setCalls((calls) => calls.filter((other) => other !== ended));
    const { teamId, meetingId, direction, isConnected, callStartTime, isHungUp } = ended;
    const isAnswered = isConnected && callStartTime !== undefined;
    if (isAnswered && !isHungUp) useForeignEnd.setState({ end: how });
    // Releasing the meeting's source would end another call of the same meeting.
    const isLast = !useCalls.getState().some((call) => call.meetingId === meetingId);
    if (teamId && meetingId && isLast) {
      // The next source waits for this, hence the short limit. The service also notices the call's end by itself.
      await disconnectActiveSource(teamId, meetingId, { timeout: 5000 }).catch(Logger.error);
      refreshMeetingLists(queryClient, teamId);
    }
    resolve(direction === 'OUTGOING' && !isAnswered && !isHungUp ? 'unanswered' : 'ended');
  };
  return { id, end };
}

/** Ends a call, and resolves when its meeting is free for another source. */
export async function hangUp({ id, line, over }: OngoingCall): Promise<void> {
  changeCall(id, { isHungUp: true });
  line.hangUp();
  await over;
}

export async function recordCall(call: OngoingCall, recording: boolean): Promise<void> {
  await call.line.record(call, recording);
  changeCall(call.id, { recording });
}

/** Switches the member to this call; the others are muted. */
export function talkOn(id: string): void {
  const call = findCall(id);
  if (call) setCalls((calls) => [...calls.filter((other) => other !== call), call]);
}

/** Whether a call was placed or accepted, so that it isn't only ringing here. */
export const isTalking = ({ callStatus }: OngoingCall) => callStatus !== 'ringing';

/** Whether a call gets no sound from the microphone: only the last call does, unless it is muted. */
const isSilenced = (call: OngoingCall, calls: readonly OngoingCall[]) =>
  isTalking(call) && (call.muted || call.id !== calls.findLast(isTalking)?.id);

/** Whether the other side should hear the member, but doesn't. */
export const isUnheard = (call: OngoingCall) => isTalking(call) && call.isSilent && !call.muted;

export const UNHEARD =
  'No sound is coming from your microphone, so the other side can’t hear you. Your call goes on with any microphone that you connect.';

let endWork: (() => void) | undefined;

useCalls.subscribe((calls, before) => {
  for (const call of calls) {
    const previous = before.find(({ id }) => id === call.id);
    const wasSilenced = previous !== undefined && isSilenced(previous, before);
    if (isSilenced(call, calls) !== wasSilenced) call.line.mute(!wasSilenced);
  }
  for (const { id, teamId, meetingId, isConnected } of calls) {
    const previous = before.find((other) => other.id === id);
    const isNew = isConnected && meetingId && !(previous?.isConnected && previous.meetingId);
    // Meeting lists show that the call is being recorded.
    if (isNew && teamId) refreshMeetingLists(queryClient, teamId);
  }
  if (calls.some(isTalking) === (endWork !== undefined)) return;
  if (endWork) {
    endWork();
    endWork = undefined;
  } else {
    endWork = beginWorkHere();
  }
});

atLogout(() => {
  const calls = useCalls.getState().filter(isTalking);
  // Taken off the list first, since a request to free their meetings would fail without a session. The service
  // frees them by itself.
  setCalls((all) => all.filter((call) => !isTalking(call)));
  for (const { line } of calls) line.hangUp();
});
