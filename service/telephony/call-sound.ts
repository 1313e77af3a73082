import { meetings } from '../meetings/meetings.ts';
import { lengthOfSound } from '../recordings/look-at-recording.ts';
import { recordingName, soundOfCall } from '../recordings/recordings.ts';
import { appendOnce, bringBackSent } from '../recordings/sent-sound.ts';
import type { DiskFile } from '../server/disk-file.ts';
import { LONGEST_BLOCK, onceStorageAnswers } from '../server/files.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';

/** Time for which an ended call waits for the rest of its sound; a window that was closed sends none. */
const LONGEST_REST_MS = 30_000;

/** Seconds of a call's sound that have arrived. */
export async function measureSound(service: Service, callId: string): Promise<number> {
  const sound = soundOfCall(service, callId);
  return (await sound.size()) > 0 ? lengthOfSound(await sound.read()) : 0;
}

/**
 * Moves the sound of an ended call to its meeting's recording. It can be done again at any time: the sound goes from here
 * only once storage has it on its disk.
 */
export async function moveSound(service: Service, callId: string, meetingId: string): Promise<void> {
  const sound = soundOfCall(service, callId);
  // A meeting that was erased meanwhile leaves nothing behind.
  const isNeeded = service.store.get(meetings, meetingId) && (await sound.size()) > 0;
  const bytes = isNeeded ? await sound.read() : Buffer.alloc(0);
  for (let start = 0; start < bytes.length; start += LONGEST_BLOCK) {
    const block = bytes.subarray(start, start + LONGEST_BLOCK);
    // No recording is discarded meanwhile.
    await onceStorageAnswers(() =>
      inTurn(meetingId, async () => {
        await bringBackSent(service, meetingId);
        await appendOnce(service.files, recordingName(meetingId, 'local'), block);
      }),
    );
  }
  await sound.remove();
}

/** Recording of one call, which its window sends piece by piece. */
export class CallSound {
  readonly #sound: DiskFile;
  readonly #isWhole = Promise.withResolvers<void>();
  #stored: Promise<void> = Promise.resolve();

  constructor(service: Pick<Service, 'settings'>, callId: string) {
    this.#sound = soundOfCall(service, callId);
  }

  /** Stores a piece that begins at this byte; without one, the recording is whole. Settles once it can't be lost any more. */
  add(start: number, piece?: Buffer): Promise<void> {
    if (piece === undefined) {
      this.#isWhole.resolve();
      return this.#stored;
    }
    const adding = this.#stored.then(async () => {
      // A page that was opened before an update names no place: its pieces come in their order.
      await this.#sound.write(piece, start >= 0 ? start : await this.#sound.size());
    });
    this.#stored = adding.catch(() => {});
    return adding;
  }

  /** Settles once the recording is whole, or nothing more is to be expected of an ended call. */
  async awaitRest(): Promise<void> {
    const end = setTimeout(this.#isWhole.resolve, LONGEST_REST_MS).unref();
    await this.#isWhole.promise;
    clearTimeout(end);
    await this.#stored;
  }
}
