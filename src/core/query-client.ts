import { notifyManager, QueryCache, QueryClient } from '@tanstack/react-query';
import { whenTextIsLetGo } from '../ui/typed-text/held-text.ts';
import { isOutsideTeam, isRefused, ServiceError } from './api/errors.ts';
import { whenWorkEnds } from './ongoing-work.ts';

/** Whether a failed read may succeed when tried again: there was no answer at all, or the service had a fault. */
const mayHeal = (error: Error) => error instanceof ServiceError && !isRefused(error);

const RARELY_MS = 15 * 60_000;

/** Whether data that seldom changes is read again once somebody returns to the window. */
export const isOld = ({ state }: { state: { dataUpdatedAt: number } }): boolean =>
  Date.now() - state.dataUpdatedAt > RARELY_MS;

export const teamsKey = ['teams'];

/**
 * Reads the member's teams again, after one of them has removed the member. That closes its pages, so it waits until no
 * recording or call is going on and no text is unsaved.
 */
async function refreshTeams(): Promise<void> {
  await whenWorkEnds();
  await whenTextIsLetGo();
  await queryClient.invalidateQueries({ queryKey: teamsKey }, { cancelRefetch: false });
}

// Screens learn of a change before the browser draws again. Told later, a pressed switch would jump back for a moment.
notifyManager.setScheduler(queueMicrotask);

/** Cache of all that was read from the service. */
export const queryClient = new QueryClient({
  queryCache: new QueryCache({
    onError: (error) => {
      if (isOutsideTeam(error)) void refreshTeams();
    },
  }),
  defaultOptions: {
    queries: {
      staleTime: 10_000,
      retry: (failures, error) => failures < 1 && mayHeal(error),
      retryDelay: 1000,
      // Data that changes more often has a rule of its own.
      refetchOnWindowFocus: isOld,
      // What failed for want of a connection comes by itself with the next one.
      refetchOnReconnect: ({ state }) => state.error !== null && mayHeal(state.error),
      // A lost connection is a failure to show, not a reason to wait in silence.
      networkMode: 'always',
    },
    mutations: { networkMode: 'always' },
  },
});
