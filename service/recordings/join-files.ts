import { statSync } from 'node:fs';
import path from 'node:path';
import {
  ALL_FORMATS,
  type AudioCodec,
  BufferTarget,
  CustomSource,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  FilePathTarget,
  Input,
  type InputAudioTrack,
  type InputVideoTrack,
  Output,
  type VideoCodec,
  WebMOutputFormat,
} from 'mediabunny';
import { copyPackets, type PacketCopy, startCopies } from './copy-packets.ts';
import { type Pieces, piecesOf, type Recorded } from './recorded.ts';
import { hasSides, type Sides, withChannels } from './sides.ts';
import { formatOf } from './video-format.ts';

/** Sound and picture of a file that was recorded or uploaded. */
export interface MediaPart {
  sound?: {
    track: InputAudioTrack;
    codec: AudioCodec;
    config: AudioDecoderConfig;
    /** Form of the packets. A file's sound has one form from beginning to end. */
    form: string;
  };
  picture?: { track: InputVideoTrack; codec: VideoCodec };
  /** Place of its file among those that have arrived. */
  place?: number;
}

/** Stretch of a file that was made, in seconds, which holds one that has arrived. */
interface Span {
  place: number;
  from: number;
  to: number;
}

/** File that was made of a meeting's sound. */
export interface Content {
  file: Recorded;
  contentType: string;
  /** Length in seconds. */
  duration: number;
  hasPicture?: boolean;
  sides: Sides[];
  spans: Span[];
}

const openPieces = (file: Pieces) =>
  new Input({
    formats: ALL_FORMATS,
    source: new CustomSource({ getSize: () => file.size, read: file.read, prefetchProfile: 'fileSystem' }),
  });

export const openFile = (file: Recorded) => openPieces(piecesOf(file));

async function readSound(input: Input): Promise<MediaPart['sound']> {
  const track = await input.getPrimaryAudioTrack();
  const codec = await track?.getCodec();
  const config = await track?.getDecoderConfig();
  if (!track || !codec || !config) return undefined;
  // Every decoder of Opus takes packets of any other recorder.
  const form = codec === 'opus' ? codec : `${config.codec} ${config.sampleRate} ${config.numberOfChannels}`;
  return { track, codec, config, form };
}

async function readPicture(input: Input): Promise<MediaPart['picture']> {
  const track = await input.getPrimaryVideoTrack();
  const codec = await track?.getCodec();
  return track && codec ? { track, codec } : undefined;
}

/** Opens a file; undefined when nothing in it can be played. */
export async function openPart(file: Pieces): Promise<MediaPart | undefined> {
  try {
    const input = openPieces(file);
    const part = { sound: await readSound(input), picture: await readPicture(input) };
    return part.sound || part.picture ? part : undefined;
  } catch {
    return undefined;
  }
}

/** Place for a file that is made: in a folder, or else in memory. */
export function openTarget(folder?: string) {
  if (!folder) {
    const target = new BufferTarget();
    return { target, finish: (): Recorded => new Uint8Array(target.buffer!) };
  }
  const place = path.join(folder, crypto.randomUUID());
  return {
    target: new FilePathTarget(place),
    finish: (): Recorded => ({ place, size: statSync(place).size }),
  };
}

/** Leaves out what a video's sound has before its first picture: the sound of the part before it plays then. */
async function* withoutLead(packets: AsyncIterable<EncodedPacket>) {
  for await (const packet of packets) if (packet.timestamp >= 0) yield packet;
}

/** Longest silence, in seconds. A longer pause is a time in which nothing was recorded, and is left out. */
const LONGEST_PAUSE = 1;

/** Samples of an AAC packet; those of other codecs have about as many. */
const USUAL_SAMPLES = 1024;

/** Packets of a sound as if nobody had ever stopped recording it. */
export async function* withoutPauses(
  packets: AsyncIterable<EncodedPacket>,
  { sampleRate }: AudioDecoderConfig,
) {
  let [end, shift, usual] = [0, 0, USUAL_SAMPLES / sampleRate];
  for await (const packet of packets) {
    const pause = packet.timestamp + shift - end;
    if (pause < 0 || pause > LONGEST_PAUSE) shift -= pause;
    // In some files, the packet before a pause counts as long as the pause.
    if (packet.duration <= LONGEST_PAUSE) usual = packet.duration;
    // Rounding mustn't put a packet before the end of the last one.
    const timestamp = Math.max(packet.timestamp + shift, end);
    end = timestamp + usual;
    yield packet.clone({ timestamp, duration: usual });
  }
}

/** More seconds than a packet of any codec holds. */
const LONGEST_PACKET = 1.5;

/** Whether a file counts time as sound in which it has none. It may claim any length that way. */
export async function hasPauses({ sound }: MediaPart): Promise<boolean> {
  if (!sound) return false;
  const packets = new EncodedPacketSink(sound.track).packets(undefined, undefined, { metadataOnly: true });
  for await (const { duration } of packets) if (duration > LONGEST_PACKET) return true;
  return false;
}

/** Opus packet of 20 ms of silence. */
const SILENCE = { data: new Uint8Array([0xf8, 0xff, 0xfe]), duration: 0.02 };

/** Longest silence, in seconds, that is added. What is missing beyond that was not recorded. */
const MOST_MISSING = 3;

/**
 * Joins parts in their order. Nothing is decoded, so their sounds must have one form. Undefined without packets. A
 * call's sound begins a moment after the call: silence at the end makes it as long as the `seconds` of the call log.
 */
export async function joinParts(
  parts: MediaPart[],
  folder?: string,
  seconds = 0,
): Promise<Content | undefined> {
  const soundCodec = parts.find(({ sound }) => sound)?.sound?.codec;
  const picture = parts.find((part) => part.picture)?.picture;
  const isOpusAlone = soundCodec === 'opus' && !picture;
  const format = isOpusAlone
    ? new WebMOutputFormat()
    : formatOf(picture?.codec, soundCodec, { fastStart: false });
  const { target, finish } = openTarget(folder);
  const output = new Output({ format, target });
  const sounds = soundCodec && new EncodedAudioPacketSource(soundCodec);
  const pictures = picture && new EncodedVideoPacketSource(picture.codec);
  if (pictures) output.addVideoTrack(pictures, { rotation: await picture.track.getRotation() });
  if (sounds) output.addAudioTrack(sounds);
  await output.start();

  const sides: Sides[] = [];
  const spans: Span[] = [];
  const areSides = parts.flatMap(({ sound }) => (sound ? hasSides(sound.config) : []));
  // The file's head speaks of all its sound.
  const isMixed = areSides.includes(true) && areSides.includes(false);
  let duration = 0;
  const count = (packet: EncodedPacket) => {
    duration = Math.max(duration, packet.timestamp + packet.duration);
  };
  for (const part of parts) {
    const start = duration;
    const copies: PacketCopy[] = [];
    if (part.picture && pictures) {
      const meta = { decoderConfig: (await part.picture.track.getDecoderConfig()) ?? undefined };
      const sink = new EncodedPacketSink(part.picture.track);
      const first = await sink.getFirstKeyPacket();
      // The first picture stands still while the sound before it plays.
      if (first && start > 0) await pictures.add(first.clone({ timestamp: 0, duration: start }), meta);
      copies.push({
        packets: sink.packets(first ?? undefined),
        add: async (packet) => {
          count(packet);
          await pictures.add(packet, meta);
        },
      });
    }
    if (part.sound && sounds) {
      const { config } = part.sound;
      const meta = { decoderConfig: isMixed ? withChannels(config, 1) : config };
      const packets = new EncodedPacketSink(part.sound.track).packets();
      copies.push({
        packets: part.picture ? withoutLead(packets) : withoutPauses(packets, config),
        add: async (packet) => {
          count(packet);
          await sounds.add(packet, meta);
        },
      });
    }
    await copyPackets(await startCopies(copies), start);
    const { place = 0 } = part;
    const last = spans.at(-1);
    if (last?.place === place) last.to = duration;
    else spans.push({ place, from: start, to: duration });
    const before = sides.at(-1);
    if (!part.sound || !hasSides(part.sound.config)) continue;
    if (before?.to === start) before.to = duration;
    else sides.push({ from: start, to: duration });
  }
  if (duration === 0) {
    await output.cancel();
    return undefined;
  }
  const missing = seconds - duration;
  if (isOpusAlone && missing > SILENCE.duration && missing < MOST_MISSING) {
    const start = seconds - SILENCE.duration;
    await sounds?.add(new EncodedPacket(SILENCE.data, 'key', start, SILENCE.duration));
    const last = sides.at(-1);
    if (last?.to === duration) last.to = seconds;
    duration = seconds;
  }
  await output.finalize();
  const contentType = pictures ? format.mimeType : format.mimeType.replace('video', 'audio');
  return { file: finish(), contentType, duration, hasPicture: Boolean(pictures), sides, spans };
}
