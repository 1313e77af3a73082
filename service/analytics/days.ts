import { Refusal } from '../server/refusal.ts';

const DAY_MS = 86_400_000;

/** One day of a time zone, and the instants between which it lies there; the second is the next day's. */
export interface Day {
  /** "2026-03-08" */
  date: string;
  start: string;
  end: string;
}

/** Tells what the clocks of a time zone show at an instant, as the instant at which those of UTC show the same. */
function clockOf(timeZone: string): (instant: number) => number {
  try {
    const options = { timeZone, dateStyle: 'short', timeStyle: 'medium' } as const;
    const format = new Intl.DateTimeFormat('sv-SE', options);
    return (instant) => Date.parse(`${format.format(instant).replace(' ', 'T')}Z`);
  } catch {
    throw new Refusal(400, 'validation_error', `"${timeZone}" is no time zone`);
  }
}

/** The days of a time zone from one instant to another; the first and the last may be cut. */
export function daysBetween(from: Date, to: Date, timeZone: string): Day[] {
  const clock = clockOf(timeZone);
  // Clocks that change at midnight skip it or show it twice: a day begins as soon as they have reached it.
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
