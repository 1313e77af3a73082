import { createStore } from 'zustand/vanilla';
import { isRefused, ServiceError } from '../../../core/api/errors.ts';
import { queryClient } from '../../../core/query-client.ts';
import { isLive } from '../../../meetings/meeting-states.ts';
import { finishMeeting, getMeetingStatus } from '../../../meetings/meetings.ts';
import type { ShowAlert } from '../../../ui/alerts.tsx';
import { formatErrorMessage } from '../../../ui/error-texts.ts';
import { Logger } from '../../../ui/logger.ts';
import { getUploadSourceUrl } from '../meeting-sources.ts';
import { appendBlock, createAppendBlob, getBlobLength, holdsData, StorageError } from './blob-storage.ts';
import {
  forgetSent,
  keepRun,
  listSentPieces,
  listUnsent,
  nextPieces,
  saveProgress,
  takeBack,
} from './kept-audio.ts';
import type { Piece, Progress, SentPiece } from './piece-stores.ts';

/** The recorder hands out a piece a second; an append holds ten of them. */
export const PIECE_MS = 1000;
const PIECES_PER_APPEND = 10;

const FIRST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 30_000;

/** Storage that dies may lose what it acknowledged just before. By then it has been started again. */
const CHECK_AFTER_MS = 65_000;

/** What people are told of a refused append, by the error code of blob storage or the service. */
const errorMessages: Record<string, string> = {
  AuthenticationFailed: 'Failed to get upload URL. Please try again.',
  unauthorized:
    'You have been signed out. Please sign in again in another tab, then end the recording here. It is kept until then.',
  offline:
    'Your recording can’t be uploaded right now. It is kept on this computer and will be sent as soon as possible.',
};

/** Told by itself; the recording is kept until the member has signed in again. */
const isSessionOver = (error: unknown) => error instanceof ServiceError && error.status === 401;

/** Service or storage can't answer now. */
const isOutage = (error: unknown) =>
  (error instanceof ServiceError || error instanceof StorageError) && (error.status ?? 500) >= 500;

/** The address has expired, or storage lost the blob. */
const isOutdated = (error: unknown) =>
  error instanceof StorageError && (error.status === 403 || error.status === 404);

/** The meeting ended without this page, and its owner keeps no sound that was worked on. */
const isDiscarded = (error: unknown) =>
  error instanceof ServiceError && error.message === 'recording_discarded';

/**
 * An uploaded file can't be used: it is no recording, or can't follow what was recorded before, or somebody else has
 * uploaded another one.
 */
export const isFileRefused = (error: unknown): boolean =>
  (error instanceof ServiceError && error.status === 422) ||
  (error instanceof StorageError && error.status === 409);

/** Words a failed append or file store. */
export function formatUploadError(error: unknown): string {
  const code = isOutage(error) ? 'offline' : error instanceof Error ? error.message : '';
  return errorMessages[code] ?? formatErrorMessage(error);
}

/** Words why a meeting can't be ended with all that was recorded. */
export const formatEndError = (error: unknown): string =>
  isOutage(error)
    ? 'The meeting can’t be ended yet, since your recording can’t be uploaded right now. Please try again in a moment.'
    : formatUploadError(error);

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

/** Where the pieces lie in the blob that are appended at a position, behind each other. */
function place(pieces: Piece[], start: number): SentPiece[] {
  const sentAt = Date.now();
  let position = start;
  return pieces.map((piece) => {
    const placed = { ...piece, position, sentAt };
    position += piece.data.byteLength;
    return placed;
  });
}

/**
 * Brings a meeting's recording to blob storage, in strict order and each piece once, whatever fails in
 * between. It belongs to no screen and goes on until everything has arrived.
 */
export class RecordingUpload {
  /** What keeps the sound on this computer, for as long as it does. */
  readonly state = createStore<{ trouble?: string }>(() => ({}));
  readonly #teamId: string;
  readonly #meetingId: string;
  #address?: string;
  #waiting = 0;
  /** How many pieces are worth an append. */
  #least = PIECES_PER_APPEND;
  #sending?: Promise<void>;
  #check?: ReturnType<typeof setTimeout>;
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
   * Without the network it is made later.
   */
  async open(): Promise<void> {
    try {
      await this.#renewAddress(true);
    } catch (error) {
      if (isRefused(error) && !isSessionOver(error)) throw error;
      this.#tellTrouble(error);
    }
  }

  /** Takes the pieces of one run of a recorder, in their order. */
  addRun(): (piece: Blob) => Promise<void> {
    this.#isOfThisPage = true;
    const keep = keepRun(this.#teamId, this.#meetingId);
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
        // Without waiting sound this was but a check, which can wait too.
        if (this.#waiting > 0 || isRefused(error)) this.#tellTrouble(error);
        // While the recording runs, its next pieces ask again.
        if (isRefused(error)) break;
        await pause(wait);
      }
    }
    this.#sending = undefined;
    this.#least = PIECES_PER_APPEND;
  }

  /** The page of the recording shows it by itself; another one tells once, until something arrives again. */
  #tellTrouble(error: unknown): void {
    const isGone = error instanceof ServiceError && error.status === 404;
    const isSilent = isSessionOver(error) || (this.#isOfThisPage ? isOutage(error) : isGone);
    const trouble = formatUploadError(error);
    if (!this.state.getState().trouble && !isSilent) this.#showAlert(trouble, 'error');
    this.state.setState({ trouble });
  }

  async #renewAddress(isStart = false): Promise<string> {
    const address = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'local', isStart);
    await createAppendBlob(address, 'audio/webm');
    this.#address = address;
    return address;
  }

  /** Sends a request to storage, and again with another address when the known one is of no use any more. */
  async #ask<Answer>(request: (address: string) => Promise<Answer>): Promise<Answer> {
    if (this.#address) {
      try {
        return await request(this.#address);
      } catch (error) {
        if (!isOutdated(error)) throw error;
      }
    }
    return request(await this.#renewAddress());
  }

  /** When the meeting ended before all had arrived, the service adds the rest to its recording now. */
  async #report(progress: Progress): Promise<void> {
    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId };
    const hasEnded = !isLive({ status: await getMeetingStatus(meeting) });
    if (hasEnded) await finishMeeting(meeting);
    await saveProgress({ ...progress, isUnreported: false });
    if (!hasEnded) return;
    this.#showAlert('The rest of your recording has arrived and was added to the meeting.', 'success');
    void queryClient.invalidateQueries({ queryKey: ['meeting-details', this.#teamId, this.#meetingId] });
    // A player goes on with what it plays; one that had nothing to play looks again.
    void queryClient.refetchQueries({
      queryKey: ['recording-url', this.#teamId, this.#meetingId],
      predicate: ({ state }) => state.status === 'error',
    });
  }

  /** Lets sound wait again that storage acknowledged and then lost. Says whether there was any. */
  async #takeBackLost(): Promise<boolean> {
    const sent = (await listSentPieces(this.#meetingId)).filter(({ data }) => data.byteLength > 0);
    if (sent.length === 0) return false;
    const length = await this.#ask(getBlobLength);
    let held = sent.findLastIndex(({ position, data }) => position + data.byteLength <= length) + 1;
    // Another device may have written in the place of what was lost.
    while (held > 0 && !(await this.#isHeld(sent[held - 1]))) held--;
    await takeBack(this.#meetingId, sent.slice(held));
    return held < sent.length;
  }

  async #isHeld(piece?: SentPiece): Promise<boolean> {
    return !piece || this.#ask((address) => holdsData(address, piece.data, piece.position));
  }

  /**
   * Once nothing waits: sees to it that storage has kept what it acknowledged, and that the service has heard of it.
   * Says whether something waits again.
   */
  async #settle(progress: Progress): Promise<boolean> {
    clearTimeout(this.#check);
    const hasLost = await this.#takeBackLost().catch((error) => {
      // Who gets no answer from there any more can do nothing about it.
      if (isOutdated(error) || (isRefused(error) && !isSessionOver(error))) return false;
      throw error;
    });
    if (hasLost) {
      await saveProgress({ teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true });
      return true;
    }
    // Forgets what has been there for long.
    await saveProgress(progress);
    if (progress.isUnreported) await this.#report(progress);
    this.state.setState({ trouble: undefined });
    const isYoung = (await listSentPieces(this.#meetingId)).length > 0;
    if (isYoung) this.#check = setTimeout(() => void this.keepSending(), CHECK_AFTER_MS);
    return false;
  }

  /** What the service hasn't heard yet gets a place of its own when the rest was discarded. */
  async #beginRest(): Promise<void> {
    const address = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'rest', false);
    await createAppendBlob(address, 'audio/webm');
    this.#address = address;
    await forgetSent(this.#meetingId);
    await saveProgress({ teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true });
  }

  /**
   * Appends the next pieces when there are at least `least`, and says whether to go on. One tab of the
   * browser at a time does this.
   */
  #appendNext(least: number): Promise<boolean> {
    return navigator.locks.request(`append ${this.#meetingId}`, async () => {
      try {
        return await this.#append(least);
      } catch (error) {
        if (!isDiscarded(error)) throw error;
        await this.#beginRest();
        return true;
      }
    });
  }

  async #append(least: number): Promise<boolean> {
    const { pieces, progress, isRunOver } = await nextPieces(this.#meetingId);
    this.#waiting = pieces.length;
    const [first] = pieces;
    if (!first) return least === 1 && progress !== undefined && this.#settle(progress);
    if (pieces.length < least && !isRunOver) return false;

    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true };
    // What does not continue the sound before it begins a file of its own, so that each can be told apart.
    const head = progress?.run === first.run ? [] : [first.head];
    const audio = new Blob([...head, ...pieces.map(({ data }) => data)]);
    const position = progress?.position ?? (await this.#ask(getBlobLength));
    const end = position + audio.size;
    const placed = place(pieces, position + (head[0]?.byteLength ?? 0));
    await saveProgress({ ...meeting, run: progress?.run, position, sending: pieces.length });
    try {
      await this.#ask((address) => appendBlock(address, audio, position));
    } catch (error) {
      if (!(error instanceof StorageError && error.status === 412)) throw error;
      // It may have arrived although its answer did not.
      if (!(await this.#isHeld(placed.findLast(({ data }) => data.byteLength > 0)))) {
        // Another device has written here meanwhile, or storage has lost the end.
        await this.#takeBackLost();
        await saveProgress(meeting);
        return true;
      }
    }
    await saveProgress({ ...meeting, run: first.run, position: end }, placed);
    this.state.setState({ trouble: undefined });
    this.#waiting = 0;
    return true;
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
