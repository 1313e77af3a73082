import type { ErrorCode } from '../../core/api/error-texts.ts';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { isStillThere } from '../../ui/chosen-file.ts';
import { Logger } from '../../ui/logger.ts';
import type { HeldMeeting } from './held-meeting.ts';
import { getUploadSourceUrl } from './meeting-sources.ts';
import { getBlobLength, StorageError, storeFile } from './microphone/blob-storage.ts';
import { whileSignedIn } from './send-rest.ts';

/** Error code that tells why a file can't be the meeting's recording; undefined for a recording. */
export async function findFileProblem(file: File): Promise<ErrorCode | undefined> {
  if (file.size === 0) return 'recording_empty';
  const { isRecording } = await import('./recording-file.ts');
  if (await isRecording(file)) return undefined;
  return (await isStillThere(file)) ? 'recording_unreadable' : 'file_moved';
}

/** Whether sound of the meeting was recorded before, here or on another device. */
async function wasRecorded({ teamId, meetingId, upload }: HeldMeeting): Promise<boolean> {
  await upload.finish().catch(Logger.error);
  const address = await getUploadSourceUrl(teamId, meetingId, 'local', false);
  try {
    return (await getBlobLength(address)) > 0;
  } catch (error) {
    if (error instanceof StorageError && error.status === 404) return false;
    throw error;
  }
}

/** Converted files by the chosen ones. A second try must send the same bytes, by which storage knows the file. */
const converted = new WeakMap<File, File>();

async function convertOnce(file: File, signal: AbortSignal, onProgress: (share: number) => void) {
  const known = converted.get(file);
  if (known) return known;
  try {
    const { convertSound } = await import('./recording-file.ts');
    const result = await convertSound(file, signal, onProgress);
    converted.set(file, result);
    return result;
  } catch (error) {
    signal.throwIfAborted();
    // The service keeps the file beside the recording then.
    Logger.error('A file could not be converted:', error);
    return file;
  }
}

/**
 * Stores a file as the meeting's recording. It is converted first if it has to follow an earlier one. Rejects when it
 * isn't stored.
 */
async function uploadRecording(
  held: HeldMeeting,
  chosen: File,
  signal: AbortSignal,
  onProgress: (share: number) => void,
): Promise<void> {
  const { teamId, meetingId } = held;
  const endWork = beginWorkHere();
  try {
    const follows = await wasRecorded(held);
    const file = follows ? await convertOnce(chosen, signal, (share) => onProgress(share / 2)) : chosen;
    const address = await getUploadSourceUrl(teamId, meetingId, 'upload', false);
    signal.throwIfAborted();
    const start = file === chosen ? 0 : 0.5;
    await storeFile(address, file, signal, (share) => onProgress(start + share * (1 - start)));
  } finally {
    endWork();
  }
}

/**
 * Ends a meeting with a file as its recording. Returns whether it has ended; otherwise the member has given the file up,
 * or was told. Rejects when the file isn't stored, which is left to the caller to report. `interrupts` holds the accounts of
 * colleagues who may be talking, as the member was told.
 */
export async function endWithFile(held: HeldMeeting, file: File, interrupts: string[]): Promise<boolean> {
  const attempt = new AbortController();
  const cancel = () => attempt.abort();
  const showProgress = (progress: number) => held.showFile({ name: file.name, progress, cancel });
  showProgress(0);
  try {
    await whileSignedIn(held, () => uploadRecording(held, file, attempt.signal, showProgress));
    return await held.end(interrupts).then(
      () => true,
      () => false,
    );
  } catch (error) {
    if (attempt.signal.aborted) return false;
    throw error;
  } finally {
    held.showFile(undefined);
  }
}
