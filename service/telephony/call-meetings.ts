import { CALL_NAME } from '../../src/meetings/made-up-names.ts';
import type { ActiveSource } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { addMeeting } from '../meetings/create-meeting.ts';
import { leavingCalls } from '../meetings/feeding-sources.ts';
import { mayAddSound } from '../meetings/file-access.ts';
import { holdMeeting } from '../meetings/held-meetings.ts';
import { meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { settleMeeting } from '../processing/left-meetings.ts';
import { addSource, addTags } from '../recordings/sources.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { accounts, isActiveMember } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import { type Caller, callerOf } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { measureSound, moveSound } from './call-sound.ts';
import type { OngoingCall } from './exchange.ts';
import { type PhoneCall, phoneCalls } from './phone-calls.ts';

function findCaller(store: Store, accountId: string): Caller | undefined {
  const account = store.get(accounts, accountId);
  return account && callerOf(store, account);
}

/** Whether the member may have a call recorded into this meeting. */
export function mayCallInto(store: Store, accountId: string, teamId: string, meetingId: string): boolean {
  const meeting = store.get(meetings, meetingId);
  return meeting?.teamId === teamId && isLive(meeting) && mayAddSound(store, { meetingId, accountId });
}

/** Whether the member of a call may go on with it, or add what was said to its meeting's recording. */
export function mayGoOn(store: Store, { $id, teamId, accountId, meetingId }: PhoneCall): boolean {
  // Members who may edit no meetings are called, too. Each of these calls makes a meeting of its own.
  const isOfCall = !meetingId || store.get(meetings, meetingId)?.externalEventId === $id;
  return isOfCall
    ? isActiveMember(store, { teamId, accountId })
    : mayAddSound(store, { meetingId, accountId });
}

export const recordsFromStart = (store: Store, teamId: string, accountId: string): boolean =>
  preferenceOf(store, { teamId, accountId }, 'recordFromStart');

/** Marks the call's meeting as live, and as recorded or not. */
export function showCall(store: Store, { record, isRecorded, answeredAt, phones }: OngoingCall): void {
  const { $id: sourceId, meetingId } = record;
  const type = phones.some(({ isTelnyx }) => isTelnyx) ? 'telnyx' : 'phone';
  const activeSource: ActiveSource = {
    sourceId,
    type,
    options: { status: isRecorded ? 'recording' : 'paused' },
  };
  const meeting = store.update(meetings, meetingId ?? '', { activeSource });
  if (!meeting || answeredAt === undefined) return;
  noteTalk(store, record, type, isRecorded);
  holdMeeting(meeting.$id);
}

/** Notes in the call's meeting that people have talked on the phone. */
export function noteTalk(
  store: Store,
  { $id: callId, accountId, meetingId, callDirection, fromNumber, toNumber }: PhoneCall,
  type: 'phone' | 'telnyx',
  hasRecorded: boolean,
): void {
  const caller = findCaller(store, accountId);
  const otherSide = callDirection === 'outbound' ? toNumber : fromNumber;
  const meeting = store.update(meetings, meetingId ?? '', ({ phoneNumbers, tags }) => ({
    phoneNumbers: [...new Set([...phoneNumbers, otherSide])],
    tags: addTags(tags, `${callDirection}_phone`),
  }));
  if (meeting && caller) addSource({ store, caller, meeting }, { type, details: { callId }, hasRecorded });
}

/** Creates the meeting of an incoming call that was answered. */
export function openMeeting(
  store: Store,
  { $id, accountId, teamId, fromNumber }: PhoneCall,
): PhoneCall | undefined {
  const caller = findCaller(store, accountId);
  if (!caller) return undefined;
  const meeting = { description: CALL_NAME + fromNumber, phoneNumbers: [fromNumber] };
  const { $id: meetingId } = addMeeting({ store, caller }, teamId, meeting);
  store.update(meetings, meetingId, { externalEventId: $id });
  return store.update(phoneCalls, $id, { meetingId });
}

/** Creates the meeting of a message that a caller leaves. */
export function openVoicemail(store: Store, call: PhoneCall): PhoneCall | undefined {
  return store.transaction(() => {
    const opened = openMeeting(store, call);
    const caller = findCaller(store, call.accountId);
    const meeting = store.update(meetings, opened?.meetingId ?? '', { tags: ['voicemail'] });
    if (!caller || !meeting) return undefined;
    addSource(
      { store, caller, meeting },
      { type: 'phone', details: { callId: call.$id }, hasRecorded: true },
    );
    return opened;
  });
}

/** Takes a call that is over off its meeting. `endAfterCall` does the rest. */
export function leaveMeeting(
  store: Store,
  { $id, meetingId }: PhoneCall,
  endTime = new Date().toISOString(),
): void {
  if (!meetingId) return;
  const calls = store.find(phoneCalls, { meetingId, isOver: true });
  const seconds = calls.reduce((sum, { callDuration }) => sum + (callDuration ?? 0), 0);
  store.transaction(() => {
    store.save(leavingCalls, $id, { meetingId, endTime });
    store.update(meetings, meetingId, ({ activeSource, duration, hasSampleTalk }) => ({
      activeSource: activeSource?.sourceId === $id ? null : activeSource,
      duration: hasSampleTalk ? duration : Math.max(duration, seconds),
    }));
  });
}

/**
 * Moves a call's sound to its meeting's recording. That of a call which was cut off, or whose window was away at its end, tells
 * that people have talked, and for how long: until the service had ended the call at most.
 */
export async function keepSound(service: Service, callId: string): Promise<void> {
  const { store } = service;
  const { callTimestamp = '', callDuration: known } = store.get(phoneCalls, callId) ?? {};
  const endedAt = store.get(leavingCalls, callId)?.$createdAt ?? '';
  const longest = (Date.parse(endedAt) - Date.parse(callTimestamp)) / 1000;
  const callDuration = Math.floor(Math.min(await measureSound(service, callId), longest));
  if (callDuration > (known ?? 0))
    store.update(phoneCalls, callId, { callStatus: 'completed', callDuration });
  await moveSound(service, callId);
}

/**
 * Settles the meeting that a call has left. `isKept` settles once the call stands in the meeting's recording, if it was
 * recorded. What is cut off here or before is begun anew at the next start: each step of a call's end changes nothing when it
 * is done again.
 */
export async function endAfterCall(
  service: Service,
  { $id, meetingId }: PhoneCall,
  isKept?: Promise<void>,
): Promise<void> {
  if (isKept) await isKept.catch(console.error);
  await onceThereIsRoom(async () => {
    service.store.update(leavingCalls, $id, { keptAt: new Date().toISOString() });
  });
  if (meetingId) await settleMeeting(service, meetingId);
}
