import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive, LIVE_STATUSES } from '../../src/meetings/meeting-states.ts';
import { begunUploads, feedingSources } from '../meetings/feeding-sources.ts';
import { mayWithMeeting } from '../meetings/meeting-access.ts';
import { meetingContents, meetingList, meetings } from '../meetings/meetings.ts';
import {
  expectPage,
  forgetPage,
  isPageOpen,
  notePage,
  STATUS_READ_MS,
  silentPages,
} from '../meetings/open-pages.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { recordingName } from '../recordings/recordings.ts';
import { disconnectSource, wasFed } from '../recordings/sources.ts';
import { accounts, type MemberOfTeam } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import { type Condition, field, isOneOf, type Store } from '../server/store.ts';
import { startProcessing } from './processing.ts';

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms).unref());

const hasTypedNotes = (store: Store, meetingId: string) =>
  Boolean(store.get(meetingContents, meetingId)?.meetingNotes?.some(({ manualNote }) => manualNote));

/** Whether somebody has typed into a meeting since it began. Notes from before prepare it. */
const wasTypedIn = (store: Store, { $id, startTime }: Meeting) =>
  hasTypedNotes(store, $id) && store.get(meetingContents, $id)!.$updatedAt > startTime;

/** Ends a live meeting without a source, unless somebody goes on with it on its page, which is waited for if it may be open. */
export async function endLeftMeeting(
  service: Service,
  meetingId: string,
  endTime = new Date().toISOString(),
  mayBeOpen = isPageOpen(meetingId),
): Promise<void> {
  const { store } = service;
  // A page that is still open asks for the state again within this time; one that was left doesn't.
  if (mayBeOpen) await wait(STATUS_READ_MS);
  const meeting = store.get(meetings, meetingId);
  if (isPageOpen(meetingId) || !meeting || !isLive(meeting) || meeting.activeSource) return;
  // A meeting without any source or note has nothing to process.
  if (wasFed(store, meetingId) || hasTypedNotes(store, meetingId))
    startProcessing(service, meetingId, endTime);
  else store.update(meetings, meetingId, { status: 'cancelled', endTime });
}

/**
 * Time without a sign of a recorded meeting after which it counts as left. Browsers let a hidden page ask only once a
 * minute.
 */
const LONGEST_SILENCE_MS = 4 * 60_000;

/** Time at which an uploaded recording has arrived whole, or 0. What is no recording is forgotten. */
async function uploadedAt(service: Service, meetingId: string): Promise<number> {
  const name = recordingName(meetingId, 'upload');
  await checkUpload(service, meetingId).catch((error) => {
    if (!(error instanceof Refusal)) throw error;
  });
  return (await service.files.exists(name)) ? service.files.changedAt(name) : 0;
}

/** Ends a meeting whose page is closed, unless its sound goes on arriving, as from a member who was signed out. */
async function endSilentMeeting(service: Service, meeting: Meeting): Promise<void> {
  const { store } = service;
  const { $id, $updatedAt } = meeting;
  const endedAt = await uploadedAt(service, $id);
  if (endedAt) {
    store.remove(begunUploads, $id);
    return startProcessing(service, $id, new Date(endedAt).toISOString());
  }
  if (!wasFed(store, $id) && !wasTypedIn(store, meeting)) return;
  const changedAt = store.get(meetingContents, $id)?.$updatedAt ?? $updatedAt;
  const heardAt = await service.files.changedAt(recordingName($id, 'local'));
  if (Date.now() - heardAt <= LONGEST_SILENCE_MS) return notePage($id, heardAt);
  const lastSign = heardAt ? new Date(heardAt).toISOString() : [$updatedAt, changedAt].sort()[1];
  await endLeftMeeting(service, $id, lastSign, false);
}

/**
 * Ends the meetings that were recorded, uploaded or typed in and whose pages were closed without ending them. Calls and bots
 * go on by themselves.
 */
export function endSilentMeetings(service: Service): void {
  const { store } = service;
  for (const meetingId of silentPages(LONGEST_SILENCE_MS)) {
    const meeting = store.get(meetings, meetingId);
    if (meeting?.activeSource) continue;
    forgetPage(meetingId);
    if (!meeting || !isLive(meeting)) continue;
    endSilentMeeting(service, meeting).catch((error) => {
      console.error(error);
      notePage(meetingId);
    });
  }
}

/**
 * Has meetings that were recorded, uploaded or typed in wait for their pages, which may have been open when the service last
 * stopped, before they end.
 */
export function awaitOpenPages(store: Store): void {
  const isOpen: Condition = [isOneOf('status'), JSON.stringify(LIVE_STATUSES)];
  const { table } = meetingList;
  const wasHeld: Condition = [
    `EXISTS (SELECT 1 FROM records WHERE kind IN (?, ?) AND ${field('meetingId')} = ${table}.id)
     OR EXISTS (
       SELECT 1 FROM records, json_each(long, '$.meetingNotes') AS note
       WHERE kind = ? AND records.id = ${table}.id AND json_extract(note.value, '$.manualNote') <> ''
         AND json_extract(long, '$."$updatedAt"') > ${table}.startTime
     )`,
    feedingSources.name,
    begunUploads.name,
    meetingContents.name,
  ];
  const held = store.findPage(meetingList, [isOpen, wasHeld], { orderBy: 'id', limit: -1 });
  for (const { $id } of held) expectPage($id);
}

/**
 * Ends the meetings with which some members may not go on any more, so that the team has what was recorded and typed. Bots
 * and conference calls leave; a phone call goes on, and its meeting ends with it. What the members may still edit goes on.
 */
export function endForbiddenMeetings(
  service: Service,
  teamId: string,
  members: Pick<MemberOfTeam, 'accountId'>[],
): void {
  const { store } = service;
  const callers = new Map(
    members.map(({ accountId }) => {
      const account = store.get(accounts, accountId);
      return [accountId, account && callerOf(store, account)];
    }),
  );
  const isBarred = (accountId: string, meeting: Meeting) => {
    const caller = callers.get(accountId);
    return callers.has(accountId) && !(caller && mayWithMeeting(caller, 'edit', meeting));
  };
  const ofTeam: Condition = ['teamId = ?', teamId];
  const areLive: Condition = [isOneOf('status'), JSON.stringify(LIVE_STATUSES)];
  const now = new Date().toISOString();
  for (const meeting of store.findPage(meetingList, [ofTeam, areLive], { orderBy: 'startTime', limit: -1 })) {
    const { $id, accountId: ownerId, startTime, activeSource } = meeting;
    const sources = store.find(feedingSources, { meetingId: $id });
    const forbidden = sources.filter(({ accountId }) => isBarred(accountId, meeting));
    const wasTyped = () => isBarred(ownerId, meeting) && startTime <= now && hasTypedNotes(store, $id);
    if (forbidden.length === 0 && !wasTyped()) continue;
    const active = forbidden.find((source) => source.$id === activeSource?.sourceId);
    if (active?.type === 'bot' || active?.type === 'conference') disconnectSource({ store, meeting });
    endLeftMeeting(service, $id).catch(console.error);
  }
}
