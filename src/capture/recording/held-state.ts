import { create } from 'zustand';
import { AudioLevel } from '../../audio/level.ts';
import { currentPath } from '../../core/desktop-form.ts';
import type { MeetingIds } from '../../meetings/meeting.ts';
import type { Interruption } from '../../meetings/meetings.ts';
import { formatNewIds } from '../../ui/ids.ts';
import { getSessionStorage, setSessionStorage } from '../../ui/session-storage.ts';
import type { CallSource, CallSourceStatus } from './meeting-sources.ts';

export type HeldStatus =
  /** Nothing feeds the meeting from this window, or a source is on its way or feeds it. */
  | CallSourceStatus
  /** Its source has ended as its page was left, which says so when it opens again. */
  | 'cut-off'
  /** It is being ended. Nothing is connected to it any more. */
  | 'ending'
  /** Its member has ended it, but that couldn't be done yet and is tried again. */
  | 'unended';

export interface UploadedFile {
  name: string;
  /** Sent share, from 0 to 1. */
  progress: number;
  cancel: () => void;
}

/** How the microphone of a recording does. */
export interface MicrophoneReport {
  /** Time at which it was still to be recorded, brought up to date each second. */
  wantedAt?: number;
  /** Why it isn't recorded now, although it is to be. */
  pause?: string;
  /** Whether nothing is heard from it, as from a muted headset. */
  isSilent?: boolean;
  /** Its name, if it has taken the place of the first one. */
  substitute?: string;
}

/** How a meeting stands that is held in this window. */
export interface HeldState extends MeetingIds, Interruption, MicrophoneReport {
  status: HeldStatus;
  /** What feeds the meeting, or has fed it until it was cut off. */
  source?: CallSource;
  /** Whether the source runs outside this window: in the service, or in a colleague's browser. */
  isElsewhere: boolean;
  /** The file that is being stored as its recording, to end it. */
  file?: UploadedFile;
}

type HeldStates = Readonly<Record<string, HeldState>>;

const STORED = 'held-meetings';

/** Whether a path is that of the page on which a meeting is held. */
export const isPageOf = ({ meetingId }: Pick<MeetingIds, 'meetingId'>, pathname: string): boolean =>
  formatNewIds(/\/meetings\/(\w+)(?:\/companion)?$/.exec(pathname)?.[1] ?? '') === meetingId;

/** Time after which a page that is loaded anew no longer goes on recording by itself. */
const LONGEST_RELOAD_MS = 60_000;

/** How a meeting stands once its window was loaded anew, if anything is left to do. */
function afterReload({ file: _, ...state }: HeldState): HeldState[] {
  const { status, isElsewhere, wantedAt } = state;
  if (status === 'ending' || status === 'unended') return [{ ...state, status: 'unended' }];
  const isReloaded = isPageOf(state, currentPath());
  if (wantedAt && isReloaded && Date.now() - wantedAt < LONGEST_RELOAD_MS) {
    return [{ ...state, status: 'connecting' }];
  }
  const hasEnded = wantedAt || (status === 'connected' && !isElsewhere);
  return hasEnded || status === 'cut-off' ? [{ ...state, status: 'cut-off' }] : [];
}

/** The meetings that are held in this window, by their ids. Only `HeldMeeting` changes them. */
export const useHeldMeetings = create<HeldStates>()(() => {
  const left = Object.values(getSessionStorage<HeldStates>(STORED, {})).flatMap(afterReload);
  return Object.fromEntries(left.map((state) => [state.meetingId, state]));
});
useHeldMeetings.subscribe((states) => setSessionStorage(STORED, states));

/** Input level of what this window feeds a meeting with. */
export const sourceLevel = new AudioLevel();

export const isFed = ({ status }: HeldState): boolean => status === 'connecting' || status === 'connected';

/** Selects the meeting that this window feeds; there is one at a time. */
export const findFed = (states: HeldStates): HeldState | undefined => Object.values(states).find(isFed);

/** Selects the meeting whose recording is wanted in this window. */
export function findRecorded(states: HeldStates): MeetingIds | undefined {
  const { source, teamId, meetingId } = findFed(states) ?? {};
  return source === 'local' && teamId && meetingId ? { teamId, meetingId } : undefined;
}

/** Whether a bar is in view in which the recording can be seen and stopped. */
export const useShownBar = create(() => ({ isShown: false }));
