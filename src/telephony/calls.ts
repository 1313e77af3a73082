import { create } from 'zustand';
import { atLogout } from '../core/logout.ts';
import { beginWorkHere } from '../core/ongoing-work.ts';
import { queryClient } from '../core/query-client.ts';
import { disconnectActiveSource, refreshMeetingLists } from '../meetings/meetings.ts';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { Logger } from '../ui/logger.ts';

/** What can't be done with a call, with the sentence that says why. */
export class CallNotPossible extends Error {}

export const formatCallProblem = (error: unknown) =>
  error instanceof CallNotPossible ? error.message : formatErrorMessage(error);

interface CallState {
  direction: 'INCOMING' | 'OUTGOING';
  /** "ringing" waits for the member's answer; what the member has placed is "connecting" until it rings there. */
  callStatus: 'connecting' | 'ringing' | 'in-progress';
  /** Somebody has answered, or the far end sends sound already. */
  isConnected: boolean;
  /** Milliseconds since 1970, from which the duration counts. */
  callStartTime?: number;
  from: string;
  to: string;
  callerName?: string;
  teamId?: string;
  meetingId?: string;
  /** The meeting of an accepted call is being looked up. */
  loadingMeeting: boolean;
  recording: boolean;
  muted: boolean;
  /** The member has hung up. */
  isHungUp: boolean;
}

/** What a calling system does with one of its calls. */
export interface Line {
  /** Incoming calls don't ring meanwhile. */
  silencesIncoming?: boolean;
  accept?: () => void;
  /** Ends the call, or refuses it while it rings. */
  hangUp: () => void;
  mute: (isMuted: boolean) => void;
  sendDigits: (digits: string) => void;
  /** Has the service record the call or not. Fails when it refuses. */
  record: (call: OngoingCall, isRecorded: boolean) => Promise<void>;
  /** Reports the microphone's level, from 0 to 100, until the call ends. */
  reportLevel?: (report: (level: number) => void) => void;
}

/** A phone call of this window, whichever system carries it. */
export interface OngoingCall extends CallState {
  id: string;
  line: Line;
  /** Settles once the call is over and its meeting free for another source. */
  over: Promise<CallEnd>;
}

/** "unanswered" when whoever was called didn't take the call, and the member hasn't given it up. */
type CallEnd = 'unanswered' | 'ended';

/** The phone calls of this window, the one that the member talks on last. They go on whatever page is open. */
export const useCalls = create<readonly OngoingCall[]>()(() => []);

/** Whether incoming calls may sound. On a meeting's live page they would be heard in its recording. */
export const useRingTone = create<boolean>()(() => true);

const setCalls = (change: (calls: readonly OngoingCall[]) => readonly OngoingCall[]) =>
  useCalls.setState(change, true);

export const findCall = (id: string) => useCalls.getState().find((call) => call.id === id);

export function changeCall(id: string, change: Partial<CallState>): void {
  setCalls((calls) => calls.map((call) => (call.id === id ? { ...call, ...change } : call)));
}

type NewCall = Omit<CallState, 'isConnected' | 'callStartTime' | 'loadingMeeting' | 'muted' | 'isHungUp'>;

const AT_FIRST = { isConnected: false, loadingMeeting: false, muted: false, isHungUp: false };

/** Shows a call to the screens until its `end`. */
export function addCall(state: NewCall, line: Line): { id: string; end: () => Promise<void> } {
  const { promise: over, resolve } = Promise.withResolvers<CallEnd>();
  const id = crypto.randomUUID();
  setCalls((calls) => [...calls, { ...AT_FIRST, ...state, id, line, over }]);
  const end = async () => {
    const ended = findCall(id);
    if (!ended) return;
    setCalls((calls) => calls.filter((other) => other !== ended));
    const { teamId, meetingId, direction, isConnected, callStartTime, isHungUp } = ended;
    if (teamId && meetingId) {
      // The next source waits for this, so it mustn't take long; the service notices by itself, too.
      await disconnectActiveSource(teamId, meetingId, { timeout: 5000 }).catch(Logger.error);
      refreshMeetingLists(queryClient, teamId);
    }
    const isAnswered = isConnected && callStartTime !== undefined;
    resolve(direction === 'OUTGOING' && !isAnswered && !isHungUp ? 'unanswered' : 'ended');
  };
  return { id, end };
}

/** Settles once the call is over and its meeting free for another source. */
export async function hangUp({ id, line, over }: OngoingCall): Promise<void> {
  changeCall(id, { isHungUp: true });
  line.hangUp();
  await over;
}

export async function recordCall(call: OngoingCall, recording: boolean): Promise<void> {
  await call.line.record(call, recording);
  changeCall(call.id, { recording });
}

/** Makes a call the one that the member talks on. */
export function talkOn(id: string): void {
  const call = findCall(id);
  if (call) setCalls((calls) => [...calls.filter((other) => other !== call), call]);
}

const isTalking = ({ callStatus }: OngoingCall) => callStatus !== 'ringing';

/** The microphone belongs to one call: whoever waits on another one doesn't hear what is said. */
const isSilenced = (call: OngoingCall, calls: readonly OngoingCall[]) =>
  isTalking(call) && (call.muted || call.id !== calls.findLast(isTalking)?.id);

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
    // Lists show what is being recorded.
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
  // The session is over already; the service frees the calls' meetings by itself.
  setCalls((all) => all.filter((call) => !isTalking(call)));
  for (const { line } of calls) line.hangUp();
});
