import { daysPassed } from '../server/days-passed.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { field, kind, type Store } from '../server/store.ts';
import { madeOf, recordingFolder, recordingName, recordings } from './recordings.ts';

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

/** Bytes of a meeting's sound that are stored as they were sent, and those of which its recording was made, by source. */
export async function compareSent({ store, files }: Service, meetingId: string) {
  const { appended = 0, uploaded = 0 } = store.get(recordings, meetingId) ?? {};
  return [
    { source: 'local', arrived: await files.size(recordingName(meetingId, 'local')), used: appended },
    { source: 'upload', arrived: await files.size(recordingName(meetingId, 'upload')), used: uploaded },
  ] as const;
}

/**
 * Has more sound follow what a meeting's recording holds. Where what was sent isn't stored any more, the recording takes its
 * place. Whoever lets sound be added calls this first.
 */
export const continueSound = (service: Service, meetingId: string): Promise<void> =>
  withSent(meetingId, async () => {
    const { store, files } = service;
    const sent = await compareSent(service, meetingId);
    const { name = '' } = store.get(recordings, meetingId) ?? {};
    const isGone = sent.some(({ arrived, used }) => arrived === 0 && used > 0);
    if (isGone && (await files.exists(name))) {
      const [local, upload] = [recordingName(meetingId, 'local'), recordingName(meetingId, 'upload')];
      // An uploaded file ends the recording, and may be a video, to which no recorder adds.
      const isUpload = sent.some(({ source, used }) => source === 'upload' && used > 0);
      const { place, size } = await files.locate(name);
      await files.upload(isUpload ? upload : local, place);
      await files.remove(isUpload ? local : upload);
      store.update(recordings, meetingId, {
        appended: isUpload ? 0 : size,
        uploaded: isUpload ? size : 0,
      });
    }
    expectSound(store, meetingId);
  });

/** Removes what was sent of a meeting, and recordings that were made before its last sound came. One that holds all stays. */
export const removeSent = ({ store, files }: Service, meetingId: string): Promise<void> =>
  withSent(meetingId, async () => {
    const current = store.get(recordings, meetingId)?.name;
    for (const name of await files.namesIn(recordingFolder(meetingId))) {
      const isSent = (['local', 'upload'] as const).some((one) => name === recordingName(meetingId, one));
      if (isSent || (madeOf(name) && name !== current)) await files.remove(name);
    }
    store.remove(sentSounds, meetingId);
  });
