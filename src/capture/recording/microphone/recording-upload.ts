import { createStore } from 'zustand/vanilla';
import { isFinal, isOutsideTeam, isRefused } from '../../../core/api/errors.ts';
import { beforeLogout } from '../../../core/logout.ts';
import { queryClient } from '../../../core/query-client.ts';
import { meetingDetailsQuery } from '../../../meetings/meeting-details.ts';
import { isLive } from '../../../meetings/meeting-states.ts';
import { finishMeeting, getMeetingStatus } from '../../../meetings/meetings.ts';
import { recordingUrlQuery } from '../../../meetings/recordings.ts';
import type { ShowAlert } from '../../../ui/alerts.tsx';
import { Logger } from '../../../ui/logger.ts';
import { getUploadSourceUrl } from '../meeting-sources.ts';
import { appendBlock, getBlobLength, StorageError } from './blob-storage.ts';
import { isOnlyHere, keepRun, listUnsent, nextPieces, saveProgress } from './kept-audio.ts';
import type { Piece, Progress } from './piece-database.ts';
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

const joinSound = (pieces: Piece[], head?: ArrayBuffer) =>
  new Blob([...(head ? [head] : []), ...pieces.map(({ data }) => data)]);

/** Whether a file ends elsewhere than where something was to be appended, or is gone. */
const isElsewhere = (error: unknown) =>
  error instanceof StorageError && (error.status === 412 || error.status === 404);

/**
 * Upload of a meeting's recording to blob storage, each run of the recorder to a file of its own. It belongs to no screen and
 * goes on until everything has arrived, whatever the service answers meanwhile.
 */
export class RecordingUpload {
  /** Reason why sound can't be sent now, for the page of the recording to show. */
  readonly state = createStore<{ trouble?: string }>(() => ({}));
  readonly #teamId: string;
  readonly #meetingId: string;
  /** Address of the file to which sound was sent last, and the time at which one was last asked for. */
  #address?: { file?: string; url: string };
  #askedAt = 0;
  /** Run that is being recorded, or comes next. */
  #run = crypto.randomUUID();
  #isBegun = false;
  /** Files in which runs go on whose own file was lost, and the bytes of sound before them. */
  readonly #rests = new Map<string, { file: string; from: number }>();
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
   * Tells the service that somebody records now. The recording goes on whatever it answers, and is sent later. Runs are joined in
   * the order in which the service hears of them, so that one which still waits comes first.
   */
  async open(): Promise<void> {
    const run = this.#run;
    try {
      const { pieces } = await nextPieces(this.#teamId, this.#meetingId);
      if (pieces.every((piece) => piece.run === run)) await this.#renewAddress(run);
    } catch (error) {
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
    if (this.#isBegun) this.#run = crypto.randomUUID();
    this.#isBegun = true;
    const keep = keepRun(this.#teamId, this.#meetingId, this.#run);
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

  /** Sends with growing pauses until nothing is left. */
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
        // Without waiting pieces only a report has failed, which nobody needs to know, and a later page repeats.
        if (this.#waiting > 0) this.#tellTrouble(error);
        else if (isRefused(error)) break;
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

  async #renewAddress(file: string | undefined): Promise<string> {
    this.#askedAt = Date.now();
    const url = await getUploadSourceUrl(this.#teamId, this.#meetingId, 'local', file !== undefined, file);
    this.#address = { file, url };
    return url;
  }

  /**
   * Sends a request to storage, and once more with a new address when the known one is outdated or can't be reached, since a
   * service that was started anew may have moved. The known one stays: a member who was suspended meanwhile gets no other.
   */
  async #ask<Answer>(
    file: string | undefined,
    request: (address: string) => Promise<Answer>,
  ): Promise<Answer> {
    if (this.#address && this.#address.file === file) {
      if (Date.now() > this.#askedAt + ADDRESS_AGE_MS) await this.#renewAddress(file).catch(() => {});
      try {
        return await request(this.#address.url);
      } catch (error) {
        if (!isOutdated(error) && !isOutage(error)) throw error;
      }
    }
    return request(await this.#renewAddress(file));
  }

  /** Has the service add late pieces to the recording of a meeting that has ended. */
  async #report(): Promise<void> {
    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId };
    const hasEnded = !isLive({ status: await getMeetingStatus(meeting) });
    if (hasEnded) await finishMeeting(meeting);
    await saveProgress({ ...meeting, isUnreported: false });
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

  /** Appends the next pieces. Returns whether to go on. One tab of the browser does this at a time. */
  #appendNext(isOver: boolean): Promise<boolean> {
    return navigator.locks.request(`append ${this.#meetingId}`, () => this.#append(isOver));
  }

  async #append(isOver: boolean): Promise<boolean> {
    const { pieces, progress } = await nextPieces(this.#teamId, this.#meetingId);
    this.#waiting = pieces.length;
    const [first] = pieces;
    if (!first) {
      if (isOver && progress?.isUnreported) await this.#report();
      this.#hasNoProblem();
      return false;
    }
    const change = await (first.start === undefined
      ? this.#storeFormer(first, pieces, progress)
      : this.#store(first, first.start, pieces));
    const meeting = { teamId: this.#teamId, meetingId: this.#meetingId };
    await saveProgress({ ...meeting, ...change, isUnreported: true }, pieces);
    this.#hasSent = true;
    this.#hasNoProblem();
    this.#waiting = 0;
    return true;
  }

  /** Stores pieces in the file of their run, or in another one where that was lost, or heard and discarded. */
  async #store({ run, head }: Piece, start: number, pieces: Piece[]): Promise<void> {
    const { file, from } = this.#rests.get(run) ?? { file: run, from: 0 };
    const isBeginning = start === from;
    const sound = joinSound(pieces, isBeginning ? head : undefined);
    const position = isBeginning ? 0 : head.byteLength + start - from;
    if (await this.#put(file, sound, position)) return;
    const rest = { file: `${run}-${start}`, from: start };
    await this.#begin(rest.file, pieces, head);
    this.#rests.set(run, rest);
  }

  /** Stores pieces as the beginning of a file. */
  async #begin(file: string, pieces: Piece[], head: ArrayBuffer): Promise<void> {
    // The pieces are forgotten once they are stored.
    if (!(await this.#put(file, joinSound(pieces, head), 0))) throw new StorageError('lost');
  }

  /**
   * Stores pieces that a page from before an update has left. They go on in the one file of such pages, unless others have
   * written there since.
   */
  async #storeFormer(
    { run, head, number }: Piece,
    pieces: Piece[],
    progress?: Progress,
  ): Promise<Partial<Progress>> {
    const { position } = progress ?? {};
    if (position !== undefined) {
      const sound = joinSound(pieces, progress?.run === run ? undefined : head);
      try {
        // What has arrived already, although its answer was lost, stands there only once.
        await this.#ask(undefined, (address) => appendBlock(address, sound, position));
        return { run, position: position + sound.size };
      } catch (error) {
        if (!isElsewhere(error) && !isDiscarded(error)) throw error;
      }
    }
    await this.#begin(`${run}-${number}`, pieces, head);
    return { position: undefined };
  }

  /**
   * Stores sound from a byte of a file on. A lost answer does no harm: the file's length tells what has arrived. Returns false
   * where the file lacks what came before.
   */
  async #put(file: string, sound: Blob, position: number): Promise<boolean> {
    try {
      await this.#ask(file, (address) => appendBlock(address, sound, position));
      return true;
    } catch (error) {
      if (!isElsewhere(error)) throw error;
      const arrived = (await this.#ask(file, getBlobLength)) - position;
      // The file is as it was, so that something else has refused the sound. In another file, it could come twice.
      if (arrived === 0) throw error;
      if (arrived < 0) return false;
      return arrived >= sound.size || this.#put(file, sound.slice(arrived), position + arrived);
    }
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
