import { expect, it, vi } from 'vitest';
import { BUSY, startModels } from '../../tests/model-stand-in.ts';
import { requestModel } from './model-server.ts';

const pause = vi.hoisted(() => vi.fn());
vi.mock('node:timers/promises', async (load) => ({ ...(await load<object>()), setTimeout: pause }));
vi.spyOn(console, 'warn').mockImplementation(() => {});

it('asks a busy server again after each pause, also the last', async () => {
  const write = vi.fn(BUSY);
  const { settings, stop } = await startModels({ hear: () => undefined, write });
  const body = JSON.stringify({ messages: [{}, { content: '' }] });
  const asked = requestModel(settings.languageModel!, 'chat/completions', body);
  await expect(asked).rejects.toThrow('model_away');
  stop();
  expect(pause).toHaveBeenCalled();
  expect(write).toHaveBeenCalledTimes(pause.mock.calls.length + 1);
});
