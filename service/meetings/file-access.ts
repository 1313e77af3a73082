import { persons } from '../people/persons.ts';
import type { Grant } from '../server/files.ts';
import { accounts } from '../server/records.ts';
import { callerOf } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { feedingSources } from './feeding-sources.ts';
import { mayWithMeeting } from './meeting-access.ts';
import { meetings } from './meetings.ts';

/**
 * Whether whoever was given a file's address may still do what it allows: the meeting may have been made private or deleted
 * since, and the member have left the team.
 */
export function mayStillUse(store: Store, { name, access, accountId }: Grant): boolean {
  // Files lie in folders that are named for a meeting, a person or a team.
  const [, ownerId = ''] = name.split('/');
  const meeting = store.get(meetings, ownerId);
  if (!accountId) return !meeting?.private && !meeting?.deletionId;
  const account = store.get(accounts, accountId);
  const caller = account && callerOf(store, account);
  if (!caller) return false;
  if (meeting) return mayWithMeeting(caller, access === 'read' ? 'view' : 'edit', meeting);
  return caller.teams.has(store.get(persons, ownerId)?.teamId ?? ownerId);
}

/**
 * Whether somebody may still add to a recording. Its last words arrive also from a member who has just lost their access, since
 * they are the team's, but only from one who was recording.
 */
export function mayStillAdd(store: Store, grant: Grant): boolean {
  const [, meetingId = ''] = grant.name.split('/');
  const { accountId = '' } = grant;
  return mayStillUse(store, grant) || store.first(feedingSources, { meetingId, accountId }) !== undefined;
}
