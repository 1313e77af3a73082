import { setTimeout as wait } from 'node:timers/promises';
import axios, { isAxiosError } from 'axios';
import { Refusal } from '../server/refusal.ts';
import type { ModelServer, Settings } from '../server/settings.ts';
import { adviseOn, adviseOnLength, adviseOnSilence, isTooLong, type RefusingAnswer } from './wrong-set-up.ts';

/** Models that the settings name. */
export interface Models {
  settings: Pick<Settings, 'speechModel' | 'languageModel'>;
  /** Time at which nobody waits for the text any more, in milliseconds like `Date.now()`. */
  deadline?: number;
}

/** Failure of a model to give a text that can be used. Its message may tell people what to do. */
export class ModelFailure extends Refusal {
  /** Whether it may give one later: it is busy, away, or not set up yet. */
  get isPassing(): boolean {
    return this.status === 503;
  }

  /** What people can do about it, so that the same text may then be had. */
  get advice(): string | undefined {
    return this.message.endsWith('.') && this.code !== 'model_refused' ? this.message : undefined;
  }

  /** Whether the same text may be had later, also because somebody sets the server up. */
  get mayEnd(): boolean {
    return this.isPassing || this.advice !== undefined;
  }

  /** Whether no other text could be had now either. */
  get isOfServer(): boolean {
    return this.isPassing && this.code !== 'model_failed';
  }
}

Refusal.kinds.push(ModelFailure);

/** Limit for one answer. A small computer reads an hour of talk for many minutes. */
const LONGEST_ANSWER_MS = 20 * 60_000;

/** Pauses before a busy server is asked again. */
const PAUSES_MS = [1000, 2000, 4000, 8000, 16_000, 32_000];

/** Seconds after which a server wants to be asked again, by its header or its words: "Please try again in 7.5s." */
function pauseIn(header: unknown, text: string): number {
  const told = /\b(?:again|retry) (?:after|in) ((?:\d+[hm])*)([\d.]+) ?(m?)s/i.exec(text);
  const seconds = Number(told?.[2] ?? 0) / (told?.[3] ? 1000 : 1);
  return told?.[1] ? Number.POSITIVE_INFINITY : Number(header) || seconds;
}

const isBusy = (status: number) => [408, 429, 503].includes(status);

function addressOf({ address }: ModelServer, path: string): URL {
  const url = new URL(address);
  url.pathname = url.pathname.replace(/\/*$/, `/${path}`);
  return url;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Sends one request. Node's own `fetch` would give up after five minutes. */
async function post(url: URL, server: ModelServer, body: string | FormData, signal: AbortSignal) {
  const { status, data, headers } = await axios.post<string>(url.href, body, {
    headers: {
      ...(typeof body === 'string' && { 'content-type': 'application/json' }),
      ...(server.key && { authorization: `Bearer ${server.key}` }),
    },
    signal,
    responseType: 'text',
    transformResponse: (text) => text,
    validateStatus: () => true,
    // This way, a meeting's words go to the address in the settings and nowhere else.
    maxRedirects: 0,
    proxy: false,
    maxBodyLength: Number.POSITIVE_INFINITY,
  });
  const content = status >= 200 && status < 300 ? parse(data) : undefined;
  return content === undefined
    ? { status, text: data, pauseSeconds: pauseIn(headers['retry-after'], data) }
    : { content };
}

/** Failure of a server that takes less at once than it was sent. A shorter text may be had. */
export const makeLengthFailure = (server: ModelServer): ModelFailure =>
  new ModelFailure(422, 'model_not_set_up', adviseOnLength(server));

/** What it means that a request has given no text. A server's own words stay here, since they may repeat the key. */
function failureOf(server: ModelServer, answer: RefusingAnswer | { error: unknown }): ModelFailure {
  if ('error' in answer) {
    const hasAnswered = isAxiosError(answer.error) && answer.error.code === 'ECONNRESET';
    return new ModelFailure(503, 'model_away', hasAnswered ? undefined : adviseOnSilence(server));
  }
  if (isTooLong(answer)) return makeLengthFailure(server);
  const advice = adviseOn(server, answer);
  if (advice) return new ModelFailure(503, 'model_not_set_up', advice);
  if (isBusy(answer.status)) return new ModelFailure(503, 'model_away');
  return answer.status < 500 ? new ModelFailure(422, 'model_refused') : new ModelFailure(503, 'model_failed');
}

/** What was told since a model has last answered. Many texts fail for the same reason. */
const told = new Set<string>();

function tell(trouble: string): void {
  if (!told.has(trouble)) console.warn(`\n  ${trouble}\n`);
  told.add(trouble);
}

/**
 * Sends a request to one of the protocol's paths. A busy server is asked again for as long as anybody waits, and one that
 * fails once more. Fails with a `ModelFailure`, unless `stopped` has ended it.
 */
export async function requestModel(
  server: ModelServer,
  path: string,
  body: string | FormData,
  { deadline = Number.POSITIVE_INFINITY, stopped }: { deadline?: number; stopped?: AbortSignal } = {},
): Promise<unknown> {
  const url = addressOf(server, path);
  for (let retries = 0; ; retries++) {
    const timeUp = AbortSignal.timeout(Math.max(0, Math.min(deadline - Date.now(), LONGEST_ANSWER_MS)));
    const signal = AbortSignal.any(stopped ? [timeUp, stopped] : [timeUp]);
    const answer = await post(url, server, body, signal).catch((error: unknown) => ({ error }));
    stopped?.throwIfAborted();
    if ('content' in answer) {
      told.clear();
      return answer.content;
    }
    if (timeUp.aborted) throw new ModelFailure(503, 'model_away');
    const { status = 0, pauseSeconds = 0 } = 'status' in answer ? answer : {};
    const failure = failureOf(server, answer);
    tell(failure.advice ?? `The model at ${url.host} gives no answer${status ? ` (${status})` : ''}.`);
    const mayPass = failure.isPassing && failure.code !== 'model_not_set_up';
    // After the last one, nobody would ask again.
    const pauseMs = Math.max(PAUSES_MS[retries] ?? Number.POSITIVE_INFINITY, pauseSeconds * 1000);
    const isInTime = pauseMs <= 60_000 && Date.now() + pauseMs <= deadline;
    if (!mayPass || (retries > 0 && !isBusy(status)) || !isInTime) throw failure;
    await wait(pauseMs, undefined, { signal: stopped });
  }
}
