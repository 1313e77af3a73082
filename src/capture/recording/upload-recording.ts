import { beginWorkHere } from '../../core/ongoing-work.ts';
import { Logger } from '../../ui/logger.ts';
import { getUploadSourceUrl, type HeldMeeting } from './meeting-sources.ts';
import { StorageError, storeFile } from './microphone/blob-storage.ts';
import { formatUploadError, isFileRefused } from './microphone/upload-errors.ts';

const NO_ADDRESS = 'An unexpected error has occured. We could not upload your data.';

/**
 * Stores a file as the meeting's recording. Rejects when it isn't stored, and tells the member why. A refused file
 * and an upload that was given up are left to the caller to tell.
 */
export async function uploadRecording(
  { teamId, meetingId, showAlert }: HeldMeeting,
  file: File,
  signal: AbortSignal,
  onProgress?: (share: number) => void,
): Promise<void> {
  const endWork = beginWorkHere();
  try {
    const address = await getUploadSourceUrl(teamId, meetingId, 'upload', false, file.type);
    signal.throwIfAborted();
    await storeFile(address, file, signal, onProgress);
  } catch (error) {
    if (!signal.aborted && !isFileRefused(error)) {
      Logger.error(error);
      showAlert(error instanceof StorageError ? formatUploadError(error) : NO_ADDRESS, 'error');
    }
    throw error;
  } finally {
    endWork();
  }
}
