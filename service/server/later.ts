import { currentAsker } from './beside.ts';
import { newId } from './ids.ts';
import { Refusal } from './refusal.ts';

// Work that may take longer than a request can wait, as that of a slow model. It goes on without the request that began it. The
// page gets the work's id, and asks with that for the outcome until it is there.

/** Time for which one request waits. */
const LONGEST_WAIT_MS = 20_000;

/** Time within which a page asks again. After that, nobody waits for the outcome. */
const LONGEST_BREAK_MS = 30_000;

/** Works by their ids, as long as anybody may ask for them. */
const works = new Map<string, Later<unknown>>();

/** Most works of a member that go on. Somebody waits for each, and has sent texts for it. */
const MOST_AT_ONCE = 50;

/** Whose works go on, once for each. */
const underWay: (string | undefined)[] = [];

/** Counts a work as the member's until it is done. */
async function count<Result>(work: () => Promise<Result>): Promise<Result> {
  const accountId = currentAsker();
  if (underWay.filter((one) => one === accountId).length >= MOST_AT_ONCE)
    throw new Refusal(429, 'too_many_requests');
  underWay.push(accountId);
  try {
    return await work();
  } finally {
    underWay.splice(underWay.indexOf(accountId), 1);
  }
}

/** Outcome that may come long after a request. */
export class Later<Result> {
  readonly id = newId();
  readonly #outcome: Promise<Result>;
  readonly #left = new AbortController();
  #timer: NodeJS.Timeout | undefined;

  /** `left` fires when nobody waits for the outcome any more. */
  constructor(work: (left: AbortSignal) => Promise<Result>) {
    this.#outcome = count(() => work(this.#left.signal));
    // Nobody may be there to hear of a failure.
    this.#outcome.catch(() => {});
  }

  readonly #leave = () => {
    works.delete(this.id);
    this.#left.abort();
  };

  /** The outcome, if it comes while a request can wait for it; otherwise the work, for which the page then asks again. */
  async soon(request: AbortSignal): Promise<Result | this> {
    clearTimeout(this.#timer);
    // Whoever knows the id asks again after a broken line, also for an outcome that got lost on its way.
    let mayAskAgain = works.has(this.id);
    const over = Promise.withResolvers<this>();
    const end = () => over.resolve(this);
    const stop = () => {
      if (!mayAskAgain) this.#leave();
      end();
    };
    if (request.aborted) stop();
    request.addEventListener('abort', stop);
    const timer = setTimeout(end, LONGEST_WAIT_MS);
    try {
      const outcome = await Promise.race([this.#outcome, over.promise]);
      mayAskAgain ||= outcome === this && !request.aborted;
      return outcome;
    } finally {
      clearTimeout(timer);
      request.removeEventListener('abort', stop);
      if (mayAskAgain) {
        works.set(this.id, this);
        clearTimeout(this.#timer);
        this.#timer = setTimeout(this.#leave, LONGEST_BREAK_MS).unref();
      }
    }
  }
}

/** The work with this id. Only whoever got that knows it. */
export function findWork(id: string): Later<unknown> {
  const work = works.get(id);
  if (!work) throw new Refusal(409, 'work_lost');
  return work;
}

interface Limited {
  deadline: number;
  request: Pick<Request, 'headers' | 'signal' | 'url'>;
}

/** Does some work for a request without its limits: only that nobody waits any more ends it, where it looks at the signal. */
export const later = <Context extends Limited, Result>(
  context: Context,
  work: (patient: Context) => Promise<Result>,
): Later<Result> => {
  const { headers, url } = context.request;
  return new Later((signal) =>
    work({
      ...context,
      deadline: Number.POSITIVE_INFINITY,
      isAwaited: true,
      request: { headers, url, signal },
    }),
  );
};
