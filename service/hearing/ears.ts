import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { availableParallelism, setPriority, totalmem } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { ModelFailure } from '../writing/model-server.ts';
import type { HeardSound, Piece } from './hear-sound.ts';

/** What the process answers: first whether it can hear, then what it has heard of each piece. */
export type Answer = { isReady: true } | { heard: HeardSound } | { error: string; isDamaged?: boolean };

/** Niceness of the process. Whoever uses the computer, and the service itself, come first. */
const NICENESS = 5;

/** Time after which the process ends that nobody needs, since the models take 500 MB. */
const IDLE_MS = 60_000;

/** Time in which even a busy machine has heard a piece. Longer work hangs. */
const LONGEST_WORK_MS = 10 * 60_000;

/** Time for which the models are not tried again that couldn't run. The computer may have lacked memory for a moment. */
const DEAF_MS = 5 * 60_000;
let deafUntil = 0;

/** Whether the speech model couldn't run on this computer when it was last tried. */
export const areEarsMissing = (): boolean => Date.now() < deafUntil;

/** Next answer of the process. Fails when it ends or hangs instead. */
async function nextAnswer(child: ChildProcess): Promise<Answer> {
  const ended = new AbortController();
  const end = () => ended.abort();
  child.once('exit', end);
  try {
    const signal = AbortSignal.any([ended.signal, AbortSignal.timeout(LONGEST_WORK_MS)]);
    const [answer] = await once(child, 'message', { signal });
    return answer;
  } finally {
    child.off('exit', end);
  }
}

/** Process that hears one piece after the other. It is started when it is needed. */
class Ears {
  #process?: ChildProcess;
  #bedtime?: NodeJS.Timeout;
  /** Whether the process has loaded the models since it was last started. */
  isReady = false;

  #stop = (): void => {
    this.#process?.kill('SIGKILL');
    this.#process = undefined;
  };

  async #start(): Promise<ChildProcess> {
    const program = fileURLToPath(new URL('./ears-process.ts', import.meta.url));
    this.isReady = false;
    const started = fork(program, { serialization: 'advanced', execArgv: [] });
    this.#process = started;
    // A piece that was on its way to a process that died fails after it, when nobody listens any more.
    started.on('error', () => {});
    if (started.pid) setPriority(started.pid, NICENESS);
    const answer = await nextAnswer(started);
    if ('error' in answer) throw new Error(answer.error);
    this.isReady = true;
    return started;
  }

  async hear(piece: Piece): Promise<HeardSound> {
    clearTimeout(this.#bedtime);
    try {
      const child = this.#process ?? (await this.#start());
      child.ref();
      child.send(piece);
      const answer = await nextAnswer(child);
      child.unref();
      if ('heard' in answer) return answer.heard;
      console.warn('A piece of a recording can’t be heard:', answer);
      throw 'isDamaged' in answer && answer.isDamaged
        ? new ModelFailure(422, 'model_refused')
        : new Error('The piece has failed.');
    } catch (error) {
      if (!(error instanceof ModelFailure)) this.#stop();
      throw error;
    } finally {
      this.#bedtime = setTimeout(this.#stop, IDLE_MS).unref();
    }
  }
}

/** A large computer has two, which hear different recordings at the same time. */
const everyEars = [new Ears(), ...(availableParallelism() >= 4 && totalmem() > 7e9 ? [new Ears()] : [])];

/** Pauses before a process that has failed is started again, as the computer may lack memory for a moment. */
const PAUSES_MS = [0, 2000, 10_000];

/** Failure at a piece, by which the process ends or hangs though it can hear others. */
export class PieceFailure extends ModelFailure {
  constructor() {
    super(503, 'model_away', 'piece_failed');
  }
}

async function hearAtLast(ears: Ears, piece: Piece): Promise<HeardSound> {
  if (areEarsMissing()) throw new ModelFailure(503, 'model_away');
  for (const pauseMs of PAUSES_MS) {
    await wait(pauseMs);
    try {
      return await ears.hear(piece);
    } catch (error) {
      if (error instanceof ModelFailure) throw error;
    }
  }
  if (ears.isReady) throw new PieceFailure();
  // There may be memory for one process, but not for two.
  if (everyEars.some(({ isReady }) => isReady)) throw new ModelFailure(503, 'model_away');
  console.error(
    'Noterra’s speech model doesn’t run on this computer now. It is tried again in some minutes.',
  );
  deafUntil = Date.now() + DEAF_MS;
  throw new ModelFailure(503, 'model_away');
}

/** How a piece waits until the others before it were heard. */
interface Waiting {
  /** Whether others come first, as talks that are recorded now, or just ended, come before long files. */
  isPatient?: boolean;
  /** Ends the waiting, but nothing that is being heard already. */
  signal?: AbortSignal;
}

const waiting: { isPatient: boolean; begin: (ears: Ears) => void }[] = [];

/** Those that have nothing to do. */
const idle = [...everyEars];

function beginNext(): void {
  const next = waiting.find(({ isPatient }) => !isPatient) ?? waiting[0];
  const ears = next && idle.pop();
  if (!ears) return;
  waiting.splice(waiting.indexOf(next), 1);
  next.begin(ears);
}

/**
 * Hears a piece of a recording with the model that comes with Noterra, in a process of its own. Of several recordings, each
 * has its turn with one piece. Sound that can't be read is refused.
 */
export async function hearPiece(
  piece: Piece,
  { isPatient = false, signal }: Waiting = {},
): Promise<HeardSound> {
  signal?.throwIfAborted();
  const ears = await new Promise<Ears>((begin, fail) => {
    const turn = { isPatient, begin };
    waiting.push(turn);
    signal?.addEventListener('abort', () => {
      if (!waiting.includes(turn)) return;
      waiting.splice(waiting.indexOf(turn), 1);
      fail(signal.reason);
    });
    beginNext();
  });
  try {
    return await hearAtLast(ears, piece);
  } finally {
    idle.push(ears);
    beginNext();
  }
}
