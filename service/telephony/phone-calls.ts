import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { mayWithMeeting } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { findPersonAt } from '../people/persons.ts';
import { list } from '../server/lists.ts';
import type { Asks, MemberContext } from '../server/routing.ts';
import { field, kind, type Stored } from '../server/store.ts';

interface PhoneCallContent extends Omit<PhoneCallLog, 'callSid' | 'fromPersonId' | 'toPersonId'> {
  accountId: string;
  /** Whether the call has ended; the log lists only those. */
  isOver: boolean;
  /** Id by which windows know the call, where it isn't the record's. */
  sidInWindows?: string;
  /** Beginning of its sound in base64, without which nobody could read what comes late. */
  soundHead?: string;
}

/** Status of a call while people talk. */
export const ANSWERED = 'in-progress';

/** Members' calls; the id is the log's "callSid". */
export const phoneCalls = kind<PhoneCallContent>('phone-calls');

/** Fields by which calls are listed and added up. */
export const phoneCallList = list(phoneCalls, {
  teamId: field('teamId'),
  callTimestamp: field('callTimestamp'),
  accountId: field('accountId'),
  isOver: field('isOver'),
  callDirection: field('callDirection'),
  callDuration: field('callDuration'),
});

export type PhoneCall = PhoneCallContent & Stored;

const LONGEST_LIST = 100;

/** Member's last calls in the team, the newest first. */
export function listPhoneCalls({ store, caller, params, query }: MemberContext & Asks<'limit'>) {
  const calls = store.findPage(
    phoneCallList,
    [['teamId = ? AND accountId = ? AND isOver', params.teamId, params.accountId]],
    {
      orderBy: 'callTimestamp DESC',
      limit: Math.min(Math.max(Number(query.get('limit')) || LONGEST_LIST, 1), LONGEST_LIST),
    },
  );
  const held = store.getAll(
    meetings,
    calls.flatMap(({ meetingId }) => meetingId ?? []),
  );
  const personAt = (number: string) => findPersonAt(store, params.teamId, number)?.$id;
  const phoneCallLogs = calls.map(({ $id, ...stored }): PhoneCallLog => {
    const { sidInWindows: _, soundHead: _head, ...call } = stored;
    const meeting = held.get(call.meetingId ?? '');
    const isThere = meeting !== undefined && mayWithMeeting(caller, 'view', meeting);
    const sides = { fromPersonId: personAt(call.fromNumber), toPersonId: personAt(call.toNumber) };
    // The person linked to the meeting counts, also when the number is not in their record.
    const [linkedId, ...others] = meeting?.personIds ?? [];
    if (others.length === 0)
      sides[call.callDirection === 'inbound' ? 'fromPersonId' : 'toPersonId'] ??= linkedId;
    return { ...call, callSid: $id, meetingId: isThere ? call.meetingId : null, ...sides };
  });
  return { phoneCallLogs };
}
