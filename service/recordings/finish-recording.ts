import { BufferTarget, Conversion, Mp4OutputFormat, Output } from 'mediabunny';
import { attachmentFile } from '../meetings/attached-documents.ts';
import type { Files } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { type Content, joinParts, type MediaPart, openFile, openPart } from './join-files.ts';
import { type FinishedRecording, recordingFolder, recordingName } from './recordings.ts';
import { splitRecording } from './split-recording.ts';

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

/** Whether a file can be joined with others: MP4 holds the pictures of a joined video. */
const isJoinable = ({ picture }: MediaPart) =>
  !picture || new Mp4OutputFormat().getSupportedVideoCodecs().includes(picture.codec);

/**
 * Makes the finished recording, and after it the files that can't be joined with it. An uploaded file comes after what
 * was recorded, since it ends the meeting, and is always part of the finished recording.
 */
async function makeContents(recorded: Buffer[], uploaded?: Buffer, seconds?: number): Promise<Content[]> {
  const parts = (await Promise.all(recorded.map(openPart))).filter((part) => part !== undefined);
  const last = uploaded && (await openPart(uploaded));
  if (uploaded && !last) throw new Error('The uploaded file is no recording.');
  // A silent video follows any sound.
  const lastForm = last && (last.sound ?? parts[0]?.sound)?.form;
  const before = last && isJoinable(last) ? parts.filter(({ sound }) => sound?.form === lastForm) : [];
  const contents: (Content | undefined)[] = [];
  // Recorders' files can't be sought before they are rewritten.
  const isRewritten = before.length > 0 || (last?.sound?.codec === 'opus' && !last.picture);
  if (last) contents.push(isRewritten ? await joinParts([...before, last]) : await readUpload(last.file));
  const others = parts.filter((part) => !before.includes(part));
  for (const group of Map.groupBy(others, ({ sound }) => sound?.form).values()) {
    contents.push(await joinParts(group, seconds));
  }
  return contents.filter((content) => content !== undefined);
}

async function readParts(files: Files, meetingId: string) {
  const readIfThere = async (source: 'local' | 'upload') => {
    const name = recordingName(meetingId, source);
    return (await files.size(name)) > 0 ? files.read(name) : undefined;
  };
  const appended = await readIfThere('local');
  return {
    appended: appended?.length ?? 0,
    recorded: appended ? splitRecording(appended) : [],
    uploaded: await readIfThere('upload'),
  };
}

/** Refuses an uploaded file that is no recording, and forgets it. The meeting goes on with what it had. */
export async function checkUpload({ files }: Pick<Service, 'files'>, meetingId: string): Promise<void> {
  const name = recordingName(meetingId, 'upload');
  if (!(await files.exists(name))) return;
  const file = await files.read(name);
  if ((await openPart(file)) && (await openFile(file).computeDuration()) > 0) return;
  await files.remove(name);
  throw new Refusal(422, 'recording_unreadable');
}

/**
 * Makes the finished file of a meeting from what was recorded or uploaded. Undefined when there is nothing; fails
 * when an uploaded file is no recording. It can be called again: what it is made from is kept. `seconds` is the
 * length that the call log tells.
 */
export async function finishRecording(
  { files }: Pick<Service, 'files'>,
  meetingId: string,
  seconds?: number,
): Promise<FinishedRecording | undefined> {
  const { appended, recorded, uploaded } = await readParts(files, meetingId);
  const [main, ...rest] = await makeContents(recorded, uploaded, seconds);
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
