// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, render, screen } from '@testing-library/react';
import type { AxiosInstance } from 'axios';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { AlertProvider } from '../ui/alerts.tsx';
import { OAuthAuthorize } from './oauth-authorize.tsx';

const REQUEST = '/?response_type=code&client_id=a&redirect_uri=https://a.example/&code_challenge=c';

const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } });

const openPage = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <AlertProvider>
        <MemoryRouter initialEntries={[REQUEST]}>
          <OAuthAuthorize />
        </MemoryRouter>
      </AlertProvider>
    </QueryClientProvider>,
  );

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test('the question stays when a later read of the application fails', async () => {
  const get = vi
    .spyOn(instance as AxiosInstance, 'get')
    .mockResolvedValue({ data: { data: { client_name: 'Talent Map' } } });
  openPage();
  await screen.findByRole('button', { name: 'Allow' });
  get.mockRejectedValue(new Error('no_connection'));
  await act(() => queryClient.refetchQueries());
  // A page that is opened again shows at once what came of that.
  cleanup();
  openPage();
  expect(screen.getByRole('button', { name: 'Allow' })).toBeTruthy();
});
