import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { setPriority } from 'node:os';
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

let ears: ChildProcess | undefined;
let bedtime: NodeJS.Timeout | undefined;
/** Whether the process has loaded the models since it was last started. */
let isReady = false;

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

function stopListening(): void {
  ears?.kill('SIGKILL');
  ears = undefined;
}

async function startListening(): Promise<ChildProcess> {
  const program = fileURLToPath(new URL('./ears-process.ts', import.meta.url));
  isReady = false;
  ears = fork(program, { serialization: 'advanced', execArgv: [] });
  // A piece that was on its way to a process that died fails after it, when nobody listens any more.
  ears.on('error', () => {});
  if (ears.pid) setPriority(ears.pid, NICENESS);
  const answer = await nextAnswer(ears);
  if ('error' in answer) throw new Error(answer.error);
  isReady = true;
  return ears;
}

async function hear(piece: Piece): Promise<HeardSound> {
  clearTimeout(bedtime);
  try {
    const child = ears ?? (await startListening());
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
    if (!(error instanceof ModelFailure)) stopListening();
    throw error;
  } finally {
    bedtime = setTimeout(stopListening, IDLE_MS).unref();
  }
}

/** Pauses before a process that has failed is started again, as the computer may lack memory for a moment. */
const PAUSES_MS = [0, 2000, 10_000];

/** Failure at a piece, by which the process ends or hangs though it can hear others. */
export class PieceFailure extends ModelFailure {
  constructor() {
    super(503, 'piece_failed');
  }
}

async function hearAtLast(piece: Piece): Promise<HeardSound> {
  if (areEarsMissing()) throw new ModelFailure(503, 'model_away');
  for (const pauseMs of PAUSES_MS) {
    await wait(pauseMs);
    try {
      return await hear(piece);
    } catch (error) {
      if (error instanceof ModelFailure) throw error;
    }
  }
  if (isReady) throw new PieceFailure();
  console.error(
    'Noterra’s speech model doesn’t run on this computer now. It is tried again in some minutes.',
  );
  deafUntil = Date.now() + DEAF_MS;
  throw new ModelFailure(503, 'model_away');
}

/** How a piece waits until the others before it were heard. */
interface Waiting {
  /** Whether nobody waits for it yet, so that all others come first. */
  isPatient?: boolean;
  /** Ends the waiting, but nothing that is being heard already. */
  signal?: AbortSignal;
}

const waiting: { isPatient: boolean; begin: () => void }[] = [];
let isBusy = false;

function beginNext(): void {
  const next = waiting.find(({ isPatient }) => !isPatient) ?? waiting[0];
  if (isBusy || !next) return;
  isBusy = true;
  waiting.splice(waiting.indexOf(next), 1);
  next.begin();
}

async function inTurn<Result>(
  work: () => Promise<Result>,
  { isPatient = false, signal }: Waiting,
): Promise<Result> {
  signal?.throwIfAborted();
  await new Promise<void>((begin, fail) => {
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
    return await work();
  } finally {
    isBusy = false;
    beginNext();
  }
}

/**
 * Hears a piece of a recording with the model that comes with Noterra, in a process of its own. Of several recordings, each
 * has its turn with one piece. Sound that can't be read is refused.
 */
export const hearPiece = (piece: Piece, how: Waiting = {}): Promise<HeardSound> =>
  inTurn(() => hearAtLast(piece), how);
