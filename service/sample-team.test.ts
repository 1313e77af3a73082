import { expect, test, vi } from 'vitest';
import { serviceInMemory } from '../tests/service-in-memory.ts';
import { makeSampleTeam } from './sample-team.ts';

const countRecords = async ({ store, service }: ReturnType<typeof serviceInMemory>) => {
  await makeSampleTeam(service);
  return store.query('SELECT kind, count(*) AS count FROM records GROUP BY kind ORDER BY kind');
};

test('the sample team is whole after a first start that broke off', async () => {
  const brokenOff = serviceInMemory();
  vi.spyOn(brokenOff.service.files, 'write').mockRejectedValueOnce(new Error('The disk is full'));
  await expect(makeSampleTeam(brokenOff.service)).rejects.toThrow('The disk is full');

  expect(await countRecords(brokenOff)).toEqual(await countRecords(serviceInMemory()));
  // From then on, it is people's own.
  const count = await countRecords(brokenOff);
  expect(await countRecords(brokenOff)).toEqual(count);
});
