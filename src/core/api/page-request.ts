/** Asks for one page of a list. */
export interface PageRequest {
  cursor?: string;
  limit?: number;
}

/** A page of this many records still comes at once. */
const LARGEST_PAGE = 500;

/**
 * Asks for the page after those with `count` records; nothing when there is none. Each page is as long as all before
 * it, so that reading a long list again takes a few requests only.
 */
export const nextPageRequest = (cursor: string | null | undefined, count: number): PageRequest | undefined =>
  cursor ? { cursor, limit: Math.min(count, LARGEST_PAGE) } : undefined;
