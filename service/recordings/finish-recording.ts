import { attachmentFile } from '../meetings/attached-documents.ts';
import { beside, convertingThreads, recordingThreads } from '../server/beside.ts';
import type { StoredFile } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Content } from './join-files.ts';
import { isRecording } from './look-at-recording.ts';
import { type FinishedRecording, finishedName, recordingName, soundIdOf } from './recordings.ts';
import { listSent, measureSent } from './sent-sound.ts';

const makers = (threads: typeof recordingThreads) =>
  beside<typeof import('./make-contents.ts')>(new URL('./make-contents.ts', import.meta.url), threads);

const { areMixed, makeContents } = makers(recordingThreads);
const { makeContents: convertContents } = makers(convertingThreads);

/** Refuses an uploaded file that is no recording, and forgets it. The meeting goes on with what it had. */
export async function checkUpload({ files }: Pick<Service, 'files'>, meetingId: string): Promise<void> {
  const name = recordingName(meetingId, 'upload');
  if (!(await files.exists(name))) return;
  const refusal = await isRecording(await files.locate(name)).then(
    (isFine) => !isFine && new Refusal(422, 'recording_unreadable'),
    (error) => {
      // What fails otherwise says nothing about the file.
      if (error instanceof Refusal) return error;
      throw error;
    },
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
  const sent = (await listSent(files, meetingId)).filter(({ size }) => size > 0);
  if (sent.length === 0) return undefined;
  const sizes = measureSent(sent);
  const recordedBytes = sizes.appended + sizes.recorded;
  const located = await Promise.all(
    sent.map(async ({ name, size }) => ({ ...(await files.locate(name)), size })),
  );
  const uploaded = sizes.uploaded > 0 ? located.pop() : undefined;
  const arrived = { recorded: located, uploaded };
  return files.makeBeside(recordedBytes + sizes.uploaded, async (folder) => {
    const isMixed = await areMixed(arrived);
    const make = isMixed ? convertContents : makeContents;
    const contents = await make(arrived, folder, seconds).catch((error) => {
      if (!uploaded && !isMixed) throw error;
      console.error(`What was recorded of meeting ${meetingId} can't be rewritten:`, error);
      return makeContents(arrived, folder, seconds, false);
    });
    const [main, ...rest] = contents as (Content & { file: StoredFile })[];
    if (!main) return undefined;
    const { file, contentType, duration, hasPicture, sides, spans } = main;
    const sounds = spans.map(({ place, ...span }) => ({ id: soundIdOf(sent[place]!.name), ...span }));
    // Late sound makes another file, since somebody may be listening to the one before.
    const name = finishedName(meetingId, recordedBytes, sizes.uploaded, hasPicture);
    await files.keep(name, file);
    const others: FinishedRecording['others'] = [];
    for (const [index, other] of rest.entries()) {
      const $id = `recording-${index + 2}`;
      await files.keep(attachmentFile(meetingId, $id), other.file);
      others.push({ $id, contentType: other.contentType });
    }
    return { name, contentType, duration, sides, sounds, ...sizes, others };
  });
}
