/*
 * Checks how calls are labelled, listed by type and found by number, with small tables of cases
 * run through the real functions. The rows of both tests come from one completed inbound call, of
 * which a case changes only the fields it is about.
 */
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
  // The types must stand in the order of CALL_TYPE_OPTIONS, since toEqual compares order too. An
  // outbound call that wasn't completed has the missed label but is listed under 'all' alone.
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
});

it('finds a call by its number, however it is written', () => {
  const [american, british] = [call({}), call({ fromNumber: '+442079460958' })];
  // The last case finds nothing because an inbound row holds the caller's number, not the one that
  // was called.
  const found: [string, unknown[]][] = [
    [' 5550100 ', [american]],
    ['+1 617 555 0100', [american]],
    ['(617) 555-01', [american]],
    ['020 7946 0958', [british]],
    ['+44 (0)20 7946', [british]],
    ['0044', [british]],
    ['5550177', []],
  ];
  // The text is also the assertion's message, so that a failure names its case.
  for (const [text, calls] of found)
    expect(filterCalls([american, british], 'all', text), text).toEqual(calls);
});
