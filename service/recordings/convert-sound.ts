import decode from 'audio-decode';
import {
  AppendOnlyStreamTarget,
  AudioSample,
  AudioSampleSource,
  CustomAudioEncoder,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  MkvOutputFormat,
  Output,
  registerEncoder,
  WebMOutputFormat,
} from 'mediabunny';
import OpusScript from 'opusscript';
import { type MediaPart, openTarget } from './join-files.ts';
import type { Recorded } from './recorded.ts';

/** Form in which browsers record. */
const [SAMPLE_RATE, BITS_PER_SECOND] = [48_000, 64_000] as const;

/** Samples of a packet, which lasts 20 ms. */
const PACKET = 960;

/** More seconds than a packet of any codec holds. */
const LONGEST_PACKET = 0.3;

/** Seconds without sound that count as a gap, and those that are filled with silence at most. */
const [SHORTEST_GAP, LONGEST_GAP] = [0.05, 600];

/** Head of Opus sound, of which decoders leave out the first samples: the encoder needs them to begin. */
function makeHead(numberOfChannels: number): Uint8Array {
  const head = Buffer.alloc(19);
  head.write('OpusHead');
  head.writeUInt8(1, 8);
  head.writeUInt8(numberOfChannels, 9);
  head.writeUInt16LE(312, 10);
  head.writeUInt32LE(SAMPLE_RATE, 12);
  return head;
}

/**
 * Number of the encoder's setting for its effort, and that effort, of 10. Of so many bits, more would take half as long again and
 * sound the same.
 */
const [EFFORT_SETTING, EFFORT] = [4010, 3];

class OpusEncoder extends CustomAudioEncoder {
  #encoder!: OpusScript;
  /** Samples that are less than a packet yet, and the number of those before them. */
  #rest = new Int16Array();
  #encoded = 0;

  static override supports = (codec: string, { sampleRate }: AudioEncoderConfig) =>
    codec === 'opus' && sampleRate === SAMPLE_RATE;

  init(): void {
    this.#encoder = new OpusScript(SAMPLE_RATE, this.config.numberOfChannels);
    this.#encoder.setBitrate(BITS_PER_SECOND);
    this.#encoder.encoderCTL(EFFORT_SETTING, EFFORT);
  }

  encode(sample: AudioSample): void {
    const samples = new Int16Array(sample.numberOfFrames * sample.numberOfChannels);
    sample.copyTo(samples, { planeIndex: 0, format: 's16' });
    const { numberOfChannels } = this.config;
    const end = (this.#encoded + this.#rest.length / numberOfChannels) / SAMPLE_RATE;
    const gap = sample.timestamp - end;
    if (gap > LONGEST_GAP) throw new Error('The sound has a gap of many minutes.');
    if (gap > SHORTEST_GAP) this.#add(new Int16Array(Math.round(gap * SAMPLE_RATE) * numberOfChannels));
    this.#add(samples);
  }

  #add(samples: Int16Array): void {
    const { numberOfChannels } = this.config;
    const all = new Int16Array(this.#rest.length + samples.length);
    all.set(this.#rest);
    all.set(samples, this.#rest.length);
    const size = PACKET * numberOfChannels;
    let start = 0;
    for (; start + size <= all.length; start += size) {
      const data = this.#encoder.encode(Buffer.from(all.buffer, 2 * start, 2 * size), PACKET);
      const time = this.#encoded / SAMPLE_RATE;
      this.#encoded += PACKET;
      this.onPacket(new EncodedPacket(data, 'key', time, PACKET / SAMPLE_RATE), {
        decoderConfig: {
          codec: 'opus',
          sampleRate: SAMPLE_RATE,
          numberOfChannels,
          description: makeHead(numberOfChannels),
        },
      });
    }
    this.#rest = all.slice(start);
  }

  flush(): void {
    if (this.#rest.length > 0)
      this.#add(new Int16Array(PACKET * this.config.numberOfChannels - this.#rest.length));
  }

  close(): void {
    this.#encoder.delete();
  }
}

registerEncoder(OpusEncoder);

type Sound = NonNullable<MediaPart['sound']>;

/** Sound as a file that is read while it's written, however long it is. */
function streamSound({ codec, config }: Sound, packets: AsyncIterable<EncodedPacket>) {
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
  const output = new Output({
    format: new MkvOutputFormat({ appendOnly: true }),
    target: new AppendOnlyStreamTarget(writable),
  });
  const source = new EncodedAudioPacketSource(codec);
  output.addAudioTrack(source);
  const write = async () => {
    await output.start();
    for await (const packet of packets) await source.add(packet, { decoderConfig: config });
    await output.finalize();
  };
  write().catch((error) => writable.abort(error).catch(() => {}));
  return readable;
}

/** Packets with which sound begins, also after a gap. */
async function findBeginnings(sink: EncodedPacketSink): Promise<EncodedPacket[]> {
  const times: number[] = [];
  let before = Number.NEGATIVE_INFINITY;
  for await (const { timestamp } of sink.packets(undefined, undefined, { metadataOnly: true })) {
    // In some files, the packet before a gap counts as long as the gap.
    if (timestamp - before > LONGEST_PACKET) times.push(timestamp);
    before = timestamp;
  }
  const found = await Promise.all(times.map((time) => sink.getPacket(time)));
  return found.filter((packet) => packet !== null);
}

/** Gives sound of another form the one in which browsers record. Silence fills the gaps of what belongs to a picture. */
export async function convertSound(
  { sound, picture }: { sound: Sound } & Pick<MediaPart, 'picture'>,
  folder?: string,
): Promise<Recorded> {
  const { target, finish } = openTarget(folder);
  const output = new Output({ format: new WebMOutputFormat(), target });
  const source = new AudioSampleSource({
    codec: 'opus',
    bitrate: BITS_PER_SECOND,
    transform: { sampleRate: SAMPLE_RATE, numberOfChannels: Math.min(sound.config.numberOfChannels, 2) },
  });
  output.addAudioTrack(source);
  await output.start();
  const sink = new EncodedPacketSink(sound.track);
  const beginnings = picture ? await findBeginnings(sink) : [undefined];
  for (const [index, beginning] of beginnings.entries()) {
    const stretch = streamSound(sound, sink.packets(beginning, beginnings[index + 1]));
    let timestamp = Math.max(0, beginning?.timestamp ?? 0);
    // The package's types leave this format out.
    for await (const { channelData, sampleRate } of decode(stretch, 'mkv' as 'webm')) {
      const [{ length } = []] = channelData;
      if (!length) continue;
      const numberOfChannels = channelData.length;
      const data = new Float32Array(numberOfChannels * length);
      for (const [channel, samples] of channelData.entries()) data.set(samples, channel * length);
      const form = { format: 'f32-planar', numberOfChannels, sampleRate } as const;
      using sample = new AudioSample({ ...form, data, timestamp });
      await source.add(sample);
      timestamp += length / sampleRate;
    }
  }
  await output.finalize();
  return finish();
}
