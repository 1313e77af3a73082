/*
 * Fills a member's 50 places with requests whose answers stay open, then frees single places to
 * see who moves up. Each `work` gives back whether its request had to wait, so the results show
 * the order in which places were given.
 */
import { once } from 'node:events';
import { PassThrough } from 'node:stream';
import { expect, it, vi } from 'vitest';
import { inPlace } from './member-places.ts';

it('works on some of a member’s requests at once, and on others when answers were read', async () => {
  const answers = Array.from({ length: 51 }, () => new PassThrough());
  const work = vi.fn(async (hasWaited: boolean) => hasWaited);
  const done = answers.map((answer) => inPlace('anna', answer, work));
  // Six begin at once. The next 44 have places but pause first, and the 51st waits for a place.
  expect(await Promise.all(done.slice(0, 6))).not.toContain(true);
  await Promise.all(done.slice(0, 50));
  expect(await inPlace('ben', undefined, work)).toBe(false);
  expect(work).toHaveBeenCalledTimes(51);
  // Its reader has gone.
  answers[7]!.destroy();
  expect(await done[50]).toBe(true);

  const waiting = Array.from({ length: 1000 }, () => inPlace('anna', undefined, work));
  await expect(inPlace('anna', undefined, work)).rejects.toThrow('too_many_requests');
  // Ending is not enough: the stream must also be read to its end before its place is free. That
  // one place then passes through all thousand, as they have no answer to wait for.
  answers[8]!.end();
  answers[8]!.resume();
  await once(answers[8]!, 'close');
  expect(new Set(await Promise.all(waiting))).toEqual(new Set([true]));
});

it('answers others between the requests that a member’s program sends at once', async () => {
  const events: string[] = [];
  const work = async () => void events.push('work');
  const all = Promise.all(Array.from({ length: 20 }, () => inPlace('ada', undefined, work)));
  setImmediate(() => events.push('answer'));
  await all;
  // Six works come before it, the other 14 after their pauses.
  expect(events.indexOf('answer')).toBe(6);
});
