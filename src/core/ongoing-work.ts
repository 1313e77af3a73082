import { create } from 'zustand';
import { guardPage } from '../ui/typed-text/page-guard.ts';

const useWork = create<{ running: number }>()(() => ({ running: 0 }));

/** Says that a recording or a call runs, until the returned function is called. Nothing reloads the page meanwhile. */
export function beginWork(): () => void {
  let ended = false;
  useWork.setState(({ running }) => ({ running: running + 1 }));
  return () => {
    if (ended) return;
    ended = true;
    useWork.setState(({ running }) => ({ running: running - 1 }));
  };
}

/** Until the returned function is called. A phone or a laptop that nobody touches would fall asleep over a recording. */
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

/** The same for work that would end with the window: whoever closes it is asked first. */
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

/** Settles once nothing runs, at once when nothing does. */
export function whenWorkEnds(): Promise<void> {
  return new Promise((resolve) => {
    if (!isWorkOngoing()) return resolve();
    const stop = useWork.subscribe(() => {
      if (isWorkOngoing()) return;
      stop();
      resolve();
    });
  });
}
