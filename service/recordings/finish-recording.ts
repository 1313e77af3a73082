import { setImmediate as letOthersWork } from 'node:timers/promises';
import {
  ALL_FORMATS,
  type AudioCodec,
  BufferSource,
  BufferTarget,
  Conversion,
  EncodedAudioPacketSource,
  EncodedPacketSink,
  Input,
  type InputAudioTrack,
  Mp4OutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import { attachmentFile } from '../meetings/attachments.ts';
import type { Files } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { type FinishedRecording, recordingFolder, recordingName } from './recordings.ts';
import { splitRecording } from './split-recording.ts';

/** File that was made of a meeting's sound. */
interface Content {
  bytes: Uint8Array;
  contentType: string;
  /** Length in seconds. */
  duration: number;
  hasPicture?: boolean;
}

interface Sound {
  track: InputAudioTrack;
  codec: AudioCodec;
}

const openFile = (file: Buffer) => new Input({ formats: ALL_FORMATS, source: new BufferSource(file) });

async function openSound(file: Buffer): Promise<Sound | undefined> {
  const track = await openFile(file)
    .getPrimaryAudioTrack()
    .catch(() => null);
  const codec = await track?.getCodec();
  return track && codec ? { track, codec } : undefined;
}

/** Number of packets after which requests are answered; two hours have 120,000. */
const PACKETS_AT_ONCE = 500;

/** Longest silence, in seconds. A longer pause is a time in which nothing was recorded, and is left out. */
const LONGEST_PAUSE = 1;

/** Joins sounds of one codec, packet by packet, in one file that players can seek. */
async function joinSounds(codec: AudioCodec, sounds: Sound[]): Promise<Content | undefined> {
  const format = codec === 'opus' ? new WebMOutputFormat() : new Mp4OutputFormat({ fastStart: 'in-memory' });
  const target = new BufferTarget();
  const output = new Output({ format, target });
  const joined = new EncodedAudioPacketSource(codec);
  output.addAudioTrack(joined);
  await output.start();
  let duration = 0;
  let count = 0;
  for (const sound of sounds) {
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

/** Joins sounds in one file for each codec, since a file can't hold several. */
async function joinByCodec(files: Buffer[]): Promise<Content[]> {
  const sounds = (await Promise.all(files.map(openSound))).filter((sound) => sound !== undefined);
  const joined: (Content | undefined)[] = [];
  for (const [codec, ofOneCodec] of Map.groupBy(sounds, (sound) => sound.codec)) {
    joined.push(await joinSounds(codec, ofOneCodec));
  }
  return joined.filter((content) => content !== undefined);
}

/** Takes an uploaded file as it is, but for a video that can be rewritten in a form that every browser can seek. */
async function readUpload(file: Buffer): Promise<Content> {
  const input = openFile(file);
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

/** Whether an uploaded file can follow what was recorded before it: as sound alone, of the same codec. */
async function canFollow(recorded: Buffer[], uploaded: Buffer): Promise<boolean> {
  if (await openFile(uploaded).getPrimaryVideoTrack()) return false;
  const sounds = await Promise.all([uploaded, ...recorded].map(openSound));
  return sounds.every((sound) => sound && sound.codec === sounds[0]?.codec);
}

/** Makes the finished recording, and after it the files that can't be joined with it. */
async function makeContents(recorded: Buffer[], uploaded?: Buffer): Promise<Content[]> {
  if (!uploaded) return joinByCodec(recorded);
  // Recorders' files can't be sought before they are rewritten.
  const isRewritten = recorded.length > 0 || (await openSound(uploaded))?.codec === 'opus';
  if (isRewritten && (await canFollow(recorded, uploaded))) return joinByCodec([...recorded, uploaded]);
  return [await readUpload(uploaded), ...(await joinByCodec(recorded))];
}

async function readParts(files: Files, meetingId: string) {
  const readIfThere = async (source: 'local' | 'upload') => {
    const name = recordingName(meetingId, source);
    return (await files.exists(name)) ? files.read(name) : undefined;
  };
  const appended = await readIfThere('local');
  return {
    appended: appended?.length ?? 0,
    recorded: appended ? splitRecording(appended) : [],
    uploaded: await readIfThere('upload'),
  };
}

/**
 * Refuses an uploaded file that is no recording, or that can't be joined with what was recorded before it, and
 * forgets it. The meeting goes on with what it had.
 */
export async function checkUpload({ files }: Pick<Service, 'files'>, meetingId: string): Promise<void> {
  if (!(await files.exists(recordingName(meetingId, 'upload')))) return;
  const { recorded, uploaded } = await readParts(files, meetingId);
  if (!uploaded) return;
  const duration = await openFile(uploaded)
    .computeDuration()
    .catch(() => 0);
  let problem = duration > 0 ? undefined : 'recording_unreadable';
  if (!problem && recorded.length > 0 && !(await canFollow(recorded, uploaded))) {
    problem = 'recording_not_joinable';
  }
  if (!problem) return;
  await files.remove(recordingName(meetingId, 'upload'));
  throw new Refusal(422, problem);
}

/**
 * Makes the finished file of a meeting from what was recorded or uploaded. Undefined when there is nothing; fails
 * when an uploaded file is no recording. It can be called again: what it is made from is kept.
 */
export async function finishRecording(
  { files }: Pick<Service, 'files'>,
  meetingId: string,
): Promise<FinishedRecording | undefined> {
  const { appended, recorded, uploaded } = await readParts(files, meetingId);
  const [main, ...rest] = await makeContents(recorded, uploaded);
  if (!main) return undefined;
  const { bytes, contentType, duration, hasPicture } = main;
  // Late sound makes another file, since somebody may be listening to the one before.
  const parts = { appended, uploaded: uploaded?.length ?? 0 };
  const name = `${recordingFolder(meetingId)}/finished-${parts.appended}-${parts.uploaded}${hasPicture ? '.mp4' : ''}`;
  await files.write(name, bytes, contentType);
  const others: FinishedRecording['others'] = [];
  for (const [index, other] of rest.entries()) {
    const $id = `recording-${index + 2}`;
    await files.write(attachmentFile(meetingId, $id), other.bytes, other.contentType);
    others.push({ $id, contentType: other.contentType });
  }
  return { name, contentType, duration, ...parts, others };
}
