import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  Input,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import { expect, it, vi } from 'vitest';
import { makeVideo } from '../../tests/make-video.ts';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, type Stretch } from './cut-recording.ts';
import { readTalk } from './sample-talk.ts';

const PACKET_SECONDS = 0.06;
const { stored, files } = filesInMemory();

/** File whose packets hold their numbers. `isMissing` leaves some out, by their times. */
async function makeRecording(seconds: number, isMissing = (_: number) => false): Promise<Buffer> {
  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat(), target });
  const source = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(source);
  await output.start();
  const meta = { decoderConfig: { codec: 'opus', numberOfChannels: 1, sampleRate: 48_000 } };
  for (let number = 0; number * PACKET_SECONDS < seconds; number++) {
    if (isMissing(number * PACKET_SECONDS)) continue;
    const data = Buffer.alloc(200);
    data.writeUInt8(0xfc);
    data.writeUInt32LE(number, 1);
    await source.add(new EncodedPacket(data, 'key', number * PACKET_SECONDS, PACKET_SECONDS), meta);
  }
  await output.finalize();
  return Buffer.from(target.buffer!);
}

async function cut(name: string, stretch: Stretch) {
  const target = new BufferTarget();
  const result = await cutRecording(files, name, stretch, () => target);
  return { ...result, file: new Input({ formats: ALL_FORMATS, source: new BufferSource(target.buffer!) }) };
}

it('copies the sound of the stretch alone, and reads little else of a long recording', async () => {
  stored.set('long', await makeRecording(3600));
  const read = vi.spyOn(files, 'readPart');
  const { contentType, file } = await cut('long', { from: 1800, to: 1830 });
  expect(contentType).toBe('audio/webm');
  const numbers: number[] = [];
  for await (const { data, timestamp } of new EncodedPacketSink(
    (await file.getPrimaryAudioTrack())!,
  ).packets()) {
    expect(timestamp).toBeCloseTo(numbers.length * PACKET_SECONDS, 2);
    numbers.push(Buffer.from(data).readUInt32LE(1));
  }
  expect(numbers[0]! * PACKET_SECONDS).toBeGreaterThanOrEqual(1800);
  expect((numbers.at(-1)! + 1) * PACKET_SECONDS).toBeLessThanOrEqual(1830.001);
  expect(numbers.length).toBeGreaterThan(498);
  const bytesRead = read.mock.calls.reduce((sum, [, start, end]) => sum + end - start, 0);
  expect(bytesRead).toBeLessThan(stored.get('long')!.length / 4);
});

it('cuts pictures that begin with the stretch, or leaves them out', async () => {
  stored.set('video', readTalk('intake-call.mp4'));
  const withPicture = await cut('video', { from: 7, to: 12, withPicture: true });
  expect(withPicture.contentType).toBe('video/mp4');
  const picture = (await withPicture.file.getPrimaryVideoTrack())!;
  const shown = await new EncodedPacketSink(picture).getPacket(0);
  expect(shown?.timestamp).toBeLessThanOrEqual(0);
  expect(await picture.computeDuration()).toBeCloseTo(5, 1);
  expect(await (await withPicture.file.getPrimaryAudioTrack())!.computeDuration()).toBeCloseTo(5, 1);

  const soundAlone = await cut('video', { from: 7, to: 12 });
  expect(soundAlone.contentType).toMatch(/^audio/);
  expect(await soundAlone.file.getPrimaryVideoTrack()).toBeNull();
});

it.each(['vp8', 'vp9'] as const)(
  'lets no player dwell on what a %s video shows before the stretch',
  async (codec) => {
    stored.set(codec, await makeVideo(codec, 20));
    const { file, contentType } = await cut(codec, { from: 9, to: 17, withPicture: true });
    expect(contentType).toBe(codec === 'vp8' ? 'video/webm' : 'video/mp4');
    const track = (await file.getPrimaryVideoTrack())!;
    const times: number[] = [];
    for await (const { timestamp } of new EncodedPacketSink(track).packets()) times.push(timestamp);
    expect(times).toHaveLength(170);
    // Some players count them as part of the video.
    expect(Math.min(...times)).toBeCloseTo(0, 2);
    expect(times.filter((time) => time > 0.01)).toHaveLength(79);
    expect(await file.computeDuration()).toBeCloseTo(8, 1);
  },
);

it('says when the recording has nothing there', async () => {
  stored.set('short', await makeRecording(10));
  const stretch = { from: 20, to: 30 };
  expect(await cutRecording(files, 'short', stretch, () => new BufferTarget())).toBeUndefined();
});

it('reads the index of a recording once for all its pieces, and again after storage was away', async () => {
  stored.set('pieces', await makeRecording(600));
  const read = vi.spyOn(files, 'readPart').mockRejectedValueOnce(new Error('away'));
  await expect(cut('pieces', { from: 0, to: 5 })).rejects.toThrow('away');
  const readsOf = async (from: number) => {
    read.mockClear();
    expect((await cut('pieces', { from, to: from + 5 })).contentType).toBe('audio/webm');
    return read.mock.calls.length;
  };
  expect(await readsOf(0)).toBeGreaterThan(0);
  expect(await readsOf(5)).toBe(0);
});

it('tells when the copied sound was recorded, also after a stretch without any', async () => {
  stored.set('gap', await makeRecording(20, (second) => second >= 5 && second < 12));
  const { timeOf } = await cut('gap', { from: 2, to: 20 });
  expect(timeOf!(1)).toBeCloseTo(1, 1);
  expect(timeOf!(4)).toBeCloseTo(11, 1);
});
