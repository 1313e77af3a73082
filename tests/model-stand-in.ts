import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { Hono } from 'hono';
import { YOUR_TASK } from '../service/models/ask-model.ts';
import { TEXT } from '../service/models/take-answer.ts';
import { readSettings } from '../service/server/settings.ts';

interface Message {
  role: string;
  content: string;
}

interface Asked {
  messages: [Message];
  response_format?: { json_schema: { schema: { required: string[] } } };
}

/** Answer of a model that keeps to forms: a text, the parts of one, or a whole response such as a refusal. */
export interface ModelAnswers {
  hear: (file: File, format: string, hints: Record<string, FormDataEntryValue>) => unknown;
  /** `names` are those of the parts that are asked for, where it's no free text. A server may refuse any form. */
  write: (task: string, material: string, names?: string[], hasForm?: boolean) => unknown;
}

const status = (code: number, headers = {}) => new Response('{}', { status: code, headers });

export const BUSY = () => status(503, { 'retry-after': '0.01' });
export const REFUSED = () => status(400);

/** Answer of a server that gives no form: whatever its model has written. */
export const say = (content: unknown) =>
  Response.json({ choices: [{ message: { content }, finish_reason: 'stop' }] });

/** A server with the two calls that all models share. `answers` can be changed while it runs. */
export async function startModels(answers: ModelAnswers) {
  const app = new Hono();
  const keys: (string | undefined)[] = [];
  app.post('/v1/audio/transcriptions', async (context) => {
    keys.push(context.req.header('authorization'));
    const { file, response_format, model, ...hints } = Object.fromEntries(await context.req.formData());
    const answer = await answers.hear(file as File, String(response_format), hints);
    return answer instanceof Response ? answer : Response.json(answer);
  });
  app.post('/v1/chat/completions', async (context) => {
    keys.push(context.req.header('authorization'));
    const { messages, response_format: form } = await context.req.json<Asked>();
    const [before = '', task = ''] = messages[0].content.split(YOUR_TASK);
    const material = before.slice(before.indexOf('\n'));
    const names = form?.json_schema.schema.required;
    const isText = names?.join() === Object.keys(TEXT).join();
    const answer = await answers.write(
      task.trim(),
      material.trim(),
      isText ? undefined : names,
      names !== undefined,
    );
    if (answer instanceof Response) return answer;
    const parts = isText && typeof answer === 'string' ? { outcome: 'written', text: answer } : answer;
    return say(Object(parts) === parts ? JSON.stringify(parts) : parts);
  });
  const server = serve({ fetch: app.fetch, port: 0, hostname: '127.0.0.1' });
  await new Promise<void>((resolve) => server.once('listening', resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const { speechModel, languageModel } = readSettings({
    NOTERRA_SPEECH_URL: address,
    NOTERRA_MODEL_URL: `${address}/`,
    NOTERRA_MODEL_KEY: 'secret',
  });
  return { settings: { speechModel, languageModel }, keys, stop: () => server.close() };
}
