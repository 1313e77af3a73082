import type { keepPreviousData } from '@tanstack/react-query';

/** Options of a read that several screens share, for one of them. */
export interface ReadConfig {
  enabled?: boolean;
  refetchOnMount?: boolean | 'always';
  refetchOnWindowFocus?: boolean | 'always';
  refetchOnReconnect?: boolean | 'always';
  /** Milliseconds. */
  refetchInterval?: number | false;
  refetchIntervalInBackground?: boolean;
  staleTime?: number;
  gcTime?: number;
  /** Keeps the former key's data on screen until the new key's answer is there. */
  placeholderData?: typeof keepPreviousData;
}

/**
 * Options for a read of what is edited: each opening reads it anew, and no later read replaces what is being typed.
 */
export const ONE_FRESH_READ = { staleTime: 'static', gcTime: 0 } as const;
