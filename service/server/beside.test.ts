import { expect, it } from 'vitest';
import { beside, Threads, workFor } from './beside.ts';

const code = `
  export const double = async (number) => number * 2;
  export const fail = () => { throw new Error('no') };
  export const neverEnd = () => { for (;;); };
  export const fillMemory = () => { const all = []; for (;;) all.push([all.length]); };
  export const fillBuffers = () => { const all = []; for (;;) all.push(new Uint8Array(1e7).fill(1)); };
`;

interface Work {
  double(number: number): Promise<number>;
  fail(): void;
  neverEnd(): void;
  fillMemory(): void;
  fillBuffers(): void;
}

const threads = new Threads({ most: 3, seconds: 0.5, megabytes: 500, waitMs: 60_000 });
const work = beside<Work>(new URL(`data:text/javascript,${encodeURIComponent(code)}`), threads);

it('gives what the function gives, and refuses what takes too much time or memory', async () => {
  const tooMuch = [work.neverEnd, work.fillBuffers, work.fillMemory].map((endless) =>
    expect(endless()).rejects.toThrow('takes_too_long'),
  );
  expect(await Promise.all([1, 2, 3, 4, 5].map(work.double))).toEqual([2, 4, 6, 8, 10]);
  await Promise.all(tooMuch);
  await expect(work.fail()).rejects.toThrow('no');
  expect(await work.double(6)).toBe(12);
});

it('lets nobody wait for all that another member has begun', async () => {
  let ended = 0;
  const endless = Array.from({ length: 6 }, () =>
    workFor('ada', work.neverEnd).catch(() => {
      ended++;
    }),
  );
  expect(await workFor('carl', () => Promise.all([1, 2, 3].map(work.double)))).toEqual([2, 4, 6]);
  expect(ended).toBe(0);
  await Promise.all(endless);
});
