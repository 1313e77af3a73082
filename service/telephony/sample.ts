/*
 * Fills a store with sample telephone data for one member: caller IDs and a call log. The log has
 * two sources that pass through the same insert function: completed meetings of that member, then
 * a fixed list of calls. Meetings and tracking records are looked up in the store, so they have to
 * be there before the calls are added, or only the fixed list ends up in the log.
 */
import { subHours } from 'date-fns/subHours';
import type { PhoneCallLog } from '../../src/telephony/phone-call-logs.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { meetings } from '../meetings/meetings.ts';
import { callerIds } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { phoneCalls } from './phone-calls.ts';

const OWN_NUMBER = '+12025550177';

/** Adds the numbers from which the owner calls, and the one under which the owner is called. */
export function addSampleCallerIds(store: Store, { teamId, accountId }: Member): void {
  const own = { teamId, accountId, scope: 'account' } as const;
  store.insert(callerIds, { ...own, value: '+12025550143', type: 'callerId' });
  store.insert(callerIds, { ...own, value: OWN_NUMBER, type: 'native' });
}

type SampleCall = Pick<PhoneCallLog, 'callDirection' | 'callStatus' | 'callDuration' | 'tags'> & {
  hoursAgo: number;
  number: string;
};

/** Sample calls without a meeting. */
const CALLS: SampleCall[] = [
  {
    hoursAgo: 2,
    number: '+16175550107',
    callDirection: 'inbound',
    callStatus: 'unknown',
    callDuration: null,
    tags: [],
  },
  {
    hoursAgo: 5,
    number: '+16175550112',
    callDirection: 'outbound',
    callStatus: 'busy',
    callDuration: null,
    tags: [],
  },
  {
    hoursAgo: 30,
    number: '+442079460018',
    callDirection: 'inbound',
    callStatus: 'completed',
    callDuration: 372,
    tags: ['forwarded'],
  },
  {
    hoursAgo: 53,
    number: '+16175550115',
    callDirection: 'inbound',
    callStatus: 'unknown',
    callDuration: null,
    tags: [],
  },
];

/** Fills the owner's call log: the calls of the sample meetings, and some without a meeting. */
export function addSampleCalls(store: Store, { teamId, accountId }: Member): void {
  const insert = (
    call: Omit<SampleCall, 'hoursAgo'>,
    callTimestamp: string,
    meetingId: string | null = null,
  ) => {
    // The number is split off, as the stored record has no such field but one number for each end.
    const { number, ...log } = call;
    // The direction decides which end the other party is: an inbound call has its number as
    // fromNumber and OWN_NUMBER as toNumber, an outbound one the reverse.
    const [fromNumber, toNumber] =
      log.callDirection === 'inbound' ? [number, OWN_NUMBER] : [OWN_NUMBER, number];
    store.insert(phoneCalls, {
      ...log,
      teamId,
      accountId,
      fromNumber,
      toNumber,
      callTimestamp,
      meetingId,
      isOver: true,
    });
  };
  for (const { $id, tags, duration, startTime, status, externalContactId } of store.find(meetings, {
    teamId,
    accountId,
  })) {
    const [number] = findTrackingRecord(store, teamId, externalContactId ?? '')?.phoneNumbers ?? [];
    const isVoicemail = tags.includes('voicemail');
    // A voicemail counts as inbound whatever its other tags are. Otherwise the tag inbound_phone
    // or outbound_phone decides, and a meeting with neither gets undefined and is skipped below.
    const callDirection = isVoicemail
      ? 'inbound'
      : (['inbound', 'outbound'] as const).find((direction) => tags.includes(`${direction}_phone`));
    if (!number || !callDirection || status !== 'completed') continue;
    insert(
      {
        number,
        callDirection,
        callStatus: 'completed',
        callDuration: duration,
        tags: isVoicemail ? ['voicemail'] : [],
      },
      startTime,
      $id,
    );
  }
  // Times count back from the moment of filling, so the log looks recent whenever that is.
  for (const { hoursAgo, ...call } of CALLS) insert(call, subHours(new Date(), hoursAgo).toISOString());
}
