/*
 * Checks when `requestModel` asks again and how long it waits before that. `pause` stands in for
 * the timer, so that no time passes and its calls show the waits.
 */
import { expect, it, vi } from 'vitest';
import { BUSY, startModels } from '../../tests/model-stand-in.ts';
import { requestModel } from './model-server.ts';

/**
 * The mock of a module is lifted above the imports, so what it uses has to be hoisted, too.
 */
const pause = vi.hoisted(() => vi.fn());
vi.mock('node:timers/promises', async (load) => ({ ...(await load<object>()), setTimeout: pause }));
vi.spyOn(console, 'warn').mockImplementation(() => {});

it('asks a busy server again after each pause, also the last', async () => {
  const write = vi.fn(BUSY);
  const { settings, stop } = await startModels({ hear: () => undefined, write });
  const body = JSON.stringify({ messages: [{ content: '' }] });
  const asked = requestModel(settings.languageModel!, 'chat/completions', body);
  await expect(asked).rejects.toThrow('model_away');
  stop();
  expect(pause).toHaveBeenCalled();
  // One request comes before the first pause and one after each; when no pause is left, the loop
  // throws.
  expect(write).toHaveBeenCalledTimes(pause.mock.calls.length + 1);
});

// 14.5 s is more than the first pause of 1000 ms and wins; 6 ms is less, so 1000 stays.
it.each([
  ['You exceeded your current quota, please check your billing details. Please retry in 14.5s.', 14_500],
  ['Rate limit reached. Please try again in 6ms. Add a payment method under billing.', 1000],
])('waits where there were too many requests in a minute: %s', async (message, pauseMs) => {
  // Calls from the test before would otherwise be counted below.
  pause.mockClear();
  const write = vi.fn().mockReturnValueOnce(Response.json({ error: { message } }, { status: 429 }));
  const { settings, stop } = await startModels({
    hear: () => undefined,
    write: write.mockReturnValue('Yes'),
  });
  const body = JSON.stringify({ messages: [{ content: '' }] });
  expect(await requestModel(settings.languageModel!, 'chat/completions', body)).toHaveProperty('choices');
  stop();
  expect(pause.mock.calls.map(([ms]) => ms)).toEqual([pauseMs]);
});
