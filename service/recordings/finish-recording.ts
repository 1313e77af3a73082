import { attachmentFile } from '../meetings/attached-documents.ts';
import { beside, recordingThreads } from '../server/beside.ts';
import type { Files } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Content } from './join-files.ts';
import { isRecording } from './look-at-recording.ts';
import { type FinishedRecording, finishedName, recordingName } from './recordings.ts';

const { makeContents } = beside<typeof import('./make-contents.ts')>(
  new URL('./make-contents.ts', import.meta.url),
  recordingThreads,
);

async function readArrived(files: Files, meetingId: string) {
  const readIfThere = async (source: 'local' | 'upload') => {
    const name = recordingName(meetingId, source);
    return (await files.size(name)) > 0 ? files.read(name) : undefined;
  };
  return { appended: await readIfThere('local'), uploaded: await readIfThere('upload') };
}

/** Refuses an uploaded file that is no recording, and forgets it. The meeting goes on with what it had. */
export async function checkUpload({ files }: Pick<Service, 'files'>, meetingId: string): Promise<void> {
  const name = recordingName(meetingId, 'upload');
  if (!(await files.exists(name))) return;
  const refusal = await isRecording(await files.read(name)).then(
    (isFine) => !isFine && new Refusal(422, 'recording_unreadable'),
    (takesTooLong) => takesTooLong,
  );
  if (!refusal) return;
  await files.remove(name);
  throw refusal;
}

/**
 * Makes the finished file of a meeting from what was recorded or uploaded. Undefined when there is nothing; fails
 * when there is only an uploaded file that is no recording. It can be called again: what it is made from is kept.
 * `seconds` is the length that the call log tells.
 */
export async function finishRecording(
  { files }: Pick<Service, 'files'>,
  meetingId: string,
  seconds?: number,
): Promise<FinishedRecording | undefined> {
  const arrived = await readArrived(files, meetingId);
  const parts = { appended: arrived.appended?.length ?? 0, uploaded: arrived.uploaded?.length ?? 0 };
  if (parts.appended + parts.uploaded === 0) return undefined;
  const contents = await makeContents(arrived, seconds).catch(async (error): Promise<Content[]> => {
    if (!parts.uploaded) throw error;
    console.error(`The file uploaded to meeting ${meetingId} can't be rewritten:`, error);
    return makeContents(await readArrived(files, meetingId), seconds, false);
  });
  const [main, ...rest] = contents;
  if (!main) return undefined;
  const { bytes, contentType, duration, hasPicture, sides } = main;
  // Late sound makes another file, since somebody may be listening to the one before.
  const name = finishedName(meetingId, parts.appended, parts.uploaded, hasPicture);
  await files.write(name, bytes);
  const others: FinishedRecording['others'] = [];
  for (const [index, other] of rest.entries()) {
    const $id = `recording-${index + 2}`;
    await files.write(attachmentFile(meetingId, $id), other.bytes);
    others.push({ $id, contentType: other.contentType });
  }
  return { name, contentType, duration, sides, ...parts, others };
}
