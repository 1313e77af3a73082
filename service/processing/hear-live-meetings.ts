import { setTimeout as wait } from 'node:timers/promises';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { expectRecording, PieceFailure } from '../hearing/ears.ts';
import { hearNew } from '../hearing/listen.ts';
import { heldMeetings } from '../meetings/held-meetings.ts';
import { meetings } from '../meetings/meetings.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { ModelFailure } from '../models/model-server.ts';
import { type GrowingFile, GrowingRecording } from '../recordings/growing-recording.ts';
import { callName } from '../recordings/recordings.ts';
import { listSent } from '../recordings/sent-sound.ts';
import type { Service } from '../server/routing.ts';
import { BUILT_IN } from '../server/settings.ts';
import type { Heard } from '../transcripts/hear-recording.ts';
import { termsOf } from '../vocabulary/vocabulary.ts';
import { NEEDED, recallHeard, rememberHeard } from './known-sound.ts';
import { whyUnheard } from './unheard.ts';

/** Pause between two looks for new sound of a meeting. */
const LOOK_MS = 5000;

/** Files with a live meeting's sound, in their order. A call's sound joins the rest once the call is over. */
async function soundOf({ files }: Service, { $id, activeSource }: Meeting): Promise<GrowingFile[]> {
  const growing = (name: string): GrowingFile => ({
    size: () => files.size(name),
    readPart: (start, end) => files.readPart(name, start, end),
  });
  const { type, sourceId } = activeSource ?? {};
  const isCall = type === 'phone' || type === 'telnyx';
  const sent = (await listSent(files, $id)).filter(({ source }) => source !== 'uploaded');
  const names = [...sent.map(({ name }) => name), ...(isCall && sourceId ? [callName(sourceId)] : [])];
  return names.map(growing);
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

/** Hears a meeting while it goes on, so that little is left to hear at its end, and the rest while its file is written. */
async function hearLive(service: Service, meetingId: string, { over, left }: Ends): Promise<void> {
  const { store } = service;
  const recording = new GrowingRecording();
  let heard: Heard | undefined;
  let isReadable = true;
  const { signal } = left;
  const pause = { signal: AbortSignal.any([over.signal, signal]), ref: false };
  for (let isOver = false; !isOver && !signal.aborted; ) {
    const meeting = keptMeeting(service, meetingId);
    if (!meeting) return;
    isOver = !isLive(meeting);
    const { size } = recording;
    try {
      const arrived =
        isReadable && !whyUnheard(service, meeting)
          ? await recording.read(await soundOf(service, meeting), isOver)
          : undefined;
      if (!isOver && recording.size > size) expectRecording();
      if (arrived) {
        heard ??= await recallHeard(store, meetingId, arrived);
        const terms = termsOf(store, meeting.teamId);
        await hearNew({ ...arrived, terms, signal }, heard, async (now) => {
          await rememberHeard(store, meetingId, arrived, now);
          heard = now;
        });
        arrived.leaveBehind(heard.until - NEEDED);
      }
    } catch (error) {
      // The finished recording is heard in any case.
      isReadable = isPassing(error, signal);
      if (!isReadable) console.warn(`Meeting ${meetingId} can't be heard while it goes on:`, error);
    }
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
