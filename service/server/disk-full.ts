import { setTimeout as wait } from 'node:timers/promises';

const SQLITE_FULL = 13;

/** Failure like the system's own, for a file that would take the last room from everything else. */
export const makeRoomFailure = (): Error =>
  Object.assign(new Error('There is no room left on the disk.'), { code: 'ENOSPC' });

/** Whether something failed only because the disk has no room, so that it can be done once there is some. */
export function isDiskFull(error: unknown): boolean {
  const { code, errcode } =
    error instanceof Error ? (error as Error & { code?: unknown; errcode?: unknown }) : {};
  return code === 'ENOSPC' || code === 'EDQUOT' || errcode === SQLITE_FULL;
}

const PAUSE_MS = 2000;

/**
 * Does work that stores something. While there is no room for it, it is begun anew again and again: a full disk fails nothing
 * for good.
 */
export async function onceThereIsRoom<Result>(work: () => Promise<Result>): Promise<Result> {
  for (;;) {
    try {
      return await work();
    } catch (error) {
      if (!isDiskFull(error)) throw error;
    }
    await wait(PAUSE_MS, undefined, { ref: false });
  }
}
