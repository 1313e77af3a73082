import { Refusal } from '../server/refusal.ts';

const DAY_MS = 86_400_000;

/** One day of a time zone. `start` and `end` are instants; `end` is the next day's start. */
export interface Day {
  /** Date such as "2026-03-08". */
  date: string;
  start: string;
  end: string;
}

/** Clock of a time zone: gives the local time of an instant, as if it were UTC. */
function clockOf(timeZone: string): (instant: number) => number {
  try {
    const options = { timeZone, dateStyle: 'short', timeStyle: 'medium' } as const;
    const format = new Intl.DateTimeFormat('sv-SE', options);
    return (instant) => Date.parse(`${format.format(instant).replace(' ', 'T')}Z`);
  } catch {
    throw new Refusal(400, 'validation_error', `"${timeZone}" is no time zone`);
  }
}

/** Days of a time zone between two instants. The first and the last may be cut short. */
export function daysBetween(from: Date, to: Date, timeZone: string): Day[] {
  const clock = clockOf(timeZone);
  // Clocks that change at midnight skip it or show it twice. A day begins as soon as they have reached it.
  const startOf = (midnight: number) => {
    const starts = [midnight - DAY_MS, midnight + DAY_MS].map((near) => midnight + near - clock(near));
    return Math.min(...starts.filter((start) => clock(start) >= midnight));
  };
  const end = to.getTime() + 1;
  const days: Day[] = [];
  let start = from.getTime();
  for (let day = Math.floor(clock(start) / DAY_MS) * DAY_MS; start < end; day += DAY_MS) {
    const next = Math.min(startOf(day + DAY_MS), end);
    days.push({
      date: new Date(day).toISOString().slice(0, 10),
      start: new Date(start).toISOString(),
      end: new Date(next).toISOString(),
    });
    start = next;
  }
  return days;
}
