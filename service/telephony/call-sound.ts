import { meetings } from '../meetings/meetings.ts';
import { lengthOfSound } from '../recordings/look-at-recording.ts';
import { piecesOf } from '../recordings/recorded.ts';
import { callName, recordingName } from '../recordings/recordings.ts';
import { continueSound } from '../recordings/sent-sound.ts';
import { beginningOf } from '../recordings/split-recording.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { phoneCalls } from './phone-calls.ts';

/** Time for which an ended call waits for the rest of its sound; a window that was closed sends none. */
const LONGEST_REST_MS = 30_000;

/** Seconds of a call's sound that have arrived. */
export async function measureSound({ files }: Service, callId: string): Promise<number> {
  const name = callName(callId);
  return (await files.size(name)) > 0 ? lengthOfSound(await files.locate(name)) : 0;
}

/**
 * Adds a call's sound from a byte on to its meeting's recording. This can be repeated at any time. It follows what came before,
 * or what was recorded beside the call, or what was heard and discarded since; the beginning of its file tells where it
 * belongs.
 */
async function addToMeeting(service: Service, callId: string, sound: Uint8Array, start: number) {
  const { store, files } = service;
  const { meetingId } = store.get(phoneCalls, callId) ?? {};
  if (!meetingId) return;
  await onceThereIsRoom(() =>
    // No recording is discarded meanwhile.
    inTurn(meetingId, async () => {
      // A meeting that was erased meanwhile leaves nothing behind.
      if (!store.get(meetings, meetingId)) return;
      await continueSound(service, meetingId);
      const name = recordingName(meetingId, 'local');
      await files.create(name);
      const end = start + sound.length;
      const { soundTo = 0, soundAt, soundHead } = store.get(phoneCalls, callId)!;
      if (end <= soundTo) return;
      if (soundAt !== undefined && (await files.append(name, sound, soundAt + start))) {
        store.update(phoneCalls, callId, { soundTo: end });
        return;
      }
      const head = start > 0 ? Buffer.from(soundHead ?? '', 'base64') : beginningOf(piecesOf(sound));
      const part = start > 0 ? Buffer.concat([head, sound]) : sound;
      for (let isThere = false; !isThere; ) {
        const place = await files.size(name);
        const known = { soundAt: place + part.length - end, soundHead: head.toString('base64') };
        store.update(phoneCalls, callId, known);
        await store.lasts();
        // A microphone beside the call may have been recorded at the same moment.
        isThere = await files.append(name, part, place);
      }
      store.update(phoneCalls, callId, { soundTo: end });
    }),
  );
}

/** Most bytes of a call that are moved at once. */
const MOST_AT_ONCE = 8 * 1024 * 1024;

/** Moves the sound of an ended call to its meeting's recording. It goes from here only once it stands there. */
export async function moveSound(service: Service, callId: string): Promise<void> {
  const { files } = service;
  const name = callName(callId);
  const size = await files.size(name);
  for (let start = 0; start < size; start += MOST_AT_ONCE) {
    await addToMeeting(service, callId, await files.readPart(name, start, start + MOST_AT_ONCE), start);
  }
  await files.remove(name);
}

/** Adds a piece that comes after its call's sound has joined the meeting's, as from a computer that was asleep. */
export const addLatePiece = addToMeeting;

/** Recording of one call, which its window sends piece by piece. */
export class CallSound {
  readonly #files: Service['files'];
  readonly #name: string;
  readonly #isWhole = Promise.withResolvers<void>();
  #stored: Promise<void> = Promise.resolve();
  /** Whether it takes no more, since what it has moves to the meeting's recording. */
  isOver = false;

  constructor({ files }: Pick<Service, 'files'>, callId: string) {
    this.#files = files;
    this.#name = callName(callId);
  }

  /**
   * Stores a piece that begins at this byte; without one, the recording is whole. Settles once it can't be lost any more: on a
   * full disk, pieces wait until there is room.
   */
  add(start: number, piece?: Buffer): Promise<void> {
    if (piece === undefined) {
      this.#isWhole.resolve();
      return this.#stored;
    }
    const adding = this.#stored.then(() => onceThereIsRoom(() => this.#write(start, piece)));
    this.#stored = adding.catch(() => {});
    return adding;
  }

  async #write(start: number, piece: Buffer): Promise<void> {
    await this.#files.create(this.#name);
    // A page that was opened before an update names no place: its pieces come in their order.
    const place = start >= 0 ? start : await this.#files.size(this.#name);
    if (!(await this.#files.append(this.#name, piece, place))) {
      throw new Error(`A piece before byte ${place} is missing.`);
    }
  }

  /** Settles once the recording is whole, or nothing more is to be expected of an ended call. */
  async awaitRest(): Promise<void> {
    const end = setTimeout(this.#isWhole.resolve, LONGEST_REST_MS).unref();
    await this.#isWhole.promise;
    clearTimeout(end);
    this.isOver = true;
    await this.#stored;
  }
}
