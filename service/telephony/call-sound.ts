import { setTimeout as wait } from 'node:timers/promises';
import { lengthOfSound } from '../recordings/look-at-recording.ts';
import { callRecordingName, recordingName } from '../recordings/recordings.ts';
import { onceStorageAnswers } from '../server/files.ts';
import type { Service } from '../server/routing.ts';

/** Time for which an ended call waits for the rest of its sound; a window that was closed sends none. */
const LONGEST_REST_MS = 3000;

/** Seconds of a call's sound that have arrived. */
export const measureSound = ({ files }: Pick<Service, 'files'>, callId: string): Promise<number> =>
  onceStorageAnswers(async () => {
    const file = callRecordingName(callId);
    return (await files.exists(file)) ? lengthOfSound(await files.read(file)) : 0;
  });

/** Adds the sound of an ended call to its meeting's recording. Says whether there was any. */
export async function keepSound(
  { files }: Pick<Service, 'files'>,
  callId: string,
  meetingId: string,
): Promise<boolean> {
  const file = callRecordingName(callId);
  return onceStorageAnswers(async () => {
    if (!(await files.exists(file))) return false;
    await files.append(recordingName(meetingId, 'local'), await files.read(file));
    await files.remove(file);
    return true;
  });
}

/** Recording of one call, which its window sends piece by piece. */
export class CallSound {
  readonly #service: Pick<Service, 'files'>;
  readonly #callId: string;
  readonly #isWhole = Promise.withResolvers<void>();
  #stored: Promise<void> = Promise.resolve();
  #kept?: Promise<boolean>;

  constructor(service: Pick<Service, 'files'>, callId: string) {
    this.#service = service;
    this.#callId = callId;
  }

  /** Stores a piece; without one, the recording is whole. */
  add(piece?: Buffer): void {
    if (piece === undefined) {
      this.#isWhole.resolve();
      return;
    }
    const { files } = this.#service;
    const store = () => onceStorageAnswers(() => files.append(callRecordingName(this.#callId), piece));
    this.#stored = this.#stored.then(store).catch(console.error);
  }

  /** Settles once all pieces that have come are stored. */
  get isStored(): Promise<void> {
    return this.#stored;
  }

  /** Adds the recording to the meeting's once it is whole. Later calls wait for the same. */
  keepIn(meetingId: string): Promise<boolean> {
    this.#kept ??= (async () => {
      await Promise.race([this.#isWhole.promise, wait(LONGEST_REST_MS, undefined, { ref: false })]);
      await this.#stored;
      return keepSound(this.#service, this.#callId, meetingId);
    })();
    return this.#kept;
  }
}
