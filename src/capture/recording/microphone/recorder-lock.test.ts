/*
 * Runs holdRecorder against the environment's own navigator.locks in real time: a second holder is
 * refused, a waiting one gets in, and a slow answer isn't taken for a refusal.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { holdRecorder, RecordedElsewhere } from './recorder-lock.ts';

afterEach(() => void vi.restoreAllMocks());

it('lets one tab at a time record a meeting, and the next one as soon as that has let go', async () => {
  const release = await holdRecorder('meeting');
  await expect(holdRecorder('meeting')).rejects.toThrow(RecordedElsewhere);
  const next = holdRecorder('meeting');
  // The waiting call has had its first refusal and sits in its pause of 200 ms.
  await wait(100);
  release();
  (await next)();
});

it('records also on a computer that is too busy to answer within a second', async () => {
  const { request } = navigator.locks;
  vi.spyOn(navigator.locks, 'request').mockImplementation(async (...asked: unknown[]) => {
    await wait(1100);
    return Reflect.apply(request, navigator.locks, asked);
  });
  (await holdRecorder('meeting'))();
});
