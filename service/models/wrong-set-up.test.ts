import { expect, it, vi } from 'vitest';
import { startModels } from '../../tests/model-stand-in.ts';
import { readSettings } from '../server/settings.ts';
import { askForText } from './ask-model.ts';
import { requestModel } from './model-server.ts';

const refusal = (status: number, message: string) => () =>
  Response.json({ error: { message, type: 'api_error' } }, { status });

it.each([
  [
    refusal(404, 'model "llama3.1" not found, try pulling it first'),
    /no model named “llama3.1”. Add it there, as the README/,
  ],
  [refusal(404, 'The model `llama3.1` does not exist or you do not have access to it.'), /no model named/],
  [refusal(400, 'llama3.1 is not a valid model ID'), /no model named/],
  [refusal(400, 'No models loaded. Please load a model.'), /has no model loaded. Load one there/],
  [refusal(500, 'model requires more system memory (8.4 GiB) than is available'), /Choose a smaller one/],
  [refusal(429, 'You exceeded your current quota, please check your billing details.'), /no credit/],
  [refusal(429, 'You exceeded your current quota, see billing. Please retry in 1h2m3.5s.'), /^model_away$/],
  [() => new Response('404 page not found', { status: 404 }), /is not at http.*NOTERRA_MODEL_URL/],
  [() => new Response('<!doctype html><p>Welcome</p>'), /is not at http.*NOTERRA_MODEL_URL/],
  [refusal(401, 'Incorrect API key provided: secret'), /refuses its key. Change NOTERRA_MODEL_KEY/],
  [refusal(400, "This model's maximum context length is 8192 tokens."), /too long for the language server/],
  [refusal(400, 'the request exceeds the available context size'), /Let it take more at once, as the README/],
  [refusal(400, 'messages: at least one message is required'), /^model_refused$/],
  [refusal(500, 'llama runner process has terminated'), /^model_failed$/],
])('says what to do about a server that gives no text: %#', async (write, words) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const models = await startModels({ hear: () => undefined, write });
  const languageModel = { ...models.settings.languageModel!, model: 'llama3.1' };
  await expect(askForText({ settings: { languageModel } }, 'Write a note.', {})).rejects.toThrow(words);
  models.stop();
});

it('says where nothing answers, without a password that stands in the address', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { speechModel } = readSettings({ NOTERRA_SPEECH_URL: 'http://ada:secret@localhost:1/v1' });
  if (typeof speechModel !== 'object') throw new Error('No speech server is set');
  await expect(requestModel(speechModel, 'audio/transcriptions', new FormData())).rejects.toThrow(
    'Nothing answers at http://localhost:1/v1, where the speech server should be. Start it, or change NOTERRA_SPEECH_URL.',
  );
});

const answer = (finish_reason: string, prompt_tokens: number, completion_tokens: number) => () =>
  Response.json({
    choices: [{ message: { content: 'She earns' }, finish_reason }],
    usage: { prompt_tokens, completion_tokens },
  });

it.each([
  ['read only the end of a talk', answer('stop', 4096, 20), /too long for the language server/],
  ['counts some tokens more than it takes at once', answer('stop', 2051, 20), /too long for the language/],
  ['counts one less', answer('stop', 4095, 20), /too long for the language server/],
  ['had no room for its answer', answer('length', 8000, 192), /too long for the language server/],
  ['went on for ever', answer('length', 8000, 6000), /^answer_cut_off$/],
])('takes no text from a server that %s', async (_, write, words) => {
  const models = await startModels({ hear: () => undefined, write });
  const transcript = 'Ada: I earn ninety thousand. '.repeat(1200);
  await expect(askForText(models, 'Write a note.', { transcript })).rejects.toThrow(words);
  models.stop();
});

it.each([1, 1024, 2500, 3100])('takes a text for which %s tokens were new to the server', async (read) => {
  const models = await startModels({ hear: () => undefined, write: answer('stop', read, 20) });
  const transcript = 'Ada: I earn ninety thousand. '.repeat(1200);
  expect(await askForText(models, 'Write a note.', { transcript })).toBe('She earns');
  models.stop();
});
