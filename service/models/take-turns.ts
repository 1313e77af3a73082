// Which request a server works on, and which ones wait: all that decides it stands here.

/** Request that a server works on, or that waits for it. */
export interface Turn {
  /** Talk that it begins with, if any. */
  talk?: string;
  /** Whether somebody waits for the answer. */
  isAwaited: boolean;
  /** Silence after which the server is asked again, and gets twice as long. */
  patienceMs: number;
}

/** What a request has to do with its turn. */
export interface Hold {
  /** Whether the server has no other request. */
  isAlone: boolean;
  /** Says that the server was heard. */
  hear: () => void;
  /** Ends the request. */
  end: AbortSignal;
}

/** Outcome of a request that has failed because the server had several. */
export const ASK_ALONE = Symbol('ask alone');

interface Line {
  /** Whether the server gets one request at a time, since several were too much for it. */
  isNarrow: boolean;
  waiting: { turn: Turn; begin: () => void }[];
  atWork: Set<Turn>;
}

/** Lines by the addresses of their servers. */
const lines = new Map<string, Line>();

/** Longest silence of all. A small computer reads an hour of talk for many minutes. */
export const LONGEST_SILENCE_MS = 20 * 60_000;

/** Silence after which a text makes room for what somebody waits for. Most servers keep what they have read of it. */
const SILENCE_BEFORE_PEOPLE_MS = 10_000;

/** Whether one of two requests waits for the other. Servers keep the talk that they have read last. */
const exclude = ({ isNarrow }: Line, one: Turn, other: Turn): boolean =>
  isNarrow || (one.talk !== undefined && one.talk === other.talk);

/** Begins all that can be worked on now, first what somebody waits for. */
function goOn(line: Line): void {
  const inOrder = line.waiting.toSorted((a, b) => Number(b.turn.isAwaited) - Number(a.turn.isAwaited));
  for (const next of inOrder) {
    if ([...line.atWork].some((other) => exclude(line, next.turn, other))) continue;
    line.waiting = line.waiting.filter((one) => one !== next);
    line.atWork.add(next.turn);
    next.begin();
  }
}

async function waitIn(line: Line, turn: Turn, stopped: AbortSignal): Promise<void> {
  stopped.throwIfAborted();
  const { promise, resolve: begin, reject } = Promise.withResolvers<void>();
  const leave = () => {
    line.waiting = line.waiting.filter((one) => one.turn !== turn);
    reject(stopped.reason);
  };
  stopped.addEventListener('abort', leave);
  line.waiting.push({ turn, begin });
  goOn(line);
  await promise.finally(() => stopped.removeEventListener('abort', leave));
}

/** Whether somebody waits for the end of a text for which nobody does. */
const isInWay = (line: Line, turn: Turn): boolean =>
  !turn.isAwaited && line.waiting.some(({ turn: other }) => other.isAwaited && exclude(line, turn, other));

/**
 * Has a server work on a request once it's its turn, and again where it said nothing: it may have been ended, and started anew.
 * `stopped` ends that.
 */
export async function takeTurn<Answer>(
  address: string,
  turn: Turn,
  stopped: AbortSignal,
  work: (hold: Hold) => Promise<Answer | typeof ASK_ALONE>,
): Promise<Answer> {
  const line = lines.get(address) ?? { isNarrow: false, waiting: [], atWork: new Set() };
  lines.set(address, line);
  for (let { patienceMs } = turn; ; ) {
    await waitIn(line, turn, stopped);
    const end = new AbortController();
    let heardAt = Date.now();
    const hear = () => {
      heardAt = Date.now();
    };
    const watch = setInterval(() => {
      const longest = isInWay(line, turn) ? SILENCE_BEFORE_PEOPLE_MS : patienceMs;
      if (Date.now() - heardAt >= longest) end.abort();
    }, 1000);
    try {
      const answer = await work({
        isAlone: line.isNarrow,
        hear,
        end: AbortSignal.any([stopped, end.signal]),
      });
      if (answer !== ASK_ALONE) return answer;
      line.isNarrow = true;
    } catch (error) {
      if (stopped.aborted || !end.signal.aborted) throw error;
      if (Date.now() - heardAt >= patienceMs) patienceMs *= 2;
      if (patienceMs > LONGEST_SILENCE_MS) throw error;
    } finally {
      clearInterval(watch);
      line.atWork.delete(turn);
      // One that is to be asked again is in the line before that.
      setImmediate(goOn, line);
    }
  }
}
