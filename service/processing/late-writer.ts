import { dueTexts, type WritingStatus } from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import { ModelFailure } from '../models/model-server.ts';
import { isDiskFull } from '../server/disk-full.ts';
import type { Store } from '../server/store.ts';

/** Pause between two looks for meetings that lack texts. */
const LOOK_MS = 2000;

/** Pauses before a model that is away is asked again, longer each time up to the last. */
const PAUSES_MS = [15_000, 30_000, 60_000, 120_000, 300_000];

/** Limit for asking a model that refuses one meeting's texts, each time later. */
const MOST_REFUSALS = 3;
const REFUSAL_PAUSE_MS = 600_000;

/** Ends the work on a text for now, so that other meetings have their turn. */
export class TurnOver extends ModelFailure {
  constructor() {
    super(503, 'model_away', 'turn_over');
  }
}

interface Work {
  store: Store;
  /** Kinds of texts that this writer writes; other kinds don't wait for them. */
  texts: readonly WritingStatus[];
  /** Writes the first text that a meeting lacks. Fails when a model gives none, or when its turn is over. */
  write: (meetingId: string) => Promise<void>;
  /** Does without the text that a model refuses to write, or that has failed for another reason each time. */
  giveUp: (meetingId: string, isRefused: boolean) => Promise<void>;
}

/**
 * Writes the texts that completed meetings still lack, one meeting after the other: a model was away, or somebody has
 * asked for new texts since. What is due is stored, so that it goes on after a restart.
 */
export class LateWriter {
  readonly #work: Work;
  #timer?: NodeJS.Timeout;
  #isStopped = false;
  #failures = 0;

  constructor(work: Work) {
    this.#work = work;
  }

  start(): void {
    this.#planRound(0);
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  #planRound(inMs: number): void {
    if (this.#isStopped) return;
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
    const { store } = this.#work;
    // Meetings that were tried last come last: a server may fail at one recording alone.
    const due = store.find(dueTexts).sort((a, b) => a.$updatedAt.localeCompare(b.$updatedAt));
    for (const { $id } of due) {
      const meeting = store.get(meetings, $id);
      if (!meeting) store.remove(dueTexts, $id);
      if (meeting?.status !== 'completed' || meeting.deletionId) continue;
      while (!this.#isStopped && this.#isReady($id)) {
        const end = await this.#writeNext($id);
        if (end === 'away') return true;
        if (end === 'turn over') break;
      }
    }
    return false;
  }

  #isReady(meetingId: string): boolean {
    const due = this.#work.store.get(dueTexts, meetingId);
    if (!due || due.isGivenUp || due.notBefore > Date.now()) return false;
    return this.#work.texts.includes(due.from);
  }

  /** Writes one text of a meeting, or plans when it is tried again. Tells what others have to know of that. */
  async #writeNext(meetingId: string): Promise<'away' | 'turn over' | undefined> {
    const { store, write, giveUp } = this.#work;
    try {
      await write(meetingId);
    } catch (error) {
      if (isDiskFull(error) || (error instanceof ModelFailure && error.isPassing)) {
        store.update(dueTexts, meetingId, {});
        return error instanceof TurnOver ? 'turn over' : 'away';
      }
      const isRefused = error instanceof ModelFailure;
      if (!isRefused) console.error(`Meeting ${meetingId} lacks a text:`, error);
      const refusals = (store.get(dueTexts, meetingId)?.refusals ?? 0) + 1;
      const notBefore = Date.now() + REFUSAL_PAUSE_MS * refusals;
      store.update(dueTexts, meetingId, { refusals, notBefore });
      if (refusals >= MOST_REFUSALS) await giveUp(meetingId, isRefused);
    }
  }
}
