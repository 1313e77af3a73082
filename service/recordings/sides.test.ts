/*
 * Checks that sound with two marked sides reaches decoders as two channels where `DECODED` is
 * asked for, and as one otherwise. The tests build short Opus files in memory, store them under
 * the names that `finishRecording` and `cutRecording` read, and look at the head of what was cut.
 * They share `stored`, so each uses names of its own.
 */
import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  Input,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import { expect, it } from 'vitest';
import { markSides } from '../../src/audio/sides.ts';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, DECODED, type Stretch } from './cut-recording.ts';
import { finishRecording } from './finish-recording.ts';

const { stored, files } = filesInMemory();

/** A recorder's file of six seconds. */
async function record(numberOfChannels: number): Promise<Uint8Array<ArrayBuffer>> {
  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat({ appendOnly: true }), target });
  const source = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(source, { name: `recorder ${Math.random()}` });
  await output.start();
  const description = Buffer.from('OpusHead\x01\x02\0\0\x80\xbb\0\0\0\0\0', 'latin1');
  // The channel count stands in the head as well as in the config, and both have to agree.
  description.writeUInt8(numberOfChannels, 9);
  const decoderConfig = { codec: 'opus', numberOfChannels, sampleRate: 48_000, description };
  // 100 packets of 0.06 seconds make six seconds; the last one starts at 5.94.
  for (let number = 0; number < 100; number++)
    await source.add(new EncodedPacket(Buffer.alloc(20, 0xfc), 'key', number * 0.06, 0.06), {
      decoderConfig,
    });
  await output.finalize();
  return new Uint8Array(target.buffer!);
}

async function recordSides() {
  const file = await record(2);
  // Marks the bytes in place, so the same array is returned.
  markSides(file);
  return file;
}

/** What a decoder is told of a cut's sound: its channels, and its gain as it stands in the head. */
async function cut(name: string, stretch: Stretch, formats?: typeof DECODED) {
  const target = new BufferTarget();
  const made = await cutRecording(files, name, stretch, () => target, formats);
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(target.buffer!) });
  const config = await (await input.getPrimaryAudioTrack())!.getDecoderConfig();
  const head = Buffer.from(config!.description as Uint8Array);
  // Byte 9 is the channel count, and the signed number at 16, low byte first, is the gain.
  return { ...made!, head: [config!.numberOfChannels, head.readUInt8(9), head.readInt16LE(16)] };
}

it('tells two sides apart for ears, and joins them for players', async () => {
  const recorded = await recordSides();
  // As it grows, and once it is finished.
  stored.set('recordings/call/local', Buffer.from(recorded));
  const { name, sides } = (await finishRecording({ files }, 'call'))!;
  for (const [file, stretch] of [
    ['recordings/call/local', { from: 1, to: 5 }],
    [name, { from: 1, to: 5, sides }],
  ] as const) {
    expect(await cut(file, stretch, DECODED)).toMatchObject({ hasSides: true, to: 5, head: [2, 2, 0] });
    // Opus counts gain in 256ths of a decibel: 1541 is about 6.02 dB, which doubles the amplitude.
    // Cuts with two sides have none.
    expect(await cut(file, stretch)).toMatchObject({ hasSides: false, head: [1, 1, 1541] });
  }
});

it('knows where the sides are in a recording that joins a microphone, a call and an upload', async () => {
  // Two recordings in one file and an upload, six seconds each, hence the 18 seconds below.
  stored.set('recordings/all/local', Buffer.concat([await record(2), await recordSides()]));
  stored.set('recordings/all/upload', Buffer.from(await record(2)));
  const { name, sides, duration } = (await finishRecording({ files }, 'all'))!;
  expect(duration).toBeCloseTo(18, 1);
  const found: [number, boolean][] = [];
  // A cut ends early where sides begin or end, so the next one starts at its `to`: 0, 6, then 12.
  // The margin of 0.1 keeps a remainder from rounding from being cut again.
  for (let from = 0; from < duration - 0.1; ) {
    const { hasSides, to, head } = await cut(name, { from, to: duration, sides }, DECODED);
    expect(head).toEqual(hasSides ? [2, 2, 0] : [1, 1, 0]);
    found.push([Math.round(to), hasSides]);
    from = to;
  }
  expect(found).toEqual([
    [6, false],
    [12, true],
    [18, false],
  ]);
  expect((await cut(name, { from: 0, to: duration })).head).toEqual([1, 1, 0]);
});

it('takes the channels of an ordinary microphone for no sides', async () => {
  stored.set('microphone', Buffer.from(await record(2)));
  // Two channels alone don't count: `hasSides` wants a head with one channel and the doubled gain,
  // and this one has two and no gain.
  expect(await cut('microphone', { from: 0, to: 5 }, DECODED)).toMatchObject({
    hasSides: false,
    head: [2, 2, 0],
  });
});
