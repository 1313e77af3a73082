import { useSyncExternalStore } from 'react';

/** Above this the member counts as speaking; it stands for -30 dB. */
const LOUD = 50;

let level = 0;
let frame = 0;
const listeners = new Set<() => void>();

/** In the time of `performance.now()`: when a level last came, was more than 0, and was loud. */
const times = { reported: 0, heard: 0, loud: 0 };

/** Takes the input level of the active source, from 0 to 100, as often as it comes. */
export function reportLevel(next: number): void {
  level = next;
  times.reported = performance.now();
  if (next > 0) times.heard = times.reported;
  if (next > LOUD) times.loud = times.reported;
  if (frame || listeners.size === 0) return;
  frame = requestAnimationFrame(() => {
    frame = 0;
    for (const listener of listeners) listener();
  });
}

export const getLevelTimes = (): Readonly<typeof times> => times;

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The level as a whole number; redraws its component at most once a frame. */
export const useLevel = () => useSyncExternalStore(subscribe, () => Math.round(level));
