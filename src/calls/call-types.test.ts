import { expect, it } from 'vitest';
import type { PhoneCallLog } from '../telephony/phone-call-logs.ts';
import { CALL_TYPE_OPTIONS, createData, filterCalls, kindOf } from './call-types.ts';

const call = (change: Partial<PhoneCallLog>) =>
  createData({
    callSid: '1',
    teamId: 'team',
    fromNumber: '+16175550100',
    toNumber: '+12025550177',
    callTimestamp: '2026-01-01T00:00:00Z',
    callDuration: 60,
    callDirection: 'inbound',
    meetingId: null,
    callStatus: 'completed',
    tags: [],
    ...change,
  });

it('names a call, and lists it among its types', () => {
  const missed = { callStatus: 'unknown', callDuration: null };
  const table: [Partial<PhoneCallLog>, string, string[]][] = [
    [{}, 'Inbound', ['all', 'inbound']],
    [{ callDirection: 'outbound' }, 'Outbound', ['all', 'outbound']],
    [missed, 'Missed Call', ['all', 'missed']],
    [{ ...missed, callDirection: 'outbound' }, 'Missed Call', ['all']],
    [{ tags: ['forwarded'] }, 'Forwarded', ['all', 'inbound', 'forwarded']],
    [{ tags: ['forwarded', 'voicemail'] }, 'Voicemail', ['all', 'voicemail', 'forwarded']],
  ];
  for (const [change, label, types] of table) {
    const row = call(change);
    expect(kindOf(row).label).toBe(label);
    const listed = CALL_TYPE_OPTIONS.filter(({ value }) => filterCalls([row], value, '').length > 0);
    expect(listed.map(({ value }) => value)).toEqual(types);
  }
  expect(filterCalls([call({})], 'all', ' 5550100 ')).toHaveLength(1);
  expect(filterCalls([call({ callDirection: 'outbound' })], 'all', '5550100')).toHaveLength(0);
});
