import { afterEach, expect, it, vi } from 'vitest';
import { daysPassed } from './days-passed.ts';
import { Store } from './store.ts';

afterEach(() => {
  vi.useRealTimers();
});

/** Starts of the service, by the day that its clock shows, with an hour of work after each. */
function count(starts: number[]): number {
  const store = new Store(':memory:');
  let days = 0;
  for (const start of starts) {
    for (const hours of [0, 0.5, 1]) {
      vi.useFakeTimers({ now: (20_000 + start) * 86_400_000 + hours * 3_600_000, toFake: ['Date'] });
      days = daysPassed(store);
    }
  }
  store.close();
  return Math.round(days);
}

const everyDay = Array.from({ length: 10 }, (_, day) => day);

it.each([
  ['used each day', everyDay, 9],
  ['used each week, of which the last one is not certain yet', [0, 7, 14, 21], 14],
  ['back from a holiday, of which a week counts', [0, 30, 31], 8],
  ['put ahead further and further', [0, 1, 400, 800, 2], 8],
  ['put ahead for an hour', [0, 1, 400, 2], 2],
  ['put ahead at each start', everyDay.flatMap((day) => [day + 400, day]), 9],
  ['put back at each start', everyDay.flatMap((day) => [day, -3000]), 9],
  ['put back for good', [...everyDay.map((day) => day + 400), ...everyDay], 18],
])('counts the days that pass on a computer that is %s', (_name, starts, days) => {
  expect(count(starts)).toBe(days);
});
