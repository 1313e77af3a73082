import { create } from 'zustand';
import { guardPage } from '../ui/typed-text/page-guard.ts';
import { whenState } from '../ui/when-state.ts';

const useWork = create<{ running: number }>()(() => ({ running: 0 }));

/**
 * Marks a recording or a call as running until the returned function is called. Nothing reloads the page meanwhile.
 */
export function beginWork(): () => void {
  let ended = false;
  useWork.setState(({ running }) => ({ running: running + 1 }));
  return () => {
    if (ended) return;
    ended = true;
    useWork.setState(({ running }) => ({ running: running - 1 }));
  };
}

/** Keeps a phone or a laptop that nobody touches awake, until the returned function is called. */
export function keepAwake(): () => void {
  let lock: Promise<WakeLockSentinel | undefined> | undefined;
  // The browser takes the lock back whenever the page is hidden.
  const ask = () => {
    if (document.visibilityState !== 'visible') return;
    lock = navigator.wakeLock?.request('screen').catch(() => undefined);
  };
  ask();
  document.addEventListener('visibilitychange', ask);
  return () => {
    document.removeEventListener('visibilitychange', ask);
    void lock?.then((held) => held?.release());
  };
}

/**
 * Marks work as running that would end with the window: it keeps the device awake, and closing the window asks first.
 */
export function beginWorkHere(): () => void {
  const endWork = beginWork();
  const letSleep = keepAwake();
  const releasePage = guardPage();
  return () => {
    releasePage();
    letSleep();
    endWork();
  };
}

export const isWorkOngoing = () => useWork.getState().running > 0;
export const useIsWorkOngoing = () => useWork(({ running }) => running > 0);

/** Settles once no work is running. */
export const whenWorkEnds = () => whenState(useWork, ({ running }) => running === 0);
