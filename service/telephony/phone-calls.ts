import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { meetings } from '../meetings/meetings.ts';
import { findPersonAt } from '../people/persons.ts';
import type { MemberCall } from '../server/routing.ts';
import { field, kind, type Stored } from '../server/store.ts';

interface PhoneCallContent extends Omit<PhoneCallLog, 'callSid' | 'fromPersonId' | 'toPersonId'> {
  accountId: string;
  /** A call that goes on stands in no log yet. */
  isOver: boolean;
}

/** The calls of members; the id is the log's "callSid". */
export const phoneCalls = kind<PhoneCallContent>('phone-calls');

export type PhoneCall = PhoneCallContent & Stored;

const LONGEST_LIST = 100;

/** The member's last calls in the team, the newest first. */
export function listPhoneCalls({ store, params, query }: MemberCall) {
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
  // Members tell with whom they spoke by linking the meeting, also when the number is nobody's yet.
  const otherSideOf = ({ callDirection, fromNumber, toNumber, meetingId }: PhoneCallContent) => {
    const known = personAt(callDirection === 'inbound' ? fromNumber : toNumber);
    const [personId, ...others] = (meetingId && store.get(meetings, meetingId)?.personIds) || [];
    return known ?? (others.length === 0 ? personId : undefined);
  };
  const phoneCallLogs: PhoneCallLog[] = calls.map(({ $id, ...call }) => ({
    ...call,
    callSid: $id,
    fromPersonId: call.callDirection === 'inbound' ? otherSideOf(call) : personAt(call.fromNumber),
    toPersonId: call.callDirection === 'inbound' ? personAt(call.toNumber) : otherSideOf(call),
  }));
  return { phoneCallLogs };
}
