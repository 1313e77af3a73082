import type { AudioLevel } from '../../audio/level.ts';

/** Longest time between two ticks, in a hidden window. A longer gap means that the computer slept; it doesn't count. */
const LONGEST_TICK = 61;

/** Counts the quiet seconds of a recording down to its end. Times are those of `performance.now()`. */
export class IdleCountdown {
  static readonly SECONDS = 900;

  #left = IdleCountdown.SECONDS;
  #lastTick: number;
  #lines = 0;
  /** Stops the count for a member who answered; it starts again after the next loud moment. */
  #isSuspended = false;

  constructor(now: number) {
    this.#lastTick = now;
  }

  /** Whole seconds until the recording ends. `lines` is how many were heard so far: a quiet microphone may be understood. */
  tick(now: number, { loud, reported }: AudioLevel['times'], lines = 0): number {
    const elapsed = Math.min((now - this.#lastTick) / 1000, LONGEST_TICK);
    const isMeasured = reported > this.#lastTick;
    if (loud > this.#lastTick || lines > this.#lines) {
      this.#left = IdleCountdown.SECONDS;
      this.#isSuspended = false;
    } else if (isMeasured && !this.#isSuspended) {
      // Without a level, silence can't be told from speech.
      this.#left = Math.max(this.#left - elapsed, 0);
    }
    this.#lastTick = now;
    this.#lines = lines;
    return Math.round(this.#left);
  }

  stay(): void {
    this.#left = IdleCountdown.SECONDS;
    this.#isSuspended = true;
  }
}
