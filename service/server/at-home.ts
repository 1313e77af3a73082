import { parentPort, workerData } from 'node:worker_threads';
import { handedOver } from './handed-over.ts';
import { Refusal, type SentRefusal } from './refusal.ts';

// The way back from the threads of `beside.ts` to the process that answers.

/** Whether this is one of these threads. */
export const isBeside: boolean = workerData?.isBeside === true;

/** How something ended, as threads tell each other. */
export type Outcome = { result: unknown } | { error: unknown } | { refusal: SentRefusal };

export async function outcomeOf(work: () => unknown): Promise<Outcome> {
  try {
    return { result: await work() };
  } catch (error) {
    if (error instanceof Refusal) return { refusal: error.toSent() };
    // Of all other errors, only the name of this one matters to anybody, which errors of Node lose on their way.
    const isAborted = error instanceof Error && error.name === 'AbortError';
    return { error: isAborted ? new DOMException(error.message, 'AbortError') : error };
  }
}

export function takeOutcome(outcome: Outcome): unknown {
  if ('refusal' in outcome) throw Refusal.from(outcome.refusal);
  if ('error' in outcome) throw outcome.error;
  return outcome.result;
}

/** Call of a function of the process that answers. */
export interface CallHome {
  call: number;
  name: string;
  given: unknown[];
}

// biome-ignore lint/suspicious/noExplicitAny: functions of all kinds.
type AnyFunction = (...given: any[]) => Promise<any>;

const functions = new Map<string, AnyFunction>();

/** Does what a thread has asked for. */
export const answerCall = ({ name, given }: CallHome): Promise<Outcome> =>
  outcomeOf(() => functions.get(name)!(...given));

/** Calls that wait for their outcome. */
const calls: ((outcome: Outcome) => void)[] = [];

export function endCall(call: number, outcome: Outcome): void {
  calls[call]?.(outcome);
  delete calls[call];
}

/**
 * Makes a function that runs in the process that answers, also where a thread calls it: all threads then share what it keeps,
 * and none is taken up while it waits.
 */
export function atHome<Work extends AnyFunction>(name: string, work: Work): Work {
  functions.set(name, work);
  if (!isBeside) return work;
  const call = async (...given: unknown[]) => {
    const { promise, resolve } = Promise.withResolvers<Outcome>();
    const message: CallHome = { call: calls.push(resolve) - 1, name, given };
    parentPort?.postMessage(message, handedOver(given));
    return takeOutcome(await promise);
  };
  return call as Work;
}
