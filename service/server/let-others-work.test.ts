/*
 * Queues ten turns for one member before another asks, and expects the latter among the first
 * three instead of eleventh.
 */
import { expect, it } from 'vitest';
import { letOthersWork } from './let-others-work.ts';

it('lets members take turns, however much one of them does', async () => {
  const order: string[] = [];
  const work = async (accountId: string) => {
    await letOthersWork(accountId);
    order.push(accountId);
  };
  await Promise.all([...Array.from({ length: 10 }, () => work('anna')), work('ben')]);
  expect(order.indexOf('ben')).toBeLessThan(3);
});
