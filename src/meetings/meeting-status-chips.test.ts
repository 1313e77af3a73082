import { expect, it } from 'vitest';
import { findStatusChip, formatDuration } from './meeting-status-chips.tsx';

it('writes a length of time in the unit that fits', () => {
  const cases = { 42: '42s', 59.6: '60s', 307: '05:07 mins', 3900: '01:05 hours', 360000: '100:00 hours' };
  for (const [seconds, text] of Object.entries(cases)) expect(formatDuration(Number(seconds))).toBe(text);
});

it('names what feeds a meeting that is not over', () => {
  const bot = (status: string) => ({ type: 'bot', options: { status: status as 'paused' } }) as const;
  const cases: [Parameters<typeof findStatusChip>[0], string | undefined][] = [
    [{ meetingStatus: 'created', activeSource: bot('recording') }, 'Recording'],
    [{ meetingStatus: 'created', activeSource: bot('waitingRoom') }, 'Bot Waiting'],
    [{ meetingStatus: 'created', activeSource: bot('gone') }, 'Ready to Join'],
    [
      { meetingStatus: 'created', activeSource: { type: 'phone', options: { status: 'recording' } } },
      'Recording',
    ],
    [
      { meetingStatus: 'created', activeSource: { type: 'phone', options: { status: 'paused' } } },
      'Not Recording',
    ],
    [{ meetingStatus: 'created', activeSource: null }, 'Ready to Join'],
    [{ meetingStatus: 'created', activeSource: null, neverHeld: 'missed' }, 'Missed'],
    [{ meetingStatus: 'created' }, undefined],
    [{ meetingStatus: 'created', activeSource: { type: 'local' } }, undefined],
    [{ meetingStatus: 'pending', activeSource: null }, 'Processing'],
    [{ meetingStatus: 'transcrpt', activeSource: null }, 'Processing'],
    [{ meetingStatus: 'completed', activeSource: null }, undefined],
  ];
  for (const [meeting, label] of cases) expect(findStatusChip(meeting)?.label).toBe(label);
});
