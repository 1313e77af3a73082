/*
 * Checks that sound sent for a meeting is not kept beside the finished recording for good, and can
 * be had again byte for byte when more arrives. Each test finishes a recording, lets days pass
 * with a run of dropDoubled on each, and compares what storage holds under the names of the sent
 * sound. Only the date is moved, and it keeps advancing from test to test. Further tests stop
 * storage at each single step, damage the recording, or let writing fail, to see that no sound is
 * lost and storage isn't pressed.
 */
import { RestError } from '@azure/storage-blob';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { recordingName, recordings, soundOfCall } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { bringBackSent } from '../recordings/sent-sound.ts';
import { digest } from '../server/digest.ts';
import type { Files } from '../server/files.ts';
import { moveSound } from '../telephony/call-sound.ts';
import { dropDoubled } from './drop-doubled.ts';
import { renewRecording } from './processing.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const owner = add('Owner');

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
});

// The clock isn't put back between tests, since days would count again only from where it was.
afterAll(() => {
  vi.useRealTimers();
});

/**
 * Moves the date on by a day before each run. Only Date is faked, so timers and storage go on as
 * usual, and as Date.now() already gives the moved time, the days add up.
 */
async function pass(days: number, files = service.files) {
  for (let day = 0; day < days; day++) {
    vi.useFakeTimers({ now: Date.now() + 24 * 3_600_000, toFake: ['Date'] });
    await dropDoubled({ ...service, files }, 0);
  }
}

type Sent = Partial<Record<'local' | 'upload', Buffer>>;

/** Meeting that is over, with its finished recording. */
async function hold(sent: Sent): Promise<string> {
  const { $id } = makeMeeting(store, owner, { meeting: { status: 'completed' } });
  for (const [source, file] of Object.entries(sent)) {
    stored.set(recordingName($id, source as keyof Sent), file);
  }
  // Joins what was sent into the finished recording, which dropDoubled needs before it can do
  // without the sent files.
  await renewRecording(service, $id);
  return $id;
}

const SOURCES = ['local', 'upload'] as const;

/** Files by their digests, since it takes minutes to show how long ones differ. */
const tell = (sent: Sent) => SOURCES.map((source) => sent[source] && digest(sent[source].toString('latin1')));

const sentOf = (meetingId: string) =>
  tell(Object.fromEntries(SOURCES.map((source) => [source, stored.get(recordingName(meetingId, source))])));

const NOTHING = tell({});

const [talk, video] = [recordInBrowser(1, 200), readTalk('intake-call.mp4')];

/** Asks for the place of late sound, as a page does that was closed before it had sent all. */
const askForPlace = (meetingId: string) =>
  ask(
    owner,
    'GET',
    endpoints.v1.teams.meetings.sources.getUploadSourceUrl(owner.teamId, meetingId, 'local', false),
  );

it.each<[string, Sent]>([
  ['was recorded', { local: talk }],
  ['was recorded by two devices in turn', { local: Buffer.concat([talk, recordInBrowser(2, 100)]) }],
  ['was uploaded', { upload: video }],
  ['was recorded and uploaded', { local: talk, upload: recordInBrowser(2, 300) }],
])('stores once what %s, and has it whole again for sound that comes later', async (_, sent) => {
  const meetingId = await hold(sent);
  const { name } = store.get(recordings, meetingId)!;
  const finished = stored.get(name);
  await pass(1);
  // After one day the sent files are still there, since more may follow soon; after five they are
  // gone.
  expect(sentOf(meetingId)).toEqual(tell(sent));
  await pass(4);
  expect(sentOf(meetingId)).toEqual(NOTHING);
  // Nothing seems to have come, or to be missing.
  await renewRecording(service, meetingId);
  expect(store.get(recordings, meetingId)?.name).toBe(name);
  // It must be the very same buffer, which shows that the recording wasn't written anew.
  expect(stored.get(name)).toBe(finished);

  // Asking for a place is enough to have the dropped files restored from the recording, so that
  // late sound can be added to them.
  expect((await askForPlace(meetingId)).status).toBe(200);
  expect(sentOf(meetingId)).toEqual(tell(sent));
  // Files that were brought back wait anew: they outlast the next day, and are gone after four
  // more.
  await pass(1);
  expect(sentOf(meetingId)).toEqual(tell(sent));
  await pass(4);
  expect(sentOf(meetingId)).toEqual(NOTHING);
});

it('keeps twice what would need much room beside the recording', async () => {
  // Within the joined video, the small packets of the uploaded one stand in another order.
  const sent = { local: readTalk(BROUGHT_TALK), upload: video };
  const meetingId = await hold(sent);
  await pass(4);
  // The local file is dropped, as it can be had from the recording at little cost, while the
  // uploaded one stays in storage.
  expect(sentOf(meetingId)).toEqual(tell({ upload: video }));
  await bringBackSent(service, meetingId);
  expect(sentOf(meetingId)).toEqual(tell(sent));
});

/** Storage after whose call of this number, or before it, the service is killed. */
function dyingAt(number: number, isDone: boolean): { files: Files; isDead: () => boolean } {
  let calls = 0;
  // Stands before the real storage and counts each call of whatever method, so that a test can
  // stop at any of them by its number.
  const files = new Proxy(service.files, {
    get:
      (target, name: keyof Files) =>
      async (...given: unknown[]) => {
        calls++;
        const call = () => (target[name] as (...all: unknown[]) => Promise<unknown>)(...given);
        // With isDone the fatal call still takes effect and only its answer is lost; otherwise it
        // does nothing.
        if (calls === number && isDone) await call();
        // Later calls fail as well, since a killed service does nothing more.
        if (calls >= number) throw new Error('Killed');
        return call();
      },
  });
  return { files, isDead: () => calls >= number };
}

it.each([
  ['before', false],
  ['after', true],
])('loses no sound when the service dies %s any step', async (_, isDone) => {
  const sent = { local: talk, upload: recordInBrowser(2, 300) };
  const meetingId = await hold(sent);
  const steps = { drop: 0, bringBack: 0 };
  // Dies at the first call, then at the second and so on, until a run needs fewer calls than the
  // number and lives through.
  for (let isDead = true; isDead; steps.drop++) {
    const dying = dyingAt(steps.drop + 1, isDone);
    // Nothing catches errors here, so dropDoubled itself has to cope with failing storage.
    await pass(3, dying.files);
    isDead = dying.isDead();
    // Works with sound storage again, as after a restart, and must find everything whichever step
    // was the last.
    await bringBackSent(service, meetingId);
    expect(sentOf(meetingId)).toEqual(tell(sent));
  }
  for (let isDead = true; isDead; steps.bringBack++) {
    await pass(4);
    expect(sentOf(meetingId)).toEqual(NOTHING);
    const dying = dyingAt(steps.bringBack + 1, isDone);
    // Bringing back may fail with the storage, which is expected here; what counts is that the
    // second attempt succeeds.
    await bringBackSent({ ...service, files: dying.files }, meetingId).catch(() => {});
    isDead = dying.isDead();
    await bringBackSent(service, meetingId);
    expect(sentOf(meetingId)).toEqual(tell(sent));
  }
  // At least six rounds each, of which the last one lived through, so that the loops have really
  // stopped the work midway.
  expect(Math.min(steps.drop, steps.bringBack)).toBeGreaterThan(5);
  // dropDoubled isn't told which meeting to look at, so one left in the shared store could add
  // calls to the next case.
  store.removeMeeting(meetingId);
});

it('has the sound of a call that comes days later follow the rest', async () => {
  const meetingId = await hold({ local: talk });
  await pass(4);
  const rest = recordInBrowser(2, 100);
  await soundOfCall(service, 'call').write(rest, 0);
  // The meeting's own sound was dropped by now, so it has to be brought back before the call's can
  // follow it; otherwise the call would stand alone.
  await moveSound(service, 'call', meetingId);
  expect(sentOf(meetingId)).toEqual(tell({ local: Buffer.concat([talk, rest]) }));
});

it('has late sound follow a recording that was damaged since', async () => {
  const meetingId = await hold({ local: talk });
  await pass(4);
  const { name, duration } = store.get(recordings, meetingId)!;
  // A copy, so that the damage is done to a buffer of its own and reaches storage only when it is
  // set below.
  const finished = Buffer.from(stored.get(name)!);
  // Within one of its packets.
  finished.writeUInt8(77, finished.indexOf(Buffer.from([0x5c, 1, 100])) + 2);
  stored.set(name, finished);
  await askForPlace(meetingId);
  const place = recordingName(meetingId, 'local');
  // Appends to whatever could be restored, as a page does that sends the rest.
  stored.set(place, Buffer.concat([stored.get(place)!, recordInBrowser(2, 100)]));
  await renewRecording(service, meetingId);
  const current = store.get(recordings, meetingId)!;
  // 100 more after 200 makes one and a half times the former length, so the damage has cost no
  // noticeable time.
  expect(current.duration).toBeCloseTo(duration * 1.5, 1);
  expect(current.name).not.toBe(name);
  await pass(4);
  // The damaged recording goes in the days after, once the new one has taken its place.
  expect([name, current.name].map((one) => stored.has(one))).toEqual([false, true]);
});

it('leaves storage alone for a while that can take nothing, as on a full disk', async () => {
  await hold({ local: talk });
  vi.useFakeTimers({ now: Date.now() + 24 * 3_600_000, toFake: ['Date'] });
  await dropDoubled(service, 0);
  vi.useFakeTimers({ now: Date.now() + 36 * 3_600_000, toFake: ['Date'] });
  const write = vi.spyOn(service.files, 'write').mockRejectedValue(new RestError('socket hang up'));
  // Not awaited, since the test only needs to know that writing was tried.
  void dropDoubled(service, 500);
  await vi.waitFor(() => expect(write).toHaveBeenCalled());
  // Twenty more runs, about 20 milliseconds apart, must not try to write again after the first
  // failure.
  for (let second = 0; second < 20; second++) {
    void dropDoubled(service, 500);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  expect(write).toHaveBeenCalledTimes(1);
  // The service is shared, so its storage must be able to write again.
  write.mockRestore();
});
