import { isLive } from '../../src/meetings/meeting-states.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { isPageOpen, STATUS_READ_MS } from '../meetings/open-pages.ts';
import { wasFed } from '../recordings/sources.ts';
import type { Service } from '../server/routing.ts';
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
  else store.update(meetings, meetingId, { status: 'cancelled' });
}

/** Ends the meetings of a member who may not go on with them, so that the team has what was recorded and typed. */
export function endMeetingsOf(service: Service, member: { teamId: string; accountId: string }): void {
  const { store } = service;
  const { teamId, accountId } = member;
  const fed = store.find(feedingSources, { teamId, accountId }).map(({ meetingId }) => meetingId);
  const own = store.find(meetings, { teamId, accountId }).map(({ $id }) => $id);
  for (const meetingId of new Set([...fed, ...own.filter(isPageOpen)])) {
    endLeftMeeting(service, meetingId).catch(console.error);
  }
}
