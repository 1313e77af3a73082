import { useSyncExternalStore } from 'react';

/** Above this the member counts as speaking; it stands for -30 dB. */
const LOUD = 50;

let level = 0;
let lastReportAt = 0;
let lastLoudAt = 0;
let frame = 0;
const listeners = new Set<() => void>();

/** Takes the input level of the active source, from 0 to 100, as often as it comes. */
export function reportLevel(next: number): void {
  level = next;
  lastReportAt = performance.now();
  if (next > LOUD) lastLoudAt = lastReportAt;
  if (frame || listeners.size === 0) return;
  frame = requestAnimationFrame(() => {
    frame = 0;
    for (const listener of listeners) listener();
  });
}

/** When the source was last heard and last loud, in the time of `performance.now()`. */
export const getLevelTimes = () => ({ lastReportAt, lastLoudAt });

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The level as a whole number; redraws its component at most once a frame. */
export const useLevel = () => useSyncExternalStore(subscribe, () => Math.round(level));
