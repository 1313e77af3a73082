import { QueryClient } from '@tanstack/react-query';
import { ServiceError } from './api/errors.ts';

/** Only what may heal by itself is asked again: no answer at all, or a fault of the service. */
function mayHeal(error: Error): boolean {
  return error instanceof ServiceError && (error.status === undefined || error.status >= 500);
}

const RARELY_MS = 15 * 60_000;

/** What was read from the service, by key. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 10_000,
      retry: (failures, error) => failures < 1 && mayHeal(error),
      retryDelay: 1000,
      // What changes more often has a rule of its own.
      refetchOnWindowFocus: ({ state }) => Date.now() - state.dataUpdatedAt > RARELY_MS,
      // A lost connection is a failure to show, not a reason to wait in silence.
      networkMode: 'always',
    },
    mutations: { networkMode: 'always' },
  },
});
