import { expect, it } from 'vitest';
import { findAll, replyLong } from './read-long-lists.ts';
import { isEqual, kind, Store } from './store.ts';

it('reads and answers a list of several portions whole and in its order', async () => {
  const things = kind<{ teamId: string; size: number }>('long-listed-things');
  const store = new Store(':memory:');
  for (let size = 0; size < 240; size++) store.insert(things, { teamId: size % 2 ? 'a' : 'b', size });
  const found = await findAll(store, things, [isEqual('teamId', 'a')]);
  expect(found.map(({ size }) => size)).toEqual(Array.from({ length: 120 }, (_, index) => 2 * index + 1));

  const data = { things: found, none: [], left: undefined, total: 120 };
  const answer = await replyLong(async () => data);
  expect(answer.headers.get('content-type')).toBe('application/json');
  expect(await answer.text()).toBe(JSON.stringify({ data }));
});
