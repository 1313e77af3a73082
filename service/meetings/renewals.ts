import type { ErrorCode } from '../../src/core/api/error-texts.ts';
import { kind, type Store } from '../server/store.ts';

/** Documents that are written anew since a member has asked for it; the id is the meeting's. */
export const renewals = kind<{
  /** Names of all that were asked for, and of those that aren't there yet. */
  asked: string[];
  left: string[];
  /** Why no more come. */
  failure?: { code: ErrorCode; message: string };
}>('document-renewals', { isOfMeeting: true });

/** Time for which a page tells of a failure: whoever asked may have closed it meanwhile. */
const LONGEST_TOLD_MS = 60 * 60_000;

/** How far the documents are that are written anew. */
export function renewalOf(store: Store, meetingId: string) {
  const { asked, left, failure, $updatedAt } = store.get(renewals, meetingId) ?? {};
  if (!asked || !left || (failure && Date.now() - Date.parse($updatedAt!) > LONGEST_TOLD_MS))
    return undefined;
  return { all: asked.length, left, failure };
}
