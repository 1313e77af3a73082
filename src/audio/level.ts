/** Level above which the member counts as speaking; it stands for -30 dB. */
const LOUD = 50;

/** Time without any report after which nobody knows what was to be heard, as while the computer slept. */
const GAP_MS = 5000;

/** Level of a sound source, from 0 to 100. Listeners are told once a frame, however often it is reported. */
export class AudioLevel {
  value = 0;
  /** Times at which a level was last reported, anything was heard, and that was loud, as `performance.now()` gives them. */
  readonly times = { reported: 0, heard: 0, loud: 0 };
  #frame = 0;
  #listeners = new Set<() => void>();

  report = (value: number, isHeard = value > 0): void => {
    this.value = value;
    const before = this.times.reported;
    this.times.reported = performance.now();
    if (isHeard || this.times.reported - before > GAP_MS) this.times.heard = this.times.reported;
    if (value > LOUD) this.times.loud = this.times.reported;
    if (this.#frame || this.#listeners.size === 0) return;
    this.#frame = requestAnimationFrame(() => {
      this.#frame = 0;
      for (const listener of this.#listeners) listener();
    });
  };

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}
