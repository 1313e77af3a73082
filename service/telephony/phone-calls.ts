import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { findPersonAt } from '../people/persons.ts';
import type { Call } from '../server/routing.ts';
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
export function listPhoneCalls({ store, params, query }: Call<'{teamId}/{accountId}'>) {
  const calls = store.findPage(
    phoneCalls,
    [
      [`${field('accountId')} = ?`, params.accountId],
      [`${field('teamId')} = ?`, params.teamId],
      [field('isOver')],
    ],
    {
      orderBy: `${field('callTimestamp')} DESC`,
      limit: Math.min(Number(query.get('limit')) || LONGEST_LIST, LONGEST_LIST),
    },
  );
  const personAt = (number: string) => findPersonAt(store, params.teamId, number)?.$id;
  const phoneCallLogs: PhoneCallLog[] = calls.map(({ $id, ...call }) => ({
    ...call,
    callSid: $id,
    fromPersonId: personAt(call.fromNumber),
    toPersonId: personAt(call.toNumber),
  }));
  return { phoneCallLogs };
}
