import { persons } from '../people/persons.ts';
import type { Grant } from '../server/files.ts';
import { accounts } from '../server/records.ts';
import { type Caller, callerOf } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { wasSendingSound } from './held-meetings.ts';
import { mayWithMeeting } from './meeting-access.ts';
import { meetings } from './meetings.ts';

function findCaller(store: Store, accountId: string): Caller | undefined {
  const account = store.get(accounts, accountId);
  return account && callerOf(store, account);
}

/**
 * Whether whoever was given a file's address may still do what it allows: the meeting may have been made private or deleted
 * since, and the member have left the team.
 */
export function mayStillUse(store: Store, { name, access, accountId }: Grant): boolean {
  // Files lie in folders that are named for a meeting, a person or a team.
  const [, ownerId = ''] = name.split('/');
  const meeting = store.get(meetings, ownerId);
  if (!accountId) return !meeting?.private && !meeting?.deletionId;
  const caller = findCaller(store, accountId);
  if (!caller) return false;
  if (meeting) return mayWithMeeting(caller, access === 'read' ? 'view' : 'edit', meeting);
  return caller.teams.has(store.get(persons, ownerId)?.teamId ?? ownerId);
}

/** Whether a member may add to a meeting's recording, by whichever way: they may edit the meeting now. */
export function mayAddSound(
  store: Store,
  { meetingId, accountId }: { meetingId: string; accountId: string },
): boolean {
  const meeting = store.get(meetings, meetingId);
  const caller = findCaller(store, accountId);
  return meeting !== undefined && caller !== undefined && mayWithMeeting(caller, 'edit', meeting);
}

/**
 * Whether somebody may still add to the file of a signed address. The last words of a recording arrive also from a member who has
 * just lost their access, since they are the team's, but only from one who was recording.
 */
export function mayStillAdd(store: Store, grant: Grant): boolean {
  const [, meetingId = ''] = grant.name.split('/');
  return mayStillUse(store, grant) || wasSendingSound(meetingId, grant.accountId ?? '');
}
