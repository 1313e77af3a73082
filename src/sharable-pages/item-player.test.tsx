// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, render, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AlertProvider } from '../ui/alerts.tsx';
import { ItemPlayer } from './item-player.tsx';

const readAddress = vi
  .fn<() => Promise<string>>()
  .mockResolvedValueOnce('https://storage.example/snippet')
  .mockRejectedValue(new Error('offline'));

function Card() {
  const query = useQuery({ queryKey: ['address'], queryFn: readAddress, retry: false });
  return (
    <>
      <ItemPlayer query={query} mediaType="video" />
      {query.isError && 'Not renewed'}
    </>
  );
}

it('keeps the player when its address can’t be read again', async () => {
  const client = new QueryClient();
  const { container } = render(
    <QueryClientProvider client={client}>
      <AlertProvider>
        <Card />
      </AlertProvider>
    </QueryClientProvider>,
  );
  await waitFor(() => expect(container.querySelector('video')).not.toBeNull());
  const player = container.querySelector('video');
  await act(() => client.refetchQueries());
  await waitFor(() => expect(container.textContent).toContain('Not renewed'));
  expect(container.querySelector('video')).toBe(player);
});
