import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { mayWithMeeting } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { findPersonAt } from '../people/persons.ts';
import type { Asks, MemberContext } from '../server/routing.ts';
import { field, kind, type Stored } from '../server/store.ts';

interface PhoneCallContent extends Omit<PhoneCallLog, 'callSid' | 'fromPersonId' | 'toPersonId'> {
  accountId: string;
  /** Whether the call has ended; the log lists only those. */
  isOver: boolean;
  /** Id by which windows know the call, where it isn't the record's. */
  sidInWindows?: string;
  /**
   * Byte of its meeting's recording, as it was sent, at which its sound would begin if all of it stood there; bytes of it that
   * stand there, and the beginning of its file in base64.
   */
  soundAt?: number;
  soundTo?: number;
  soundHead?: string;
}

/** Status of a call while people talk. */
export const ANSWERED = 'in-progress';

/** Members' calls; the id is the log's "callSid". */
export const phoneCalls = kind<PhoneCallContent>('phone-calls');

export type PhoneCall = PhoneCallContent & Stored;

const LONGEST_LIST = 100;

/** Member's last calls in the team, the newest first. */
export function listPhoneCalls({ store, caller, params, query }: MemberContext & Asks<'limit'>) {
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
  const phoneCallLogs = calls.map(({ $id, ...stored }): PhoneCallLog => {
    const { sidInWindows: _, soundAt: _at, soundTo: _to, soundHead: _head, ...call } = stored;
    const meeting = store.get(meetings, call.meetingId ?? '');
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
