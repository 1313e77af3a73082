import { expect, it, vi } from 'vitest';
import { formatMicrophoneProblem, getMicStream, pickAudioDevice } from './streams.ts';

const device = (deviceId: string, label = '', groupId = '') => ({ deviceId, label, groupId });
const usual = device('default', 'Default - Desk microphone', 'desk');
const virtual = device('bh', 'BlackHole 2ch', 'desk');
const desk = device('desk', 'Desk microphone', 'desk');
const headset = device('headset', 'Headset', 'headset');

it.each([
  ['the wanted microphone', 'headset', [usual, desk, headset], headset],
  ['a virtual one, when it is wanted', 'bh', [usual, virtual, desk], virtual],
  ["the first real one of the default entry's group", 'default', [headset, virtual, desk, usual], desk],
  ['the default entry, when it is that itself', 'default', [usual, headset, desk], usual],
  [
    'the default entry, when it names a virtual device',
    'default',
    [device('default', 'BlackHole'), desk],
    device('default', 'BlackHole'),
  ],
  [
    'a device without a name, as long as nothing is allowed',
    'default',
    [device('default'), device('x')],
    device('default'),
  ],
  ['the first, when the wanted one is gone', 'gone', [headset, desk], headset],
])('takes %s', (_, wanted, inputs, taken) => {
  expect(pickAudioDevice(inputs, wanted)).toEqual(taken);
});

it('says that there is no microphone', () => {
  expect(() => pickAudioDevice([], 'default')).toThrow('No audio input devices found');
  expect(formatMicrophoneProblem(new DOMException('', 'NotFoundError'))).toMatch('No microphone was found');
  expect(formatMicrophoneProblem({ name: 'OverconstrainedError' })).toMatch('No microphone was found');
  expect(formatMicrophoneProblem(new Error('Other'))).toBeUndefined();
});

it('records the microphone that was chosen in the browser’s own question, unless another one was chosen here', async () => {
  const streamOf = (groupId: string) => ({
    getTracks: () => [{ stop: () => {} }],
    getAudioTracks: () => [{ getSettings: () => ({ groupId }) }],
  });
  const open = vi.fn(async ({ audio }: { audio: { deviceId?: { exact: string } } }) =>
    streamOf(audio.deviceId?.exact ?? 'headset'),
  );
  let isAllowed = false;
  // As in Firefox: no entry stands for the system's choice.
  const list = async () =>
    [desk, headset].map((one) => ({ ...one, kind: 'audioinput', label: isAllowed ? one.label : '' }));
  const mediaDevices = { getUserMedia: open, enumerateDevices: list };
  vi.stubGlobal('navigator', { userAgent: 'Firefox', mediaDevices });
  for (isAllowed of [false, true]) {
    const groupOf = async (chosen: string) =>
      (await getMicStream(chosen)).getAudioTracks()[0]?.getSettings().groupId;
    expect(await groupOf('default')).toBe('headset');
    if (isAllowed) expect(await groupOf('desk')).toBe('desk');
  }
  vi.unstubAllGlobals();
});
