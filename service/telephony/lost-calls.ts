import { LIVE_STATUSES } from '../../src/meetings/meeting-states.ts';
import { leavingCalls } from '../meetings/feeding-sources.ts';
import { holdMeeting, OPEN_MS } from '../meetings/held-meetings.ts';
import { meetingList } from '../meetings/meetings.ts';
import { CALLS } from '../recordings/recordings.ts';
import type { Service } from '../server/routing.ts';
import { isOneOf } from '../server/store.ts';
import { leaveMeeting, noteTalk, openMeeting, openVoicemail } from './call-meetings.ts';
import { CallSound } from './call-sound.ts';
import { exchangeOf } from './exchange.ts';
import { mailMissedCall } from './missed-calls.ts';
import { ANSWERED, phoneCalls } from './phone-calls.ts';

/** Times at which the sounds of calls changed last that stand in no recording yet, by the calls' ids. */
async function findSounds({ files }: Service): Promise<Map<string, Date>> {
  const sounds = new Map<string, Date>();
  for (const name of await files.namesIn(CALLS)) {
    sounds.set(name.slice(CALLS.length + 1), new Date(await files.changedAt(name)));
  }
  return sounds;
}

/** Ends a call that went on, or was just ending, when the service last stopped. People were last heard at `heardAt`. */
function endLost(service: Service, callId: string, heardAt?: Date): void {
  const { store } = service;
  const known = store.get(phoneCalls, callId);
  if (!known) return;
  const { isOver, callStatus, meetingId } = known;
  const isAnswered = callStatus === ANSWERED || callStatus === 'completed';
  // The caller has left a message.
  const isMessage = !meetingId && !isAnswered && heardAt !== undefined;
  store.transaction(() => {
    if (isMessage) openVoicemail(store, known);
    else if (isAnswered && !meetingId) {
      const opened = openMeeting(store, known);
      if (opened) noteTalk(store, opened, 'phone', heardAt !== undefined);
    }
    const call = store.update(phoneCalls, callId, {
      ...(!isOver && { isOver: true, callStatus: 'failed' }),
      ...(isMessage && { tags: ['voicemail'] }),
    })!;
    if (isMessage || !call.meetingId) mailMissedCall(service, call);
    leaveMeeting(store, call, heardAt?.toISOString());
  });
}

/** Ids of the calls that feed meetings. None does when the service starts. */
const findFeeding = ({ store }: Service): string[] =>
  store
    .findPage(
      meetingList,
      [["sourceType IN ('phone', 'telnyx')"], [isOneOf('status'), JSON.stringify(LIVE_STATUSES)]],
      { orderBy: 'id', limit: -1 },
    )
    .flatMap(({ activeSource }) => activeSource?.sourceId ?? []);

/**
 * Finishes what was left to do for calls when the service last stopped: some went on, the sound of others was on its way to
 * their meetings, or the meetings hadn't ended yet.
 */
export async function endLostCalls(service: Service): Promise<void> {
  const { store } = service;
  const sounds = await findSounds(service);
  const goingOn = store.find(phoneCalls, { isOver: false }).map(({ $id }) => $id);
  const known = store.find(leavingCalls).map(({ $id }) => $id);
  for (const callId of new Set([...goingOn, ...findFeeding(service), ...sounds.keys()])) {
    if (!known.includes(callId)) endLost(service, callId, sounds.get(callId));
  }
  for (const { $id, meetingId } of store.find(leavingCalls)) {
    const call = store.get(phoneCalls, $id);
    // Its window may still have all of it.
    const isExpected = sounds.has($id) || call?.callStatus === 'failed';
    if (!call) continue;
    // No page has asked for its meeting since the start.
    holdMeeting(meetingId, call.accountId, OPEN_MS);
    exchangeOf(service).finish(call, isExpected ? new CallSound(service, $id) : undefined);
  }
}
