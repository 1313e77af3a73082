import { formatErrorCode, formatErrorMessage } from '../../../core/api/error-texts.ts';
import { ServiceError } from '../../../core/api/errors.ts';
import { StorageError } from './blob-storage.ts';

/** Texts for a refused append, by the error code of blob storage or the service. */
const errorMessages: Record<string, string> = {
  AuthenticationFailed: 'Failed to get upload URL. Please try again.',
  // Whoever has recorded into a team belonged to it.
  team_not_found: 'You no longer have access to this team.',
};

/** Why a recording waits, by the same codes, and what becomes of it meanwhile. */
const waits: Record<string, [reason: string, meanwhile: string]> = {
  unauthorized: ['You have been signed out.', 'Your recording is kept until you have signed in again.'],
  offline: [
    'Your recording can’t be uploaded right now.',
    'It is kept on this computer and will be sent as soon as possible.',
  ],
  DiskFull: [
    'Your recording can’t be stored right now, since Noterra’s disk is full.',
    'It is kept on this computer and will be sent once there is room.',
  ],
};

/** What becomes of a recording that the service refuses. */
const KEPT = 'Your recording is kept on this computer, and Noterra keeps trying to send it.';

/** What is said where the browser has no room for a recording either. */
export const ONLY_HERE = 'Only this window has your recording: please leave it open until all has been sent.';

/** Whether the member must sign in again. The recording is kept until then. */
export const isSessionOver = (error: unknown) => error instanceof ServiceError && error.status === 401;

/** Whether service or storage can't answer now. */
export const isOutage = (error: unknown) =>
  (error instanceof ServiceError || error instanceof StorageError) && (error.status ?? 500) >= 500;

/** Whether the address has expired or the blob is lost, so that a new address is needed. */
export const isOutdated = (error: unknown) =>
  error instanceof StorageError && (error.status === 403 || error.status === 404);

/** Whether the meeting has ended and its recording was discarded, as its owner prefers. */
export const isDiscarded = (error: unknown) =>
  error instanceof ServiceError && error.message === 'recording_discarded';

/** Whether an uploaded file can't be used: it is no recording, or somebody else has uploaded another file. */
export const isFileRefused = (error: unknown): boolean =>
  (error instanceof ServiceError && error.status === 422) ||
  (error instanceof StorageError && error.status === 409);

/** Text for a failed append. `isOnlyHere` says that nothing but the window keeps the sound. */
export function formatUploadError(error: unknown, isOnlyHere = false): string {
  const code = error instanceof Error ? error.message : '';
  const wait = waits[code] ?? (isOutage(error) ? waits.offline : undefined);
  const [reason, meanwhile] = wait ?? [errorMessages[code] ?? formatErrorMessage(error), KEPT];
  return `${reason} ${isOnlyHere ? ONLY_HERE : meanwhile}`;
}

/** Text for a file that isn't stored. Nobody but the member can send it again. */
export function formatFileError(error: unknown): string {
  const isDiskFull = error instanceof StorageError && error.message === 'DiskFull';
  if (isDiskFull) return 'Unable to upload file, since Noterra’s disk is full.';
  const reason = isOutage(error) ? formatErrorCode('no_connection') : formatErrorMessage(error);
  return `Unable to upload file. ${reason}`;
}

/** Text for a meeting that can't be ended yet, since pieces of its recording are still here. */
export const formatEndError = (error: unknown, isOnlyHere: boolean): string =>
  isOutage(error)
    ? `The meeting can’t be ended yet, since your recording can’t be uploaded right now. ${isOnlyHere ? ONLY_HERE : 'Please try again in a moment.'}`
    : formatUploadError(error, isOnlyHere);
