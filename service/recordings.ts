import { setImmediate as letOthersWork } from 'node:timers/promises';
import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  Conversion,
  EncodedAudioPacketSource,
  EncodedPacketSink,
  Input,
  Mp4OutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import type { Service } from './routing.ts';

/** The one file of a meeting that players, transcripts and snippets work with. */
export interface FinishedRecording {
  /** Its name in `service.files`. ".mp4" is in it only when it shows a picture: so the player tells video. */
  name: string;
  contentType: string;
  /** Seconds. */
  duration: number;
}

/** Where the interface puts a meeting's sound: appended while it is recorded, or stored as one file. */
export function recordingName(meetingId: string, source: 'local' | 'upload'): string {
  return `recordings/${meetingId}/${source}`;
}

/** How the files of recorders begin: WebM with its version 1, MP4 with its brand. */
const BEGINNINGS = /.E\xdf\xa3.{1,8}B\x86\x81.B\xf7\x81|.{4}ftyp(?:iso|mp4|M4A)/gs;

/** WebM's mark of a cluster, which holds sound. */
const FIRST_SOUND = '\x1fC\xb6u';

/**
 * Cuts what was appended into the files it is made of. A recording that was interrupted is several; one made
 * on two devices at once alternates between them, and each device's parts begin with the same description.
 */
export function splitRecording(appended: Buffer): Buffer[] {
  const starts = [...appended.toString('latin1').matchAll(BEGINNINGS)].map(({ index }) => index);
  const recorders = new Map<string, Buffer[]>();
  for (const [count, start] of starts.entries()) {
    const part = appended.subarray(start, starts[count + 1]);
    const soundStart = Math.max(part.indexOf(FIRST_SOUND, 0, 'latin1'), 0);
    const description = part.toString('latin1', 0, soundStart);
    const known = description && recorders.get(description);
    if (known) known.push(part.subarray(soundStart));
    else recorders.set(description || String(start), [part]);
  }
  return [...recorders.values()].map((parts) => Buffer.concat(parts));
}

async function openSound(file: Buffer) {
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(file) });
  const track = await input.getPrimaryAudioTrack().catch(() => null);
  const codec = await track?.getCodec();
  return track && codec ? { track, codec } : undefined;
}

/** Two hours have 120,000 packets; requests are answered in between. */
const PACKETS_AT_ONCE = 500;

/** A longer pause is no silence but a time in which nothing was recorded. */
const LONGEST_PAUSE = 1;

type Content = Omit<FinishedRecording, 'name'> & { bytes: Uint8Array; hasPicture?: boolean };

/** Puts the sound of several files behind each other, packet by packet, in one that can be sought in. */
async function joinSound(files: Buffer[]): Promise<Content | undefined> {
  const sounds = (await Promise.all(files.map(openSound))).filter((sound) => sound !== undefined);
  const codec = sounds[0]?.codec;
  if (!codec) return undefined;

  const format = codec === 'opus' ? new WebMOutputFormat() : new Mp4OutputFormat({ fastStart: 'in-memory' });
  const target = new BufferTarget();
  const output = new Output({ format, target });
  const joined = new EncodedAudioPacketSource(codec);
  output.addAudioTrack(joined);
  await output.start();
  let duration = 0;
  let count = 0;
  for (const sound of sounds) {
    if (sound.codec !== codec) {
      console.warn(`A part of a recording is left out: it is ${sound.codec}, not ${codec}.`);
      continue;
    }
    let shift = duration;
    const meta = { decoderConfig: (await sound.track.getDecoderConfig()) ?? undefined };
    for await (const packet of new EncodedPacketSink(sound.track).packets()) {
      const pause = packet.timestamp + shift - duration;
      if (pause < 0 || pause > LONGEST_PAUSE) shift -= pause;
      await joined.add(packet.clone({ timestamp: packet.timestamp + shift }), meta);
      duration = packet.timestamp + shift + packet.duration;
      if (++count % PACKETS_AT_ONCE === 0) await letOthersWork();
    }
  }
  if (duration === 0) {
    await output.cancel();
    return undefined;
  }
  await output.finalize();
  const contentType = codec === 'opus' ? 'audio/webm' : 'audio/mp4';
  return { bytes: new Uint8Array(target.buffer!), contentType, duration };
}

/** An uploaded file as it is; one with a picture in the form that every browser can seek in, where that goes. */
async function readUpload(file: Buffer): Promise<Content> {
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(file) });
  const [duration, contentType] = [await input.computeDuration(), await input.getMimeType()];
  if (!(await input.getPrimaryVideoTrack())) return { bytes: file, contentType, duration };

  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target });
  const conversion = await Conversion.init({ input, output, showWarnings: false });
  if (!conversion.isValid || conversion.discardedTracks.length > 0) {
    return { bytes: file, contentType, duration, hasPicture: true };
  }
  await conversion.execute();
  return { bytes: new Uint8Array(target.buffer!), contentType: 'video/mp4', duration, hasPicture: true };
}

/** An uploaded sound follows what was recorded before it. Where their kinds differ, it takes its place. */
async function addUpload(recorded: Buffer[], uploaded: Buffer): Promise<Content | undefined> {
  const content = await readUpload(uploaded);
  const sounds = await Promise.all([uploaded, ...recorded].map(openSound));
  const isOneKind = sounds.every((sound) => sound?.codec === sounds[0]?.codec);
  const isJoined = recorded.length > 0 || sounds[0]?.codec === 'opus';
  return isJoined && isOneKind && !content.hasPicture ? joinSound([...recorded, uploaded]) : content;
}

/**
 * Makes the finished file of a meeting from what was recorded or uploaded. Undefined when nothing was; fails
 * when an uploaded file is no recording. It can be called again: what it is made from is kept.
 */
export async function finishRecording(
  { files }: Pick<Service, 'files'>,
  meetingId: string,
): Promise<FinishedRecording | undefined> {
  const readIfThere = async (source: 'local' | 'upload') => {
    const name = recordingName(meetingId, source);
    return (await files.exists(name)) ? files.read(name) : undefined;
  };
  const appended = await readIfThere('local');
  const recorded = appended ? splitRecording(appended) : [];
  const uploaded = await readIfThere('upload');

  const content = uploaded ? await addUpload(recorded, uploaded) : await joinSound(recorded);
  if (!content) return undefined;
  const { bytes, contentType, duration, hasPicture } = content;
  const name = `recordings/${meetingId}/finished${hasPicture ? '.mp4' : ''}`;
  await files.write(name, bytes, contentType);
  return { name, contentType, duration };
}
