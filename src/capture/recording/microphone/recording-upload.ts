import { createStore } from 'zustand/vanilla';
import { isFinal, isForbidden, isOutsideTeam, isRefused } from '../../../core/api/errors.ts';
import { beforeLogout } from '../../../core/logout.ts';
import { queryClient } from '../../../core/query-client.ts';
import { meetingDetailsQuery } from '../../../meetings/meeting-details.ts';
import { isLive } from '../../../meetings/meeting-states.ts';
import { finishMeeting, getMeetingStatus } from '../../../meetings/meetings.ts';
import { recordingUrlQuery } from '../../../meetings/recordings.ts';
import type { ShowAlert } from '../../../ui/alerts.tsx';
import { Logger } from '../../../ui/logger.ts';
import { getUploadSourceUrl } from '../meeting-sources.ts';
import { appendBlock, createAppendBlob, getBlobLength, holdsData, StorageError } from './blob-storage.ts';
import { isOnlyHere, keepRun, listUnsent, nextPieces, saveProgress } from './kept-audio.ts';
import type { Progress } from './piece-database.ts';
import { formatUploadError, isDiscarded, isOutage, isOutdated, isSessionOver } from './upload-errors.ts';

/** Length of a piece. Each is sent at once, since people close a page without ending their recording. */
export const PIECE_MS = 1000;

/**
 * Time after which another address is asked for while the known one still works. A member who is suspended gets no other, and
 * needs some time with the last one.
 */
const ADDRESS_AGE_MS = 5 * 60_000;

const FIRST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 30_000;

/** Waits for some time, or until the browser is online again. */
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
 * Upload of a meeting's recording to blob storage, in order and each piece once. It belongs to no screen and goes on
 * until everything has arrived.
 */
export class RecordingUpload {
  /** Reason why sound can't be sent now, for the page of the recording to show. */
  readonly state = createStore<{ trouble?: string }>(() => ({}));
  readonly #teamId: string;
  readonly #meetingId: string;
  #address?: string;
  /** Time at which an address was last asked for. */
  #askedAt = 0;
  #waiting = 0;
  /** Whether the recording is over, so that the service is to be asked to add what came after the meeting's end. */
  #isOver = false;
  #sending?: Promise<void>;
  /** Whether something was added while it was looked for the last time. */
  #isMore = false;
  /** Why sound can't be sent now. */
  #problem?: unknown;
  #hasSent = false;
  /** Whether this page recorded. Otherwise the sound may be of another member or a deleted meeting. */
  #isOfThisPage = false;
  #showAlert: ShowAlert = () => {};

  constructor(teamId: string, meetingId: string) {
    this.#teamId = teamId;
    this.#meetingId = meetingId;
  }

  /** Sets the way in which the member is told what becomes of the recording, on any screen. */
  tellBy(showAlert: ShowAlert): void {
    this.#showAlert = showAlert;
  }

  /**
   * Makes the blob; an existing one keeps its content. Rejects when the service refuses it. Without a network the blob
   * is made later.
   */
  async open(): Promise<void> {
    try {
      await this.#renewAddress(true);
    } catch (error) {
      if (isRefused(error) && !isSessionOver(error)) throw error;
      this.#tellTrouble(error);
    }
  }

  /** Whether closing the window would take some of the recording with it. */
  get isOnlyHere(): boolean {
    return isOnlyHere(this.#meetingId);
  }

  /** Begins a run of the recorder. Returns the function that takes its pieces, in their order. */
  addRun(): (piece: Blob) => Promise<void> {
    this.#isOfThisPage = true;
    const keep = keepRun(this.#teamId, this.#meetingId);
    return async (piece) => {
      await keep(piece);
      // There may be no room for it but in this window.
      this.#showProblem();
      void this.#keepSending(false);
    };
  }

  /** Sends all waiting pieces. Rejects when they can't be sent now, and goes on trying. */
  async finish(): Promise<void> {
    try {
      while (await this.#appendNext(true));
    } catch (error) {
      void this.keepSending();
      throw error;
    }
  }

  /** Sends with growing pauses until nothing is left, or the service refuses it. */
  keepSending = (): Promise<void> => this.#keepSending(true);

  #keepSending(isOver: boolean): Promise<void> {
    this.#isOver ||= isOver;
    this.#isMore = true;
    this.#sending ??= this.#send();
    return this.#sending;
  }

  async #send(): Promise<void> {
    for (let wait = FIRST_WAIT_MS; ; wait = Math.min(wait * 2, LONGEST_WAIT_MS)) {
      try {
        while (this.#isMore) {
          this.#isMore = false;
          while (await this.#appendNext(this.#isOver));
        }
        break;
      } catch (error) {
        Logger.error('An append to the recording failed:', error);
        // Without waiting pieces only a report has failed, which nobody needs to know.
        if (this.#waiting > 0 || (isRefused(error) && !isForbidden(error))) this.#tellTrouble(error);
        // A running recording goes on trying: its member may sign in again.
        if (isRefused(error) && this.#isOver) break;
        this.#isMore = true;
        await pause(wait);
      }
    }
    this.#sending = undefined;
    this.#isOver = false;
  }

  /**
   * Shows the trouble on the recording's page. Other pages get one alert, until something arrives again. The page itself
   * tells of a member's access that has ended.
   */
  #tellTrouble(error: unknown): void {
    const isSilent =
      isSessionOver(error) || isOutsideTeam(error) || (this.#isOfThisPage ? isOutage(error) : isFinal(error));
    const isTold = this.#problem !== undefined;
    this.#problem = error;
    this.#showProblem();
    const { trouble } = this.state.getState();
    if (!isTold && !isSilent && trouble) this.#showAlert(trouble, 'error');
  }

  #showProblem(): void {
    const trouble =
      this.#problem === undefined ? undefined : formatUploadError(this.#problem, this.isOnlyHere);
    if (trouble !== this.state.getState().trouble) this.state.setState({ trouble });
  }

  #hasNoProblem(): void {
    this.#problem = undefined;
    this.#showProblem();
  }

  async #renewAddress(isStart = false): Promise<string> {
    this.#askedAt = Date.now();
    const address = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'local', isStart);
    await createAppendBlob(address, 'audio/webm');
    this.#address = address;
    return address;
  }

  /**
   * Sends a request to storage, and once more with a new address when the known one is outdated or can't be reached, since a
   * service that was started anew may have moved. The known one stays: a member who was suspended meanwhile gets no other.
   */
  async #ask<Answer>(request: (address: string) => Promise<Answer>): Promise<Answer> {
    if (this.#address) {
      if (Date.now() > this.#askedAt + ADDRESS_AGE_MS) await this.#renewAddress().catch(() => {});
      try {
        return await request(this.#address);
      } catch (error) {
        if (!isOutdated(error) && !isOutage(error)) throw error;
      }
    }
    return request(await this.#renewAddress());
  }

  /** Has the service add late pieces to the recording of a meeting that has ended. */
  async #report(progress: Progress): Promise<void> {
    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId };
    const hasEnded = !isLive({ status: await getMeetingStatus(meeting) });
    if (hasEnded) await finishMeeting(meeting);
    await saveProgress({ ...progress, isUnreported: false });
    if (!hasEnded) return;
    // The page that recorded it may have sent everything before it was closed.
    if (this.#hasSent) {
      this.#showAlert('The rest of a recording has arrived and was added to its meeting.', 'success');
    }
    void queryClient.invalidateQueries({
      queryKey: meetingDetailsQuery(this.#teamId, this.#meetingId).queryKey,
    });
    // A player keeps its address, so that it plays on. One that had nothing to play asks again.
    void queryClient.refetchQueries({
      queryKey: recordingUrlQuery(meeting).queryKey,
      predicate: ({ state }) => state.status === 'error',
    });
  }

  /** Starts a new blob for late sound when the earlier recording was discarded. */
  async #beginRest(): Promise<void> {
    const address = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'rest', false);
    await createAppendBlob(address, 'audio/webm');
    this.#address = address;
    await saveProgress({ teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true });
  }

  /** Appends the next pieces. Returns whether to go on. One tab of the browser does this at a time. */
  #appendNext(isOver: boolean): Promise<boolean> {
    return navigator.locks.request(`append ${this.#meetingId}`, async () => {
      try {
        return await this.#append(isOver);
      } catch (error) {
        if (!isDiscarded(error)) throw error;
        await this.#beginRest();
        return true;
      }
    });
  }

  async #append(isOver: boolean): Promise<boolean> {
    const { pieces, progress } = await nextPieces(this.#teamId, this.#meetingId);
    this.#waiting = pieces.length;
    const [first] = pieces;
    if (!first) {
      if (isOver && progress?.isUnreported) await this.#report(progress);
      this.#hasNoProblem();
      return false;
    }

    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId, isUnreported: true };
    // Each run begins with its file's head, so that the service can tell the runs apart.
    const head = progress?.run === first.run ? [] : [first.head];
    const audio = new Blob([...head, ...pieces.map(({ data }) => data)]);
    const position = progress?.position ?? (await this.#ask(getBlobLength));
    const end = position + audio.size;
    await saveProgress({ ...meeting, run: progress?.run, position, sending: pieces.length });
    try {
      await this.#ask((address) => appendBlock(address, audio, position));
    } catch (error) {
      if (!(error instanceof StorageError && error.status === 412)) throw error;
      // It may have arrived although its answer did not. Otherwise another device has written there.
      const data = await audio.arrayBuffer();
      if (!(await this.#ask((address) => holdsData(address, data, position)))) {
        await saveProgress(meeting);
        return true;
      }
    }
    await saveProgress({ ...meeting, run: first.run, position: end }, pieces);
    this.#hasSent = true;
    this.#hasNoProblem();
    this.#waiting = 0;
    return true;
  }
}

const uploads = new Map<string, RecordingUpload>();

/** The meeting's upload, the same for all callers on this page. */
export function uploadOf(teamId: string, meetingId: string): RecordingUpload {
  const upload = uploads.get(meetingId) ?? new RecordingUpload(teamId, meetingId);
  uploads.set(meetingId, upload);
  return upload;
}

beforeLogout(() => Promise.all([...uploads.values()].map((upload) => upload.finish())));

/** Sends the pieces that earlier pages left unsent, of all meetings. */
export async function resumeUploads(showAlert: ShowAlert): Promise<void> {
  for (const { teamId, meetingId } of await listUnsent()) {
    const upload = uploadOf(teamId, meetingId);
    upload.tellBy(showAlert);
    void upload.keepSending();
  }
}
