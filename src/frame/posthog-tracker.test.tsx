// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render, waitFor } from '@testing-library/react';
import type { AxiosInstance } from 'axios';
import { MemoryRouter, useNavigate } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { PostHogTracker } from './posthog-tracker.tsx';

const fake = vi.hoisted(() => ({
  client: undefined as object | undefined,
  teams: [{ $id: 't1', name: 'One' }],
  scopes: ['*'],
}));
vi.mock('../core/product-analytics.ts', () => ({ useAnalyticsClient: () => fake.client }));
vi.mock('../core/account.tsx', () => ({ useAccountContext: () => ({ account: { $id: 'a1' } }) }));
vi.mock('../core/teams.tsx', () => ({ useTeamsContext: () => ({ teams: fake.teams }) }));
vi.mock('../core/permissions.tsx', () => ({ readScopes: () => fake.scopes }));

/** Answers of the service, each a moment later. */
const reads = vi.spyOn(instance as AxiosInstance, 'get').mockImplementation(async (path) => {
  await new Promise((resolve) => setTimeout(resolve, 10));
  const integrations = { bullhorn: { type: 'ats', connected: path.includes('t1') } };
  return { data: { data: path.endsWith('/voip') ? { seats: 2 } : integrations } };
});

let navigate: ReturnType<typeof useNavigate>;
function Navigation() {
  navigate = useNavigate();
  return null;
}

function open() {
  render(
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter initialEntries={['/app']}>
        <PostHogTracker />
        <Navigation />
      </MemoryRouter>
    </QueryClientProvider>,
  );
}

afterEach(() => {
  reads.mockClear();
  useTeamStore.getState().reset();
});

test('tells the member, the team and the views in this order, once each', async () => {
  const told: unknown[][] = [];
  const tell =
    (name: string) =>
    (...details: unknown[]) =>
      told.push([name, ...details]);
  fake.client = { identify: tell('identify'), group: tell('group'), capture: tell('capture') };
  open();
  act(() => useTeamStore.getState().setSelectedTeam({ $id: 't1', name: 'One' }));
  await waitFor(() => expect(told).toHaveLength(3));
  expect(told).toEqual([
    ['identify', 'a1'],
    ['group', 'team', 't1', { teamId: 't1', atsConnected: true, voipEnabled: true }],
    ['capture', '$pageview'],
  ]);

  await act(async () => navigate('/app/calls'));
  fake.scopes = ['meetings.view'];
  act(() => useTeamStore.getState().setSelectedTeam({ $id: 't2', name: 'Two' }));
  await waitFor(() => expect(told).toHaveLength(5));
  expect(told.slice(3)).toEqual([
    ['capture', '$pageview'],
    ['group', 'team', 't2', { teamId: 't2', atsConnected: false, voipEnabled: false }],
  ]);
});

test('reads nothing while analytics is not configured', () => {
  fake.client = undefined;
  open();
  expect(reads).not.toHaveBeenCalled();
});
