import type { RawAxiosRequestHeaders } from 'axios';
import { isOvertaken } from './errors.ts';

/** Number of the latest change in the service that an answer has told of. */
let latestChange: unknown;

export function noteLatestChange(headers: Record<string, unknown>): void {
  latestChange = headers['x-latest-change'] ?? latestChange;
}

/** Limit for tries, each of which fails only because somebody else has changed the same. */
const MOST_TRIES = 20;

/**
 * Changes what the service stores as a whole, such as a list, with optimistic locking. `change` reads it and sends it back, with
 * the given headers: the service then refuses it if a colleague was quicker, and all is done once more with what they have
 * stored.
 */
export async function changeStored<Result>(
  change: (unlessOvertaken: { headers: RawAxiosRequestHeaders }) => Promise<Result>,
): Promise<Result> {
  for (let tries = 1; ; tries++) {
    const headers = latestChange === undefined ? {} : { 'x-latest-change': String(latestChange) };
    try {
      return await change({ headers });
    } catch (error) {
      if (tries === MOST_TRIES || !isOvertaken(error)) throw error;
    }
  }
}
