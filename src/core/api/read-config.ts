import type { keepPreviousData } from '@tanstack/react-query';

/** How a screen wants a shared read to behave. */
export interface ReadConfig {
  enabled?: boolean;
  refetchOnMount?: boolean | 'always';
  refetchOnReconnect?: boolean | 'always';
  /** Milliseconds. */
  refetchInterval?: number | false;
  refetchIntervalInBackground?: boolean;
  staleTime?: number;
  gcTime?: number;
  /** Shows what was read for the key before, until the new key's answer is there. */
  placeholderData?: typeof keepPreviousData;
}

/** For what is edited: each opening reads it anew, and no later read replaces what is being typed. */
export const ONE_FRESH_READ = { staleTime: 'static', gcTime: 0 } as const;
