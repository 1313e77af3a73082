import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { meetings } from '../meetings/meetings.ts';
import { findPersonAt } from '../people/persons.ts';
import type { MemberContext } from '../server/routing.ts';
import { field, kind, type Stored } from '../server/store.ts';

interface PhoneCallContent extends Omit<PhoneCallLog, 'callSid' | 'fromPersonId' | 'toPersonId'> {
  accountId: string;
  /** Whether the call has ended; the log lists only those. */
  isOver: boolean;
}

/** Members' calls; the id is the log's "callSid". */
export const phoneCalls = kind<PhoneCallContent>('phone-calls');

export type PhoneCall = PhoneCallContent & Stored;

const LONGEST_LIST = 100;

/** Member's last calls in the team, the newest first. */
export function listPhoneCalls({ store, params, query }: MemberContext) {
  const calls = store.findPage(
    phoneCalls,
    [
      [`${field('accountId')} = ?`, params.accountId],
      [`${field('teamId')} = ?`, params.teamId],
      [field('isOver')],
    ],
    {
      orderBy: `${field('callTimestamp')} DESC`,
      limit: Math.min(Math.max(Number(query.get('limit')) || LONGEST_LIST, 1), LONGEST_LIST),
    },
  );
  const personAt = (number: string) => findPersonAt(store, params.teamId, number)?.$id;
  // The person linked to the meeting counts, also when the number is not in their record.
  const linkedPerson = (meetingId: string | null) => {
    const [personId, ...others] = (meetingId && store.get(meetings, meetingId)?.personIds) || [];
    return others.length === 0 ? personId : undefined;
  };
  const phoneCallLogs = calls.map(({ $id, ...call }): PhoneCallLog => {
    const sides = { fromPersonId: personAt(call.fromNumber), toPersonId: personAt(call.toNumber) };
    sides[call.callDirection === 'inbound' ? 'fromPersonId' : 'toPersonId'] ??= linkedPerson(call.meetingId);
    return { ...call, callSid: $id, ...sides };
  });
  return { phoneCallLogs };
}
