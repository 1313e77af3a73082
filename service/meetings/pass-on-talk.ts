import type { Meeting } from '../../src/meetings/meeting.ts';
import { digest } from '../server/digest.ts';
import { kind, type Store } from '../server/store.ts';
import { besideTalk, unlessTooLong } from '../writing/talk-threads.ts';
import { holdsRequest } from '../writing/unwritten/find-requests.ts';
import { meetingContents } from './meetings.ts';

const thread = besideTalk<typeof import('../writing/unwritten/find-requests.ts')>(
  new URL('../writing/unwritten/find-requests.ts', import.meta.url),
);

/** Whether somebody asked in a talk not to write something down; the id is the meeting's. */
const readTalks = kind<{ talk: string; isAsked: boolean }>('read-talks', { isOfMeeting: true });

function linesOf(store: Store, meetingId: string) {
  const lines = store.get(meetingContents, meetingId)?.speechData ?? [];
  return { lines, talk: digest(lines.map(({ text }) => text).join('\n')) };
}

/** Reads a talk beside the process that answers, so that it needn't be read when it's to be passed on. */
export async function readTalk(store: Store, meetingId: string): Promise<void> {
  const { lines, talk } = linesOf(store, meetingId);
  const isAsked = await unlessTooLong(thread.holdsRequest(lines), undefined);
  if (isAsked !== undefined) store.save(readTalks, meetingId, { talk, isAsked });
}

/** Whether a talk may be passed on word for word: not a sample, nor one in which somebody asked not to write something down. */
export function mayPassOn(store: Store, { $id, hasSampleTalk }: Meeting): boolean {
  if (hasSampleTalk) return false;
  const { lines, talk } = linesOf(store, $id);
  const known = store.get(readTalks, $id);
  return !(known?.talk === talk ? known.isAsked : holdsRequest(lines));
}
