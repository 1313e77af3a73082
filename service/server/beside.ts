import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { Refusal } from './refusal.ts';

/** Bounds of one piece of work. Its time is that of the processor, so that a busy machine fails nobody. */
const [MOST_SECONDS, MOST_MEGABYTES] = [10, 500];

/** Time after which no page waits for an answer any more. */
const LONGEST_WAIT_MS = 60_000;

/** Pause between two looks at a thread's time and memory. */
const LOOK_MS = 100;

/** Number of threads that may work at the same time. */
const MOST_THREADS = 3;

/** The last thread that has finished. It takes the next work, since starting one takes longer than most work. */
let idle: Worker | undefined;

function startThread(): Worker {
  const thread = new Worker(new URL('./beside-thread.ts', import.meta.url), {
    execArgv: [],
    resourceLimits: { maxOldGenerationSizeMb: MOST_MEGABYTES },
  });
  return thread.on('error', () => {
    if (idle === thread) idle = undefined;
  });
}

function keepIdle(thread: Worker): void {
  if (idle) return void thread.terminate();
  idle = thread;
  thread.unref();
}

async function usageOf(thread: Worker) {
  const [{ user, system }, heap] = await Promise.all([thread.cpuUsage(), thread.getHeapStatistics()]);
  // Files and pictures lie outside the memory that a thread itself keeps bounds on.
  return { seconds: (user + system) / 1e6, megabytes: heap.external_memory / 1e6 };
}

/** Calls `giveUp` once the thread has used more than one piece of work may. Returns a function that ends the watch. */
function watch(thread: Worker, mostSeconds: number, giveUp: () => void): () => void {
  let before: Awaited<ReturnType<typeof usageOf>> | undefined;
  const timer = setInterval(async () => {
    const now = await usageOf(thread).catch(() => undefined);
    before ??= now;
    if (!now || !before) return;
    const isTooLong = now.seconds - before.seconds > mostSeconds;
    if (isTooLong || now.megabytes - before.megabytes > MOST_MEGABYTES) giveUp();
  }, LOOK_MS);
  return () => clearInterval(timer);
}

interface Work {
  file: string;
  name: PropertyKey;
  given: unknown[];
}

interface Answer {
  result?: unknown;
  error?: unknown;
}

async function run(work: Work, mostSeconds: number): Promise<Answer> {
  const thread = idle ?? startThread();
  idle = undefined;
  thread.ref();
  const overBounds = new AbortController();
  const signal = AbortSignal.any([overBounds.signal, AbortSignal.timeout(LONGEST_WAIT_MS)]);
  const endWatch = watch(thread, mostSeconds, () => overBounds.abort());
  try {
    thread.postMessage(work);
    const [answer] = await once(thread, 'message', { signal });
    keepIdle(thread);
    return answer;
  } catch (error) {
    void thread.terminate();
    const isOutOfMemory = (error as NodeJS.ErrnoException).code === 'ERR_WORKER_OUT_OF_MEMORY';
    throw signal.aborted || isOutOfMemory ? new Refusal(422, 'takes_too_long') : error;
  } finally {
    endWatch();
  }
}

let atWork = 0;
const waiting: (() => void)[] = [];

async function runInTurn(work: Work, mostSeconds: number): Promise<unknown> {
  if (atWork === MOST_THREADS) await new Promise<void>((resolve) => waiting.push(resolve));
  else atWork++;
  try {
    const { result, error } = await run(work, mostSeconds);
    if (error) throw error;
    return result;
  } finally {
    const next = waiting.shift();
    if (next) next();
    else atWork--;
  }
}

/** Functions of a file as they are called in a thread: arguments and results are copied. */
type Beside<Module> = {
  [Name in keyof Module]: Module[Name] extends (...given: infer Given) => infer Result
    ? (...given: Given) => Promise<Awaited<Result>>
    : never;
};

/**
 * Runs the functions of a file in a thread beside the process that answers everybody, for work that may take long. What
 * takes too much time or memory is ended and refused, so that whoever asked reads it.
 *
 *     const { makePdf } = beside<typeof import('./pdf.ts')>(new URL('./pdf.ts', import.meta.url));
 */
export const beside = <Module extends object>({ href }: URL, mostSeconds = MOST_SECONDS): Beside<Module> =>
  new Proxy({} as Beside<Module>, {
    get:
      (_, name) =>
      (...given: unknown[]) =>
        runInTurn({ file: href, name, given }, mostSeconds),
  });
