import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { isPageOpen, STATUS_READ_MS } from '../meetings/open-pages.ts';
import { disconnectSource, wasFed } from '../recordings/sources.ts';
import { accounts, type MemberOfTeam } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { startProcessing } from './processing.ts';

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms).unref());

const hasTypedNotes = (store: Store, meetingId: string) =>
  Boolean(store.get(meetingContents, meetingId)?.meetingNotes?.some(({ manualNote }) => manualNote));

/** Ends a live meeting without a source, unless somebody goes on with it on its page. */
export async function endLeftMeeting(
  service: Service,
  meetingId: string,
  endTime = new Date().toISOString(),
): Promise<void> {
  const { store } = service;
  // A page that is still open asks for the state again within this time; one that was left doesn't.
  if (isPageOpen(meetingId)) await wait(STATUS_READ_MS);
  const meeting = store.get(meetings, meetingId);
  if (isPageOpen(meetingId) || !meeting || !isLive(meeting) || meeting.activeSource) return;
  // A meeting without any source or note has nothing to process.
  if (wasFed(store, meetingId) || hasTypedNotes(store, meetingId))
    startProcessing(service, meetingId, endTime);
  else store.update(meetings, meetingId, { status: 'cancelled', endTime });
}

/**
 * Ends the meetings with which some members may not go on any more, so that the team has what was recorded and typed. A
 * bot leaves; a phone call goes on, and its meeting ends with it. Members who may hold meetings go on.
 */
export function endForbiddenMeetings(
  service: Service,
  teamId: string,
  members: Pick<MemberOfTeam, 'accountId'>[],
): void {
  const { store } = service;
  const mayHold = (accountId: string) => {
    const account = store.get(accounts, accountId);
    return account !== undefined && callerOf(store, account).may(teamId, 'meetings.edit');
  };
  const barred = new Set(members.map(({ accountId }) => accountId).filter((id) => !mayHold(id)));
  if (barred.size === 0) return;
  const sources = store.find(feedingSources, { teamId }).filter(({ accountId }) => barred.has(accountId));
  const fed = new Set(sources.map(({ meetingId }) => meetingId));
  const now = new Date().toISOString();
  const wasBegun = ({ $id, accountId, startTime }: Meeting) =>
    fed.has($id) || (barred.has(accountId) && startTime <= now && hasTypedNotes(store, $id));
  const live = store.find(meetings, { teamId }).filter((meeting) => isLive(meeting) && wasBegun(meeting));
  for (const meeting of live) {
    const source = sources.find(({ $id }) => $id === meeting.activeSource?.sourceId);
    if (source?.type === 'bot') disconnectSource({ store, meeting });
    endLeftMeeting(service, meeting.$id).catch(console.error);
  }
}
