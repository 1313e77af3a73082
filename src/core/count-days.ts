/** Days that have passed so far, and the times by which they are counted, in days as well. */
export interface PassedDays {
  days: number;
  until: number;
  /** First time after a long pause, which may be that of a wrong clock. */
  doubted?: number;
  /** Time from which the clock was put back, perhaps only for a while. */
  before?: number;
}

const DAY_MS = 24 * 3_600_000;

/** Days for which nobody may have counted without any doubt, and most days of a pause that count. */
const [SHORT_PAUSE, LONGEST_PAUSE] = [2, 7];

/**
 * Counts the days that pass, for what a wrong clock mustn't take away: rather too few than too many. A long pause counts once the
 * clock has gone on from there for a day. Begins to count where nothing is known.
 */
export function countDays(known?: PassedDays): PassedDays {
  const now = Date.now() / DAY_MS;
  let { days, until, doubted, before }: PassedDays = known ?? { days: 0, until: now };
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
  return { days, until, doubted, before };
}
