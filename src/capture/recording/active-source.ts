import { create } from 'zustand';
import { desktopBridge, subscribeToStopRequests } from '../../core/desktop-bridge.ts';
import { beginWork, beginWorkHere } from '../../core/ongoing-work.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { Logger } from '../../ui/logger.ts';
import { getSessionStorage, setSessionStorage } from '../../ui/session-storage.ts';
import type { CallSource, CallSourceStatus } from './meeting-sources.ts';
import { sourceLevel } from './source-level.ts';

interface ActiveCallSource {
  status: CallSourceStatus;
  source?: CallSource;
  /** Id of the meeting that the source feeds. */
  meetingId?: string;
  teamId?: string;
}

const NONE: ActiveCallSource = {
  status: 'inactive',
  source: undefined,
  meetingId: undefined,
  teamId: undefined,
};

/** The one source with which this window feeds a meeting, whichever screen connected it. */
export const useActiveCallSource = create<ActiveCallSource>()(() => NONE);

type End = () => Promise<unknown>;

/** One try to connect a source. Its reports change nothing once it was given up. */
export interface Attempt {
  isGivenUp: () => boolean;
  setStatus: (status: 'connecting' | 'connected') => void;
  /** Reports that the source has ended by itself. */
  onEnded: () => void;
}

interface Connection {
  endWork: () => void;
  /** Ends the source, also one that is still on its way. */
  end: End;
}

let active: Connection | undefined;

function forget(connection: Connection): boolean {
  if (active !== connection) return false;
  active = undefined;
  useActiveCallSource.setState(NONE);
  sourceLevel.report(0);
  return true;
}

/** Ends the active source and settles when it is ended. A failure is only logged: there is no way back. */
export async function disconnect(): Promise<void> {
  if (!active) return;
  const { source, status } = useActiveCallSource.getState();
  const { end, endWork } = active;
  forget(active);
  // The last sound is still being kept; until then the page mustn't be left.
  const ended = end()
    .catch((error) => Logger.error('A source could not be ended:', error))
    .finally(endWork);
  // A microphone that is still being opened is released when it comes. Everything else must be gone before
  // the next source is connected, or its late end would take that one with it.
  if (source !== 'local' || status === 'connected') await ended;
}

/** Forgets the active source without ending it: it goes on by itself, or has ended already. */
export function release(): void {
  if (!active) return;
  const { endWork } = active;
  forget(active);
  endWork();
}

/** Lets the page be left and reloaded while the active source goes on, which runs in the service. */
export const releasePage = () => active?.endWork();

/** Makes room for another source. A bot or call of another meeting goes on by itself: only its own end ends it. */
async function makeRoom(meetingId: string): Promise<void> {
  const { source, meetingId: fed } = useActiveCallSource.getState();
  if (source === 'local' || fed === meetingId) await disconnect();
  else release();
}

/**
 * Connects a source as the active one. `begin` returns the function that ends it. Rejects when `begin` does, unless
 * the attempt was given up meanwhile.
 */
export async function connect(
  source: CallSource,
  teamId: string,
  meetingId: string,
  begin: (attempt: Attempt) => Promise<End>,
): Promise<void> {
  // The work goes on from one source to the next.
  const endWork = beginWork();
  await makeRoom(meetingId);
  const connection: Connection = { endWork, end: async () => (await begun)() };
  active = connection;
  useActiveCallSource.setState({ source, teamId, meetingId, status: 'connecting' });
  const begun = begin({
    isGivenUp: () => active !== connection,
    setStatus: (status) => active === connection && useActiveCallSource.setState({ status }),
    onEnded: () => {
      if (forget(connection)) endWork();
    },
  });
  try {
    await begun;
  } catch (error) {
    endWork();
    if (forget(connection)) throw error;
  }
}

/** Takes over a source that was running before the screen opened, unless it is connected already. */
export async function adopt(
  source: CallSource,
  teamId: string,
  meetingId: string,
  follow: (attempt: Attempt) => End,
): Promise<void> {
  if (useActiveCallSource.getState().meetingId === meetingId) return;
  await connect(source, teamId, meetingId, async (attempt) => {
    attempt.setStatus('connected');
    return follow(attempt);
  });
}

const isRecordingHere = ({ source, status }: ActiveCallSource) =>
  source === 'local' && status === 'connected';

let endWorkHere: (() => void) | undefined;

const FED_MEETING = 'fed-meeting';

/** Ends a recording of this computer since its page was left, which offers to go on when it opens again. */
export function cutOff(): void {
  const { source, meetingId, status } = useActiveCallSource.getState();
  void disconnect();
  if (status === 'connected') setSessionStorage(FED_MEETING, { source, meetingId });
}

/** Source that ended since the page was left or reloaded while it fed the meeting from this tab, unless there is another. */
export function findCutOff(meetingId: string): 'local' | 'phone' | undefined {
  const fed = getSessionStorage<Pick<ActiveCallSource, 'source' | 'meetingId'>>(FED_MEETING, {});
  if (useActiveCallSource.getState().source || fed.meetingId !== meetingId) return undefined;
  return fed.source === 'local' || fed.source === 'phone' ? fed.source : undefined;
}

// A recording of this computer changes the tray, keeps its window open and, at its end, ends the automatic start.
useActiveCallSource.subscribe((now, before) => {
  const isHere = isRecordingHere(now);
  const { source, meetingId, status } = now;
  setSessionStorage(FED_MEETING, status === 'connected' ? { source, meetingId } : undefined);
  if (isHere !== isRecordingHere(before)) {
    desktopBridge?.onRecordingStatus(isHere ? 'in-progress' : 'idle');
    endWorkHere?.();
    endWorkHere = isHere ? beginWorkHere() : undefined;
  }
  if (before.source === 'local' && now.source !== 'local') {
    store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
  }
});

subscribeToStopRequests(() => {
  if (useActiveCallSource.getState().status === 'connected') void disconnect();
});
