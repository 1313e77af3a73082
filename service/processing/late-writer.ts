import { dueTexts } from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import type { Store } from '../server/store.ts';
import { ModelFailure } from '../writing/model-server.ts';

/** How often it looks whether a meeting lacks texts. */
const LOOK_MS = 2000;

/** How long a model that is away is left alone: longer each time, up to the last. */
const PAUSES_MS = [15_000, 30_000, 60_000, 120_000, 300_000, 600_000];

/** A model that refuses one meeting's texts is asked for them so many times, and each time later. */
const MOST_REFUSALS = 5;
const REFUSAL_PAUSE_MS = 600_000;

interface Work {
  store: Store;
  /** Writes what a meeting lacks. Fails when a model gives no text. */
  write: (meetingId: string) => Promise<void>;
  /** Writes by rules what the model refuses to write. */
  giveUp: (meetingId: string) => Promise<void>;
}

/**
 * Writes the texts that completed meetings still lack, one meeting after the other: a model was away, or somebody has
 * asked for new texts since. What is due is stored, so that it goes on after a restart.
 */
export class LateWriter {
  readonly #work: Work;
  #timer?: NodeJS.Timeout;
  #failures = 0;

  constructor(work: Work) {
    this.#work = work;
  }

  start(): void {
    this.#planRound(0);
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  #planRound(inMs: number): void {
    this.#timer = setTimeout(async () => {
      const isAway = await this.#writeAll().catch((error) => {
        console.error('Texts of a meeting are still due:', error);
        return true;
      });
      this.#failures = isAway ? this.#failures + 1 : 0;
      this.#planRound(isAway ? PAUSES_MS[Math.min(this.#failures, PAUSES_MS.length) - 1]! : LOOK_MS);
    }, inMs);
    this.#timer.unref();
  }

  /** Whether a model is away, so that asking for more is of no use now. */
  async #writeAll(): Promise<boolean> {
    const { store, write, giveUp } = this.#work;
    for (const { $id, refusals, notBefore } of store.find(dueTexts)) {
      const meeting = store.get(meetings, $id);
      if (!meeting) store.remove(dueTexts, $id);
      if (meeting?.status !== 'completed' || meeting.deletionId || notBefore > Date.now()) continue;
      try {
        await write($id);
      } catch (error) {
        if (!(error instanceof ModelFailure)) throw error;
        if (error.isPassing) return true;
        if (refusals + 1 >= MOST_REFUSALS) await giveUp($id);
        else {
          const pause = REFUSAL_PAUSE_MS * (refusals + 1);
          store.update(dueTexts, $id, { refusals: refusals + 1, notBefore: Date.now() + pause });
        }
      }
    }
    return false;
  }
}
