import type { AxiosInstance, AxiosRequestConfig } from 'axios';
import { afterEach, expect, it, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { getMeetings } from './meetings.ts';

const get = vi.spyOn(instance as AxiosInstance, 'get');
afterEach(() => get.mockReset());

it('writes the filters of a meeting list as the service reads them', async () => {
  get.mockResolvedValue({ data: {} });
  const queryOf = async (filters: Partial<Parameters<typeof getMeetings>[0]>) => {
    await getMeetings({ teamId: 'T', ...filters });
    const [url, config] = get.mock.lastCall as [string, AxiosRequestConfig];
    return decodeURIComponent(instance.getUri({ url, params: config.params })).split('?&')[1] ?? '';
  };
  expect(await queryOf({})).toBe('');
  expect(await queryOf({ page: 0, accountId: ['a', 'b'], description: '', tag: [] })).toBe(
    'page=0&accountId=a&accountId=b&description=',
  );
  expect(await queryOf({ status: ['created'], meetingTypeId: ['x', 'null'], orderBy: 'dateASC' })).toBe(
    'status=["created"]&meetingTypeId=x&meetingTypeId=null&orderBy=dateASC',
  );
  expect(await queryOf({ meetingTypeId: ['x', 'all'] })).toBe('');
});
