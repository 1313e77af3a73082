import { afterAll, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { recordingName, recordings } from '../recordings/recordings.ts';
import { readTalk } from '../recordings/sample-talk.ts';
import { renewRecording } from './processing.ts';
import { removeAllSent } from './remove-sent.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const owner = add('Owner');

// The clock isn't put back between tests, since days would count again only from where it was.
afterAll(() => {
  vi.useRealTimers();
});

async function pass(days: number) {
  for (let day = 0; day < days; day++) {
    vi.useFakeTimers({ now: Date.now() + 24 * 3_600_000, toFake: ['Date'] });
    await removeAllSent(service);
  }
}

type Sent = Partial<Record<'local' | 'upload', Buffer>>;

/** Meeting that is over, with its finished recording. */
async function hold(sent: Sent): Promise<string> {
  const { $id } = makeMeeting(store, owner, { meeting: { status: 'completed' } });
  for (const [source, file] of Object.entries(sent)) {
    stored.set(recordingName($id, source as keyof Sent), file);
  }
  await renewRecording(service, $id);
  return $id;
}

const listSent = (meetingId: string) =>
  (['local', 'upload'] as const).filter((source) => stored.has(recordingName(meetingId, source)));

/** Asks for the place of late sound, as a page does that was closed before it had sent all. */
const askForPlace = (meetingId: string) =>
  ask(
    owner,
    'GET',
    endpoints.v1.teams.meetings.sources.getUploadSourceUrl(owner.teamId, meetingId, 'local', false),
  );

const [talk, rest] = [recordInBrowser(1, 200), recordInBrowser(2, 100)];

it.each<[string, Sent]>([
  ['was recorded', { local: talk }],
  ['was uploaded', { upload: readTalk('intake-call.mp4') }],
  ['was recorded and uploaded', { local: talk, upload: rest }],
])(
  'keeps what %s for as long as more may come, and has what comes still later follow it',
  async (_, sent) => {
    const meetingId = await hold(sent);
    const { name, duration } = store.get(recordings, meetingId)!;
    await pass(20);
    // Somebody who comes back puts it off.
    expect((await askForPlace(meetingId)).status).toBe(200);
    await pass(30);
    expect(listSent(meetingId)).toEqual(Object.keys(sent));
    await pass(2);
    expect(listSent(meetingId)).toEqual([]);
    // Nothing seems to have come, or to be missing.
    await renewRecording(service, meetingId);
    expect(store.get(recordings, meetingId)?.name).toBe(name);

    await askForPlace(meetingId);
    const place = recordingName(meetingId, 'local');
    stored.set(place, Buffer.concat([stored.get(place) ?? Buffer.alloc(0), rest]));
    await renewRecording(service, meetingId);
    expect(store.get(recordings, meetingId)?.duration).toBeCloseTo(duration + 6, 0);
  },
);

it('keeps what was sent where the recording lacks some of it, or is gone', async () => {
  const ids = [await hold({ local: talk }), await hold({ local: talk })] as const;
  stored.set(recordingName(ids[0], 'local'), Buffer.concat([talk, rest]));
  stored.delete(store.get(recordings, ids[1])!.name);
  await pass(40);
  expect(ids.map(listSent)).toEqual([['local'], ['local']]);
});
