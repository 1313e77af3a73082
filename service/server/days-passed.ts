import { kind, type Store } from './store.ts';

/** Days that have passed so far, and the times by which they are counted, in days as well. */
const passedDays = kind<{
  days: number;
  until: number;
  /** First time after a long pause, which may be that of a wrong clock. */
  doubted?: number;
  /** Time from which the clock was put back, perhaps only for a while. */
  before?: number;
}>('passed-days');

const DAY_MS = 24 * 3_600_000;

/** Days for which Noterra may be away without any doubt, and most days of a pause that count. */
const [SHORT_PAUSE, LONGEST_PAUSE] = [2, 7];

/**
 * Counts the days that pass, for what a wrong clock mustn't take away: rather too few than too many. A long pause counts once the
 * clock has gone on from there for a day. Asked all the time while the service runs.
 */
export function daysPassed(store: Store): number {
  const now = Date.now() / DAY_MS;
  const known =
    store.get(passedDays, 'days') ?? store.insert(passedDays, { $id: 'days', days: 0, until: now });
  let { days, until, doubted, before } = known;
  if (now < until) [until, before] = [now, Math.max(until, before ?? until)];
  else if (before !== undefined && now >= before) [until, before] = [before, undefined];
  if (doubted !== undefined && now - doubted >= 1) {
    days += Math.min(Math.max(doubted - until, 0), LONGEST_PAUSE);
    until = Math.max(doubted, until);
    doubted = undefined;
  }
  if (now - until < SHORT_PAUSE) {
    days += now - until;
    until = now;
    doubted = undefined;
  } else doubted = Math.min(now, doubted ?? now);
  // Noted once an hour, and whenever the clock has jumped.
  const isDue = days - known.days >= 1 / 24 || doubted !== known.doubted || before !== known.before;
  if (isDue) store.save(passedDays, 'days', { days, until, doubted, before });
  return days;
}
