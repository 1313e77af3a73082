import { setTimeout as wait } from 'node:timers/promises';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { PieceFailure } from '../hearing/ears.ts';
import { hearNew } from '../hearing/listen.ts';
import { meetings } from '../meetings/meetings.ts';
import { openedPages } from '../meetings/open-pages.ts';
import { type GrowingFile, GrowingRecording } from '../recordings/growing-recording.ts';
import { recordingName, soundOfCall } from '../recordings/recordings.ts';
import { isOfStorage } from '../server/files.ts';
import type { Service } from '../server/routing.ts';
import { BUILT_IN } from '../server/settings.ts';
import type { Heard } from '../writing/hear-recording.ts';
import { ModelFailure } from '../writing/model-server.ts';
import { NEEDED, recallHeard, rememberHeard } from './known-sound.ts';
import { whyUnheard } from './unheard.ts';

/** Pause between two looks for new sound of a meeting. */
const LOOK_MS = 20_000;

/** Files with a live meeting's sound, in their order. A call's sound joins the rest once the call is over. */
function soundOf(service: Service, { $id, activeSource }: Meeting): GrowingFile[] {
  const { files } = service;
  const name = recordingName($id, 'local');
  const recorded: GrowingFile = {
    size: () => files.size(name),
    readPart: (start, end) => files.readPart(name, start, end),
  };
  const { type, sourceId } = activeSource ?? {};
  const isCall = type === 'phone' || type === 'telnyx';
  return [recorded, ...(isCall && sourceId ? [soundOfCall(service, sourceId)] : [])];
}

const liveMeeting = ({ store }: Service, meetingId: string): Meeting | undefined => {
  const meeting = store.get(meetings, meetingId);
  return meeting && isLive(meeting) && !meeting.deletionId ? meeting : undefined;
};

/** Whether a failure says nothing about the recording. */
const isPassing = (error: unknown, signal: AbortSignal) =>
  signal.aborted ||
  isOfStorage(error) ||
  // A call has ended meanwhile, and its sound has joined the rest.
  (error instanceof Error && 'code' in error && error.code === 'ENOENT') ||
  (error instanceof ModelFailure && error.isPassing && !(error instanceof PieceFailure));

/** Hears a meeting while it goes on, so that little is left to hear at its end. */
async function hearLive(service: Service, meetingId: string, signal: AbortSignal): Promise<void> {
  const { store } = service;
  const recording = new GrowingRecording();
  let heard: Heard | undefined;
  let isReadable = true;
  while (!signal.aborted) {
    const meeting = liveMeeting(service, meetingId);
    if (!meeting) return;
    try {
      const arrived =
        isReadable && !whyUnheard(service, meeting)
          ? await recording.read(soundOf(service, meeting))
          : undefined;
      if (arrived) {
        heard ??= await recallHeard(store, meetingId, arrived);
        await hearNew({ ...arrived, signal }, heard, async (now) => {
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
    await wait(LOOK_MS, undefined, { signal, ref: false }).catch(() => {});
  }
}

/** Live meetings that are being heard, by their ids, with what ends that. */
const underWay = new Map<string, { end: AbortController; isOver: Promise<void> }>();

/** Begins to hear the live meetings whose pages were opened, where the built-in model hears. */
export function hearLiveMeetings(service: Service): void {
  if (service.settings.speechModel !== BUILT_IN) return;
  for (const meetingId of openedPages()) {
    if (underWay.has(meetingId) || !liveMeeting(service, meetingId)) continue;
    const end = new AbortController();
    const isOver = hearLive(service, meetingId, end.signal)
      .catch(console.error)
      .finally(() => underWay.delete(meetingId));
    underWay.set(meetingId, { end, isOver });
  }
}

/** Leaves a meeting that has ended to whoever hears the rest. */
export async function endLiveHearing(meetingId: string): Promise<void> {
  const hearing = underWay.get(meetingId);
  hearing?.end.abort();
  await hearing?.isOver;
}
