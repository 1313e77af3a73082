import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive, LIVE_STATUSES } from '../../src/meetings/meeting-states.ts';
import { begunUploads, feedingSources, leavingCalls, wasCalled } from '../meetings/feeding-sources.ts';
import {
  forgetHeld,
  forgetSenders,
  heldMeetings,
  holdMeeting,
  isHeld,
  letGo,
  OPEN_MS,
} from '../meetings/held-meetings.ts';
import { mayWithMeeting } from '../meetings/meeting-access.ts';
import { meetingContents, meetingList, meetings } from '../meetings/meetings.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { checkUpload } from '../recordings/finish-recording.ts';
import { RECORDINGS } from '../recordings/recordings.ts';
import { listSent } from '../recordings/sent-sound.ts';
import { disconnectSource } from '../recordings/sources.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { accounts, type MemberOfTeam } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import { type Condition, field, isOneOf, type Store } from '../server/store.ts';
import { renewRecording, startProcessing } from './processing.ts';

const areLive: Condition = [isOneOf('status'), JSON.stringify(LIVE_STATUSES)];

/** Time at which the last words of a meeting were typed; empty where none were since it began. Notes from before prepare it. */
function typedAt(store: Store, { $id, startTime }: Meeting): string {
  const { meetingNotes, $updatedAt = '' } = store.get(meetingContents, $id) ?? {};
  return $updatedAt > startTime && meetingNotes?.some(({ manualNote }) => manualNote) ? $updatedAt : '';
}

/** Time at which the last sound of a meeting arrived, by whichever request; empty where none has. */
async function heardAt(service: Service, meetingId: string): Promise<string> {
  const { store, files } = service;
  await checkUpload(service, meetingId).catch((error) => {
    if (!(error instanceof Refusal)) throw error;
  });
  const sent = (await listSent(files, meetingId)).filter(({ size }) => size > 0);
  if (sent.some(({ source }) => source === 'uploaded')) store.remove(begunUploads, meetingId);
  const times = sent.map(({ name }) => files.changedAt(name));
  return sent.length > 0 ? new Date(Math.max(...(await Promise.all(times)))).toISOString() : '';
}

/** Live meeting that nobody feeds or holds any more, with the calls that have left it. */
function findLeft(store: Store, meetingId: string) {
  const meeting = store.get(meetings, meetingId);
  const calls = store.find(leavingCalls, { meetingId });
  const isLeft = meeting && isLive(meeting) && !meeting.activeSource && !isHeld(meetingId);
  return isLeft && calls.every(({ keptAt }) => keptAt) ? { meeting, calls } : undefined;
}

/** Ends a meeting that was left, if anything of it has arrived, or if nobody has answered its calls. */
async function endLeft(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  const heard = findLeft(store, meetingId) ? await heardAt(service, meetingId) : '';
  // Somebody may have come back meanwhile, or ended it.
  const left = findLeft(store, meetingId);
  if (!left) return;
  const { meeting, calls } = left;
  const typed = typedAt(store, meeting);
  // A call's own sound joins the rest after its end.
  const isLater = calls.every(({ keptAt = '' }) => heard > keptAt);
  const signs = [isLater ? heard : '', typed, ...calls.map((call) => call.endTime)];
  const endTime = signs.sort().at(-1) || new Date().toISOString();
  if (heard || typed || wasCalled(store, meetingId)) startProcessing(service, meetingId, endTime);
  else if (calls.length > 0) store.update(meetings, meetingId, { status: 'cancelled', endTime });
}

/**
 * Brings a meeting up to what has arrived of it: one that nobody holds any more ends, and what comes later joins its recording.
 * This alone decides it, for microphones, calls, uploads and notes. It can be done again at any time.
 */
export const settleMeeting = (service: Service, meetingId: string): Promise<void> =>
  onceThereIsRoom(async () => {
    const { store } = service;
    const isOver = () => {
      const meeting = store.get(meetings, meetingId);
      return !meeting || !isLive(meeting);
    };
    await workForOwner(store, meetingId, () => (isOver() ? renewRecording : endLeft)(service, meetingId));
    if (!isOver()) return;
    forgetSenders(meetingId);
    for (const { $id, keptAt } of store.find(leavingCalls, { meetingId })) {
      if (keptAt) store.remove(leavingCalls, $id);
    }
  });

/** Settles the meetings that nobody holds any more. Calls and bots go on by themselves. */
export function settleLeftMeetings(service: Service): void {
  for (const meetingId of heldMeetings()) {
    if (isHeld(meetingId) || service.store.get(meetings, meetingId)?.activeSource) continue;
    forgetHeld(meetingId);
    settleMeeting(service, meetingId).catch((error) => {
      console.error(error);
      holdMeeting(meetingId, undefined, OPEN_MS);
    });
  }
}

/**
 * Has live meetings of which anything is stored wait for whoever held them when the service last stopped. They are settled
 * afterwards.
 */
export async function awaitHolders({ store, files }: Service): Promise<void> {
  const { table } = meetingList;
  const recorded = (await files.namesIn(RECORDINGS)).map((name) => name.split('/')[1]);
  const isStored: Condition = [
    `${isOneOf('id')}
     OR EXISTS (SELECT 1 FROM records WHERE kind = ? AND ${field('meetingId')} = ${table}.id)
     OR EXISTS (
       SELECT 1 FROM records, json_each(long, '$.meetingNotes') AS note
       WHERE kind = ? AND records.id = ${table}.id AND json_extract(note.value, '$.manualNote') <> ''
     )`,
    JSON.stringify(recorded),
    feedingSources.name,
    meetingContents.name,
  ];
  const stored = store.findPage(meetingList, [areLive, isStored], { orderBy: 'id', limit: -1 });
  for (const { $id } of stored) holdMeeting($id, undefined, OPEN_MS);
}

/**
 * Ends the meetings with which some members may not go on any more, so that the team has what was recorded and typed. Bots
 * and conference calls leave, as phone calls do by themselves. What the members may still edit goes on.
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
  const ofTeam: Condition = ['teamId = ?', teamId];
  for (const meeting of store.findPage(meetingList, [ofTeam, areLive], { orderBy: 'startTime', limit: -1 })) {
    const { $id, activeSource } = meeting;
    if (!activeSource && !isHeld($id)) continue;
    const barred = [...callers].flatMap(([accountId, caller]) =>
      caller && mayWithMeeting(caller, 'edit', meeting) ? [] : accountId,
    );
    const { type, accountId = '' } = store.get(feedingSources, activeSource?.sourceId ?? '') ?? {};
    const isSent = (type === 'bot' || type === 'conference') && barred.includes(accountId);
    for (const one of barred) letGo($id, one);
    if (!isSent) continue;
    disconnectSource({ store, meeting });
    settleMeeting(service, $id).catch(console.error);
  }
}
