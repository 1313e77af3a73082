import { afterEach, expect, test, vi } from 'vitest';
import { readStoredDay, toStoredDay } from './dates.ts';

afterEach(() => vi.unstubAllEnvs());

test('a stored day is the same day wherever it is chosen and read', () => {
  const zones = ['Pacific/Auckland', 'Europe/Berlin', 'America/Los_Angeles', 'Pacific/Pago_Pago'];
  for (const chosenIn of zones) {
    vi.stubEnv('TZ', chosenIn);
    const stored = toStoredDay(new Date(2026, 11, 15));
    expect(stored).toBe('2026-12-15T12:00:00.000Z');
    for (const readIn of zones) {
      vi.stubEnv('TZ', readIn);
      expect(readStoredDay(stored), `${chosenIn} → ${readIn}`).toEqual(new Date(2026, 11, 15));
    }
  }
  expect(readStoredDay('')).toBeUndefined();
});

test('a day that was stored as local midnight is still that day for those who chose it', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  expect(readStoredDay('2026-12-14T23:00:00.000Z')).toEqual(new Date(2026, 11, 15));
});
