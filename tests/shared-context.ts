import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import type { Part } from '../service/models/answer-form.ts';

// A language server as people run it on their own machine: up to four requests share its context, and once that is full, it ends
// them all.

const [CONTEXT, MOST_AT_ONCE, LETTERS_PER_TOKEN] = [32_768, 4, 4];

interface Asked {
  messages: [{ content: string }];
  stream?: boolean;
  response_format?: { json_schema: { schema: Part } };
}

/** What keeps to a form, with the same words for each text. */
function fill({ anyOf, enum: names, type, items, properties = {} }: Part, words: string): unknown {
  if (anyOf) return fill(anyOf[0]!, words);
  if (names) return names[0];
  if (items) return [fill(items, words)];
  const parts = Object.entries(properties).map(([name, part]) => [name, fill(part, words)]);
  return { boolean: true, number: 1, object: Object.fromEntries(parts) }[type as string] ?? words;
}

interface Work {
  response: ServerResponse;
  tokens: number;
}

interface Options {
  port?: number;
  /** Time in which it reads a thousand tokens, in milliseconds. */
  readingMs: number;
  /** Words that it answers with. */
  answer: (content: string) => string;
}

export async function startSharedContext({ port = 0, readingMs, answer }: Options) {
  /** Statuses of its answers, in their order. */
  const statuses: number[] = [];
  let works = new Set<Work>();
  /** Called with each request that it begins to read. */
  let begin = () => {};

  const fail = (work: Work, code: number, type: string, message: string) => {
    const { response } = work;
    const error = JSON.stringify({ error: { code, type, message } });
    works.delete(work);
    statuses.push(code);
    if (response.headersSent) response.end(`data: ${error}\n\n`);
    else response.writeHead(code).end(error);
  };

  const take = (work: Work, tokens: number) => {
    work.tokens += tokens;
    const taken = [...works].reduce((sum, one) => sum + one.tokens, 0);
    if (taken <= CONTEXT) return;
    for (const one of works) fail(one, 500, 'server_error', 'Context size has been exceeded.');
  };

  const server = createServer(async (request, response) => {
    const { messages, stream, response_format: form } = (await json(request)) as Asked;
    const [{ content }] = messages;
    const work = { response, tokens: 0 };
    response.on('close', () => works.delete(work));
    while (works.size >= MOST_AT_ONCE) await wait(readingMs);
    works.add(work);
    begin();
    const tokens = Math.ceil(content.length / LETTERS_PER_TOKEN);
    if (tokens > CONTEXT) {
      return fail(
        work,
        400,
        'exceed_context_size_error',
        `request (${tokens} tokens) exceeds the context size`,
      );
    }
    for (let left = tokens; left > 0; left -= 1000) {
      await wait(readingMs);
      if (works.has(work)) take(work, Math.min(1000, left));
      if (!works.has(work)) return;
    }
    const words = answer(content);
    const text = form ? JSON.stringify(fill(form.json_schema.schema, words)) : `<answer>${words}</answer>`;
    const usage = { prompt_tokens: tokens, completion_tokens: text.length };
    if (stream) {
      response.writeHead(200, { 'content-type': 'text/event-stream' });
      const say = (piece: object) => response.write(`data: ${JSON.stringify(piece)}\n\n`);
      for (const part of text.match(/[\s\S]{1,9}/g) ?? []) {
        say({ choices: [{ delta: { content: part } }] });
        await wait(1);
        if (works.has(work)) take(work, 2);
        if (!works.has(work)) return;
      }
      say({ choices: [{ delta: {}, finish_reason: 'stop' }] });
      say({ choices: [], usage });
      response.end('data: [DONE]\n\n');
    } else
      response.end(
        JSON.stringify({ choices: [{ message: { content: text }, finish_reason: 'stop' }], usage }),
      );
    statuses.push(200);
  });
  server.listen(port, '127.0.0.1');
  await once(server, 'listening');
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
    statuses,
    /** Settles as soon as it works on so many requests, before it has read any of them. */
    isReading: (count: number) =>
      new Promise<void>((resolve) => {
        begin = () => {
          if (works.size === count) resolve();
        };
        begin();
      }),
    /** Ends its work without a word, and begins anew: whoever has asked is still connected, and never gets an answer. */
    restart: () => {
      works = new Set();
    },
    /** Leaves its address to another. */
    hang: () => server.close(),
    stop: () => {
      server.close();
      server.closeAllConnections();
    },
  };
}
