import { createHash, type Hash } from 'node:crypto';
import {
  ALL_FORMATS,
  type AudioCodec,
  CustomSource,
  EncodedAudioPacketSource,
  type EncodedPacket,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  Input,
  Mp3OutputFormat,
  OggOutputFormat,
  Output,
  type OutputFormat,
  type Target,
  type VideoCodec,
  WavOutputFormat,
  WebMOutputFormat,
} from 'mediabunny';
import type { Files } from '../server/files.ts';
import { copyPackets, type PacketCopy, startCopies } from './copy-packets.ts';
import { hasSides, type Sides, withChannels } from './sides.ts';
import { formatOf } from './video-format.ts';

export interface Stretch {
  /** Start in seconds of the recording. */
  from: number;
  to: number;
  /** Takes the picture along where the recording has one. */
  withPicture?: boolean;
  /** Where a finished recording has two sides. Of any other file, its head tells. */
  sides?: Sides[];
}

/** Copied file of a stretch. */
export interface Cut {
  contentType: string;
  /**
   * Second of the stretch at which a second of the copied sound was recorded. They differ where sound is missing, as while a
   * computer hung or before a video's sound begins: who decodes a file gets one packet after the other.
   */
  timeOf: (second: number) => number;
  /** Whether the member is in the left channel and everybody else in the right one. Players' formats join them. */
  hasSides: boolean;
  /** Second of the recording up to which it was copied for ears: earlier than asked for where two sides begin or end. */
  to: number;
  /** Differs for any two stretches that hold different sound, and for no others. */
  fingerprint: string;
}

/** Longest silence between packets, in seconds, that is none but for rounding. */
const NO_GAP = 0.05;

/** Seconds by which times in a file may be rounded. */
const ROUNDING = 0.001;

/** More seconds than a packet of any codec holds. */
const LONGEST_PACKET = 0.3;

/** Notes, packet by packet, where sound is missing. */
function watchGaps(from: number) {
  const runs: { decoded: number; recorded: number }[] = [];
  let [decoded, end, usual] = [0, Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
  return {
    add({ timestamp, duration }: EncodedPacket): void {
      if (timestamp - end > NO_GAP) runs.push({ decoded, recorded: timestamp - from });
      // In some files, the packet before a gap counts as long as the gap.
      if (duration > 0) usual = Math.min(usual, duration);
      const length = duration > Math.max(4 * usual, LONGEST_PACKET) ? usual : duration;
      decoded += length;
      end = timestamp + length;
    },
    timeOf(second: number): number {
      const run = runs.findLast((one) => one.decoded <= second) ?? { decoded: 0, recorded: 0 };
      return run.recorded + second - run.decoded;
    },
  };
}

/** A track of the recording on its way into the new file. */
interface Copy extends PacketCopy {
  picture?: VideoCodec;
  sound?: Pick<Cut, 'timeOf' | 'hasSides' | 'to'> & { codec: AudioCodec; hash: Hash };
  join(output: Output): void;
}

/** Files of which parts can be read. */
type StoredFiles = Pick<Files, 'size' | 'readPart'>;

/** Time for which a recording stays open. It is heard piece by piece, and to find the first one takes by far the longest. */
const OPEN_MS = 60_000;

/** The recording that was opened last. */
let open: { files: StoredFiles; name: string; size: number; input: Input } | undefined;
let closing: NodeJS.Timeout | undefined;

function close(): void {
  open = undefined;
}

/** Opens a stored file that is read piece by piece, however long it is. */
async function openStored(files: StoredFiles, name: string): Promise<Input> {
  const size = await files.size(name);
  if (open?.files !== files || open.name !== name || open.size !== size) {
    const source = new CustomSource({
      getSize: () => size,
      read: (start, end) => files.readPart(name, start, end),
      prefetchProfile: 'network',
    });
    open = { files, name, size, input: new Input({ formats: ALL_FORMATS, source }) };
  }
  clearTimeout(closing);
  closing = setTimeout(close, OPEN_MS).unref();
  return open.input;
}

/** Ends a stretch where two sides begin or end, since either kind of sound is heard in its own way. */
function withinKind({ from, to }: Stretch, sides: Sides[]): Pick<Cut, 'hasSides' | 'to'> {
  // What is left of the kind before may be less than a packet.
  const start = from + LONGEST_PACKET;
  const around = sides.find((one) => one.from <= start && start < one.to);
  const end = around?.to ?? sides.find((one) => one.from > start)?.from ?? to;
  return { hasSides: around !== undefined, to: Math.min(to, end) };
}

async function readSound(input: Input, stretch: Stretch, isForEars: boolean): Promise<Copy | undefined> {
  const track = await input.getPrimaryAudioTrack();
  const codec = await track?.getCodec();
  const config = await track?.getDecoderConfig();
  if (!track || !codec) return undefined;
  const { from } = stretch;
  const whole = { from: 0, to: Number.POSITIVE_INFINITY };
  const { sides = config && hasSides(config) ? [whole] : [] } = stretch;
  const kind = isForEars ? withinKind(stretch, sides) : { hasSides: false, to: stretch.to };
  const sink = new EncodedPacketSink(track);
  const gaps = watchGaps(from);
  const hash = createHash('sha1');
  async function* packets() {
    // Packets that began before the stretch are left out.
    for await (const packet of sink.packets((await sink.getPacket(from)) ?? undefined)) {
      if (packet.timestamp + packet.duration > kind.to + ROUNDING) return;
      if (packet.timestamp < from - ROUNDING) continue;
      gaps.add(packet);
      hash.update(packet.data);
      yield packet;
    }
  }
  const source = new EncodedAudioPacketSource(codec);
  const meta = { decoderConfig: config && kind.hasSides ? withChannels(config, 2) : (config ?? undefined) };
  return {
    sound: { codec, timeOf: gaps.timeOf, ...kind, hash },
    packets: packets(),
    join: (output) => output.addAudioTrack(source),
    add: (packet) => source.add(packet, meta),
  };
}

async function readPicture(input: Input, { from, to }: Stretch): Promise<Copy | undefined> {
  const track = await input.getPrimaryVideoTrack();
  const codec = await track?.getCodec();
  if (!track || !codec) return undefined;
  const sink = new EncodedPacketSink(track);
  async function* packets() {
    // Pictures build on the whole one before them.
    const start = (await sink.getKeyPacket(from)) ?? (await sink.getFirstKeyPacket());
    if (!start) return;
    for await (const packet of sink.packets(start)) {
      if (packet.timestamp >= to) return;
      yield packet.clone({ duration: Math.min(packet.duration, to - packet.timestamp) });
    }
  }
  const source = new EncodedVideoPacketSource(codec);
  const rotation = await track.getRotation();
  const meta = { decoderConfig: (await track.getDecoderConfig()) ?? undefined };
  let before = 0;
  return {
    picture: codec,
    packets: packets(),
    join: (output) => {
      if (output.format.negativeTimestampSupport === 'full') before = -ROUNDING;
      output.addVideoTrack(source, { rotation });
    },
    add: (packet) => source.add(packet.timestamp < 0 ? packet.clone({ timestamp: before }) : packet, meta),
  };
}

/** Formats that every browser plays. */
const PLAYED = [new WebMOutputFormat(), new Mp3OutputFormat(), new WavOutputFormat()];

/** Formats for ears, which are decoded quickly without a browser. Two sides stand apart in them. */
export const DECODED = [new OggOutputFormat(), new Mp3OutputFormat(), new WavOutputFormat()];

/** Chooses the first of the formats that knows the sound's codec. Pictures have formats of their own. */
function chooseFormat(copies: Copy[], formats: OutputFormat[]): OutputFormat {
  const picture = copies.find((copy) => copy.picture)?.picture;
  const codec = copies.find((copy) => copy.sound)?.sound?.codec;
  const isKnown = (format: OutputFormat) => format.getSupportedAudioCodecs().some((known) => known === codec);
  return (!picture && formats.find(isKnown)) || formatOf(picture, codec, { fastStart: false });
}

export async function copyStretch(
  input: Input,
  stretch: Stretch,
  openTarget: () => Target,
  formats: OutputFormat[],
): Promise<Cut | undefined> {
  const tracks = [
    stretch.withPicture ? await readPicture(input, stretch) : undefined,
    await readSound(input, stretch, formats === DECODED),
  ];
  const copies = await startCopies(tracks.filter((track) => track !== undefined));
  if (copies.length === 0) return undefined;

  const output = new Output({ format: chooseFormat(copies, formats), target: openTarget() });
  try {
    for (const copy of copies) copy.join(output);
    await output.start();
    await copyPackets(copies, -stretch.from);
    await output.finalize();
  } catch (error) {
    await output.cancel();
    throw error;
  }
  const contentType = (await output.getMimeType()).split(';')[0]!;
  const { sound } = copies.find((copy) => copy.sound) ?? {};
  const { timeOf = (second: number) => second, hasSides = false, to = stretch.to } = sound ?? {};
  return { contentType, timeOf, hasSides, to, fingerprint: sound?.hash.digest('base64') ?? '' };
}

/**
 * Copies a stretch of a stored recording into a file of its own. Nothing is decoded and only the stretch is read, so
 * it takes no memory but the target's, which is opened once there is something to write. Undefined when the recording
 * has nothing there.
 */
export async function cutRecording(
  files: StoredFiles,
  name: string,
  stretch: Stretch,
  openTarget: () => Target,
  formats: OutputFormat[] = PLAYED,
): Promise<Cut | undefined> {
  const input = await openStored(files, name);
  try {
    return await copyStretch(input, stretch, openTarget, formats);
  } catch (error) {
    // What couldn't be read once, as while storage was away, would fail again.
    close();
    throw error;
  }
}
