import { expect, it } from 'vitest';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { lengthOfSound } from './make-contents.ts';

it('counts no time as sound in which nothing was recorded, as while a computer was asleep', async () => {
  const isAsleep = (packet: number) => packet >= 100 && packet < 500_000;
  expect(await lengthOfSound(recordInBrowser(1, 500_100, isAsleep))).toBeCloseTo(200 * 0.06);
});
