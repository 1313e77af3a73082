import { setTimeout as wait } from 'node:timers/promises';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { expectRecording, PieceFailure } from '../hearing/ears.ts';
import { heldMeetings } from '../meetings/held-meetings.ts';
import { meetings } from '../meetings/meetings.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { ModelFailure } from '../models/model-server.ts';
import { GrowingRecording } from '../recordings/growing-recording.ts';
import { callName, soundIdOf } from '../recordings/recordings.ts';
import { listSent } from '../recordings/sent-sound.ts';
import type { Service } from '../server/routing.ts';
import { BUILT_IN } from '../server/settings.ts';
import type { Heard } from '../transcripts/hear-recording.ts';
import { termsOf } from '../vocabulary/vocabulary.ts';
import { hearSound, NEEDED, recallSound } from './known-sound.ts';
import { whyUnheard } from './unheard.ts';

/** Pause between two looks for new sound of a meeting. */
const LOOK_MS = 5000;

/** Time after which a recorder that has sent nothing more is taken to have ended, if another one came after it. */
const ENDED_MS = 60_000;

/** Names of the files with a live meeting's sound. A call's sound joins the rest once the call is over. */
async function soundsOf({ files }: Service, { $id, activeSource }: Meeting): Promise<string[]> {
  const { type, sourceId } = activeSource ?? {};
  const isCall = type === 'phone' || type === 'telnyx';
  const recorded = (await listSent(files, $id)).filter(
    ({ source, size }) => source !== 'uploaded' && size > 0,
  );
  return [...recorded.map(({ name }) => name), ...(isCall && sourceId ? [callName(sourceId)] : [])];
}

const keptMeeting = ({ store }: Service, meetingId: string): Meeting | undefined => {
  const meeting = store.get(meetings, meetingId);
  return meeting?.deletionId ? undefined : meeting;
};

/** Whether a failure says nothing about the recording. */
const isPassing = (error: unknown, signal: AbortSignal) =>
  signal.aborted ||
  // A call has ended meanwhile, and its sound has joined the rest.
  (error instanceof Error && 'code' in error && error.code === 'ENOENT') ||
  (error instanceof ModelFailure && error.isPassing && !(error instanceof PieceFailure));

/** What ends the hearing of a live meeting. */
interface Ends {
  /** Once the meeting is over, its rest is heard. */
  over: AbortController;
  /** Others go on. */
  left: AbortController;
}

/** Sound that is heard while it grows. */
class GrowingSound {
  readonly #recording = new GrowingRecording();
  #isReadable = true;
  #heard?: Heard;
  /** Bytes of it when all of them were heard. */
  #size?: number;

  async hear(
    service: Service,
    meeting: Meeting,
    name: string,
    { isWhole, signal }: { isWhole: boolean; signal: AbortSignal },
  ) {
    const { store, files } = service;
    const file = {
      size: () => files.size(name),
      readPart: (start: number, end: number) => files.readPart(name, start, end),
    };
    if (!this.#isReadable || (await file.size()) === this.#size) return;
    const { size } = this.#recording;
    try {
      const arrived = await this.#recording.read(file, isWhole);
      if (!isWhole && this.#recording.size > size) expectRecording();
      if (!arrived) return;
      const ids = { meetingId: meeting.$id, id: soundIdOf(name) };
      const terms = termsOf(store, meeting.teamId);
      const sound = { ...arrived, ...ids, terms, signal };
      this.#heard ??= await recallSound(store, sound);
      await hearSound(store, sound, this.#heard, (heard) => {
        this.#heard = heard;
      });
      arrived.leaveBehind(this.#heard.until - NEEDED);
      if (isWhole) this.#size = this.#recording.size;
    } catch (error) {
      // The finished recording is heard in any case.
      this.#isReadable = isPassing(error, signal);
      if (!this.#isReadable) console.warn(`${name} can't be heard while it grows:`, error);
    }
  }
}

/** Hears a meeting while it goes on, so that little is left to hear at its end, and the rest while its file is written. */
async function hearLive(service: Service, meetingId: string, { over, left }: Ends): Promise<void> {
  const sounds = new Map<string, GrowingSound>();
  const { signal } = left;
  const pause = { signal: AbortSignal.any([over.signal, signal]), ref: false };
  for (let isOver = false; !isOver && !signal.aborted; ) {
    const meeting = keptMeeting(service, meetingId);
    if (!meeting) return;
    isOver = !isLive(meeting);
    const names = whyUnheard(service, meeting) ? [] : await soundsOf(service, meeting);
    await Promise.all(
      names.map(async (name) => {
        const id = soundIdOf(name);
        const sound = sounds.get(id) ?? new GrowingSound();
        sounds.set(id, sound);
        const age = Date.now() - (await service.files.changedAt(name));
        const isWhole = isOver || (name !== names.at(-1) && age > ENDED_MS);
        await sound.hear(service, meeting, name, { isWhole, signal });
      }),
    );
    if (!isOver) await wait(LOOK_MS, undefined, pause).catch(() => {});
  }
}

/** Live meetings that are being heard, by their ids. */
const underWay = new Map<string, Ends & { hearing: Promise<void> }>();

/** Begins to hear the live meetings that somebody holds, where the built-in model hears. */
export function hearLiveMeetings(service: Service): void {
  if (service.settings.speechModel !== BUILT_IN) return;
  for (const meetingId of heldMeetings()) {
    const meeting = underWay.has(meetingId) ? undefined : keptMeeting(service, meetingId);
    if (!meeting || !isLive(meeting)) continue;
    const ends = { over: new AbortController(), left: new AbortController() };
    const hearing = workForOwner(service.store, meetingId, () => hearLive(service, meetingId, ends))
      .catch(console.error)
      .finally(() => underWay.delete(meetingId));
    underWay.set(meetingId, { ...ends, hearing });
  }
}

/** Hears at once what is left of a meeting that has just ended. */
export const hearRest = (meetingId: string): void => underWay.get(meetingId)?.over.abort();

/** Leaves a meeting that has ended to whoever hears its finished file. */
export async function endLiveHearing(meetingId: string): Promise<void> {
  const ends = underWay.get(meetingId);
  ends?.left.abort();
  await ends?.hearing;
}
