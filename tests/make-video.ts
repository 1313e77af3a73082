/*
 * Writes a small WebM file in memory by wrapping filler bytes as encoded packets, so no encoder is
 * needed. Tracks are added before the output starts, and the buffer is there only after
 * finalizing.
 */
import {
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedVideoPacketSource,
  Output,
  WebMOutputFormat,
} from 'mediabunny';

const DATA = Buffer.alloc(20, 0xfc);

/** WebM video with ten pictures a second, of which only the first is whole. Its sound may begin before it. */
export async function makeVideo(codec: 'vp8' | 'vp9', seconds: number, soundStart = 0): Promise<Buffer> {
  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat(), target });
  const [sound, picture] = [new EncodedAudioPacketSource('opus'), new EncodedVideoPacketSource(codec)];
  output.addVideoTrack(picture);
  output.addAudioTrack(sound);
  await output.start();
  // VP9 needs its full codec string, while "vp8" is complete as it is.
  const seen = { codec: codec === 'vp8' ? codec : 'vp09.00.10.08', codedWidth: 16, codedHeight: 16 };
  const heard = { codec: 'opus', numberOfChannels: 1, sampleRate: 48_000 };
  for (let second = 0; second < seconds; second += 0.1) {
    const type = second === 0 ? 'key' : 'delta';
    await picture.add(new EncodedPacket(DATA, type, second, 0.1), { decoderConfig: seen });
    // With a soundStart of -0.5 the first sound is stamped half a second before the first picture.
    await sound.add(new EncodedPacket(DATA, 'key', soundStart + second, 0.1), { decoderConfig: heard });
  }
  await output.finalize();
  return Buffer.from(target.buffer!);
}
