// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useHeldText } from '../ui/typed-text/held-text.ts';
import { ServiceError } from './api/errors.ts';
import { queryClient } from './query-client.ts';

it('reads the teams again once one has let the member go, but takes no unsaved text away', async () => {
  queryClient.setQueryData(['teams'], []);
  const areOld = () => queryClient.getQueryState(['teams'])?.isInvalidated;
  const typing = renderHook(() => useHeldText(true));
  const queryFn = () => Promise.reject(new ServiceError('team_not_found', 404));
  await expect(queryClient.fetchQuery({ queryKey: ['meetings'], queryFn })).rejects.toThrow();
  expect(areOld()).toBe(false);
  typing.unmount();
  await vi.waitFor(() => expect(areOld()).toBe(true));
});
