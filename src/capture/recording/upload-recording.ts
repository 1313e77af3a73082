import type { ErrorCode } from '../../core/api/error-texts.ts';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { isStillThere } from '../../ui/chosen-file.ts';
import type { HeldMeeting } from './held-meeting.ts';
import { getUploadSourceUrl } from './meeting-sources.ts';
import { storeFile } from './microphone/blob-storage.ts';
import { whileSignedIn } from './send-rest.ts';

/** Error code that tells why a file can't be the meeting's recording; undefined for a recording. */
export async function findFileProblem(file: File): Promise<ErrorCode | undefined> {
  if (file.size === 0) return 'recording_empty';
  const { isRecording } = await import('./recording-file.ts');
  if (await isRecording(file)) return undefined;
  return (await isStillThere(file)) ? 'recording_unreadable' : 'file_moved';
}

/** Stores a file as the meeting's recording. Rejects when it isn't stored. */
async function uploadRecording(
  { teamId, meetingId }: HeldMeeting,
  file: File,
  signal: AbortSignal,
  onProgress: (share: number) => void,
): Promise<void> {
  const endWork = beginWorkHere();
  try {
    const address = await getUploadSourceUrl(teamId, meetingId, 'upload', false);
    signal.throwIfAborted();
    await storeFile(address, file, signal, onProgress);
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
