import type { ActiveSource, Meeting, Presser } from '../../src/meetings/meeting.ts';
import type { ConsentLanguage } from '../../src/preferences/preference-table.ts';
import { kind, type Store } from '../server/store.ts';
import { isHeld } from './held-meetings.ts';
import { meetings } from './meetings.ts';

/** Bot in a video meeting, with its owner's preferences when it was sent. */
export interface SentBot {
  joinUrl: string;
  botName: string;
  /** Whether the meeting ends when everybody has left the video call. */
  finishOnTermination: boolean;
  /** Name of the view in which it films the call; null when it records sound alone. */
  view: string | null;
  /** Code of the language in which it announces the recording; null when it joins silently. */
  announcedIn: ConsentLanguage | null;
  writesInChat: boolean;
}

export interface FeedingSource {
  teamId: string;
  meetingId: string;
  accountId: string;
  type: NonNullable<ActiveSource['type']>;
  details: Record<string, unknown> & Partial<SentBot>;
  /** False for a bot until it was let in. */
  hasRecorded: boolean;
  /** The member who has disconnected it. */
  endedBy?: Presser;
}

/** Sources that have fed a meeting: microphones, bots and calls. */
export const feedingSources = kind<FeedingSource>('feeding-sources', { isOfMeeting: true });

/** Meetings, by their ids, to which a page has begun to upload a recording, until it ends them with it. */
export const begunUploads = kind<{ meetingId: string }>('begun-uploads', { isOfMeeting: true });

/** Calls, by their ids, that are over, until their meetings are. */
export const leavingCalls = kind<{
  meetingId: string;
  endTime: string;
  /** Time since which all that has come of its sound stands in the meeting's recording. */
  keptAt?: string;
}>('leaving-calls');

/** Whether a phone call has fed the meeting. */
export const heldCall = (store: Store, meetingId: string): boolean =>
  store.find(feedingSources, { meetingId }).some(({ type }) => type === 'phone' || type === 'telnyx');

/** Stages of a sent bot, by its age in milliseconds: it waits to be let in, then it records. */
const BOT_STAGES = [
  { after: 8000, status: 'recording' },
  { after: 3000, status: 'waitingRoom' },
] as const;

/** Whether a bot or a call has fed the meeting. People have talked then, whatever was recorded of it. */
export const wasCalled = (store: Store, meetingId: string): boolean =>
  store.find(feedingSources, { meetingId }).some(({ type }) => type !== 'local');

/** Bots and conference calls that would have recorded something of a meeting. */
export const recordersElsewhere = (store: Store, meetingId: string) =>
  store
    .find(feedingSources, { meetingId })
    .filter(({ type, hasRecorded }) => (type === 'bot' || type === 'conference') && hasRecorded);

/** Seconds of a meeting that is over for which bots and conference calls have recorded it. */
export function secondsRecorded(store: Store, { $id, startTime, endTime }: Meeting): number {
  const starts = recordersElsewhere(store, $id).map(
    ({ type, $createdAt }) => Date.parse($createdAt) + (type === 'bot' ? BOT_STAGES[0].after : 0),
  );
  // A bot that comes early waits for the meeting to begin.
  const start = Math.max(Date.parse(startTime), Math.min(...starts));
  return Math.max(1, Math.floor((Date.parse(endTime) - start) / 1000) || 0);
}

/** Source that feeds the meeting now. A bot's stage is brought up to date. */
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
 * Source as lists show it. Recording on a member's own computer has no connected source; it counts while
 * somebody holds the meeting.
 */
export function listedSource(store: Store, meeting: Meeting): ActiveSource | null {
  const { $id, status, tags } = meeting;
  const isRecorded = status === 'created' && tags.includes('local') && isHeld($id);
  return currentSource(store, meeting) ?? (isRecorded ? { type: 'local' } : null);
}

/** Time after which a meeting that was made to be held at once should have begun. */
const LATEST_BEGIN_MS = 5 * 60_000;

/** What lists say of a meeting that could still be held, but wasn't in its time. */
export function neverHeld(store: Store, meeting: Meeting): Meeting['neverHeld'] {
  const { $id: meetingId, status, activeSource, startTime, endTime } = meeting;
  const end = endTime ? Date.parse(endTime) : Date.parse(startTime) + LATEST_BEGIN_MS;
  if (status !== 'created' || activeSource || end > Date.now() || isHeld(meetingId)) return undefined;
  if (wasCalled(store, meetingId)) return undefined;
  if (store.get(begunUploads, meetingId)) return 'not uploaded';
  return endTime ? 'missed' : 'opened';
}
