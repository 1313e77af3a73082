import { type ChildProcess, fork } from 'node:child_process';
import { on } from 'node:events';
import { availableParallelism, loadavg, setPriority, totalmem } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { ModelFailure } from '../models/model-server.ts';
import { currentAsker } from '../server/beside.ts';
import { Turns } from '../server/turns.ts';
import type { HeardSound, KnownVoices, Piece, Progress } from './hear-sound.ts';

// Worker processes for speech recognition.

/** Answer that ends what the process was asked to do. */
type LastAnswer = { isReady: true } | { heard: HeardSound } | { error: string; isDamaged?: boolean };

/** What the process answers: first whether it can hear, then of each piece its end, its voices and its words. */
export type Answer = LastAnswer | { end: number } | { voices: KnownVoices };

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

/** Last answer of the process. Fails when it ends or hangs instead. */
async function lastAnswer(child: ChildProcess, progress: Partial<Progress> = {}): Promise<LastAnswer> {
  const ended = new AbortController();
  const end = () => ended.abort();
  child.once('exit', end);
  try {
    const signal = AbortSignal.any([ended.signal, AbortSignal.timeout(LONGEST_WORK_MS)]);
    for await (const [answer] of on(child, 'message', { signal }) as AsyncIterable<[Answer]>) {
      if ('end' in answer) progress.foundEnd?.(answer.end);
      else if ('voices' in answer)
        child.send((await progress.shareVoices?.(answer.voices)) ?? { near: [], guests: [] });
      else return answer;
    }
    throw new Error('The process has ended.');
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

  get isRunning(): boolean {
    return this.#process !== undefined;
  }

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
    const answer = await lastAnswer(started);
    if ('error' in answer) throw new Error(answer.error);
    this.isReady = true;
    return started;
  }

  /** Starts the process for a piece that will come soon. Should it fail, the piece tells why. */
  async prepare(): Promise<void> {
    clearTimeout(this.#bedtime);
    try {
      (this.#process ?? (await this.#start())).unref();
    } catch {
      this.#stop();
    } finally {
      this.#bedtime = setTimeout(this.#stop, IDLE_MS).unref();
    }
  }

  async hear(piece: Piece, progress?: Partial<Progress>): Promise<HeardSound> {
    clearTimeout(this.#bedtime);
    try {
      const child = this.#process ?? (await this.#start());
      child.ref();
      child.send(piece);
      const answer = await lastAnswer(child, progress);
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

/** Memory, in bytes, that one takes, and that others need beside them. */
const [MEMORY, LEFT_FREE] = [5e8, 1.5e9];

/** Whether the computer hears several pieces at the same time. */
const isLarge = availableParallelism() >= 4 && totalmem() > 7e9;

/** A large computer has one for each core, as long as they take no more than a quarter of its memory. */
const everyEars = Array.from(
  { length: isLarge ? Math.min(availableParallelism(), Math.floor(totalmem() / 4 / MEMORY)) : 1 },
  () => new Ears(),
);

/** Pauses before a process that has failed is started again, as the computer may lack memory for a moment. */
const PAUSES_MS = [0, 2000, 10_000];

/** Failure at a piece, by which the process ends or hangs though it can hear others. */
export class PieceFailure extends ModelFailure {
  constructor() {
    super(503, 'model_away', 'piece_failed');
  }
}

async function hearAtLast(ears: Ears, piece: Piece, progress: Partial<Progress>): Promise<HeardSound> {
  if (areEarsMissing()) throw new ModelFailure(503, 'model_away');
  for (const pauseMs of PAUSES_MS) {
    await wait(pauseMs);
    try {
      return await ears.hear(piece, progress);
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
interface Waiting extends Partial<Progress> {
  /** Whether it is being recorded now, so that nobody else comes first. */
  isLive?: boolean;
  /** Whether others of its member come first, as talks that have just ended come before long files. */
  isPatient?: boolean;
  /** Ends the waiting, but nothing that is being heard already. */
  signal?: AbortSignal;
}

/** Piece whose turn comes. */
interface Turn extends Required<Pick<Waiting, 'isLive' | 'isPatient'>> {
  accountId: string | undefined;
  begin: (ears: Ears) => void;
}

const turns = new Turns<Turn>();

/** Those that have nothing to do. */
const idle = new Set(everyEars);

/** Time after which a recording isn't expected to go on, and up to which one is. */
const EXPECTED_MS = 45_000;
let recordingUntil = 0;

/** Number of pieces that may be heard at the same time: fewer while something is being recorded. */
const placesNow = () => (Date.now() < recordingUntil ? Math.min(2, everyEars.length) : everyEars.length);

/** Whether the computer has a core and memory for one more process. Two may always run on a large one. */
function hasRoom(): boolean {
  const running = everyEars.filter(({ isRunning }) => isRunning);
  if (running.length < 2) return true;
  const starting = running.filter(({ isReady }) => !isReady);
  const memory = process.availableMemory() - starting.length * MEMORY;
  return memory > MEMORY + LEFT_FREE && loadavg()[0]! < availableParallelism();
}

/** Whether long files may go on. They leave one place to those who come first, and all but one while something is recorded. */
function areFilesHeard(): boolean {
  const busy = everyEars.length - idle.size;
  return busy === 0 || busy < placesNow() - 1;
}

/** The next piece: a live one, or the most urgent one of the member whose turn it is. */
function findNext(): Turn | undefined {
  const areAll = areFilesHeard();
  const next = turns.find(({ isLive }) => isLive) ?? turns.find(({ isPatient }) => areAll || !isPatient);
  return turns.find((one) => one.accountId === next?.accountId && !one.isPatient) ?? next;
}

function beginNext(): void {
  const free = [...idle];
  const ears = free.find(({ isRunning }) => isRunning) ?? (hasRoom() ? free[0] : undefined);
  const next = ears && findNext();
  if (!next) return;
  idle.delete(ears);
  turns.begin(next);
  next.begin(ears);
}

function release(ears: Ears): void {
  idle.add(ears);
  beginNext();
}

/** Starts processes for pieces that come soon, as far as there is room for them. */
export function prepareEars(pieces: number): void {
  const most = Math.min(pieces, placesNow());
  for (const ears of [...idle].filter(({ isRunning }) => !isRunning)) {
    if (everyEars.filter(({ isRunning }) => isRunning).length >= most || !hasRoom()) return;
    idle.delete(ears);
    void ears.prepare().then(() => release(ears));
  }
}

/** Gets ready to hear what is being recorded. To be called again and again while it goes on. */
export function expectRecording(): void {
  recordingUntil = Date.now() + EXPECTED_MS;
  // One may be busy with a long file.
  const isOneFree = everyEars.some((ears) => ears.isRunning && (idle.has(ears) || !ears.isReady));
  if (!isOneFree) prepareEars(2);
}

/**
 * Hears a piece of a recording with the model that comes with Noterra, in a process of its own. Members take turns, and so do
 * the recordings of each, piece by piece. Sound that can't be read is refused.
 */
export async function hearPiece(
  piece: Piece,
  { isLive = false, isPatient = false, signal, ...progress }: Waiting = {},
): Promise<HeardSound> {
  signal?.throwIfAborted();
  const accountId = currentAsker();
  const ears = await new Promise<Ears>((begin, fail) => {
    const turn = { accountId, isLive, isPatient, begin };
    turns.wait(turn);
    signal?.addEventListener('abort', () => {
      if (turns.leave(turn)) fail(signal.reason);
    });
    beginNext();
  });
  try {
    return await hearAtLast(ears, piece, progress);
  } finally {
    turns.end(accountId);
    release(ears);
  }
}
