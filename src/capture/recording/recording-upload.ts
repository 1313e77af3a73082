import { ServiceError } from '../../core/api/errors.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { finishMeeting, getMeetingStatus } from '../../meetings/meetings.ts';
import type { ShowAlert } from '../../ui/alerts.tsx';
import { formatErrorMessage } from '../../ui/error-texts.ts';
import { Logger } from '../../ui/logger.ts';
import { appendBlock, createAppendBlob, getBlobLength, StorageError } from './blob-storage.ts';
import { getUploadSourceUrl } from './meeting-sources.ts';
import { keepRun, listUnsent, nextPieces, type Progress, saveProgress } from './unsent-audio.ts';

/** The recorder hands out a piece a second; an append holds ten of them. */
export const PIECE_MS = 1000;
const PIECES_PER_APPEND = 10;

/** A conversation doesn't wait for a slow network. */
const LONGEST_START_MS = 2000;

const FIRST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 30_000;

/** What people are told of a refused append, by the error code of blob storage or the service. */
const errorMessages: Record<string, string> = {
  AuthenticationFailed: 'Failed to get upload URL. Please try again.',
  unauthorized:
    'You have been signed out. Please sign in again in another tab, then end the recording here. It is kept until then.',
  offline:
    'Your recording can’t be uploaded right now. It is kept on this computer and will be sent as soon as possible.',
};

/** The service has said no, and will again. */
const isRefusal = (error: unknown) => error instanceof ServiceError && (error.status ?? 500) < 500;

/** The service can't use an uploaded file: it is no recording, or can't follow what was recorded before. */
export const isFileRefused = (error: unknown): error is ServiceError =>
  error instanceof ServiceError && error.status === 422;

/** Words a failed append or file store. */
export function formatUploadError(error: unknown): string {
  const hasNoAnswer = error instanceof ServiceError && error.status === undefined;
  const code = hasNoAnswer ? 'offline' : error instanceof Error ? error.message : '';
  return errorMessages[code] ?? formatErrorMessage(error);
}

/** Settles after the wait, or as soon as the browser is online again. */
function pause(milliseconds: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      removeEventListener('online', end);
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    addEventListener('online', end);
  });
}

/**
 * Brings a meeting's recording to blob storage, in strict order and each piece once, whatever fails in
 * between. It belongs to no screen and goes on until everything has arrived.
 */
export class RecordingUpload {
  readonly #teamId: string;
  readonly #meetingId: string;
  #address?: string;
  #waiting = 0;
  /** How many pieces are worth an append. */
  #least = PIECES_PER_APPEND;
  #sending?: Promise<void>;
  #isTroubled = false;
  /** An earlier page's recording may be of another member, or of a meeting that was deleted since. */
  #isOfThisPage = false;
  #showAlert: ShowAlert = () => {};

  constructor(teamId: string, meetingId: string) {
    this.#teamId = teamId;
    this.#meetingId = meetingId;
  }

  /** Has the member told what becomes of the recording, on whatever screen. */
  tellBy(showAlert: ShowAlert): void {
    this.#showAlert = showAlert;
  }

  /**
   * Makes the recording's place in storage; what it holds already is kept. Fails when the service refuses it.
   * Without the network it is made later: the recording can begin.
   */
  async open(): Promise<void> {
    this.#isTroubled = false;
    // By this entry a later page finds what this one may leave unsent.
    const { progress } = await nextPieces(this.#meetingId);
    if (!progress) await saveProgress({ teamId: this.#teamId, meetingId: this.#meetingId });
    const opened = this.#renewAddress(true).catch((error) => {
      if (isRefusal(error)) throw error;
      this.#tellTrouble(error);
    });
    await Promise.race([opened, new Promise((resolve) => setTimeout(resolve, LONGEST_START_MS))]);
  }

  /** Takes the pieces of one run of a recorder, in their order. */
  addRun(): (piece: Blob) => Promise<void> {
    this.#isOfThisPage = true;
    const keep = keepRun(this.#meetingId);
    return async (piece) => {
      await keep(piece);
      this.#waiting++;
      if (this.#waiting >= PIECES_PER_APPEND) void this.keepSending(PIECES_PER_APPEND);
    };
  }

  /** Sends what is left. Fails when it can't be sent now; it is kept then, and sent later or by another call. */
  async finish(): Promise<void> {
    try {
      while (await this.#appendNext(1));
    } catch (error) {
      void this.keepSending();
      throw error;
    }
  }

  /** Tries with growing waits until fewer than `least` pieces are left, or the service refuses them. */
  keepSending(least = 1): Promise<void> {
    this.#least = Math.min(this.#least, least);
    this.#sending ??= this.#send();
    return this.#sending;
  }

  async #send(): Promise<void> {
    for (let wait = FIRST_WAIT_MS; ; wait = Math.min(wait * 2, LONGEST_WAIT_MS)) {
      try {
        while (await this.#appendNext(this.#least));
        break;
      } catch (error) {
        Logger.error('An append to the recording failed:', error);
        this.#tellTrouble(error);
        // While the recording runs, its next pieces ask again.
        if (isRefusal(error)) break;
        await pause(wait);
      }
    }
    this.#sending = undefined;
    this.#least = PIECES_PER_APPEND;
  }

  /** Once, until something arrives again. */
  #tellTrouble(error: unknown): void {
    const status = error instanceof ServiceError ? error.status : undefined;
    // An ended session is told by itself.
    const isSilent = status === 401 || (status === 404 && !this.#isOfThisPage);
    if (!this.#isTroubled && !isSilent) this.#showAlert(formatUploadError(error), 'error');
    this.#isTroubled = true;
  }

  async #renewAddress(isStart = false): Promise<string> {
    const address = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'local', isStart);
    await createAppendBlob(address, 'audio/webm');
    this.#address = address;
    return address;
  }

  /** When the meeting ended before all had arrived, the service adds the rest to its recording now. */
  async #report(progress: Progress): Promise<void> {
    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId };
    const hasEnded = !isLive({ status: await getMeetingStatus(meeting) });
    if (hasEnded) await finishMeeting(meeting);
    await saveProgress({ ...progress, isUnreported: false });
    if (hasEnded)
      this.#showAlert('The rest of your recording has arrived and was added to the meeting.', 'success');
  }

  /**
   * Appends the next pieces when there are at least `least`, and says whether to go on. One tab of the
   * browser at a time does this. An append whose answer was lost is recognised by the blob's length.
   */
  #appendNext(least: number): Promise<boolean> {
    return navigator.locks.request(`append ${this.#meetingId}`, async () => {
      const { pieces, progress, isRunOver } = await nextPieces(this.#meetingId);
      this.#waiting = pieces.length;
      const [first] = pieces;
      if (!first && least === 1 && progress?.isUnreported) await this.#report(progress);
      if (!first || (pieces.length < least && !isRunOver)) return false;

      const isFresh = !this.#address;
      const address = this.#address ?? (await this.#renewAddress());
      const meeting = { teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true };
      // What does not continue the sound before it begins a file of its own, so that each can be told apart.
      const head = progress?.run === first.run ? [] : [first.head];
      const audio = new Blob([...head, ...pieces.map(({ data }) => data)]);
      const position = progress?.position ?? (await getBlobLength(address));
      const end = position + audio.size;
      await saveProgress({ ...meeting, run: progress?.run, position, sending: pieces.length });
      try {
        await appendBlock(address, audio, position);
      } catch (error) {
        const status = error instanceof StorageError ? error.status : undefined;
        if (status === 403 || status === 404) {
          // The address has expired, or storage lost the blob.
          this.#address = undefined;
          if (isFresh) throw error;
          return true;
        }
        if (status !== 412) throw error;
        const length = await getBlobLength(address);
        if (length !== end) {
          // Another device has written here meanwhile.
          await saveProgress({ ...meeting, position: length, sending: pieces.length });
          return true;
        }
      }
      await saveProgress({ ...meeting, run: first.run, position: end }, pieces);
      this.#isTroubled = false;
      this.#waiting = 0;
      return true;
    });
  }
}

const uploads = new Map<string, RecordingUpload>();

/** The one upload of a meeting's recording on this page. */
export function uploadOf(teamId: string, meetingId: string): RecordingUpload {
  const upload = uploads.get(meetingId) ?? new RecordingUpload(teamId, meetingId);
  uploads.set(meetingId, upload);
  return upload;
}

/** Sends what an earlier page left unsent, of whatever meeting. */
export async function resumeUploads(showAlert: ShowAlert): Promise<void> {
  for (const { teamId, meetingId } of await listUnsent()) {
    const upload = uploadOf(teamId, meetingId);
    upload.tellBy(showAlert);
    void upload.keepSending();
  }
}
