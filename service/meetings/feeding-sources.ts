import type { ActiveSource, Meeting } from '../../src/meetings/meeting.ts';
import { kind, type Store } from '../server/store.ts';
import { meetings } from './meetings.ts';
import { isPageOpen } from './open-pages.ts';

export interface FeedingSource {
  teamId: string;
  meetingId: string;
  accountId: string;
  type: NonNullable<ActiveSource['type']>;
  details: object;
  /** A bot records only once it was let in. */
  hasRecorded: boolean;
}

/** Everything that has fed a meeting; the id is the source's. */
export const feedingSources = kind<FeedingSource>('feeding-sources');

/** A bot finds its own way: a few seconds after it was sent it waits to be let in, and then it records. */
const BOT_STAGES = [
  { after: 8000, status: 'recording' },
  { after: 3000, status: 'waitingRoom' },
] as const;

/** What feeds the meeting by now. */
export function currentSource(store: Store, { $id, activeSource }: Meeting): ActiveSource | null {
  const status = activeSource?.options?.status;
  const connected = activeSource?.sourceId && store.get(feedingSources, activeSource.sourceId);
  if (!connected || !(status === 'connecting' || status === 'waitingRoom')) return activeSource;
  const age = Date.now() - Date.parse(connected.$createdAt);
  const stage = BOT_STAGES.find(({ after }) => age >= after);
  if (!stage || stage.status === status) return activeSource;
  const source = { ...activeSource, options: { status: stage.status } };
  store.update(meetings, $id, { activeSource: source });
  if (stage.status === 'recording') store.update(feedingSources, connected.$id, { hasRecorded: true });
  return source;
}

/**
 * The same for lists. A recording on a member's own computer is connected to nothing here; that the meeting's page is
 * open tells of it.
 */
export function listedSource(store: Store, meeting: Meeting): ActiveSource | null {
  const { $id, status, tags } = meeting;
  const isRecorded = status === 'created' && tags.includes('local') && isPageOpen($id);
  return currentSource(store, meeting) ?? (isRecorded ? { type: 'local' } : null);
}
