import { randomBytes } from 'node:crypto';
import { expect, it, vi } from 'vitest';
import { CallSound } from './sound.ts';

let record: (piece: Blob) => Promise<void>;

vi.mock('./far-end.ts', () => ({
  FarEnd: class {
    voice = { getTracks: () => [] };
    hear = () => {};
    constructor(keep: typeof record) {
      record = keep;
    }
  },
}));

class Connection {
  addTrack = () => {};
  setLocalDescription = async () => {};
  setRemoteDescription = async () => {};
}

it('sends what was recorded while the page was held up in messages that the exchange takes', async () => {
  const microphone = { getAudioTracks: () => [{}], getTracks: () => [] };
  vi.stubGlobal('MediaStream', class {});
  vi.stubGlobal('RTCPeerConnection', Connection);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => microphone } });
  const send = vi.fn();
  const call = new CallSound({ send }, 'call');
  await call.openMicrophone();
  await call.connect(Connection as unknown as typeof RTCPeerConnection);

  const minutes = randomBytes(2_000_000);
  await record(new Blob([minutes]));
  let arrived = Buffer.alloc(0);
  for (const [message] of send.mock.calls) {
    expect(JSON.stringify(message).length).toBeLessThan(2 ** 20);
    expect(message.start).toBe(arrived.length);
    arrived = Buffer.concat([arrived, Buffer.from(message.sound, 'base64')]);
  }
  expect(arrived.equals(minutes)).toBe(true);
});
