import { daysPassed } from '../server/days-passed.ts';
import type { Files } from '../server/files.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { field, kind, type Store } from '../server/store.ts';
import {
  isFinished,
  recordingFolder,
  recordingName,
  recordings,
  soundFolder,
  soundIdOf,
  soundName,
} from './recordings.ts';

/*
 * A meeting's sound is stored as it was sent, and as it is played. The first is needed while more may come, and is removed once
 * pages have forgotten what they couldn't send.
 */

/** Meetings, by their ids, whose sound is stored as it was sent, too. */
export const sentSounds = kind<{
  /** Day, as `daysPassed` counts, on which a page or a call may have sent more. */
  day: number;
}>('doubled-sounds', { isOfMeeting: true });

/** Days for which sound stays as it was sent. Pages keep for 30 what they can't send. */
const DAYS_AS_SENT = 31;

/** Has a recorded meeting's sound stay as it was sent for a month from now on. */
export function expectSound(store: Store, meetingId: string): void {
  store.transaction(() => {
    if (store.get(recordings, meetingId)) store.save(sentSounds, meetingId, { day: daysPassed(store) });
    else store.remove(sentSounds, meetingId);
  });
}

/** Meetings of which no more sound will come. */
export const findSettled = (store: Store, limit: number): string[] =>
  store
    .findPage(sentSounds, [[`${field('day')} <= ?`, daysPassed(store) - DAYS_AS_SENT]], {
      orderBy: 'place',
      limit,
    })
    .map(({ $id }) => $id);

/** Does something with the files that were sent while nobody else does. */
export const withSent = <Result>(meetingId: string, work: () => Promise<Result>) =>
  inTurn(`sound of ${meetingId}`, work);

/** File with sound of a meeting, as it was sent. */
interface SentFile {
  /** Where it comes from: pages from before an update, recorders and calls, or an upload. */
  source: 'appended' | 'recorded' | 'uploaded';
  name: string;
  size: number;
}

/** Lists all sound of a meeting as it was sent, in the order in which it is joined. Files may be empty, or missing. */
export async function listSent(files: Files, meetingId: string): Promise<SentFile[]> {
  const recorded = await files.namesIn(soundFolder(meetingId));
  const named = [
    { source: 'appended' as const, name: recordingName(meetingId, 'local') },
    ...recorded
      .sort((a, b) => a.localeCompare(b, 'en', { numeric: true }))
      .map((name) => ({ source: 'recorded' as const, name })),
    { source: 'uploaded' as const, name: recordingName(meetingId, 'upload') },
  ];
  return Promise.all(named.map(async (file) => ({ ...file, size: await files.size(file.name) })));
}

/** Bytes from each source. */
export function measureSent(sent: SentFile[]) {
  const sum = (source: SentFile['source']) =>
    sent.reduce((bytes, file) => (file.source === source ? bytes + file.size : bytes), 0);
  return { appended: sum('appended'), recorded: sum('recorded'), uploaded: sum('uploaded') };
}

/** Bytes of a meeting's sound that are stored as they were sent, and those of which its recording was made, by source. */
export async function compareSent({ store, files }: Service, meetingId: string) {
  const arrived = measureSent(await listSent(files, meetingId));
  const recording = store.get(recordings, meetingId);
  return (['appended', 'recorded', 'uploaded'] as const).map((source) => ({
    arrived: arrived[source],
    used: recording?.[source] ?? 0,
  }));
}

/**
 * Has more sound follow what a meeting's recording holds. Where what was sent isn't stored any more, the recording takes its
 * place. Whoever lets sound be added calls this first.
 */
export const continueSound = (service: Service, meetingId: string): Promise<void> =>
  withSent(meetingId, async () => {
    const { store, files } = service;
    const { name = '', uploaded = 0 } = store.get(recordings, meetingId) ?? {};
    const isGone = (await compareSent(service, meetingId)).some(
      ({ arrived, used }) => arrived === 0 && used > 0,
    );
    if (isGone && (await files.exists(name))) {
      const [local, upload] = [recordingName(meetingId, 'local'), recordingName(meetingId, 'upload')];
      // An uploaded file ends the recording, and may be a video, to which no recorder adds.
      const isUpload = uploaded > 0;
      await files.removeFolder(soundFolder(meetingId));
      await files.remove(isUpload ? local : upload);
      const { place, size } = await files.locate(name);
      await files.upload(isUpload ? upload : local, place);
      store.update(recordings, meetingId, {
        appended: isUpload ? 0 : size,
        recorded: 0,
        uploaded: isUpload ? size : 0,
      });
    }
    expectSound(store, meetingId);
  });

/** Name of a run's own file, which is made as soon as the service hears of the run. */
export const openSound = (files: Files, meetingId: string, id: string) =>
  withSent(meetingId, async () => {
    const names = await files.namesIn(soundFolder(meetingId));
    const known = names.find((name) => soundIdOf(name) === id);
    const name = known ?? soundName(meetingId, Date.now(), id);
    return { name, isNew: await files.create(name) };
  });

/** Removes what was sent of a meeting, and recordings that were made before its last sound came. One that holds all stays. */
export const removeSent = ({ store, files }: Service, meetingId: string): Promise<void> =>
  withSent(meetingId, async () => {
    const current = store.get(recordings, meetingId)?.name;
    for (const source of ['local', 'upload'] as const) await files.remove(recordingName(meetingId, source));
    await files.removeFolder(soundFolder(meetingId));
    for (const name of await files.namesIn(recordingFolder(meetingId))) {
      if (isFinished(name) && name !== current) await files.remove(name);
    }
    store.remove(sentSounds, meetingId);
  });
