import { setTimeout as wait } from 'node:timers/promises';
import { Refusal } from '../server/refusal.ts';
import type { ModelServer, Settings } from '../server/settings.ts';

/** Models that the settings name. */
export interface Models {
  settings: Pick<Settings, 'speechModel' | 'languageModel'>;
  /** Time at which nobody waits for the text any more, in milliseconds like `Date.now()`. */
  deadline?: number;
}

/** Failure of a model to give a text that can be used. */
export class ModelFailure extends Refusal {
  /** Whether it may give one later: it is busy, away, or not set up yet. */
  get isPassing(): boolean {
    return this.status === 503;
  }
}

const away = () => new ModelFailure(503, 'model_away');

/** Limit for one answer, just below the five minutes after which Node gives up by itself. */
const LONGEST_ANSWER_MS = 290_000;

/** Pauses before a busy server is asked again. */
const PAUSES_MS = [1000, 2000, 4000, 8000, 16_000];

const isBusy = (status: number) => status === 408 || status === 429 || status >= 500;

/** Refusals that end when somebody sets the server up: no key, or no such model. */
const isNotSetUp = (status: number) => [401, 402, 403, 404].includes(status);

function addressOf({ address }: ModelServer, path: string): URL {
  const url = new URL(address);
  url.pathname = url.pathname.replace(/\/*$/, `/${path}`);
  return url;
}

/** Sends one request. A failure gives its status alone, since a server's words may repeat the key. */
async function post(url: URL, server: ModelServer, body: string | FormData, signal: AbortSignal) {
  const headers = new Headers(typeof body === 'string' ? { 'content-type': 'application/json' } : {});
  if (server.key) headers.set('authorization', `Bearer ${server.key}`);
  // Without redirects, a meeting's words go to the address in the settings and nowhere else.
  const answer = await fetch(url, { method: 'POST', headers, body, signal, redirect: 'error' });
  if (answer.ok) return { content: await answer.json() };
  await answer.body?.cancel();
  return { status: answer.status, pauseSeconds: Number(answer.headers.get('retry-after')) || 0 };
}

/**
 * Sends a request to one of the protocol's paths, and asks a busy server again for as long as anybody waits. Fails with a
 * `ModelFailure`, unless `stopped` has ended it.
 */
export async function requestModel(
  server: ModelServer,
  path: string,
  body: string | FormData,
  { deadline = Number.POSITIVE_INFINITY, stopped }: { deadline?: number; stopped?: AbortSignal } = {},
): Promise<unknown> {
  const url = addressOf(server, path);
  for (const pauseMs of [...PAUSES_MS, Number.POSITIVE_INFINITY]) {
    const timeUp = AbortSignal.timeout(Math.max(0, Math.min(deadline - Date.now(), LONGEST_ANSWER_MS)));
    const signal = AbortSignal.any(stopped ? [timeUp, stopped] : [timeUp]);
    const answer = await post(url, server, body, signal).catch(() => undefined);
    stopped?.throwIfAborted();
    if (answer && 'content' in answer) return answer.content;
    console.warn(`The model at ${url.host} gives no answer${answer ? ` (${answer.status})` : ''}.`);
    if (timeUp.aborted || (answer && isNotSetUp(answer.status))) throw away();
    if (answer && !isBusy(answer.status)) throw new ModelFailure(422, 'model_refused');
    const nextPauseMs = Math.max(pauseMs, (answer?.pauseSeconds ?? 0) * 1000);
    if (nextPauseMs > 60_000 || Date.now() + nextPauseMs > deadline) throw away();
    await wait(nextPauseMs, undefined, { signal: stopped });
  }
  throw away();
}
