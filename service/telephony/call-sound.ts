import { meetings } from '../meetings/meetings.ts';
import { lengthOfSound } from '../recordings/look-at-recording.ts';
import { piecesOf } from '../recordings/recorded.ts';
import { callName, soundFolder, soundName } from '../recordings/recordings.ts';
import { continueSound } from '../recordings/sent-sound.ts';
import { beginningOf } from '../recordings/split-recording.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { type PhoneCall, phoneCalls } from './phone-calls.ts';

/** Time for which an ended call waits for the rest of its sound; a window that was closed sends none. */
const LONGEST_REST_MS = 30_000;

/** Seconds of a call's sound that have arrived. */
export async function measureSound({ files }: Service, callId: string): Promise<number> {
  const name = callName(callId);
  return (await files.size(name)) > 0 ? lengthOfSound(await files.locate(name)) : 0;
}

/** Does something with the files of a call's meeting, unless that was erased meanwhile. */
const withMeeting = (service: Service, meetingId: string, work: () => Promise<unknown>) =>
  onceThereIsRoom(() =>
    // No recording is discarded meanwhile.
    inTurn(meetingId, async () => {
      if (!service.store.get(meetings, meetingId)) return;
      await continueSound(service, meetingId);
      await work();
    }),
  );

/** Name that a call's sound has among what was recorded of its meeting. */
const nameIn = (meetingId: string, { $id, callTimestamp }: PhoneCall) =>
  soundName(meetingId, Date.parse(callTimestamp), $id);

/** Gives the sound of an ended call to its meeting. Once more, it changes nothing. */
export async function moveSound(service: Service, callId: string): Promise<void> {
  const { store, files } = service;
  const name = callName(callId);
  const call = store.get(phoneCalls, callId);
  const { meetingId } = call ?? {};
  if (call && meetingId && (await files.size(name)) > 0) {
    await withMeeting(service, meetingId, async () => {
      const beginning = beginningOf(piecesOf(await files.locate(name)));
      store.update(phoneCalls, callId, { soundHead: beginning.toString('base64') });
      await files.move(name, nameIn(meetingId, call));
    });
  }
  await files.remove(name);
}

/**
 * Adds a piece that comes after its call's sound was given to the meeting, as from a computer that was asleep. Where what came
 * before was heard and discarded since, it begins another file.
 */
export async function addLatePiece(
  service: Service,
  callId: string,
  piece: Uint8Array,
  start: number,
): Promise<void> {
  const { store, files } = service;
  const call = store.get(phoneCalls, callId);
  const { meetingId, soundHead = '' } = call ?? {};
  if (!call || !meetingId) return;
  await withMeeting(service, meetingId, async () => {
    const name = nameIn(meetingId, call);
    const head = Buffer.from(soundHead, 'base64');
    if (start === 0) await files.create(name);
    for (const file of await files.namesIn(soundFolder(meetingId))) {
      if (!file.startsWith(name)) continue;
      const from = Number(file.slice(name.length + 1));
      const place = from ? head.length + start - from : start;
      if (start >= from && (await files.append(file, piece, place))) return;
    }
    const rest = `${name}-${start}`;
    await files.create(rest);
    await files.append(rest, Buffer.concat([head, piece]), 0);
  });
}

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
