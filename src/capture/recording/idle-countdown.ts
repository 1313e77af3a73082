import type { AudioLevel } from '../../audio/level.ts';

/** In a hidden window ticks come once a minute; what is longer was a sleep, in which nothing was recorded. */
const LONGEST_TICK = 61;

/** Counts the quiet seconds of a recording down to its end. Times are those of `performance.now()`. */
export class IdleCountdown {
  static readonly SECONDS = 900;

  #left = IdleCountdown.SECONDS;
  #lastTick: number;
  /** The member has said to be there; the count starts again after the next loud moment. */
  #isSuspended = false;

  constructor(now: number) {
    this.#lastTick = now;
  }

  /** The whole seconds that are left. */
  tick(now: number, { loud, reported }: AudioLevel['times']): number {
    const elapsed = Math.min((now - this.#lastTick) / 1000, LONGEST_TICK);
    const isMeasured = reported > this.#lastTick;
    if (loud > this.#lastTick) {
      this.#left = IdleCountdown.SECONDS;
      this.#isSuspended = false;
    } else if (isMeasured && !this.#isSuspended) {
      // Without a level nobody knows that it is quiet.
      this.#left = Math.max(this.#left - elapsed, 0);
    }
    this.#lastTick = now;
    return Math.round(this.#left);
  }

  stay(): void {
    this.#left = IdleCountdown.SECONDS;
    this.#isSuspended = true;
  }
}
