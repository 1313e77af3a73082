import type { Readable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import axios, { isCancel } from 'axios';
import { Refusal } from '../server/refusal.ts';
import type { ModelServer, Settings } from '../server/settings.ts';
import { joinPieces, saysNothing } from './join-pieces.ts';
import { ASK_ALONE, type Hold, LONGEST_SILENCE_MS, type Turn, takeTurn } from './take-turns.ts';
import {
  adviseOn,
  adviseOnLength,
  adviseOnSilence,
  isFull,
  isTooLong,
  type RefusingAnswer,
} from './wrong-set-up.ts';

/** Models that the settings name. */
export interface Models {
  settings: Pick<Settings, 'speechModel' | 'languageModel'>;
  /** Time at which nobody waits for the text any more, in milliseconds like `Date.now()`. */
  deadline?: number;
  /** Whether somebody waits for the text. */
  isAwaited?: boolean;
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
async function post(
  url: URL,
  server: ModelServer,
  body: string | FormData,
  { hear, end }: Hold,
): Promise<RefusingAnswer | { content: unknown }> {
  const { status, data, headers } = await axios.post<Readable>(url.href, body, {
    headers: {
      ...(typeof body === 'string' && { 'content-type': 'application/json' }),
      ...(server.key && { authorization: `Bearer ${server.key}` }),
    },
    signal: end,
    responseType: 'stream',
    validateStatus: () => true,
    // This way, a meeting's words go to the address in the settings and nowhere else.
    maxRedirects: 0,
    proxy: false,
    maxBodyLength: Number.POSITIVE_INFINITY,
  });
  let text = '';
  for await (const sent of data.setEncoding('utf8')) {
    text += sent;
    if (!saysNothing(sent)) hear();
  }
  const pauseSeconds = pauseIn(headers['retry-after'], text);
  if (status < 200 || status >= 300) return { status, text, pauseSeconds };
  if (!String(headers['content-type']).startsWith('text/event-stream')) {
    const content = parse(text);
    return content === undefined ? { status, text, pauseSeconds } : { content };
  }
  const answer = joinPieces(text);
  if (!answer) throw Object.assign(new Error('The answer breaks off'), { code: 'ECONNRESET' });
  return 'content' in answer ? answer : { ...answer, text, pauseSeconds };
}

/** Failure of a server that takes less at once than it was sent. A shorter text may be had. */
export const makeLengthFailure = (server: ModelServer): ModelFailure =>
  new ModelFailure(422, 'model_not_set_up', adviseOnLength(server));

/** What it means that a request has given no text. A server's own words stay here, since they may repeat the key. */
function failureOf(server: ModelServer, answer: RefusingAnswer | { error: unknown }): ModelFailure {
  if ('error' in answer) {
    const hasAnswered = Object(answer.error).code === 'ECONNRESET';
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

interface Asked extends Partial<Turn> {
  deadline?: number;
  stopped?: AbortSignal;
}

/**
 * Sends a request to one of the protocol's paths. A busy server is asked again for as long as anybody waits, and one that
 * fails once more. Fails with a `ModelFailure`, unless `stopped` has ended it.
 */
export async function requestModel(
  server: ModelServer,
  path: string,
  body: string | FormData,
  {
    deadline = Number.POSITIVE_INFINITY,
    stopped,
    talk,
    isAwaited = false,
    patienceMs = LONGEST_SILENCE_MS,
  }: Asked = {},
): Promise<unknown> {
  const url = addressOf(server, path);
  const turn = { talk, isAwaited, patienceMs };
  const timeUp = Number.isFinite(deadline)
    ? AbortSignal.timeout(Math.max(0, deadline - Date.now()))
    : undefined;
  const ended = AbortSignal.any([timeUp, stopped].filter((signal) => signal !== undefined));
  for (let retries = 0; ; retries++) {
    const answer = await takeTurn(server.address, turn, ended, async (hold) => {
      const given = await post(url, server, body, hold);
      if (!('status' in given) || !isFull(given)) return given;
      if (!hold.isAlone) return ASK_ALONE;
      // Others than Noterra may ask this server, too.
      return given.status < 500 ? given : { status: 503, text: '' };
    }).catch((error: unknown) => ({ error }));
    stopped?.throwIfAborted();
    if ('content' in answer) {
      told.clear();
      return answer.content;
    }
    if (timeUp?.aborted || ('error' in answer && isCancel(answer.error))) {
      throw new ModelFailure(503, 'model_away');
    }
    const { status = 0, pauseSeconds = 0 }: Partial<RefusingAnswer> = 'status' in answer ? answer : {};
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
