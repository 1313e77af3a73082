import { dueTexts, NEVER, type WritingStatus } from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { ModelFailure } from '../models/model-server.ts';
import { isDiskFull } from '../server/disk-full.ts';
import { everySecond } from '../server/every-second.ts';
import type { Store } from '../server/store.ts';

// A job queue with retries, for texts that a meeting still lacks.

/** Pauses before a text that has failed is tried again, longer each time up to the last. */
const PAUSES_MS = [0.25, 1, 3, 5, 5, 15, 60].map((minutes) => minutes * 60_000);

/** Failures up to which others wait for a text: of a server that is away, and of one that answers, or isn't set up. */
const [MOST_AWAY, MOST_FAILURES] = [6, 3];

/** Ends the work on a text for now, so that other meetings have their turn. */
export class TurnOver extends ModelFailure {
  constructor() {
    super(503, 'model_away', 'turn_over');
  }
}

/** Plans when a meeting's due texts are tried again after a failure. Tells whether it's time to do without them. */
export function planRetry(store: Store, meetingId: string, error: unknown): boolean {
  const due = store.get(dueTexts, meetingId);
  if (!due || error instanceof TurnOver) {
    // Who was tried last comes last.
    store.update(dueTexts, meetingId, {});
    return false;
  }
  if (isDiskFull(error)) {
    store.update(dueTexts, meetingId, { notBefore: Date.now() + PAUSES_MS[0]! });
    return false;
  }
  const failure = error instanceof ModelFailure ? error : undefined;
  if (!failure) console.error(`Meeting ${meetingId} lacks a text:`, error);
  const failures = due.failures + 1;
  const pauseMs = PAUSES_MS[Math.min(failures, PAUSES_MS.length) - 1]!;
  const notBefore = due.isGivenUp && !failure?.mayEnd ? NEVER : Date.now() + pauseMs;
  store.update(dueTexts, meetingId, { failures, notBefore, advice: failure?.advice });
  return !due.isGivenUp && failures >= (failure?.code === 'model_away' ? MOST_AWAY : MOST_FAILURES);
}

interface Work {
  store: Store;
  /** Kinds of texts that this writer writes; other kinds don't wait for them. */
  texts: readonly WritingStatus[];
  /** Whether it writes those that have failed before, for which no others wait. */
  isRetrying: boolean;
  /** Writes the first text that a meeting lacks. Fails when a model gives none, or when its turn is over. */
  write: (meetingId: string) => Promise<void>;
  /** Does without the text that has failed too often. */
  giveUp: (meetingId: string, error: unknown) => Promise<void>;
}

/** Meetings whose texts are being written. */
const underWay = new Set<string>();

function isReady({ store, texts, isRetrying }: Work, meetingId: string): boolean {
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (due && !meeting) store.remove(dueTexts, meetingId);
  if (!due || meeting?.status !== 'completed' || meeting.deletionId || underWay.has(meetingId)) return false;
  return texts.includes(due.from) && due.failures > 0 === isRetrying && due.notBefore <= Date.now();
}

/** Writes one text of a meeting, or plans when it is tried again. Tells whether the next one can follow. */
async function writeNext({ store, write, giveUp }: Work, meetingId: string): Promise<boolean> {
  underWay.add(meetingId);
  try {
    await workForOwner(store, meetingId, () => write(meetingId));
    return true;
  } catch (error) {
    if (planRetry(store, meetingId, error)) await giveUp(meetingId, error);
    return false;
  } finally {
    underWay.delete(meetingId);
  }
}

/** Time after which others may have come whose turn is next. */
const LOOK_MS = 1000;

/**
 * Begins to write the texts that completed meetings still lack, one meeting after the other: a model was slow or away, or
 * somebody has asked for new texts since. Their owners take turns. What is due is stored, so that it goes on after a restart.
 * Gives a function that ends it.
 */
export function startLateWriter(work: Work): () => void {
  const { store } = work;
  let isWriting = false;
  let isStopped = false;
  /** Owners who had a turn, whoever had the last one at the end. */
  let served: (string | undefined)[] = [];
  const stopLooking = everySecond(async () => {
    if (isWriting) return;
    isWriting = true;
    try {
      const due = store
        .find(dueTexts)
        .filter(({ $id }) => isReady(work, $id))
        .map(({ $id, $updatedAt }) => ({ $id, $updatedAt, owner: store.get(meetings, $id)?.accountId }));
      served = served.filter((one) => due.some(({ owner }) => owner === one));
      due.sort(
        (a, b) =>
          served.indexOf(a.owner) - served.indexOf(b.owner) || a.$updatedAt.localeCompare(b.$updatedAt),
      );
      const next = Date.now() + LOOK_MS;
      for (const { $id, owner } of due) {
        while (!isStopped && isReady(work, $id) && (await writeNext(work, $id)));
        served = [...served.filter((one) => one !== owner), owner];
        if (Date.now() >= next) break;
      }
    } finally {
      isWriting = false;
    }
  });
  return () => {
    isStopped = true;
    stopLooking();
  };
}
