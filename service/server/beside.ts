import { AsyncLocalStorage } from 'node:async_hooks';
import { Worker } from 'node:worker_threads';
import { answerCall, type CallHome, isBeside, type Outcome, takeOutcome } from './at-home.ts';
import { handedOver } from './handed-over.ts';
import { Refusal } from './refusal.ts';
import { Turns } from './turns.ts';

// Pools of worker threads, for work that would hold up the process that answers everybody.

/** Time for which a thread waits for more work. */
const LONGEST_IDLE_MS = 60_000;

interface Options {
  /** Number of threads that may work at the same time. */
  most: number;
  /** Time that one piece of work may take: that of the processor, so that a busy machine fails nobody. */
  seconds: number;
  /** Memory that it may take for files and pictures, and as much again for all else. */
  megabytes: number;
  /** Time after which nobody waits for the result any more. */
  waitMs: number;
}

/** Pause between two looks at a thread's time and memory. */
const LOOK_MS = 100;

async function usageOf(thread: Worker) {
  const [{ user, system }, heap] = await Promise.all([thread.cpuUsage(), thread.getHeapStatistics()]);
  // Files and pictures lie outside the memory that a thread itself keeps bounds on.
  return { seconds: (user + system) / 1e6, megabytes: heap.external_memory / 1e6 };
}

/** Calls `giveUp` once the thread has used more than one piece of work may. Returns a function that ends the watch. */
function watch(thread: Worker, { seconds, megabytes }: Options, giveUp: () => void): () => void {
  let before: Awaited<ReturnType<typeof usageOf>> | undefined;
  const timer = setInterval(async () => {
    const now = await usageOf(thread).catch(() => undefined);
    before ??= now;
    if (!now || !before) return;
    const isTooLong = now.seconds - before.seconds > seconds;
    if (isTooLong || now.megabytes - before.megabytes > megabytes) giveUp();
  }, LOOK_MS);
  return () => clearInterval(timer);
}

interface Work {
  file: string;
  name: PropertyKey;
  given: unknown[];
}

/** What a thread says: that it has finished, or that it needs something of the process that answers. */
type Message = { outcome: Outcome } | CallHome;

/** Id of the member for whom the service works right now. There is none while it works by itself. */
const asker = new AsyncLocalStorage<string | undefined>();

/** Does something for a member. What that begins, also for later, counts as the member's. */
export const workFor = <Result>(accountId: string | undefined, work: () => Result): Result =>
  asker.run(accountId, work);

export const currentAsker = (): string | undefined => asker.getStore();

/** Threads that work at the same time. Members take turns, and none takes all threads. */
export class Threads {
  readonly #options: Options;
  readonly #turns = new Turns<{ accountId: string | undefined; begin: () => void }>();
  /** Threads that have finished. They take the next work, since starting one takes longer than most work. */
  readonly #idle: Worker[] = [];

  constructor(options: Options) {
    this.#options = options;
  }

  async run(work: Work): Promise<unknown> {
    const accountId = currentAsker();
    await this.#begin(accountId);
    return takeOutcome(await this.#runNow(work, accountId));
  }

  #begin(accountId: string | undefined): Promise<void> {
    return new Promise((begin) => {
      this.#turns.wait({ accountId, begin });
      this.#beginNext();
    });
  }

  #end(accountId: string | undefined): void {
    this.#turns.end(accountId);
    this.#beginNext();
  }

  #beginNext(): void {
    const { most } = this.#options;
    if (this.#turns.atWork.length === most) return;
    const next = this.#turns.find((_, threads) => threads < most - 1);
    if (!next) return;
    this.#turns.begin(next);
    next.begin();
  }

  async #runNow(work: Work, accountId: string | undefined): Promise<Outcome> {
    const ended = Promise.withResolvers<Outcome>();
    const giveUp = () => ended.reject(new Refusal(422, 'takes_too_long'));
    let [isAtWork, isOver] = [true, false];
    let beginning: Promise<void> | undefined;
    /** Lets others have their turn while the thread waits. */
    const pause = () => {
      if (isAtWork) this.#end(accountId);
      isAtWork = false;
    };
    const goOn = () => {
      beginning ??= this.#begin(accountId).then(() => {
        beginning = undefined;
        if (isOver) this.#end(accountId);
        else isAtWork = true;
      });
      return beginning;
    };
    let thread: Worker | undefined;
    const hear = async (message: Message) => {
      if ('outcome' in message) return ended.resolve(message.outcome);
      pause();
      const outcome = await answerCall(message);
      if (!isAtWork) await goOn();
      thread?.postMessage({ call: message.call, outcome }, handedOver(outcome));
    };
    const timeUp = AbortSignal.timeout(this.#options.waitMs);
    timeUp.addEventListener('abort', giveUp);
    let endWatch = () => {};
    try {
      thread = this.#takeThread();
      thread.on('message', hear).on('error', ended.reject).on('exit', giveUp);
      endWatch = watch(thread, this.#options, giveUp);
      thread.postMessage(work, handedOver(work.given));
      const outcome = await ended.promise;
      this.#keepIdle(thread);
      return outcome;
    } catch (error) {
      void thread?.terminate();
      const isOutOfMemory = (error as NodeJS.ErrnoException).code === 'ERR_WORKER_OUT_OF_MEMORY';
      throw isOutOfMemory ? new Refusal(422, 'takes_too_long') : error;
    } finally {
      isOver = true;
      pause();
      endWatch();
      timeUp.removeEventListener('abort', giveUp);
      thread?.off('message', hear).off('error', ended.reject).off('exit', giveUp);
    }
  }

  #takeThread(): Worker {
    const idle = this.#idle.pop();
    idle?.ref();
    if (idle) return idle;
    const thread = new Worker(new URL('./beside-thread.ts', import.meta.url), {
      execArgv: [],
      workerData: { isBeside: true },
      resourceLimits: { maxOldGenerationSizeMb: this.#options.megabytes },
    });
    return thread.on('error', () => this.#forget(thread));
  }

  #keepIdle(thread: Worker): void {
    if (this.#idle.length === this.#options.most) return void thread.terminate();
    this.#idle.push(thread);
    thread.unref();
    // It holds the memory of what it has done.
    setTimeout(() => this.#forget(thread), LONGEST_IDLE_MS).unref();
  }

  #forget(thread: Worker): void {
    const place = this.#idle.indexOf(thread);
    if (place < 0) return;
    this.#idle.splice(place, 1);
    void thread.terminate();
  }
}

/** Threads for what a page waits for. */
const quickThreads = new Threads({
  most: 3,
  seconds: 10,
  megabytes: 500,
  waitMs: 60_000,
});

/** Threads for recordings. They hold up nobody who waits for a page. */
export const recordingThreads = new Threads({
  most: 2,
  seconds: 120,
  megabytes: 1500,
  waitMs: 15 * 60_000,
});

/** Threads for recordings whose sound is converted. Others don't wait for them. */
export const convertingThreads = new Threads({
  most: 2,
  seconds: 20 * 60,
  megabytes: 1500,
  waitMs: 60 * 60_000,
});

/** Functions of a file as they are called in a thread: arguments and results are copied, and files handed over. */
export type Beside<Module> = {
  [Name in keyof Module]: Module[Name] extends (...given: infer Given) => infer Result
    ? (...given: Given) => Promise<Awaited<Result>>
    : never;
};

/**
 * Runs the functions of a file in a thread beside the process that answers everybody, for work that may take long. What
 * takes too much time or memory is ended and refused, so that whoever asked reads it. Within such a thread, they run at once.
 *
 *     const { makePdf } = beside<typeof import('./pdf.ts')>(new URL('./pdf.ts', import.meta.url));
 */
export const beside = <Module extends object>({ href }: URL, threads = quickThreads): Beside<Module> =>
  new Proxy({} as Beside<Module>, {
    get:
      (_, name) =>
      async (...given: unknown[]) =>
        isBeside ? (await import(href))[name](...given) : threads.run({ file: href, name, given }),
  });
